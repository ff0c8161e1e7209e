import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { toCents } from '#core/money/money';
import { NoticeService } from '#core/notices/notice.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import type { Invoice } from '#invoices/invoice';
import { InvoiceService } from '#invoices/invoice.service';
import type { Lease } from '../../lease';
import { LeaseDraft } from '../lease-draft.service';
import { LeaseEnding } from './lease-ending.service';

/** Asks whether the guests pay for added nights, or get back the price of those that fall away. */
@Injectable()
export class StayChange {
  readonly #draft = inject(LeaseDraft);
  readonly #ending = inject(LeaseEnding);
  readonly #invoices = inject(InvoiceService);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #format = inject(ValueFormatPipe);
  #toCorrect: readonly Invoice[] = [];

  /** Resolves with the changes that follow from the answer, or undefined if the user wants to go back to the form. */
  async decide(stay: Lease): Promise<Partial<Lease> | undefined> {
    this.#toCorrect = [];
    if (stay.lease_type !== 'vacation_rental') return {};
    // Load these rules on demand: most leases aren't stays.
    const { nightsChange, owedForEnd, withFewerNights, withMoreNights } = await import('./stay-nights');
    const [change, today] = [nightsChange(stay, this.#draft.opened()), this.#draft.today()];
    if (!change) return {};
    const { before, after, value } = change;
    const isMore = value > 0;
    const billed = isMore ? [] : await firstValueFrom(this.#ending.readInvoices());
    // Users who may not read invoices can't correct them either, so the price stands.
    if (!billed) return {};
    const returned = isMore ? undefined : withFewerNights(stay, change, billed, today);
    const yes = await this.#dialogs.ask({
      title: isMore ? 'stay_bill_nights' : 'stay_return_nights',
      message: isMore ? 'stay_bill_nights_text' : after ? 'stay_return_nights_text' : 'stay_return_all_text',
      params: { before, after, value: this.#money(Math.abs(value)) },
      list: returned?.refund ? this.#refundLines(returned.refund, owedForEnd(stay), stay, billed) : [],
      yes: isMore ? 'stay_bill_nights_yes' : 'stay_return_nights_yes',
      no: 'stay_nights_no',
    });
    if (!yes) return yes === false ? {} : undefined;
    if (!returned) return withMoreNights(stay, change, today);
    this.#toCorrect = returned.invoices;
    return returned.changes;
  }

  /** What the guests get back, and what the agency must see to itself. */
  #refundLines(refund: number, owed: number, stay: Lease, billed: readonly Invoice[]): string[] {
    const payer = stay.tenants.find((tenant) => tenant.payer) ?? stay.tenants[0];
    const paid = billed.filter(({ status, original_value }) => status === 'paid' && original_value > 0);
    const others = paid.flatMap(({ contact }) => (contact && contact.db_id !== payer?.db_id ? contact.name : []));
    const names = { payer: payer?.name, others: [...new Set(others)].join(', ') };
    const say = (key: string, amount = 0): string =>
      this.#texts.getTranslation(key, { ...names, value: this.#money(amount) });
    return [
      ...(owed ? [say('stay_refund_set_off', Math.min(owed, refund))] : []),
      ...(refund > owed ? [say('stay_refund', toCents(refund - owed))] : []),
      ...(refund > owed && others.length ? [say('stay_refund_other_payers')] : []),
      ...(paid.some((invoice) => invoice.nota_fiscal_key) ? [say('stay_refund_keeps_nota')] : []),
    ];
  }

  #money(amount: number): string | number {
    return this.#format.transform(amount, 'currency');
  }

  /** Call it once the stay is saved: lowers or cancels the unpaid invoices. */
  async correctInvoices(): Promise<void> {
    for (const invoice of this.#toCorrect)
      await this.#dialogs
        .during(this.#correct(invoice))
        .catch(() =>
          this.#notices.error('stay_invoice_not_corrected', { params: { code: invoice.code }, duration: 6000 }),
        );
    this.#toCorrect = [];
  }

  /** Sends the lower invoice again if the guest has the former one. */
  async #correct(invoice: Invoice): Promise<void> {
    const { invoice_id, original_value, sent_at, send_by_email, send_by_whatsapp } = invoice;
    if (!original_value) return void (await firstValueFrom(this.#invoices.cancel(invoice_id!)));
    await firstValueFrom(this.#invoices.update(invoice));
    if (sent_at && send_by_email) await firstValueFrom(this.#invoices.send(invoice_id!, 'email'));
    if (sent_at && send_by_whatsapp) await firstValueFrom(this.#invoices.send(invoice_id!, 'whatsapp'));
  }
}
