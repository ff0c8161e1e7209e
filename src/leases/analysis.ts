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

/** Who analyses. */
export const AnalysisType = { fc_analise: 'fc_analise' } as const;
export type AnalysisType = keyof typeof AnalysisType;

export const AnalysisSuitorStatus = {
  for_analysis: 'for_analysis',
  analyzed: 'analyzed',
  reanalyze: 'reanalyze',
} as const;
export type AnalysisSuitorStatus = keyof typeof AnalysisSuitorStatus;

/** What an applicant is to the lease. */
export const AnalysisSuitorType = {
  tenant: 'tenant',
  guarantor: 'guarantor',
  tenant_spouse: 'tenant_spouse',
  guarantor_spouse: 'guarantor_spouse',
  others: 'others',
} as const;
export type AnalysisSuitorType = keyof typeof AnalysisSuitorType;

/** The form's mode. */
export const AnalysisState = { CREATE: 0, EDIT: 1 } as const;
export type AnalysisState = (typeof AnalysisState)[keyof typeof AnalysisState];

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

/** How an income is proved. */
export type IncomeFilter = 'unreported_income' | 'reported_income' | 'bank_transition' | 'credit_card_limit';

export interface CfAnalysisFinancialProfile {
  income_filter: IncomeFilter;
  source_income: AnalysisSourceIncome;
  value: number | null;
  secondary_source_income: AnalysisSourceIncome | '';
  secondary_value: number;
}

/** How the applicant stood in the contacts when they were added. */
export interface SuitorContact {
  db_id: string;
  /** Instead of the applicant's own, in what the server sends. */
  contact_id?: string;
  contact_type: 'person' | 'organization';
  /** The contact's own kind: a lead applies as a person. */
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

/** One applicant. */
export interface CfAnalysisSuitor {
  action?: EntryAction;
  contact_id: string;
  contact_type: 'person' | 'organization';
  suitor_type: AnalysisSuitorType;
  status?: AnalysisSuitorStatus;
  /** Organizations have none. */
  financial_profile?: CfAnalysisFinancialProfile | null;
  suitor: SuitorContact;
  /** What the provider and the credit bureau think of the applicant. */
  score_fc?: number | null;
  score_serasa?: number | null;
  /** On the device: whether the contact's CPF or CNPJ is known. */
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
  /** Markup. */
  seem: string;
  recommendation: string;
  file: CfAnalysisFile | null;
  /** Nobody was asked: this machine answers in the provider's place. */
  simulated?: boolean;
}

/** An assessment of those who want to rent, made by an outside provider. */
export interface CfAnalysis {
  /** Null until the server knows the analysis. */
  db_id: string | null;
  name: string;
  type: AnalysisType;
  status: AnalysisStatus;
  created_at: string | null;
  lease_value: number;
  iptu_value: number;
  condominium_value: number;
  total_value: number;
  /** A lease or a deal, never both. */
  lease: { db_id: string; code: string; title: string; source: string } | null;
  deal: { deal_key: string; title: string } | null;
  property: (Pick<Property, 'db_id' | 'code' | 'address'> & Partial<Pick<Property, 'owners' | '_id'>>) | null;
  suitors: CfAnalysisSuitor[];
  report: CfAnalysisReport | null;
  user: Pick<UserProfile, 'firstname' | 'lastname' | 'email' | 'profile_image_url'> | null;
}

/** What the analysis of one applicant costs. */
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

/** One page of the list; the last one has an empty cursor. */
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
