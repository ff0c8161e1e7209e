/*
 * Lists the field definitions of one kind of record at a time, in a card for each group. The
 * selected tab drives the reading, and the groups are derived from its result with missing
 * properties filled in. Adding and editing open the form in a modal, while the options menu
 * changes or deletes a field directly. These actions all go through one `CatalogueActions`, which
 * is given a callback that reads the list again.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { tap } from 'rxjs';
import { hasProperties } from '#core/agency/has-properties';
import { TranslateUtils } from '#core/language/translate-utils';
import { SLIM_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { Reading } from '#core/requests/reading';
import { getAccountType } from '#core/user/current-agency';
import { TabBarComponent } from '#widgets/details/tab-bar.component';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { CatalogueActions } from '#widgets/catalogue/catalogue-actions';
import { CatalogueCardComponent } from '#widgets/catalogue/catalogue-card.component';
import { CatalogueFrameComponent } from '#widgets/catalogue/catalogue-frame.component';
import { CatalogueRowComponent } from '#widgets/catalogue/catalogue-row.component';
import { CustomFieldsService } from '../custom-fields.service';
import { CustomFieldsTab, type FieldDefinition, fillFieldDefinition } from '../field-definition';
import { fieldTypeName } from '../field-rules';
import { CustomFieldFormComponent } from './custom-field-form.component';

/** The built-in and custom fields of each kind of record. */
@Component({
  selector: 'custom-fields-page',
  imports: [
    CatalogueCardComponent,
    CatalogueFrameComponent,
    CatalogueRowComponent,
    ItemEmptyMessageComponent,
    ReadingNoteComponent,
    TabBarComponent,
    TranslateKnownPipe,
  ],
  template: `
    <catalogue-frame cards heading="custom_fields" [adds]="!!read.value()" (add)="edit()">
      <tab-bar [tabs]="tabs" [selected]="currentTab()" (selectedChange)="changeTab($event)" />
      @for (group of groups(); track currentTab() + group.name) {
        <catalogue-card [heading]="group.name | translateKnown">
          @for (field of group.fields; track field.db_id) {
            <catalogue-row
              [name]="field.name | translateKnown"
              [more]="describe(field)"
              [mark]="field.default ? 'catalogue_default' : ''"
              [active]="field.active"
              (edit)="edit(field)"
              (options)="showOptions($event, field)"
            />
          }
        </catalogue-card>
      } @empty {
        @if (read.value()) {
          <item-empty-message icon="text_fields" message="custom_fields_none" />
        } @else {
          <reading-note [failure]="read.failure() ? 'list_load_error' : ''" (again)="read.again()" />
        }
      }
    </catalogue-frame>
  `,
})
export class CustomFieldsPage {
  readonly #service = inject(CustomFieldsService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  /**
   * `read` is initialised further down, so it may only be used inside the callback, not while this
   * field is being set up.
   */
  readonly #actions = new CatalogueActions(() => this.read.again());

  /**
   * Worked out once when the page is created. The properties tab is left out for account types
   * that have no properties.
   */
  protected readonly tabs = Object.values(CustomFieldsTab)
    .filter((tab) => tab !== CustomFieldsTab.properties || hasProperties(getAccountType()))
    .map((tab) => ({ value: tab, name: tab }));
  protected readonly currentTab = signal<CustomFieldsTab>(CustomFieldsTab.deals_and_cards);
  /**
   * The signal is passed itself, not its value, and the loader receives the tab as its argument.
   * `tap` shows a notice but lets the error through, so the reading can still report the failure
   * in place of the list.
   */
  protected readonly read = new Reading(
    (tab) => this.#service.getFields(tab).pipe(tap({ error: () => this.#notices.error('list_load_error') })),
    this.currentTab,
  );
  /**
   * Each group arrives as nested rows, which are flattened into one list. Groups without fields
   * are dropped, so a result with only empty groups shows the empty message.
   */
  protected readonly groups = computed(() =>
    Object.entries(this.read.value() ?? {})
      .map(([name, rows]) => ({
        name,
        fields: rows.flat().map((field) => fillFieldDefinition(field, this.currentTab())),
      }))
      .filter(({ fields }) => fields.length),
  );

  /**
   * The cast holds because the tab bar is given only values from `tabs`, which come from
   * `CustomFieldsTab`.
   */
  protected changeTab(tab: string): void {
    this.currentTab.set(tab as CustomFieldsTab);
  }

  /**
   * Builds the row's second line from the type, the required mark and the pipeline groups. A
   * required custom field in Sales and Rentals gives "type · required · Sales, Rentals", with the
   * first two translated. Built-in fields leave out the type, as the row already marks them as
   * default.
   */
  protected describe({ configuration, required, pipelines_groups, default: builtIn }: FieldDefinition): string {
    const keys = [builtIn ? '' : (fieldTypeName(configuration) ?? ''), required ? 'required' : ''];
    const pipelines = pipelines_groups.map(({ name }) => name).join(', ');
    // Empty texts are removed before joining, so that no separator is left without text beside it.
    return [...keys.map((key) => this.#texts.getTranslation(key)), pipelines].filter(Boolean).join(' · ');
  }

  /**
   * Without a field the form creates one. The groups go along because the form derives a new
   * position from them: if the highest in the group is 4, the new field gets 5.
   */
  protected edit(customField?: FieldDefinition): Promise<void> {
    const params = { customField, currentTab: this.currentTab(), groups: this.read.value() };
    return this.#actions.after(this.#navigation.openModal(CustomFieldFormComponent, params, SLIM_FORM));
  }

  protected showOptions(event: Event, field: FieldDefinition): Promise<void> {
    // Remembered when the menu opens, so an action chosen later still applies to the tab that the
    // field came from.
    const tab = this.currentTab();
    return this.#actions.showOptions(event, {
      name: this.#texts.translateKnown(field.name),
      active: field.active,
      edit: () => this.edit(field),
      // Sends the untranslated field with one property changed, together with the field as it was.
      // The translated name above is only for display.
      setActive: (active) => this.#service.updateField({ ...field, active }, field, tab),
      remove: !field.default && (() => this.#service.deleteField(field, tab)),
      question: 'custom_field_delete_question',
    });
  }
}
