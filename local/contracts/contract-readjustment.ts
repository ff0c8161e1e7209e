import { toCents } from '#core/money/money';
import type { Readjustment } from '#local/leases/lease-records';
import { financialToday } from '#local/financial/cash-book';
import { accumulatedIn } from '#local/leases/billing/readjustment';
import type { Services } from '#local/services';
import { agencyMoney } from '#local/settings/agency-money';
import { contractRecords, nextReadjustment, type StoredContract } from './contract-records.ts';
import { tellContract } from './contract-history.ts';

type Needs = Pick<Services, 'db' | 'documents'>;

const decimal = new Intl.NumberFormat('pt-BR', { minimumFractionDigits: 2 });

/** Lets every contract follow its index whose year is over. Whoever reads contracts or writes their invoices calls it first. */
export function readjustContracts(services: Needs, database: string, today = financialToday()): void {
  const records = contractRecords(services);
  for (const due of records.all(database, { readjusted: { from: '1', to: today } })) {
    let contract = due;
    for (let day = nextReadjustment(contract); day && day <= today; day = nextReadjustment(contract)) {
      const index = contract.annual_readjustment!.name;
      const percent = accumulatedIn(index, day);
      const from = contract.monthly_value;
      const change: Readjustment = { day, index, percent, from, to: toCents(from * (1 + percent / 100)) };
      contract = records.update(database, contract.db_id, {
        monthly_value: change.to,
        value: toCents(change.to * contract.duration),
        last_annual_readjustment_at: day,
        readjustments: [...contract.readjustments, change],
      })!;
      tellReadjustment(services, database, contract, change);
    }
  }
}

export function tellReadjustment(
  services: Needs,
  database: string,
  contract: StoredContract,
  { day, index, percent, from, to }: Readjustment,
): void {
  const money = agencyMoney(services, database);
  const content = `${index} (${decimal.format(percent)} %): ${money(from)} → <b>${money(to)}</b>`;
  tellContract(services, database, contract, 'contract_readjusted', { content, at: `${day}T03:00:00.000Z` });
}
