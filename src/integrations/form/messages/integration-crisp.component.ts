/*
 * Shows whether a support chat is linked to the agency. With a `website_id` the section displays
 * the linked account; while it is empty, a button opens the chat's plugin page instead.
 */
import { Component, inject, input } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { Device } from '#platform/device/device';
import { settings } from '#platform/settings';
import type { Crisp } from '../../integration';
import { SECTION_PARTS } from '../section-parts';

@Component({
  selector: 'integration-crisp',
  imports: [SECTION_PARTS],
  template: `
    <form-section class="integration-container" heading="integration_how_it_works">
      <p class="description-value" [innerHTML]="'crisp_intergation_description' | translate"></p>
      @if (crisp().website_id().value(); as website) {
        <div class="fact">
          <i class="icon good" aria-hidden="true">link</i>
          <span
            ><small>{{ 'crisp_linked_account' | translate }}</small
            >{{ website }}</span
          >
        </div>
      } @else {
        <button
          type="button"
          class="button active-add-btn"
          [disabled]="crisp()().disabled()"
          (click)="openKavoriPlugin()"
        >
          <i class="icon" aria-hidden="true">open_in_new</i>{{ 'crisp_activate_btn' | translate }}
        </button>
        <p>{{ 'crisp_activate_description' | translate }}</p>
      }
    </form-section>
  `,
  styleUrl: '../section.css',
})
export class IntegrationCrispComponent {
  /**
   * Belongs to the form around this section, which also decides whether the button is disabled.
   * This component just reads it.
   */
  readonly crisp = input.required<FieldTree<Crisp>>();
  readonly #device = inject(Device);

  /**
   * Hands the address to the device and changes no field, so the linked account doesn't appear
   * until a `website_id` reaches the form from elsewhere.
   */
  protected openKavoriPlugin(): void {
    this.#device.openInSystem(settings.supportChatPluginUrl);
  }
}
