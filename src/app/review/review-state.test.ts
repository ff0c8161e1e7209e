/*
 * Checks the date arithmetic and the conditions of the review with a fixed current time. Expected
 * dates are built in local time, as the code does, so the results hold in any time zone.
 */
import type { UserProfile } from '#core/user/user-profile';
import { afterAnswer, isEstablished, isReviewDue } from './review-state';

const profile = (changes: Partial<UserProfile> = {}): UserProfile => ({
  uid: 'u',
  email: 'eva@agencia.exemplo',
  fullname: 'Eva',
  database: 'a',
  databases: [],
  databases_config: [],
  ...changes,
});
/**
 * Months count from 0 here, so this is 1 March. The afternoon hour shows that the next date is set
 * back to midnight.
 */
const now = new Date(2026, 2, 1, 15, 30);
const day = (month: number, date: number, year = 2026): string => new Date(year, month - 1, date).toISOString();

// From 1 March, 180 days lead to 28 August and 90 days to 30 May.
it.each([
  ['yes', undefined, day(8, 28), 'yes'],
  ['no', undefined, day(5, 30), 'no'],
  ['evaluate_later', undefined, day(5, 30), 'no'],
  // The next date counts from the stored one, so the review is due again at once.
  ['evaluate_later', day(1, 10, 2025), day(4, 10, 2025), 'no'],
] as const)('after "%s" and the date %s the next question comes on %s', (answer, stored, next, action) => {
  // An earlier entry shows that the history is extended, not replaced.
  const before = [{ action: 'no', date: 'earlier', message: 'Lento' }] as const;
  const state = afterAnswer(
    profile({ ...(stored && { next_rating_date: stored }), rating_history: [...before] }),
    answer,
    now,
    'Bom',
  );
  expect(state).toEqual({
    next_rating_date: next,
    rating_history: [...before, { action, date: now.toISOString(), message: 'Bom' }],
  });
});

it('asks established users and Kavori’s own staff when a review is due', () => {
  expect(isReviewDue(profile(), now)).toBe(true);
  expect(isReviewDue(profile({ next_rating_date: now.toISOString() }), now)).toBe(true);
  expect(isReviewDue(profile({ next_rating_date: day(3, 2) }), now)).toBe(false);
  // The last minute of 30 July still counts, but midnight of the next day doesn't.
  expect(isEstablished(profile(), new Date(2023, 6, 30, 23, 59).toISOString(), 'kavori.exemplo')).toBe(true);
  expect(isEstablished(profile(), day(7, 31, 2023), 'kavori.exemplo')).toBe(false);
  expect(isEstablished(profile({ email: 'Eva@Kavori.exemplo' }), day(1, 1), 'kavori.exemplo')).toBe(true);
  // The domain is compared together with its @, so a longer domain with the same ending fails.
  expect(isEstablished(profile({ email: 'eva@notkavori.exemplo' }), undefined, 'kavori.exemplo')).toBe(false);
});
