/*
 * Registers the partnership block by name and loads its component on demand.
 */
import type { BlockEntry } from '#core/navigation/area';

export const proposalBlocks: BlockEntry[] = [
  {
    name: 'network-proposal',
    load: () => import('./network-proposal.component').then((m) => m.NetworkProposalComponent),
  },
];
