/*
 * Lets a user add, edit and remove the bank accounts of a contact. The inputs are bound to the
 * nodes of a form tree that the parent owns, so edits go directly into its record, and adding or
 * removing replaces the list in that same tree. The banks are loaded once as suggestions, and the
 * name may also be typed freely. An account marked "DELETE" stays in the list but isn't drawn, so
 * the number of visible rows can be smaller than the length of the list.
 */
import { Component, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { type FieldTree, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, map, of } from 'rxjs';
import { BanksService } from '#financial/banks.service';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { type BankAccountEntry, newBankAccount } from '../../contact';
import { withoutEntry } from '../contact-changes';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { OptionChipsComponent } from '#widgets/forms/option-chips.component';

/**
 * The template counts rows by their place in the whole list, hidden ones included: if the first of
 * three accounts is marked "DELETE", the visible rows have the indexes 1 and 2, and the first
 * visible button calls `removeBank(1)`. The bank's name and its id must change together. Choosing
 * a suggestion sets the id from `db_id`, and typing another name sets it to 0, otherwise the id of
 * the former bank would remain. An account linked to a lease gets a note in place of the remove
 * button.
 */
@Component({
  selector: 'bank-accounts',
  imports: [
    FormField,
    FormSectionComponent,
    InputAutocompleteComponent,
    InputFieldComponent,
    InputTextareaComponent,
    OptionChipsComponent,
    TranslatePipe,
  ],
  template: `
    <form-section id="banks-container" class="banks-container" heading="bank_accounts" action="add" (act)="addBank()">
      @for (account of accounts(); track account) {
        @if (account().value(); as entry) {
          @if (entry.action !== 'DELETE') {
            <div class="entry">
              <input-autocomplete
                class="bank"
                [controlName]="'bankId' + $index"
                [label]="'bank' | translate"
                [dataSource]="bankList()"
                [showAllItemsOnFocus]="true"
                [arrowDropdown]="true"
                [formField]="account.bank_name"
                (valueSelected)="account.bank_id().value.set($event.db_id)"
                (customSelected)="account.bank_id().value.set(0)"
              />
              @if (!entry.linked_to_lease) {
                <button
                  type="button"
                  class="icon-button item-form-remove"
                  [attr.aria-label]="('remove' | translate) + ' ' + entry.bank_name"
                  (click)="removeBank($index)"
                >
                  <i class="icon" aria-hidden="true">remove_circle_outline</i>
                </button>
              }
              <input-field
                [controlName]="'bankAgency' + $index"
                [label]="'agency' | translate"
                [formField]="account.agency"
              />
              <input-field
                [controlName]="'bankName' + $index"
                [label]="'account' | translate"
                [formField]="account.account"
              />
              <input-textarea
                class="wide"
                [controlName]="'bankNotes' + $index"
                [label]="'notes' | translate"
                [maxHeight]="170"
                [formField]="account.notes"
              />
              <option-chips
                translated
                class="wide"
                [controlName]="'account_type' + $index"
                [label]="'account_type' | translate"
                [options]="types"
                [formField]="$any(account.account_type)"
              />
              @if (entry.linked_to_lease) {
                <small class="wide">{{ 'bank_account_of_lease' | translate }}</small>
              }
            </div>
          }
        }
      }
    </form-section>
  `,
  styles: `
    .entry {
      display: grid;
      grid-template-columns: repeat(2, minmax(0, 1fr)) auto;
      align-items: start;
      gap: 12px;
    }
    .entry + .entry {
      padding-block-start: 16px;
      border-block-start: 1px solid var(--line);
    }
    .bank {
      grid-column: 1 / 3;
    }
    .item-form-remove {
      grid-column: 3;
      margin-block-start: calc((var(--field-height) - var(--button)) / 2);
    }
    /* Accounts with a lease have no delete button at the end of their first row. */
    input-field:first-of-type {
      grid-column: 1;
    }
    .wide {
      grid-column: 1 / 3;
    }
    small {
      color: var(--ink-second);
    }
  `,
})
export class BankAccountsComponent {
  /**
   * The first call of `accounts()` reads the input, and the second opens the state of the list,
   * whose `value` can be written. No output is needed, because the parent reads the same tree.
   */
  readonly accounts = input.required<FieldTree<BankAccountEntry[]>>();
  protected readonly types = ['checking_account', 'savings_account'];
  /** Users search a bank by name or number. If the list can't be read, they type the name. */
  protected readonly bankList = toSignal(
    inject(BanksService)
      .getBanks()
      .pipe(
        map((banks) =>
          banks.map((bank) => ({ ...bank, value: bank.name, display_value: `${bank.code} - ${bank.name}` })),
        ),
        catchError(() => of([])),
      ),
    { initialValue: [] },
  );

  protected addBank(): void {
    // Builds a new array, since a signal that gets the same array back doesn't report a change.
    // The entry goes to the end, so the indexes in the other rows' control names stay valid.
    this.accounts()().value.update((accounts) => [...accounts, newBankAccount()]);
  }

  /**
   * Expects the index in the whole list, not among the visible rows. It doesn't check
   * `linked_to_lease` itself: only the absent button protects those accounts, so another caller
   * has to check first.
   */
  protected removeBank(index: number): void {
    this.accounts()().value.update((accounts) => withoutEntry(accounts, index));
  }
}
