/*
 * Decides, without requests or state, which properties can be rented online and whether a release
 * was already sent.
 */
import type { Day } from '#core/dates/day';
import { readClock } from '#core/dates/instant';
import type { TimelineItem } from '#timeline/timeline-item';
import type { DealVisit } from '../deal';
import { ENGLISH_RELEASE_SUBJECT, RELEASE_SUBJECT } from '../lease-release';
import type { PropertyToReserve } from '../property-reserve';

/**
 * Needs both the flag and a fitting status: a property with a proposal still counts, one with
 * another status doesn't.
 */
export function isAvailableOnline({ available_digital_real_estate, status }: PropertyToReserve): boolean {
  return !!available_digital_real_estate && (status === 'available' || status === 'with_proposal');
}

/**
 * Keeps the order of the visits and skips those without a property; a property visited twice
 * appears twice. Callers rely on the order when they take the first one.
 */
export function visitedProperties(visits: readonly DealVisit[]): PropertyToReserve[] {
  return visits.flatMap(({ property }) =>
    property ? [{ ...property, cover_photo: { url: property.profile_image_url } }] : [],
  );
}

/** Whether the history has a release e-mail of this day that hasn't failed. */
export function wasReleasedOn(day: Day, history: readonly TimelineItem[], timeZone?: string): boolean {
  // Only an entry with `details` can pass the check of the subject, so the status is read without
  // `?.`. A missing status counts as not failed.
  return history.some(
    ({ type, details, created_at }) =>
      type === 'email' &&
      [RELEASE_SUBJECT, ENGLISH_RELEASE_SUBJECT].includes(String(details?.['email_subject'])) &&
      !['failed_permanent', 'failed_temporary'].includes(String(details['email_status'])) &&
      readClock(created_at, timeZone)?.day === day,
  );
}
