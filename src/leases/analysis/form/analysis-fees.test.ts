/*
 * Checks what the fee question does while prices are loading and after they fail to load. The real
 * `AnalysisFees` runs against a stubbed draft, service and dialog. A request is started before
 * each test, and the test answers it by hand through `reply`.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { type AnalysisFeeValues, fillAnalysis } from '../../analysis';
import { AnalysisService } from '../../analysis.service';
import { AnalysisDraft } from './analysis-draft.service';
import { AnalysisFees } from './analysis-fees.service';
import { addSuitor } from './suitors';

const analysis = fillAnalysis({ suitors: addSuitor([], { db_id: '1', type: 'person' }) });
const confirm = vi.fn(() => Promise.resolve(false));
/**
 * Replaced at each price request, so it is the subject of the latest one.
 */
let reply: Subject<AnalysisFeeValues>;
let fees: AnalysisFees;

beforeEach(() => {
  confirm.mockClear();
  TestBed.configureTestingModule({
    providers: [
      AnalysisFees,
      { provide: AnalysisDraft, useValue: { analysis: signal(analysis) } },
      { provide: AnalysisService, useValue: { getAnalysisFeeValues: () => (reply = new Subject()) } },
      { provide: Dialogs, useValue: { confirm } },
    ],
  });
  fees = TestBed.inject(AnalysisFees);
  fees.read();
});

it('waits for prices that are still on their way, and then asks', async () => {
  const answer = fees.analysisValuesConfirmation(analysis);
  reply.next({ value: 30, organization_value: 50 });
  expect(await answer).toBe(false);
  // One person at 30 makes both the single fee and the total 30; the 50 for organizations plays no
  // part.
  const amounts = ['fee_per_suitor', 'total_analysis_value'].map((name) => ({ name, amount: 30 }));
  expect(confirm).toHaveBeenCalledWith(expect.objectContaining({ amounts }));
});

it('saves only drafts and free analyses if the prices fail to load', async () => {
  reply.error(new Error());
  const answer = fees.analysisValuesConfirmation(analysis);
  // The call above found the first request failed and started another before its first `await`, so
  // this error reaches a new subject.
  reply.error(new Error());
  expect(await answer).toBe(false);
  const suitors = [{ ...analysis.suitors[0]!, status: 'analyzed' as const }];
  expect(await fees.analysisValuesConfirmation({ ...analysis, status: 'draft' })).toBe(true);
  expect(await fees.analysisValuesConfirmation({ ...analysis, status: 'reanalyze', suitors })).toBe(true);
  expect(confirm).not.toHaveBeenCalled();
});
