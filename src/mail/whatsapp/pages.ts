/*
 * Registers the WhatsApp screen, whose code is imported when `load` runs.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const whatsApp: ScreenEntry[] = [
  {
    name: 'WhatsAppSendComponent',
    load: () => import('./whatsapp-send.component').then((m) => m.WhatsAppSendComponent),
  },
];
