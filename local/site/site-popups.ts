/*
 * Manages the site's pop-ups and offers templates for new ones. What clients send goes through
 * `checked`, which turns the period into exact instants in the user's time zone, and `shown` adds
 * the record's key on the way out. Activating one pop-up deactivates the others, so `showOnly`
 * runs in a transaction and the pop-up is read again afterwards for the answer.
 */
import { isDay } from '#core/dates/day';
import { zoneOf } from '#local/calendar/clocks';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { firstInstantOf, lastInstantOf, type SitePopup } from '#site/popups/site-popup';
import { requireSite } from './site-rights.ts';
import { agencyLanguage } from '#local/settings/parameters';
import { sayIn } from '#local/settings/starting-words';
import { popupTemplates } from './site-words.ts';

/** The pop-up is stored in a property of its own, because clients may send any fields. Its key is empty there. */
interface StoredPopup extends Stored {
  popup: SitePopup;
}

/**
 * With the start negated, the pop-up that starts last comes first.
 */
export const sitePopups = openOnce<StoredPopup>({
  name: 'site_popup',
  columns: { start: ({ popup }) => -Date.parse(popup.start_date) },
  orders: [['start']],
});

const shown = ({ db_id, popup }: StoredPopup): SitePopup => ({ ...popup, db_key: String(db_id) });

export function registerSitePopups(services: Services): void {
  const { api, db } = services;
  const records = sitePopups(services);
  const found = ({ database, params }: Pick<Call, 'database' | 'params'>): StoredPopup =>
    records.get(database, params['key'] ?? '') ?? refuse(404, 'Not found');
  /** The site shows only one pop-up at a time. */
  const showOnly = (database: string, id: number): void => {
    // Only records whose state differs are written. If 1 is active and 2 is to be shown, 1 is
    // turned off and 2 on, and an inactive 3 isn't touched. Callers must provide the transaction,
    // or a failure between two writes could leave two active or none.
    for (const { db_id, popup } of records.all(database))
      if (popup.active !== (db_id === id))
        records.update(database, db_id, { popup: { ...popup, active: db_id === id } });
  };

  api.get('/sites-popups', {}, (call) => {
    requireSite(call, 'popups');
    return records.all(call.database, {}, ['start']).map(shown);
  });
  api.get('/sites-popup-templates', {}, (call) => {
    requireSite(call, 'popups');
    // The templates come in the language of the agency, not in one chosen by the user.
    const say = sayIn(agencyLanguage(services, call.database));
    return popupTemplates.map((popup) => ({ ...popup, title: say(popup.title), content: say(popup.content) }));
  });
  api.post<{ site_popup?: Partial<SitePopup> }>('/sites-popup-templates', {}, (call) => {
    requireSite(call, 'popups');
    const popup = checked(call.body.site_popup, zoneOf(services, call.user.uid));
    // A new pop-up starts inactive whatever the client sends, so the others need no change.
    return shown(records.insert(call.database, { popup: { ...popup, active: false } }));
  });
  // Reading a pop-up by its key also activates it on the site.
  api.get('/sites-popup/:key', {}, (call) => {
    requireSite(call, 'popups');
    const { db_id } = found(call);
    db.transaction(() => showOnly(call.database, db_id));
    // The record found above still has the former `active`, so it can't be used for the answer.
    return shown(found(call));
  });
  api.post<Partial<SitePopup>>('/sites-popup/:key', {}, (call) => {
    requireSite(call, 'popups');
    const { db_id, popup: before } = found(call);
    // Stored dates are exact instants, so a date that the client leaves out isn't widened to a
    // whole day again.
    const popup = checked({ ...before, ...call.body }, zoneOf(services, call.user.uid));
    db.transaction(() => {
      records.update(call.database, db_id, { popup });
      // Saving an inactive pop-up leaves the others as they are, so the site may have no active
      // one.
      if (popup.active) showOnly(call.database, db_id);
    });
    return shown(found(call));
  });
  api.delete('/sites-popup/:key', {}, (call) => {
    requireSite(call, 'popups');
    records.remove(call.database, found(call).db_id);
    return {};
  });
}

/** Checks a pop-up before it is stored. Its last day counts as a whole, and unknown fields are kept. */
function checked(sent: Partial<SitePopup> | undefined, zone: string): SitePopup {
  const popup = sent ?? refuse(400, 'Invalid request');
  const { start_date: first, end_date: last } = popup;
  // With the same day as start and end, the pop-up lasts from the first to the last instant of
  // that day in the given zone.
  const [from, to] = [
    isDay(first) ? firstInstantOf(first, zone) : first,
    isDay(last) ? lastInstantOf(last, zone) : last,
  ].map((date) => Date.parse(String(date)));
  // A date that can't be read gives NaN, and comparisons with NaN are false. The negated form
  // refuses it, while `from > to` would let it pass.
  if (!(from! <= to!)) refuse(400, 'Invalid period');
  const { title = '', content = '', active = false } = popup;
  return {
    ...popup,
    db_key: '',
    title,
    content,
    active,
    start_date: new Date(from!).toISOString(),
    end_date: new Date(to!).toISOString(),
  };
}
