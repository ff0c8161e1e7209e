/*
 * Looks up the smart lists of `sourcePage` in the catalog and offers them as choices, with a badge
 * for a count and a mark on the list in use. It keeps no choice of its own: a click only emits the
 * entry, and the mark moves when the parent changes `selectedSmartListFilter`.
 */
import { Component, computed, inject, input, output, viewChild, afterNextRender } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { PanePanelComponent } from '#widgets/list-pane/pane-panel.component';
import { ChoiceListComponent, type ChoiceState } from '#widgets/popovers/choice-list.component';
import { SmartListCatalog, type SmartListEntry, type SmartListSource } from './smart-list-catalog.service';

/** The picker of smart lists, which replaces a screen's list while it is open. */
@Component({
  selector: 'smart-list',
  imports: [ChoiceListComponent, PanePanelComponent, TranslatePipe],
  template: `
    <pane-panel heading="smart_list" (closed)="onClose.emit()">
      @if (entries(); as lists) {
        <choice-list
          [items]="lists"
          [stateOf]="stateOf"
          [attr.aria-label]="'smart_list' | translate"
          (chosen)="onSelect.emit($event)"
        >
          <ng-template let-list let-selected="selected">
            <span class="label" [class.selected]="selected">
              <span class="name">{{ list.name | translate }}</span>
              @if (list.description) {
                <span class="description">{{ list.description | translate }}</span>
              }
            </span>
            @if (countOf(list); as count) {
              <span class="badge">{{ count }}</span>
            }
            @if (selected) {
              <i class="icon done" aria-hidden="true">done</i>
            }
          </ng-template>
        </choice-list>
      }
    </pane-panel>
  `,
  styleUrl: './smart-list.component.css',
})
export class SmartListComponent {
  readonly sourcePage = input.required<SmartListSource>();
  readonly selectedSmartListFilter = input<string | null>();
  /**
   * `countOf` reads this and the next three inputs by name, so their names must equal the members
   * of `SmartListCount`.
   */
  readonly countPending = input<number>();
  readonly proposalsPending = input<number>();
  readonly propertyReview = input<number>();
  readonly count_lease_digital_real_estate = input<number>();
  readonly accountType = input<string | null>();
  readonly onSelect = output<SmartListEntry>();
  readonly onClose = output();

  readonly #catalog = inject(SmartListCatalog);
  readonly #texts = inject(TranslateUtils);
  protected readonly list = viewChild(ChoiceListComponent);
  /**
   * Undefined until the screen has registered its table; the pane then stays without choices. The
   * catalog reads a signal, so a later registration fills it.
   */
  protected readonly entries = computed(() => this.#catalog.lists(this.sourcePage(), this.accountType() ?? ''));
  /**
   * An arrow function, because the template hands it over as a value and it still needs `this`.
   */
  protected readonly stateOf = (entry: SmartListEntry): ChoiceState => ({
    name: this.#texts.getTranslation(entry.name),
    selected: entry.filter === this.selectedSmartListFilter(),
  });

  constructor() {
    // The choices exist only after the first render. Without lists there is nothing to focus.
    afterNextRender(() => this.list()?.focus());
  }

  protected countOf({ count }: SmartListEntry): number | undefined {
    return count && this[count]();
  }
}
