/*
 * Lets the user set a property's coordinates on a map that is created only after its placeholder
 * has been opened. From then on the form's value feeds the map's centre, and the map's rest events
 * write latitude and longitude back through change().
 */
import { Component, computed, effect, input, signal, untracked, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { isPlaced, type MapRest } from '#platform/maps/maps';
import { MapPlaceholderComponent } from '#widgets/map/map-placeholder.component';
import { MapViewComponent } from '#widgets/map/map-view.component';
import { change, type PropertyForm } from '../property-form-rules';

/** Sets the property's position: the user moves the map under a fixed pin. */
@Component({
  selector: 'property-position',
  imports: [MapPlaceholderComponent, MapViewComponent, TranslatePipe],
  template: `
    @if (showMap()) {
      <map-view cooperative centerPin locatable [zoom]="18" [center]="record()" (rested)="onRest($event)" />
      <p class="mdc-text-field-helper-text" role="status">
        {{ (isPlaced() ? 'property_position_set' : 'property_position_missing') | translate }}
      </p>
    } @else {
      <map-placeholder label="property_position_open" (opened)="showMap.set(true)" />
    }
  `,
  styles: `
    map-view,
    map-placeholder {
      overflow: hidden;
      border-radius: var(--corner);
    }
    map-view {
      block-size: 280px;
    }
    map-placeholder {
      min-block-size: 84px;
    }
  `,
})
export class PropertyPositionComponent {
  readonly property = input.required<PropertyForm>();
  private readonly map = viewChild(MapViewComponent);
  protected readonly showMap = signal(false);
  protected readonly record = computed(() => this.property()().value());
  protected readonly isPlaced = computed(() => isPlaced(this.record()));

  constructor() {
    effect(() => {
      const map = this.map();
      // Only the map query is tracked: with isPlaced untracked, a later change of position doesn't
      // start locating again. Before the map exists, the optional call does nothing.
      untracked(() => this.isPlaced() || void map?.locate(false));
    });
  }

  /** Takes the map's centre as position, but only after the user has moved it. */
  protected onRest({ center: { latitude, longitude }, byPerson }: MapRest): void {
    // Without the check, a map that merely comes to rest after opening would give an unplaced
    // property a position nobody chose.
    if (byPerson) change(this.property(), { latitude, longitude });
  }
}
