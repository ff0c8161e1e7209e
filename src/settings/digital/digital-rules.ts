import type { DigitalRealEstateParameters } from '#core/agency/agency-parameters';

export type AgreementMember = Extract<keyof DigitalRealEstateParameters, `agreement_${string}`>;

/** The agreements by kind of guarantee; the two without one serve where no other is chosen. */
export const defaultAgreements = ['', '_guarantor', '_bail', '_credpago', '_porto'].flatMap((guarantee) =>
  ['residential', 'commercial'].map((finality) => ({
    member: `agreement_${finality}${guarantee}_default` as AgreementMember,
    label: `default_${finality}${guarantee}_agreement`,
    required: !guarantee,
  })),
);

/** What keeps the settings from being saved, as the key of the message. */
export function digitalFault(digital: DigitalRealEstateParameters): string | undefined {
  if (!digital.user_default?.db_id) return 'digital_real_estate_user_required';
  if (!digital.agreement_commercial_default?.text_template_key) return 'default_commercial_agreement_required';
  if (!digital.agreement_residential_default?.text_template_key) return 'default_residential_agreement_required';
  return digital.take_off_keys_text.trim() ? undefined : 'take_off_keys_text_required';
}
