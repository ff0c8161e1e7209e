import { isCnpj, isEmail } from '#core/validation/validation-rules';

/** How fields that take e-mail addresses are stored; other readers of the records know the pattern too. */
export const EMAIL_PATTERN = String.raw`[A-Za-z0-9\._-]+@((?:[-a-z0-9]+.)+[a-z]{1,})[^s]`;

/** How fields that take a CPF or CNPJ are stored. It is older than the letters that a CNPJ may have. */
export const TAX_NUMBER_PATTERN =
  '([0-9]{3}.?[0-9]{3}.?[0-9]{3}-?[0-9]{2}|[0-9]{2}.?[0-9]{3}.?[0-9]{3}/?[0-9]{4}-?[0-9]{2})';

/**
 * Whether a typed text passes a field's stored check, as a whole. A pattern that can't be read holds
 * nobody up, and e-mail addresses are checked without their stored pattern, which takes minutes
 * over some addresses and turns others down.
 */
export function fitsField(pattern: string, text: string): boolean {
  if (!pattern || !text) return true;
  if (pattern === EMAIL_PATTERN) return isEmail(text);
  if (pattern === TAX_NUMBER_PATTERN && isCnpj(text)) return true;
  try {
    return new RegExp(`^(?:${pattern})$`).test(text);
  } catch {
    return true;
  }
}
