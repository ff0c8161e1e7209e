/*
 * Names one screen and imports its component only when `load` is called.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const composing: ScreenEntry[] = [
  { name: 'SendEmailComponent', load: () => import('./send-email.component').then((m) => m.SendEmailComponent) },
];
