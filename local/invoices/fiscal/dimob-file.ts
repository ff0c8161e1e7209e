/*
 * Builds the text of the DIMOB file from leases and sales that the caller has already computed.
 * Small helpers bring each value to a fixed width, and `dimobFile` joins them into records whose
 * fields are told apart by position alone. A helper that returned one character too many would
 * shift everything after it in the row.
 */
import { plainTaxNumber } from '#core/validation/tax-number';
import { foldAccents } from '#core/texts/fold-accents';
import type { LeaseIncome, SaleIncome, TaxPayer } from '#invoices/federal-income';

const text = (value: string, length: number): string =>
  foldAccents(value)
    .toUpperCase()
    .replace(/[^\x20-\x7e]/g, ' ')
    .slice(0, length)
    .padEnd(length);
/**
 * Too many digits lose the leading ones: 123 in two places gives 23, while 7 in five gives 00007.
 */
const number = (value: number | string, length: number): string =>
  String(value).replace(/\D/g, '').slice(-length).padStart(length, '0');
const people = (...both: TaxPayer[]): string =>
  both.map(({ document, name }) => text(document, 14) + text(name, 60)).join('');
/**
 * 12.5 becomes 00000000001250, and a negative amount counts as 0.
 */
const cents = (value: number): string => number(Math.round(Math.max(value, 0) * 100), 14);

/** The file for the tax office's program: one line for the agency, and one per owner for each lease or sale. */
export function dimobFile(
  year: number,
  agencyCnpj: string,
  company_name: string,
  incomes: readonly LeaseIncome[],
  sales: readonly SaleIncome[],
): string {
  const cnpj = plainTaxNumber(agencyCnpj);
  const head = `R01${cnpj}${year}0${'0'.repeat(10)}00${'0'.repeat(8)}00${text(company_name, 60)}`;
  const rows = incomes.map(({ lease, landlord, tenant, months, property_address }, i) => {
    // Months without income are filled with zeros, so each lease has twelve groups of 42
    // characters.
    const values = Array.from({ length: 12 }, (_, month) => {
      const { rent = 0, fee = 0, withheld = 0 } = months.find((one) => one.month === month + 1) ?? {};
      return cents(rent) + cents(fee) + cents(withheld);
    });
    return `R02${cnpj}${year}${number(i + 1, 5)}${people(landlord, tenant)}${text(lease.code, 6)}${values.join('')}U${text(property_address, 60)}`;
  });
  const sold = sales.map(
    ({ contract, owner, buyer, value, property_address }, i) =>
      `R04${cnpj}${year}${number(i + 1, 5)}${people(owner, buyer)}${text(contract.code, 6)}${cents(value)}U${text(property_address, 60)}`,
  );
  return [`DIMOB${' '.repeat(369)}`, head, ...rows, ...sold, `T9${' '.repeat(100)}`].join('\r\n') + '\r\n';
}
