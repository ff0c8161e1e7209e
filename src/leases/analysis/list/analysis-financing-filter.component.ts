/*
 * Lets the user pick a type and a status in a popover and hands the result back through
 * `Screen.close`. Choices collect in a local signal, so the opener sees nothing until the form is
 * submitted.
 */
import { Component, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import type { RadioOption } from '#widgets/fields/radio-group.component';
import { FilterChoiceComponent } from '#widgets/list-pane/filter-choice.component';
import type { AnalysisFilter } from '../../analysis';

const optionsOf = (...values: string[]): RadioOption<string>[] => values.map((value) => ({ name: value, value }));

/** Without "send_to_analysis" and "reanalyze": the server replaces these at once. */
const CHOICES = [
  { kind: 'type', options: optionsOf('all', 'fc_analise') },
  { kind: 'status', options: optionsOf('all', 'draft', 'waiting_analysis', 'analysis_done') },
] as const;

/** Filters the list of analyses. Closes with a changed copy of the filter. */
@Component({
  selector: 'analysis-financing-filter',
  imports: [FilterChoiceComponent, TranslatePipe],
  template: `
    <form (submit)="$event.preventDefault(); filterAnalysis()">
      <h2 class="visually-hidden">{{ 'filter' | translate }}</h2>
      @for (group of choices; track group.kind) {
        <filter-choice
          [label]="group.kind | translate"
          [options]="group.options"
          [value]="filter()[group.kind]"
          (chosen)="updateFilterParams(group.kind, $event)"
        />
      }
      <button class="button main">{{ 'apply' | translate }}</button>
    </form>
  `,
  styles: `
    form {
      display: grid;
      gap: 12px;
      inline-size: 260px;
      padding: 16px;
    }
  `,
})
export class AnalysisFinancingFilterComponent {
  readonly filterParams = input<Partial<AnalysisFilter>>({});
  readonly screen = inject<Screen<AnalysisFilter>>(Screen);

  protected readonly choices = CHOICES;
  /**
   * Starts again from the input whenever that changes, and can be edited in between. Given values
   * replace the 'all' defaults, and keys without a control here, such as `order_by`, pass through
   * to the result.
   */
  protected readonly filter = linkedSignal((): AnalysisFilter => ({
    type: 'all',
    status: 'all',
    ...this.filterParams(),
  }));

  protected updateFilterParams(kind: 'type' | 'status', value: string): void {
    // A new object is needed, since a signal doesn't notify when it gets the same reference back.
    this.filter.update((filter) => ({ ...filter, [kind]: value }));
  }

  protected filterAnalysis(): void {
    // Runs on submit, so Enter and the button both apply the filter. The template prevents the
    // browser's own submit, which would reload the page.
    this.screen.close(this.filter());
  }
}
