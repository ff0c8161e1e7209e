/*
 * Edits the content of a report draft that the parent shares through the two-way `report`.
 * Handlers replace the draft with a new object, which makes the computed lists and the template
 * follow; only the title goes through a form field of its own. Changes that affect other parts
 * pass through the functions of the draft module: a new source empties the content, and columns
 * and grouping adjust each other. The rest is merged by `change`. The parent has to supply the
 * `structure` that fits the current source.
 */
import { Component, computed, inject, input, model } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { type FieldTree, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, map, of } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { inCase } from '#core/texts/text-case';
import { PipelineGroupService } from '#deals/pipelines/pipeline-group.service';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { type Choice, ChoiceFieldComponent, choicesOf } from '#widgets/forms/choice-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { PickFieldComponent } from '#widgets/forms/pick-field.component';
import { ChosenChipsComponent } from '#widgets/lists/chosen-chips.component';
import { CASH_FLOW, isFinanceSource, type Report, type ReportField, type ReportStructure } from '../report';
import type { ReportFilter } from '../report-filter';
import { fieldKey, sourceKey } from '../report-keys';
import { orderFields } from '../report-order';
import { FilterRowComponent } from './filter-row.component';
import { newFilter, withFields, withGrouping, withSource } from './report-draft';

/**
 * Its empty reference is what the report stores for no grouping and no order, so choosing it
 * clears the setting.
 */
const NONE: Choice = { name: 'none', reference: '' };

/** The title and content of a report: source, columns, filters, grouping and order. */
@Component({
  selector: 'report-wizard-step1',
  imports: [
    ChoiceFieldComponent,
    ChosenChipsComponent,
    FilterRowComponent,
    FormField,
    FormSectionComponent,
    InputFieldComponent,
    PickFieldComponent,
    TranslatePipe,
  ],
  template: `
    @let now = report();
    <form-section>
      <div class="row wide">
        <input-field [label]="'title' | translate" [formField]="title()" />
        <choice-field
          label="source_data"
          [options]="sources()"
          [value]="now.source"
          (valueChange)="setSource($event)"
        />
      </div>
    </form-section>
    <form-section heading="report_fields">
      <div>
        <pick-field
          required
          [label]="'report_columns' | translate"
          [placeholder]="now.fields.length ? '' : ('none' | translate)"
          (pick)="changeReportFields()"
        />
        <chosen-chips [names]="columns()" (removed)="removeField($event)" />
      </div>
    </form-section>
    <form-section heading="filters" action="add" (act)="addFilter()">
      @for (filter of now.filters; track $index) {
        <report-filter-row
          [filter]="filter"
          [structure]="structure()"
          [pipelineGroups]="pipelineGroups()"
          (changed)="setFilters(now.filters.with($index, $event))"
          (removed)="setFilters(now.filters.toSpliced($index, 1))"
        />
      } @empty {
        <p>{{ 'report_no_filters' | translate }}</p>
      }
    </form-section>
    <form-section heading="group_data">
      <div class="row">
        <choice-field
          label="group_by"
          placeholder="group"
          [options]="groups()"
          [value]="now.group_by"
          [otherwise]="now.group_by && keyOf(now.group_by)"
          (valueChange)="setGrouping($event)"
        />
        <choice-field
          label="order_by"
          placeholder="field"
          [options]="ordersBy()"
          [value]="now.order_by"
          [otherwise]="now.order_by && keyOf(now.order_by)"
          (valueChange)="change({ order_by: $event })"
        />
        <choice-field
          label="report_order"
          [options]="orders"
          [value]="now.order"
          (valueChange)="change({ order: $event === 'desc' ? 'desc' : 'asc' })"
        />
      </div>
      @if (isCashFlow()) {
        <p>{{ 'report_cash_flow_hint' | translate }}</p>
      } @else if (now.group_by && !hasFinances()) {
        <p>{{ 'report_grouped_hint' | translate }}</p>
      }
    </form-section>
  `,
  styleUrl: './steps.css',
  styles: `
    .wide {
      grid-template-columns: repeat(auto-fit, minmax(240px, 1fr));
    }
  `,
})
export class ReportWizardStep1Component {
  readonly report = model.required<Report>();
  readonly title = input.required<FieldTree<string>>();
  /**
   * Read only for the names of the sources on offer; everything else comes from `structure`.
   */
  readonly structures = input.required<readonly ReportStructure[]>();
  /** The structure of the report's source. */
  readonly structure = input.required<ReportStructure>();

  readonly #dates = inject(Dates);
  readonly #dialogs = inject(Dialogs);
  readonly #texts = inject(TranslateUtils);
  /**
   * Looks up the source on each call, so computed lists that use it are renewed when the structure
   * changes. As an arrow field it can be passed on without losing `this`.
   */
  protected readonly keyOf = (name: string): string => fieldKey(this.structure().source, name);
  /**
   * Translated in code, because the chips and the dialog for choosing columns receive finished
   * titles.
   */
  readonly #titleOf = ({ name }: ReportField): string =>
    inCase(this.#texts.getTranslation(this.keyOf(name)), 'titlecase');

  protected readonly orders = choicesOf(['asc', 'desc'], (order) => `report_${order}`);
  protected readonly sources = computed(() =>
    choicesOf(
      this.structures().map(({ source }) => source),
      sourceKey,
    ),
  );
  /**
   * Keeps the order of `fields`, since `removeField` uses a chip's position to find its field.
   */
  protected readonly columns = computed(() => this.report().fields.map(this.#titleOf));
  /**
   * The entry for no grouping is offered only while there is a grouping to remove. The order below
   * follows the same rule.
   */
  protected readonly groups = computed(() => [
    ...(this.report().group_by ? [NONE] : []),
    ...choicesOf(
      this.structure().groups.map(({ name }) => name),
      this.keyOf,
    ),
  ]);
  /**
   * Built from the fields of the structure, not from the chosen columns, so a report can be
   * ordered by a field that isn't one of its columns.
   */
  protected readonly ordersBy = computed(() => {
    const { source, fields } = this.structure();
    return [...(this.report().order_by ? [NONE] : []), ...choicesOf(orderFields(source, fields), this.keyOf)];
  });
  protected readonly isCashFlow = computed(() => this.report().group_by === CASH_FLOW);
  /** Groups of these sources show their records with the chosen columns at once. */
  protected readonly hasFinances = computed(() => isFinanceSource(this.report().source));
  /**
   * Empty until the groups arrive. Only an explicit false hides a group, so one without
   * `has_permission` stays. References become texts because filters store their values as texts. A
   * failed request gives an empty list; without `catchError` the error would be thrown wherever
   * the signal is read, while now a filter row can still show its saved label.
   */
  protected readonly pipelineGroups = toSignal(
    inject(PipelineGroupService)
      .getPipelineGroups()
      .pipe(
        map((groups) =>
          groups
            .filter(({ has_permission }) => has_permission !== false)
            .map(({ name, db_id }): Choice => ({ name, reference: String(db_id) })),
        ),
        catchError(() => of([])),
      ),
    { initialValue: [] },
  );

  /**
   * Columns, filters, grouping and order are emptied, as their names belong to the old source.
   */
  protected setSource(source: string): void {
    this.report.update((report) => withSource(report, source));
  }

  /** New columns follow those that the report has. */
  protected async changeReportFields(): Promise<void> {
    const choices = this.structure().fields.map((field) => ({ value: field.name, name: this.#titleOf(field) }));
    const before = this.report().fields.map(({ name }) => name);
    // A falsy result leaves the report as it is. An empty list is truthy and removes all columns.
    const chosen = await this.#dialogs.chooseSeveral({ title: 'report_fields' }, choices, before);
    // Columns that remain keep their places, and the set drops their second mention. With the
    // columns b, a and the choice a, c, b, the filter gives b, a and the result is b, a, c.
    if (chosen) this.#setFields([...new Set([...before.filter((name) => chosen.includes(name)), ...chosen])]);
  }

  /**
   * Works by position on a copy. Going through `#setFields` also clears the grouping if the
   * removed column was the one that grouped.
   */
  protected removeField(index: number): void {
    this.#setFields(
      this.report()
        .fields.toSpliced(index, 1)
        .map(({ name }) => name),
    );
  }

  /**
   * The single way to change columns here, so that the grouping is checked each time. Names
   * unknown to the structure are dropped.
   */
  #setFields(names: readonly string[]): void {
    this.report.update((report) => withFields(report, this.structure(), names));
  }

  /**
   * May add a column: grouping by category with only contact chosen leaves the columns contact,
   * category. The empty name of the entry for none matches no field and adds nothing.
   */
  protected setGrouping(name: string): void {
    this.report.update((report) => withGrouping(report, this.structure(), name));
  }

  /**
   * Needs a structure with at least one filter, as the new row starts with the first definition
   * and its defaults.
   */
  protected addFilter(): void {
    this.setFilters([...this.report().filters, newFilter(this.structure().filters[0]!, this.#dates.today())]);
  }

  /**
   * Takes the whole list. The template passes copies made by `with` and `toSpliced`, so the
   * current list stays untouched. Rows are tracked by position: after a removal the later filters
   * move into existing rows, which works because a row keeps no state of its own.
   */
  protected setFilters(filters: ReportFilter[]): void {
    this.change({ filters });
  }

  /**
   * Merges without adjusting anything else. Source, columns and grouping depend on each other and
   * must go through their own methods instead.
   */
  protected change(changes: Partial<Report>): void {
    this.report.update((report) => ({ ...report, ...changes }));
  }
}
