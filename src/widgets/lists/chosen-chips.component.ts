import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** The chosen entries, each with a button that removes it. */
@Component({
  selector: 'chosen-chips',
  imports: [TranslatePipe],
  template: `
    @for (name of names(); track $index) {
      <span role="listitem">
        {{ name }}
        <button type="button" [attr.aria-label]="('remove' | translate) + ' ' + name" (click)="removed.emit($index)">
          <i class="icon" aria-hidden="true">close</i>
        </button>
      </span>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: 8px;
      margin-block-start: 8px;
    }
    :host(:empty) {
      display: none;
    }
    span {
      display: flex;
      align-items: center;
      min-block-size: 28px;
      padding-inline-start: 12px;
      border-radius: 14px;
      background: var(--chip);
      color: var(--brand);
      font-weight: 550;
      font-size: 13px;
    }
    button {
      display: grid;
      place-items: center;
      inline-size: 32px;
      block-size: 28px;
    }
    .icon {
      font-size: 16px;
    }
  `,
  host: { role: 'list' },
})
export class ChosenChipsComponent {
  /** Already in the user's language. */
  readonly names = input.required<readonly string[]>();
  /** The index of the entry to remove. */
  readonly removed = output<number>();
}
