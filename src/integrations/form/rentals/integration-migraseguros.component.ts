/*
 * Supports the insurer's registration form with lists of choices, address completion and a jump to
 * the insurer's refusal. The banks are read when the component is created and turned into
 * suggestions of number and name. Completing the address looks up the postal code and writes into
 * the same field tree that the user is editing, so it takes care not to overwrite newer input.
 */
import { Component, effect, type ElementRef, inject, input, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type { FieldTree } from '@angular/forms/signals';
import { catchError, firstValueFrom, map, of } from 'rxjs';
import { AddressService } from '#core/places/address.service';
import { BanksService } from '#financial/banks.service';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import { InputValueCurrencyComponent } from '#widgets/fields/input-value-currency.component';
import type { InsurerRefusal } from '../../insurer-refusal';
import type { MigraSeguros } from '../../integration';
import { TaxpayerFieldComponent } from '../banks/taxpayer-field.component';
import { SECTION_PARTS } from '../section-parts';

/** The data with which the agency is registered at the insurer. */
@Component({
  selector: 'integration-migraseguros',
  imports: [InputAutocompleteComponent, InputValueCurrencyComponent, SECTION_PARTS, TaxpayerFieldComponent],
  templateUrl: './integration-migraseguros.component.html',
  styleUrl: '../section.css',
})
export class IntegrationMigrasegurosComponent {
  readonly migraSeguros = input.required<FieldTree<MigraSeguros>>();
  readonly messageError = input<InsurerRefusal>();

  readonly #addresses = inject(AddressService);
  /**
   * Angular doesn't accept queries on # fields, so this one uses the private keyword.
   */
  private readonly refusal = viewChild<ElementRef<HTMLElement>>('refusal');
  protected readonly companyTypes = ['LTDA', 'SLU', 'MEI', 'S.A.'];
  /**
   * The name is built from the code: "basic" becomes "migra_assistance_basic". A new code needs a
   * text under the matching name.
   */
  protected readonly assistances = ['basic', 'intermediate', 'complete', 'no_assistance'].map((code) => ({
    code,
    name: `migra_assistance_${code}`,
  }));
  /** Without the list, users can still type a bank's number. */
  protected readonly banks = toSignal(
    inject(BanksService)
      .getBanks()
      .pipe(
        map((banks) => banks.map(({ code, name }) => ({ value: code, display_value: `${code} · ${name}` }))),
        catchError(() => of([])),
      ),
    { initialValue: [] },
  );

  /**
   * The query is undefined until the template renders the element, and the effect runs again when
   * that changes. An effect must be created in an injection context, which the constructor
   * provides.
   */
  constructor() {
    // The save button is at the end of a long form, so scroll to the message.
    effect(() => this.refusal()?.nativeElement.scrollIntoView({ block: 'center' }));
  }

  /** Fills in empty address fields from the postal code. */
  protected async completeAddress(): Promise<void> {
    const entry = this.migraSeguros()().value;
    const code = entry().company_zipcode ?? '';
    // A failed lookup, or one that completes without a result, becomes undefined, so the user can
    // go on typing the address by hand.
    const found = await firstValueFrom(this.#addresses.getAddressByZipcode(code)).catch(() => undefined);
    // The user may have changed the postal code during the lookup, and the answer would then
    // belong to the old one. An entry without any code also stops here, since undefined or null
    // differs from "".
    if (!found || entry().company_zipcode !== code) return;
    // Works on the value as it is after the wait, so a street typed meanwhile is kept and only
    // fields that are still empty are filled.
    entry.update((now) => ({
      ...now,
      company_address: now.company_address || found.logradouro,
      company_neighborhood: now.company_neighborhood || found.bairro,
      company_city: now.company_city || found.localidade,
      company_state: now.company_state || found.uf,
    }));
  }
}
