/*
 * Runs anticipateLastInvoice against a fake server that keeps one contract, and checks that the
 * installment is counted exactly once per saved invoice, whatever happens to the replies.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { type Contract, fillContract } from '../contract';
import { ContractInvoicing } from './contract-invoicing';
import type { OpenedContract } from './opened-contract';

/**
 * 'taken' stores and confirms, 'refused' does neither, 'lost' stores but rejects.
 */
type Answer = 'taken' | 'refused' | 'lost';

it.each<[string, object | undefined, Answer[], number]>([
  ['counts nothing when the form is left', undefined, [], 3],
  ['counts the saved invoice', {}, ['taken'], 4],
  ['tries again after a refusal', {}, ['refused', 'taken'], 4],
  ['counts once where only the answer was lost', {}, ['lost', 'taken'], 4],
])('anticipating the last invoice %s', async (_, invoice, answers, installment) => {
  let stored = fillContract({ code: '7', current_installment: 3 });
  const opened = {
    contract: signal(stored),
    // Reads the variable at each call, so a retry after 'lost' finds 4 instead of 3 and sends
    // nothing. The 'taken' left in that case would turn a second sending into 5.
    current: () => Promise.resolve(stored),
    readAgain: () => undefined,
    save: (sent: Contract) => {
      const answer = answers.shift();
      if (answer !== 'refused' && sent.next_invoice === 'anticipate_invoice')
        stored = { ...stored, current_installment: stored.current_installment + 1 };
      return answer === 'taken' ? Promise.resolve() : Promise.reject(new Error(answer));
    },
  };
  // The confirmed dialog means "try again" each time. The notice stub has no error(), so a run
  // that ends in the outer catch fails the test.
  TestBed.configureTestingModule({
    providers: [
      { provide: Navigation, useValue: { openModal: () => Promise.resolve(invoice) } },
      { provide: Dialogs, useValue: { confirm: () => Promise.resolve(true) } },
      { provide: NoticeService, useValue: { show: () => undefined } },
      { provide: TranslateUtils, useValue: {} },
    ],
  });
  const invoicing = TestBed.runInInjectionContext(() => new ContractInvoicing(opened as unknown as OpenedContract));
  await invoicing.anticipateLastInvoice();
  // The flag must be released in all cases, also when the form is left.
  expect([stored.current_installment, invoicing.generatingLastInvoice()]).toEqual([installment, false]);
});
