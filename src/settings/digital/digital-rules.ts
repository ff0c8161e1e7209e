import type { DigitalRealEstateParameters } from '#core/agency/agency-parameters';

export type AgreementMember = Extract<keyof DigitalRealEstateParameters, `agreement_${string}`>;

/** The agreements by kind of guarantee. The two without one are used if no other is chosen. */
export const defaultAgreements = (['', '_guarantor', '_bail', '_credpago', '_porto'] as const).flatMap((guarantee) =>
  (['residential', 'commercial'] as const).map((finality) => ({
    member: `agreement_${finality}${guarantee}_default` as AgreementMember,
    label: `default_${finality}${guarantee}_agreement`,
    required: !guarantee,
  })),
);

/** The translation key of the first mistake in the settings. */
export function digitalFault(digital: DigitalRealEstateParameters): string | undefined {
  if (!digital.user_default?.db_id) return 'digital_real_estate_user_required';
  if (!digital.agreement_commercial_default?.text_template_key) return 'default_commercial_agreement_required';
  if (!digital.agreement_residential_default?.text_template_key) return 'default_residential_agreement_required';
  return digital.take_off_keys_text.trim() ? undefined : 'take_off_keys_text_required';
}
