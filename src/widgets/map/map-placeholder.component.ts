import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** A button in place of a map. The map's code loads only when the user asks for it. */
@Component({
  selector: 'map-placeholder',
  imports: [TranslatePipe],
  template: `
    <button type="button" (click)="opened.emit()">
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
    /* A blurred drawing of streets, a park and an avenue. */
    button::before {
      content: '';
      position: absolute;
      inset: -8px;
      z-index: -1;
      background:
        linear-gradient(155deg, transparent 58%, var(--waiting-ground) 0 calc(58% + 12px), transparent 0),
        repeating-linear-gradient(20deg, transparent 0 44px, var(--card) 0 50px),
        repeating-linear-gradient(110deg, transparent 0 68px, var(--card) 0 74px),
        radial-gradient(circle at 18% 30%, var(--good-ground) 70px, transparent 0) var(--chip);
      filter: blur(1.5px);
    }
  `,
})
export class MapPlaceholderComponent {
  /** A translation key. */
  readonly label = input('map_show');
  readonly opened = output();
}
