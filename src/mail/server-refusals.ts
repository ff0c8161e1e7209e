/**
 * Groups refusals of the mail functions with the text keys for them. The assertion as const keeps
 * the values as literal types and makes the properties read-only to the compiler.
 */
export const mailRefusals = {
  mailAccountInactive: 'mail_account_inactive',
  mailAddressInvalid: 'email_invalid_address',
  mailTooLarge: 'email_too_large',
  mailContactIsGone: 'contact_not_found',
  mailDealIsGone: 'deal_not_found',
} as const;

export const mailAccountRefusals = {
  mailAccountInvalid: 'mail_account_invalid',
  mailAccountTaken: 'mail_account_of_another_user',
  mailAccountNotFound: 'mail_account_not_found',
} as const;

export const templateRefusals = {
  templateNotFound: 'text_template_not_found',
  templateIncomplete: 'text_template_incomplete',
} as const;
