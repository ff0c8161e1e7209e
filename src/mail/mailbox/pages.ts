/*
 * Declares the mailbox, the e-mail details and the account form as screens. Their code is imported
 * only when load is called.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const mailbox: ScreenEntry[] = [
  { name: 'mails', address: 'mails/:key?', load: () => import('./mails.page').then((m) => m.MailsPage) },
  {
    name: 'EmailDetailsComponent',
    load: () => import('../view/email-details.component').then((m) => m.EmailDetailsComponent),
  },
  {
    name: 'MailAccountConfigComponent',
    load: () => import('../account/mail-account-config.component').then((m) => m.MailAccountConfigComponent),
  },
];
