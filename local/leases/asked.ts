import { type Day, readDay } from '#core/dates/day';
import type { Lease } from '#leases/lease';
import { isKnownKind } from '#leases/item-kinds';
import { fillLeaseItem, type LeaseItem } from '#leases/lease-item';
import { refuse } from '#local/refusal';
import { refuseField } from '#local/rest/shapes';

/** What a calculation or a partner is asked with: fields of many forms, each read where it is needed. */
export type Asked = Record<string, unknown>;

export const numberIn = (body: Asked, field: string): number => Number(body[field]) || 0;
export const dayIn = (body: Asked, field: string): Day =>
  readDay(String(body[field] ?? '')) ?? refuse(400, `Params '${field}' is required`);

/** Whose money an item is follows from its kind, so that an unknown one can't be billed. */
export function itemsIn({ items }: Partial<Pick<Lease, 'items'>>): LeaseItem[] {
  const filled = (items ?? []).map((item) => ({ ...fillLeaseItem(item), action: item.action }));
  return filled.every(isKnownKind) ? filled : refuseField('items.behavior');
}
