/*
 * Lists the agency's users, narrowed by the filter from the parent and by the typed search. Data
 * flows one way: the rows of `AgencyPeople` pass through `applyFilter` into `found`, and `rows`
 * decides what the long list receives. Choices in a row's menu go back to the service's `run`,
 * while opening a row, opening the filters and a finished invitation are reported to the parent.
 */
import { Component, computed, inject, input, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { UserEntry } from '#core/user/users.service';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { AddButtonComponent } from '#widgets/list-pane/add-button.component';
import { ListHeadComponent } from '#widgets/list-pane/list-head.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { SearchBoxComponent } from '#widgets/search/search-box.component';
import type { UserFilter } from '../user-enums';
import { AgencyPeople } from './agency-people.service';
import { UserItemComponent } from './user-item.component';
import { applyFilter } from './user-rows';

/** The agency's users. The list is read whole, so filter and search run here. */
@Component({
  selector: 'users',
  imports: [
    AddButtonComponent,
    ItemEmptyMessageComponent,
    ListHeadComponent,
    ListRowDirective,
    LongListComponent,
    SearchBoxComponent,
    TranslatePipe,
    UserItemComponent,
  ],
  template: `
    <list-head #head heading="users" [(searching)]="searching" (listsOpened)="filterOpened.emit()">
      <add-button [options]="[{ name: 'user', icon: 'person_add' }]" (chosen)="invite()" />
      @if (head.showsSearch()) {
        <search-box
          listSearch
          hint="users_search_hint"
          [text]="searchText()"
          [permanent]="head.onDesktop()"
          (typed)="searchText.set($event)"
          (cleared)="searchText.set('')"
          (left)="searchText.set(''); searching.set(false)"
        />
      }
    </list-head>
    <long-list
      [label]="'users' | translate"
      [rows]="rows()"
      [openRow]="userSelected()?.db_id"
      (opened)="onSelectedUser.emit($event)"
    >
      <p listHead class="count" role="status">
        @if (people.users.ended()) {
          {{ found().length }} {{ 'users' | translate }}
        }
      </p>
      <user-item
        *listRow="let user of rows()"
        [user]="user"
        [currentUserUid]="people.currentUserUid"
        (chosen)="people.run($event, user)"
      />
      <item-empty-message whenEmpty icon="person_search" [message]="searchText() ? 'users_not_found' : 'users_none'" />
      <div listEnd class="end">
        @if (isAlone()) {
          <p class="invite">{{ 'users_only_me' | translate }}</p>
        }
      </div>
    </long-list>
  `,
  styleUrl: './people-list.css',
})
export class UsersListComponent {
  /**
   * Required, as `found` reads it on each run. The parent owns the filter, and this component just
   * asks for the filters to be opened.
   */
  readonly userFilter = input.required<UserFilter>();
  readonly userSelected = input<UserEntry>();
  readonly onSelectedUser = output<UserEntry>();
  readonly filterOpened = output();
  /**
   * Tells the parent that an invitation went through. It carries no user.
   */
  readonly invited = output();

  /**
   * Not private, because the template reads its users and the current uid and calls `run` on it.
   */
  protected readonly people = inject(AgencyPeople);
  protected readonly searchText = signal('');
  protected readonly searching = signal(false);
  /**
   * Recomputed when the rows, the filter or the search text change. Its length is the number above
   * the list, which the template shows after `users.ended()`, since a count of partly read rows
   * would be too low. With 40 users read and 12 matching, it says 12.
   */
  protected readonly found = computed(() =>
    applyFilter(this.people.users.rows(), this.userFilter(), this.searchText()),
  );
  /** Without users, pass the `PagedList` itself, which shows loading and failures. */
  protected readonly rows = computed(() => (this.people.users.rows().length ? this.found() : this.people.users));

  /**
   * Counts the unfiltered rows, so a search with one match doesn't bring up the hint. It also
   * waits for the end of the list, because the first row alone proves nothing while more may
   * follow.
   */
  protected readonly isAlone = computed(() => this.people.users.ended() && this.people.users.rows().length === 1);

  /**
   * Without an invitation the search stays as it was. After one, the search is cleared first, as
   * its text could hide the new entry, and then the parent is told.
   */
  protected async invite(): Promise<void> {
    if (!(await this.people.invite())) return;
    this.searchText.set('');
    this.invited.emit();
  }
}
