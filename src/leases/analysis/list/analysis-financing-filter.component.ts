import { Component, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import type { AnalysisFilter } from '../../analysis';

/** Without "send_to_analysis" and "reanalyze": the server replaces these at once. */
const CHOICES = [
  { kind: 'type', values: ['all', 'fc_analise'] },
  { kind: 'status', values: ['all', 'draft', 'waiting_analysis', 'analysis_done'] },
] as const;

/** Filters the list of analyses. Closes with a changed copy of the filter. */
@Component({
  selector: 'analysis-financing-filter',
  imports: [TranslatePipe],
  template: `
    <form (submit)="$event.preventDefault(); filterAnalysis()">
      <h2 class="visually-hidden">{{ 'filter' | translate }}</h2>
      @for (group of choices; track group.kind) {
        <fieldset>
          <legend>{{ group.kind | translate }}</legend>
          @for (value of group.values; track value) {
            @let chosen = filter()[group.kind] === value;
            <label [class.type-selected]="chosen">
              <input
                type="radio"
                [name]="group.kind"
                [checked]="chosen"
                (change)="updateFilterParams(group.kind, value)"
              />
              {{ value | translate }}
            </label>
          }
        </fieldset>
      }
      <button class="button main">{{ 'apply' | translate }}</button>
    </form>
  `,
  styles: `
    form {
      display: grid;
      inline-size: 260px;
    }
    fieldset {
      margin: 0;
      padding: 0 0 6px;
      border: 0;
      border-block-end: 1px solid var(--line);
    }
    legend {
      padding: 12px 16px 4px;
      color: var(--ink-quiet);
      font-size: 12px;
    }
    label {
      display: flex;
      align-items: center;
      gap: 10px;
      min-block-size: var(--button);
      padding-inline: 16px;
      cursor: pointer;
    }
    label:hover {
      background: var(--field);
    }
    .type-selected {
      font-weight: 550;
    }
    .button {
      margin: 12px 16px;
    }
  `,
})
export class AnalysisFinancingFilterComponent {
  readonly filterParams = input<Partial<AnalysisFilter>>({});
  readonly screen = inject<Screen<AnalysisFilter>>(Screen);

  protected readonly choices = CHOICES;
  protected readonly filter = linkedSignal((): AnalysisFilter => ({
    type: 'all',
    status: 'all',
    ...this.filterParams(),
  }));

  protected updateFilterParams(kind: 'type' | 'status', value: string): void {
    this.filter.update((filter) => ({ ...filter, [kind]: value }));
  }

  protected filterAnalysis(): void {
    this.screen.close(this.filter());
  }
}
