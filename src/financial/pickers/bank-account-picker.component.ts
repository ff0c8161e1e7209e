/*
 * Offers a contact's bank accounts plus a last row for adding one, and closes the screen with
 * whatever was chosen. It doesn't create an account itself: the opener receives the word 'add' and
 * has to act on it.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { BankAccountEntry } from '#contacts/contact';
import { Screen } from '#core/navigation/screen';
import { ChoiceListComponent, type ChoiceState } from '#widgets/popovers/choice-list.component';

/**
 * The literal 'add' can't be confused with an account, which is an object, so a plain comparison
 * tells the two apart here and in the template.
 */
type Choice = BankAccountEntry | 'add';

/** Picks one of a contact's bank accounts, or lets the user add one. */
@Component({
  selector: 'bank-account-picker',
  imports: [ChoiceListComponent, TranslatePipe],
  template: `
    <h2 class="visually-hidden">{{ 'bank_accounts' | translate }}</h2>
    <choice-list
      [items]="choices()"
      [stateOf]="stateOf"
      [lines]="true"
      [attr.aria-label]="'bank_accounts' | translate"
      (chosen)="screen.close($event)"
    >
      <ng-template let-entry let-selected="selected">
        @if (entry === 'add') {
          {{ 'bank_account_add' | translate }}
        } @else {
          <div>
            <strong>{{ entry.bank_name }}</strong>
            @if (entry.agency) {
              <span>{{ 'agency' | translate }}: {{ entry.agency }}</span>
            }
            @if (entry.account) {
              <span>{{ entry.account_type || 'checking_account' | translate }}: {{ entry.account }}</span>
            }
            <span>{{ entry.notes }}</span>
          </div>
          @if (selected) {
            <i class="icon" aria-hidden="true">check</i>
          }
        }
      </ng-template>
    </choice-list>
  `,
  styleUrl: './picker.css',
  styles: `
    div {
      display: grid;
      flex: 1;
      min-inline-size: 240px;
    }
    strong {
      font-weight: 550;
    }
    span {
      color: var(--ink-second);
    }
  `,
})
export class BankAccountPickerComponent {
  readonly bankAccounts = input.required<readonly BankAccountEntry[]>();
  /**
   * If missing, no account is marked as selected.
   */
  readonly bankAccountSelected = input<BankAccountEntry>();
  readonly screen = inject<Screen<Choice>>(Screen);

  /**
   * Two accounts give three rows, and an empty list still gives the one for adding.
   */
  protected readonly choices = computed((): Choice[] => [...this.bankAccounts(), 'add']);
  /**
   * An arrow function, so that it keeps its access to the inputs when the template hands it to the
   * choice list.
   */
  protected readonly stateOf = (entry: Choice): ChoiceState => {
    if (entry === 'add') return { name: '', css: 'btn-add' };
    // Compares by identity: the opener must pass the same object that is in the list, as a copy
    // with equal fields would not be marked.
    const selected = entry === this.bankAccountSelected();
    return { name: entry.bank_name, selected, css: selected ? 'bank-account-selected' : '' };
  };
}
