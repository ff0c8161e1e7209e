/*
 * Turns a catalog entry into navigation. Sections and pages are handed to `Navigation`, and
 * nothing follows; any other entry opens as a modal, whose result decides which notice appears and
 * which record opens next. The follow-ups fetch the record by its key and open a second modal only
 * if that succeeds.
 */
import { inject, Injectable } from '@angular/core';
import { LARGE, SLIM_FORM } from '#core/navigation/modal-sizes';
import { firstValueFrom } from 'rxjs';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { NotaFiscalService } from '#invoices/nota-fiscal.service';
import { MailService } from '#mail/mail.service';
import type { RegisteredKind, ShortcutItem } from './shortcut-catalog';

const NOTICE = { duration: 5000 };

/** Opens a shortcut, and shows the record that it has created. */
@Injectable({ providedIn: 'root' })
export class ShortcutOpener {
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #notasFiscais = inject(NotaFiscalService);
  readonly #mail = inject(MailService);

  async open({ screen, as, params, style, creates, then }: ShortcutItem): Promise<void> {
    if (as === 'section') return this.#navigation.setRoot(screen, params);
    if (as === 'page') return void this.#navigation.push(screen, params);
    const result = await this.#navigation.openModal(screen, params, { style: style ?? '', closeOnOutside: false });
    // An empty result ends here, with no notice and no follow-up.
    if (!result) return;
    if (creates) this.showToastCreated(creates);
    // The result has to be the key itself. Another truthy result, such as an object, still gets
    // the notice of `creates` but opens no e-mail.
    if (then === 'show-email' && typeof result === 'string') await this.showEmailDetails(result);
    if (then === 'show-nota-fiscal') {
      const { code, nota_fiscal_key } = result as { code: string; nota_fiscal_key?: string };
      this.#notices.show('invoice_created_as', { ...NOTICE, params: { code } });
      await this.showNotaFiscal(nota_fiscal_key);
    }
  }

  /** Shows the notice for a new record, such as "person_registered" for "person". */
  showToastCreated(kind: RegisteredKind): void {
    this.#notices.show(`${kind}_registered`, NOTICE);
  }

  /** Shows the service invoice that was created together with an invoice. */
  async showNotaFiscal(key: string | undefined): Promise<void> {
    // A missing key skips the request, and a failed request becomes undefined, so either way no
    // modal opens. The notice about the invoice has already been shown by then.
    const notaFiscal = key && (await firstValueFrom(this.#notasFiscais.getByUrlSafe(key)).catch(() => undefined));
    if (notaFiscal) await this.#navigation.openModal('NotaFiscalFormComponent', { notaFiscal }, SLIM_FORM);
  }

  async showEmailDetails(key: string): Promise<void> {
    // The failure is caught so that `open` doesn't reject; the user gets an error notice instead.
    const details = await firstValueFrom(this.#mail.getEmail(key)).catch(() => undefined);
    if (!details) return this.#notices.error('error_get_email', NOTICE);
    const params = {
      emailData: details.email,
      emailHistory: details.email_history,
      emailContact: details.contact,
      emailDeliveredContacts: details.delivered_contacts,
      emailCcContacts: details.cc_contacts,
      emailBccContacts: details.bcc_contacts,
    };
    await this.#navigation.openModal('EmailDetailsComponent', params, LARGE);
  }
}
