/*
 * Shows a blurred picture with a labelled button over it and reports a click through `opened`. It
 * loads no map and doesn't change after the click, so the parent must swap it for the map.
 */
import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { screenType, ScreenType } from '#core/environment/screen-type';

/** A button in place of a map. The map's code loads only when the user asks for it. */
@Component({
  selector: 'map-placeholder',
  imports: [TranslatePipe],
  template: `
    <button type="button" (click)="opened.emit()">
      <img alt="" [src]="picture()" />
      <span class="button"><i class="icon" aria-hidden="true">place</i>{{ label() | translate }}</span>
    </button>
  `,
  styles: `
    :host {
      display: grid;
      min-block-size: 120px;
      overflow: hidden;
    }
    button {
      position: relative;
      isolation: isolate;
      outline-offset: -2px;
    }
    /* Blurred, and a little larger, so that the edges stay sharp. */
    img {
      position: absolute;
      inset: -8px;
      z-index: -1;
      inline-size: calc(100% + 16px);
      max-inline-size: none;
      block-size: calc(100% + 16px);
      object-fit: cover;
      filter: blur(1.5px);
    }
  `,
})
export class MapPlaceholderComponent {
  /** A translation key. */
  readonly label = input('map_show');
  /**
   * Carries no value, and every click emits again.
   */
  readonly opened = output();

  /**
   * Only desktops get "map-default.jpg"; all other screen types get "map-default-mobile.jpg".
   */
  protected readonly picture = computed(
    () => `assets/images/map-default${screenType() === ScreenType.desktop ? '' : '-mobile'}.jpg`,
  );
}
