/*
 * Holds the edited property in one signal, which the form tree and the generated site texts share.
 * An effect passes each edited record through the site texts, so that these follow the user's
 * changes. A submit waits for the address, applies the field rules and the checks on the whole
 * record, asks about duplicates, fills in missing texts and then saves. Only a successful save
 * closes the screen; a failure is set as a refusal on the form, which stays open.
 */
import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  input,
  linkedSignal,
  type OnInit,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { form } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { TranslateUtils } from '#core/language/translate-utils';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { changedPart, withRefusedEdits } from '#core/offline/changed-parts';
import { failureKey } from '#core/requests/request-error';
import { scrollToInvalidField } from '#core/utils/app-utils';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { isRefusal, SaveAttempts } from '#widgets/forms/save-attempts';
import { PropertyFormOwnersComponent } from '../inputs/property-form-owners.component';
import type { Property } from '../property';
import { DIGITAL_LEASE_NOTICE, propertyFault, type PropertyFault } from '../property-validation';
import { DuplicateCheck } from './duplicate-check.service';
import type { FormSetup } from './form-setup.service';
import { buildPropertyToSave, prepareBuildingClone } from './property-changes';
import { change, propertyFormRules } from './property-form-rules';
import { PropertySaver } from './property-saver.service';
import { PropertyAddressFormComponent } from './sections/property-address-form.component';
import { PropertyContactLinksComponent } from './sections/property-contact-links.component';
import { PropertyDataFormComponent } from './sections/property-data-form.component';
import { PropertyFeaturesFormComponent } from './sections/property-features-form.component';
import { PropertyMarksComponent } from './sections/property-marks.component';
import { PropertyNearbyFormComponent } from './sections/property-nearby-form.component';
import { PropertyOtherInformationFormComponent } from './sections/property-other-information-form.component';
import { PropertyValuesFormComponent } from './sections/property-values-form.component';
import { PropertyVisitFormComponent } from './sections/property-visit-form.component';
import { AiTexts } from './site-texts/ai-texts.service';
import { DescriptionFieldComponent } from './site-texts/description-field.component';
import { PropertySiteFormComponent } from './site-texts/property-site-form.component';
import { SearchEngineFields } from './site-texts/search-engine-fields.service';

/**
 * Gives each form its own element id, so that the selectors below don't find elements of another
 * open form.
 */
let nextId = 1;

/** The section to scroll to for each fault. */
const SECTIONS: Record<PropertyFault, string> = {
  'property-type-subtype-required': 'property-data-form',
  'property-value-required': 'property-values-form',
  digital_lease_value: 'property-values-form',
  owner_name_not_set: 'property-form-owners',
  percentage_should_be_100: 'property-form-owners',
  percentage_should_not_be_0: 'property-form-owners',
  property_link_field_required: 'property-contact-links',
};

/** Edits a copy of a property and closes its screen with the saved record. */
@Component({
  selector: 'property-form',
  imports: [
    DescriptionFieldComponent,
    FormFrameComponent,
    FormSectionComponent,
    PropertyAddressFormComponent,
    PropertyContactLinksComponent,
    PropertyDataFormComponent,
    PropertyFeaturesFormComponent,
    PropertyFormOwnersComponent,
    PropertyMarksComponent,
    PropertyNearbyFormComponent,
    PropertyOtherInformationFormComponent,
    PropertySiteFormComponent,
    PropertyValuesFormComponent,
    PropertyVisitFormComponent,
    TranslatePipe,
  ],
  templateUrl: './property-form.component.html',
  styleUrls: ['../../widgets/forms/form-columns.css', './sections/sections.css', './property-form.component.css'],
  providers: [AiTexts, DuplicateCheck, SearchEngineFields],
})
export class PropertyFormComponent implements OnInit {
  readonly property = input.required<Property>();
  readonly setup = input.required<FormSetup>();
  readonly isNew = input(false);

  readonly #screen = inject<Screen<Property>>(Screen);
  readonly #saver = inject(PropertySaver);
  readonly #duplicates = inject(DuplicateCheck);
  readonly #ai = inject(AiTexts);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #life = inject(DestroyRef);
  /**
   * Reading a required query before the view is rendered throws, so this is for use after
   * rendering, as in `submitForm`.
   */
  private readonly address = viewChild.required(PropertyAddressFormComponent);
  protected readonly siteTexts = inject(SearchEngineFields);

  /** The form's first value, including generated texts, so that these don't count as the user's changes. */
  readonly #start = computed(() => untracked(() => this.siteTexts.begin(this.property(), this.setup().parameters)));
  /**
   * `#start` reads its inputs untracked and is computed once, so a later change of `property` or
   * `setup` doesn't replace what the user has typed.
   */
  protected readonly record = linkedSignal(() => withRefusedEdits(this.#start()));
  /**
   * `setup` is read inside a function because a required input has no value yet while the fields
   * are initialized.
   */
  protected readonly form = form(this.record, (property) =>
    propertyFormRules(property, () => this.setup().parameters.countsCodes),
  );
  protected readonly uniqueFormId = `property-form${nextId++}`;
  protected readonly attempts = new SaveAttempts(this.form, this.uniqueFormId);
  /** Why the services refused the save. What is missing stands at its field. */
  protected readonly refusal = computed(() => this.form().errorSummary().find(isRefusal)?.message ?? '');
  /**
   * True from the end of the checks until the save has ended or failed. It blocks a second submit,
   * and `keepTyped` and the duplicate warning get it too.
   */
  protected readonly showLoading = signal(false);
  protected readonly title = computed(() => {
    // A new property's title follows the record, as the user may turn it into a building. A known
    // one keeps the address it was opened with: "Rua A, 10" and "Apt 5" give "Rua A, 10 - Apt 5",
    // and without both the general title stands in.
    const { address, address_complement, building } = this.isNew() ? this.record() : this.property();
    if (this.isNew()) {
      const kind = this.#texts.getTranslation(building ? 'building' : 'property');
      return `${this.#texts.getTranslation('add')} ${kind.toLowerCase()}`;
    }
    return [address, address_complement].filter(Boolean).join(' - ') || this.#texts.getTranslation('edit_property');
  });

  constructor() {
    keepTyped({ isChanged: () => this.#isChanged(), isSaving: this.showLoading });
    // The dialog opened before its fields were rendered, so it couldn't focus one. On phones the keyboard would hide them.
    afterNextRender(() => {
      if (screenType() === ScreenType.desktop)
        document.querySelector<HTMLElement>(`#${this.uniqueFormId} input`)?.focus();
    });
    // The effect writes the signal it reads, so it runs again after its own change. It comes to
    // rest when `follow` returns the same object, because setting a signal to an identical value
    // notifies nobody. The start record is skipped, since `begin` has already given it its texts.
    effect(() => {
      const record = this.record();
      if (record !== this.#start()) untracked(() => this.record.set(this.siteTexts.follow(record)));
    });
  }

  /**
   * The required `property` input can't be read in the constructor yet.
   */
  ngOnInit(): void {
    this.#duplicates.accept(this.property());
  }

  async submitForm(): Promise<void> {
    // Comes before the checks, so that they read the record as the address section leaves it.
    await this.address().settled();
    // `showLoading` is tested after the wait because two quick clicks can both get this far.
    // Nothing is awaited between this test and setting the signal, so the second one returns.
    if (this.showLoading() || !this.#isFilledIn() || !this.validateFormFields()) return;
    this.showLoading.set(true);
    try {
      // A negative answer ends the submit without a message, and `finally` makes the form usable
      // again.
      if (!(await this.#duplicates.checkExistingAddress(this.record()))) return;
      // The new texts go into the form, not just into the saved record, so they are still there if
      // the save fails. The merge happens after the wait and keeps other fields that changed
      // meanwhile.
      change(this.form, await this.#ai.writeMissing(this.siteTexts.handWritten(this.record())));
      // Reads the record again, because `change` has just replaced it.
      const property = this.siteTexts.finish(this.record());
      // The second argument is the property as it was opened, which the saver compares with the
      // edited one.
      this.#screen.close(
        await (this.isNew()
          ? this.#saver.insertProperty(property, this.property())
          : this.#saver.updateProperty(property, this.property())),
      );
      // After a form that was a page, no list shows the new property.
      if (this.isNew() && this.#screen.kind === 'page') this.#notices.show('property_created');
    } catch (error) {
      // A string is already a translation key, as `updateProperty` makes one of a refused save.
      // Any other error still has to be turned into one.
      const key = typeof error === 'string' ? error : failureKey(error, 'property_insert_error');
      // A code that is already taken is marked at its own field; other refusals name no field.
      this.attempts.refuse(key, key === 'property_code_exists' ? this.form.new_code : undefined);
    } finally {
      this.showLoading.set(false);
    }
  }

  /**
   * Checks the field rules. It shows a notice of its own only when nothing but the finality or the
   * property type is at fault.
   */
  #isFilledIn(): boolean {
    if (this.attempts.check()) return true;
    const { finality, property_type } = this.form;
    const missing = this.form().errorSummary();
    // `every` is true for an empty list, hence the test of the length. If the city is missing as
    // well as the finality, no notice appears.
    if (missing.length && missing.every(({ fieldTree }) => fieldTree === finality || fieldTree === property_type))
      this.#notices.error('property-type-subtype-required');
    return false;
  }

  /**
   * Runs after the field rules and handles one fault at a time: the user gets its notice and is
   * taken to the section that `SECTIONS` names for it.
   */
  validateFormFields(): boolean {
    const fault = propertyFault(this.record());
    if (!fault) return true;
    // This fault also switches the digital offer off in the form. The submit still stops, so the
    // user sees the change before saving again.
    const online = fault === 'digital_lease_value';
    if (online) change(this.form, { available_digital_real_estate: false });
    this.#notices.error(fault, online ? { duration: DIGITAL_LEASE_NOTICE } : {});
    document.querySelector(`#${this.uniqueFormId} ${SECTIONS[fault]}`)?.scrollIntoView({ block: 'start' });
    scrollToInvalidField(this.uniqueFormId);
    return false;
  }

  /**
   * Passes the signal instead of its value, and a function instead of a flag, so that both can be
   * read afresh once a lookup has returned. The function is true when a save is running or the
   * form is gone.
   */
  protected onCheckDuplicateProperty(): void {
    if (this.isNew()) void this.#duplicates.warn(this.record, () => this.showLoading() || this.#life.destroyed);
  }

  /**
   * Starts from the present record, so values typed before the import count as the unit's own. The
   * effect in the constructor then adapts the site texts.
   */
  protected importBuilding(building: Property): void {
    this.record.update((unit) => prepareBuildingClone(unit, building));
  }

  /**
   * Calls the imported function of the same name, not itself.
   */
  protected change(changes: Partial<Property>): void {
    change(this.form, changes);
  }

  /**
   * Compares both records in the shape in which they would be saved. A link row without a contact
   * type or a nearby place of mere spaces is dropped there, so adding one doesn't count as a
   * change.
   */
  #isChanged(): boolean {
    const [now, start] = [this.record(), this.#start()].map((one) =>
      buildPropertyToSave(this.siteTexts.handWritten(one)),
    );
    return Object.keys(changedPart(now!, start!)).length > 0;
  }
}
