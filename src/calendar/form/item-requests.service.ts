/*
 * Stands between the form and the calendar's requests. Both paths first make sure that the contact
 * has a server key, and stop before sending if it has none. An update then works out what changed,
 * asks about notifying people again and about the scope in a series, and saves through `Merging`.
 * A cancelled question ends the update with nothing sent.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom, map } from 'rxjs';
import type { ContactKind } from '#contacts/contact-enums';
import { ContactsService } from '#contacts/contacts.service';
import { Dates } from '#core/dates/dates.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { Merging } from '#core/notices/merging.service';
import { NoticeService } from '#core/notices/notice.service';
import { pick } from '#core/utils/pick';
import { CalendarItemTypeEnum } from '../calendar-enums';
import type { CalendarItem } from '../calendar-item';
import { CalendarService } from '../calendar.service';
import { askScope } from '../series/ask-scope';
import { CHANNELS, changesOf, copyOf, plannedAgain, resendReason, type ResendReason } from './item-draft';

/** The key of a contact that hasn't been uploaded yet. */
export const UNSENT = '0';

/** Sends the form's item after asking the questions that belong to it. Fails with the server's refusal. */
@Injectable({ providedIn: 'root' })
export class ItemRequests {
  readonly #calendar = inject(CalendarService);
  readonly #contacts = inject(ContactsService);
  readonly #dates = inject(Dates);
  readonly #dialogs = inject(Dialogs);
  readonly #merging = inject(Merging);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);

  /** Resolves with the item and its new key, or undefined if nothing was sent. */
  async create(draft: CalendarItem, localContact: string): Promise<CalendarItem | undefined> {
    const item = await this.#withKnownContact(draft, localContact);
    if (!item) return undefined;
    // The key and the links are left out of the request, but the returned item still has its
    // links.
    const { db_id: _, links: _links, ...sent } = item;
    const { db_id } = await firstValueFrom(this.#calendar.insertCalendarItem(sent, CalendarItemTypeEnum[item.type]));
    return { ...item, db_id };
  }

  /** Resolves with false if nothing was sent. */
  async update(draft: CalendarItem, before: CalendarItem, localContact: string): Promise<boolean> {
    const known = await this.#withKnownContact(draft, localContact);
    if (!known) return false;
    const item = plannedAgain(known, before);
    const reason = resendReason(item, before);
    // There are three outcomes: true sends the notification again, false saves without it, and
    // undefined means that the question was dismissed, which cancels the whole update. Without a
    // reason nothing is asked and the value is false.
    const resend = reason ? await this.#askResend(reason, item.notification_by) : false;
    if (resend === undefined) return false;
    // A new place may be meant for the whole series.
    const asksScope = (!reason || reason === 'place') && !!item.recurring_details;
    // A new title in a series has no reason to resend, so only the scope is asked. A new hour asks
    // only about resending, and the scope then stays undefined.
    const scope = asksScope ? await askScope(this.#dialogs, 'edit') : undefined;
    if (asksScope && !scope) return false;
    const type = CalendarItemTypeEnum[item.type];
    const zone = this.#dates.style().timeZone;
    const changes = changesOf(item, before);
    // The third argument reads the server's latest version in the same form as `before`, so the
    // two can be compared. The last one sends the `changes` it is handed, not the constant of that
    // name above. A changed contact is cut down to three fields, while a removed one stays null
    // through the first spread.
    await this.#merging.saveEdits(
      { ...changes, ...(changes.parent && { parent: pick(changes.parent, ['db_id', 'type', 'name']) }) },
      before,
      () => this.#calendar.getCalendarEvent(String(item.db_id)).pipe(map((latest) => copyOf(latest, {}, zone))),
      (changes) =>
        this.#calendar.updateCalendarItem(
          item.db_id!,
          { ...changes, ...(resend && { resend_notification: true }) },
          type,
          scope,
        ),
    );
    return true;
  }

  /** Replaces the local key of a contact by the server's: it may have been uploaded since the user chose it. */
  async #withKnownContact(item: CalendarItem, localContact: string): Promise<CalendarItem | undefined> {
    const { parent } = item;
    if (parent?.db_id !== UNSENT) return item;
    // The key '0' is shared by all contacts that aren't uploaded, so the lookup needs
    // `localContact` to find the right one.
    const stored = await firstValueFrom(this.#contacts.getContactLocal(localContact, parent.type as ContactKind));
    if (stored?.db_id && stored.db_id !== UNSENT) return { ...item, parent: { ...parent, db_id: stored.db_id } };
    this.#notices.error('contact_not_sync');
    return undefined;
  }

  #askResend(reason: ResendReason, codes: readonly string[]): Promise<boolean | undefined> {
    const text = (key: string): string => this.#texts.getTranslation(key);
    // Two codes become "A and B" in the user's language. A code without an entry in `CHANNELS`
    // appears as it is.
    const channels = codes.map((code) => CHANNELS[code] ?? code).join(` ${text('and')} `);
    const message = `${text(`resend_notification_by_${reason}`)} ${text('resend_notification_by')} ${channels}?`;
    return this.#dialogs.ask({ title: 'resend_notification', message });
  }
}
