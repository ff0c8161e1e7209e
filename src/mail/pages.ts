import type { Type } from '@angular/core';
import type { Area, BackgroundWork } from '#core/navigation/area';

export const mail: Area = {
  background: [(): Promise<Type<BackgroundWork>> => import('./unseen-mails.service').then((m) => m.UnseenMails)],
};
