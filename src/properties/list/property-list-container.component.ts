/*
 * Lays the smart lists or the property filter over the property list, depending on one view state.
 * The list, the smart lists and the filter work on the same rows object, which comes from the
 * parent: the overlays change its question and the list shows the result. The component also
 * follows the pending proposals while there is a connection, and adds their number to what marks
 * the list as pending.
 */
import { Component, computed, inject, input, model, output } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { ConnectionStatusService } from '#core/environment/connection-status.service';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { LinkTargetType } from '#core/utils/enumerations';
import { ProposalService } from '#networks/proposal.service';
import { ListPaneComponent } from '#widgets/list-pane/list-pane.component';
import { SmartListCatalog, type SmartListEntry } from '#widgets/smart-lists/smart-list-catalog.service';
import { SmartListComponent } from '#widgets/smart-lists/smart-list.component';
import { PropertyFilterComponent } from '../inputs/filter/property-filter.component';
import type { Property, PropertyKeys } from '../property';
import { PropertyContainerView } from '../property-enums';
import { PropertyListComponent } from './property-list.component';
import type { PropertyRows } from './property-rows';
import { smartLists, PROPOSALS } from './smart-lists';

/** The pane with the list. The smart lists and the filter open over it, and load when they are first used. */
@Component({
  selector: 'property-list-container',
  imports: [ListPaneComponent, PropertyFilterComponent, PropertyListComponent, SmartListComponent],
  template: `
    <list-pane>
      <property-list
        [rows]="rows()"
        [property]="property()"
        [pending]="rows().countPending() + rows().countReview() + proposalsPending() > 0"
        (onAfterPropertyOpen)="onAfterPropertyOpen.emit($event)"
        (onChangeContainerView)="containerView.set($event)"
      />
      @if (containerView() === views.Smartlist) {
        <smart-list
          #over
          over
          sourcePage="properties"
          [selectedSmartListFilter]="rows().smartList()"
          [countPending]="rows().countPending()"
          [propertyReview]="rows().countReview()"
          [proposalsPending]="proposalsPending()"
          (onSelect)="onSmartListSelect($event)"
          (onClose)="containerView.set(views.List)"
        />
      }
      <ng-container over>
        @defer (when containerView() === views.Filter) {
          @if (containerView() === views.Filter) {
            <property-filter
              #over
              [database]="rows().namespace()?.database ?? ''"
              [filterParams]="rows().question().search"
              [selectedSmartListFilter]="filterList()"
              (onAfterFilter)="rows().filterProperties($event)"
              (onCloseFilter)="containerView.set(views.List)"
            />
          }
        }
      </ng-container>
    </list-pane>
  `,
})
export class PropertyListContainerComponent {
  /**
   * Shared with the parent and the components inside, so a choice made in an overlay acts on the
   * list directly.
   */
  readonly rows = input.required<PropertyRows>();
  /** The property shown beside the list. */
  readonly property = input<PropertyKeys>();
  /**
   * Decides which overlay is open. It is two-way: the parent can open an overlay, and closing one
   * here is reported back.
   */
  readonly containerView = model.required<PropertyContainerView>();
  readonly onAfterPropertyOpen = output<Property>();

  readonly #navigation = inject(Navigation);
  readonly #proposalService = inject(ProposalService);
  readonly #online = inject(ConnectionStatusService).online;
  /**
   * Without a connection the params are undefined, which leaves the resource idle and makes no
   * request. When the connection returns, the params change and the proposals are followed again.
   */
  readonly #proposals = rxResource({
    params: () => this.#online() || undefined,
    stream: () => this.#proposalService.followProposals(LinkTargetType.Property),
  });

  /**
   * Templates can't reach imports, so the enum is offered as a field.
   */
  protected readonly views = PropertyContainerView;
  /**
   * Counts 0 while there is no value, as when offline, during the first load or after a failure.
   * Checking `hasValue()` first matters because reading the value of a failed resource can throw.
   */
  protected readonly proposalsPending = computed(() =>
    this.#proposals.hasValue() ? (this.#proposals.value().pending?.length ?? 0) : 0,
  );
  /** The smart list for the filter, which uses another key for the list of buildings. */
  protected readonly filterList = computed(() =>
    this.rows()
      .smartList()
      .replace(/^buildings$/, 'all_buildings'),
  );

  /**
   * Registering here happens before the template can create the smart list component.
   */
  constructor() {
    inject(SmartListCatalog).register('properties', () => smartLists);
  }

  /**
   * Handles two kinds of entry. Most change the question of the rows, but the proposals aren't a
   * list of properties and open in a modal instead.
   */
  protected async onSmartListSelect({ filter }: SmartListEntry): Promise<void> {
    // Comes before the modal is awaited, so that the overlay doesn't stay open behind it.
    this.containerView.set(PropertyContainerView.List);
    if (filter !== PROPOSALS) return this.rows().chooseSmartList(filter);
    await this.#navigation.openModal('ProposalsListComponent', { proposalType: LinkTargetType.Property }, MEDIUM);
    // Runs once the modal has closed, since the number of pending proposals may have changed in
    // it.
    this.#proposals.reload();
  }
}
