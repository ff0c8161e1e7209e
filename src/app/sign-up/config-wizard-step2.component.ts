import { Component, computed, inject, input, output } from '@angular/core';
import { type FieldTree, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { writeChoice } from '#core/choices/local-choices';
import { userLanguage } from '#core/choices/shared-choices';
import { type RegionalOption, RegionalSettingsOptions } from '#core/language/regional-settings-options';
import { TextsService } from '#core/language/texts.service';
import { Navigation } from '#core/navigation/navigation.service';
import { AppConstants } from '#core/utils/app-constants';
import { Device } from '#platform/device/device';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import type { PopoverItem } from '#widgets/popovers/popover-item';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';
import { ChoiceItemComponent } from './choice-item.component';
import { ACCOUNT_TYPES, AMOUNTS_OF_PEOPLE, type InitialConfig } from './signup';

/** The names that people know their money by, and what stands for it in the agency's record. */
const CURRENCIES: Record<string, string> = { BRL: 'Real (R$)', USD: 'Dollar ($)', EUR: 'Euro (€)' };

/** What the new agency starts with. */
@Component({
  selector: 'config-wizard-step2',
  imports: [ChoiceItemComponent, FormField, InputFieldComponent, InputTextareaComponent, TranslatePipe],
  templateUrl: './config-wizard-step2.component.html',
  styleUrls: ['../introduction/entrance.css', './config-wizard-step.css'],
})
export class ConfigWizardStep2Component {
  readonly initialConfig = input.required<FieldTree<InitialConfig>>();
  readonly isFinalStep = input(false);
  readonly loadingButton = input(false);
  /** A translation key for what went wrong and belongs to no field. */
  readonly failure = input<string>();
  readonly nextStep = output<void>();
  readonly backStep = output<void>();

  readonly #navigation = inject(Navigation);
  readonly #device = inject(Device);
  readonly #texts = inject(TextsService);
  protected readonly services = ['lease_management', 'sales_launches', 'sales_third_party'] as const;
  protected readonly termsAddress = AppConstants.LEGALTERMSURL;
  protected readonly region = computed(() => {
    const { language, currency, country } = this.initialConfig().regional_settings().value();
    return {
      language: RegionalSettingsOptions.getNameRegionalSettingByValue(language, 'language')?.name ?? language,
      currency: CURRENCIES[currency] ?? currency,
      country,
    };
  });

  protected async showOptions(event: Event, kind: string): Promise<void> {
    const item = await this.#choose(event, this.optionListPrepare(kind));
    if (!item) return;
    if (kind === 'account_type') this.initialConfig().account_type().value.set(item.name);
    if (kind === 'how_many_peoples') this.initialConfig().amount_people().value.set(item.name);
  }

  protected optionListPrepare(kind: string): PopoverItem[] {
    const names: Record<string, string[]> = { account_type: ACCOUNT_TYPES, how_many_peoples: AMOUNTS_OF_PEOPLE };
    return (names[kind] ?? []).map((name) => ({ name }));
  }

  /** The wizard itself speaks the chosen language at once. */
  protected async chooseLanguage(event: Event): Promise<void> {
    const languages = RegionalSettingsOptions.getRegionalSettingsList('language')!;
    const language = await this.#chooseOf(event, languages);
    if (!language) return;
    this.initialConfig().regional_settings.language().value.set(language);
    writeChoice(userLanguage, language);
    this.#texts.follow();
  }

  protected async chooseCurrency(event: Event): Promise<void> {
    const currencies = Object.entries(CURRENCIES).map(([reference, name]) => ({ name, reference }));
    const currency = await this.#chooseOf(event, currencies);
    if (currency) this.initialConfig().regional_settings.currency().value.set(currency);
  }

  protected async chooseCountry(event: Event): Promise<void> {
    const element = event.currentTarget as Element;
    const { CountryMenuComponent } = await import('#widgets/fields/country-menu.component');
    const country = await this.#navigation.openPopover(CountryMenuComponent, {}, { element });
    const { language } = this.initialConfig().regional_settings().value();
    const name = country && new Intl.DisplayNames(language, { type: 'region' }).of(country.alpha2Code.toUpperCase());
    if (name) this.initialConfig().regional_settings.country().value.set(name);
  }

  protected openTermsOfUser(event: Event): void {
    event.preventDefault();
    this.#device.openInSystem(this.termsAddress);
  }

  protected next(event: Event): void {
    event.preventDefault();
    this.nextStep.emit();
  }

  async #chooseOf(event: Event, options: readonly RegionalOption[]): Promise<string | undefined> {
    const item = await this.#choose(
      event,
      options.map(({ name, reference }) => ({ type: reference, name })),
    );
    return item?.type;
  }

  #choose(event: Event, items: PopoverItem[]): Promise<PopoverItem | undefined> {
    return this.#navigation.openPopover(PopoverItemsComponent, { items }, { event, style: 'popover-default' });
  }
}
