/*
 * Loads or drafts one nota fiscal, lets the user edit it, and issues, emails, cancels or deletes
 * it. `reading` holds what was read, `stored` is that record with its gaps filled, and `record` is
 * the writable copy behind the form. Answers from issuing and canceling go back into `reading`
 * through `#take`, which renews `stored` and `record` in turn. `saving` is shared by issuing and
 * the confirmed actions, so that one can't start while another runs.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { disabled, form, FormField, required, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, firstValueFrom, map, type Observable, of } from 'rxjs';
import { ContactsService } from '#contacts/contacts.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { differ } from '#core/utils/differ';
import { isCnpj, isCpf } from '#core/validation/validation-rules';
import { agreementRights } from '#core/user/agreement-rights';
import { MoneyAmountComponent } from '#financial/inputs/money-amount.component';
import type { LandlordTransaction } from '#financial/landlords/landlord-account';
import { AgencyIntegrations } from '#integrations/agency-integrations.service';
import { Device } from '#platform/device/device';
import { InputDatePickerComponent } from '#widgets/dates/input-date-picker.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { InputValueCurrencyComponent } from '#widgets/fields/input-value-currency.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { InvoiceStatusComponent } from '../inputs/invoice-status.component';
import { canBeIssued, fillNotaFiscal, netValueOf, type NotaFiscal, type NotaFiscalAddress } from '../nota-fiscal';
import { NotaFiscalService } from '../nota-fiscal.service';
import { invoiceRefusals } from '../refusals';
import { newNotaFiscal } from './nota-draft';

const ADDRESS = [
  { field: 'cep', label: 'zip_code', mask: 'postalCode' },
  { field: 'logradouro', label: 'address', mask: '' },
  { field: 'numero', label: 'number', mask: '' },
  { field: 'complemento', label: 'complement', mask: '' },
  { field: 'bairro', label: 'neighborhood', mask: '' },
  { field: 'cidade', label: 'city', mask: '' },
  { field: 'uf', label: 'state', mask: '' },
] as const;
const TAXES = ['aliquotaIss', 'valorIr', 'valorPis', 'valorCofins', 'valorCsll', 'valorInss'] as const;

/** Shows a nota fiscal. New, draft and denied ones can be edited and issued. */
@Component({
  selector: 'nota-fiscal-form',
  imports: [
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    InputDatePickerComponent,
    InputFieldComponent,
    InputTextareaComponent,
    InputValueCurrencyComponent,
    InvoiceStatusComponent,
    MoneyAmountComponent,
    ReadingNoteComponent,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './nota-fiscal-form.component.html',
  styleUrl: './nota-fiscal-form.component.css',
})
export class NotaFiscalFormComponent {
  /**
   * A `db_key` here means that the stored record is read. Without it, the form drafts a new one
   * from `contact`, `transactions` and `endereco`, or starts blank if there is no contact either.
   */
  readonly notaFiscal = input<Pick<NotaFiscal, 'db_key'>>();
  readonly contact = input<{ db_id: string; type: 'person' | 'organization'; name: string }>();
  readonly transactions = input<readonly LandlordTransaction[]>();
  readonly endereco = input<Partial<NotaFiscalAddress>>();
  readonly screen = inject<Screen<boolean>>(Screen);

  readonly #refusalOf = invoiceRefusals();
  readonly #service = inject(NotaFiscalService);
  readonly #contacts = inject(ContactsService);
  readonly #rights = agreementRights();
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #device = inject(Device);
  protected readonly settings = inject(AgencyIntegrations).all().eNotas;
  protected readonly address = ADDRESS;
  protected readonly taxes = TAXES;

  /**
   * It has no `params`, so a later change of the inputs doesn't start another read.
   */
  protected readonly reading = rxResource({ stream: () => this.#read() });
  protected readonly readFailure = computed(() =>
    this.reading.error() ? this.#refusalOf(this.reading.error(), 'nota_fiscal_not_read') : '',
  );
  /**
   * `value()` throws while the resource is in its error state, hence the check with `hasValue()`.
   * While loading and after a failure this is a blank nota fiscal, so the template and the form
   * always have a complete record.
   */
  protected readonly stored = computed(() => fillNotaFiscal(this.reading.hasValue() ? this.reading.value() : {}));
  /**
   * The form writes the user's typing into this signal. A new `stored` replaces it, and unsaved
   * edits are lost then.
   */
  protected readonly record = linkedSignal(this.stored);
  protected readonly mayWrite = this.#rights.write;
  /**
   * The stored record decides here, not the edited one, so typing can't change whether the form is
   * editable. The blank record shown before the reading succeeds stays locked.
   */
  protected readonly editable = computed(
    () => this.reading.hasValue() && this.mayWrite() && canBeIssued(this.stored()),
  );
  /**
   * A fresh draft has no `db_key` yet, so there is nothing to delete on the server.
   */
  protected readonly mayDelete = computed(() => this.editable() && !!this.stored().db_key && this.#rights.delete());
  /**
   * Computed from the edited record, so the net value follows the typing before anything is saved.
   */
  protected readonly net = computed(() => netValueOf(fillNotaFiscal(this.record())));
  protected readonly form = form(this.record, (path) => {
    // Disabling the root path disables all the fields below it.
    disabled(path, () => !this.editable());
    for (const field of [path.cliente.nome, path.servico.descricao, path.dataCompetencia]) required(field);
    // Zero and negative amounts fail, and so does an empty one, because `null > 0` is false.
    validate(path.valorTotal, ({ value }) =>
      value() > 0 ? undefined : { kind: 'rule', message: 'transaction_value_required' },
    );
    // Either kind of document is accepted, whether the client is a person or an organization.
    validate(path.cliente.cpfCnpj, ({ value }) =>
      isCpf(value() ?? '') || isCnpj(value() ?? '')
        ? undefined
        : { kind: 'rule', message: 'nota_fiscal_document_invalid' },
    );
  });
  protected readonly attempts = new SaveAttempts(this.form, 'nota-fiscal-form');
  protected readonly saving = signal(false);
  /**
   * Set once the server has stored something. It doesn't need to be a signal, because it is read
   * at the moment of leaving and not by the template.
   */
  #changed = false;

  constructor() {
    // A new draft counts as unchanged although it is filled in, because it is compared with
    // `stored`, which holds the same draft. After `#take` the two are equal again.
    keepTyped({
      isChanged: () => differ(this.record(), this.stored()),
      isSaving: this.saving,
      // A nota fiscal that was denied or canceled leaves the form open. Leaving it later must
      // still tell the opener that the record changed, or its list would keep the old status.
      leftWith: () => this.#changed || undefined,
    });
  }

  /** If the city hall denies the nota fiscal, the form stays open and shows the reason. */
  protected async issue(): Promise<void> {
    if (this.saving() || !this.attempts.check()) return;
    // The record is copied before the request, and the same copy decides between creating and
    // updating.
    const nota = fillNotaFiscal(this.record());
    this.saving.set(true);
    try {
      // After a denial `#take` has put the answer into the form. If it carries a `db_key`, the
      // next attempt updates that record instead of creating another one.
      const answer = await firstValueFrom(nota.db_key ? this.#service.update(nota) : this.#service.create(nota));
      // Comes before the check of the status, because a denied nota fiscal has also been stored
      // and its new state must be shown.
      this.#take(answer);
      // Returning here skips `close`, but `finally` still clears `saving`, so the user can correct
      // the fields and try again.
      if (answer.status === 'Negada')
        return this.#notices.error('nota_fiscal_denied', { params: answer, duration: 6000 });
      this.#notices.show('nota_fiscal_issued', { params: answer });
      this.screen.close(true);
    } catch (error) {
      this.attempts.refuse(this.#refusalOf(error, 'nota_fiscal_not_issued'));
    } finally {
      this.saving.set(false);
    }
  }

  protected openDocument(): void {
    const url = this.stored().linkDownloadPDF;
    this.#device.openInSystem(url);
  }

  protected async sendEmail(): Promise<void> {
    // `#run` gives undefined if the user declines or the request fails, so the notice doesn't
    // appear in those cases.
    if (await this.#run('send_email', 'nota_fiscal_send_text', (key) => this.#service.sendEmail(key)))
      this.#notices.show('email_sent');
  }

  protected async cancel(): Promise<void> {
    const canceled = await this.#run('nota_fiscal_cancel', 'nota_fiscal_cancel_text', (key) =>
      this.#service.cancel(key),
    );
    // Canceling keeps the form open with the answered record, whereas deleting closes it, as there
    // is nothing left to show.
    if (canceled) this.#take(canceled);
  }

  protected async delete(): Promise<void> {
    if (await this.#run('delete', 'nota_fiscal_delete_text', (key) => this.#service.delete(key)))
      this.screen.close(true);
  }

  /**
   * Asks for confirmation, runs `work` with the stored key and returns its result. The result is
   * undefined if another action is running, the user declines or the request fails; a failure is
   * also shown as a notice. The record must already have a `db_key`.
   */
  async #run<T>(title: string, message: string, work: (key: string) => Observable<T>): Promise<T | undefined> {
    if (this.saving()) return undefined;
    const { db_key, cliente } = this.stored();
    // Set before the question is asked, so no second action can start while the dialog is open.
    this.saving.set(true);
    try {
      // `title` is also the label of the button that confirms, and it decides the look: anything
      // except "send_email" is marked as dangerous.
      const question = { title, message, params: cliente, yes: title, no: 'back', danger: title !== 'send_email' };
      // `work` is called after the user agrees, so declining sends no request.
      return (await this.#dialogs.confirm(question)) ? await firstValueFrom(work(db_key!)) : undefined;
    } catch (error) {
      this.#notices.error(this.#refusalOf(error, 'nota_fiscal_action_failed'), { duration: 6000 });
      return undefined;
    } finally {
      this.saving.set(false);
    }
  }

  #take(nota: NotaFiscal): void {
    this.#changed = true;
    // Setting the resource's value locally shows the server's answer without another read. It also
    // renews `stored` and `record`, which drops edits that the answer doesn't contain.
    this.reading.set(nota);
  }

  /** If the contact can't be read, the user must fill in its fields. */
  #read(): Observable<NotaFiscal> {
    // A key wins if both a stored nota fiscal and a contact are given.
    const [key, contact] = [this.notaFiscal()?.db_key, this.contact()];
    if (key) return this.#service.getByUrlSafe(key);
    if (!contact) return of(fillNotaFiscal());
    // The error is caught before the last `map`, so the short contact from the input also goes
    // through `newNotaFiscal`. It has no `fields`, so its name is filled in but `cpfCnpj` stays
    // empty.
    return this.#contacts.getContactWs('', contact.db_id, contact.type).pipe(
      map((opened) => opened.contact),
      catchError(() => of(contact)),
      map((client) => newNotaFiscal(client, this.transactions() ?? [], this.endereco(), this.settings)),
    );
  }
}
