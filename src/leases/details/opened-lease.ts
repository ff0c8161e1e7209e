/*
 * Holds the lease that a screen shows, and ticks its checklist, creates its next invoice or
 * deletes it. The record read for the current choice is combined with ticks that still wait to be
 * saved, and the actions work on the result. Saving a whole lease starts with flushing those ticks
 * and reading the lease again, and ends with showing the stored lease and telling the open lists.
 * Each such notice names its sender, so an instance ignores its own.
 */
import { computed, effect, inject, linkedSignal, type Signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { catchError, firstValueFrom, map, type Observable, of, switchMap, tap } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { NoticeService } from '#core/notices/notice.service';
import { findRefusal } from '#core/requests/find-refusal';
import { RequestError } from '#core/requests/request-error';
import { differ } from '#core/utils/differ';
import { HomeHolders } from '#properties/inputs/home-holders.service';
import { openedRecord, type OpenedRecord } from '#widgets/details/opened-record';
import { agreementFailure } from '../inputs/cards/agreement-failure';
import { agreementRights } from '#core/user/agreement-rights';
import { PendingTicks, withTicks } from '../inputs/cards/checklist';
import { fillLease, type Lease, type LeaseChecklistItem } from '../lease';
import { LeaseChanges } from '../lease-changes.service';
import { NextInvoiceOption } from '../lease-enums';
import { LeaseService } from '../lease.service';
import { nextReadjustment } from '../readjustment-day';
import { leaseRefusals } from '../server-refusals';
import { refusalText } from '../wizard/saving';

/**
 * What to open: `given` is preferred to a read, and a read by `db_id` to one by `code`.
 */
export interface ChosenLease {
  code: string;
  /** The server's key. Links have only the code. */
  db_id: string | null;
  /** A revision, which is shown without reading it from the server. */
  given?: Lease;
  /**
   * Rules out writing, and ignores changes that are reported for the same code.
   */
  revision: boolean;
}

/**
 * Compared with the stored name of a checklist step. Ticking that step can activate a lease.
 */
const SIGNATURE = 'Assinatura de Contrato';
const DELETE_REFUSALS = {
  leaseHasInvoice: 'lease_delete_error_invoice',
  leaseHasInsurance: 'lease_delete_error_insurance',
};

/** The lease that a screen shows, and the actions on it outside the wizard. Reports each change to the open lists. */
export class OpenedLease {
  readonly #leases = inject(LeaseService);
  readonly #changes = inject(LeaseChanges);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #holders = inject(HomeHolders);
  readonly #texts = inject(TranslateUtils);
  readonly #dates = inject(Dates);
  readonly #rights = agreementRights();
  readonly #ticks = new PendingTicks();
  readonly #choice: Signal<ChosenLease>;
  readonly #opened: OpenedRecord<Lease>;

  /** Undefined until the lease and its checklist have loaded. */
  readonly lease = computed(() => {
    // Waiting ticks cover the record's checklist, so a tick is visible before it is saved.
    const [lease, checklist] = [this.#opened.record(), this.#ticks.steps()];
    return lease && checklist ? { ...lease, checklist } : lease;
  });
  /**
   * False until the lease has loaded, so actions that check it first can rely on a lease being
   * there.
   */
  readonly canWrite = computed(() => !!this.lease() && !this.#choice().revision && this.#rights.write());
  readonly failure = computed(() => agreementFailure('lease', this.#opened.failure()));
  /** "done" disables the button until the lease is opened again, since a second click would bill another month. */
  readonly generation = linkedSignal<ChosenLease, 'ready' | 'running' | 'done'>({
    // Each new choice sets it back to "ready". Reading the same lease again leaves it as it is.
    source: () => this.#choice(),
    computation: () => 'ready',
  });

  constructor(choice: Signal<ChosenLease>) {
    this.#choice = choice;
    this.#opened = openedRecord({
      choice,
      known: () => undefined,
      read: (chosen) =>
        (chosen.given ? of(fillLease(chosen.given)) : this.#read(chosen)).pipe(map((record) => ({ record }))),
    });
    effect((onCleanup) => {
      // Read only to depend on it: the cleanup then runs when the choice changes and when the
      // owner is destroyed, so waiting ticks are saved before they lose their lease.
      choice();
      onCleanup(() => void this.#ticks.flush());
    });
    // Another page in the stack may show the same lease.
    this.#changes.changes.pipe(takeUntilDestroyed()).subscribe(({ code, by }) => {
      // Own notices are skipped because the new state is already shown here.
      if (by !== this && code === choice().code && !choice().revision) this.readAgain();
    });
  }

  readAgain(): void {
    this.#opened.readAgain();
  }

  /** Reads the lease again before an edit, with the latest ticks of the checklist. Undefined if that fails. */
  async readToEdit(): Promise<Lease | undefined> {
    // Needs a loaded lease. The caller gets the lease as the server sent it, while the shown one
    // is filled and keeps its checklist.
    try {
      const lease = await this.#dialogs.during(this.#current(this.lease()!));
      this.#opened.replace(this.#withSteps(lease));
      return lease;
    } catch {
      this.#notices.error('lease_get_error');
      return undefined;
    }
  }

  /** Shows a saved lease, unless the user has opened another one meanwhile. */
  replace(lease: Lease): void {
    // The lists are told even if another lease is open by now, since the saved one changed anyway.
    if (lease.code === untracked(this.#choice).code) this.#opened.replace(this.#withSteps(lease));
    this.#changes.tell({ code: lease.code, by: this });
  }

  async updateChecklist(steps: LeaseChecklistItem[]): Promise<void> {
    if (!this.canWrite()) return;
    const lease = this.lease()!;
    // Steps are compared by position, and only a new tick counts: a signature step that was
    // already checked at the same place doesn't activate the lease again.
    const signed = steps.some((step, i) => step.name === SIGNATURE && step.checked && !lease.checklist[i]?.checked);
    const activates = signed && lease.source === 'digital_real_estate' && lease.status === 'in_progress';
    // If the user declines or the activation fails, the ticks are dropped.
    if (activates && !(await this.#activate(lease, steps))) return;
    // Read again because the activation replaces the record and the user may have opened another
    // lease during the wait. Ticks must not end up on that one.
    const now = this.#opened.record();
    if (now?.db_id !== lease.db_id) return;
    // An activation has already saved the ticks, so the checklist of the new record is held
    // instead of the older `steps`.
    this.#ticks.hold(activates ? now.checklist : steps, (ticked) => this.#saveChecklist(lease, now.checklist, ticked));
  }

  /** Resolves with whether the invoice was created. */
  async generateNextInvoice(): Promise<boolean> {
    if (!this.canWrite() || this.generation() !== 'ready') return false;
    // Kept from before the waits, to act on the lease the user saw and to notice a switch to
    // another one.
    const [shown, chosen] = [this.lease()!, this.#choice()];
    if (shown.lease_type === 'vacation_rental') {
      this.#notices.show('vacation_lease_message_generate_invoice', { duration: 7000 });
      return false;
    }
    if (!(await this.#confirmInvoice(shown))) return false;
    // Set only after the confirmation, so a canceled question leaves the button usable.
    this.generation.set('running');
    const done = await this.#generate(shown);
    // If another lease has been opened meanwhile, its own state must stay untouched.
    if (this.#choice() === chosen) this.generation.set(done ? 'done' : 'ready');
    return done;
  }

  /** Resolves with whether the lease was deleted. */
  async delete(): Promise<boolean> {
    // Needs a loaded lease. Its code is kept for the notice that is sent after the deletion.
    const { db_id, code } = this.lease()!;
    const question = { title: 'lease', message: 'are_sure', no: 'cancel_btn', yesFirst: true };
    if (!(await this.#dialogs.confirmDeletion(question))) return false;
    try {
      await this.#dialogs.during(firstValueFrom(this.#leases.deleteContract(db_id!)));
    } catch (error) {
      const { message } = RequestError.from(error);
      const known = findRefusal(message, leaseRefusals, DELETE_REFUSALS, { exact: true });
      // A refusal that isn't recognized gets the general message.
      this.#notices.error(known ?? 'error_on_delete');
      return false;
    }
    this.#changes.tell({ code, by: this, deleted: true });
    return true;
  }

  /**
   * A lease with an empty checklist gets the general one. If that can't be read, the lease is
   * still shown, with its empty checklist; only a failure to read the lease itself counts as one.
   */
  #read({ db_id, code }: ChosenLease): Observable<Lease> {
    return (db_id ? this.#leases.getContract(db_id) : this.#leases.getLeaseByCode(code)).pipe(
      tap({ error: (error) => this.#notices.error(agreementFailure('lease', error)!.text) }),
      map((lease) => fillLease(lease)),
      switchMap((lease) =>
        lease.checklist.length
          ? of(lease)
          : this.#leases.getChecklist().pipe(
              map((checklist) => ({ ...lease, checklist })),
              catchError(() => of(lease)),
            ),
      ),
    );
  }

  /** Keeps the agency's checklist for a lease that has none of its own. */
  #withSteps(lease: Lease): Lease {
    // Without this, a lease saved with no checklist would lose the steps on screen.
    const checklist = lease.checklist?.length ? lease.checklist : (untracked(this.lease)?.checklist ?? []);
    return fillLease({ ...lease, checklist });
  }

  /**
   * Builds on the checklist stored now: `shown` is what the user saw and `checklist` what they
   * ticked, so withTicks can tell their changes from those of others.
   */
  async #saveChecklist(
    { db_id, code }: Lease,
    shown: LeaseChecklistItem[],
    checklist: LeaseChecklistItem[],
  ): Promise<void> {
    // Stands for the ticked list until the save has merged it with the stored one.
    let stored = checklist;
    const save = (): Observable<unknown> =>
      this.#leases.getContract(db_id!).pipe(
        switchMap((now) => {
          stored = withTicks(fillLease(now).checklist, shown, checklist);
          return this.#leases.updateLeaseChecklist({ db_id, checklist: stored });
        }),
      );
    // Ticks are also flushed after the user has moved on. The lease is then saved directly,
    // without touching the record on screen.
    const isShown = untracked(this.#opened.record)?.db_id === db_id;
    try {
      await (isShown ? this.#opened.change({ checklist }, save) : firstValueFrom(save()));
      // The merged list differs if others changed steps meanwhile, so the screen has to catch up.
      if (isShown && differ(stored, checklist)) this.readAgain();
      this.#changes.tell({ code, by: this });
    } catch {
      this.#notices.error('checklist_save_error');
    }
  }

  /** Resolves with whether the lease is active. */
  async #activate(shown: Lease, checklist: LeaseChecklistItem[]): Promise<boolean> {
    // Status and ticks go into one save, made from a lease that is read only after the user has
    // confirmed.
    const question = { title: 'activate_digital_lease_title', message: 'activate_digital_lease_subtitle' };
    if (!(await this.#dialogs.confirm(question))) return false;
    const activate = async (): Promise<void> => {
      const now = await this.#current(shown);
      return this.#save({
        ...now,
        status: 'active',
        checklist: withTicks(fillLease(now).checklist, shown.checklist, checklist),
      });
    };
    try {
      await this.#dialogs.during(activate());
      return true;
    } catch (error) {
      const refusal = RequestError.from(error);
      this.#notices.error(this.#holders.tell(refusal) ?? refusalText(refusal.message), { duration: 6000 });
      return false;
    }
  }

  #confirmInvoice(lease: Lease): Promise<boolean> {
    // The number replaces "xx" in the translated text: 5 days turn "xx" into "5".
    const days = String(lease.next_invoice_generate_days_before);
    const before = this.#texts.getTranslation('next_invoice_generate_days_before').replace('xx', days);
    // The warning is added if the readjustment falls on or before the start of the next invoice.
    // Without a start the comparison is with an empty string, which no day precedes, so there is
    // no warning.
    const day = nextReadjustment(lease);
    const later =
      day && day <= (lease.next_invoice_start_at ?? '')
        ? this.#texts.getTranslation('next_invoice_before_readjustment', { day: this.#dates.format(day) })
        : '';
    // Removes the space that is left when there is no warning.
    const title = `${before} ${later}`.trim();
    return this.#dialogs.confirm({ title, message: 'confirm_next_invoice_generate', style: 'lease-info-alert' });
  }

  async #generate(shown: Lease): Promise<boolean> {
    try {
      const lease = await this.#current(shown);
      const isActive = lease.status === 'active';
      // Stop if another invoice was created meanwhile: the user confirmed the one on screen, not the next one.
      if (!isActive || lease.next_invoice_start_at !== shown.next_invoice_start_at) {
        if (isActive) this.#notices.show('invoice_generated_meanwhile', { duration: 6000 });
        else this.#notices.show('lease_canceled_not_generate_invoice');
        // Shows the lease as it is now, so the user can see why nothing was created.
        this.replace(lease);
        return false;
      }
      // The invoice is ordered by saving the whole lease with this option.
      await this.#save({ ...lease, next_invoice: NextInvoiceOption.GenerateNow });
      this.#notices.show('lease_message_generate_invoice');
      return true;
    } catch (error) {
      this.#notices.error(refusalText(RequestError.from(error).message, 'invoice_create_error'));
      return false;
    }
  }

  /** Reads the lease before it is saved as a whole, so that no changes by others are lost. */
  async #current({ db_id }: Lease): Promise<Lease> {
    // Comes before the read; otherwise the lease would lack the waiting ticks, and saving it whole
    // would store the old checklist.
    await this.#ticks.flush();
    return firstValueFrom(this.#leases.getContract(db_id!));
  }

  async #save(lease: Lease): Promise<void> {
    await firstValueFrom(this.#leases.updateContract(lease));
    // The lease is saved even if reading it again fails.
    const saved = { ...lease, next_invoice: NextInvoiceOption.Nothing };
    // The fallback carries Nothing, so the lease on screen doesn't keep the order for an invoice
    // that was already placed.
    this.replace(await this.#current(lease).catch(() => saved));
  }
}
