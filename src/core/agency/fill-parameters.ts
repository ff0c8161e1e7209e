import type {
  AgencyParameters,
  CodeParameters,
  ContractParameters,
  DigitalRealEstateParameters,
  InvoiceParameters,
  RentalParameters,
  SiteParameters,
  WatermarkParameters,
} from './agency-parameters';
import { fill } from '#core/utils/fill';
import type { RealEstate } from './real-estate';

/** All settings with their defaults filled in. Forms edit this, and new leases and contracts read it. */
export interface FilledParameters {
  database: string;
  namespace_administrator: string;
  real_estate_data: RealEstate;
  codes: CodeParameters[];
  rental: RentalParameters;
  invoice: InvoiceParameters;
  contract: ContractParameters;
  /** Null until the agency sets up online renting. */
  digital_real_estate: DigitalRealEstateParameters | null;
  site_params: SiteParameters;
  watermark: WatermarkParameters;
  block_duplicate_contacts: boolean;
  save_calendar_when_send_whatsapp: boolean;
}

const RENTAL: RentalParameters = {
  interest_percent: 0,
  late_payment_fine_percent: 0,
  management_fee_percent: 0,
  first_management_fee_percent: 0,
  default_service_fee: 0,
  billing_days: 0,
  guarantee_expiring_notify_days: 30,
  insurance_expiring_notify_days: 30,
  user_default: null,
  users_to_vacation_rental: ['all'],
  categories: {},
  onlending_report_auto_send_by_email: true,
  insurance_base_value: 0,
  property_damage: false,
  indoor_painting: false,
  external_painting: false,
  contract_fine: false,
};

const CONTRACT: ContractParameters = {
  interest_percent: 0,
  late_payment_fine_percent: 0,
  billing_days: 10,
  invoice_sending_suspend_days: 0,
  transference_data: '',
  email: '',
  user_default: null,
};

const DIGITAL: DigitalRealEstateParameters = {
  active: false,
  user_default: null,
  agreement_residential_default: null,
  agreement_commercial_default: null,
  agreement_residential_guarantor_default: null,
  agreement_commercial_guarantor_default: null,
  agreement_residential_bail_default: null,
  agreement_commercial_bail_default: null,
  agreement_residential_credpago_default: null,
  agreement_commercial_credpago_default: null,
  agreement_residential_porto_default: null,
  agreement_commercial_porto_default: null,
  take_off_keys_text: '',
  credit_approval_rate: 0,
  bail_guarantee: 0,
  manual_surety_bond: '',
  allowed_billing_days: ['all'],
};

/** The settings of online renting, with defaults where the agency has saved none. */
export function fillDigitalParameters(digital?: Partial<DigitalRealEstateParameters>): DigitalRealEstateParameters {
  return fill(DIGITAL, digital);
}

export function fillParameters(parameters: AgencyParameters): FilledParameters {
  const { rental, contract, digital_real_estate: digital } = parameters;
  return {
    database: parameters.database ?? '',
    namespace_administrator: parameters.namespace_administrator ?? '',
    real_estate_data: parameters.real_estate_data ?? {},
    codes: parameters.codes ?? [],
    rental: withNoticeDays(fill(RENTAL, rental)),
    invoice: fill<InvoiceParameters>({ installment: 'disabled' }, parameters.invoice),
    // At least one day: invoices are made before their due date.
    contract: { ...fill(CONTRACT, contract), billing_days: contract?.billing_days || CONTRACT.billing_days },
    digital_real_estate: digital ? fillDigitalParameters(digital) : null,
    site_params: parameters.site_params ?? {},
    watermark: fill<WatermarkParameters>(
      { position: 'CENTER', density: 50, save_original: false },
      parameters.watermark,
    ),
    block_duplicate_contacts: parameters.block_duplicate_contacts === true,
    save_calendar_when_send_whatsapp: parameters.save_calendar_when_send_whatsapp !== false,
  };
}

/** The lease settings to store. `billing_days` is at least 1: invoices are made before their due date. */
export function rentalToSave(rental: RentalParameters): RentalParameters {
  return { ...withNoticeDays(rental), billing_days: Math.max(1, rental.billing_days || 1) };
}

function withNoticeDays(rental: RentalParameters): RentalParameters {
  const days = (given: number): number => (!given || given > 90 ? 30 : given);
  return {
    ...rental,
    guarantee_expiring_notify_days: days(rental.guarantee_expiring_notify_days),
    insurance_expiring_notify_days: days(rental.insurance_expiring_notify_days),
  };
}

/** Whether the server generates the codes of this kind of record. Forms then have no field for the code. */
export function generatesCodes({ codes }: Pick<AgencyParameters, 'codes'>, codeType: string): boolean {
  return codes?.find((code) => code.code_type === codeType)?.auto_generate === true;
}
