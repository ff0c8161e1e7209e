/*
 * Presents the flat switches of each channel as one choice, plus a fallback switch while the
 * broker's number is chosen. The rows are derived from the `realtor` model, and both handlers
 * write a new object to it, so the rows follow and the parent receives the change. Nothing is
 * saved here.
 */
import { Component, computed, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { settings } from '#platform/settings';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import {
  type ContactButtons,
  contactChoices,
  type ContactChannel,
  contactKinds,
  getTypeSelected,
  withAgencyFallback,
  withContactChoice,
} from './contact-buttons';

/** Selects the phone number for the site's WhatsApp and phone buttons. */
@Component({
  selector: 'site-contact-button-options',
  imports: [SelectFieldComponent, SwitchFieldComponent, TranslatePipe],
  template: `
    @for (row of rows(); track row.kind) {
      <select-field
        [label]="(row.kind === 'whatsapp' ? 'whatsapp' : 'phone_number') | translate"
        [items]="row.choices"
        [value]="row.chosen"
        [disabled]="readOnly()"
        (valueChange)="choose(row.kind, $event)"
      />
      @if (row.showsBroker) {
        <switch-field
          [label]="'show_real_estate_' + row.kind + '_if_not_realtor' | translate"
          [checked]="row.fallback"
          [disabled]="readOnly()"
          (checkedChange)="changeShowRealStateIfNotRealtor(row.kind, $event)"
        />
        @if (row.kind === 'whatsapp') {
          <p class="note">
            {{ 'recommended_enable_ignore_redistribution' | translate }}
            <a target="_blank" rel="noopener" [href]="moreInfo">{{ 'read_more' | translate }}</a>
          </p>
        }
      }
    }
  `,
  styleUrl: './settings-block.css',
})
export class SiteContactButtonOptionsComponent {
  readonly realtor = model.required<ContactButtons>();
  readonly readOnly = input(false);

  protected readonly moreInfo = settings.rotationHelpUrl;
  /**
   * With the broker's and the agency's WhatsApp switches and the fallback all on, the row shows
   * the broker as chosen, because getTypeSelected looks at the broker first, and the fallback as
   * checked.
   */
  protected readonly rows = computed(() =>
    contactKinds.map((kind) => ({
      kind,
      choices: contactChoices(kind),
      chosen: getTypeSelected(this.realtor(), kind),
      showsBroker: !!this.realtor()[`show_realtor_${kind}`],
      fallback: !!this.realtor()[`show_real_estate_${kind}_if_not_realtor`],
    })),
  );

  /**
   * A cleared selection arrives as null and counts as "none", which turns off all three switches
   * of the channel. The other channel keeps its own.
   */
  protected choose(kind: ContactChannel, choice: string | null): void {
    this.realtor.update((buttons) => withContactChoice(buttons, kind, choice ?? 'none'));
  }

  /**
   * Sets the agency's switch together with the fallback. The broker's is untouched, so the choice
   * shown stays the same.
   */
  protected changeShowRealStateIfNotRealtor(kind: ContactChannel, on: boolean): void {
    this.realtor.update((buttons) => withAgencyFallback(buttons, kind, on));
  }
}
