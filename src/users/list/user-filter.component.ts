/*
 * Shows the possible filters as a list in a panel and marks the current one. The parent owns the
 * selection: a choice is only emitted, and the mark moves when the parent passes the new value
 * back in.
 */
import { afterNextRender, Component, inject, input, output, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { PanePanelComponent } from '#widgets/list-pane/pane-panel.component';
import { ChoiceListComponent, type ChoiceState } from '#widgets/popovers/choice-list.component';
import { UserFilter } from '../user-enums';

/** Translation keys, indexed by `UserFilter`. */
const filterNames = ['all_users', 'users_active', 'users_inactive', 'teams'] as const;

/** Chooses which users the list shows, or the teams. */
@Component({
  selector: 'user-filter',
  imports: [ChoiceListComponent, PanePanelComponent, TranslatePipe],
  template: `
    <pane-panel heading="filter" (closed)="onCloseFilter.emit()">
      <choice-list
        [items]="filters"
        [stateOf]="stateOf"
        [attr.aria-label]="'filter' | translate"
        (chosen)="onAfterFilter.emit($event.filter)"
      >
        <ng-template let-entry let-selected="selected">
          <span>{{ entry.name | translate }}</span>
          @if (selected) {
            <i class="icon" aria-hidden="true">done</i>
          }
        </ng-template>
      </choice-list>
    </pane-panel>
  `,
  styles: `
    :host {
      display: block;
      block-size: 100%;
    }
    span {
      flex: 1;
      padding-block: 6px;
    }
  `,
})
export class UserFilterComponent {
  readonly filterSelected = input.required<UserFilter>();
  readonly onAfterFilter = output<UserFilter>();
  readonly onCloseFilter = output();

  readonly #texts = inject(TranslateUtils);
  protected readonly list = viewChild.required(ChoiceListComponent);
  /**
   * Each value serves as an index into the names, so a new filter needs a name at the same
   * position.
   */
  protected readonly filters = Object.values(UserFilter).map((filter) => ({ filter, name: filterNames[filter] }));
  /**
   * An arrow function, because the template hands it to the list as a value and it must keep its
   * "this". It reads the selected filter on each call, so the result follows the input.
   */
  protected readonly stateOf = ({ filter, name }: { filter: UserFilter; name: string }): ChoiceState => ({
    name: this.#texts.getTranslation(name),
    selected: filter === this.filterSelected(),
  });

  constructor() {
    // The required child query has no result during construction, so the focus waits for the first
    // render.
    afterNextRender(() => this.list().focus());
  }
}
