/*
 * Shows one network's description and property options, and a way to authorize the agency there.
 * The authorization section needs both draft.wasActive() and the current switch to be true, so
 * switching the network on in the form isn't enough if wasActive() is false.
 */
import { Component, inject, input } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { Navigation } from '#core/navigation/navigation.service';
import type { ListingNetwork } from '../../integration';
import { IntegrationDraft } from '../integration-draft';
import { SECTION_PARTS } from '../section-parts';
import { NetworkOptionsComponent } from './network-options.component';

@Component({
  selector: 'integration-orulo',
  imports: [NetworkOptionsComponent, SECTION_PARTS],
  template: `
    <form-section heading="launch_value_title">
      <p>{{ 'orulo_value_content' | translate }}</p>
    </form-section>
    <network-options kind="orulo" />
    @if (draft.wasActive() && orulo().active().value()) {
      <form-section heading="orulo_authorization">
        <p>{{ 'orulo_authorization_description' | translate }}</p>
        <button type="button" class="button" (click)="authorize()">
          <i class="icon" aria-hidden="true">login</i>{{ 'orulo_authorization_open' | translate }}
        </button>
      </form-section>
    }
  `,
  styleUrl: '../section.css',
})
export class IntegrationOruloComponent {
  readonly orulo = input.required<FieldTree<ListingNetwork>>();
  readonly #navigation = inject(Navigation);
  protected readonly draft = inject(IntegrationDraft);

  protected authorize(): void {
    // The name must match the entry in integrationForms. No details are passed, so the opened form
    // reads them from the server itself. Nothing here waits for its result.
    void this.#navigation.openModal('PropertyOruloFormComponent', {}, { style: 'modal-tablet-full-screen' });
  }
}
