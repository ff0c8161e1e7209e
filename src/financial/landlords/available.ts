import { sumMoney } from '#core/money/money';
import type { LandlordAccount } from './landlord-account';

/** What can be paid out by hand today: the balance without what scheduled payouts and due costs need. */
export const availableOf = ({
  balance,
  scheduled_onlending = 0,
  due_costs = 0,
}: Pick<LandlordAccount, 'balance' | 'scheduled_onlending' | 'due_costs'>): number =>
  sumMoney([balance, -scheduled_onlending, -due_costs]);
