import { hasProperties } from '#core/agency/has-properties';
import type { Day } from '#core/dates/day';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { Hook } from '#local/store/hook';
import { accountIn } from '#local/users/user-records';
import { kindsFor } from './kinds.ts';

/** What a customer still has to pay for an invoice. */
export interface ExpectedIncome {
  due_date: Day;
  contact: string;
  description: string;
  category: string;
  subcategory: string;
  value: number;
}

/** Reads the open invoices that are due up to a day. Set by the invoices area. */
export const openInvoices = new Hook<(database: string, until: Day) => ExpectedIncome[]>();

/**
 * The income that a firm of services expects from its open invoices. An estate agency's rents go to landlords, so they
 * aren't expected. Invoices don't name the account that will receive the money.
 */
export function expectedIncome(
  services: Pick<Services, 'db'>,
  { database, user, rules }: Pick<Call, 'database' | 'user' | 'rules'>,
  until: Day,
  account: number | undefined,
): ExpectedIncome[] {
  const isFirm = !hasProperties(accountIn(user, database)?.account_type);
  if (!isFirm || account !== undefined || !kindsFor({ rules }).includes('income')) return [];
  return openInvoices.get(services)?.(database, until) ?? [];
}
