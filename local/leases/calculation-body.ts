import { type Day, readDay } from '#core/dates/day';
import type { Lease } from '#leases/lease';
import { isKnownKind } from '#leases/item-kinds';
import { fillLeaseItem, type LeaseItem } from '#leases/lease-item';
import { refuse } from '#local/refusal';
import { refuseField } from '#local/rest/shapes';

/** The body of a request for a calculation or a partner's price. Each kind of request has other fields. */
export type CalculationBody = Record<string, unknown>;

export const numberIn = (body: CalculationBody, field: string): number => Number(body[field]) || 0;
export const dayIn = (body: CalculationBody, field: string): Day =>
  readDay(String(body[field] ?? '')) ?? refuse(400, `Params '${field}' is required`);

/** The item's kind decides who gets the money, so an item with an unknown kind can't be billed. */
export function itemsIn({ items }: Partial<Pick<Lease, 'items'>>): LeaseItem[] {
  const filled = (items ?? []).map((item) => ({ ...fillLeaseItem(item), action: item.action }));
  return filled.every(isKnownKind) ? filled : refuseField('items.behavior');
}
