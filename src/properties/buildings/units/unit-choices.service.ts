/*
 * Turns a unit's values into cell texts and opens the popover or modal that fits a field. The
 * pickers resolve with a new value and change nothing themselves; the caller writes it to the
 * unit. Undefined stands for "no choice" throughout, which keeps it apart from false. The same
 * cell texts also describe the options when a value is copied to other units.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import type { TextKey } from '#core/language/key-part';
import { TranslateUtils } from '#core/language/translate-utils';
import { FULL_SCREEN, MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { PropertyFeaturesService } from '#settings/property-features.service';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';
import { featuresByCategory, offeredFor } from '../../inputs/feature-choice';
import type { BuildingUnit } from '../../property-answers';
import { statusWord } from '../sales-mirror';
import { CheckboxListModalComponent, type ReplicateOption } from './checkbox-list-modal.component';
import { UNIT_FIELDS, type UnitField, unitFields } from './unit-edits';

/**
 * The name is translated for display, and the reference is the value that the unit gets.
 */
const YES_NO = [
  { name: 'yes', reference: true },
  { name: 'no', reference: false },
];
const STATUSES = ['available', 'solded', 'rented'].map((name) => ({ name, reference: name }));
const FORM = { ...MEDIUM, closeOnOutside: false };

/** The heading of a field's column. */
export function titleOf(field: UnitField): TextKey {
  // These two headings differ from their field names; for the others the field name is itself the
  // translation key.
  if (field === 'address_complement') return 'complement';
  return field === 'area' ? 'building_area' : field;
}

/** Formats the values of the units table, and opens the pickers for values that can't be typed. */
@Injectable()
export class UnitChoices {
  readonly #features = inject(PropertyFeaturesService);
  readonly #format = inject(ValueFormatPipe);
  readonly #texts = inject(TranslateUtils);
  readonly #dialogs = inject(Dialogs);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  /** Shortened texts by their markup: most units of a building have the same ones. */
  readonly #words = new Map<string, string>();

  /** The cell's text; empty when the unit has no value. */
  textOf(unit: BuildingUnit, field: UnitField): string {
    const value = unit[field];
    // Status comes before the check for null, so statusWord also decides the text of a unit
    // without one.
    if (field === 'status') return this.#texts.getTranslation(statusWord(unit.status));
    if (typeof value === 'boolean') return this.#texts.getTranslation(value ? 'yes' : 'no');
    // Must come before the object branch, because typeof null is 'object' and Object.values(null)
    // throws. Zero isn't empty here: 0 bedrooms show as "0".
    if (value === null || value === '') return '';
    // Features are lists by category, joined into one text: one list with Pool and another with
    // Gym give "Pool, Gym".
    if (typeof value === 'object')
      return Object.values(value)
        .flatMap((list) => list.map(({ name }) => name))
        .join(', ');
    if (UNIT_FIELDS[field] === 'currency') return String(this.#format.transform(value, 'currency'));
    if (UNIT_FIELDS[field] === 'float') return `${this.#format.transform(value, 'number')} ${unit.measure_type}`;
    // Of the select fields only the two descriptions get this far with a text; they hold markup
    // and are shortened.
    return UNIT_FIELDS[field] === 'select' ? this.#firstWords(String(value)) : String(value);
  }

  /** Resolves with the field's new value, or with undefined when the user cancels. */
  async openOptionsByLabelSelect(event: Event, unit: BuildingUnit, field: UnitField): Promise<unknown> {
    if (field === 'features') return this.#openFeaturesModal(unit);
    // The editor's result is an object, from which the edited field is taken. The optional access
    // keeps a cancelled modal undefined.
    if (field === 'description' || field === 'site_description')
      return (
        await this.#navigation.openModal('PropertyDescriptionEditorComponent', { property: unit, field }, FULL_SCREEN)
      )?.[field];
    // The fields left here besides status are `active` and `site_publish`, which are both yes or
    // no.
    const items: { name: string; reference: unknown }[] = field === 'status' ? STATUSES : YES_NO;
    return (await this.#navigation.openPopover(PopoverItemsComponent, { items }, { event, style: 'popover-default' }))
      ?.reference;
  }

  /** Asks to which units a value of this one is copied. */
  openSelectPopover(event: Event, unit: BuildingUnit): Promise<ReplicateOption | undefined> {
    const text = ({ name }: ReplicateOption): string => this.#texts.getTranslation(name);
    // Each remaining field can limit the copy to units that are alike in it, with this unit's own
    // text as description. They are sorted by translated name, so the order depends on the
    // language.
    const alike = unitFields
      .filter((field) => field !== 'code' && field !== 'features')
      .map((field) => ({ field, name: titleOf(field), description: this.textOf(unit, field) || 'N/A' }))
      .sort((a, b) => text(a).localeCompare(text(b)));
    // Put in front after the sorting, because the modal preselects its first option.
    const items: ReplicateOption[] = [{ name: 'property_unities_all' }, ...alike];
    return this.#navigation.openPopover(
      CheckboxListModalComponent,
      { title: 'property_reply_in', items },
      { event, style: 'select-options-popover' },
    );
  }

  async #openFeaturesModal(unit: BuildingUnit): Promise<unknown> {
    const reading = firstValueFrom(this.#features.getPropertiesFeatures());
    // A failed reading shows a notice and then ends like a cancelled choice, so the unit keeps its
    // features.
    const all = await this.#dialogs.during(reading).catch(() => this.#notices.error('unit_features_error'));
    if (!all) return undefined;
    const features = offeredFor(all, unit.finality, unit.features);
    const chosen = await this.#navigation.openModal(
      'FeaturesComponent',
      { features, featuresSelected: unit.features },
      FORM,
    );
    // Groups the chosen features by category again, the shape that textOf and the comparison of
    // units expect. A cancelled modal stays undefined.
    return chosen && featuresByCategory(features, chosen);
  }

  /** The beginning of a text without its markup. */
  #firstWords(markup: string): string {
    // Only the first 400 characters are parsed, which is plenty for 60 visible ones in ordinary
    // markup. The added space keeps neighbouring blocks apart: `<p>One</p><p>Two</p>` reads "One
    // Two", not "OneTwo".
    const start = markup.slice(0, 400).replaceAll('><', '> <');
    // The cut markup is the key, so long texts with the same beginning share an entry. With ?? an
    // empty result counts as known and isn't parsed again.
    const words = this.#words.get(start) ?? new DOMParser().parseFromString(start, 'text/html').body.textContent;
    this.#words.set(start, words);
    return words.trim().slice(0, 60);
  }
}
