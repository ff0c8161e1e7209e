/*
 * Frames a projected list with a heading, an optional count and a button to add an entry. The
 * panel knows nothing of the list: the parent passes the number and the permission as inputs, and
 * gets a click on the button back through add. The list goes into the default slot below the head,
 * and buttons marked action follow the add button.
 */
import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsCardComponent } from '#widgets/details/details-card.component';

/** A card with a list and an "add" button, whose color `--add` changes. Pass more buttons for its head as `<button action>`. */
@Component({
  selector: 'deal-panel',
  imports: [DetailsCardComponent, TranslatePipe],
  template: `
    <details-card>
      <header>
        <h3>
          {{ heading() }}
          @if (count()) {
            <small>{{ count() }}</small>
          }
        </h3>
        <button
          type="button"
          class="add"
          [attr.aria-label]="heading() + ': ' + ('add' | translate)"
          [disabled]="!canAdd()"
          (click)="add.emit()"
        >
          <i class="icon" aria-hidden="true">{{ addIcon() }}</i>{{ 'add' | translate }}
        </button>
        <ng-content select="[action]" />
      </header>
      <ng-content />
    </details-card>
  `,
  styles: `
    :host {
      display: block;
    }
    header {
      display: flex;
      align-items: center;
      padding: 6px 8px 6px 18px;
    }
    h3 {
      flex: 1;
      margin: 0;
      font-size: calc(var(--text) - 1px);
    }
    small {
      margin-inline-start: 4px;
      color: var(--ink-quiet);
      font-weight: 450;
      font-size: inherit;
    }
    .add {
      display: flex;
      align-items: center;
      gap: 4px;
      block-size: var(--button);
      padding-inline: 6px 10px;
      border-radius: var(--corner);
      color: var(--add, var(--link));
      font-weight: 550;
    }
    .add:enabled:hover {
      background: var(--field);
    }
    .add:disabled {
      color: var(--ink-quiet);
      opacity: 0.55;
    }
    @media (max-width: 719px) {
      header {
        padding-inline-start: 16px;
      }
    }
  `,
})
export class DealPanelComponent {
  /** A translated text. */
  readonly heading = input.required<string>();
  /**
   * Zero is falsy in the template, so an empty list shows the heading without a number.
   */
  readonly count = input(0);
  /**
   * While it is false, the button stays visible but is disabled, so a click doesn't emit add.
   */
  readonly canAdd = input(false);
  /**
   * The text of the icon element, not the button's label, which stays the same.
   */
  readonly addIcon = input('add');
  readonly add = output();
}
