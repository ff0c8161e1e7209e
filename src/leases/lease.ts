import type { BankAccountEntry, Contact, PixKey } from '#contacts/contact';
import type { ContactKind } from '#contacts/contact-enums';
import type { Day } from '#core/dates/day';
import { today } from '#core/dates/instant';
import type { PhoneEntry } from '#core/user/user-profile';
import { fill } from '#core/utils/fill';
import { fillLeaseGuarantee, type LeaseGuarantee, type LeaseInsurance } from '#leases/lease-guarantee';
import type { OwnerShare, Property } from '#properties/property';
import type {
  BillingMode,
  LeaseStatus,
  LeaseType,
  ManagementType,
  NextInvoiceOption,
  OnlendingMode,
  OnlendingType,
  PayoutDayMode,
  ReceiptMethod,
  VacationRentalReceiptMethod,
} from './lease-enums';
import type { LeaseItem } from './lease-item';
import type { FormerPrice } from './rent';

/** A price index that rents follow. `db_id` is null for "without_readjustment". */
export interface ReadjustmentIndex {
  name: string;
  db_id: string | null;
}

export const WITHOUT_READJUSTMENT: ReadjustmentIndex = { name: 'without_readjustment', db_id: null };

export interface LeaseParty extends Pick<
  Contact,
  'db_id' | 'code' | 'name' | 'fullname' | 'profile_image_url' | 'email' | 'emails' | 'phone'
> {
  type: ContactKind;
  contact_type?: ContactKind;
  phones?: PhoneEntry[];
  /** Formatted with dots and dashes. Persons have a `cpf`, organizations a `cnpj`. */
  cpf?: string;
  cnpj?: string;
}

export interface LeaseTenant extends LeaseParty {
  /** The tenant who pays the invoices. */
  payer: boolean;
}

/** An owner of the let property. `landlord_account_id` is the account in which the rent is booked. */
export interface LeaseOwner extends OwnerShare {
  db_id?: string;
  fullname?: string;
  phones?: PhoneEntry[];
  cpf?: string;
  cnpj?: string;
  landlord_account_id?: string | null;
}

export type LeaseProperty = Partial<Omit<Property, 'owners'>> & { owners: LeaseOwner[] };

/** A contact that receives a share of the rent, and its account. */
export interface LeaseBeneficiary extends LeaseParty {
  /** The share of all that is paid out. */
  percent: number;
  bank_data: BankAccountEntry | null;
  split_pix: Pick<PixKey, 'pix_key' | 'pix_key_type'> | null;
}

export interface ManagementFee {
  management_type: ManagementType | '';
  /** For each rent after the first: as an amount and as a percentage. */
  value: number;
  percent: number;
  /** For the first rent. */
  first_rent_value: number;
  first_rent_percent: number;
}

/** A part of the fee on the first rent, when the fee is taken from several invoices. */
export interface FirstRentInstallment {
  value: number;
  percent?: number;
  /** Set when the invoice that takes this part exists. */
  invoice_id: string | null;
}

export interface Onlending {
  onlending_type: OnlendingType;
  onlending_mode: OnlendingMode;
  /** Pay out on a fixed day of the month, or some days after the rent was received. */
  mode: PayoutDayMode;
  /** One of `dueDays`. */
  fixed_day: string;
  amount_days: number;
}

export interface VacationRentalInstallment {
  value: number;
  due_date: Day;
  description: string;
  /** Set when the invoice for this installment exists. */
  invoice_id: string | null;
}

export interface LeaseTermination {
  move_out_date: Day | null;
  reason: string;
  calculate_proportional_days: boolean;
  /** What the tenant still owes. */
  installments: VacationRentalInstallment[];
}

export interface LeaseNotification {
  send_invoice_to_tenant: boolean;
  send_overdue_notification_to_tenant: boolean;
  send_onlending_to_landlord: boolean;
  send_due_notification_to_sponsor: boolean;
  send_guarantee_closeduedate_to_tenant: boolean;
  send_insurance_closeduedate_to_tenant: boolean;
  send_invoice_to_tenant_whatsapp: boolean;
  send_landlord_onlending_whatsapp: boolean;
  send_notification_readjustment: boolean;
  send_whatsapp_notification_readjustment: boolean;
}

export interface LeaseChecklistItem {
  /** A text that the agency wrote. */
  name: string;
  checked: boolean;
}

export interface LeaseFile {
  name: string;
  /** A media type, or "link" for a web address. */
  file_type: string;
  size: string;
  status?: string;
  description?: string;
  url: string;
  /** The key of the stored file; missing until the upload has finished. */
  blob_key?: string | null;
}

/** The rental contract between the landlords of a property and its tenants. */
export interface Lease {
  /** Null until the lease is stored. */
  db_id: string | null;
  /** The short number that users see. */
  code: string | null;
  lease_type: LeaseType;
  status: LeaseStatus;
  /** "digital_real_estate" if the lease was made online. */
  source: string;
  created_at: string | null;
  has_invoice: boolean;

  /** Days. For a vacation rental with the local time, such as "2026-03-01T14:00:00.000Z". */
  start_at: string;
  end_at: string;
  duration: number;
  duration_type: string;
  /** The lease continues after `end_at`. */
  indeterminate: boolean;
  termination: LeaseTermination;

  /** The monthly rent; for a vacation rental, the price of the whole stay. */
  value: number;
  daily_value: number;
  /** The first rent of a lease that had started before it was registered here (`in_progress`). */
  initial_value: number;
  in_progress: boolean;
  /** The present rent, if `value` was agreed for later. Set by the server. */
  former_price?: FormerPrice | null;
  /** One of `dueDays`. */
  due_day: string;
  billing_mode: BillingMode;
  /** The rent for the first, partial month is billed with the following one. */
  first_rental_in_next_invoice: boolean;
  annual_readjustment: ReadjustmentIndex;
  last_annual_readjustment_at: Day;
  receipt_method: ReceiptMethod;
  fine_charge: boolean;
  fine_percent_late_payment: number;
  interest_charge: boolean;
  interest_percent_late_payment: number;
  /** The agency issues a nota fiscal for its fee. */
  nota_fiscal: boolean;
  /** The tenant withholds income tax from the rent. */
  irrf: boolean;
  irrf_simplified_discount: boolean;
  irrf_management_fee_discount: boolean;
  include_in_dimob: boolean;
  items: LeaseItem[];

  management_fee: ManagementFee;
  first_rental_installment: FirstRentInstallment[];
  /** The first rent minus credits. */
  next_rental_value: number | null;
  onlending: Onlending;
  /** Late-payment fines and interest go to the landlords. */
  onlending_charge: boolean;
  create_onlending_item: boolean;
  /** The landlords get the rent for `guarantee_amount_months` months even if the tenant doesn't pay. */
  guaranteed: boolean;
  guarantee_amount_months: number;
  beneficiaries: LeaseBeneficiary[];
  notification: LeaseNotification;

  next_invoice: NextInvoiceOption;
  next_invoice_value: number | null;
  next_invoice_start_at: Day | null;
  next_invoice_end_at: Day | null;
  next_invoice_due_date: Day | null;
  next_invoice_generate_in: Day | null;
  next_invoice_generate_days_before: number;

  property: LeaseProperty | null;
  /** Only sent with a new lease: the reserve or proposal that it was made from. */
  reserve_id?: number | null;
  tenants: LeaseTenant[];
  guarantee: LeaseGuarantee;
  /** Oldest first. */
  insurances: LeaseInsurance[];

  vacation_rental_receipt_option: { method: VacationRentalReceiptMethod; installments: VacationRentalInstallment[] };
  guests: number | null;
  additional_guests: number | null;
  additional_value_guest: number | null;
  service_fee: number | null;

  files: LeaseFile[];
  checklist: LeaseChecklistItem[];
}

/** A row of a list. `value` is the present rent. */
export type LeaseSummary = Pick<
  Lease,
  'code' | 'status' | 'lease_type' | 'source' | 'value' | 'tenants' | 'management_fee' | 'start_at' | 'end_at'
> & {
  db_id: string;
  property: Pick<Property, 'db_id' | 'code' | 'address' | 'address_complement' | 'neighborhood'> | null;
};

export const leaseNotices: LeaseNotification = {
  send_invoice_to_tenant: true,
  send_overdue_notification_to_tenant: true,
  send_onlending_to_landlord: true,
  send_due_notification_to_sponsor: false,
  send_guarantee_closeduedate_to_tenant: true,
  send_insurance_closeduedate_to_tenant: true,
  send_invoice_to_tenant_whatsapp: false,
  send_landlord_onlending_whatsapp: false,
  send_notification_readjustment: false,
  send_whatsapp_notification_readjustment: false,
};

const noFee: ManagementFee = { management_type: '', value: 0, percent: 0, first_rent_value: 0, first_rent_percent: 0 };
const manualOnlending: Onlending = {
  onlending_type: 'manual',
  onlending_mode: 'without_debit_balance_discount',
  mode: 'amount_days',
  fixed_day: '1',
  amount_days: 2,
};
const noTermination: LeaseTermination = {
  move_out_date: null,
  reason: '',
  calculate_proportional_days: true,
  installments: [],
};

/** The day of a lease's `start_at` or `end_at`, which have a time for vacation rentals. */
export const dayOf = (moment: string): Day => moment.slice(0, 10);

/** The changed fields of a stored lease. */
export type LeaseEdit = Partial<Lease> & Pick<Lease, 'db_id'>;

/** A new lease, or a given one with every known field. */
export function fillLease(given: Partial<Lease> = {}): Lease {
  const start = given.start_at ?? today();
  const defaults: Lease = {
    db_id: null,
    code: null,
    lease_type: 'residential',
    status: 'active',
    source: '',
    created_at: null,
    has_invoice: false,
    start_at: start,
    end_at: start,
    duration: 30,
    duration_type: 'month',
    indeterminate: true,
    termination: noTermination,
    value: 0,
    daily_value: 0,
    initial_value: 0,
    in_progress: false,
    due_day: '5',
    billing_mode: 'normal',
    first_rental_in_next_invoice: false,
    annual_readjustment: WITHOUT_READJUSTMENT,
    last_annual_readjustment_at: start.slice(0, 10),
    receipt_method: 'bank_slip',
    fine_charge: true,
    fine_percent_late_payment: 0,
    interest_charge: true,
    interest_percent_late_payment: 0,
    nota_fiscal: true,
    irrf: false,
    irrf_simplified_discount: false,
    irrf_management_fee_discount: false,
    include_in_dimob: false,
    items: [],
    management_fee: noFee,
    first_rental_installment: [],
    next_rental_value: null,
    onlending: manualOnlending,
    onlending_charge: false,
    create_onlending_item: false,
    guaranteed: false,
    guarantee_amount_months: 0,
    beneficiaries: [],
    notification: leaseNotices,
    next_invoice: '',
    next_invoice_value: null,
    next_invoice_start_at: null,
    next_invoice_end_at: null,
    next_invoice_due_date: null,
    next_invoice_generate_in: null,
    next_invoice_generate_days_before: 0,
    property: null,
    tenants: [],
    guarantee: fillLeaseGuarantee(),
    insurances: [],
    vacation_rental_receipt_option: { method: 'in_cash', installments: [] },
    guests: null,
    additional_guests: null,
    additional_value_guest: null,
    service_fee: null,
    files: [],
    checklist: [],
  };
  return {
    ...fill(defaults, given),
    termination: fill(noTermination, given.termination),
    management_fee: fill(noFee, given.management_fee),
    onlending: fill(manualOnlending, given.onlending),
    notification: fill(leaseNotices, given.notification),
    guarantee: fillLeaseGuarantee(given.guarantee),
    vacation_rental_receipt_option: fill(defaults.vacation_rental_receipt_option, given.vacation_rental_receipt_option),
  };
}
