/*
 * Stacks the name of an analysis over its status and creation date, and places the projected
 * content at the end of the row. The host and its text block both set `min-inline-size: 0`, so a
 * long name can shrink instead of pushing that content out.
 */
import { Component, input } from '@angular/core';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import type { CfAnalysis } from '../../analysis';
import { AnalysisStatusComponent } from '../analysis-status.component';

/** A row of the list on phones. The content is its menu button. */
@Component({
  selector: 'analysis-item-mobile',
  imports: [AnalysisStatusComponent, ListTextComponent, ValueFormatPipe],
  template: `
    @let analysis = analysisItem();
    <div>
      <list-text [main]="analysis.name" />
      <p>
        <analysis-status [status]="analysis.status" />
        {{ analysis.created_at | valueFormat: 'date' }}
      </p>
    </div>
    <ng-content />
  `,
  styles: `
    :host {
      display: flex;
      flex: 1;
      align-items: center;
      gap: 8px;
      min-inline-size: 0;
      margin-inline-end: -8px;
    }
    div {
      flex: 1;
      min-inline-size: 0;
    }
    p {
      display: flex;
      align-items: center;
      gap: 8px;
      margin: 2px 0 0;
      color: var(--ink-second);
      font-size: 14px;
    }
  `,
})
export class AnalysisItemMobileComponent {
  /**
   * The template reads its fields without a null check, so a caller has to bind a loaded analysis.
   */
  readonly analysisItem = input.required<CfAnalysis>();
}
