import type { ContactLink, EntryAction } from '#contacts/contact';
import type { Day } from '#core/dates/day';
import { today } from '#core/dates/instant';
import { fill } from '#core/utils/fill';
import type { GuaranteeType } from './lease-enums';

/** One way to pay a surety bond, as the insurance broker offers it. */
export interface BrokerPaymentOption {
  insurance_name: string;
  payment_condition: string;
  /** How many installments, and how much each of them is. */
  recurrent_total: number;
  recurrent_value: number;
  /** The whole premium. */
  value: number;
}

/** A plan of the rent-guarantee firm. */
export interface CredPagoPlanOption {
  name: string;
  /** For a year. */
  value: number;
  max_installment: number;
  setup: { value: number; maxInstallment: number }[];
}

/** The broker's answer to a request for a surety bond. */
export interface GuaranteeQuote {
  /** Needed to hire what was offered. */
  id: string;
  payment_options: BrokerPaymentOption[];
  /** No insurer was asked: this machine answers in its place. */
  simulated?: boolean;
}

/** The figures of a guarantee; which of them there are depends on its kind. */
export interface LeaseGuaranteeDetails {
  value?: number;
  description?: string;
  guarantor_type?: string;
  bail_type?: string;
  surety_bond_number?: string;
  capital_value?: number;
  bond_application_number?: string | number;
  recurrent_total?: number;
  recurrent_value?: number;
  payment_condition?: string;
  /** The quote that the bond is hired by, and the last one whole. */
  id?: string | null;
  last_quote?: GuaranteeQuote | null;
  contract_id?: string | null;
  iptu_value?: number;
  condominium_value?: number;
  water_value?: number;
  light_value?: number;
  gas_value?: number;
  property_damage?: boolean;
  indoor_painting?: boolean;
  external_painting?: boolean;
  contract_fine?: boolean;
  tenant_mother_name?: string;
  other_taxes?: number;
  guarantee_description?: string;
  guarantee_value?: number;
  guarantee_installment?: number;
  guarantee_installment_value?: number;
  /** Older records have it as a text, "R$ 150". */
  setup_value?: number | string;
  setup_installment?: number;
  credpago_type?: string;
  property_id?: string;
  credit_approval_rate?: number;
  [more: string]: unknown;
}

export interface LeaseGuarantee {
  guarantee_type: GuaranteeType | '';
  /** Empty while nobody has chosen them. */
  start_at: Day;
  end_at: Day;
  /** The guarantors, or the insurer or guarantee firm; the first one foremost. */
  sponsors: (ContactLink & { email?: string })[];
  details: LeaseGuaranteeDetails;
}

export function fillLeaseGuarantee(given: Partial<LeaseGuarantee> = {}): LeaseGuarantee {
  return fill<LeaseGuarantee>(
    { guarantee_type: 'none', start_at: today(), end_at: today(), sponsors: [], details: {} },
    given,
  );
}

/** A fire insurance, or another insurance or service that goes with the lease. */
export interface LeaseInsurance {
  action?: EntryAction;
  /** A translation key or the user's own words. */
  description: string;
  start_at: Day;
  end_at: Day;
  value: number;
  notes: string;
  /** Entered by hand, or quoted and hired through the insurance broker. */
  source: 'kavori' | 'migra';
  /** What is insured against fire. */
  base_value: number;
  company_type: '' | 'service' | 'deposit' | 'factory' | 'commerce' | 'office_clinic';
  assistance: '' | 'basic' | 'intermediate' | 'complete' | 'no_assistance' | 'yes' | 'no';
  installments: number;
  installment_value: number;
  values_simulated: unknown;
  /** While the wizard is open: the item that charges it has been made. */
  item_created?: boolean;
  /** Set once the insurance is hired. */
  insurance_id: string | null;
  status: '' | 'active' | 'canceled';
}

export function fillLeaseInsurance(given: Partial<LeaseInsurance> = {}): LeaseInsurance {
  return fill<LeaseInsurance>(
    {
      description: '',
      start_at: today(),
      end_at: today(),
      value: 0,
      notes: '',
      source: 'kavori',
      base_value: 0,
      company_type: '',
      assistance: '',
      installments: 0,
      installment_value: 0,
      values_simulated: null,
      insurance_id: null,
      status: '',
    },
    given,
  );
}
