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

/** A plan of CredPago, the rent-guarantee firm. */
export interface CredPagoPlanOption {
  name: string;
  /** The price for a year. */
  value: number;
  max_installment: number;
  setup: { value: number; maxInstallment: number }[];
}

/** The broker's answer to a request for a surety bond. */
export interface GuaranteeQuote {
  /** Sent back to hire one of the options. */
  id: string;
  payment_options: BrokerPaymentOption[];
  /** True from the local services, which invent the offer instead of asking an insurer. */
  simulated?: boolean;
}

/** The fields of all kinds of guarantee; each kind uses some of them. */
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
  /** The id of the quote that the bond is hired with, and the latest quote in full. */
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
  /** Older records hold a text such as "R$ 150". */
  setup_value?: number | string;
  setup_installment?: number;
  credpago_type?: string;
  property_id?: string;
  credit_approval_rate?: number;
  [more: string]: unknown;
}

export interface LeaseGuarantee {
  guarantee_type: GuaranteeType | '';
  /** Empty until the user chooses them. */
  start_at: Day;
  end_at: Day;
  /** The guarantors, or the insurer or guarantee firm. Lists show the first one. */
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
  /** A translation key, or the user's own text. */
  description: string;
  start_at: Day;
  end_at: Day;
  value: number;
  notes: string;
  /** "kavori": entered by hand. "migra": quoted and hired through the insurance broker. */
  source: 'kavori' | 'migra';
  /** The sum insured against fire. */
  base_value: number;
  company_type: '' | 'service' | 'deposit' | 'factory' | 'commerce' | 'office_clinic';
  assistance: '' | 'basic' | 'intermediate' | 'complete' | 'no_assistance' | 'yes' | 'no';
  installments: number;
  installment_value: number;
  values_simulated: unknown;
  /** Only in the wizard: the item that charges this insurance has been added to the lease. */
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
