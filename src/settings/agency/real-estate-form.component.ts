/*
 * Edits the agency's name, address and contact data in a copy of what was read. The data come from
 * a revision, if one is given, or else from the service, and agencyToEdit fills their gaps for the
 * form. Template events and form fields write to the agency signal, from which labels, legal
 * numbers, logo, address and map position are derived. Saving reads the stored agency again and
 * merges the edits with it before the update. The current user's parameters are then reloaded and
 * the screen closes.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { applyEach, disabled, form, FormField, pattern, required, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, of } from 'rxjs';
import { EmailInputComponent } from '#contacts/inputs/email-input.component';
import { PhoneFormComponent } from '#contacts/inputs/phone-form.component';
import { SocialNetworkInputComponent } from '#contacts/inputs/social-network-input.component';
import { legalEntries, logoAddress, nameLabels } from '#core/agency/fill-real-estate';
import type { FilledRealEstate, RealEstate } from '#core/agency/real-estate';
import { RealEstateService } from '#core/agency/real-estate.service';
import { type RegionalOption, RegionalSettingsOptions } from '#core/language/regional-settings-options';
import { UserSettingsService } from '#core/language/user-settings.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { countryName } from '#core/places/country';
import { refusalKeys } from '#core/requests/refusals';
import { Merging } from '#core/notices/merging.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { NamedRules } from '#core/validation/named-rules';
import type { Position } from '#platform/maps/maps';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { countries } from '#widgets/fields/phone/countries';
import { RadioGroupComponent } from '#widgets/fields/radio-group.component';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { MapViewComponent } from '#widgets/map/map-view.component';
import { ImagePickerComponent } from '#widgets/pictures/image-picker.component';
import { AddressFieldsComponent, fillAddress } from '../inputs/address-fields.component';
import { listsAreValid } from '../inputs/lists-are-valid';
import { agencyToEdit, agencyToSave, currencies, openingTimes } from './agency-data';

/**
 * Names the form for both SaveAttempts and listsAreValid, so the two calls must keep using the
 * same value.
 */
const FORM = 'real-estate-form';
/** Legal numbers that can be validated, with the name of their mask and rule. */
const CHECKED: Record<string, string> = { CNPJ: 'cnpj', CPF: 'cpf' };

/** The name, address and contact data of the agency. */
@Component({
  selector: 'real-estate-form',
  imports: [
    AddressFieldsComponent,
    EmailInputComponent,
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    ImagePickerComponent,
    InputAutocompleteComponent,
    InputFieldComponent,
    InputTextareaComponent,
    MapViewComponent,
    PhoneFormComponent,
    RadioGroupComponent,
    ReadingNoteComponent,
    SelectFieldComponent,
    SocialNetworkInputComponent,
    TranslateKnownPipe,
    TranslatePipe,
  ],
  templateUrl: './real-estate-form.component.html',
  styleUrl: '../inputs/field-grid.css',
  styles: 'map-view { block-size: 220px; overflow: hidden; border-radius: var(--corner) }',
})
export class RealEstateFormComponent {
  readonly realEstateRevision = input<RealEstate>();
  readonly readOnly = input(false);
  readonly screen = inject<Screen<RealEstate>>(Screen);

  readonly #service = inject(RealEstateService);
  readonly #merging = inject(Merging);
  readonly #notices = inject(NoticeService);
  readonly #currentUser = inject(CurrentUserService);
  readonly #rules = inject(NamedRules);
  readonly #refusal = refusalKeys();

  protected readonly read = rxResource({
    params: () => ({ revision: this.realEstateRevision() }),
    // A revision is used as it is, without a request. If the input changes, the resource runs
    // again.
    stream: ({ params: { revision } }) => (revision ? of(revision) : this.#service.get()),
  });
  /**
   * The state that edits are compared with. Until the data arrive, it is an empty agency with its
   * gaps filled, so the form can be built at once.
   */
  readonly #original = computed(() => agencyToEdit(this.read.hasValue() ? this.read.value() : {}));
  /**
   * A writable copy that is replaced, along with any edits, when the original changes.
   */
  protected readonly agency = linkedSignal(this.#original);
  protected readonly showLoading = signal(false);
  protected readonly fields = form(this.agency, (agency) => {
    // Applies to the whole tree, so it covers each field below the agency, and follows the input
    // when it changes.
    disabled(agency, () => this.readOnly());
    for (const name of [agency.trade_mark, agency.company_name]) {
      required(name);
      // Names that consist of spaces satisfy the required rule, so the pattern asks for a visible
      // character.
      pattern(name, /\S/, { message: 'field_required' });
    }
    applyEach(agency.legal_information, (entry) =>
      validate(entry.value, ({ value, valueOf }) => {
        const name = valueOf(entry.name);
        // Only numbers that apply to the agency at the moment are checked, so an entry outside
        // that set can't block saving. The set is read inside the validator because its field is
        // assigned further down in the class, after the form is created.
        const isWrong = this.papers().has(name) && this.#rules.check(CHECKED[name] ?? '', value());
        return isWrong ? { kind: 'invalid' } : undefined;
      }),
    );
  });
  protected readonly attempts = new SaveAttempts(this.fields, FORM);

  protected readonly masks = CHECKED;
  protected readonly kinds = (['legal_entity', 'individual'] as const).map((value) => ({ value, name: value }));
  protected readonly openTimes = openingTimes;
  /**
   * A reversed copy, from 23:30 down to 00:00. The shared list of opening times keeps its order.
   */
  protected readonly closeTimes = openingTimes.toReversed();
  readonly #language = inject(UserSettingsService).getLanguage();
  protected readonly cityLocked = this.#language === 'pt-BR';
  protected readonly languages = RegionalSettingsOptions.getRegionalSettingsList('language')!;
  protected readonly currencies = currencies;
  /**
   * The value is the country name without a language given, while the display value is the name in
   * the user's language. Sorting follows the displayed name and the rules of that language.
   */
  protected readonly countries = countries
    .map(({ alpha2Code }) => ({
      value: countryName(alpha2Code),
      display_value: countryName(alpha2Code, this.#language),
    }))
    .sort((one, other) => one.display_value.localeCompare(other.display_value, this.#language));
  /**
   * The defaults are only shown. They enter the agency once the user changes one of the three
   * settings.
   */
  protected readonly region = computed(
    () => this.agency().regional_settings ?? { language: 'pt-BR', currency: 'BRL', country: 'Brasil' },
  );
  protected readonly labels = computed(() => nameLabels(this.agency()));
  protected readonly papers = computed(() => new Set(legalEntries(this.agency()).map(({ name }) => name)));
  protected readonly logo = computed(() => logoAddress(this.agency().logotype_image_url));
  protected readonly address = computed(() => fillAddress(this.agency()));
  /**
   * A position needs both coordinates; with only one there is none. Every edit creates a new
   * agency object, so the comparison by value keeps the old position while the coordinates stay
   * the same. Typing in a name therefore doesn't disturb readers of the position.
   */
  protected readonly position = computed(
    (): Position | null => {
      const { latitude, longitude } = this.agency();
      return latitude === null || longitude === null ? null : { latitude, longitude };
    },
    { equal: (a, b) => a?.latitude === b?.latitude && a?.longitude === b?.longitude },
  );

  constructor() {
    // Compares what would be stored and not what is in the fields. An added blank e-mail row or a
    // space after the name thus doesn't count as a change.
    const text = (agency: FilledRealEstate): string => JSON.stringify(agencyToSave(agency));
    keepTyped({ isChanged: () => text(this.agency()) !== text(this.#original()), isSaving: this.showLoading });
  }

  protected change(
    changes: { [Key in keyof FilledRealEstate]?: Readonly<FilledRealEstate[Key]> } | null | undefined,
  ): void {
    // Edits are ignored in read-only mode, whichever control they come from. Null or undefined
    // changes leave the values as they are.
    if (!this.readOnly()) this.agency.update((agency) => ({ ...agency, ...changes }) as FilledRealEstate);
  }

  protected nameOf(options: readonly RegionalOption[], stored: string): string {
    // A stored value that isn't among the options is shown as it is.
    return options.find(({ reference }) => reference === stored)?.name ?? stored;
  }

  protected setRegion(changes: Partial<NonNullable<RealEstate['regional_settings']>>): void {
    // Starts from the region shown, including its defaults, so the stored settings are complete.
    // If none are stored and the user picks USD, the result is pt-BR, USD and Brasil.
    this.change({ regional_settings: { ...this.region(), ...changes } });
  }

  protected async save(): Promise<void> {
    // The loading state is tested last, after the pause for the lists. If two clicks both wait
    // there, the first to continue sets it, and the second then stops here.
    if (!this.attempts.check() || !(await listsAreValid(FORM)) || this.showLoading()) return;
    this.showLoading.set(true);
    try {
      // Brings the opened state and the state stored now into the form that is saved, so that the
      // merge compares like with like. The fresh data pass through agencyToEdit first because
      // agencyToSave expects filled data.
      const [before, now] = [this.#original(), agencyToEdit(await firstValueFrom(this.#service.get()))].map(
        agencyToSave,
      );
      // Takes the user's version, the one they started from and the current one. Without the
      // middle one, an edit couldn't be told from a change that was stored in the meantime.
      const data = this.#merging.over(agencyToSave(this.agency()), before!, now!);
      await firstValueFrom(this.#service.update(data));
      // Not awaited, and a failure is dropped: the agency is already stored, so this must neither
      // delay closing nor appear as a failed save.
      this.#currentUser.loadAgencyParameters().catch(() => undefined);
      this.#notices.show('real_estate_saved');
      // Returns the merged data that were sent, which can differ from what the form shows.
      this.screen.close(data);
    } catch (error) {
      // Reached by a failure of the second read as well as of the update. The form stays open with
      // its edits.
      this.attempts.refuse(this.#refusal(error, 'real_estate_save_error'));
    } finally {
      // Runs after success and failure alike, so the form can be saved again after a refusal.
      this.showLoading.set(false);
    }
  }
}
