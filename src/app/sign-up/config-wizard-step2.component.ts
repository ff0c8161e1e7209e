import { Component, computed, inject, input, output } from '@angular/core';
import { type FieldTree, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { writeChoice } from '#core/choices/local-choices';
import { userLanguage } from '#core/choices/shared-choices';
import { type RegionalOption, RegionalSettingsOptions } from '#core/language/regional-settings-options';
import { TextsService } from '#core/language/texts.service';
import { countryName } from '#core/places/country';
import { AppConstants } from '#core/utils/app-constants';
import { Device } from '#platform/device/device';
import { countries } from '#widgets/fields/phone/countries';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import { InputCheckboxComponent } from '#widgets/fields/input-checkbox.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { ACCOUNT_TYPES, AMOUNTS_OF_PEOPLE, type InitialConfig } from './signup';

/** Currency codes with the names that users know. */
const CURRENCIES: Record<string, string> = { BRL: 'Real (R$)', USD: 'Dollar ($)', EUR: 'Euro (€)' };

/** Type, language and currency of the new agency. */
@Component({
  selector: 'config-wizard-step2',
  imports: [
    FormField,
    InputAutocompleteComponent,
    InputCheckboxComponent,
    InputFieldComponent,
    InputTextareaComponent,
    SelectFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './config-wizard-step2.component.html',
  styleUrls: ['../introduction/entrance.css', './config-wizard-step.css'],
})
export class ConfigWizardStep2Component {
  readonly initialConfig = input.required<FieldTree<InitialConfig>>();
  readonly isFinalStep = input(false);
  readonly loadingButton = input(false);
  /** Translation key of an error that doesn't belong to a field. */
  readonly failure = input<string>();
  readonly nextStep = output<void>();
  readonly backStep = output<void>();

  readonly #device = inject(Device);
  readonly #texts = inject(TextsService);
  protected readonly services = ['lease_management', 'sales_launches', 'sales_third_party'] as const;
  protected readonly termsAddress = AppConstants.LEGALTERMSURL;
  protected readonly accountTypes = ACCOUNT_TYPES;
  protected readonly amountsOfPeople = AMOUNTS_OF_PEOPLE;
  protected readonly languages = RegionalSettingsOptions.getRegionalSettingsList('language')!;
  protected readonly currencies = Object.entries(CURRENCIES).map(([reference, name]) => ({ name, reference }));
  protected readonly countries = computed(() => {
    const language = this.initialConfig().regional_settings.language().value();
    const { compare } = new Intl.Collator(language);
    return countries
      .map(({ alpha2Code: code }) => ({ value: countryName(code), display_value: countryName(code, language) }))
      .sort((one, other) => compare(one.display_value, other.display_value));
  });

  protected nameOf(options: readonly RegionalOption[], stored: string): string {
    return options.find(({ reference }) => reference === stored)?.name ?? stored;
  }

  /** Also changes the language of the wizard. */
  protected chooseLanguage(language: string): void {
    this.initialConfig().regional_settings.language().value.set(language);
    writeChoice(userLanguage, language);
    this.#texts.follow();
  }

  protected openTermsOfUser(event: Event): void {
    event.preventDefault();
    this.#device.openInSystem(this.termsAddress);
  }

  protected next(event: Event): void {
    event.preventDefault();
    this.nextStep.emit();
  }
}
