/** Fourteen digits in a row are a CNPJ, though eleven of them look like a CPF. */
export const isCpf = (text: string): boolean => /\d{3}.?\d{3}.?\d{3}-?\d{2}/.test(text) && !/\d{14}/.test(text);
