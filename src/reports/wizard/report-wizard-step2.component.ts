/*
 * Lets the user pick the chart type of a report from a group of radio tiles. The tiles come from
 * chartsOf for the grouping that is passed in, and a translated sentence takes their place when it
 * yields none. A choice is written straight into the two-way bound report, and the template reads
 * the selected tile back from there. The component therefore holds no selection of its own that
 * could differ from the report.
 */
import { Component, computed, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SeparateLineComponent } from '#widgets/display/separate-line.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { CASH_FLOW, type GraphType, type Report, type ReportGroupOption } from '../report';
import { chartsOf } from './report-draft';

/**
 * The Record type demands an entry for each graph type, so a new type doesn't compile until it has
 * an icon here. The template prints the value as text inside the icon element.
 */
const ICONS: Record<GraphType, string> = {
  pizza: 'pie_chart',
  column: 'bar_chart',
  bar: 'align_horizontal_left',
  line: 'show_chart',
  combined: 'stacked_bar_chart',
  bar_and_line: 'waterfall_chart',
};

/** Selects the chart for a report's groups. */
@Component({
  selector: 'report-wizard-step2',
  imports: [FormSectionComponent, SeparateLineComponent, TranslatePipe],
  template: `
    <separate-line />
    <form-section heading="select_chart_type">
      @if (tiles().length) {
        <div class="tiles" role="radiogroup" [attr.aria-label]="'select_chart_type' | translate">
          @for (type of tiles(); track type) {
            @let selected = type === report().graph_type;
            <label [class.selected]="selected">
              <input
                type="radio"
                class="visually-hidden"
                name="graph_type"
                [checked]="selected"
                (change)="setGraphType(type)"
              />
              <i class="icon picture" [class.on-axis]="type === 'column'" aria-hidden="true">{{ icons[type] }}</i>
              {{ type | translate }}
              @if (selected) {
                <i class="icon mark" aria-hidden="true">done</i>
              }
            </label>
          }
        </div>
      } @else {
        <p>{{ instead() | translate }}</p>
      }
    </form-section>
  `,
  styleUrl: './steps.css',
  styles: `
    .tiles {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(120px, 1fr));
      gap: 12px;
    }
    label {
      position: relative;
      display: grid;
      justify-items: center;
      gap: 8px;
      padding: 24px 8px 16px;
      border: 1px solid var(--line);
      border-radius: var(--corner-card);
      font-weight: 550;
      cursor: pointer;
    }
    label:hover,
    .selected {
      background: var(--field);
    }
    .selected {
      border-color: var(--brand);
      box-shadow: inset 0 0 0 1px var(--brand);
    }
    label:has(:focus-visible) {
      outline: 2px solid var(--brand-second);
      outline-offset: 2px;
    }
    .picture {
      color: var(--brand-second);
      font-size: 48px;
    }
    .on-axis {
      background: linear-gradient(currentcolor, currentcolor) no-repeat center 41px / 36px 2px;
    }
    .mark {
      position: absolute;
      inset: 8px 8px auto auto;
      border-radius: 50%;
      background: var(--brand);
      color: var(--on-brand);
      font-size: 18px;
    }
  `,
})
export class ReportWizardStep2Component {
  readonly report = model.required<Report>();
  /** The report's grouping, if it has one. */
  readonly chartTypes = input<ReportGroupOption>();

  /**
   * Templates only see members of the class, so the module constant needs this field.
   */
  protected readonly icons = ICONS;
  protected readonly tiles = computed(() => chartsOf(this.chartTypes()));
  /**
   * Only shown when there are no tiles. A report grouped by cash flow gets its own explanation;
   * other reports, including those without a grouping, get the general one.
   */
  protected readonly instead = computed(() =>
    this.report().group_by === CASH_FLOW ? 'report_chart_of_cash_flow' : 'report_chart_needs_groups',
  );

  protected setGraphType(graph_type: GraphType): void {
    // Builds a new object instead of changing the old one, because a signal only notifies its
    // readers about a new reference. The two-way binding then carries it to the parent.
    this.report.update((report) => ({ ...report, graph_type }));
  }
}
