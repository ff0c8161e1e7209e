/*
 * Turns what a client has sent for a deal into the fields to change, without storing them.
 * `contentOf` goes from the plain fields to the lists, then to the commission parts and last to
 * the net commission, and each step needs the results of the earlier ones. What the client leaves
 * out stays as it is, unless it is derived from something that changed. Without `mayDivide`, sent
 * commission fields and parts are ignored. Invalid amounts and a split that is too high are
 * refused.
 */
import { allFields } from '#core/fields/custom-field';
import { type Deal, type DealLinkType, ofInterest } from '#deals/deal';
import { fillDealSearchProfile } from '#deals/deal-search-profile';
import { grossAtValue, netCommission, withBase } from '#deals/commission-amounts';
import { pick } from '#core/utils/pick';
import { refuse } from '#local/refusal';
import { withEntries } from '#local/rest/sent-entries';
import {
  commissionFields,
  commissionKey,
  plainFields,
  type StoredCommission,
  type StoredDeal,
  type StoredProfile,
} from './deal-records.ts';

/** A deal as clients send it: whole, or with the changed fields only. */
export type SentDeal = Partial<Omit<Deal, 'db_id'>> & { db_id?: string | number | null };

type Content = Partial<StoredDeal>;

/**
 * Clients may send these as text, so `amountOf` converts them. Null is let through, which is how
 * an optional amount is cleared.
 */
const AMOUNTS = new Set<string>([
  'value',
  'entry_value',
  'monthly_income',
  'commission',
  'commission_percent',
  'net_commission',
]);

/**
 * Returns the changes of a sent record, except for place and status; see `placementOf`. `fixed` are the keys of the
 * booked commissions that keep their amount.
 */
export function contentOf(
  sent: SentDeal,
  before: StoredDeal,
  mayDivide: boolean,
  fixed: readonly number[] = [],
): Content {
  const changes: Content = {};
  for (const field of [...plainFields, ...(mayDivide ? commissionFields : [])]) {
    const value = sent[field];
    if (value !== undefined)
      Object.assign(changes, { [field]: AMOUNTS.has(field) && value !== null ? amountOf(field, value) : value });
  }
  // Has to follow the loop, since it works on the deal with the sent fields already applied, and
  // its results replace them.
  if (sent.interest) Object.assign(changes, ofInterest({ ...before, ...changes }));
  // Null, 0 and an empty text all remove the contact.
  if (sent.contact_id !== undefined) changes.contact_id = sent.contact_id ? Number(sent.contact_id) : null;
  if (sent.user !== undefined) changes.user = sent.user?.db_id ?? '';
  // Values of fields that weren't sent are kept. A field sent without a value is stored as null.
  if (sent.fields)
    changes.values = {
      ...before.values,
      ...Object.fromEntries(allFields(sent.fields).map(({ field_id, value = null }) => [field_id, value])),
    };
  // The commission follows the value, even if the user may not see it.
  if (changes.value !== undefined && changes.value !== before.value && changes.commission === undefined)
    Object.assign(changes, grossAtValue(before, changes.value));
  const content = { ...changes, ...listsOf(sent, before, mayDivide) };
  const commissions = partsAt(before, { ...before, ...content }, fixed, !!sent.commissions && mayDivide);
  // `partsAt` returns the very same array if nothing has changed, so an untouched split isn't
  // among the changes.
  if (commissions !== before.commissions) content.commissions = commissions;
  // Recalculate this sum: the form's may be outdated by bookings or a new split.
  const net_commission = netCommission({ ...before, ...content });
  // Paid parts keep their amounts, so they may exceed the commission of a lower value.
  if (net_commission < 0 && net_commission < before.net_commission) refuse(400, 'commissionTooHigh');
  // The calculated sum replaces a sent one. A negative sum gets this far only if it is no worse
  // than before: from -200, a change to -100 passes, but one to -300 is refused.
  return { ...content, net_commission };
}

/** The parts at the new commission. `isSplit`: the user's form has calculated those that aren't booked. */
function partsAt(
  before: StoredDeal,
  after: StoredDeal,
  fixed: readonly number[],
  isSplit: boolean,
): StoredCommission[] {
  // These flags only steer `withBase` and are never stored. If the user has sent a split, all
  // parts count as booked, and only those really booked and not in `fixed` may be adjusted.
  // Otherwise, parts that aren't booked keep `has_transaction` false.
  const parts = after.commissions.map((part) => ({
    ...part,
    has_transaction: part.has_transaction || isSplit,
    is_adjustable: part.has_transaction && !fixed.includes(part.db_id),
  }));
  const { value, commission, commission_mode_calc } = after;
  // `before` supplies the old base and the second argument the new one, while the parts are
  // already the new ones.
  const { commissions } = withBase({ ...before, commissions: parts }, { value, commission, commission_mode_calc });
  // Compares objects, not amounts: a part that `withBase` hands back untouched is the same object.
  if (commissions.every((part, index) => part === parts[index])) return after.commissions;
  // Takes over just the two amounts, so the real `has_transaction` stays. Parts are matched by
  // position, so their order must not change in between.
  return after.commissions.map((part, index) => ({ ...part, ...pick(commissions[index]!, ['percentage', 'value']) }));
}

/**
 * "1500.50" becomes 1500.5 and an empty text 0, while "1,5" is refused.
 */
function amountOf(field: string, value: unknown): number {
  const amount = Number(value);
  return Number.isFinite(amount) ? amount : refuse(400, `Parameter "${field}" must be a number`);
}

function listsOf(sent: SentDeal, before: StoredDeal, mayDivide: boolean): Content {
  const changes: Content = {};
  // Profiles and commissions share this counter. If it is at 5, a new profile gets 6 and a new
  // commission after it 7. Keys of removed entries aren't given out again, so old references can't
  // meet a new entry.
  let last = before.last_entry;
  if (sent.profile)
    changes.profile = withEntries(
      before.profile,
      sent.profile,
      (stored, entry) => stored.db_id === entry.db_id,
      (entry, stored): StoredProfile => {
        // Takes out what a stored profile doesn't hold.
        const {
          action: _action,
          deal_id: _deal,
          profile_idx: _place,
          propertyMatch: _count,
          ...profile
        } = fillDealSearchProfile(entry);
        return { ...profile, db_id: stored?.db_id ?? ++last };
      },
    );
  // Clients send the long key, such as 120003 for entry 3 of deal 12, so the stored key is
  // converted before comparing.
  if (sent.commissions && mayDivide)
    changes.commissions = withEntries(
      before.commissions,
      sent.commissions,
      (stored, entry) => commissionKey(before.db_id, stored.db_id) === entry.db_id,
      ({ action: _action, db_id: _id, is_adjustable: _isAdjustable, contact, ...entry }, stored): StoredCommission => ({
        ...entry,
        contact_id: String(contact?.db_id ?? ''),
        db_id: stored?.db_id ?? ++last,
        // Booked commissions keep their amount and due date.
        has_transaction: stored?.has_transaction ?? false,
        ...(stored?.has_transaction && {
          percentage: stored.percentage,
          value: stored.value,
          due_date: stored.due_date,
        }),
      }),
    );
  if (sent.participants)
    changes.participants = withEntries(
      before.participants,
      sent.participants,
      (stored, entry) => String(stored.participant_id) === String(entry.participant_id),
      ({ participant_id, participant_type, type }) => ({
        participant_id: String(participant_id),
        participant_type,
        type,
      }),
    );
  // A property shown on two dates makes two entries, so both date and property identify one.
  if (sent.properties_presented)
    changes.properties_presented = withEntries(
      before.properties_presented,
      sent.properties_presented,
      (stored, entry) => stored.date === entry.date && String(stored.property_id) === String(entry.property_id),
      ({ action: _action, address_complement: _complement, photo: _photo, ...shown }) => shown,
    );
  // Clients group links by type, but they are stored as one list, so each link takes its type
  // along.
  if (sent.deals_links) {
    const links = Object.entries(sent.deals_links).flatMap(([type, list]) =>
      list.map(({ deal_id, action }) => ({ type: type as DealLinkType, deal_id, action })),
    );
    changes.links = withEntries(
      before.links,
      links.map(({ action, ...link }) => ({ ...link, ...(action && { action }) })),
      (stored, entry) => stored.type === entry.type && stored.deal_id === Number(entry.deal_id),
      ({ type, deal_id }) => ({ type, deal_id: Number(deal_id) }),
    );
  }
  // `last_entry` must be saved together with the new entries, or the next change would give out
  // their keys again.
  return { ...changes, ...(last !== before.last_entry && { last_entry: last }) };
}
