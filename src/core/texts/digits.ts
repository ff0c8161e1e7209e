/** "05410000" of "05410-000". */
export const digitsOf = (text: unknown): string => String(text ?? '').replace(/\D/g, '');
