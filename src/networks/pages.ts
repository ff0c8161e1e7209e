/*
 * Gathers the screens of three folders, the proposal blocks and the counting of unseen posts into
 * one area. The counting service is imported only when its loader is called.
 */
import type { Type } from '@angular/core';
import type { Area, BackgroundWork } from '#core/navigation/area';
import { agencyScreens } from './agency/pages';
import { feedScreens } from './feed/pages';
import { networkScreens } from './home/pages';
import { proposalBlocks } from './proposals/pages';

export const networks: Area = {
  screens: [...networkScreens, ...agencyScreens, ...feedScreens],
  blocks: proposalBlocks,
  background: [
    (): Promise<Type<BackgroundWork>> => import('./new-network-posts.service').then((m) => m.NewNetworkPosts),
  ],
};
