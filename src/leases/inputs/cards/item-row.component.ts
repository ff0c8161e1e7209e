/*
 * Draws a button with description and amount that toggles the projected content below it. The open
 * state belongs to the row alone, so rows open independently of each other and the host isn't
 * told.
 */
import { Component, input, signal } from '@angular/core';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';

/** An invoice item as a row that unfolds to show its content. */
@Component({
  selector: 'item-row',
  imports: [ValueFormatPipe],
  template: `
    <button type="button" [attr.aria-expanded]="expanded()" (click)="expanded.set(!expanded())">
      <span>
        <b>{{ description() }}</b>
        <small class="item-behavior">{{ about() }}</small>
      </span>
      <b class="value">{{ value() | valueFormat: 'currency' }}</b>
      <i class="icon" aria-hidden="true">{{ expanded() ? 'expand_less' : 'expand_more' }}</i>
    </button>
    <div [class]="expanded() ? 'slide-expanded' : 'slide-collapsed'" [hidden]="!expanded()"><ng-content /></div>
  `,
  styleUrl: './cards.css',
  styles: `
    :host {
      border-block-start: 1px solid var(--line);
    }
    button {
      display: flex;
      align-items: center;
      gap: 12px;
      inline-size: 100%;
      min-block-size: var(--row);
      padding: 8px 12px 8px 18px;
      text-align: start;
      outline-offset: -3px;
    }
    button:hover {
      background: var(--field);
    }
    span {
      flex: 1;
      overflow-wrap: anywhere;
    }
    .value {
      font-variant-numeric: tabular-nums;
      white-space: nowrap;
    }
    .icon {
      color: var(--ink-quiet);
    }
  `,
})
export class ItemRowComponent {
  readonly description = input.required<string>();
  readonly about = input('');
  readonly value = input.required<number>();

  /**
   * Starts folded. The projected content is created by the host even then and merely hidden, so
   * folding neither delays its work nor resets its state.
   */
  protected readonly expanded = signal(false);
}
