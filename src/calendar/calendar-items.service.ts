import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { SLIM, SLIM_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { findRefusal } from '#core/requests/find-refusal';
import { RequestError } from '#core/requests/request-error';
import { CalendarItemTypeEnum } from './calendar-enums';
import type { CalendarItem } from './calendar-item';
import { CalendarService } from './calendar.service';
import type { ItemFormParams } from './names';
import { calendarRefusals } from './server-refusals';

/** What is told of an item that has been deleted or settled since it was shown, maybe in another window. */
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

export const isOutdated = (error: unknown): boolean =>
  !!findRefusal(RequestError.from(error).message, calendarRefusals, OUTDATED, { exact: true });

/** The ways to an item's form and details, for every screen that lists items. */
@Injectable({ providedIn: 'root' })
export class CalendarItems {
  readonly #calendar = inject(CalendarService);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);

  /** Resolves with the new item as it was sent, with true after an edit, and with nothing when the form was left. */
  openForm(params: ItemFormParams): Promise<CalendarItem | true | undefined> {
    return this.#navigation.openModal('CalendarItemFormComponent', params, SLIM_FORM);
  }

  /** Reads an item and shows it. Resolves with whether it was changed or deleted, there or before. */
  async openDetails(key: string | number): Promise<boolean> {
    let item: CalendarItem;
    try {
      item = await this.#dialogs.during(firstValueFrom(this.#calendar.getCalendarEvent(String(key))), 'loading');
    } catch (error) {
      this.#notices.error('calendar_event_get_error');
      return RequestError.from(error).status === 404;
    }
    return this.showDetails(item);
  }

  /** The same for an item that has been read. */
  async showDetails(item: CalendarItem): Promise<boolean> {
    const { type, parent: contact, links, user } = item;
    const params = { item_type: CalendarItemTypeEnum[type], calendar_item: item, contact, links, user };
    return !!(await this.#navigation.openModal('CalendarItemDetailsComponent', params, SLIM));
  }

  /** Says why an item wasn't saved. */
  tellRefusal(error: unknown, otherwise: string): void {
    const { status, message } = RequestError.from(error);
    const known = findRefusal(message, calendarRefusals, REFUSALS, { exact: true });
    if (known) this.#notices.error(known);
    else if (status === 403) this.#notices.error('google_association_lost', { duration: 6000 });
    else this.#notices.error(otherwise);
  }
}
