/*
 * Draws a card whose content can be folded away under its heading. `folds` and the screen type
 * decide whether folding is possible, and that in turn sets whether the card starts open. The
 * heading button toggles `open`, which controls both the add button and the projected rows. Where
 * folding is impossible the button is disabled, so the content stays visible.
 */
import { Component, computed, input, linkedSignal, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { screenType, ScreenType } from '#core/environment/screen-type';

/** A card with a group of `catalogue-row`s. */
@Component({
  selector: 'catalogue-card',
  imports: [TranslatePipe],
  template: `
    @if (canFold() || onDesktop()) {
      <h2>
        <button
          type="button"
          [disabled]="!canFold()"
          [attr.aria-expanded]="canFold() ? open() : null"
          (click)="open.set(!open())"
        >
          <span>{{ heading() }}</span>
          <small>{{ count() }}</small>
          @if (canFold()) {
            <i class="icon" aria-hidden="true">{{ open() ? 'expand_less' : 'expand_more' }}</i>
          }
        </button>
      </h2>
    }
    @if (open()) {
      @if (addLabel()) {
        <button type="button" class="add" (click)="add.emit($event)">
          <i class="icon" aria-hidden="true">add_circle_outline</i>{{ addLabel() | translate }}
        </button>
      }
      <ng-content />
    }
  `,
  styles: `
    :host {
      display: block;
      overflow: hidden;
    }
    h2 {
      margin: 0;
      font-size: inherit;
    }
    button,
    :host ::ng-deep catalogue-row {
      min-block-size: calc(var(--button) + 12px);
      padding: 6px 16px;
    }
    button {
      display: flex;
      align-items: center;
      gap: 8px;
      inline-size: 100%;
      outline-offset: -3px;
    }
    small {
      flex: 1;
      color: var(--ink-quiet);
      font-weight: 500;
      text-align: start;
    }
    .add {
      color: var(--link);
      font-weight: 550;
    }
    .add,
    :host ::ng-deep catalogue-row {
      border-block-start: 1px solid var(--line);
    }
    button:enabled:hover,
    :host ::ng-deep catalogue-row:hover {
      background: var(--ground);
    }
  `,
  host: { class: 'card', role: 'group', '[attr.aria-label]': 'heading()' },
})
export class CatalogueCardComponent {
  /** Already in the user's language. Cards that don't fold show it on desktops only. */
  readonly heading = input.required<string>();
  /**
   * May be left out. The empty `small` element still fills the row and keeps the fold icon at its
   * end.
   */
  readonly count = input<number>();
  /** A translation key; without it there is no button to add an entry. */
  readonly addLabel = input('');
  /** Whether the heading folds the card. Such a card starts open on desktops and folded elsewhere. */
  readonly folds = input<'always' | 'on-small-screens' | 'never'>('never');
  readonly add = output<Event>();

  protected readonly onDesktop = computed(() => screenType() === ScreenType.desktop);
  /**
   * `always` folds on every screen, `on-small-screens` on anything but a desktop, and `never`
   * nowhere.
   */
  protected readonly canFold = computed(
    () => this.folds() === 'always' || (this.folds() !== 'never' && !this.onDesktop()),
  );
  /**
   * Writable for the heading button, but computed again when either value it reads changes, which
   * drops the user's choice. With `on-small-screens`, a desktop gives true; leaving desktop size
   * gives false or true, thus folded. Screen changes that alter neither value keep the choice.
   */
  protected readonly open = linkedSignal(() => this.onDesktop() || !this.canFold());
}
