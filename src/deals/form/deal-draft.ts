import type { Day } from '#core/dates/day';
import { instantOf, readClock } from '#core/dates/instant';
import { allFields, type CustomField, type FieldGroups } from '#core/fields/custom-field';
import { inputOf } from '#core/fields/field-input';
import { differ } from '#core/utils/differ';
import { editsOf } from '#core/utils/edited-over';
import { type Deal, fillDeal, withInterest } from '../deal';
import type { PipelineType } from '../deal-enums';
import type { DealPartner } from '../names';
import type { PipelineGroup } from '../pipelines/pipeline';
import { isPresent } from './entries';

const LARGEST_WHOLE = 2_147_483_647;

/** The type of a deal's contact. A lead becomes a person when it gets a deal. */
export const typeInDeal = (type: string): string => (type.toLowerCase() === 'lead' ? 'person' : type.toLowerCase());

export function withContact(deal: Deal, contact: DealPartner | null | undefined): Deal {
  if (!contact) return { ...deal, contact_id: null, contact_type: '', contact: null };
  const [db_id, contact_type] = [String(contact.db_id), contact.type.toLowerCase()];
  const name = contact.fullname || contact.name || [contact.firstname, contact.lastname].filter(Boolean).join(' ');
  const image_url = contact.profile_image_url ?? null;
  return { ...deal, contact_id: db_id, contact_type, contact: { db_id, contact_type, name, image_url } };
}

/** Moves the deal to a group. It keeps its stage if the group has it. */
export function inGroup(deal: Deal, { db_id, pipelines = [] }: PipelineGroup): Deal {
  const known = pipelines.find((one) => String(one.db_id) === String(deal.stage));
  const first = pipelines[0] && String(pipelines[0].db_id);
  const stage = { stage: known ? deal.stage : (first ?? null), stage_name: (known ?? pipelines[0])?.name ?? '' };
  return { ...deal, ...stage, pipeline_group_id: db_id };
}

/** Replaces the fields by those of a group. Fields in both groups keep their value. */
export function withFields(deal: Deal, groups: FieldGroups | null): Deal {
  const typed = new Map(allFields(deal.fields).map(({ field_id, value }) => [field_id, value]));
  const rows = (groups?.['other_information'] ?? []).map((row) =>
    row.map((field) => ({ ...field, value: typed.get(field.field_id) ?? field.value ?? null })),
  );
  return { ...deal, fields: { ...groups, other_information: rows } };
}

/** Limits integers to 32 bits, as the server stores them. */
export function withinLimit(field: CustomField): CustomField {
  return inputOf(field) === 'integer' && Number(field.value) > LARGEST_WHOLE
    ? { ...field, value: LARGEST_WHOLE }
    : field;
}

type Stay = Pick<Deal, 'vacation_start' | 'vacation_end'>;

/** Changes the first or last day of a stay. It never ends before it begins, and has either both days or none. */
export function stayWith(stay: Stay, side: keyof Stay, day: Day | null, timeZone?: string): Stay {
  if (!day) return { vacation_start: null, vacation_end: null };
  const other = stay[side === 'vacation_start' ? 'vacation_end' : 'vacation_start'];
  // Use the same time for both ends, so that there are whole days between them.
  const time = readClock(other, timeZone)?.time ?? '12:00';
  const date = instantOf(day, time, timeZone).toISOString();
  const kept = other ? new Date(other).toISOString() : date;
  return side === 'vacation_start'
    ? { vacation_start: date, vacation_end: kept > date ? kept : date }
    : { vacation_start: kept < date ? kept : date, vacation_end: date };
}

export function lacksContact(deal: Deal, type: PipelineType | undefined): boolean {
  return !deal.contact_id && ((!deal.db_id && type === 'default') || deal.generate_financial_income);
}

/**
 * The translation key of the first error that prevents saving; empty for a missing contact, which the form marks.
 * `splits` says whether the commission is saved too.
 */
export function dealFault(deal: Deal, type: PipelineType | undefined, splits: boolean): string | undefined {
  const entries = splits ? deal.commissions.filter(isPresent) : [];
  const checks: [fails: boolean, key: string][] = [
    [!deal.pipeline_group_id, 'deal_creating_pipeline_error'],
    [!deal.db_id && !deal.contact_id && type === 'default', ''],
    [deal.value <= 0 && type !== 'cards', 'deal_creating_value_error'],
    [splits && deal.net_commission < 0, 'message_deal_net_commission'],
    [splits && deal.generate_financial_income && !deal.contact_id, 'message_deal_contact'],
    [entries.some(({ contact }) => !contact), 'deal_creating_commission_contact_error'],
    [entries.some(({ value }) => !value), 'deal_creating_commission_value_error'],
  ];
  return checks.find(([fails]) => fails)?.[1];
}

export function splitOf(deal: Deal): Partial<Deal> {
  const { commission, commission_percent, commission_mode_calc, net_commission, commissions } = deal;
  const { generate_financial_income, generate_gross_receipt } = deal;
  const gross = { commission, commission_percent, commission_mode_calc };
  return { ...gross, net_commission, commissions, generate_financial_income, generate_gross_receipt };
}

/** The value and the split, which depend on each other. */
export const amountsOf = (deal: Deal): Partial<Deal> => ({ value: deal.value, ...splitOf(deal) });

/** Prepares the deal for saving, without values of fields that this kind of group doesn't show. */
export function dealToSend(draft: Deal, opened: Deal, type: PipelineType | undefined, splits: boolean): Deal {
  const { guarantee, profile, entry_value, monthly_income } = fillDeal();
  const deal =
    draft.db_id || type === 'default'
      ? draft
      : { ...withInterest(draft, 'buy'), guarantee, profile, entry_value, monthly_income };
  const rows = (deal.fields?.['other_information'] ?? []).map((row) => row.map(withinLimit));
  return {
    ...deal,
    ...(!splits && splitOf(opened)),
    entry_value: deal.entry_value && Math.min(deal.entry_value, deal.value),
    fields: { ...deal.fields, other_information: rows },
  };
}

/** Returns only the edited fields, because other users may have changed the rest. Amounts depend on each other. */
export function changesIn(deal: Deal, opened: Deal): Partial<Deal> {
  const { fields: _, ...edits } = editsOf(deal, opened);
  const known = new Map(allFields(opened.fields).map(({ field_id, value = null }) => [field_id, value]));
  const filled = allFields(deal.fields).filter(({ field_id, value }) =>
    differ(value ?? null, known.get(field_id) ?? null),
  );
  return {
    ...edits,
    ...(differ(amountsOf(deal), amountsOf(opened)) && amountsOf(deal)),
    ...(filled.length && { fields: { other_information: [filled] } }),
  };
}

/** The latest deal with a user's edits, and with the fields of the group that the user has chosen. */
export function wholeDeal(now: Deal, edits: Partial<Deal>, { fields }: Pick<Deal, 'fields'>): Deal {
  const values = new Map(
    [now, edits].flatMap((deal) => allFields(deal.fields)).map((one) => [one.field_id, one.value]),
  );
  const rows = (fields?.['other_information'] ?? []).map((row) =>
    row.map((field) => ({ ...field, value: values.get(field.field_id) ?? null })),
  );
  return { ...now, ...edits, fields: { ...fields, other_information: rows } };
}

/**
 * Leaves out the key of a new deal, and what only deals with another interest have. Services may know `requirements` of
 * rentals.
 */
export function asSent({
  db_id,
  entry_value,
  monthly_income,
  vacation_start,
  vacation_end,
  requirements,
  ...deal
}: Deal & { requirements?: unknown }): Partial<Deal> {
  return {
    ...deal,
    ...(db_id && { db_id }),
    ...(deal.interest === 'buy' && { entry_value, monthly_income }),
    ...(deal.interest === 'rent' && { requirements }),
    ...(deal.interest === 'vacation_rental' && { vacation_start, vacation_end }),
  };
}
