/*
 * A button shows the current look as a label, a text and a sketch, and opens a list with one
 * sketch button per option. The host owns the choice: value and text come in as inputs, and a
 * click only emits through chosen, so the box keeps the old look until the host passes new inputs.
 * Whether the list is open is the only state kept here.
 */
import { Component, type ElementRef, input, output, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SiteSketchComponent } from './site-sketch.component';

export interface DrawnOption<T> {
  value: T;
  /** A translation key. Without it, the value itself is shown. */
  name?: string;
}

/** Selects one of several looks. Shows a sketch of the chosen one and, while the list is open, of all. */
@Component({
  selector: 'drawn-select',
  imports: [SiteSketchComponent, TranslatePipe],
  template: `
    <button #box type="button" class="box" [attr.aria-expanded]="down()" (click)="down.set(!down())">
      <span>
        <small>{{ label() | translate }}</small>
        {{ text() }}
      </span>
      <site-sketch class="framed" [of]="value()" />
      <i class="icon" aria-hidden="true">arrow_drop_down</i>
    </button>
    @if (down()) {
      <div role="group" [attr.aria-label]="label() | translate">
        @for (option of options(); track option.value) {
          <button type="button" [attr.aria-pressed]="option.value === value()" (click)="choose(option.value)">
            <site-sketch class="framed" [of]="option.value" />
            {{ option.name ? (option.name | translate) : option.value }}
          </button>
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 8px;
    }
    .box {
      display: flex;
      align-items: center;
      gap: 8px;
      min-block-size: var(--field-height);
      padding: 8px 8px 8px 12px;
      border-block-end: 1px solid var(--ink-quiet);
      border-radius: var(--corner) var(--corner) 0 0;
      background: var(--field);
      text-align: start;
    }
    span {
      flex: 1;
    }
    small {
      display: block;
      color: var(--ink-quiet);
      font-size: 12px;
      line-height: 16px;
    }
    .box site-sketch {
      inline-size: 104px;
    }
    div {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(130px, 1fr));
      gap: 8px;
    }
    div button {
      display: grid;
      align-content: start;
      gap: 6px;
      padding: 6px;
      border: 2px solid transparent;
      border-radius: var(--corner);
    }
    div button:hover {
      background: var(--field);
    }
    div [aria-pressed='true'] {
      border-color: var(--brand);
      font-weight: 550;
    }
  `,
})
export class DrawnSelectComponent<T extends string> {
  /** A translation key. */
  readonly label = input.required<string>();
  /**
   * The values should differ from each other, because the list tracks its buttons by value and
   * marks every option that equals the current value.
   */
  readonly options = input.required<readonly DrawnOption<T>[]>();
  /**
   * Wider than T, so that a missing value or one outside the options can be passed. No option is
   * marked as pressed then.
   */
  readonly value = input.required<string | null | undefined>();
  /** The text of the chosen value, already translated. */
  readonly text = input.required<string>();
  /** Also emits if the same value is chosen again. */
  readonly chosen = output<T>();

  protected readonly down = signal(false);
  /**
   * The box stands outside the template's condition, so the query finds it whether the list is
   * open or closed.
   */
  private readonly box = viewChild.required<ElementRef<HTMLElement>>('box');

  protected choose(value: T): void {
    this.chosen.emit(value);
    this.down.set(false);
    // Closing the list removes the button that was clicked, and the keyboard focus would be lost
    // with it. The box stays, so it takes the focus.
    this.box().nativeElement.focus();
  }
}
