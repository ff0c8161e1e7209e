import { isCnpj, isEmail } from '#core/validation/validation-rules';

/** The stored pattern of e-mail fields. Other programs read these records, so it must not change. */
export const EMAIL_PATTERN = String.raw`[A-Za-z0-9\._-]+@((?:[-a-z0-9]+.)+[a-z]{1,})[^s]`;

/**
 * The stored pattern of CPF and CNPJ fields. It doesn't know the new CNPJ with letters, so `fitsField` accepts that
 * one.
 */
export const TAX_NUMBER_PATTERN =
  '([0-9]{3}.?[0-9]{3}.?[0-9]{3}-?[0-9]{2}|[0-9]{2}.?[0-9]{3}.?[0-9]{3}/?[0-9]{4}-?[0-9]{2})';

/**
 * Whether the whole text matches the field's stored pattern. An invalid pattern accepts every text. E-mail addresses
 * are checked by `isEmail`: their stored pattern refuses valid addresses, and takes minutes for some texts.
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
