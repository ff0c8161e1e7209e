/*
 * Edits a property's basic data, where one choice often decides others: the finality limits the
 * types and units, and a typed area can fill in the other one. On start it loads the units for the
 * agency's language and adapts the record's unit to them. Importing from a building is only
 * prepared here: after the user agrees, the building's data is read and emitted, and the parent
 * has to apply it.
 */
import { Component, computed, inject, input, type OnInit, output, signal } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, firstValueFrom, map, of } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { NoticeService } from '#core/notices/notice.service';
import { type PropertyFinality, propertyFinalities } from '#settings/property-type';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import type { AutocompleteOption, OptionSearch } from '#widgets/fields/suggestions/option-finder';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { PropertiesService } from '../../properties.service';
import type { Property, PropertyStage, PropertyStatus } from '../../property';
import type { PropertyMeasureUnit } from '../../property-answers';
import { PropertyPopoverType } from '../../property-enums';
import type { FormSetup } from '../form-setup.service';
import { change, type PropertyForm } from '../property-form-rules';
import { bindAreasValues, hasMeasureChoice, knownMeasure, withFinality } from './data-rules';
import { FieldSwitchesComponent } from './field-switches.component';

/**
 * The id is needed to read the building's data once its name has been picked.
 */
type Building = AutocompleteOption & { db_id: string };

/** The property's type, codes, rooms and areas. */
@Component({
  selector: 'property-data-form',
  imports: [
    FieldSwitchesComponent,
    FormField,
    FormSectionComponent,
    InputAutocompleteComponent,
    InputFieldComponent,
    SelectFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './property-data-form.component.html',
  styleUrl: './sections.css',
})
export class PropertyDataFormComponent implements OnInit {
  readonly property = input.required<PropertyForm>();
  readonly setup = input.required<FormSetup>();
  /** Emits the building whose data the unit should get. */
  readonly buildingSelected = output<Property>();
  readonly checkDuplicateProperty = output();

  readonly #properties = inject(PropertiesService);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  protected readonly record = computed(() => this.property()().value());
  protected readonly options = {
    [PropertyPopoverType.finality]: propertyFinalities,
    [PropertyPopoverType.stage]: ['none', 'pre_launch', 'launch', 'in_construction', 'ready'],
    [PropertyPopoverType.status]: ['available', 'solded', 'rented'],
  };
  /**
   * An entry of another finality yields an empty array, which flatMap drops, so filtering and
   * mapping take one pass.
   */
  protected readonly types = computed(() =>
    this.setup().types.flatMap(({ type, finality }) => (finality === this.record().finality ? type : [])),
  );
  readonly #measures = signal<readonly PropertyMeasureUnit[]>([]);
  /**
   * The initials serve as the item's name because they are what the record stores as its unit; the
   * full name is just the description.
   */
  protected readonly measures = computed(() =>
    this.#measures().map(({ initials, name }) => ({ name: initials, description: name })),
  );
  /**
   * Empty until the units have loaded, or when the record's unit isn't among them.
   */
  protected readonly measureName = computed(
    () => this.#measures().find(({ initials }) => initials === this.record().measure_type)?.name ?? '',
  );
  protected readonly hasMeasureChoice = computed(() => hasMeasureChoice(this.record().finality));
  protected readonly unit = computed(() => this.record().measure_type.toLowerCase());
  /** The value of the focused area field before the user changed it. */
  protected areaBefore: number | null = null;
  /** Whether to warn about the code: some portals don't accept such characters. */
  protected readonly isAlphaNumeric = computed(
    () => !this.setup().parameters.countsCodes && /[_-]/.test(this.record().new_code),
  );

  /**
   * A failed search gives an empty list, so the user can go on typing a name.
   */
  protected readonly getBuilding: OptionSearch<Building> = (text) =>
    this.#properties.getBuildingsFromSearch(text).pipe(
      map((found) => found.map(({ db_id, name }) => ({ db_id, value: name, display_value: name }))),
      catchError(() => of([])),
    );

  ngOnInit(): void {
    // Waits for ngOnInit because the language comes from a required input, which can't be read
    // while the component is constructed.
    this.#properties.getPropertyMeasures(this.setup().parameters.language).subscribe({
      next: (measures) => {
        this.#measures.set(measures);
        // Reads the record when the answer arrives, so a unit chosen in the meantime is the one
        // that gets checked.
        const measure_type = knownMeasure(measures, this.record().measure_type);
        // Writes only a real difference, so that opening a form with a valid unit doesn't alter
        // its value.
        if (measure_type !== this.record().measure_type) change(this.property(), { measure_type });
      },
      // The form keeps the record's unit.
      error: () => undefined,
    });
  }

  protected setFinality(finality: string): void {
    // Also clears the property type, which belonged to the former finality. For a finality other
    // than commercial or rural the unit goes back to "M²" as well.
    change(this.property(), withFinality(finality as PropertyFinality));
  }

  protected setStage(name: string): void {
    // "none" exists only in the menu; the record holds an empty string for it.
    change(this.property(), { stage: name === 'none' ? '' : (name as PropertyStage) });
  }

  protected setStatus(name: string): void {
    change(this.property(), { status: name as PropertyStatus });
  }

  /** Only after a change, not when the user tabs through the field. */
  protected bindAreasValues(typed: 'area' | 'useful_area'): void {
    // Typing 80 as the area with an empty useful area sets both to 80, while a useful area of 70
    // is left alone. Without the comparison, tabbing through the field would refill an area that
    // the user had emptied on purpose.
    if (this.record()[typed] !== this.areaBefore) change(this.property(), bindAreasValues(this.record(), typed));
  }

  protected async cloneBuildingData({ db_id, value: name }: Building): Promise<void> {
    const question = { title: 'import_data', message: 'building_import_message', style: 'property-data-clone-alert' };
    // If the user declines, the chosen building stays a mere name and the check for duplicates is
    // requested instead of the import.
    if (!(await this.#dialogs.confirm({ ...question, params: { name } }))) return this.checkDuplicateProperty.emit();
    try {
      const reading = firstValueFrom(this.#properties.getBuildingData(db_id));
      // A failed read throws here, so the parent gets either the complete building or nothing.
      this.buildingSelected.emit(await this.#dialogs.during(reading, 'loading building'));
    } catch (error) {
      // A lost connection arrives as a plain string that is also the translation key. Other errors
      // get the general reason, so no technical text reaches the user.
      const reason = error === 'without_connection' ? error : 'building_import_failure';
      this.#notices.error('building_import_error', { params: { reason: this.#texts.getTranslation(reason) } });
    }
  }
}
