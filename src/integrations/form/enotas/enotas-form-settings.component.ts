/*
 * Edits the series and the next invoice and batch numbers of one settings object, and the login
 * that goes with it. The city hall's type of authentication decides which login fields appear,
 * through the shared rule `loginFields`. Fields other than the user name are masked as passwords,
 * and browsers are asked not to fill in saved ones.
 */
import { Component, computed, input } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import type { PrefeituraCaracteristicas } from '#invoices/enotas.service';
import type { ENotasSettings } from '../../integration';
import { loginFields } from '../integration-rules';
import { SECTION_PARTS } from '../section-parts';

/** The numbers of the invoices in one environment, and the agency's login at its city hall. */
@Component({
  selector: 'enotas-form-settings',
  imports: [SECTION_PARTS],
  template: `
    @let settings = configuracoes();
    <div class="row">
      <input-field class="narrow" [label]="'enotas_series' | translate" [formField]="settings.serieNFe" />
      <input-field
        class="narrow"
        mask="wholeNumber"
        [label]="'enotas_next_number' | translate"
        [formField]="settings.sequencialNFe"
      />
      <input-field
        class="narrow"
        mask="wholeNumber"
        [label]="'enotas_next_batch' | translate"
        [formField]="settings.sequencialLoteNFe"
      />
    </div>
    @if (login().length) {
      <div class="row">
        @for (name of login(); track name) {
          <input-field
            select
            [type]="name === 'usuarioAcessoProvedor' ? 'text' : 'password'"
            [autocomplete]="name === 'usuarioAcessoProvedor' ? 'off' : 'new-password'"
            [label]="'enotas_' + name | translate"
            [formField]="settings[name]"
          />
        }
      </div>
    }
  `,
  styleUrl: '../section.css',
})
export class ENotasFormSettingsComponent {
  /**
   * One environment's settings, so each environment needs its own instance of the component.
   */
  readonly configuracoes = input.required<FieldTree<ENotasSettings>>();
  readonly prefeituraCaracteristicas = input.required<PrefeituraCaracteristicas>();
  /**
   * The names double as keys of the settings and as ends of translation keys:
   * 'usuarioAcessoProvedor' is labelled by 'enotas_usuarioAcessoProvedor'. An empty list removes
   * the whole row.
   */
  protected readonly login = computed(() => loginFields(this.prefeituraCaracteristicas().tipoAutenticacao));
}
