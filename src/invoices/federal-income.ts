/** What the fiscal declarations page shows first. */
export const FederalIncomeSegmentEnum = { DIMOB: 0, IncomeReport: 1 } as const;
export type FederalIncomeSegmentEnum = (typeof FederalIncomeSegmentEnum)[keyof typeof FederalIncomeSegmentEnum];

/** What a landlord has earned by a lease in a month. */
export interface MonthIncome {
  /** From 1. */
  month: number;
  rent: number;
  fee: number;
  /** Income tax that the tenant has withheld. */
  withheld: number;
}

export interface TaxPayer {
  db_id: string;
  type: string;
  name: string;
  /** The CPF or CNPJ. */
  document: string;
}

/** One landlord's part of one lease in a year. */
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

/** What a buyer has paid one owner of a sold property in a year. */
export interface SaleIncome {
  contract: { db_id: number; code: string };
  property_address: string;
  owner: TaxPayer;
  buyer: TaxPayer;
  value: number;
}

/** The yearly declaration of real-estate activities. */
export interface Dimob {
  year: number;
  /** Nothing while it was never generated. */
  generated_at: string | null;
  url: string;
  /** What it declares now; the file holds what was there when it was generated. */
  incomes: LeaseIncome[];
  sales: SaleIncome[];
  rent: number;
  fee: number;
  withheld: number;
  /** Who lacks a CPF or CNPJ. The tax office takes no file without them. */
  missing: TaxPayer[];
}

/** A landlord's income in a year, for the landlord's own tax return. */
export interface LandlordIncomeReport {
  year: number;
  landlord: TaxPayer;
  incomes: LeaseIncome[];
  rent: number;
  fee: number;
  withheld: number;
  /** When the landlord was last sent it. */
  sent_at: string | null;
}
