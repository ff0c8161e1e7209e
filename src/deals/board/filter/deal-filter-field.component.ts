/*
 * Lets the user edit one saved deal filter in a dialog. The starting filter comes from the saved
 * one or from the board's criteria, and the user works on a linked copy of it. The form, the check
 * for changes and the save all read that copy, `dealFilterField`, while `#original` stays as the
 * state to compare with. Rows aren't changed in place: `filter-condition` emits a new row, and
 * `changeFilter` swaps it in by index. Saving and deleting both go through `#send`, which either
 * closes the screen with a result or passes the failure to `attempts` and leaves the dialog open.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { form, FormField, pattern, required, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, map, type Observable } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { Screen } from '#core/navigation/screen';
import { differ } from '#core/utils/differ';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import {
  type DealFilter,
  type DealFilterCondition,
  type DealFilterFieldOption,
  fillDealFilter,
  isMandatory,
} from '../../deal-filter';
import { DealService } from '../../deal.service';
import type { PipelineGroup } from '../../pipelines/pipeline';
import { statusName, typeName } from '../board-criteria';
import { FilterConditionComponent, type MandatoryChoices } from './filter-condition.component';
import {
  asSent,
  type BoardConditions,
  conditionOn,
  mandatoryConditions,
  needsValue,
  usersCondition,
} from './saved-filter-rules';
import type { UserItem } from './user-choices';

/**
 * Creates or edits a saved filter. Closes with the filter's key after a change, with true if it was created or deleted,
 * and with false if the user leaves.
 */
@Component({
  selector: 'deal-filter-field',
  imports: [
    FilterConditionComponent,
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    InputFieldComponent,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  template: `
    <form-frame
      [title]="(filterId() ? 'deal_edit_custom_filter' : 'deal_create_custom_filter') | translate"
      [saving]="loading()"
      [faults]="attempts.faults()"
      [failure]="attempts.failure()"
      (save)="save()"
    >
      @if (filterId()) {
        <button
          toolbar
          type="button"
          class="icon-button"
          [attr.aria-label]="'delete' | translate"
          (click)="deleteDealFilter()"
        >
          <i class="icon" aria-hidden="true">delete</i>
        </button>
      }
      <div id="deal-filter-field">
        <form-section>
          <input-field [label]="'name' | translate" [formField]="fields.name" />
        </form-section>
        @for (section of sections; track section.heading) {
          <form-section
            [heading]="section.heading"
            [action]="!section.mandatory && dealFiltersFields().length ? 'add' : ''"
            (act)="addFilter()"
          >
            @for (row of dealFilterField().filters; track $index) {
              @if (isMandatory(row) === section.mandatory) {
                <filter-condition
                  [row]="row"
                  [definitions]="dealFiltersFields()"
                  [mandatory]="defaultFilterValues()"
                  (rowChange)="changeFilter($index, $event)"
                  (removed)="changeFilter($index)"
                />
              }
            }
          </form-section>
        }
        @if (admin()) {
          <form-section>
            <switch-field
              [label]="'private' | translate"
              [description]="'deal_filter_private_hint' | translate"
              [formField]="fields.private"
            />
          </form-section>
        }
      </div>
    </form-frame>
  `,
  styles: `
    #deal-filter-field {
      display: grid;
      gap: 12px;
    }
  `,
})
export class DealFilterFieldComponent {
  readonly dealFilters = input.required<readonly DealFilter[]>();
  readonly dealFiltersFields = input.required<readonly DealFilterFieldOption[]>();
  readonly pipelineGroupSelected = input.required<PipelineGroup>();
  readonly userPopoverItems = input.required<readonly UserItem[]>();
  readonly dealStatusList = input.required<readonly string[]>();
  readonly dealTypeList = input.required<readonly string[]>();
  readonly admin = input(false);
  /** The filter to edit. Without it, a new filter starts with the board's criteria. */
  readonly filterId = input<number>();
  readonly currentFilterParams = input.required<BoardConditions>();
  readonly screen = inject<Screen<boolean | number>>(Screen);

  readonly #service = inject(DealService);
  readonly #dates = inject(Dates);

  protected readonly isMandatory = isMandatory;
  /**
   * The template goes through all rows once per section and shows those whose `isMandatory`
   * matches. `$index` therefore counts in the full array, not within the section, which is what
   * `changeFilter` expects.
   */
  protected readonly sections = [
    { heading: 'custom_filters', mandatory: false },
    { heading: 'mandatory_filters', mandatory: true },
  ];
  /**
   * Keyed by a condition's `field`: `filter-condition` looks up its mandatory row here by that
   * name. A key that doesn't match the row's field would leave the row without fixed choices.
   */
  protected readonly defaultFilterValues = computed((): Record<string, MandatoryChoices> => {
    const oneOf = (keys: readonly string[], name: (key: string) => string): MandatoryChoices => ({
      conditions: ['equal'],
      values: keys.map((reference) => ({ name: name(reference), reference })),
    });
    return {
      type_of_deal: oneOf(this.dealTypeList(), typeName),
      users: {
        conditions: usersCondition(this.dealStatusList().includes('card_win')),
        values: this.userPopoverItems(),
      },
      others: oneOf(this.dealStatusList(), statusName),
    };
  });
  /**
   * Reads the inputs only, so it doesn't follow the user's edits. `structuredClone(undefined)`
   * gives undefined, so without a matching saved filter the `??` builds a new one from the
   * mandatory conditions. For a saved filter, the clone keeps the object in `dealFilters` apart
   * from whatever happens to the copy.
   */
  readonly #original = computed(() => {
    const { db_id, pipeline_type } = this.pipelineGroupSelected();
    const filters = mandatoryConditions(this.currentFilterParams(), pipeline_type, this.userPopoverItems());
    const saved = this.dealFilters().find((filter) => filter.db_id === this.filterId());
    return fillDealFilter(structuredClone(saved) ?? { pipeline_group_id: String(db_id), filters });
  });
  /**
   * Writable copy of `#original`. If an input that `#original` reads changes, the copy starts
   * again from the new value and the edits are dropped.
   */
  protected readonly dealFilterField = linkedSignal(this.#original);
  protected readonly loading = signal(false);
  protected readonly fields = form(this.dealFilterField, (filter) => {
    required(filter.name);
    // A name of three spaces passes `required`, but has no character that matches `\S`, so it is
    // refused here with the same kind of message as an empty one.
    pattern(filter.name, /\S/, { message: 'field_required' });
    // One error for the whole list, not one per row. A 'select' row with the value '' fails, a
    // 'text' row with '' passes, and a row whose condition needs no value is skipped. The number 0
    // counts as a value because the comparison is strict.
    validate(filter.filters, ({ value }) =>
      value().some((row) => needsValue(row) && row.value === '' && row.value_type !== 'text')
        ? { kind: 'required' }
        : undefined,
    );
  });
  /**
   * The second argument is the id of the `div` around the fields in the template, so the two must
   * be changed together.
   */
  protected readonly attempts = new SaveAttempts(this.fields, 'deal-filter-field');

  constructor() {
    // Compares contents with the starting filter. Leaving closes with false, which the filter
    // panel takes as "nothing to do".
    const isChanged = (): boolean => differ(this.#original(), this.dealFilterField());
    keepTyped({ isChanged, isSaving: this.loading, leftWith: () => false });
  }

  protected addFilter(): void {
    // The add button shows only if `dealFiltersFields` has entries, so the first one exists. The
    // new row starts on that field and the user can then choose another.
    const added = conditionOn(this.dealFiltersFields()[0]!, this.#dates.today());
    this.fields.filters().value.update((rows) => [...rows, added]);
  }

  /** Replaces the condition at `index`, or removes it if `row` is missing. */
  protected changeFilter(index: number, row?: DealFilterCondition): void {
    // `with` and `toSpliced` return new arrays, so the signal notices the change and the array in
    // `#original` keeps its rows for the comparison. With three rows, `changeFilter(1)` leaves the
    // first and the third.
    this.fields.filters().value.update((rows) => (row ? rows.with(index, row) : rows.toSpliced(index, 1)));
  }

  protected async save(): Promise<void> {
    if (!this.attempts.check()) return;
    const edited = this.dealFilterField();
    // Converts the rows for the request only. The copy in the form keeps its own rows, so the user
    // can go on editing after a failed save.
    const filter: DealFilter = { ...edited, filters: edited.filters.map(asSent) };
    // Both texts say that the filter wasn't saved.
    if (filter.db_id) await this.#send(this.#service.updateDealFilter(filter), 'deal_filter_create_error');
    else await this.#send(this.#service.createDealFilter(filter).pipe(map(() => true)), 'deal_filter_update_error');
  }

  /**
   * The delete button exists only if `filterId` is set, which the `!` relies on. The answer is
   * mapped to true, so the panel doesn't take it for the key of an edited filter.
   */
  protected deleteDealFilter(): Promise<void> {
    return this.#send(
      this.#service.deleteDealFilter(this.filterId()!).pipe(map(() => true)),
      'deal_filter_delete_error',
    );
  }

  async #send(request: Observable<boolean | number>, failure: string): Promise<void> {
    // A second click during a request ends here, so a filter isn't created twice.
    if (this.loading()) return;
    this.loading.set(true);
    try {
      // `firstValueFrom` also rejects if the request completes without a value, which then counts
      // as a failure. The screen closes before `finally` runs, so `isSaving` still reads true for
      // `keepTyped` at that moment.
      this.screen.close(await firstValueFrom(request));
    } catch {
      this.attempts.refuse(failure);
    } finally {
      this.loading.set(false);
    }
  }
}
