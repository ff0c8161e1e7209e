/*
 * Edits the three identifiers for Google's analytics services and, if there is a service account,
 * shows its email address for copying. The identifiers are bound straight to the given field tree,
 * while the address is only displayed. Copying sets the copied signal, which switches the icon on
 * the card. The instructions are opened through Device.
 */
import { Component, inject, input, signal } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { copyToClipboard } from '#core/utils/app-utils';
import { Device } from '#platform/device/device';
import { settings } from '#platform/settings';
import type { GoogleAnalytics } from '../../integration';
import { SECTION_PARTS } from '../section-parts';

/**
 * The block with the email card exists only while service_account_email isn't empty, and the alias
 * passes that same text to copyEmail.
 */
@Component({
  selector: 'integration-google-analytics',
  imports: [SECTION_PARTS],
  template: `
    @let entry = googleAnalytics();
    <form-section heading="integration_access">
      <p>
        {{ 'learn_how_to_enable_google_analytics' | translate }}
        <button type="button" class="text-link" (click)="showHowTo()">
          {{ 'analytics_email_integration_click_here' | translate }}</button>.
      </p>
      <div class="row">
        <input-field
          placeholder="123456789"
          [label]="'analytics_property_id' | translate"
          [formField]="entry.property_id"
        />
        <input-field
          placeholder="G-XXXXXXXXXX"
          [label]="'analytics_measurement_id' | translate"
          [formField]="entry.measurement_id"
        />
      </div>
      <input-field
        placeholder="GTM-XXXXXXX"
        [label]="'analytics_tag_manager_id' | translate"
        [formField]="entry.tag_manager_id"
      />
    </form-section>
    @if (entry.service_account_email().value(); as email) {
      <form-section>
        <p>
          <b>{{ 'important' | translate }}: </b>{{ 'analytics_email_integration' | translate }}<br />
          {{ 'analytics_email_integration_view_how_to' | translate }}
          <button type="button" class="text-link" (click)="showHowTo()">
            {{ 'analytics_email_integration_click_here' | translate }}</button>!
        </p>
        <button type="button" class="fact email-card" [title]="'copy' | translate" (click)="copyEmail(email)">
          <i class="icon" aria-hidden="true" [class.good]="copied()">{{ copied() ? 'done' : 'content_copy' }}</i>
          <span>{{ email }}</span>
        </button>
      </form-section>
    }
  `,
  styleUrl: '../section.css',
})
export class IntegrationGoogleAnalyticsComponent {
  readonly googleAnalytics = input.required<FieldTree<GoogleAnalytics>>();
  readonly #device = inject(Device);
  /**
   * Kept in the component and not in the form, because it only describes the last attempt to copy.
   */
  protected readonly copied = signal(false);

  protected async copyEmail(email: string): Promise<void> {
    // The result of the copy decides the icon: true shows the tick, false brings back the copy
    // symbol. No timer resets it, so the tick stays until another attempt fails or the component
    // is destroyed.
    this.copied.set(await copyToClipboard(email));
  }

  /**
   * Both links in the template use this method, so they lead to the same video from the platform
   * settings.
   */
  protected showHowTo(): void {
    this.#device.openInSystem(settings.analyticsVideoUrl);
  }
}
