/*
 * Renders a card with an optional heading row above projected content. A click on the row's button
 * goes through `start`, which hands the host element and the injector to `focusNewField` and then
 * emits `act`. The parent reacts to `act` by changing the content, since the card itself holds no
 * entries and no folded state.
 */
import { Component, ElementRef, inject, Injector, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { focusNewField } from './focus-new-field';

/** A card of a form. The button beside its title adds an entry or unfolds the content. */
@Component({
  selector: 'form-section, [formSection]',
  imports: [TranslatePipe],
  template: `
    @if (heading()) {
      <div class="heading">
        <h2>{{ heading() | translate }}</h2>
        @if (action()) {
          <button type="button" [disabled]="actionDisabled()" (click)="start($event)">
            <i class="icon" aria-hidden="true">{{ actionIcon() }}</i><span class="visually-hidden"
              >{{ heading() | translate }}: </span
            >{{ action() | translate }}
          </button>
        }
      </div>
    }
    <ng-content />
  `,
  styles: `
    :host {
      display: grid;
      gap: 12px;
      padding: 16px;
    }
    .heading {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: 12px;
      min-block-size: 24px;
    }
    h2 {
      margin: 0;
      font-size: 14px;
      line-height: 20px;
    }
    button {
      display: inline-flex;
      align-items: center;
      gap: 6px;
      min-block-size: var(--button);
      margin: calc((20px - var(--button)) / 2) -6px;
      padding-inline: 6px;
      border-radius: var(--corner);
      color: var(--link);
      font-weight: 550;
    }
    button:disabled {
      opacity: 0.5;
    }
    button:enabled:hover {
      background: var(--field);
    }
  `,
  host: { class: 'card' },
})
export class FormSectionComponent {
  /** Translation keys. */
  readonly heading = input('');
  /**
   * Empty means no button. The button also needs a heading, because it's nested in the heading's
   * block.
   */
  readonly action = input('');
  readonly actionIcon = input('add_circle_outline');
  /**
   * Disables the heading's button only; `start` doesn't read it when a screen calls it directly.
   */
  readonly actionDisabled = input(false);
  readonly act = output<Event>();
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /**
   * Kept because `start` runs after construction, when `inject` is no longer possible.
   */
  readonly #injector = inject(Injector);

  /** Public for screens that have another button to add an entry. */
  start(event: Event): void {
    // Comes before the event, because output listeners run synchronously and may already change
    // the content.
    focusNewField(this.#host, this.#injector);
    this.act.emit(event);
  }
}
