import type { BlockEntry, ScreenEntry } from '#core/navigation/area';

export const proposalScreens: ScreenEntry[] = [
  {
    name: 'ProposalsListComponent',
    load: () => import('./proposals-list.component').then((m) => m.ProposalsListComponent),
  },
];

export const proposalBlocks: BlockEntry[] = [
  {
    name: 'proposal-slide-items',
    load: () => import('./proposal-slide-items.component').then((m) => m.ProposalSlideItemsComponent),
  },
  {
    name: 'proposals-details',
    load: () => import('./proposals-details.component').then((m) => m.ProposalsDetailsComponent),
  },
];
