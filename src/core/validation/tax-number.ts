/** A complete CPF or CNPJ, alone or inside a text. A CNPJ may have letters before its two check digits. */
const WHOLE = /\b(?:\d{3}\.?\d{3}\.?\d{3}-?\d{2}|[\dA-Z]{2}\.?[\dA-Z]{3}\.?[\dA-Z]{3}\/?[\dA-Z]{4}-?\d{2})\b/i;

/** The digits and capital letters of a complete or partly typed CPF or CNPJ. */
export function plainTaxNumber(value: unknown): string {
  const text = String(value ?? '');
  return (WHOLE.exec(text)?.[0] ?? text).replace(/[^\dA-Z]/gi, '').toUpperCase();
}

/** Whether it can't be a CPF: it is longer, or has letters. */
export const isCnpjLike = (plain: string): boolean => plain.length > 11 || /\D/.test(plain);

/** A formatted CPF or CNPJ. Other texts are returned unchanged. */
export function writeTaxNumber(value: unknown): string {
  const plain = plainTaxNumber(value);
  const written = plain
    .replace(/^(\d{3})(\d{3})(\d{3})(\d\d)$/, '$1.$2.$3-$4')
    .replace(/^(\w\w)(\w{3})(\w{3})(\w{4})(\d\d)$/, '$1.$2.$3/$4-$5');
  return written === plain ? String(value ?? '') : written;
}
