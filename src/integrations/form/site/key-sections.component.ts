/*
 * Holds two small sections of the integration form. The first binds the key of the entry that its
 * parent passes in as a field tree, and the second only shows a translated description, so it
 * takes no input at all.
 */
import { Component, input } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import type { Integration } from '../../integration';
import { SECTION_PARTS } from '../section-parts';

@Component({
  selector: 'integration-google-maps',
  imports: [SECTION_PARTS],
  template: `
    <form-section heading="integration_access">
      <p>{{ 'google_maps_key_description' | translate }}</p>
      <partner-key [key]="googleMaps().api_key" />
    </form-section>
  `,
  styleUrl: '../section.css',
})
export class IntegrationGoogleMapsComponent {
  /**
   * The base Integration type is enough here, because api_key is the only field that the template
   * binds.
   */
  readonly googleMaps = input.required<FieldTree<Integration>>();
}

/** The product's own module needs no key, only a switch. */
@Component({
  selector: 'integration-kavori-erp',
  imports: [SECTION_PARTS],
  template: `
    <form-section heading="integration_how_it_works">
      <p>{{ 'kavori_erp_description' | translate }}</p>
    </form-section>
  `,
  styleUrl: '../section.css',
})
export class IntegrationKavoriErpComponent {}
