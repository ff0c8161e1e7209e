/*
 * Gathers the screens and blocks of the deal folders into one area for the navigation. Each folder
 * keeps its own lists, which are spread here into two flat ones; a folder's new list has to be
 * added here to belong to the area.
 */
import type { Area } from '#core/navigation/area';
import { dealBoard } from './board/pages';
import { contactDeals } from './contact-tab/pages';
import { dealPages } from './details/pages';
import { dealForms } from './form/pages';
import { profileScreens } from './profile/pages';
import { proposalBlocks, proposalScreens } from './proposals/pages';
import { reserveBlocks, reserveScreens } from './reserves/pages';
import { dealRotations } from './rotation/pages';
import { dealSearches } from './search/pages';
import { dealSetUp } from './set-up/pages';

export const deals: Area = {
  screens: [
    ...dealBoard,
    ...dealSetUp,
    ...dealRotations,
    ...dealPages,
    ...dealForms,
    ...profileScreens,
    ...proposalScreens,
    ...reserveScreens,
    ...dealSearches,
  ],
  blocks: [...contactDeals, ...proposalBlocks, ...reserveBlocks],
};
