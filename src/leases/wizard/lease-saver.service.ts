import { inject, Injectable, signal } from '@angular/core';
import { catchError, firstValueFrom, type Observable, of, Subject, throwError } from 'rxjs';
import { Merging } from '#core/notices/merging.service';
import { type DialogText, Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { NoticeService } from '#core/notices/notice.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { RequestError } from '#core/requests/request-error';
import { HomeHolders } from '#properties/inputs/home-holders.service';
import { hasBegun } from '../has-run';
import type { Lease } from '../lease';
import { NextInvoiceOption } from '../lease-enums';
import { LeaseService, type SavedLease } from '../lease.service';
import { NextInvoice } from './charges/next-invoice.service';
import { LeaseDraft } from './lease-draft.service';
import { beginsRentFree } from './management/fees';
import { toEdit } from './opening';
import { changesLists, type EditWithOwners, overLatest, sharesAddUp } from './over-latest';
import { answered, changesIn, type InvoiceQuestion, invoiceQuestion, refusalText, toSent } from './saving';
import { LeaseTerms } from './terms/lease-terms.service';

const GENERATE = { yes: 'button_ok_generate_invoice', no: 'button_cancel_generate_invoice' };
const QUESTIONS: Record<InvoiceQuestion, DialogText> = {
  due_now: { title: 'message_title_asking_generate_invoice', message: 'lease_generate_invoice_text', ...GENERATE },
  last_days: { title: 'message_title_asking_generate_invoice', message: 'lease_last_days_text', ...GENERATE },
  stay: { title: 'message_title_asking_generate_vacation_rental_invoice', ...GENERATE },
  only_first_rent: {
    title: 'message_title_create_lease_only_first_rental',
    message: 'lease_only_first_rental_text',
    yes: 'continue',
    no: 'cancel',
  },
};

/**
 * Saves the draft. The user's answers about invoices change only the copy that is sent, so the draft stays as it was if
 * the server refuses it.
 */
@Injectable()
export class LeaseSaver {
  readonly #draft = inject(LeaseDraft);
  readonly #terms = inject(LeaseTerms);
  readonly #nextInvoice = inject(NextInvoice);
  readonly #leases = inject(LeaseService);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #merging = inject(Merging);
  readonly #format = inject(ValueFormatPipe);
  readonly #holders = inject(HomeHolders);
  readonly #texts = inject(TranslateUtils);
  readonly #saving = signal(false);
  readonly #lastSaved = signal<Lease | undefined>(undefined);
  #checkCreateOnlyFirstRent = false;
  /** The lease was saved for a hire since the wizard opened. */
  #hires = false;

  readonly saveLoading = this.#saving.asReadonly();
  /** The lease that `saveAndStay` stored last. */
  readonly lastSaved = this.#lastSaved.asReadonly();
  /** Emits why the lease wasn't saved: a translation key or the server's message. */
  readonly refused = new Subject<string>();

  /** Saves and closes the wizard. Resolves with the stored lease, or undefined if it wasn't saved. */
  async finish(): Promise<Lease | undefined> {
    const saved = await this.#save(async (draft) => {
      const decided = await this.#decideNextInvoice(draft);
      return decided && { ...draft, ...decided };
    });
    // Nothing is billed until the user activates the lease.
    if (this.#hires && this.#draft.isNew() && saved?.status === 'in_progress')
      this.#notices.show('lease_saved_ready_to_hire_insurance', { duration: 8000 });
    return saved;
  }

  /**
   * Saves without closing the wizard, for actions that need a stored lease, such as quoting or hiring an insurance.
   * Doesn't check the steps or ask about invoices, so a new lease is stored as "in_progress" until `finish`. The draft
   * keeps the status that the user has chosen; only the first hire changes it, too.
   */
  async saveAndStay(hires = false): Promise<Lease | undefined> {
    const prepared: Partial<Lease> = this.#draft.isNew() ? { status: 'in_progress' } : {};
    const saved = await this.#save((lease) => Promise.resolve({ ...lease, ...prepared }));
    if (!saved) return undefined;
    if (hires && !this.#hires) this.#draft.follow(prepared);
    this.#hires ||= hires;
    this.#draft.markSaved(saved);
    this.#lastSaved.set(saved);
    return saved;
  }

  /**
   * Reads the policy and the charge that the server added when an insurance was hired. Resolves with false if reading
   * fails.
   */
  async readHired(): Promise<boolean> {
    const read = await firstValueFrom(this.#leases.getContract(this.#draft.lease().db_id!)).catch(() => undefined);
    if (!read) return false;
    const { guarantee, insurances, items, notification } = toEdit(read);
    this.#draft.take({ guarantee, insurances, items, notification });
    this.#lastSaved.set(read);
    return true;
  }

  async #save(prepare: (lease: Lease) => Promise<Lease | undefined>): Promise<Lease | undefined> {
    if (this.#saving()) return undefined;
    this.#saving.set(true);
    try {
      this.#draft.completeFirstStep();
      await this.#terms.settled();
      await this.#nextInvoice.settled();
      const lease = await prepare(this.#draft.lease());
      return lease && (await this.#send(lease));
    } catch (error) {
      const refusal = RequestError.from(error);
      const [text, holder] = [refusalText(refusal.message), this.#holders.tell(refusal)];
      this.refused.next(holder ? `${this.#texts.getTranslation(text)} ${holder}` : text);
      return undefined;
    } finally {
      this.#saving.set(false);
    }
  }

  /** Asks about the next invoice. Resolves with undefined if the user wants to go back to the form. */
  async #decideNextInvoice(lease: Lease): Promise<Partial<Lease> | undefined> {
    const opened = this.#draft.opened();
    // After rent-free months, a later invoice takes the fee on the first rent. A save for a hire may have activated the lease.
    const goesOn = this.#checkCreateOnlyFirstRent || beginsRentFree(lease) || hasBegun(this.#draft.known());
    const question = invoiceQuestion(lease, goesOn, opened);
    if (!question || (question === 'due_now' && !(await this.#isDueNow(lease))))
      return { next_invoice: NextInvoiceOption.Nothing };
    const last = question === 'last_days' ? await this.#lastLines(lease) : {};
    if (!last) return { next_invoice: NextInvoiceOption.Nothing };
    const yes = await this.#dialogs.ask({ ...QUESTIONS[question], ...last });
    if (question === 'only_first_rent' && yes === false) {
      this.#checkCreateOnlyFirstRent = true;
      return undefined;
    }
    return yes === undefined ? undefined : answered(lease, question, yes);
  }

  /** The service counts with the agency's present days, but stored leases keep those with which they were entered. */
  async #isDueNow(lease: Lease): Promise<boolean> {
    if (!lease.db_id) return firstValueFrom(this.#leases.generateNextInvoiceNow(lease));
    const { next_invoice_generate_in: day } = lease;
    return !!day && day <= this.#draft.today();
  }

  /** What the last invoice of a lease would charge; undefined if nothing is left to bill. */
  async #lastLines(lease: Lease): Promise<Partial<DialogText> | undefined> {
    const end = await firstValueFrom(this.#leases.calculateProportionalDaysTermination(lease, null));
    const money = (amount: number): string | number => this.#format.transform(amount, 'currency');
    const list = (end.lines ?? []).map(({ description, value }) => `${description}: ${money(value)}`);
    return list.length || end.value ? { params: { value: money(end.value) }, list } : undefined;
  }

  async #send(lease: Lease): Promise<Lease | undefined> {
    const owners = this.#draft.ownersChanged() ? this.#draft.newOwners() : undefined;
    const sent = toSent(lease, this.#draft.known());
    const keys = lease.db_id
      ? await this.#update({ edit: changesIn(sent, this.#draft.known()), owners })
      : await firstValueFrom(this.#leases.insertContract(sent, owners));
    if (!keys) return undefined;
    this.#draft.known.set(lease);
    if (lease.next_invoice === NextInvoiceOption.GenerateNow)
      this.#notices.show('lease_message_generate_invoice', { duration: 5000 });
    // The lease is saved even if reading it again fails.
    return firstValueFrom(this.#leases.getContract(keys.db_id)).catch(() => ({
      ...lease,
      ...keys,
      next_invoice: NextInvoiceOption.Nothing,
    }));
  }

  /**
   * Keeps the lines that colleagues have added to lists since the wizard opened. If the shares of both users don't add
   * up, the wizard shows them, and this resolves with undefined.
   */
  async #update(own: EditWithOwners): Promise<SavedLease | undefined> {
    // Without lists there is nothing to merge: the latest lease only shows what others have changed.
    const read = (): Observable<Lease> =>
      this.#leases
        .getContract(own.edit.db_id!)
        .pipe(catchError((error) => (changesLists(own) ? throwError(() => error) : of(this.#draft.known()))));
    return this.#merging.saveOver(own, read, async (stored, clashes) => {
      const latest = toEdit(stored);
      const merged = overLatest(own, this.#draft.known(), latest, clashes);
      if (sharesAddUp(own, merged)) return firstValueFrom(this.#leases.updateContract(merged.edit, merged.owners));
      this.#draft.merge(latest, merged);
      this.refused.next('faults_since_merge');
      return undefined;
    });
  }
}
