import type { RowsPage } from '#widgets/lists/paged-list';
import type { Contract, ContractListReply } from '../contract';

/** Converts a reply for a `PagedList`. An empty page is the last one, whatever its cursor. */
export function contractPage({ contracts, cursor, count }: ContractListReply): RowsPage<Contract> {
  return { rows: contracts, cursor: contracts.length ? cursor : '', count };
}
