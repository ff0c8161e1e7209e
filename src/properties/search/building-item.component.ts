/*
 * Shows a building in lists with its photo, code, name, place and the number of its units in each
 * state. The photo, selection and address come from the inherited PropertyCard, whose stylesheet
 * is also reused, with the layout adjusted here. The unit counts are derived from the property, so
 * the lines follow when it changes.
 */
import { Component, computed } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PropertyCard } from '../inputs/property-card';

/**
 * The order here is the order on the card. Each entry also completes a "building_card_title_"
 * translation key and identifies its line in the template's loop, so a new state needs that text
 * and must not repeat another.
 */
const STATES = ['available', 'solded', 'rented', 'pending', 'reserved', 'with_proposal', 'inactive', 'total'] as const;
/** States that are only shown when a building has such units. */
const RARE: readonly string[] = ['rented', 'pending'];

/** The card of a building in lists, with the states of its units. */
@Component({
  selector: 'building-item',
  imports: [TranslatePipe],
  template: `
    <div class="frame">
      <img class="photo" alt="" loading="lazy" draggable="false" [src]="photoUrl()" (error)="showAnother()" />
      @if (property().stage; as stage) {
        <span class="marks">
          <span class="mark">{{ stage | translate }}</span>
        </span>
      }
      @if (selected()) {
        <i class="icon done" role="img" [attr.aria-label]="'property_is_selected' | translate">done</i>
      } @else if (multipleSelection()) {
        <span class="ring"></span>
      }
      <span class="marks below"
        ><span class="mark code" [title]="'code' | translate">{{ property().code }}</span></span
      >
    </div>
    <div class="body">
      <p class="lead">{{ property().building_name }}</p>
      <p class="second" [title]="address() + ' ' + place()">{{ place() }}</p>
      <ul>
        @for (line of buildingStatus(); track line.status) {
          <li [class.second]="!line.count" [attr.title]="line.status === 'total' ? null : (line.status | translate)">
            {{ 'building_card_title_' + line.status | translate }}: <b>{{ line.count }}</b>
          </li>
        }
      </ul>
    </div>
  `,
  styleUrl: '../inputs/property-card.css',
  styles: `
    :host {
      flex-direction: column;
      gap: 8px;
      padding-block: 4px;
    }
    .frame {
      inline-size: auto;
      block-size: 168px;
      aspect-ratio: auto;
    }
    ul {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(108px, 1fr));
      margin: 4px 0 0;
      padding: 0;
      font-size: 12px;
      font-variant-numeric: tabular-nums;
      list-style: none;
      white-space: nowrap;
    }
    b {
      font-weight: 600;
    }
  `,
})
export class BuildingItemComponent extends PropertyCard {
  protected readonly noPhoto = './assets/images/image-not-found-building.png';
  /**
   * Missing counts become 0, so a building without any counts still shows six lines, all with 0.
   * With two rented units a seventh line appears after "solded", while "pending" stays hidden
   * until it has a count.
   */
  protected readonly buildingStatus = computed(() =>
    STATES.map((status) => ({ status, count: this.property().building_parameters?.[status] ?? 0 })).filter(
      ({ status, count }) => count || !RARE.includes(status),
    ),
  );
}
