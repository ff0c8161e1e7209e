/*
 * Offers a button that opens the scripts editor in a modal, whose code is imported on the click.
 */
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { AgencyParameters } from '#core/agency/agency-parameters';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { FormSectionComponent } from '#widgets/forms/form-section.component';

/** Opens the editor of the site's scripts. */
@Component({
  selector: 'site-custom-code',
  imports: [FormSectionComponent, TranslatePipe],
  template: `
    <form-section heading="custom_code">
      <div class="line">
        <p class="note">{{ 'click_button_custom_code' | translate }}</p>
        <button type="button" class="button" (click)="createNewContent()">
          {{ 'edit_custom_code' | translate }}
        </button>
      </div>
    </form-section>
  `,
  styleUrl: './settings-block.css',
})
export class SiteCustomCodeComponent {
  readonly parameters = input.required<AgencyParameters>();
  readonly readOnly = input(false);
  readonly #navigation = inject(Navigation);

  /**
   * The button also works when `readOnly` is set. The flag is handed on, so it is up to the modal
   * to apply it.
   */
  protected async createNewContent(): Promise<void> {
    const { SiteScriptsModalComponent } = await import('./site-scripts-modal.component');
    // The inputs are read at the click, so the modal starts from the parameters of that moment, or
    // from an empty object if the agency has none.
    const params = { site_params: this.parameters().site_params ?? {}, readOnly: this.readOnly() };
    // The modal's result is not awaited, so nothing here depends on how it closes.
    void this.#navigation.openModal(SiteScriptsModalComponent, params, MEDIUM);
  }
}
