import { computed, inject, signal } from '@angular/core';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { LARGE } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import type { Contract } from '../contract';
import { ContractNextInvoiceEnum } from '../contract-enums';
import { afterNextInvoice, nextInvoiceValue } from '../next-invoice';
import type { OpenedContract } from './opened-contract';

const NOT_COUNTED = {
  title: 'contract_anticipation_not_counted',
  message: 'contract_anticipation_not_counted_text',
  yes: 'try_again',
  no: 'cancel',
};

/** The translation key of the reason why the next invoice isn't generated automatically, or empty if it is. */
export function whyInvoiceWaits({ status, next_invoice_generate_in }: Contract): string {
  if (status !== 'active') return 'contract_invoices_rest';
  return next_invoice_generate_in ? '' : 'contract_invoice_waits';
}

/** Generates the next or the last invoice of a contract ahead of time. */
export class ContractInvoicing {
  readonly #dialogs = inject(Dialogs);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #opened: OpenedContract;

  readonly generatingNextInvoice = signal(false);
  readonly generatingLastInvoice = signal(false);
  /** Only one at a time: both save the whole contract, so the second would undo the first. */
  readonly ready = computed(
    () =>
      this.#opened.canWrite() &&
      !this.#opened.nextInvoiceCreated() &&
      !this.generatingNextInvoice() &&
      !this.generatingLastInvoice(),
  );

  constructor(opened: OpenedContract) {
    this.#opened = opened;
  }

  async generateNextInvoice(): Promise<void> {
    const shown = this.#opened.contract()!;
    const days = String(shown.next_invoice_generate_days_before);
    const reason = whyInvoiceWaits(shown) || 'next_invoice_generate_days_before';
    const title = this.#texts.getTranslation(reason).replace('xx', days);
    if (!(await this.#dialogs.confirm({ title, message: 'confirm_next_invoice_generate' })) || !this.ready()) return;
    this.generatingNextInvoice.set(true);
    try {
      const contract = await this.#opened.current(shown.code);
      // The user has confirmed the invoice on screen. If that one exists by now, don't generate the following one.
      if (contract.next_invoice_start_at !== shown.next_invoice_start_at)
        return this.#notices.show('invoice_generated_meanwhile', { duration: 6000 });
      const rolled = afterNextInvoice(contract);
      await this.#opened.save(
        { ...contract, next_invoice: ContractNextInvoiceEnum.GenerateNow },
        { ...rolled, next_invoice_value: nextInvoiceValue(rolled) },
      );
      if (this.#opened.isShown(shown.code)) this.#opened.nextInvoiceCreated.set(true);
      this.#notices.show('lease_message_generate_invoice');
    } catch {
      this.#notices.error('invoice_create_error');
    } finally {
      this.generatingNextInvoice.set(false);
    }
  }

  /** The invoice form saves the invoice. After that the contract must count one invoice fewer. */
  async anticipateLastInvoice(): Promise<void> {
    this.generatingLastInvoice.set(true);
    try {
      // A colleague may have billed an installment or item since the page was opened.
      const contract = await this.#opened.current(this.#opened.contract()!.code);
      const form = this.#navigation.openModal('InvoiceFormPage', { contract, anticipate_invoice: true }, LARGE);
      // The form also closes without a result if a colleague has billed the contract meanwhile.
      if (!(await form)) return this.#opened.readAgain();
      const sent: Contract[] = [];
      // Retry only the counting: the invoice exists, and starting over would create a second one.
      while (!(await this.#count(contract, sent)) && (await this.#dialogs.confirm(NOT_COUNTED)));
    } catch {
      this.#notices.error('invoice_create_error');
    } finally {
      this.generatingLastInvoice.set(false);
    }
  }

  /**
   * Returns whether the contract was updated. If an earlier try succeeded but its reply was lost, the counter shows it,
   * and nothing is sent again.
   */
  async #count({ code, current_installment: billed, duration }: Contract, sent: Contract[]): Promise<boolean> {
    try {
      const contract = await this.#opened.current(code);
      const { current_installment: current } = contract;
      if (sent.every((tried) => tried.current_installment === current)) {
        sent.push(contract);
        await this.#opened.save(
          { ...contract, next_invoice: ContractNextInvoiceEnum.AnticipateInvoice },
          { ...contract, has_invoice: true, current_installment: Math.min(billed + 1, duration) },
        );
      }
      this.#notices.show('lease_message_generate_invoice');
      return true;
    } catch {
      return false;
    }
  }
}
