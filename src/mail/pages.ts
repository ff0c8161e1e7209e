/*
 * Joins the screens of four mail folders into one area and adds a background task, whose class is
 * imported when its function runs.
 */
import type { Type } from '@angular/core';
import type { Area, BackgroundWork } from '#core/navigation/area';
import { composing } from './compose/pages';
import { mailbox } from './mailbox/pages';
import { textTemplates } from './templates/pages';
import { whatsApp } from './whatsapp/pages';

export const mail: Area = {
  screens: [...composing, ...mailbox, ...textTemplates, ...whatsApp],
  background: [(): Promise<Type<BackgroundWork>> => import('./unseen-mails.service').then((m) => m.UnseenMails)],
};
