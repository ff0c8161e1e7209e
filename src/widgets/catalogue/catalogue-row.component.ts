/*
 * Shows one entry as two buttons: a wide one with the name and an optional second line, and an
 * icon button for the menu. The row holds no state of its own and changes nothing itself: it
 * passes the clicks on through its outputs, and the parent decides what follows. Locking the entry
 * disables both buttons.
 */
import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { MarkComponent } from '#widgets/display/mark.component';

/** An entry of a small list. Its name opens the form. */
@Component({
  selector: 'catalogue-row',
  imports: [MarkComponent, TranslatePipe],
  template: `
    <button type="button" class="text" tabindex="-1" [disabled]="locked()" (click)="edit.emit($event)">
      <span class="name" [class.inactive]="!active() || locked()">{{ name() }}</span>
      @if (more()) {
        <span class="more">{{ more() }}</span>
      }
    </button>
    @if (!active()) {
      <entry-mark>{{ 'inactive' | translate }}</entry-mark>
    } @else if (mark()) {
      <span class="more">{{ mark() | translate }}</span>
    }
    <button
      type="button"
      class="icon-button"
      aria-haspopup="menu"
      [attr.aria-label]="('actions' | translate) + ': ' + name()"
      [disabled]="locked()"
      (click)="options.emit($event)"
    >
      <i class="icon" aria-hidden="true">more_vert</i>
    </button>
  `,
  styles: `
    :host {
      display: flex;
      flex: 1;
      align-items: center;
      gap: 8px;
      min-inline-size: 0;
    }
    .text {
      display: grid;
      flex: 1;
      align-content: center;
      align-self: stretch;
      margin-block: -4px;
      text-align: start;
      overflow-wrap: anywhere;
    }
    .name:not(.inactive) {
      font-weight: 550;
    }
    .inactive,
    .more {
      color: var(--ink-second);
    }
    .more {
      font-size: 0.9em;
      line-height: 18px;
    }
    .icon-button {
      margin: -4px -8px -4px 0;
    }
    .icon-button:disabled {
      background: none;
      opacity: 0.35;
    }
  `,
})
export class CatalogueRowComponent {
  /** Both are already in the user's language. */
  readonly name = input.required<string>();
  /**
   * An empty text leaves out the second line.
   */
  readonly more = input('');
  /** The translation key of a label beside the name, such as "default". */
  readonly mark = input('');
  /**
   * The template tests this first, so the "inactive" mark takes the place of `mark` and the two
   * don't appear together.
   */
  readonly active = input(true);
  /** The entry can't be edited and has no menu. */
  readonly locked = input(false);
  /**
   * Comes from the wide button, which `tabindex="-1"` takes out of the tab order.
   */
  readonly edit = output<Event>();
  /**
   * Passes the click on, so that the parent can place a menu at its target.
   */
  readonly options = output<Event>();
}
