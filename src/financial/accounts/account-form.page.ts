/*
 * Edits a copy of an account in a signal form and stores it as a new or an updated account. The
 * account passed in is first completed with defaults, and this stored version is the reference
 * both for unsaved changes and for merging at save time. Saving closes the screen with the result,
 * while a refusal keeps it open with the edits. Choosing a bank runs separately and just changes a
 * form field.
 */
import { Component, computed, DestroyRef, inject, input, linkedSignal, signal } from '@angular/core';
import { form, FormField, required } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, switchMap } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { readClock } from '#core/dates/instant';
import { SLIM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { Merging } from '#core/notices/merging.service';
import { NoticeService } from '#core/notices/notice.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { differ } from '#core/utils/differ';
import { InputDatePickerComponent } from '#widgets/dates/input-date-picker.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { InputValueCurrencyComponent } from '#widgets/fields/input-value-currency.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { OptionChipsComponent } from '#widgets/forms/option-chips.component';
import { PickFieldComponent } from '#widgets/forms/pick-field.component';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { BanksService } from '../banks.service';
import { type FinancialAccount, fillFinancialAccount } from '../financial-account';
import { FinancialAccountsService } from '../financial-accounts.service';
import { FinancialAccountTypeEnum } from '../financial-enums';
import { refusalTexts } from '../refusals';

/** Creates or edits an account. */
@Component({
  selector: 'account-form',
  imports: [
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    InputDatePickerComponent,
    InputFieldComponent,
    InputTextareaComponent,
    InputValueCurrencyComponent,
    LocalizedDatePipe,
    OptionChipsComponent,
    PickFieldComponent,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './account-form.page.html',
  styleUrl: '../inputs/field-pairs.css',
  styles: `
    form {
      display: grid;
      gap: 12px;
    }
    p {
      margin: 0 16px;
      color: var(--ink-second);
    }
    .inactive {
      margin: 0;
      padding: 10px 16px;
      border-radius: var(--corner-card);
      background: var(--waiting-ground);
      color: var(--waiting);
    }
  `,
})
export class AccountFormPage {
  /**
   * Absent when a new account is made.
   */
  readonly account = input<FinancialAccount>();
  readonly screen = inject<Screen<{ db_id: string }>>(Screen);

  readonly #refusalOf = refusalTexts();
  readonly #service = inject(FinancialAccountsService);
  readonly #merging = inject(Merging);
  readonly #banks = inject(BanksService);
  readonly #navigation = inject(Navigation);
  readonly #life = inject(DestroyRef);
  readonly #notices = inject(NoticeService);
  readonly #today = inject(Dates).today();
  readonly #timeZone = inject(Dates).style().timeZone;

  protected readonly types = Object.values(FinancialAccountTypeEnum);
  readonly #stored = computed(() => {
    const account = fillFinancialAccount(this.account());
    // Without a start date, the opening balance counts from the day on which the account was created.
    const created = readClock(account.created_at, this.#timeZone)?.day;
    // A stored start date wins, then the day of creation in the time zone of the user's settings,
    // then today, as for a new account that has neither.
    return { ...account, start_at: account.start_at ?? created ?? this.#today };
  });
  /**
   * Writable copy on which the form works. Edits don't reach #stored, but a new account input
   * recomputes #stored and thereby replaces the edits.
   */
  protected readonly record = linkedSignal<FinancialAccount>(this.#stored);
  protected readonly form = form(this.record, (path) => {
    required(path.name);
    required(path.start_at);
    // The branch needs the account number, and the other way round.
    required(path.agency, { when: () => !!this.record().account_number });
    required(path.account_number, { when: () => !!this.record().agency });
  });
  protected readonly attempts = new SaveAttempts(this.form, 'account-form');
  protected readonly showLoading = signal(false);
  protected readonly readingBanks = signal(false);

  constructor() {
    keepTyped({
      // Compared with the completed account, not with the raw input. Otherwise a start date filled
      // in by default would count as a change the user had typed.
      isChanged: () => differ(this.record(), this.#stored()),
      isSaving: this.showLoading,
    });
  }

  /** Saved together with the form. */
  protected activeAccount(): void {
    // Sets the field and sends nothing, so leaving without saving keeps the account inactive.
    this.form.active().value.set(true);
  }

  protected async pickBank(): Promise<void> {
    this.readingBanks.set(true);
    // A failed read becomes undefined instead of an exception, so the next line still ends the
    // waiting state and the notice below can be shown.
    const banks = await firstValueFrom(this.#banks.getBanks()).catch(() => undefined);
    this.readingBanks.set(false);
    // The form may have been closed during the read. Neither the notice nor the dialog should then
    // appear.
    if (this.#life.destroyed) return;
    if (!banks) return this.#notices.error('banks_not_read');
    // The entry for no bank is offered only if there is one to remove. It is added to the list for
    // the dialog and not to banks, which matters for the lookup below.
    const bankList = this.record().bank ? [{ name: 'none' }, ...banks] : banks;
    const choice = await this.#navigation.openModal('BankSelectComponent', { bankList }, SLIM);
    // The lookup compares object identity. A bank from the list is found and set, while the entry
    // 'none' is not in banks and so gives null, which clears the field. The dialog must hand back
    // the very object it received, as a copy would clear the bank too. Closing without a choice
    // changes nothing.
    if (choice) this.form.bank().value.set(banks.find((bank) => bank === choice) ?? null);
  }

  protected async save(): Promise<void> {
    // The loading flag is tested first, so a second call during a save neither sends again nor
    // repeats the check.
    if (this.showLoading() || !this.attempts.check()) return;
    this.showLoading.set(true);
    // An empty opening balance, null or undefined, is sent as 0.
    const account = { ...this.record(), initial_value: this.record().initial_value || 0 };
    // The key decides the path: with it the account is read again, merged and updated, without it
    // a new one is created. After the merge the key is set last, so the merge can't change it.
    const { db_id } = account;
    try {
      // Merge the edits into the latest stored account, as the list may have been open for long.
      const request = db_id
        ? this.#service
            .getAccount(db_id)
            .pipe(
              switchMap((latest) =>
                this.#service.updateAccount({ ...this.#merging.over(account, this.#stored(), latest), db_id }),
              ),
            )
        : this.#service.createAccount(account);
      // Reading, merging and updating form one stream, so a failure of any step lands in the catch
      // below and the screen stays open. The account list reloads when the form closes with a
      // truthy value, which makes this result its signal to do so.
      this.screen.close(await firstValueFrom(request));
    } catch (error) {
      this.attempts.refuse(this.#refusalOf(error, 'financial_account_not_saved'));
    } finally {
      // Also runs after a refusal, without which the form could not be saved again.
      this.showLoading.set(false);
    }
  }
}
