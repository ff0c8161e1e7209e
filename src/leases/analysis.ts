import type { EntryAction } from '#contacts/contact';
import type { ContactKind } from '#contacts/contact-enums';
import type { PhoneEntry, UserProfile } from '#core/user/user-profile';
import { fill } from '#core/utils/fill';
import type { Property } from '#properties/property';

export const AnalysisStatus = {
  draft: 'draft',
  send_to_analysis: 'send_to_analysis',
  waiting_analysis: 'waiting_analysis',
  analysis_done: 'analysis_done',
  reanalyze: 'reanalyze',
} as const;
export type AnalysisStatus = keyof typeof AnalysisStatus;

/** The provider that makes the analysis. */
export const AnalysisType = { fc_analise: 'fc_analise' } as const;
export type AnalysisType = keyof typeof AnalysisType;

export const AnalysisSuitorStatus = {
  for_analysis: 'for_analysis',
  analyzed: 'analyzed',
  reanalyze: 'reanalyze',
} as const;
export type AnalysisSuitorStatus = keyof typeof AnalysisSuitorStatus;

/** The applicant's part in the lease. */
export const AnalysisSuitorType = {
  tenant: 'tenant',
  guarantor: 'guarantor',
  tenant_spouse: 'tenant_spouse',
  guarantor_spouse: 'guarantor_spouse',
  others: 'others',
} as const;
export type AnalysisSuitorType = keyof typeof AnalysisSuitorType;

/** What the form does. */
export const AnalysisState = { CREATE: 0, EDIT: 1 } as const;

export const AnalysisSourceIncome = {
  unreported_income: 'unreported_income',
  public_official_statutory: 'public_official_statutory',
  public_official_clt: 'public_official_clt',
  businessman: 'businessman',
  autonomous: 'autonomous',
  retired: 'retired',
  rental_income: 'rental_income',
  alimony: 'alimony',
  credit_card_limit: 'credit_card_limit',
  bank_transition: 'bank_transition',
  other: 'other',
} as const;
export type AnalysisSourceIncome = keyof typeof AnalysisSourceIncome;

/** The kind of proof for an income. */
export type IncomeFilter = 'unreported_income' | 'reported_income' | 'bank_transition' | 'credit_card_limit';

export interface CfAnalysisFinancialProfile {
  income_filter: IncomeFilter;
  source_income: AnalysisSourceIncome;
  value: number | null;
  secondary_source_income: AnalysisSourceIncome | '';
  secondary_value: number;
}

/** A copy of the contact from when it was added as an applicant. */
export interface SuitorContact {
  db_id: string;
  /** The server sends this instead of `CfAnalysisSuitor.contact_id`. */
  contact_id?: string;
  contact_type: 'person' | 'organization';
  /** The contact's own kind, which may be a lead; `contact_type` says "person" for leads. */
  type: ContactKind;
  fullname: string;
  name: string;
  code: string;
  email: string | null;
  phone: PhoneEntry | null;
  profile_image_url: string | null;
  cpf?: string;
  cnpj?: string;
}

export interface CfAnalysisSuitor {
  action?: EntryAction;
  contact_id: string;
  contact_type: 'person' | 'organization';
  suitor_type: AnalysisSuitorType;
  status?: AnalysisSuitorStatus;
  /** Null for organizations. */
  financial_profile?: CfAnalysisFinancialProfile | null;
  suitor: SuitorContact;
  /** Scores by the provider and by the credit bureau. */
  score_fc?: number | null;
  score_serasa?: number | null;
  /** Only in the form: whether the contact has a CPF or CNPJ. */
  document_valid?: boolean;
}

export interface CfAnalysisFile {
  name: string;
  size: string;
  url: string;
  /** A media type, or "link". */
  file_type: string;
}

export interface CfAnalysisReport {
  /** HTML. */
  seem: string;
  recommendation: string;
  file: CfAnalysisFile | null;
  /** True from the local services, which invent the report instead of asking a provider. */
  simulated?: boolean;
}

/** A credit check of the applicants for a lease, made by an outside provider. */
export interface CfAnalysis {
  /** Null until the analysis is stored. */
  db_id: string | null;
  name: string;
  type: AnalysisType;
  status: AnalysisStatus;
  created_at: string | null;
  lease_value: number;
  iptu_value: number;
  condominium_value: number;
  total_value: number;
  /** At most one of `lease` and `deal` is set. */
  lease: { db_id: string; code: string; title: string; source: string } | null;
  deal: { deal_key: string; title: string } | null;
  property: (Pick<Property, 'db_id' | 'code' | 'address'> & Partial<Pick<Property, 'owners' | '_id'>>) | null;
  suitors: CfAnalysisSuitor[];
  report: CfAnalysisReport | null;
  user: Pick<UserProfile, 'firstname' | 'lastname' | 'email' | 'profile_image_url'> | null;
}

/** The price of analyzing one applicant. */
export interface AnalysisFeeValues {
  value: number;
  organization_value: number;
}

export interface AnalysisFilter {
  type: AnalysisType | 'all';
  status: AnalysisStatus | 'all';
  /** The column that the list is sorted by. */
  order_by?: string;
  sort_by?: 'asc' | 'desc';
}

/** One page of the list. `cursor` is empty on the last page. */
export interface AnalysisPage {
  analyses: CfAnalysis[];
  cursor: string;
  count: number;
}

/** A new analysis, or a given one with every known field. */
export function fillAnalysis(given: Partial<CfAnalysis> = {}): CfAnalysis {
  return fill<CfAnalysis>(
    {
      db_id: null,
      name: '',
      type: 'fc_analise',
      status: 'send_to_analysis',
      created_at: null,
      lease_value: 0,
      iptu_value: 0,
      condominium_value: 0,
      total_value: 0,
      lease: null,
      deal: null,
      property: null,
      suitors: [],
      report: null,
      user: null,
    },
    given,
  );
}
