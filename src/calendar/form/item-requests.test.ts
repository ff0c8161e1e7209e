/*
 * Checks which questions `ItemRequests.update` asks for four kinds of change to a recurring visit
 * that notifies by email. The stubbed dialogs note each question and answer it at once, and the
 * stubbed calendar service captures the update. The test then compares the questions, in order,
 * with the arguments that were sent.
 */
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { ContactsService } from '#contacts/contacts.service';
import { Dates } from '#core/dates/dates.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { type CalendarItem, fillCalendarItem } from '../calendar-item';
import { CalendarService } from '../calendar.service';
import { ItemRequests } from './item-requests.service';

/**
 * Counts from now: `tomorrow(-1)` is 24 - 1 = 23 hours ahead, so the moved visit still lies in the
 * future.
 */
const tomorrow = (hours: number): string => new Date(Date.now() + (24 + hours) * 3_600_000).toISOString();

it.each<[change: string, changes: Partial<CalendarItem>, questions: string[]]>([
  ['title', { title: 'x' }, ['scope']],
  ['hour', { initial_date: tomorrow(-1) }, ['resend']],
  ['contact', { parent: { db_id: '7', type: 'person', name: 'x', profile_image_url: 'x.jpg' } }, ['scope']],
  ['place', { properties: [{ db_id: '7', code: '', address: '' }] }, ['resend', 'scope']],
])('asks about a new %s in a series that notifies people', async (_, changes, questions) => {
  const before = fillCalendarItem({
    db_id: 1,
    type: 'visit',
    initial_date: tomorrow(0),
    final_date: tomorrow(1),
    notification_by: ['email'],
    recurring_details: { freq: 'daily' } as never,
  });
  const asked: string[] = [];
  // Builds a stub for one dialog method, which notes its question when called and not when the
  // stub is made.
  const answer = (question: string, given: unknown) => (): Promise<unknown> => {
    asked.push(question);
    return Promise.resolve(given);
  };
  const update = vi.fn(() => of({}));
  // The contacts stub can be empty: it would be called only for a contact with the key '0', and
  // the new contact here has '7'.
  TestBed.configureTestingModule({
    providers: [
      { provide: Dialogs, useValue: { ask: answer('resend', true), choose: answer('scope', 'all') } },
      { provide: CalendarService, useValue: { getCalendarEvent: () => of(before), updateCalendarItem: update } },
      { provide: ContactsService, useValue: {} },
      { provide: Dates, useValue: { style: () => ({ timeZone: 'America/Sao_Paulo' }) } },
      { provide: TranslateUtils, useValue: { getTranslation: String } },
    ],
  });
  await TestBed.inject(ItemRequests).update({ ...before, ...changes }, before, '');
  expect(asked).toEqual(questions);
  // The arguments are the item's key, the changes, the number of its type and the scope, which
  // stays undefined when it wasn't asked.
  expect(update.mock.calls[0]).toMatchObject([
    1,
    questions.includes('resend') ? { resend_notification: true } : {},
    3,
    questions.includes('scope') ? 'all' : undefined,
  ]);
  // The server knows the contact's picture.
  expect(update.mock.calls[0]).not.toHaveProperty([1, 'parent', 'profile_image_url']);
});
