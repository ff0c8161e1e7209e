import { inject, Injectable } from '@angular/core';
import { firstValueFrom, map } from 'rxjs';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import type { NotaFiscal } from '#invoices/nota-fiscal';
import type { EmailDetails } from '#mail/email';
import { LARGE, type ShortcutItem, SLIM } from './shortcut-catalog';

const NOTICE = { duration: 5000 };

/** Opens what a shortcut stands for, and shows what has come of it. */
@Injectable({ providedIn: 'root' })
export class ShortcutOpener {
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  async open({ name, screen, as, params, style, then }: ShortcutItem): Promise<void> {
    if (as === 'section') return this.#navigation.setRoot(screen, params);
    if (as === 'page') return void this.#navigation.push(screen, params);
    const result = await this.#navigation.openModal(screen, params, { style: style ?? '', closeOnOutside: false });
    if (!result) return;
    if (then === 'tell') this.showToastCreated(name.replace('new_', ''));
    if (then === 'show-email' && typeof result === 'string') await this.showEmailDetails(result);
    if (then === 'show-nota-fiscal')
      await this.showNotaFiscal((result as { nota_fiscal_key?: string }).nota_fiscal_key);
  }

  /** The notice for a new record: "person" gives "person_registered". */
  showToastCreated(kind: string): void {
    this.#notices.show(`${kind}_registered`, NOTICE);
  }

  /** The service invoice that an invoice may have brought along. */
  async showNotaFiscal(key: string | undefined): Promise<void> {
    const notaFiscal = key && (await this.#read<NotaFiscal>('nota-fiscal', key).catch(() => undefined));
    if (notaFiscal)
      await this.#navigation.openModal(
        'NotaFiscalFormComponent',
        { notaFiscal },
        { style: SLIM, closeOnOutside: false },
      );
  }

  async showEmailDetails(key: string): Promise<void> {
    const details = await this.#read<EmailDetails>('mail', key).catch(() => undefined);
    if (!details) return this.#notices.error('error_get_email', NOTICE);
    const params = {
      emailData: details.email,
      emailHistory: details.email_history,
      emailContact: details.contact,
      emailDeliveredContacts: details.delivered_contacts,
      emailCcContacts: details.cc_contacts,
      emailBccContacts: details.bcc_contacts,
    };
    await this.#navigation.openModal('EmailDetailsComponent', params, { style: LARGE });
  }

  #read<T>(kind: string, key: string): Promise<T> {
    return firstValueFrom(
      this.#requests
        .new_get<T>(`${this.#api.apiUrl()}/${kind}/${encodeURIComponent(key)}`)
        .pipe(map((reply) => reply.body)),
    );
  }
}
