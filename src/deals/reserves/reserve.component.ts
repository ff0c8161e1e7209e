/*
 * Lists the reserves and proposals of one property or one contact, the latest first. The inputs
 * form the query of a reading, and the sorted list and the count are derived from its value. After
 * a value arrives, the parent is told whether there are any reserves. Details open through the
 * shared reserve actions, and the list is read again when a property change is announced.
 */
import { Component, computed, effect, inject, input, output } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { toQueryText } from '#core/requests/query-text';
import { Reading } from '#core/requests/reading';
import { PropertyChanges } from '#properties/list/property-changes.service';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { ViewMoreComponent } from '#widgets/display/view-more.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { DealPanelRowComponent } from '../details/panels/deal-panel-row.component';
import { type PropertyReserve, PropertyReserveParentPage } from '../property-reserve';
import { PropertyReserveService } from '../property-reserve.service';
import { ReserveActions } from './reserve-actions.service';
import { addressOf, holds, latestFirst } from './reserve-rules';
import { lookOf, ReserveStatusComponent } from './reserve-status.component';

/** The reserves and proposals of a property or contact. Hidden without any. */
@Component({
  selector: 'reserve',
  imports: [
    DealPanelRowComponent,
    DetailsCardComponent,
    LocalizedDatePipe,
    ProfileImageComponent,
    ReserveStatusComponent,
    TranslatePipe,
    ValueFormatPipe,
    ViewMoreComponent,
  ],
  templateUrl: './reserve.component.html',
  styles: `
    :host {
      display: block;
    }
    :host(:empty) {
      display: none;
    }
    header {
      display: flex;
      flex-wrap: wrap;
      align-items: baseline;
      gap: 4px 16px;
      padding: 14px 18px;
    }
    h3 {
      flex: 1;
      margin: 0;
      font-size: calc(var(--text) - 1px);
      white-space: nowrap;
    }
    header small {
      color: var(--ink-second);
    }
    p {
      margin: 0 18px 14px;
      color: var(--danger);
    }
    profile-image {
      outline: 2px solid var(--good);
    }
    .expired {
      outline-color: var(--waiting);
    }
    .canceled {
      outline-color: var(--danger);
    }
    .amount {
      display: block;
      color: var(--ink);
    }
  `,
})
export class ReserveComponent {
  readonly parentType = input.required<'property' | 'contact'>();
  /**
   * The id of the property or of the contact, depending on `parentType`.
   */
  readonly registerId = input.required<string>();
  /**
   * Goes into the query for a contact only. For a property it has no effect.
   */
  readonly contactType = input<string>();
  readonly showBadge = input<boolean>();
  readonly hasReserves = output<boolean>();

  readonly #reserves = inject(PropertyReserveService);
  readonly #actions = inject(ReserveActions);
  protected readonly ofProperty = computed(() => this.parentType() === 'property');
  /**
   * The query names either the property or the contact with its type, never both.
   */
  protected readonly read = new Reading(
    (query) => this.#reserves.getReserveList(query),
    () =>
      toQueryText(
        this.ofProperty()
          ? { property_id: this.registerId() }
          : { contact_type: this.contactType() ?? '', contact_id: this.registerId() },
      ),
  );
  /**
   * The template can reach only members of the class, so the imported functions are exposed here.
   */
  protected readonly addressOf = addressOf;
  protected readonly lookOf = lookOf;
  /**
   * Empty until there is a value. `latestFirst` sorts a copy, so the value of the reading stays as
   * it came.
   */
  protected readonly propertyReserves = computed(() => latestFirst(this.read.value() ?? []));
  /**
   * Counts just the reserves with a holding status, so it can be lower than the length of the
   * list.
   */
  protected readonly totalActives = computed(() => this.propertyReserves().filter(holds).length);

  /**
   * The effect and `takeUntilDestroyed()` without an argument need an injection context, so they
   * have to be set up here and not in a later method.
   */
  constructor() {
    effect(() => {
      const reserves = this.read.value();
      // Nothing is emitted before there is a value, so the parent can tell "not known yet" from
      // "none". An empty list emits false.
      if (reserves) this.hasReserves.emit(reserves.length > 0);
    });
    // Every change of a reserve, on any screen, emits here.
    inject(PropertyChanges)
      .changes.pipe(takeUntilDestroyed())
      .subscribe(() => void this.read.again());
  }

  protected showReserveDetails(reserve: PropertyReserve, reserveIndex: number): void {
    // A contact's page has no entry of its own here and counts as 'other'.
    const parentPage = PropertyReserveParentPage[this.ofProperty() ? 'property' : 'other'];
    // The result can be ignored. After a deletion, the actions announce a property change, and the
    // subscription above reads the list again.
    void this.#actions.openDetails({ reserve, reserveIndex, parentPage });
  }
}
