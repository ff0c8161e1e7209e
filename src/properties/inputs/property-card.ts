import { booleanAttribute, computed, Directive, inject, input, linkedSignal, output } from '@angular/core';
import { ConnectionStatusService } from '#core/environment/connection-status.service';
import { anotherFor, tileOf } from '#core/files/picture-size';
import { prepareSafeUrl } from '#core/utils/app-utils';
import { addressLine } from '../address-line';
import { isValidDbId, type Property } from '../property';

/** A property's name in a sentence: "12 · Rua Harmonia, 120". */
export function propertyName(property: Property): string {
  const { code, building, building_name, neighborhood } = property;
  const place = (building && building_name) || addressLine(property) || neighborhood;
  return [isValidDbId(code) && code, place].filter(Boolean).join(' · ');
}

/** The base of the cards for properties and buildings: their cover and their clicks. */
@Directive({
  host: {
    '[class.selected]': 'selected()',
    '[attr.role]': 'inRow() ? null : "button"',
    '[attr.tabindex]': 'inRow() ? null : 0',
    '(click)': 'selectedProperty()',
    '(keydown.enter)': 'selectedProperty($event)',
    '(keydown.space)': 'selectedProperty($event)',
  },
})
export abstract class PropertyCard {
  readonly property = input.required<Property>();
  readonly selected = input(false);
  /** Whether the user is selecting several: shows an empty circle on cards that aren't selected. */
  readonly multipleSelection = input(false);
  /** Whether it is in a `long-list`, which handles clicks and keys itself. */
  readonly inRow = input(false, { transform: booleanAttribute });
  readonly propertySelected = output<Property>();
  /** Emits whether the click has selected it. */
  readonly propertyItemSelected = output<boolean>();

  protected abstract readonly noPhoto: string;
  readonly #itemSelected = linkedSignal(() => this.selected());
  readonly #cover = computed(() => this.cover());
  readonly #online = inject(ConnectionStatusService).online;
  /** Starts anew with the connection, so that photos that failed offline are loaded. */
  protected readonly photoUrl = linkedSignal({
    source: () => ({ cover: this.#cover(), online: this.#online() }),
    computation: ({ cover }) => (cover ? tileOf(prepareSafeUrl(cover)) : this.noPhoto),
  });
  protected readonly address = computed(() => addressLine(this.property()));
  protected readonly place = computed(() =>
    [this.property().neighborhood, this.property().city].filter(Boolean).join(', '),
  );

  protected cover(): string {
    const { cover_photo_private, cover_photo } = this.property();
    return cover_photo_private?.url || cover_photo?.url || '';
  }

  /** Replaces a photo that can't be loaded. */
  protected showAnother(): void {
    this.photoUrl.update((url) => anotherFor(url, this.noPhoto));
  }

  protected selectedProperty(key?: Event): void {
    key?.preventDefault();
    this.propertySelected.emit(this.property());
    this.#itemSelected.update((ticked) => !ticked);
    this.propertyItemSelected.emit(this.#itemSelected());
  }
}
