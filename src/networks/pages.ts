import type { Type } from '@angular/core';
import type { Area, BackgroundWork } from '#core/navigation/area';

export const networks: Area = {
  background: [
    (): Promise<Type<BackgroundWork>> => import('./new-network-posts.service').then((m) => m.NewNetworkPosts),
  ],
};
