import { booleanAttribute, Directive, input, model, output } from '@angular/core';
import { plainTaxNumber } from '#core/validation/tax-number';
import type { FieldSearch, SearchField } from '#widgets/search/search-field';

/** Whether a text looks like a CPF, right or wrong. */
export const isCpf = (text: string): boolean => /^\d{11}$/.test(plainTaxNumber(text));

/** Asks for leases or contracts by a text, and where to look for it. Its template stands beside it. */
@Directive({ host: { style: 'display: block' } })
export abstract class AgreementSearchHeader {
  readonly searchText = model('');
  readonly permanent = input(false, { transform: booleanAttribute });
  readonly cleared = output();
  readonly hideSearch = output();

  /** A translation key. */
  protected abstract readonly hint: string;
  protected abstract readonly searchFields: readonly SearchField[];

  /** The text is never blank. */
  protected abstract find(search: FieldSearch): void;
}
