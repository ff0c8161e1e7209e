/*
 * Lists a contact's accounts as radio buttons and passes the choice and the wish to add an account
 * to its parent. Entries come in through `entries`, a click sets `chosen`, and the two-way binding
 * carries it to the other lists that share it. The component changes no contact itself.
 */
import { Component, input, model, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { bankAccountText, type OnlendingAccount } from './accounts';

/**
 * Radio buttons for a contact's Pix keys or bank accounts; 1 is "none". All such lists in a dialog share one choice.
 */
@Component({
  selector: 'account-rows',
  imports: [FormSectionComponent, TranslatePipe],
  template: `
    <form-section [heading]="heading()" action="add" (act)="add.emit($event)">
      @for (entry of entries(); track entry) {
        <label [class.selected]="entry === chosen()" [class.none]="entry === 1">
          <input type="radio" name="account" [checked]="entry === chosen()" (change)="chosen.set(entry)" />
          @if (entry === 1) {
            {{ 'none' | translate }}
          } @else if ('pix_key' in entry) {
            {{ entry.pix_key_type | translate }}: {{ entry.pix_key }}
          } @else {
            {{ bankAccountText(entry) }}
          }
        </label>
      } @empty {
        <p>{{ 'accounts_none_yet' | translate }}</p>
      }
    </form-section>
  `,
  styles: `
    :host {
      display: block;
      margin-block-end: 12px;
    }
    form-section {
      gap: 0;
      padding-block-end: 10px;
    }
    label {
      display: flex;
      align-items: center;
      gap: 10px;
      min-block-size: 44px;
      margin-inline: -8px;
      padding: 4px 8px;
      border-block-end: 1px solid var(--line);
      overflow-wrap: anywhere;
      cursor: pointer;
    }
    .none {
      border: 0;
    }
    label:hover,
    .selected {
      background: var(--field);
    }
    p {
      margin: 8px 0 0;
      color: var(--ink-second);
    }
  `,
})
export class AccountRowsComponent {
  /** A translation key. Without it there is no button to add an account. */
  readonly heading = input('');
  /**
   * The kind of each entry decides its text: 1 is "none", an object with `pix_key` is a Pix key,
   * and the rest are bank accounts.
   */
  readonly entries = input.required<readonly OnlendingAccount[]>();
  /**
   * Compared by identity, so it has to be the very object from `entries`. An equal copy would
   * leave every row unselected.
   */
  readonly chosen = model<OnlendingAccount>();
  /**
   * The parent has to open the form and then supply the new entries.
   */
  readonly add = output<Event>();
  /**
   * The template can reach only members of the class, not imported functions.
   */
  protected readonly bankAccountText = bankAccountText;
}
