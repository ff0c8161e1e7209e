import { computed, effect, inject, linkedSignal, type Signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { firstValueFrom, from, map, type Observable, of, switchMap, tap } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { NoticeService } from '#core/notices/notice.service';
import { RequestError } from '#core/requests/request-error';
import { agreementFailure } from '#leases/inputs/cards/agreement-failure';
import { agreementRights } from '#core/user/agreement-rights';
import { differ } from '#core/utils/differ';
import { PendingTicks, withTicks } from '#leases/inputs/cards/checklist';
import { openedRecord, type OpenedRecord } from '#widgets/details/opened-record';
import { type Contract, type ContractChecklistItem, fillContract } from '../contract';
import { ContractChanges } from '../contract-changes.service';
import { ContractService } from '../contract.service';
import { contractRefusals } from '../server-refusals';

export interface ChosenContract {
  code: string;
  revision: boolean;
  /** A revision, which isn't read from the server. */
  given?: Contract;
}

/** The open contract with its checklist. Tells lists and other pages about changes. */
export class OpenedContract {
  readonly #contracts = inject(ContractService);
  readonly #changes = inject(ContractChanges);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #rights = agreementRights();
  readonly #ticks = new PendingTicks();
  readonly #choice: Signal<ChosenContract>;
  readonly #opened: OpenedRecord<Contract>;

  /** Undefined until the whole contract has been read. */
  readonly contract = computed(() => {
    const [contract, checklist] = [this.#opened.record(), this.#ticks.steps()];
    return contract && checklist ? { ...contract, checklist } : contract;
  });
  readonly canWrite = computed(() => !!this.contract() && !this.#choice().revision && this.#rights.write());
  readonly failure = computed(() => agreementFailure('contract', this.#opened.failure()));
  /** Disables the invoice buttons until the contract is opened again, as a second click would bill another month. */
  readonly nextInvoiceCreated = linkedSignal({ source: () => this.#choice(), computation: () => false });

  constructor(choice: Signal<ChosenContract>) {
    this.#choice = choice;
    this.#opened = openedRecord({
      choice,
      known: () => undefined,
      read: ({ code, given }) =>
        (given ? of(given) : this.#getContractByCode(code)).pipe(
          map((read) => ({ record: fillContract(read) })),
          tap({ error: () => this.#notices.error('contract_get_error') }),
        ),
    });
    effect((onCleanup) => {
      choice();
      onCleanup(() => void this.#ticks.flush());
    });
    // Another page may have changed the same contract.
    this.#changes.changes
      .pipe(takeUntilDestroyed())
      .subscribe(({ code, by }) => by !== this && this.isShown(code) && this.readAgain());
  }

  isShown(code: string | null): boolean {
    const chosen = untracked(this.#choice);
    return !chosen.revision && chosen.code === code;
  }

  readAgain(): void {
    this.#opened.readAgain();
  }

  /** Call it after a form has saved the contract. Resolves after the new data are shown. */
  async changed(code: string | null): Promise<void> {
    this.#changes.tell({ code, by: this });
    await this.current(code).catch(() => this.readAgain());
  }

  /**
   * Reads the contract after saving pending ticks of the checklist. Changes to the whole contract must start from this.
   */
  async current(code: string | null): Promise<Contract> {
    await this.#ticks.flush();
    const contract = fillContract(await firstValueFrom(this.#contracts.getContractByCode(code ?? '')));
    this.#show(contract);
    return contract;
  }

  /** Saves the contract and reads it again. If reading fails, shows `expected`. */
  async save(contract: Contract, expected: Contract): Promise<void> {
    await firstValueFrom(this.#contracts.updateContract(contract));
    await this.current(contract.code).catch(() => this.#show(expected));
    this.#changes.tell({ code: contract.code, by: this });
  }

  updateChecklist(steps: ContractChecklistItem[]): void {
    if (!this.canWrite()) return;
    const { code, checklist } = this.#opened.record()!;
    this.#ticks.hold(steps, (ticked) => this.#saveChecklist(code, checklist, ticked));
  }

  /** Returns whether the contract was deleted. */
  async delete(): Promise<boolean> {
    const { db_id, code } = this.contract()!;
    if (!(await this.#dialogs.confirm({ title: 'delete_contract_alert', params: { code }, danger: true })))
      return false;
    try {
      await this.#dialogs.during(
        this.#ticks.flush().then(() => firstValueFrom(this.#contracts.deleteContract(db_id!))),
      );
    } catch (error) {
      const billed = RequestError.from(error).message === contractRefusals.contractHasInvoice;
      this.#notices.error(billed ? 'contract_has_invoice_error' : 'error_on_delete');
      return false;
    }
    this.#changes.tell({ code, by: this });
    return true;
  }

  /** Blocks the screen while another contract is opened, but not while the shown one is read again. */
  #getContractByCode(code: string): Observable<Contract> {
    const reading = this.#contracts.getContractByCode(code);
    return this.#opened.record() ? reading : from(this.#dialogs.during(firstValueFrom(reading), 'loading'));
  }

  #show(contract: Contract): void {
    if (this.isShown(contract.code)) this.#opened.replace(contract);
  }

  async #saveChecklist(
    code: string | null,
    shown: ContractChecklistItem[],
    checklist: ContractChecklistItem[],
  ): Promise<void> {
    let stored = checklist;
    const save = (): Observable<unknown> =>
      this.#contracts.getContractByCode(code ?? '').pipe(
        switchMap((now) => {
          stored = withTicks(fillContract(now).checklist, shown, checklist);
          return this.#contracts.updateChecklist({ code, checklist: stored });
        }),
      );
    try {
      await (this.isShown(code) ? this.#opened.change({ checklist }, save) : firstValueFrom(save()));
      if (differ(stored, checklist) && this.isShown(code)) this.readAgain();
      this.#changes.tell({ code, by: this });
    } catch {
      this.#notices.error('checklist_save_error');
    }
  }
}
