/*
 * Lets the user choose a kind and a status on a working copy of the list's filter. Each choice
 * produces a new copy, from which the radio groups and the available statuses are computed again.
 * Applying closes the screen with that copy, while closing it otherwise returns no value, so the
 * choices are dropped.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { SeparateLineComponent } from '#widgets/display/separate-line.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { FilterPanelComponent } from '#widgets/list-pane/filter-panel.component';
import type { DocumentListFilter } from '../document';
import { documentTypeList, setDocumentStatus, statusesOf } from './filter-rules';

/** Filters by kind and status. Closes with the changed copy when the user applies it. */
@Component({
  selector: 'document-filter',
  imports: [FilterPanelComponent, FormSectionComponent, SeparateLineComponent, TranslatePipe],
  template: `
    <filter-panel (applied)="screen.close(filter())" (closed)="screen.close()">
      @for (list of lists(); track list.field) {
        <form-section role="radiogroup" [heading]="list.heading" [attr.aria-label]="list.heading | translate">
          <div>
            @for (option of list.options; track option) {
              @let chosen = filter()[list.field] === option;
              <label [class.selected]="chosen">
                <input
                  type="radio"
                  [name]="list.field"
                  [checked]="chosen"
                  (change)="updateFilterParams(list.field, option)"
                />
                <i class="icon" aria-hidden="true">check</i>
                {{ option | translate }}
              </label>
              <separate-line />
            }
          </div>
        </form-section>
      }
    </filter-panel>
  `,
  styles: `
    form-section {
      padding-block-end: 4px;
    }
    form-section + form-section {
      margin-block-start: 12px;
    }
    label {
      position: relative;
      display: flex;
      align-items: center;
      gap: 12px;
      min-block-size: max(42px, var(--button));
      /* Long names take two lines on phones. */
      padding-block: 8px;
    }
    input {
      position: absolute;
      inset: 0;
      inline-size: 100%;
      block-size: 100%;
      margin: 0;
      border-radius: var(--corner);
      outline-offset: -2px;
      appearance: none;
      cursor: pointer;
    }
    .selected {
      color: var(--brand);
      font-weight: 650;
    }
    label:not(.selected) .icon {
      visibility: hidden;
    }
  `,
})
export class DocumentFilterComponent {
  readonly filterParams = input<DocumentListFilter>({});
  /**
   * Typed with the filter, which is the value the opener gets when the user applies it.
   */
  readonly screen = inject<Screen<DocumentListFilter>>(Screen);

  /**
   * A linked signal can be written to, unlike a computed one, but starts over whenever the input
   * changes, which discards choices not yet applied. The incoming filter passes through the same
   * rule as later changes.
   */
  protected readonly filter = linkedSignal(() => setDocumentStatus(this.filterParams()));
  /**
   * The kinds are fixed, but the statuses follow the kind chosen in the working copy, so picking
   * another kind changes the second group at once. The literal field names let the template index
   * the filter by them and also serve as the names of the radio groups.
   */
  protected readonly lists = computed(() => [
    { field: 'document_type' as const, heading: 'type', options: documentTypeList as readonly string[] },
    {
      field: 'status' as const,
      heading: 'status',
      options: statusesOf(this.filter().document_type) as readonly string[],
    },
  ]);

  protected updateFilterParams(field: 'document_type' | 'status', value: string): void {
    // Overwrites one field in a copy, so the object received as input stays untouched. The rule
    // runs after the change because the status has to be settled for the kind just chosen.
    this.filter.update((filter) => setDocumentStatus({ ...filter, [field]: value }));
  }
}
