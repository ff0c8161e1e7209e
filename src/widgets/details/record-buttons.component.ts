/*
 * Shows a favorite toggle and a menu button, and reports clicks without changing any state itself.
 * The parent must answer favoriteChange by passing a new favorite, or the star stays as it was.
 */
import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** The buttons at the end of a record's bar: favorite and the menu. */
@Component({
  selector: 'record-buttons',
  imports: [TranslatePipe],
  template: `
    @if (favorite() !== undefined) {
      <button
        type="button"
        class="icon-button button-favorite"
        [attr.aria-label]="'favorite' | translate"
        [attr.aria-pressed]="favorite()"
        [disabled]="!canWrite()"
        (click)="favoriteChange.emit(!favorite())"
      >
        <i class="icon" aria-hidden="true" [class.star-favorite]="favorite()">{{
          favorite() ? 'star' : 'star_outline'
        }}</i>
      </button>
    }
    <button
      type="button"
      class="icon-button"
      aria-haspopup="menu"
      [attr.aria-label]="'actions' | translate"
      [disabled]="!menuReady()"
      (click)="menuOpened.emit($event)"
    >
      <i class="icon" aria-hidden="true">more_vert</i>
    </button>
  `,
  styles: `
    :host {
      display: flex;
      flex: none;
      gap: 4px;
    }
    :disabled {
      opacity: 0.45;
    }
    .star-favorite {
      color: var(--star, var(--chart-2));
    }
  `,
})
export class RecordButtonsComponent {
  /** Undefined for records that can't be favorites. */
  readonly favorite = input<boolean>();
  /**
   * Off by default, so the star can't be pressed until the parent grants it.
   */
  readonly canWrite = input(false);
  readonly menuReady = input(true);
  /**
   * Carries the wanted state, not the current one: a click on a filled star emits false.
   */
  readonly favoriteChange = output<boolean>();
  /**
   * Passes on the click event itself, from which the parent can tell the button that was pressed.
   */
  readonly menuOpened = output<Event>();
}
