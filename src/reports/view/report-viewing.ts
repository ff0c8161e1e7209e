import { computed, effect, inject, Injectable, linkedSignal, type Signal, signal, untracked } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { ParametersService } from '#core/agency/parameters.service';
import { Dates } from '#core/dates/dates.service';
import { NoticeService } from '#core/notices/notice.service';
import { RequestError } from '#core/requests/request-error';
import { commonRefusals } from '#core/requests/server-refusals';
import { PipelineGroupService } from '#deals/pipelines/pipeline-group.service';
import type { ReportView } from '../report-view';
import { ReportsService } from '../reports.service';
import {
  clearedChoices,
  firstChoices,
  hasPipelines,
  questionOf,
  type ReportBasis,
  toReportQuery,
} from './report-question';

/** Readers of a shared report see amounts in the currency of the report's agency. */
@Injectable()
export class ReportCurrency extends ParametersService {
  readonly ofLink = signal<string | undefined>(undefined);

  override getCurrencyCode(): string {
    return this.ofLink() ?? super.getCurrencyCode();
  }
}

export interface OpenedReport {
  reportId: string;
  token: string | null;
  /** The parts of the report that the opening screen already has. */
  basis?: ReportBasis | undefined;
}

/** The viewer's choices and the result for the latest of them. Create it in an injection context. */
export class ReportViewing {
  readonly #service = inject(ReportsService);
  readonly #pipelines = inject(PipelineGroupService);
  readonly #dates = inject(Dates);
  readonly #opened: Signal<OpenedReport>;

  readonly #outline = rxResource({
    params: () => this.#opened(),
    stream: ({ params }) => this.#service.getReportOutline(params.reportId, params.token),
  });
  readonly outline = computed(() => (this.#outline.hasValue() ? this.#outline.value() : undefined));
  /** Services may know no outlines. Such a report opens with this month, and its first result names the source. */
  readonly #saved = computed(
    (): ReportBasis | undefined =>
      this.#opened().basis ?? this.outline() ?? (this.#outline.error() ? { source: '', filters: [] } : undefined),
  );
  /** The source of the latest result. */
  readonly #source = signal<string | undefined>(undefined);
  readonly basis = computed(() => {
    const saved = this.#saved();
    return saved && { ...saved, source: this.#source() ?? saved.source };
  });
  readonly choices = linkedSignal({
    source: this.#saved,
    computation: (basis) =>
      basis &&
      firstChoices(
        basis,
        untracked(() => this.#dates.today()),
      ),
  });
  readonly question = computed(() => this.choices() && questionOf(this.basis()!.source, this.choices()!));
  readonly #query = computed(() => this.question() && toReportQuery(this.question()!));

  readonly #result = rxResource({
    params: () => (this.#query() ? { ...this.#opened(), query: this.#query()! } : undefined),
    stream: ({ params }) => this.#service.getReportView(params.reportId, params.token, params.query),
  });
  readonly loading = computed(() => this.#result.isLoading() || !this.basis());
  /** The translation key of the message after a failed read. */
  readonly failure = computed(() => {
    const error = this.#result.error();
    return error && !this.loading() ? failureOf(error, !!this.#opened().token) : '';
  });
  /** Stays while the next result is read, and if that fails. Null when there is nothing to show. */
  readonly report = linkedSignal<ReportView | null | undefined, ReportView | null | undefined>({
    source: () => (this.#result.hasValue() ? this.#result.value() : undefined),
    computation: (result, before) => (result === undefined ? before?.value : result),
  });
  /** Read again with each result on deals. */
  readonly #groups = rxResource({
    params: () => (!this.#opened().token && hasPipelines(this.basis()?.source ?? '')) || undefined,
    stream: () => this.#pipelines.getPipelineGroups(true),
  });
  readonly pipelineGroups = computed(() => (this.#groups.hasValue() ? this.#groups.value() : []));
  /** Whether it is known what users can do with the report. */
  readonly isRead = computed(
    () => (this.report() !== undefined || !!this.failure()) && (!!this.outline() || !!this.#outline.error()),
  );

  constructor(opened: Signal<OpenedReport>) {
    this.#opened = opened;
    const [notices, currency] = [inject(NoticeService), inject(ReportCurrency)];
    effect(() => currency.ofLink.set(this.outline()?.currency));
    effect(() => {
      const source = this.report()?.source;
      if (source) this.#source.set(source);
      if (source === 'deal') untracked(() => this.#groups.reload());
    });
    effect(() => {
      const failure = this.failure();
      untracked(() => {
        if (failure) notices.error(failure === 'not_permitted' ? failure : 'error_on_get_report');
      });
    });
  }

  clear(): void {
    const cleared = clearedChoices(this.basis()!, this.#dates.today());
    this.choices.update((choices) => ({ ...cleared, segment: choices!.segment }));
  }

  reload(): void {
    if (this.#outline.error()) this.#outline.reload();
    this.#result.reload();
  }
}

function failureOf(error: unknown, shared: boolean): string {
  const { status, message } = RequestError.from(error);
  if (status === 404) return shared ? 'report_link_ended' : 'report_not_found';
  return message === commonRefusals.notPermitted ? 'not_permitted' : 'error_on_get_report';
}
