import { Component, input } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { isCnpjLike, plainTaxNumber } from '#core/validation/tax-number';
import { SECTION_PARTS } from '../section-parts';

/** A CPF or CNPJ. Its length decides which of the two it is. */
@Component({
  selector: 'taxpayer-field',
  imports: [SECTION_PARTS],
  template: `<input-field mask="cpfCnpj" [label]="label() | translate" [validation]="rule()" [formField]="number()" />`,
})
export class TaxpayerFieldComponent {
  readonly number = input.required<FieldTree<string>>();
  /** A translation key. */
  readonly label = input('cpf_cnpj');

  protected rule(): string {
    return isCnpjLike(plainTaxNumber(this.number()().value())) ? 'cnpj' : 'cpf';
  }
}
