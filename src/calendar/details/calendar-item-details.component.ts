/*
 * Shows one calendar item and lets the user mark it done, rate visited properties, edit it or
 * delete it. The displayed item is the stored one with all unsaved edits applied on top, so a
 * change is visible before the server answers. Changes and deletions pass through `#send`, which
 * queues the requests, moves an accepted edit into the stored item and drops a refused one. Screen
 * rights follow from the displayed item, and links to other records are left to `ItemTargets`.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { linkifyText } from '#core/markup/linkify-text';
import { Screen } from '#core/navigation/screen';
import { keepAgency } from '#core/requests/keep-agency';
import { SafeHtmlPipe } from '#core/pipes/safe-html.pipe';
import { addressLine } from '#properties/address-line';
import { keepTyped } from '#widgets/forms/keep-typed';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { CalendarItemStatusEnum, CalendarItemTypeEnum } from '../calendar-enums';
import {
  type CalendarItem,
  type CalendarLink,
  type CalendarParent,
  type CalendarProperty,
  fillCalendarItem,
} from '../calendar-item';
import { CalendarItems, type GoogleNotice, isOutdated } from '../calendar-items.service';
import { CalendarRights } from '../calendar-rights.service';
import { CalendarService } from '../calendar.service';
import { spanOf } from '../item-days';
import { LINK_ICONS } from '../item-look';
import { IconRowComponent } from '../icon-row.component';
import { askScope } from '../series/ask-scope';
import { ItemTargets } from './item-targets.service';
import { VisitedPropertyComponent } from './visited-property.component';

/**
 * The order of the keys in `LINK_ICONS` is also the order in which links are listed. A type
 * without an icon would get index -1 and come first.
 */
const LINK_TYPES = Object.keys(LINK_ICONS);

/**
 * Computes the changed fields from whatever item it is given, because it runs several times: for
 * display, for the request and for the stored item. It must therefore give the same result when
 * applied to its own outcome, so a toggle has to be resolved before the edit is made.
 */
type Edit = (item: CalendarItem) => Partial<CalendarItem>;

/** Shows the item that its opener passes. Closes with true when it was changed. */
@Component({
  selector: 'calendar-item-details',
  imports: [
    IconRowComponent,
    PageHeaderComponent,
    ProfileImageComponent,
    SafeHtmlPipe,
    TranslatePipe,
    VisitedPropertyComponent,
  ],
  templateUrl: './calendar-item-details.component.html',
  styleUrl: './calendar-item-details.component.css',
  providers: [ItemTargets],
})
export class CalendarItemDetailsComponent {
  readonly calendar_item = input.required<Partial<CalendarItem>>();
  readonly item_type = input<CalendarItemTypeEnum>();
  readonly contact = input<CalendarParent | null>();
  readonly user = input<CalendarItem['user']>();
  readonly links = input<readonly CalendarLink[]>();
  readonly read_only = input<boolean>();
  readonly screen = inject<Screen<true>>(Screen);

  readonly #calendar = inject(CalendarService);
  readonly #items = inject(CalendarItems);
  readonly #rights = inject(CalendarRights);
  readonly #dialogs = inject(Dialogs);
  readonly #dates = inject(Dates);
  /**
   * Set once a change was saved, and handed to the opener when the user leaves.
   */
  #changed = false;

  protected readonly targets = inject(ItemTargets);
  protected readonly linkIcons = LINK_ICONS;
  protected readonly linked = linkifyText;
  /** Saves one change after the other, in the order in which the user made them. */
  #last: Promise<unknown> = Promise.resolve();
  /**
   * Edits whose requests are waiting or running, oldest first.
   */
  readonly #unsaved = signal<readonly Edit[]>([]);
  protected readonly showLoading = computed(() => this.#unsaved().length > 0);
  /** The item without the changes that are still being saved. */
  readonly #stored = linkedSignal((): CalendarItem => {
    // Separate inputs take precedence over the fields of the item. A new input value recomputes
    // all this and discards what `#send` has written into the signal.
    const [item, kind] = [fillCalendarItem(this.calendar_item()), this.item_type()];
    return {
      ...item,
      type: kind === undefined ? item.type : CalendarItemTypeEnum[kind],
      parent: this.contact() ?? item.parent,
      user: this.user() ?? item.user,
      links: [this.links() ?? item.links]
        .flat()
        .filter((link) => link.link_id)
        .toSorted((one, other) => LINK_TYPES.indexOf(one.type) - LINK_TYPES.indexOf(other.type)),
    };
  });
  /**
   * Later edits win: with `done` stored as false and the edits true, then false, the item shows
   * false.
   */
  protected readonly item = computed(() =>
    this.#unsaved().reduce<CalendarItem>((item, edit) => ({ ...item, ...edit(item) }), this.#stored()),
  );
  protected readonly may = computed(() =>
    this.read_only() ? { write: false, delete: false } : this.#rights.onItem(this.item()),
  );
  protected readonly addressLine = addressLine;
  /** The properties to which a route can be shown. */
  protected readonly mapped = computed(() =>
    this.item().properties.filter(({ latitude, longitude }) => !!Number(latitude) && !!Number(longitude)),
  );
  protected readonly canceled = computed(() => this.item().status === CalendarItemStatusEnum.Canceled);
  /**
   * An item within one day gives one full date, a longer one two shorter dates. An end of 24:00 is
   * shown as 00:00, as in "22:00 - 00:00".
   */
  protected readonly when = computed(() => {
    const { first, last, from, to } = spanOf(this.item(), this.#dates.style().timeZone);
    const days = first === last ? [first] : [first, last];
    return {
      days: days.map((day) => this.#dates.format(day, first === last ? 'fullDate' : 'mediumDate')).join(' - '),
      hours: `${from} - ${to.replace('24:00', '00:00')}`,
    };
  });

  constructor() {
    // Leaving without a saved change gives undefined rather than false, so the opener gets no
    // result.
    keepTyped({ isChanged: () => false, isSaving: this.showLoading, leftWith: () => this.#changed || undefined });
  }

  protected setDone(done: boolean): Promise<void> {
    return this.#change(() => ({ done }));
  }

  /** Choosing the same opinion again removes it. */
  protected setVisitLiked(entry: CalendarProperty, liked: boolean): Promise<void> {
    // The null check keeps "no opinion" apart from "disliked". From true, choosing true gives
    // null; from null, choosing false gives false, where `!!null === false` alone would have taken
    // it for a repeated choice.
    const visit_liked = (entry.visit_liked ?? null) !== null && !!entry.visit_liked === liked ? null : liked;
    // Takes the list from the item passed in, so that ratings of two properties in quick
    // succession build on each other.
    return this.#change(({ properties }) => ({
      properties: properties.map((one) => (one.db_id === entry.db_id ? { ...one, visit_liked } : one)),
    }));
  }

  protected async edit(): Promise<void> {
    const item = this.item();
    const saved = await this.#items.openForm({
      calendarItem: item,
      itemType: CalendarItemTypeEnum[item.type],
      contact: item.parent,
    });
    // The item shown here is outdated after an edit, so the details close. Canceling the form
    // leaves them open.
    if (saved) this.screen.close(true);
  }

  protected async delete(): Promise<void> {
    const { db_id, recurring_details } = this.item();
    const question = { title: 'event_delete_title', message: 'have_sure_to_delete_calendar_item', danger: true };
    if (!(await this.#dialogs.confirm(question))) return;
    // Only an item of a series needs a scope, and dismissing that question stops the deletion too.
    const scope = recurring_details && (await askScope(this.#dialogs, 'delete'));
    if (recurring_details && !scope) return;
    const request = (): Observable<unknown> => this.#calendar.deleteCalendarItem(db_id!, scope);
    // The empty edit leaves the item as it looks but still counts as unsaved, which keeps
    // `showLoading` true during the deletion.
    if (await this.#send(() => ({}), request, 'calendar_item_delete_error', 'never')) this.screen.close(true);
  }

  /** Shows the change at once, and reverts it when the server refuses it. */
  async #change(edit: Edit): Promise<void> {
    // Runs when the queue reaches it and starts from the stored item, so an earlier change that
    // was refused in the meantime isn't sent along.
    const request = (): Observable<unknown> => {
      const { db_id, type } = this.#stored();
      return this.#calendar.updateCalendarItem(db_id!, edit(this.#stored()), CalendarItemTypeEnum[type]);
    };
    if (await this.#send(edit, request, 'calendar_item_update_error')) this.#changed = true;
  }

  async #send(
    edit: Edit,
    request: () => Observable<unknown>,
    failure: string,
    google?: GoogleNotice,
  ): Promise<boolean> {
    this.#unsaved.update((all) => [...all, edit]);
    // Called at the time of the user's action, since the request itself may start only after
    // earlier ones have ended.
    const here = keepAgency();
    const saving = this.#last.then(() => here(() => firstValueFrom(request())));
    // The queue goes on after a failure, while `saving` itself still rejects and reaches the
    // `catch` below.
    this.#last = saving.catch(() => undefined);
    try {
      await saving;
      // This update and the removal in `finally` follow each other without a pause, so the
      // displayed value stays put.
      this.#stored.update((item) => ({ ...item, ...edit(item) }));
      return true;
    } catch (error) {
      this.#items.tellRefusal(error, failure, google);
      // The item is gone, done or canceled on the server, so the opener has to read it again.
      if (isOutdated(error)) this.screen.close(true);
      return false;
    } finally {
      // Compares functions by identity, which keeps two edits with equal content apart. After a
      // refusal, this removal is what reverts the display.
      this.#unsaved.update((all) => all.filter((other) => other !== edit));
    }
  }
}
