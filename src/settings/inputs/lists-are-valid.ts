import { showFirstMistake } from '#widgets/forms/save-attempts';

/** Whether the phones and e-mails in a form are valid. If not, focuses the first mistake. */
export async function listsAreValid(formId: string): Promise<boolean> {
  const form = document.getElementById(formId);
  for (const field of form?.querySelectorAll('.mdc-text-field') ?? []) field.dispatchEvent(new Event('invalid'));
  await new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn)));
  const valid = !form?.querySelector(':is(phone-form, email-input) .mdc-text-field--invalid');
  if (!valid) showFirstMistake(formId);
  return valid;
}
