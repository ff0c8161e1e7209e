/*
 * Keeps a working copy of the units next to their stored versions, and derives from the difference
 * what is changed and must be saved. Typing, picking and copying a value pass through one edit
 * step, which also lets the address complement follow the block and number; readjusting prices and
 * sorting change the working copy directly. Saving asks for confirmation, sends only the changed
 * fields through the bulk update modal, and then makes the saved units the new stored versions.
 * Units that failed stay changed, and the screen stays open for them.
 */
import { LowerCasePipe } from '@angular/common';
import { Component, computed, inject, input, linkedSignal, signal, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, map, of } from 'rxjs';
import { ParametersService } from '#core/agency/parameters.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { SyncService } from '#core/offline/sync.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { CellInputComponent } from '#widgets/table/cell-input.component';
import { DataTableComponent } from '#widgets/table/data-table.component';
import { sortRows, type TableCellPlace, type TableColumn } from '#widgets/table/table-columns';
import { TableCellDirective, TableHeadDirective } from '#widgets/table/table-templates';
import { SiteWords } from '../../form/site-texts/site-words.service';
import { PropertyChanges } from '../../list/property-changes.service';
import type { BuildingUnit } from '../../property-answers';
import { AnnualReadjustmentPopoverComponent } from './annual-readjustment-popover.component';
import { PropertiesBulkUpdateComponent } from './properties-bulk-update.component';
import { UnitChoiceComponent } from './unit-choice.component';
import { titleOf, UnitChoices } from './unit-choices.service';
import {
  buildPropertyToSave,
  changedFields,
  isEditable,
  type PriceField,
  readjust,
  replicate,
  UNIT_FIELDS,
  type UnitField,
  unitFields,
  withComplement,
} from './unit-edits';

/**
 * Input masks by the kind of a field. An empty mask also means that the column is aligned to the
 * start instead of the end.
 */
const MASKS = { string: '', float: 'propertyArea', currency: 'currency', int: 'wholeNumber', select: '' };
const WIDTHS = { string: 96, float: 116, currency: 176, int: 100, select: 180 };
const OWN_WIDTHS: Partial<Record<UnitField, number>> = {
  code: 84,
  address_complement: 170,
  status: 160,
  active: 110,
  site_publish: 120,
};
/**
 * Columns that can't be sorted.
 */
const UNSORTED: readonly UnitField[] = ['description', 'site_description', 'site_publish', 'features'];

/** An editable table of a building's units. Closes with true when it has saved any. */
@Component({
  selector: 'property-unities',
  imports: [
    CellInputComponent,
    DataTableComponent,
    ItemEmptyMessageComponent,
    LowerCasePipe,
    PageHeaderComponent,
    TableCellDirective,
    TableHeadDirective,
    TranslatePipe,
    UnitChoiceComponent,
  ],
  templateUrl: './property-unities.component.html',
  styleUrl: './property-unities.component.css',
  providers: [UnitChoices, ValueFormatPipe],
})
export class PropertyUnitiesComponent {
  readonly properties = input.required<readonly BuildingUnit[]>();
  readonly screen = inject<Screen<boolean>>(Screen);

  readonly #choices = inject(UnitChoices);
  readonly #texts = inject(TranslateUtils);
  readonly #siteWords = inject(SiteWords);
  readonly #changes = inject(PropertyChanges);
  readonly #sync = inject(SyncService);
  readonly #dialogs = inject(Dialogs);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  /**
   * Stays true once a save has stored at least one unit, so that leaving after a partly failed
   * save still closes with true.
   */
  #savedSome = false;

  protected readonly isEditable = isEditable;
  /**
   * The status column gets its translated text as its value; the other columns have no value
   * function of their own.
   */
  protected readonly labels = unitFields.map((name): TableColumn<BuildingUnit> => ({
    name,
    title: titleOf(name),
    width: OWN_WIDTHS[name] ?? WIDTHS[UNIT_FIELDS[name]],
    align: MASKS[UNIT_FIELDS[name]] ? 'end' : 'start',
    ...(name === 'status' && { value: (unit) => this.#choices.textOf(unit, name) }),
  }));
  /**
   * What a cell needs to know about its column, built once per field instead of once per cell.
   * `chosen` marks the fields whose values come from a picker instead of being typed.
   */
  protected readonly cells = Object.fromEntries(
    unitFields.map((field) => [
      field,
      {
        field,
        title: this.#texts.getTranslation(titleOf(field)),
        chosen: UNIT_FIELDS[field] === 'select',
        mask: MASKS[UNIT_FIELDS[field]],
      },
    ]),
  );
  /**
   * Setting this also renews the #entered snapshot, which the address complement is derived from.
   */
  protected readonly chosenCell = signal<TableCellPlace | undefined>(undefined);

  /**
   * The working copy in the order shown. A new input value replaces it, together with all edits.
   */
  protected readonly currentProperties = linkedSignal(this.properties);
  /** The stored units by their keys. */
  readonly #oldProperties = linkedSignal(() => new Map(this.properties().map((unit) => [unit.db_id, unit])));
  /** The units when the user chose the cell, by their keys. */
  readonly #entered = linkedSignal({
    source: this.chosenCell,
    // Untracked, so that only choosing a cell renews the snapshot. If edits renewed it too, the
    // second change in a cell would be compared with the result of the first, and no longer with
    // the unit as the user found it.
    computation: () => new Map(untracked(this.currentProperties).map((unit) => [unit.db_id, unit])),
  });
  /** Every second unit, which is shaded. */
  readonly #odd = computed(() => new Set(this.currentProperties().filter((_, index) => index % 2)));
  /**
   * Units are looked up by object identity. That works because each edit makes a new array, from
   * which the set is built again.
   */
  protected readonly shade = computed(() => {
    const odd = this.#odd();
    return (unit: BuildingUnit): string => (odd.has(unit) ? 'odd' : '');
  });
  /** The direction of the last sorting, which all columns show. */
  protected readonly orderOption = signal<'ASC' | 'DESC'>('DESC');
  /** Whether users type the codes of properties, because the agency doesn't have automatic ones. */
  protected readonly typesCodes = toSignal(
    inject(ParametersService)
      .getParameters()
      .pipe(
        map(({ codes }) => !codes?.find(({ code_type }) => code_type === 'property')?.auto_generate),
        catchError(() => of(false)),
      ),
    { initialValue: false },
  );
  /** The changed fields by the key of the unit. */
  protected readonly changed = computed(() => {
    // Values are compared, not the fact of an edit: a price changed from 1000 to 1100 and back to
    // 1000 leaves no entry. Units that were never edited are still the stored objects, which
    // changedFields answers without comparing fields.
    const old = this.#oldProperties();
    const all = this.currentProperties().map(
      (unit) => [unit.db_id, changedFields(unit, old.get(unit.db_id)!)] as const,
    );
    return new Map(all.filter(([, fields]) => fields.length));
  });
  /** Why units weren't saved, by their keys. */
  protected readonly failed = signal<ReadonlyMap<string, string>>(new Map());

  constructor() {
    // A former partial save is reported as true; otherwise the value is undefined, not false.
    keepTyped({ isChanged: () => this.changed().size > 0, leftWith: () => this.#savedSome || undefined });
  }

  protected isSortable(name: string): boolean {
    return !UNSORTED.includes(name as UnitField);
  }

  /**
   * One direction serves all columns and flips at each call, also when another column is chosen.
   * It starts as DESC, so the first sorting is ascending. The working copy itself is reordered,
   * and later edits don't sort it again.
   */
  protected sortTable(name: string): void {
    this.orderOption.update((order) => (order === 'ASC' ? 'DESC' : 'ASC'));
    const column = this.labels.find((label) => label.name === name)!;
    const direction = this.orderOption() === 'ASC' ? 'asc' : 'desc';
    this.currentProperties.update((units) => sortRows(units, column, direction));
  }

  /**
   * Takes only the key from the given unit and spreads the current one, so that an object from
   * before other edits can't undo them. The other units keep their identity.
   */
  protected inputChanged({ db_id }: BuildingUnit, field: UnitField, value: unknown): void {
    this.#edit((units) => units.map((unit) => (unit.db_id === db_id ? { ...unit, [field]: value } : unit)));
  }

  protected async openOptionsByLabelSelect(event: Event, unit: BuildingUnit, field: UnitField): Promise<void> {
    // Safari doesn't focus a clicked button.
    this.chosenCell.set({ key: unit.db_id, column: field });
    // Undefined means cancelled. False is a real answer, such as "no" for `active`, so the value
    // mustn't be tested for truthiness.
    const value = await this.#choices.openOptionsByLabelSelect(event, unit, field);
    if (value !== undefined) this.inputChanged(unit, field, value);
  }

  /**
   * Copies the value that the unit had when the popover opened. An option without a field, such as
   * the one for all units, reaches every editable unit; no option changes nothing.
   */
  protected async openSelectPopover(event: Event, unit: BuildingUnit, field: UnitField): Promise<void> {
    const option = await this.#choices.openSelectPopover(event, unit);
    if (option) this.#edit((units) => replicate(units, unit, field, option.field));
  }

  /**
   * Goes past #edit, since a new price never touches the block or number that the complement
   * follows.
   */
  protected async showPopoverReadjustment(event: Event, labelName: PriceField): Promise<void> {
    const options = { event, style: 'select-options-popover' };
    const percent = await this.#navigation.openPopover(AnnualReadjustmentPopoverComponent, { labelName }, options);
    if (percent) this.currentProperties.update((units) => readjust(units, labelName, percent));
  }

  /**
   * The function must return the units in the same order and number, because each result is
   * matched with its former version by index. Only a unit whose block or number differs from that
   * version gets a new complement.
   */
  #edit(change: (units: readonly BuildingUnit[]) => BuildingUnit[]): void {
    // Must be read before the working copy changes: a linked signal is computed when read, so a
    // later first read would take the edit into the snapshot.
    const entered = this.#entered();
    this.currentProperties.update((units) =>
      change(units).map((unit, i) => withComplement(unit, units[i]!, entered.get(unit.db_id)!)),
    );
  }

  /**
   * Without changes there is nothing to confirm, and the screen closes at once, with true if an
   * earlier attempt saved something.
   */
  protected async saveUnities(): Promise<void> {
    const property_count = this.changed().size;
    if (!property_count) return this.screen.close(this.#savedSome || undefined);
    const question = { title: 'attention_with_exclamation', message: 'property_reply_save_unities' };
    if (await this.#dialogs.confirm({ ...question, params: { property_count } })) await this.#showPopoverSaveUnities();
  }

  /** Saves the changed units. Those that fail keep their changes, so that the user can try again. */
  async #showPopoverSaveUnities(): Promise<void> {
    // Both are held from before the modal opens, since the steps after it need the units as they
    // were sent and the versions they were compared with.
    const [units, old] = [this.currentProperties(), this.#oldProperties()];
    // Only changed units get the site texts. Later spreads win, so a missing text that is filled
    // in replaces the one from followPrice and the unit's own.
    const edited = units.map((unit) =>
      this.changed().has(unit.db_id)
        ? {
            ...unit,
            ...this.#siteWords.followPrice(old.get(unit.db_id)!, unit),
            // New units have no title and summary yet.
            ...(unit.site_publish && this.#siteWords.missing(unit)),
          }
        : unit,
    );
    // Compared with the stored version, so the texts added above are sent as well when they count
    // as changed.
    const properties = edited.flatMap((unit) =>
      this.changed().has(unit.db_id) ? buildPropertyToSave(unit, old.get(unit.db_id)!) : [],
    );
    const options = { style: 'modal-question', closeOnOutside: false };
    const failed = await this.#navigation.openModal(PropertiesBulkUpdateComponent, { properties }, options);
    // A finished save gives a map, even if it is empty. Without one the result isn't known, and
    // all edits stay.
    if (!failed) return;
    this.failed.set(failed);
    // Failed units go back to the user's own edits without the added site texts, which the next
    // attempt works out again.
    this.currentProperties.set(units.map((unit, i) => (failed.has(unit.db_id) ? unit : edited[i]!)));
    // A saved unit becomes its own stored version and so leaves `changed`. A failed one keeps the
    // old version and is sent again next time.
    this.#oldProperties.set(
      new Map(edited.map((unit) => [unit.db_id, failed.has(unit.db_id) ? old.get(unit.db_id)! : unit])),
    );
    // With 3 units sent and 1 failed, 1 < 3 sets the flag. If all 3 fail, it keeps the value from
    // earlier attempts.
    this.#savedSome ||= failed.size < properties.length;
    this.#sync.dataSync();
    this.#changes.tell();
    // The first failure speaks for all in the notice; `failed` holds the reason for each unit.
    // Returning here keeps the screen open.
    const [reason] = failed.values();
    if (reason) return this.#notices.error(reason);
    this.#notices.show('property_unities_saved');
    this.screen.close(true);
  }
}
