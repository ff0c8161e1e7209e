import { contactName } from '#contacts/contact';
import { findField } from '#core/fields/custom-field';
import { sumMoney, toCents } from '#core/money/money';
import { findRefusal } from '#core/requests/find-refusal';
import type { RequestError } from '#core/requests/request-error';
import { differ } from '#core/utils/differ';
import { editedOver } from '#core/utils/edited-over';
import type { PropertyReserve } from '#deals/property-reserve';
import {
  type AnalysisFeeValues,
  AnalysisState,
  type AnalysisStatus,
  type CfAnalysis,
  type CfAnalysisSuitor,
} from '../../analysis';
import type { LeaseProperty } from '../../lease';
import { analysisRefusals, providerRefusals } from '../server-refusals';
import { isPresent, mergeSuitors } from './suitors';

/** The fee for sending an analysis: the price per kind of applicant (0 if none is charged), and the total. */
export interface AnalysisFee extends AnalysisFeeValues {
  total: number;
}

/** Whether saving with this status sends the analysis to the provider. */
export const isSending = (status: AnalysisStatus): boolean => status === 'send_to_analysis' || status === 'reanalyze';

export const isChargeable = (suitor: CfAnalysisSuitor): boolean => isPresent(suitor) && suitor.status !== 'analyzed';

export function calculateAnalysisFee(suitors: readonly CfAnalysisSuitor[], prices: AnalysisFeeValues): AnalysisFee {
  const firms = suitors.filter(isChargeable).map(({ contact_type }) => contact_type === 'organization');
  return {
    value: firms.includes(false) ? prices.value : 0,
    organization_value: firms.includes(true) ? prices.organization_value : 0,
    total: sumMoney(firms.map((firm) => (firm ? prices.organization_value : prices.value))),
  };
}

/** The lines of the fee, for the form and the confirmation. Names are translation keys. */
export function feeLines({ value, organization_value, total }: AnalysisFee): { name: string; amount: number }[] {
  return [
    { name: 'fee_per_suitor', amount: value },
    { name: 'fee_per_organization', amount: organization_value },
    { name: 'total_analysis_value', amount: total },
  ].filter(({ amount }) => amount);
}

export function withTotal(analysis: CfAnalysis): CfAnalysis {
  const { lease_value, iptu_value, condominium_value } = analysis;
  return { ...analysis, total_value: sumMoney([lease_value, iptu_value, condominium_value]) };
}

/**
 * Applies the user's edits to the newer version `now`. If the user linked other records, the values that came with them
 * are kept too.
 */
export function mergeAnalysis(edited: CfAnalysis, before: CfAnalysis, now: CfAnalysis): CfAnalysis {
  const { status, lease, deal, property, lease_value, iptu_value, condominium_value } = edited;
  const isRelinked = differ([lease, deal, property], [before.lease, before.deal, before.property]);
  return withTotal({
    ...editedOver(edited, before, now),
    ...(isRelinked && { lease, deal, property, lease_value, iptu_value, condominium_value }),
    suitors: mergeSuitors(edited.suitors, before.suitors, now.suitors),
    status,
  });
}

/** The fields of a property that an analysis stores. `owners` is left out if the user may not see them. */
export function propertyLink(property: Partial<LeaseProperty>): NonNullable<CfAnalysis['property']> {
  const { db_id = '', code = '', address = '', owners, _id, withheld } = property;
  return { db_id, code, address, ...(_id && { _id }), ...(owners && !withheld?.owners && { owners }) };
}

/** The monthly charges of a property. Charges without a field on the property stay unchanged. */
export function chargesOf({ fields }: Pick<LeaseProperty, 'fields'>): Partial<CfAnalysis> {
  const [iptu, condominium] = [findField(fields, 'iptu'), findField(fields, 'condominium')];
  return {
    ...(iptu && { iptu_value: toCents((Number(iptu.value) || 0) / 12) }),
    ...(condominium && { condominium_value: Number(condominium.value) || 0 }),
  };
}

/** The property and rent of a deal: from its first proposal that stands, else from its reserve, which has no rent. */
export function termsOfDeal(
  reserves: readonly PropertyReserve[],
  stands: readonly string[],
): Partial<CfAnalysis> | undefined {
  const standing = reserves.filter(({ status, property }) => property && stands.includes(status));
  const chosen = standing.find(({ proposal }) => proposal) ?? standing[0];
  if (!chosen) return undefined;
  const { db_id, code, address } = chosen.property!;
  return { property: { db_id, code, address }, ...(chosen.proposal && { lease_value: chosen.value }) };
}

/** A default name. */
export function analysisName({ lease, property, suitors }: CfAnalysis, text: (key: string) => string): string {
  const first = suitors.find(isPresent);
  if (lease) return `${text('analysis_lease')} ${lease.code}`;
  if (property) return `${text('analysis_property')} ${property.code}`;
  return first ? `${text('analysis_suitor')} ${contactName(first.suitor)}` : text('analysis_draft');
}

const REFUSALS = {
  homeMissing: 'necessary_add_property',
  applicantMissing: 'necessary_add_applicant',
  rentMissing: 'lease_value_higher_zero',
  landlordMissing: 'necessary_add_property_owner',
  analysisIsSent: 'analysis_already_sent',
  notPermitted: 'not_permitted',
  contactNotFound: 'contact_not_found',
};

const PROVIDER_REFUSALS = { zipcodeUnknown: 'zipcode_missing', cpfInvalid: 'invalid_cpf' };

/** The text for a failed save, and how many milliseconds it is shown. */
export function refusalNotice(error: RequestError, state: number): { text: string; duration: number } {
  const { message, status, firstFieldError = message } = error;
  const known =
    findRefusal(message, analysisRefusals, REFUSALS, { exact: true }) ??
    findRefusal(firstFieldError, providerRefusals, PROVIDER_REFUSALS);
  if (known) return { text: known, duration: 5000 };
  // `message` is just the status if the reply had no text.
  if (status && !/^\d*$/.test(message)) return { text: message, duration: 7000 };
  return { text: state === AnalysisState.CREATE ? 'analysis_save_error' : 'analysis_update_error', duration: 5000 };
}
