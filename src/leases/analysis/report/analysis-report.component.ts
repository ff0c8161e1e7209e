/*
 * Renders a finished report, or a waiting message as long as there is none. The assessment arrives
 * as HTML and the recommendation as plain text, which is left out when empty. The scores come from
 * a separate input, so they are matched to the report by the parent, not here. They are shown only
 * together with a report.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SafeHtmlPipe } from '#core/pipes/safe-html.pipe';
import type { CfAnalysisReport, CfAnalysisSuitor } from '../../analysis';

/** The provider's report: assessment, recommendation and the scores of each applicant. */
@Component({
  selector: 'analysis-report',
  imports: [SafeHtmlPipe, TranslatePipe],
  template: `
    <h2>{{ 'analysis_report' | translate }}</h2>
    @if (report(); as answer) {
      <div class="seem" [innerHTML]="answer.seem | safeHtml"></div>
      @if (answer.recommendation) {
        <p class="recommendation">{{ answer.recommendation }}</p>
      }
      <div>
        <h3>{{ 'score' | translate }}</h3>
        @for (one of scored(); track $index) {
          <p class="score">
            FC: <b>{{ one.score_fc }}</b> / Serasa: <b>{{ one.score_serasa }}</b> -
            {{ one.suitor.name || one.suitor.fullname }}
          </p>
        }
      </div>
      @if (answer.simulated) {
        <p class="note">{{ 'analysis_simulated' | translate }}</p>
      }
    } @else {
      <p class="warning"><i class="icon" aria-hidden="true">hourglass_top</i>{{ 'generating_report' | translate }}</p>
    }
  `,
  styleUrl: '../../inputs/blocks.css',
  styles: `
    h2,
    h3,
    p {
      margin: 0;
    }
    h2 {
      font-size: 14px;
      line-height: 24px;
    }
    h3 {
      color: var(--ink-quiet);
      font-size: 12px;
      letter-spacing: 0.04em;
      text-transform: uppercase;
    }
    .seem {
      overflow: auto;
      /* The provider's styles stay inside. */
      contain: paint;
    }
    .seem ::ng-deep > * {
      margin-block: 0 4px;
    }
    .recommendation {
      padding: 10px 12px;
      border-radius: var(--corner);
      background: var(--chip);
      color: var(--brand);
      font-weight: 650;
    }
    .score {
      font-variant-numeric: tabular-nums;
    }
  `,
})
export class AnalysisReportComponent {
  /** Null until the provider has finished. */
  readonly report = input<CfAnalysisReport | null>();
  /**
   * Empty by default; the heading of the scores then stands without lines.
   */
  readonly suitors = input<readonly CfAnalysisSuitor[]>([]);

  /**
   * Keeps applicants with both scores and a `suitor`, whose name the template reads unchecked.
   * Scores of 0 and 640 give a line; null and 640 give none, so no half-filled line appears.
   * `isScore` is declared below the class, which works because a computed signal first runs when
   * it is read, after the module has loaded.
   */
  protected readonly scored = computed(() =>
    this.suitors().filter(({ score_fc, score_serasa, suitor }) => isScore(score_fc) && isScore(score_serasa) && suitor),
  );
}

/** Zero is a valid score. */
const isScore = (score: number | null | undefined): boolean => !!score || score === 0;
