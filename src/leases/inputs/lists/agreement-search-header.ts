import { booleanAttribute, Directive, input, model, output } from '@angular/core';
import type { FieldSearch, SearchField } from '#widgets/search/search-field';

/** Fourteen digits in a row are a CNPJ, though eleven of them look like a CPF. */
export const isCpf = (text: string): boolean => /\d{3}.?\d{3}.?\d{3}-?\d{2}/.test(text) && !/\d{14}/.test(text);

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
