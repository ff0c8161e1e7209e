/*
 * Tells the user about a property at the same address and closes the screen with the answer.
 * During a save it asks whether to go on, and 'save' means yes; otherwise it only informs. "No"
 * and "ok" close without a value, so whoever opens it must take a missing answer as no consent.
 */
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';

/** Says that a property already exists at the address. */
@Component({
  selector: 'property-found',
  imports: [TranslatePipe],
  template: `
    <h2>{{ 'property_found_alert_title' | translate }}</h2>
    <p>
      {{ (atSave() ? 'property_found_alert_subtitle' : 'property_exists_alert_subtitle') | translate }}
      @if (atSave() && !hasPermission()) {
        {{ 'property_exists_send_message' | translate }}
      }
    </p>
    <div class="buttons">
      @if (atSave()) {
        <button type="button" class="button" (click)="screen.close()">{{ 'no' | translate }}</button>
        <button type="button" class="button main" (click)="screen.close('save')">{{ 'yes' | translate }}</button>
      } @else {
        <button type="button" class="button main" (click)="screen.close()">{{ 'ok' | translate }}</button>
      }
      @if (offer(); as offer) {
        <button type="button" class="button offer" (click)="screen.close(offer)">
          {{ (offer === 'view' ? 'view_property' : 'property_text_alert_button') | translate }}
        </button>
      }
    </div>
  `,
  styles: `
    :host {
      display: grid;
      gap: 12px;
      padding: 24px;
    }
    h2,
    p {
      margin: 0;
    }
    h2 {
      font-size: 17px;
    }
    p {
      color: var(--ink-second);
    }
    .buttons {
      display: flex;
      flex-wrap: wrap;
      justify-content: flex-end;
      gap: 8px;
      margin-block-start: 8px;
    }
    .offer {
      order: -1;
      margin-inline-end: auto;
    }
  `,
})
export class PropertyFoundComponent {
  readonly atSave = input(false);
  /**
   * Matters only together with `atSave`: without the permission, the text gets an additional
   * sentence.
   */
  readonly hasPermission = input(false);
  /**
   * Adds a button that closes the screen with this very value; the two values differ only in its
   * label. Unset, there is no such button.
   */
  readonly offer = input<'view' | 'ask'>();
  readonly screen = inject<Screen<'save' | 'view' | 'ask'>>(Screen);
}
