/*
 * Turns the choice of an action on an invoice into dialogs, requests and notices. A menu pick goes
 * from `choose` to `run`, which blocks repeats, hands the work to `#step` and turns failures into
 * a notice. `#step` may yield an invoice, a boolean or nothing; `run` reduces that to a boolean,
 * so a falsy result means that there is nothing to read again. Requests pass through `#wait`, and
 * the two sending actions fall back to a message built by `#message` when the payer can't be
 * reached directly.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { readChoice } from '#core/choices/local-choices';
import { agencyLanguage } from '#core/choices/shared-choices';
import { Dates } from '#core/dates/dates.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { AgencyTexts } from '#core/language/agency-texts.service';
import { escapeHtml } from '#core/markup/escape-html';
import { LARGE, LARGE_FORM } from '#core/navigation/modal-sizes';
import type { ParamsOf } from '#core/navigation/names';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { differ } from '#core/utils/differ';
import { CopyMode } from '#core/utils/enumerations';
import { agreementRights } from '#core/user/agreement-rights';
import { AgencyIntegrations } from '#integrations/agency-integrations.service';
import { WhatsAppCheck } from '#leases/inputs/parties/whatsapp-check.service';
import { Device } from '#platform/device/device';
import { settings } from '#platform/settings';
import { addressLine } from '#properties/address-line';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import type { Invoice } from './invoice';
import { isOverdue, openOn } from './invoice-amounts';
import { actionsOf, type InvoiceAction, invoiceActionIcons, isOwed, obstacleTo } from './invoice-choices';
import type { InvoiceChannel } from './invoice-enums';
import { InvoiceService } from './invoice.service';
import { invoiceRefusals } from './refusals';

/** Actions on an invoice, shared by lists and details. Each resolves with whether the invoice should be read again. */
@Injectable({ providedIn: 'root' })
export class InvoiceActions {
  readonly #refusalOf = invoiceRefusals();
  readonly #service = inject(InvoiceService);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #rights = agreementRights();
  readonly #integrations = inject(AgencyIntegrations);
  readonly #whatsApp = inject(WhatsAppCheck);
  readonly #device = inject(Device);
  readonly #agencyTexts = inject(AgencyTexts);
  readonly #values = new ValueFormatPipe();
  readonly #dates = inject(Dates);
  /** Running actions, to ignore a second click. */
  readonly #running = new Set<string>();

  mayWrite(): boolean {
    return this.#rights.write();
  }

  /**
   * Rights are asked for at each call, not stored. A pending invoice without payments, with the
   * right to write but not to delete, gives pay off, both ways of sending, document, edit,
   * duplicate and cancel. An action offered here can still be disabled in `choose`.
   */
  offered(invoice: Invoice): InvoiceAction[] {
    return actionsOf(invoice, { write: this.mayWrite(), delete: this.#rights.delete() });
  }

  async show(invoice: Pick<Invoice, 'invoice_id'>): Promise<boolean> {
    // The assertion only satisfies the compiler: a null key would go on to the modal, so pass a
    // stored invoice.
    const params = { invoice: { ...invoice, invoice_id: invoice.invoice_id! } };
    return !!(await this.#navigation.openModal('InvoiceDetailsComponent', params, LARGE));
  }

  openForm(params: ParamsOf<'InvoiceFormPage'>): Promise<Invoice | undefined> {
    return this.#navigation.openModal('InvoiceFormPage', params, LARGE_FORM);
  }

  /**
   * A caller may pass its own actions; they are shown as given, without comparing them with the
   * status or the rights.
   */
  async choose(invoice: Invoice, element: Element, actions = this.offered(invoice)): Promise<boolean> {
    const items = actions.map((name) => {
      // Empty for everything but a reversal with an obstacle. With `invoice_error_onlent`, the
      // reversal stays in the menu, disabled, with that key as the reason.
      const description = obstacleTo(name, invoice);
      // The WhatsApp icon is the path of an image, while the other icons are names.
      const type = name === 'send_whatsapp' ? 'image_text' : '';
      return { name, type, icon: invoiceActionIcons[name], enabled: !description, description };
    });
    const item = await this.#navigation.openPopover(PopoverMenuComponent, { items }, { element });
    return !!item && 'name' in item && this.run(item.name as InvoiceAction, invoice, element);
  }

  async run(action: InvoiceAction | 'register_slip', invoice: Invoice, element?: Element): Promise<boolean> {
    const key = `${action} ${invoice.invoice_id}`;
    // Nothing is awaited between this check and the next line, so a second click can't slip in.
    // The key joins action and invoice: the same action can run on two invoices at once.
    if (this.#running.has(key)) return false;
    this.#running.add(key);
    try {
      // The `await` must stay inside the `try`: without it, a rejection would bypass the `catch`,
      // and `finally` would release the key while the action still runs.
      return !!(await this.#step(action, invoice, element));
    } catch (error) {
      this.#notices.error(this.#refusalOf(error, 'invoice_action_failed'), { duration: 6000 });
      // Read the invoice again: an action is often refused because the shown invoice is outdated.
      return true;
    } finally {
      // Also needed after failures, since this service lives as long as the app and the action
      // would stay blocked for this invoice.
      this.#running.delete(key);
    }
  }

  async #step(action: InvoiceAction | 'register_slip', invoice: Invoice, element?: Element): Promise<unknown> {
    const id = invoice.invoice_id!;
    switch (action) {
      case 'invoice_pay_off':
        return this.#payOff(id, element);
      case 'send_email':
        // `#send` resolves with true once sent. `#writeEmail` resolves with nothing, so `run` then
        // reports false.
        return this.#reaches(invoice, 'email') ? this.#send(invoice, 'email') : this.#writeEmail(invoice);
      case 'send_whatsapp':
        // Checked before the channel is chosen, so without an active integration neither way of
        // sending starts.
        if (!(await this.#whatsApp.activeIntegration('send_invoice_to_tenant', false, true))) return false;
        return this.#reaches(invoice, 'whatsapp') ? this.#send(invoice, 'whatsapp') : this.#writeWhatsApp(invoice);
      case 'invoice_document':
        // Hands over the promise, so that the device service is called before the address has
        // arrived.
        return this.#device.openWhenKnown(this.#wait(this.#service.getDocument(id)).then(({ url }) => url));
      case 'edit': {
        // The form starts from the stored invoice instead of the one in a list, and the same copy
        // is compared with the result below.
        const before = await this.#wait(this.#service.get(id));
        const after = await this.openForm({ invoice: before });
        if (after && this.#outdatesNota(before, after))
          this.#notices.show('invoice_edit_keeps_nota', { duration: 6000 });
        return after;
      }
      case 'duplicate': {
        const copy = await this.openForm({ invoice, formType: CopyMode.Duplicate });
        if (copy) this.#notices.show('invoice_created_as', { params: copy });
        return copy;
      }
      case 'invoice_reverse':
        // A declined question gives false and skips the request; otherwise the answer is truthy
        // and the invoice is read again. Cancelling and deleting work the same way.
        return (await this.#confirm('invoice_reverse', invoice)) && this.#wait(this.#service.reverse(id));
      case 'invoice_cancel':
        return (
          (await this.#confirm('invoice_cancel', invoice, this.#cancelText(invoice))) &&
          this.#wait(this.#service.cancel(id))
        );
      case 'delete':
        return (await this.#confirm('invoice_delete', invoice)) && this.#wait(this.#service.delete(id));
      case 'register_slip': {
        // The bank's refusal comes as a status in a successful answer, not as an error, so `run`
        // wouldn't report it.
        const after = await this.#wait(this.#service.registerBankSlip(id));
        if (after.bank_slip?.status === 'refused')
          this.#notices.error('invoice_slip_refused_again', { params: after.bank_slip, duration: 6000 });
        return true;
      }
    }
  }

  /** Reads the invoice first, because the shown one may lack the latest payment. */
  async #payOff(id: string, element?: Element): Promise<unknown> {
    const invoice = await this.#wait(this.#service.get(id));
    // If the list shows a pending invoice that was paid meanwhile, the popover stays closed and
    // the result is true, which refreshes the list.
    if (isOwed(invoice)) return this.#navigation.openPopover('invoice-pay-off', { invoice }, { element });
    this.#notices.error('invoice_no_longer_open');
    return true;
  }

  /** Says what happens to the nota fiscal, or else to the rent. */
  #cancelText({ nota_fiscal_key, lease, start_at }: Invoice): string {
    // The nota fiscal takes precedence over the rent. Without one, a lease alone isn't enough for
    // the rent text: the invoice also needs a billed period.
    if (!nota_fiscal_key) return lease && start_at ? 'invoice_cancel_rent_text' : 'invoice_cancel_text';
    return this.#cancelsNotas() ? 'invoice_cancel_nota_text' : 'invoice_cancel_keeps_nota_text';
  }

  /** Not all city halls cancel notas fiscais online. */
  #cancelsNotas(): boolean {
    return !!this.#integrations.all().eNotas?.permiteCancelamento;
  }

  /** Whether an issued nota fiscal still has the former payer or amount. */
  #outdatesNota(before: Invoice, after: Invoice): boolean {
    // Only these two values count: a new due date or description gives no notice, but raising the
    // amount from 1000 to 1200 does if the nota can't be cancelled online.
    const billed = ({ contact, original_value }: Invoice): unknown => [contact?.db_id, original_value];
    return !!after.nota_fiscal_key && !this.#cancelsNotas() && differ(billed(before), billed(after));
  }

  #confirm(
    what: 'invoice_reverse' | 'invoice_cancel' | 'invoice_delete',
    { code, payments }: Invoice,
    message = `${what}_text`,
  ): Promise<boolean> {
    const count = payments.length;
    // Reversing removes every payment at once, so with three payments the title asks about all of
    // them; with one it is `invoice_reverse_question`.
    const title = what === 'invoice_reverse' && count > 1 ? 'invoice_reverse_all_question' : `${what}_question`;
    const question = { title, message, params: { code, count } };
    return this.#dialogs.confirm({ ...question, yes: what, no: 'back', danger: true });
  }

  /** Whether the payer has an address for the services to send to. Otherwise the user writes the message. */
  #reaches({ contact }: Invoice, channel: InvoiceChannel): boolean {
    return channel === 'email' ? !!contact?.email : !!contact?.phones?.length;
  }

  async #send({ invoice_id, code, contact }: Invoice, channel: InvoiceChannel): Promise<boolean> {
    const params = { code, to: channel === 'email' ? contact?.email : contact?.name };
    const question = { title: `send_${channel}`, message: 'invoice_send_text', params, yes: 'send', no: 'cancel' };
    if (!(await this.#dialogs.confirm(question))) return false;
    // A failure here goes up to `run`, so the notice of success below is skipped.
    await this.#wait(this.#service.send(invoice_id!, channel));
    this.#notices.show('invoice_event_sent');
    return true;
  }

  /** Lets the user write the e-mail if the payer has no address. */
  async #writeEmail(invoice: Invoice): Promise<void> {
    // Escape before wrapping: names and descriptions are plain text, and escaping afterwards would
    // break the paragraphs too.
    const body = (await this.#message(invoice)).map((line) => `<p>${escapeHtml(line)}</p>`).join('');
    const subject = (await this.#agencyTexts.translator())('invoice_numbered', invoice);
    const params = { subject, body, contactId: invoice.contact?.db_id, contactType: invoice.contact?.type };
    await this.#navigation.openModal('SendEmailComponent', params, LARGE_FORM);
  }

  async #writeWhatsApp(invoice: Invoice): Promise<void> {
    const params = { contact: invoice.contact ?? undefined, defaultMessage: (await this.#message(invoice)).join('\n') };
    await this.#navigation.openModal('WhatsAppSendComponent', params, { style: 'whatsapp-sharing-size' });
  }

  /**
   * Returns plain lines, so that the e-mail can make paragraphs of them and WhatsApp line breaks.
   * If the document can't be fetched, no form opens.
   */
  async #message(invoice: Invoice): Promise<string[]> {
    const { url } = await this.#wait(this.#service.getDocument(invoice.invoice_id!));
    const today = this.#dates.today();
    // What is open today, after payments. For 1000 with a discount of 50, that is 950 in time; ten
    // days after the due date, with a 2% fine and 0.1% interest per day, it is 1000 + 20 + 10 =
    // 1030.
    const amount = this.#values.transform(
      openOn(invoice, today).open,
      'currency',
      readChoice(agencyLanguage) || undefined,
    );
    const [due, until] = [this.#dates.format(invoice.due_date), this.#dates.format(today)];
    const about = { description: invoice.description, amount, due, until };
    // An invoice due on a day without banking isn't overdue until the next working day has passed.
    const key = isOverdue(invoice, today) ? 'invoice_message_overdue' : 'invoice_message';
    const text = await this.#agencyTexts.translator();
    const greeting = invoice.contact ? [text('invoice_message_greeting', invoice.contact)] : [];
    // Payers may rent several homes.
    const place = [addressLine(invoice.property)].filter(Boolean);
    // A refused, paid or canceled slip adds no digits to the message.
    const line = invoice.bank_slip?.status === 'registered' ? [invoice.bank_slip.digitable_line] : [];
    // Make the address absolute, since the payer opens it outside the app.
    return [...greeting, text(key, about), ...place, ...line, new URL(url, settings.filesUrl).href];
  }

  /**
   * Subscribing starts the request, and the first value ends it. An error, or an end without a
   * value, rejects the promise and reaches the `catch` in `run`.
   */
  #wait<T>(work: Observable<T>): Promise<T> {
    return this.#dialogs.during(firstValueFrom(work));
  }
}
