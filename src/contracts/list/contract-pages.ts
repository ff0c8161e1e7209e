import type { RowsPage } from '#widgets/lists/paged-list';
import type { Contract, ContractListReply } from '../contract';

/** A reply as a `PagedList` reads it. A page without rows is the last one, whatever cursor it brings. */
export function contractPage({ contracts, cursor, count }: ContractListReply): RowsPage<Contract> {
  return { rows: contracts, cursor: contracts.length ? cursor : '', count };
}
