import { contactName } from '#contacts/contact';
import type { PhoneEntry } from '#core/user/user-profile';
import { editedOver } from '#core/utils/edited-over';
import type {
  AnalysisSourceIncome,
  AnalysisSuitorType,
  CfAnalysisFinancialProfile,
  CfAnalysisSuitor,
  IncomeFilter,
  SuitorContact,
} from '../../analysis';
import type { Lease } from '../../lease';

/** A contact from a search, deal or lease. Each of them names some fields differently. */
export interface Applicant {
  db_id?: string | null;
  type?: string;
  contact_type?: string;
  code?: string;
  name?: string;
  fullname?: string;
  email?: string | string[] | null;
  emails?: string[];
  phone?: PhoneEntry | PhoneEntry[] | null;
  phones?: PhoneEntry[];
  profile_image_url?: string | null;
  image_url?: string | null;
}

export const INCOME_KINDS = ['unreported_income', 'reported_income', 'bank_transition', 'credit_card_limit'] as const;

export const REPORTED_SOURCES: readonly AnalysisSourceIncome[] = [
  'public_official_clt',
  'public_official_statutory',
  'businessman',
  'autonomous',
  'retired',
  'rental_income',
  'alimony',
  'other',
];

export const NO_INCOME: CfAnalysisFinancialProfile = {
  income_filter: 'unreported_income',
  source_income: 'unreported_income',
  value: 0,
  secondary_source_income: '',
  secondary_value: 0,
};

export const suitorKey = ({ contact_id, suitor }: CfAnalysisSuitor): string =>
  String(contact_id || (suitor.contact_id ?? suitor.db_id));

/** Removed applicants stay in the list until the next save. */
export const isPresent = ({ action }: CfAnalysisSuitor): boolean => action !== 'DELETE';

/** The provider treats leads as persons. */
export function snapshotOf(contact: Applicant): SuitorContact {
  const kind = contact.type ?? contact.contact_type;
  const contact_type = kind === 'organization' ? kind : 'person';
  return {
    db_id: String(contact.db_id),
    contact_type,
    type: kind === 'lead' ? kind : contact_type,
    fullname: contactName(contact),
    name: contact.name || contactName(contact),
    code: contact.code ?? '',
    email: [contact.email].flat()[0] || (contact.emails?.[0] ?? null),
    phone: [contact.phone].flat()[0] ?? contact.phones?.[0] ?? null,
    profile_image_url: contact.profile_image_url ?? contact.image_url ?? null,
  };
}

/** Adds an applicant unless it is already there. One that was removed before returns with its income and scores. */
export function addSuitor(
  suitors: CfAnalysisSuitor[],
  contact: Applicant,
  suitor_type: AnalysisSuitorType = 'tenant',
): CfAnalysisSuitor[] {
  const suitor = snapshotOf(contact);
  const known = suitors.find((one) => suitorKey(one) === suitor.db_id);
  if (known && isPresent(known)) return suitors;
  if (known) return [...suitors.filter((one) => one !== known), { ...known, suitor_type, action: 'PUT' }];
  const { db_id: contact_id, contact_type } = suitor;
  const income = contact_type === 'person' && { financial_profile: NO_INCOME };
  return [...suitors, { action: 'POST', contact_id, contact_type, suitor_type, suitor, ...income }];
}

/** Adds the tenants, and the guarantors if the guarantee is by persons. Insurers aren't applicants. */
export function addLeaseSuitors(
  suitors: CfAnalysisSuitor[],
  { tenants, guarantee }: Pick<Lease, 'tenants' | 'guarantee'>,
): CfAnalysisSuitor[] {
  const sponsors = guarantee?.guarantee_type === 'guarantor' ? (guarantee.sponsors ?? []) : [];
  return sponsors.reduce(
    (list, sponsor) => addSuitor(list, { ...sponsor, db_id: sponsor.contact_id ?? sponsor.db_id }, 'guarantor'),
    tenants.reduce((list, tenant) => addSuitor(list, tenant), suitors),
  );
}

/** Marks an applicant for deletion. One that was never stored is just removed. */
export function removeSuitor(suitors: CfAnalysisSuitor[], key: string): CfAnalysisSuitor[] {
  return suitors.flatMap((one) => {
    if (suitorKey(one) !== key) return [one];
    return one.action === 'POST' ? [] : [{ ...one, action: 'DELETE' }];
  });
}

export function changeSuitor(
  suitors: CfAnalysisSuitor[],
  key: string,
  changes: Partial<CfAnalysisSuitor>,
): CfAnalysisSuitor[] {
  return suitors.map((one) => (suitorKey(one) === key ? { ...one, ...changes, action: one.action ?? 'PUT' } : one));
}

/** Applies the user's edits to the newer list `now`. Applicants that a colleague has removed stay removed. */
export function mergeSuitors(
  edited: readonly CfAnalysisSuitor[],
  before: readonly CfAnalysisSuitor[],
  now: readonly CfAnalysisSuitor[],
): CfAnalysisSuitor[] {
  const same = (list: readonly CfAnalysisSuitor[], one: CfAnalysisSuitor): CfAnalysisSuitor | undefined =>
    list.find((other) => suitorKey(other) === suitorKey(one));
  const kept = now.map((latest) => {
    const one = same(edited, latest);
    return one ? editedOver(one, same(before, latest) ?? {}, latest) : latest;
  });
  return [...kept, ...edited.filter((one) => one.action === 'POST' && !same(now, one))];
}

/** The server stores only the source of an income, so the kind is derived from it. */
function incomeKindOf(source: AnalysisSourceIncome): IncomeFilter {
  return INCOME_KINDS.find((kind) => kind === source) ?? 'reported_income';
}

export function withIncomeKind(
  profile: CfAnalysisFinancialProfile,
  income_filter: IncomeFilter,
): CfAnalysisFinancialProfile {
  if (income_filter !== 'reported_income') {
    const value = income_filter === 'unreported_income' ? null : profile.value;
    // Clear the second income, which is hidden for this kind.
    return { ...NO_INCOME, income_filter, source_income: income_filter, value };
  }
  const reported = REPORTED_SOURCES.includes(profile.source_income);
  return {
    ...profile,
    income_filter,
    source_income: reported ? profile.source_income : 'public_official_statutory',
    value: profile.value ?? 0,
    secondary_value: profile.secondary_value || 0,
  };
}

/** Adds the fields that only the form uses. */
export function openedSuitor(stored: CfAnalysisSuitor): CfAnalysisSuitor {
  const { financial_profile: income, suitor } = stored;
  return {
    ...stored,
    ...((suitor.cpf || suitor.cnpj) && { document_valid: true }),
    ...(income && { financial_profile: { ...income, income_filter: incomeKindOf(income.source_income) } }),
  };
}

/** The translation key of what is missing in a person's income. */
export function incomeFault(applicant: CfAnalysisSuitor): string | undefined {
  const income = applicant.financial_profile;
  if (!income || applicant.contact_type !== 'person' || !isPresent(applicant)) return undefined;
  if (income.income_filter !== 'unreported_income' && !income.value) return 'income_value_required';
  const second = income.income_filter === 'reported_income' && income.secondary_source_income;
  return second && !income.secondary_value ? 'secondary_value_required' : undefined;
}
