/*
 * Gives the names of the fields that a report on a source can be ordered by, in the order of the
 * given fields.
 */
import type { ReportField } from './report';

/** Fields that reports can't be ordered by: long texts, lists, and fields of linked records. */
const excludeOrdersBy: Record<string, string | undefined> = {
  property: 'description site_title address_complement adverts_ids site_description site_meta_description features',
  contact_and_lead:
    'tags profile_image_url address_complement nationality marital_status profession site municipal_registration state_registration trading_name tokenized_name tokenized_fullname',
  deal: 'contact_type description flag status',
  calendar:
    'description property_neighborhood property_zipcode property_city contact_cnpj lease_code property_code contact_cpf deal_description contact_email property_address deal_stage deal_pipeline_group_name deal_interest contact_name deal_status contact_phone deal_title',
};

export function orderFields(source: string, fields: readonly ReportField[]): string[] {
  // A source without an entry excludes nothing. The split matters: whole names are compared, so
  // "deal_status" is excluded for the calendar while a field named "status" would stay.
  const excluded = excludeOrdersBy[source]?.split(' ') ?? [];
  return fields.map(({ name }) => name).filter((name) => !excluded.includes(name));
}
