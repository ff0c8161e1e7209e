/*
 * Drives `noticeComplaints` through two signals and counts the notices that each step raises. The
 * spy still calls the real service, so the list of open notices can be checked too. The steps
 * share state and depend on their order.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { NoticeService } from '#core/notices/notice.service';
import { noticeComplaints } from './notice-complaints';

it('notices a complaint once after each attempt, and not while the user types, until nothing is wrong', () => {
  const text = signal('');
  const saving = signal(false);
  const notices = TestBed.inject(NoticeService);
  const error = vi.spyOn(notices, 'error');
  const attempt = TestBed.runInInjectionContext(() => noticeComplaints(() => ({ text: text(), count: 1 }), saving));
  const noticed = (work: () => void): number => {
    error.mockClear();
    work();
    TestBed.tick();
    return error.mock.calls.length;
  };
  // The tick in the middle lets the effect see the empty text; without it, the text would seem
  // unchanged.
  const type = (): void => {
    text.set('');
    TestBed.tick();
    text.set('form_fault');
  };

  expect(noticed(() => text.set('form_fault'))).toBe(1);
  expect(noticed(type)).toBe(0);
  expect(noticed(attempt)).toBe(1);
  expect(noticed(() => saving.set(true))).toBe(0);
  expect(notices.notices()).toEqual([]);
  expect(noticed(() => saving.set(false))).toBe(1);
  expect(notices.notices()).toHaveLength(1);
  expect(noticed(() => text.set(''))).toBe(0);
  expect(notices.notices()).toEqual([]);
});
