import { Component, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import type { UnitField } from './unit-edits';

export interface ReplicateOption {
  /** A translation key. */
  name: string;
  /** Shown as it is, without translation. */
  description?: string;
  /** Copies only to units with the same value in this field; to all when it is undefined. */
  field?: UnitField;
}

/** Asks to which units a value is copied. The first option is preselected, and at most one can be checked. */
@Component({
  selector: 'checkbox-list-modal',
  imports: [TranslatePipe],
  template: `
    <h2 id="replicate-title">{{ title() | translate }}</h2>
    <p>{{ 'property_unities_select_or' | translate }}</p>
    <div class="list" role="group" aria-labelledby="replicate-title">
      @for (item of items(); track item.name) {
        <label>
          <input
            #box
            type="checkbox"
            [checked]="item === checked()"
            (change)="checked.set(box.checked ? item : undefined)"
          />
          {{ item.name | translate }}
          @if (item.description) {
            <span>({{ item.description }})</span>
          }
        </label>
      }
    </div>
    <footer>
      <button type="button" class="button" (click)="screen.close()">{{ 'cancel' | translate }}</button>
      <button type="button" class="button main" (click)="screen.close(checked())">{{ 'ok' | translate }}</button>
    </footer>
  `,
  styleUrl: './popover.css',
  styles: `
    label {
      display: flex;
      align-items: center;
      gap: 8px;
      min-block-size: var(--button);
      padding-inline: 16px;
      white-space: nowrap;
      cursor: pointer;
    }
    label:hover {
      background: var(--field);
    }
    input {
      flex: none;
      margin: 0;
      accent-color: var(--brand);
    }
    span {
      overflow: hidden;
      color: var(--ink-second);
      text-overflow: ellipsis;
    }
  `,
})
export class CheckboxListModalComponent {
  readonly title = input.required<string>();
  readonly items = input.required<readonly ReplicateOption[]>();
  readonly screen = inject<Screen<ReplicateOption>>(Screen);

  protected readonly checked = linkedSignal((): ReplicateOption | undefined => this.items()[0]);
}
