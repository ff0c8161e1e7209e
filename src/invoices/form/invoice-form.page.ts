/*
 * Holds the state of the invoice form and saves it. `#first` chooses the initial invoice from the
 * inputs, `start` keeps it as the basis for comparison, and `draft` is the copy that each edit
 * replaces with a new object. `save` checks the draft, and `#store` then creates the invoice or
 * merges the edits since `start` into the latest stored version. Choosing another origin exchanges
 * the terms in the draft but keeps the typed items and due date.
 */
import { Component, computed, inject, input, linkedSignal, signal, untracked } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, type Observable } from 'rxjs';
import type { ContactLink } from '#contacts/contact';
import { LinksComponent } from '#contacts/inputs/links.component';
import type { Contract } from '#contracts/contract';
import { ContractService } from '#contracts/contract.service';
import { hasProperties } from '#core/agency/has-properties';
import { Dates } from '#core/dates/dates.service';
import { addMonths } from '#core/dates/day';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { Merging } from '#core/notices/merging.service';
import { NoticeService } from '#core/notices/notice.service';
import { differ } from '#core/utils/differ';
import { getAccountType } from '#core/user/current-agency';
import { CopyMode } from '#core/utils/enumerations';
import { categoryNames } from '#financial/financial-category';
import { AgencyIntegrations } from '#integrations/agency-integrations.service';
import { ChargeControlsComponent, type Charges } from '#leases/inputs/charge-controls.component';
import { WhatsAppSwitchComponent } from '#leases/inputs/parties/whatsapp-switch.component';
import type { Lease } from '#leases/lease';
import { LeaseService } from '#leases/lease.service';
import { addressLine } from '#properties/address-line';
import { InputDatePickerComponent } from '#widgets/dates/input-date-picker.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { PickFieldComponent } from '#widgets/forms/pick-field.component';
import { hasUnresolvedText, showFirstMistake } from '#widgets/forms/save-attempts';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';
import { duplicateOf, type Invoice } from '../invoice';
import { isOwed } from '../invoice-choices';
import { InvoiceService } from '../invoice.service';
import { invoiceRefusals } from '../refusals';
import {
  blankInvoice,
  draftFaults,
  type DraftItem,
  type InvoiceDraft,
  ofBail,
  ofContract,
  ofLastInstallment,
  ofLease,
  overLatest,
  toDraft,
  toInvoice,
  toPayer,
  withoutLandlords,
} from './invoice-draft';
import { InvoiceItemsComponent } from './invoice-items.component';

/** Creates, copies or edits an invoice, for a lease, a contract or a single charge. */
@Component({
  selector: 'invoice-form',
  imports: [
    ChargeControlsComponent,
    FormFrameComponent,
    FormSectionComponent,
    InputDatePickerComponent,
    InputFieldComponent,
    InvoiceItemsComponent,
    LinksComponent,
    PickFieldComponent,
    SwitchFieldComponent,
    TranslatePipe,
    WhatsAppSwitchComponent,
  ],
  templateUrl: './invoice-form.page.html',
  styleUrls: ['../../leases/inputs/blocks.css'],
  styles: `
    :host {
      display: block;
      min-block-size: 0;
      block-size: 100%;
    }
    #invoice-form {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 12px;
    }
  `,
})
export class InvoiceFormPage {
  /**
   * Undefined means that a given invoice is edited itself; `Duplicate` starts a new one from it.
   */
  readonly formType = input<CopyMode>();
  readonly invoice = input<Invoice>();
  readonly lease = input<Lease>();
  readonly contract = input<Contract>();
  /**
   * Has an effect only together with `lease`, as `anticipate_invoice` has only with `contract`.
   */
  readonly bailInvoice = input<boolean>();
  readonly anticipate_invoice = input<boolean>();
  readonly screen = inject<Screen<Invoice>>(Screen);

  readonly #refusalOf = invoiceRefusals();
  readonly #service = inject(InvoiceService);
  readonly #leases = inject(LeaseService);
  readonly #contracts = inject(ContractService);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #merging = inject(Merging);
  readonly #texts = inject(TranslateUtils);
  /**
   * Read once when the form is created, so the day doesn't change while the form is open.
   */
  readonly #today = inject(Dates).today();
  readonly #integrations = inject(AgencyIntegrations);
  protected readonly issuesNotas = computed(() => this.#integrations.isActive('eNotas'));
  protected readonly toPayer = toPayer;
  protected readonly addressLine = addressLine;

  /**
   * Evaluated at the first read, when the inputs are set. Because it is untracked, later changes
   * of the inputs can't discard what the user typed. It is writable since `#store` moves the basis
   * after a merge.
   */
  protected readonly start = linkedSignal(() => untracked(() => toDraft(this.#first())));
  /**
   * Setting `start` resets this to the same value, so whoever sets both must set `start` first.
   */
  protected readonly draft = linkedSignal(this.start);
  /**
   * Reads `start`, not `draft`, so the title depends on what was opened and not on the edits.
   */
  protected readonly title = computed(() => {
    const { invoice_id, anticipate_invoice } = this.start();
    return invoice_id ? 'invoice_edit' : anticipate_invoice ? 'contract_generate_last_invoice' : 'invoice_new';
  });
  /** Only a new invoice that was opened without a record can be linked to a lease or contract. */
  protected readonly free = computed(() => !this.lease() && !this.contract() && !this.invoice());
  /**
   * Only a changed date is judged, so an old invoice opens without a hint. A date of seven months
   * ago gets one, a date of five months ago doesn't. It doesn't prevent saving.
   */
  protected readonly dueDateHint = computed(() => {
    const { due_date } = this.draft();
    const isTyped = due_date && due_date !== this.start().due_date;
    return isTyped && due_date < addMonths(this.#today, -6) ? 'financial_date_implausible' : '';
  });
  protected readonly payer = computed(() => this.draft().contact as ContactLink | null);
  /**
   * The charge controls are shared with leases and use longer names for the percentages;
   * `setCharges` translates them back.
   */
  protected readonly charges = computed((): Charges => {
    const { fine_percent, interest_percent, ...draft } = this.draft();
    return { ...draft, fine_percent_late_payment: fine_percent, interest_percent_late_payment: interest_percent };
  });

  /**
   * Until the user decides, a new invoice of a lease with notas fiscais gets one only if an item bears the agency's fee.
   */
  readonly #notaFollowsFee = linkedSignal(() => !this.invoice() && !!this.lease()?.nota_fiscal);

  protected readonly saving = signal(false);
  /**
   * Hides the faults of a form that is still being filled in. After the first attempt to save,
   * they follow each edit.
   */
  readonly #attempted = signal(false);
  /**
   * Depends on the draft, so the next edit clears the message.
   */
  readonly #refusal = linkedSignal({ source: this.draft, computation: () => '' });
  protected readonly failure = computed(
    () => this.#refusal() || (this.#attempted() && draftFaults(this.draft())[0]?.message) || '',
  );

  constructor() {
    keepTyped({
      isChanged: () => differ(this.draft(), this.start()),
      isSaving: this.saving,
    });
  }

  protected change(changes: Partial<InvoiceDraft>): void {
    this.draft.update((draft) => ({ ...draft, ...changes }));
  }

  /**
   * While the nota follows the fee, it is derived again from all items, so removing the last item
   * with a fee also switches it off.
   */
  protected setItems(items: DraftItem[]): void {
    const nota_fiscal = items.some((item) => item.charge_management_fee);
    this.change({ items, ...(this.#notaFollowsFee() && { nota_fiscal }) });
  }

  protected setNotaFiscal(nota_fiscal: boolean): void {
    // Ends the automatism, otherwise the next edit of an item would overrule the user's choice.
    this.#notaFollowsFee.set(false);
    this.change({ nota_fiscal });
  }

  protected setCharges(changes: Partial<Charges>): void {
    // `changes` may hold a single field, so the current charges fill in the others before all five
    // values are written back.
    const { receipt_method, fine_charge, interest_charge, ...percents } = { ...this.charges(), ...changes };
    const { fine_percent_late_payment: fine_percent, interest_percent_late_payment: interest_percent } = percents;
    this.change({ receipt_method, fine_charge, interest_charge, fine_percent, interest_percent });
  }

  protected async pickCategory(element: Element): Promise<void> {
    const line = await this.#navigation.openPopover(
      'TransactionCategoriesComponent',
      { categoryType: 'revenue' },
      { element },
    );
    if (line && !Array.isArray(line)) this.change(categoryNames(line));
  }

  protected async pickOrigin(element: Element): Promise<void> {
    // Leases are offered only to account types that have properties.
    const origins = ['invoice_single', ...(!hasProperties(getAccountType()) ? [] : ['lease']), 'contract'];
    const items = origins.map((name) => ({ name }));
    const item = await this.#navigation.openPopover(PopoverItemsComponent, { items }, { element });
    const terms = item && (await this.#termsOf(item.name).catch(() => this.#notices.error('invoice_origin_not_read')));
    // Without a choice or a record, the draft stays as it is.
    if (!terms) return;
    // Set aside because `toDraft` below would give the items new keys, and because the typed due
    // date may be null, which an invoice can't hold.
    const { due_date, items: typed } = this.draft();
    // Only invoices of a lease have landlords.
    const kept = terms.lease ? typed : typed.map(withoutLandlords);
    // Must precede `setItems`, which reads it to decide whether the items determine `nota_fiscal`
    // or the value from the terms stays.
    this.#notaFollowsFee.set(!!terms.lease && !!terms.nota_fiscal);
    // Fields that the terms don't name survive. A single charge, for example, loses its lease,
    // contract and property, but keeps the payer.
    this.draft.set({ ...toDraft({ ...toInvoice(this.draft()), ...terms }), due_date });
    this.setItems(kept);
  }

  protected async save(): Promise<void> {
    // A second click during a save would otherwise create the invoice twice.
    if (this.saving()) return;
    // Comes before the check, so that `failure` can show the first fault.
    this.#attempted.set(true);
    if (draftFaults(this.draft()).length || hasUnresolvedText('invoice-form')) return showFirstMistake('invoice-form');
    this.saving.set(true);
    try {
      const saved = await this.#store(this.draft());
      // Undefined means that the merged draft awaits the user, so the form stays open and can be
      // saved again. After a success `saving` stays on while the screen closes.
      if (!saved) return this.saving.set(false);
      this.screen.close(saved);
    } catch (error) {
      // The draft is kept, so the user can correct it or try again.
      this.#refusal.set(this.#refusalOf(error, 'invoice_not_saved'));
      this.saving.set(false);
    }
  }

  /**
   * The server replaces the whole invoice, so merge the user's edits into its latest version. If both together can't be
   * saved, the form shows them, and this resolves with undefined.
   */
  async #store(draft: InvoiceDraft): Promise<Invoice | undefined> {
    // Only a stored invoice has an id, so there is nothing to merge with here.
    if (!draft.invoice_id) {
      const created = await firstValueFrom(this.#service.create(toInvoice(draft)));
      return this.#sent(created);
    }
    const read = (): Observable<Invoice> => this.#service.get(draft.invoice_id!);
    return this.#merging.saveOver(draft, read, async (latest, clashes) => {
      const merged = overLatest(draft, this.start(), latest, clashes);
      // Edits that are valid alone can be invalid together: if the user deducts 60 from an invoice
      // of 100 while someone else deducts 50, the total becomes -10.
      if (!draftFaults(toDraft(merged)).length) {
        const saved = await firstValueFrom(this.#service.update(merged));
        // Compares with the latest version, not with `start`, so a payer that someone else changed
        // meanwhile doesn't count as new. The ids are compared as text because they may be numbers
        // or strings.
        const hasNewPayer = String(saved.contact?.db_id) !== String(latest.contact?.db_id);
        return hasNewPayer ? this.#sent(saved, !!latest.sent_at) : saved;
      }
      // The order matters: setting `start` resets the draft, and a new draft clears the refusal.
      // With the latest version as the basis, the next save compares only what still differs from
      // it.
      this.start.set(toDraft(latest));
      this.draft.set(toDraft(merged));
      this.#refusal.set('faults_since_merge');
      return undefined;
    });
  }

  /** Says if the payer should have got the invoice, as agreed or like the former payer, but it wasn't sent. */
  #sent(saved: Invoice, formerPayerGotIt = false): Invoice {
    // A new invoice is judged by its two switches alone. After a change of payer, it is enough
    // that the former payer got the invoice.
    const should = formerPayerGotIt || saved.send_by_email || saved.send_by_whatsapp;
    // Invoices that a discount covers are paid at once, and so aren't sent.
    if (should && isOwed(saved) && !saved.sent_at) this.#notices.error('invoice_saved_not_sent', { duration: 6000 });
    return saved;
  }

  /**
   * The first match wins: a copy, the invoice to edit, a lease, a contract, then a blank invoice.
   */
  #first(): Invoice {
    const [given, lease, contract] = [this.invoice(), this.lease(), this.contract()];
    const say = (key: string): string => this.#texts.getTranslation(key);
    const blank = blankInvoice(this.#today);
    // A copy keeps its due date only if that is still ahead; otherwise it is due tomorrow.
    if (given && this.formType() === CopyMode.Duplicate)
      return {
        ...duplicateOf(given, given.due_date > this.#today ? given.due_date : blank.due_date),
        send_by_whatsapp: false,
      };
    if (given && this.formType() === undefined) return given;
    // `nota_fiscal` starts as false even if the lease has it, because no item bears a fee yet;
    // `setItems` turns it on. The deposit comes last, so its items replace those of the blank
    // invoice.
    if (lease)
      return { ...blank, ...ofLease(lease), nota_fiscal: false, ...(this.bailInvoice() && ofBail(lease, say)) };
    if (!contract) return blank;
    return { ...blank, ...(this.anticipate_invoice() ? ofLastInstallment(contract, say) : ofContract(contract)) };
  }

  async #termsOf(kind: string): Promise<Partial<Invoice> | undefined> {
    if (kind === 'contract') {
      // The search result only identifies the contract, so the whole record is read for its terms.
      const found = await this.#navigation.openModal('ContractSearchComponent', {}, MEDIUM);
      return (
        found && ofContract(await this.#dialogs.during(firstValueFrom(this.#contracts.getContractByCode(found.code!))))
      );
    }
    // The links are cleared by name, since leaving them out would keep those of the former origin.
    if (kind !== 'lease') return { lease: null, contract: null, property: null, contract_code: '', nota_fiscal: false };
    const row = await this.#navigation.openModal('LeaseSearch', {}, MEDIUM);
    return row && ofLease(await this.#dialogs.during(firstValueFrom(this.#leases.getContract(row.db_id))));
  }
}
