/** "05410-000" becomes "05410000". */
export const digitsOf = (text: unknown): string => String(text ?? '').replace(/\D/g, '');
