import { RequestError } from '#core/requests/request-error';
import { fill } from '#core/utils/fill';

/** The tab with which the fiscal declarations page opens. */
export const FederalIncomeSegmentEnum = { DIMOB: 0, IncomeReport: 1 } as const;
export type FederalIncomeSegmentEnum = (typeof FederalIncomeSegmentEnum)[keyof typeof FederalIncomeSegmentEnum];

/** A landlord's income from one lease in one month. */
export interface MonthIncome {
  /** 1 to 12. */
  month: number;
  rent: number;
  fee: number;
  /** Income tax that the tenant withheld. */
  withheld: number;
}

export interface TaxPayer {
  db_id: string;
  type: string;
  name: string;
  /** The CPF or CNPJ. */
  document: string;
}

/** A landlord's income from one lease in a year. */
export interface LeaseIncome {
  lease: { db_id: number; code: string };
  property_address: string;
  landlord: TaxPayer;
  tenant: TaxPayer;
  months: MonthIncome[];
  rent: number;
  fee: number;
  withheld: number;
}

/** The amount that a buyer paid to one owner of a sold property in a year. */
export interface SaleIncome {
  contract: { db_id: number; code: string };
  property_address: string;
  owner: TaxPayer;
  buyer: TaxPayer;
  value: number;
}

/** The DIMOB, the yearly declaration of real-estate activities. */
export interface Dimob {
  year: number;
  /** Null if the file was never created. */
  generated_at: string | null;
  url: string;
  /** Current figures. The file has those of the day on which it was created. */
  incomes: LeaseIncome[];
  sales: SaleIncome[];
  rent: number;
  fee: number;
  withheld: number;
  /** Landlords, owners and payers without CPF or CNPJ. The tax office refuses a file without them. */
  missing: TaxPayer[];
  /** What was paid in the year for leases and sales that the declaration doesn't include. */
  left_out: number;
}

/** Without the incomes the page would say that there is nothing to declare. */
export function failUnread(): never {
  throw new RequestError(502, '500');
}

export function fillDimob(year: number, given: Partial<Dimob>): Dimob {
  const incomes = given.incomes ?? failUnread();
  const empty = { generated_at: null, url: '', sales: [], rent: 0, fee: 0, withheld: 0, missing: [], left_out: 0 };
  return fill<Dimob>({ year, incomes, ...empty }, given);
}

/** A landlord's income in a year, for the landlord's tax return. */
export interface LandlordIncomeReport {
  year: number;
  landlord: TaxPayer;
  incomes: LeaseIncome[];
  rent: number;
  fee: number;
  withheld: number;
  /** When the report was last sent to the landlord. */
  sent_at: string | null;
}
