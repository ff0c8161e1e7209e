/*
 * Brings contract prices up to date when a yearly readjustment is due. `readjustContracts` finds
 * the due contracts by their `new_price` column and hands each to `readjustContract`, which stores
 * one readjustment after another and writes each to the contract's history.
 */
import type { Day } from '#core/dates/day';
import { toCents } from '#core/money/money';
import type { Readjustment } from '#local/leases/lease-records';
import { agencyDay } from '#local/settings/agency-day';
import { noteOf, readjustmentOn, withReadjustment } from '#local/leases/billing/readjustment';
import type { Services } from '#local/services';
import { contractRecords, newPriceFrom, newPriceOn, type StoredContract } from './contract-records.ts';
import { tellContract } from './contract-history.ts';

type Needs = Pick<Services, 'db' | 'documents'>;

/**
 * Readjusts the price of every contract whose year is over. Call it before reading contracts or generating invoices.
 */
export function readjustContracts(services: Needs, database: string, today = agencyDay()): void {
  // Contracts with no readjustment due have an empty `new_price`, which the start '1' leaves out.
  services.db.forEach(contractRecords(services).all(database, { new_price: { from: '1', to: today } }), (due) =>
    readjustContract(services, database, due, today),
  );
}

/** Readjusts one contract's price until it is valid for the next invoice. */
export function readjustContract(
  services: Needs,
  database: string,
  stored: StoredContract,
  today: Day,
): StoredContract {
  let contract = stored;
  // `from` decides when to store the price, `day` from when it counts. With an invoice generated
  // on 2024-04-21 for a period from 2024-05-01, a readjustment of 2024-05-01 is stored from
  // 2024-04-21 on.
  for (let from = newPriceFrom(contract); from && from <= today; from = newPriceFrom(contract)) {
    const day = newPriceOn(contract)!;
    const change = readjustmentOn(
      { annual_readjustment: contract.annual_readjustment!, value: contract.monthly_value },
      day,
    );
    // `readjustedValue` needs the old monthly value, so it gets the contract as it was before this
    // update.
    contract = contractRecords(services).update(database, contract.db_id, {
      monthly_value: change.to,
      value: readjustedValue(contract, change.to),
      initial_value: contract.initial_value || contract.value,
      last_annual_readjustment_at: day,
      readjustments: withReadjustment(contract.readjustments, change),
    })!;
    tellReadjustment(services, database, contract, change);
  }
  return contract;
}

/** The total after a new price. For sales only the remaining installments change. */
function readjustedValue(contract: StoredContract, price: number): number {
  // A sale of 120000 with 120 installments of 1000, of which 20 are billed, has 100 left: at 1050
  // it totals 120000 + 50 × 100 = 125000. Once all are billed, the total stays.
  const { contract_type, value, monthly_value, duration, current_installment } = contract;
  if (contract_type !== 'sale') return toCents(price * duration);
  return value + (price - monthly_value) * Math.max(duration - current_installment + 1, 0);
}

export function tellReadjustment(
  services: Needs,
  database: string,
  contract: StoredContract,
  change: Readjustment,
): void {
  tellContract(services, database, contract, 'contract_readjusted', noteOf(services, database, change));
}
