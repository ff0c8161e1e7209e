import type { Type } from '@angular/core';
import type { Area, BackgroundWork } from '#core/navigation/area';

export const chat: Area = {
  background: [(): Promise<Type<BackgroundWork>> => import('./chat-background.service').then((m) => m.ChatBackground)],
};
