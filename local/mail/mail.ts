/*
 * Connects e-mail to the rest of the server. `register` adds the routes and stores two senders
 * under the given `services`, through which contacts and reports get automatic letters; both end
 * in `sendAutomaticMail`. `demo` writes sample mails and texts for an agency.
 */
import { escapeHtml } from '#core/markup/escape-html';
import { mailsContacts } from '#local/calendar/calendar-notices';
import { mailsReports } from '#local/reports/files/report-exports';
import type { LocalArea } from '#local/services';
import { sayFor } from '#local/settings/parameters';
import { registerMailAccounts } from './accounts/account-routes.ts';
import { writeDemoMails } from './demo/demo-mails.ts';
import { writeDemoTexts } from './demo/demo-texts.ts';
import { registerMailbox } from './mailbox.ts';
import { sendAutomaticMail } from './mail-sending.ts';
import { registerTemplateRevisions } from './templates/revised-templates.ts';
import { registerSupportChat } from './support-conversations.ts';
import { registerTextTemplates } from './templates/text-template-routes.ts';

export const mail: LocalArea = {
  register(services) {
    registerMailAccounts(services);
    registerMailbox(services);
    registerTextTemplates(services);
    registerSupportChat(services);
    registerTemplateRevisions(services);
    mailsContacts.set(services, (database, { to, ...letter }) => {
      const sent = sendAutomaticMail(services, database, { ...letter, to: [to] });
      // True only if a mail came back and it carries no `error`; no mail at all and a failed one
      // both give false.
      return !!sent && !sent.error;
    });
    mailsReports.set(services, (database, { to, subject, url }) => {
      // The body is HTML, so address and title are escaped there, while `subject` itself goes
      // along as plain text. Unlike the sender above, this one returns nothing, so a failure isn't
      // reported to the caller.
      sendAutomaticMail(services, database, {
        to,
        subject,
        body: `<p>${sayFor(services, database)('O relatório está pronto')}: <a href="${escapeHtml(url)}">${escapeHtml(subject)}</a></p>`,
        // The report shows what its author may see, so no history may link to it.
        private: true,
      });
    });
  },

  demo(services, agency, book) {
    writeDemoMails(services, agency, book);
    writeDemoTexts(services, agency, book);
  },
};
