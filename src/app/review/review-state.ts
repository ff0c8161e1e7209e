import { readInstant } from '#core/dates/instant';
import type { AppReviewAnswer, UserProfile } from '#core/user/user-profile';

export type ReviewAnswer = 'yes' | 'no' | 'evaluate_later';

/** The part of the profile that belongs to the review. */
export interface AppReviewState {
  next_rating_date: string;
  rating_history: AppReviewAnswer[];
}

const DAYS = { yes: 180, no: 90, evaluate_later: 90 };
/** Only users who joined before this date are asked. */
const ESTABLISHED = new Date(2023, 6, 30, 23, 59, 59, 999);

export function isReviewDue({ next_rating_date }: UserProfile, now: Date): boolean {
  const next = readInstant(next_rating_date);
  return !next || next <= now;
}

/** Kavori's own staff are always asked, so that they see the question before customers do. */
export function isEstablished({ email }: UserProfile, createdAt: string | undefined, ownMailDomain: string): boolean {
  const created = readInstant(createdAt);
  return (!!created && created <= ESTABLISHED) || email.toLowerCase().endsWith(`@${ownMailDomain}`);
}

/** The profile's new values after an answer. The next date counts from the stored one if there is any. */
export function afterAnswer(profile: UserProfile, answer: ReviewAnswer, now: Date, message = ''): AppReviewState {
  const next = new Date(readInstant(profile.next_rating_date) ?? now);
  next.setDate(next.getDate() + DAYS[answer]);
  next.setHours(0, 0, 0, 0);
  const entry: AppReviewAnswer = { action: answer === 'yes' ? 'yes' : 'no', date: now.toISOString(), message };
  return { next_rating_date: next.toISOString(), rating_history: [...(profile.rating_history ?? []), entry] };
}
