/*
 * Renders a card with a title, a sentence that contains the remaining minutes, and one button. It
 * keeps no state and creates nothing itself: the parent supplies the minutes, decides whether the
 * card is there at all and acts on the click.
 */
import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { screenType, ScreenType } from '#core/environment/screen-type';

/** Offers to create the authorization that the owner should sign. */
@Component({
  selector: 'property-document-shortcut',
  imports: [TranslatePipe],
  template: `
    <i class="icon" aria-hidden="true">priority_high</i>
    <div>
      <h2>{{ 'property_document_short_title' | translate }}</h2>
      <p>
        {{ 'property_document_short_description' | translate }} {{ diffMinutes() }}
        {{ 'property_document_short_min' | translate }}
      </p>
    </div>
    <button type="button" class="button pending-card-button" (click)="buttonClick.emit()">
      {{ 'property_document_short_button' | translate }}
    </button>
  `,
  styleUrl: '../../widgets/display/pending-card.component.css',
  host: { class: 'container-pending-card', '[class.desktop-layout]': 'desktop()' },
})
export class PropertyDocumentShortcutComponent {
  /**
   * Is shown as it comes; nothing here counts down, so the text changes only with the input.
   */
  readonly diffMinutes = input.required<number>();
  readonly buttonClick = output();

  protected readonly desktop = computed(() => screenType() === ScreenType.desktop);
}
