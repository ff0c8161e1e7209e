/*
 * Shows an analysis status as its translated name, on a host element that carries the raw status
 * as a class, plus `paid` or `waiting` for two of them.
 */
import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { AnalysisStatus } from '../analysis';

@Component({
  selector: 'analysis-status',
  imports: [TranslatePipe],
  template: `{{ status() | translate }}`,
  styleUrl: '../../widgets/display/status-pill.css',
  host: {
    '[class]': 'status()',
    '[class.paid]': 'status() === "analysis_done"',
    '[class.waiting]': 'status() === "waiting_analysis"',
  },
})
export class AnalysisStatusComponent {
  readonly status = input.required<AnalysisStatus>();
}
