/*
 * Edits the partner's key and the kind of synchronization, and lets the user request a
 * synchronization at once. The first two change the field tree, but the request leaves through
 * onSave, and the component that listens has to carry it out. The button is shown only while the
 * integration is active and the entry isn't disabled.
 */
import { Component, inject, input, output } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { Dialogs } from '#core/dialogs/dialogs.service';
import type { DevolusVistoria } from '../../integration';
import { SECTION_PARTS } from '../section-parts';

/** Chooses the properties that the inspection service gets. */
@Component({
  selector: 'integration-devolus-vistoria',
  imports: [SECTION_PARTS],
  template: `
    @let entry = devolusVistoria();
    <form-section heading="integration_access"><partner-key [key]="entry.api_key" /></form-section>
    <form-section heading="properties">
      <select-field [label]="'devolus_sync_type' | translate" [items]="syncTypes" [formField]="entry.sync_type" />
      @if (entry.active().value() && !entry().disabled()) {
        <button type="button" class="button button-sync-integration" (click)="syncProperties()">
          <i class="icon" aria-hidden="true">sync</i>{{ 'sync_properties_devolus' | translate }}
        </button>
      }
    </form-section>
  `,
  styleUrl: '../section.css',
})
export class IntegrationDevolusVistoriaComponent {
  readonly devolusVistoria = input.required<FieldTree<DevolusVistoria>>();
  /** Saves the entry with this request. */
  readonly onSave = output<Pick<DevolusVistoria, 'sync_devolus'>>();
  readonly #dialogs = inject(Dialogs);
  protected readonly syncTypes = ['sync_properties_with_lease', 'sync_all_properties'];

  protected async syncProperties(): Promise<void> {
    const question = { title: 'sync_properties_devolus_title', message: 'are_sure', no: 'cancel' };
    // Emits only after the user confirms. The flag isn't written to the field tree here, so it
    // travels with this one event and doesn't stay behind as a setting.
    if (await this.#dialogs.confirm(question)) this.onSave.emit({ sync_devolus: true });
  }
}
