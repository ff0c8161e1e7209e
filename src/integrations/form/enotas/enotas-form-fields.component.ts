/*
 * Prepares what the template needs to edit the company and its taxes: the form tree, the city
 * hall's traits and a list of its special tax regimes. The regimes are renamed for display, and
 * the stored code is looked up among them. Both follow their inputs, so another city brings other
 * choices.
 */
import { Component, computed, input } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { ENotasFieldRequirementEnum, type PrefeituraCaracteristicas } from '#invoices/enotas.service';
import { brazilianPhoneMask } from '#widgets/fields/phone/phone-mask';
import type { ENotas } from '../../integration';
import { serviceTaxes } from '../integration-rules';
import { SECTION_PARTS } from '../section-parts';
import { ENotasFormSettingsComponent } from './enotas-form-settings.component';

/** The company, its service and its taxes, with the fields that its city hall needs. */
@Component({
  selector: 'enotas-form-fields',
  imports: [ENotasFormSettingsComponent, SECTION_PARTS],
  templateUrl: './enotas-form-fields.component.html',
  styleUrl: '../section.css',
  styles: `
    .row > .tax {
      flex: 1 1 90px;
    }
  `,
})
export class ENotasFormFieldsComponent {
  readonly eNotas = input.required<FieldTree<ENotas>>();
  readonly prefeituraCaracteristicas = input.required<PrefeituraCaracteristicas>();

  protected readonly phoneMask = brazilianPhoneMask;
  /**
   * Enum members aren't visible to a template, so this value is exposed as a field for comparisons
   * there.
   */
  protected readonly unused = ENotasFieldRequirementEnum.NaoUtiliza;
  protected readonly taxes = serviceTaxes;
  protected readonly regimes = computed(() =>
    this.prefeituraCaracteristicas().regimesEspecialTributacao.map(({ codigo, nome }) => ({ codigo, name: nome })),
  );
  /**
   * A known code gives its name. A code that this city hall doesn't list is shown as it is, and an
   * empty one gives 'none'.
   */
  protected readonly regime = computed(() => {
    const code = this.eNotas().regimeEspecialTributacao().value();
    return this.regimes().find(({ codigo }) => codigo === code)?.name ?? (code || 'none');
  });
}
