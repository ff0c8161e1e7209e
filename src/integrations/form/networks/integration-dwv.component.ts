/*
 * Lays out the settings of one listing network: its description, the partner's key and the shared
 * property options. The key is bound to the api_key field of the given tree, whereas
 * network-options receives only a kind and finds its fields in IntegrationDraft under "dwv".
 */
import { Component, input } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import type { ListingNetwork } from '../../integration';
import { SECTION_PARTS } from '../section-parts';
import { NetworkOptionsComponent } from './network-options.component';

@Component({
  selector: 'integration-dwv',
  imports: [NetworkOptionsComponent, SECTION_PARTS],
  template: `
    <form-section heading="launch_value_title">
      <p>
        {{ 'dwv_value_description' | translate }} {{ 'launch_value_content' | translate }}
        {{ 'dwv_value_complet' | translate }}
      </p>
    </form-section>
    <form-section heading="integration_access">
      <partner-key hint="" [key]="dwv().api_key" />
      <p>{{ 'dwv_input_description' | translate }}</p>
    </form-section>
    <network-options kind="dwv" />
  `,
  styleUrl: '../section.css',
})
export class IntegrationDwvComponent {
  readonly dwv = input.required<FieldTree<ListingNetwork>>();
}
