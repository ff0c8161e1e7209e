import { computed, inject, Injectable, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { Dates } from '#core/dates/dates.service';
import type { Day } from '#core/dates/day';
import { errorsByField } from '#leases/inputs/faults';
import { type Contract, fillContract } from '../contract';
import { ContractState, isOver } from '../contract-enums';
import { hasNewEnd } from '../last-invoices';
import { nextInvoiceValue } from '../next-invoice';
import { billedPart, edit } from './contract-edits';
import { invoiceFaults, termFaults } from './contract-faults';
import { firstInstallment, generationDay } from './invoice-dates';

/** The contract in the form. All parts of the form read and change it here. */
@Injectable()
export class ContractDraft {
  readonly #dates = inject(Dates);
  readonly #contract = signal(fillContract());
  readonly #opened = signal(this.#contract());
  readonly #steps = signal<readonly Partial<Contract>[]>([]);
  /** The contract before the last step. */
  #former = this.#contract();
  /** The end after which the contract was to run on, before the user ended it with another end. */
  #ranOnAfter: Day | undefined;
  /** The installment of a running sale while the field is hidden; 0 if it was proposed. */
  #hiddenInstallment = 0;

  readonly contract = this.#contract.asReadonly();
  readonly opened = this.#opened.asReadonly();
  /** The form's frame uses it to clear a refusal after the next change. */
  readonly fields = form(this.#contract);
  /** The user's changes, in their order. */
  readonly steps = this.#steps.asReadonly();
  readonly changed = computed(() => this.#steps().length > 0);
  readonly contractState = computed(() => (this.#opened().db_id ? ContractState.EDIT : ContractState.CREATE));
  readonly isSale = computed(() => this.#contract().contract_type === 'sale');
  readonly isMonthlySignature = computed(() => this.#contract().contract_type === 'monthly_signature');
  readonly isDailySignature = computed(() => this.#contract().contract_type === 'daily_signature');
  /** The property and parties of a sale can't change after the first invoice. */
  readonly allowEdit = computed(() => !(this.#opened().contract_type === 'sale' && this.#opened().has_invoice));

  readonly termFaults = computed(() => termFaults(this.#contract(), this.#opened()));
  readonly errors = computed(() => errorsByField(this.termFaults()));
  readonly invoiceFaults = computed(() => {
    const isChosen = this.#steps().some((changes) => 'next_invoice_due_date' in changes);
    return invoiceFaults(this.#contract(), this.today(), !!this.#opened().inactive_since && !isChosen);
  });
  /** The messages of the faults that the contract had when the form was opened. */
  readonly knownFaults = computed(() =>
    [...termFaults(this.#opened()), ...invoiceFaults(this.#opened(), this.today())].map(({ message }) => message),
  );

  today(): Day {
    return this.#dates.today();
  }

  open(contract: Contract): void {
    this.#contract.set(contract);
    this.#opened.set(contract);
  }

  /**
   * Applies a change made by the user. Fields that change several times in a row start each time from the contract before
   * the first change, so that a value which was only typed on the way leaves nothing behind.
   */
  change(changes: Partial<Contract>): void {
    if (changes.contract_type) this.#hiddenInstallment = 0;
    if ('indeterminate' in changes || 'contract_type' in changes) this.#ranOnAfter = undefined;
    const steps = this.#steps();
    const isRepeated = !!steps.length && Object.keys(steps.at(-1)!).every((field) => field in changes);
    if (!isRepeated) this.#former = this.#contract();
    const edited = edit(this.#former, changes, this.today(), billedPart(this.#opened(), this.#former));
    const contract = { ...edited, indeterminate: this.#runsOn(edited) };
    this.#contract.set({ ...contract, next_invoice_value: nextInvoiceValue(contract) });
    this.#steps.set([...(isRepeated ? steps.slice(0, -1) : steps), changes]);
  }

  /**
   * A contract that the user ends with another end than before doesn't run on after it. It does so again with the old end,
   * or if it becomes active again and its end wasn't changed in between.
   */
  #runsOn(contract: Contract): boolean {
    const { status, end_at, indeterminate } = contract;
    const [opened, former] = [this.#opened(), this.#former];
    const isSame = status === former.status && end_at === former.end_at;
    if (isSame || !end_at || !opened.db_id || isOver(opened)) return indeterminate;
    const isNew = hasNewEnd(contract, opened);
    if (isNew && isOver(contract)) {
      if (indeterminate) this.#ranOnAfter = former.end_at;
      return false;
    }
    const returns = this.#ranOnAfter !== undefined && (!isNew || end_at === this.#ranOnAfter);
    return indeterminate || returns;
  }

  /** Without a number, the installment is that of the stored contract, or the proposed one. */
  changeInstallment(typed: number): void {
    const { db_id, current_installment } = this.#opened();
    this.change({ current_installment: typed || (db_id ? current_installment : firstInstallment(this.#contract())) });
  }

  changeInProgress(in_progress: boolean): void {
    const contract = this.#contract();
    const { db_id, current_installment: shown } = contract;
    if (!in_progress) this.#hiddenInstallment = !db_id && shown === firstInstallment(contract) ? 0 : shown;
    const current_installment = in_progress && this.#hiddenInstallment;
    this.change({ in_progress, ...(current_installment && { current_installment }) });
  }

  /** Calculates when the server generates the next invoice. Call it whenever the user goes on to the next step. */
  checkGenerateIn(): void {
    this.#complete((contract) => ({ next_invoice_generate_in: generationDay(contract, this.today()) }));
  }

  /** Applies defaults of the agency. They don't count as changes by the user. */
  suggest(changes: Partial<Contract>): void {
    this.#complete(() => changes);
  }

  #complete(changesOf: (contract: Contract) => Partial<Contract>): void {
    this.#former = { ...this.#former, ...changesOf(this.#former) };
    this.#contract.update((contract) => ({ ...contract, ...changesOf(contract) }));
  }
}
