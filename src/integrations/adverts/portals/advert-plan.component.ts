/*
 * Shows the properties of one plan and tells the parent when one is to be added or removed,
 * without changing the plan itself. `places` adds a list key to each property, and the functions
 * after it derive the address, photo and state of a place for the template.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { NO_PICTURE } from '#core/files/picture-size';
import { Navigation } from '#core/navigation/navigation.service';
import { prepareSafeUrl } from '#core/utils/app-utils';
import { addressLine } from '#properties/address-line';
import { ViewMoreComponent } from '#widgets/display/view-more.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import { LongListComponent } from '#widgets/lists/long-list.component';
import type { AdvertedProperty, AdvertPlan } from '../../advert';

/**
 * Stands in a property's code when there is no code of its own, so it can occur several times in a
 * plan.
 */
const GONE = 'not_found';

type Place = AdvertedProperty & { key: string };

/** A plan on a portal, with the properties in its places. */
@Component({
  selector: 'advert-plan',
  imports: [ListRowDirective, ListTextComponent, LongListComponent, NgTemplateOutlet, TranslatePipe, ViewMoreComponent],
  templateUrl: './advert-plan.component.html',
  styleUrl: './advert-plan.component.css',
  host: { role: 'group', '[attr.aria-label]': 'plan().name' },
})
export class AdvertPlanComponent {
  readonly plan = input.required<AdvertPlan>();
  /** The number of properties isn't limited. */
  readonly unlimited = input(false);
  readonly mayChange = input(false);
  readonly add = output<void>();
  readonly remove = output<AdvertedProperty>();

  readonly #navigation = inject(Navigation);
  protected readonly gone = GONE;
  protected readonly noPhoto = NO_PICTURE;
  /** Longer lists scroll within the card. */
  protected readonly mostInPage = 8;
  /**
   * Keys must differ even where codes don't. The codes A1, not_found and not_found give the keys
   * "A1", "not_found 1" and "not_found 2".
   */
  protected readonly places = computed(() =>
    this.plan().properties.map((property, i): Place => ({
      ...property,
      key: property.code === GONE ? `${GONE} ${i}` : property.code,
    })),
  );
  /**
   * With a quantity of 5, a fourth property still leaves room and a fifth doesn't.
   */
  protected readonly hasRoom = computed(() => this.unlimited() || this.places().length < this.plan().quantity);
  protected readonly keyOf = ({ key }: Place): string => key;
  protected readonly addressOf = ({ address, address_complement }: Place): string =>
    addressLine({ address, address_complement });
  protected readonly photoOf = ({ cover_photo }: Place): string =>
    cover_photo ? prepareSafeUrl(cover_photo.url) : NO_PICTURE;
  /**
   * Inactive wins over any status. An active property shows its status, except that "available"
   * gives an empty text, as it is the normal case.
   */
  protected readonly stateOf = ({ active, status }: Place): string =>
    !active ? 'inactive' : status === 'available' ? '' : status;

  protected propertyDetails({ code }: Place): void {
    // Without a code of its own the property has no page to open, so the click does nothing.
    if (code !== GONE) void this.#navigation.push('properties-page', { code });
  }
}
