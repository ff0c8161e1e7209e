import { computed, inject, Injectable, signal } from '@angular/core';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { NoticeService } from '#core/notices/notice.service';
import type { AnalysisFeeValues, CfAnalysis } from '../../analysis';
import { AnalysisService } from '../../analysis.service';
import { LatestAnswer } from '#core/requests/latest-answer';
import { AnalysisDraft } from './analysis-draft.service';
import { calculateAnalysisFee, feeLines, isChargeable, isSending } from './analysis-rules';

/** The fee for sending the analysis, and the question whether the user accepts it. */
@Injectable()
export class AnalysisFees {
  readonly #service = inject(AnalysisService);
  readonly #draft = inject(AnalysisDraft);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #prices = signal<AnalysisFeeValues | undefined>(undefined);
  readonly #reading = new LatestAnswer();

  readonly failed = computed(() => !this.#prices() && !this.#reading.pending());
  /** Empty if nothing is charged, or while the prices are unknown. */
  readonly lines = computed(() => {
    const prices = this.#prices();
    return prices ? feeLines(calculateAnalysisFee(this.#draft.analysis().suitors, prices)) : [];
  });

  read(): void {
    this.#reading.ask({ ask: () => this.#service.getAnalysisFeeValues(), take: (prices) => this.#prices.set(prices) });
  }

  /** Resolves with whether the analysis may be saved. The user must have seen and accepted the fee. */
  async analysisValuesConfirmation({ status, suitors }: CfAnalysis): Promise<boolean> {
    if (!isSending(status) || !suitors.some(isChargeable)) return true;
    if (this.failed()) this.read();
    await this.#reading.settled();
    const prices = this.#prices();
    if (!prices) {
      this.#notices.error('analysis_fee_unknown', { duration: 6000 });
      return false;
    }
    const fee = calculateAnalysisFee(suitors, prices);
    const question = { title: 'send_confirmation', message: 'analysis_values_description', amounts: feeLines(fee) };
    return !fee.total || this.#dialogs.confirm({ ...question, style: 'charged-confirmation-alert' });
  }
}
