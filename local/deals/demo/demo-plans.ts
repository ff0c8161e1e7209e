import { percentOf } from '#core/money/money';
import type { DealInterest } from '#deals/deal-enums';
import type { DemoBook } from '#local/demo/book';
import type { StoredCommission, StoredDeal, StoredProfile } from '../deal-records.ts';
import type { StoredReserve } from '../reserves/reserve-records.ts';

/** A planned demo deal. Days count from the first start. */
export interface DemoDeal {
  /** Only deals of the story have a key. */
  key?: string;
  pipeline: string;
  title: string;
  description?: string;
  contact: number | null;
  user: string;
  interest: DealInterest;
  /** The index of the stage, or how the deal ended. */
  stage: number | 'win' | 'lost';
  lostAt?: number;
  reason?: string;
  comment?: string;
  value: number;
  income?: number;
  /** The first and the last day of a stay. */
  stay?: [from: number, to: number];
  /** Days ago: creation and last move. */
  since: number;
  touched: number;
  favorite?: number;
  profile?: Omit<StoredProfile, 'db_id'>[];
  presented?: StoredDeal['properties_presented'];
  participants?: StoredDeal['participants'];
  values?: StoredDeal['values'];
  /** The agency's commission in percent, and the brokers' shares of it. */
  commission?: { percent: number; split: [who: string, role: string, percent: number][]; due?: string };
  hold?: {
    key?: string;
    property: number;
    proposal: boolean;
    status: StoredReserve['status'];
    from: number;
    to: number;
    user?: string;
    note?: string;
  };
  task?: { type: 'call' | 'task' | 'whatsapp'; title: string; inDays: number };
}

export function commissionsOf(
  { value, commission, touched }: DemoDeal,
  book: DemoBook,
): Pick<StoredDeal, 'commission' | 'commission_percent' | 'commissions'> {
  if (!commission) return { commission: 0, commission_percent: 0, commissions: [] };
  const whole = percentOf(value, commission.percent);
  // Older commissions are already paid; newer ones are due next month.
  const due = commission.due ?? (touched > 40 ? book.day(10 - touched) : book.monthDay(1, 10));
  const commissions = commission.split.map(([contact_id, role, percentage], i): StoredCommission => ({
    db_id: i + 1,
    contact_id,
    function: role,
    percentage,
    value: percentOf(whole, percentage),
    description: '',
    due_date: due,
    has_transaction: false,
  }));
  return { commission: whole, commission_percent: commission.percent, commissions };
}
