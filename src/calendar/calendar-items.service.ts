import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { SLIM, SLIM_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { findRefusal } from '#core/requests/find-refusal';
import { RequestError } from '#core/requests/request-error';
import { CalendarItemTypeEnum } from './calendar-enums';
import type { CalendarItem } from './calendar-item';
import { CalendarRights } from './calendar-rights.service';
import { CalendarService } from './calendar.service';
import type { ItemFormParams } from './names';
import { calendarRefusals } from './server-refusals';

/** Refusals because the item was deleted, done or canceled after this window read it, with the texts to show. */
const OUTDATED = {
  calendarItemNotFound: 'calendar_item_gone',
  visitIsCanceled: 'visit_called_off_already',
  visitIsDone: 'visit_done_already',
};

const REFUSALS = {
  ...OUTDATED,
  notPermitted: 'calendar_no_permission',
  notReadable: 'calendar_no_permission',
};

const LONG = { duration: 6000 };

/** Whether the text about Google Calendar stands alone, after the text of the failure, or never shows. */
export type GoogleNotice = 'alone' | 'after' | 'never';

export const isOutdated = (error: unknown): boolean =>
  !!findRefusal(RequestError.from(error).message, calendarRefusals, OUTDATED, { exact: true });

/** Opens the form and the details of calendar items for all screens that list them. */
@Injectable({ providedIn: 'root' })
export class CalendarItems {
  readonly #calendar = inject(CalendarService);
  readonly #rights = inject(CalendarRights);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);

  /** Resolves with the new item as it was sent, with true after an edit, and with undefined when the user canceled. */
  openForm(params: ItemFormParams): Promise<CalendarItem | true | undefined> {
    return this.#navigation.openModal('CalendarItemFormComponent', params, SLIM_FORM);
  }

  /**
   * Reads an item and shows it. Resolves with true when the caller's copy is outdated: the item was changed or deleted.
   * With `failure`, users who may not change the item see this text with the reason instead.
   */
  async openDetails(key: string | number, failure?: string): Promise<boolean> {
    let item: CalendarItem;
    try {
      item = await this.#dialogs.during(firstValueFrom(this.#calendar.getCalendarEvent(String(key))), 'loading');
      if (failure && !this.#rights.onItem(item).write) throw new RequestError(403, calendarRefusals.notPermitted);
    } catch (error) {
      if (failure) this.tellRefusal(error, failure, 'never');
      else this.#notices.error('calendar_event_get_error');
      return RequestError.from(error).status === 404;
    }
    return this.showDetails(item);
  }

  async showDetails(item: CalendarItem): Promise<boolean> {
    const { type, parent: contact, links, user } = item;
    const params = { item_type: CalendarItemTypeEnum[type], calendar_item: item, contact, links, user };
    return !!(await this.#navigation.openModal('CalendarItemDetailsComponent', params, SLIM));
  }

  /**
   * Shows that an item wasn't saved, and why. A 403 without a known reason means that Google Calendar no longer lets
   * Kavori in, except for deletions.
   */
  tellRefusal(error: unknown, failure: string, google: GoogleNotice = 'alone'): void {
    const { status, message } = RequestError.from(error);
    const known = findRefusal(message, calendarRefusals, REFUSALS, { exact: true });
    const reason = known ?? (status === 403 && google !== 'never' ? 'google_association_lost' : undefined);
    if (!reason) return this.#notices.error(failure);
    const keys = known || google === 'after' ? [failure, reason] : [reason];
    this.#notices.error(keys.map((key) => this.#texts.getTranslation(key)).join(' '), LONG);
  }
}
