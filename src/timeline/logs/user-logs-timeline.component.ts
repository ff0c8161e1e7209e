/*
 * Lists a user's logs page by page, with a filter chosen in a popover. `EntryPages` holds the
 * entries and calls `read` with a cursor, the user's id and the filter. Each page goes through
 * `logEntries`, which gives its logs their keys, while the page's cursor is passed on unchanged. A
 * choice in the popover returns to the pages through `choose`.
 */
import { Component, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { Navigation } from '#core/navigation/navigation.service';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';
import {
  TimelineItemCallComponent,
  TimelineItemTaskComponent,
  TimelineItemVisitComponent,
} from '../cards/activity-cards';
import { TimelineItemUserEmailComponent } from '../cards/email-cards';
import { TimelineItemDealRotationComponent } from '../cards/items/timeline-item-deal-rotation.component';
import { TimelineItemNoteComponent } from '../cards/items/timeline-item-note.component';
import { TimelineItemSystemComponent } from '../cards/items/timeline-item-system.component';
import { EntryListComponent } from '../entries/entry-list.component';
import { EntryPages } from '../entries/entry-pages';
import { mentionUsers } from '../notes/mention-users';
import { UserLogsService } from '../user-logs.service';
import { logEntries, logFilters } from './user-log-entries';

/** The log of a user's actions. */
@Component({
  selector: 'user-logs-timeline',
  imports: [
    EntryListComponent,
    ListRowDirective,
    TimelineItemCallComponent,
    TimelineItemDealRotationComponent,
    TimelineItemNoteComponent,
    TimelineItemSystemComponent,
    TimelineItemTaskComponent,
    TimelineItemUserEmailComponent,
    TimelineItemVisitComponent,
    TranslatePipe,
  ],
  templateUrl: './user-logs-timeline.component.html',
  styleUrl: '../entries/entry-frame.css',
})
export class UserLogsTimelineComponent {
  readonly userId = input.required<string>();

  readonly #service = inject(UserLogsService);
  readonly #navigation = inject(Navigation);
  protected readonly users = mentionUsers();
  /**
   * Starts with `all`, because `logFilters` keeps the order in which its object is written.
   * Another first entry there would change the default here.
   */
  protected readonly filter = signal(logFilters[0]!);
  protected readonly logs = new EntryPages({
    // An empty id becomes undefined, so the question is either a real id or nothing.
    question: () => this.userId() || undefined,
    filter: this.filter,
    // The service gets the filter's type, not its name: the filter named `visits` is read as
    // `visit`.
    read: (cursor, uid, { type }) =>
      this.#service
        .getUserLogs(uid, cursor, type)
        .pipe(map((page) => ({ entries: logEntries(page.user_logs), cursor: page.cursor }))),
  });

  protected async showSubmenu(event: Event): Promise<void> {
    const options = { event, style: 'filter-type' };
    // The popover offers the same objects that `filter` holds. Without a choice, the filter stays
    // as it is.
    const chosen = await this.#navigation.openPopover(PopoverItemsComponent, { items: logFilters }, options);
    if (chosen) this.logs.choose(chosen);
  }
}
