/*
 * Searches the members of one network and removes them one by one after a confirmation. A search
 * starts with the button or the Enter key, not while typing, and passes through a subject so that
 * only the latest one delivers rows. The template tells three states apart: no search yet,
 * loading, and a result that may be empty. A removal changes the rows on screen directly, without
 * searching again.
 */
import { Component, inject, input, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, firstValueFrom, of, Subject, switchMap } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { NoticeService } from '#core/notices/notice.service';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { SearchBoxComponent } from '#widgets/search/search-box.component';
import type { NetworkMemberRow } from '../network';
import { NetworkService } from '../network.service';

/**
 * Shared by the error notices of both searching and removing.
 */
const BRIEF = { duration: 2000 };

/** Finds members of a network by name or e-mail address, and removes them. */
@Component({
  selector: 'network-members-modal',
  imports: [
    ItemEmptyMessageComponent,
    ListRowDirective,
    ListTextComponent,
    LongListComponent,
    PageHeaderComponent,
    ProfileImageComponent,
    SearchBoxComponent,
    TranslatePipe,
  ],
  template: `
    <page-header [title]="'remove_member_network' | translate" />
    <div class="search">
      <search-box
        permanent
        hint="network_member_search_hint"
        [text]="searchTerm()"
        (typed)="searchTerm.set($event)"
        (cleared)="searchTerm.set('')"
        (left)="searchTerm.set('')"
        (pressed)="inputKeyDown($event)"
      />
      <button type="button" class="button" (click)="searchMembers()">{{ 'search' | translate }}</button>
    </div>
    @if (searchResult() || showLoading()) {
      @let rows = showLoading() ? undefined : searchResult();
      <long-list [label]="'network_members' | translate" [rows]="rows" [key]="keyOf" [firstRows]="10" [drawAhead]="150">
        <ng-container *listRow="let row of rows">
          <profile-image
            classCss="image-contact"
            [profileImageUrl]="row.profile_image_url"
            [letterProfileImage]="row.fullname"
          />
          <list-text [main]="row.fullname" [more]="row.function" />
          <button
            type="button"
            class="icon-button"
            [attr.aria-label]="('remove' | translate) + ': ' + row.fullname"
            (click)="removeMembers(row)"
          >
            <i class="icon" aria-hidden="true">remove_circle_outline</i>
          </button>
        </ng-container>
        <item-empty-message whenEmpty icon="search_off" message="none_result" />
      </long-list>
    } @else {
      <item-empty-message icon="person_search" message="network_member_search_first" />
    }
  `,
  styles: `
    :host {
      --row-cursor: default;
      display: flex;
      flex-direction: column;
      block-size: 520px;
    }
    .search {
      display: grid;
      grid-template-columns: minmax(0, 1fr) auto;
      gap: 8px;
      padding: 12px 16px;
    }
  `,
})
export class NetworkMembersModalComponent {
  readonly networkDatabase = input.required<string>();

  readonly #networks = inject(NetworkService);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  /**
   * Carries the trimmed terms from searchMembers to the pipeline in the constructor.
   */
  readonly #searches = new Subject<string>();

  protected readonly searchTerm = signal('');
  /**
   * Undefined until a search succeeds, which shows the hint to search first. An empty array is
   * truthy in the template, so a search without matches shows the list with its own message.
   */
  protected readonly searchResult = signal<readonly NetworkMemberRow[] | undefined>(undefined);
  /**
   * While true, the template passes undefined instead of the rows, so old results aren't shown as
   * if they belonged to the new term.
   */
  protected readonly showLoading = signal(false);
  /** A user may be a member through several agencies. */
  protected readonly keyOf = ({ db_id, database }: NetworkMemberRow): string => `${db_id} ${database}`;

  constructor() {
    // switchMap drops a running search when a new term arrives, so a slow answer can't overwrite a
    // newer one. The error is caught inside it, on the single request; caught further out, the
    // first failure would end the stream and later searches would have no effect.
    this.#searches
      .pipe(
        switchMap((term) =>
          this.#networks.getUserMemberNetwork(this.networkDatabase(), term).pipe(catchError(() => of(undefined))),
        ),
        takeUntilDestroyed(),
      )
      .subscribe((rows) => {
        // Undefined stands for a failed request here, whereas an empty array is a valid answer.
        // After a failure the previous rows are kept and come back into view.
        if (rows) this.searchResult.set(rows);
        else this.#notices.error('error_on_get_users', BRIEF);
        // Runs for failures as well, since they arrive as a value. A search that was replaced
        // never gets here, so loading lasts until the latest one answers.
        this.showLoading.set(false);
      });
  }

  searchMembers(): void {
    const term = this.searchTerm().trim();
    // A term of blanks is trimmed to nothing and ignored, leaving rows and loading state
    // untouched; ' ab ' is searched as 'ab'.
    if (!term) return;
    this.showLoading.set(true);
    this.#searches.next(term);
  }

  inputKeyDown({ key }: KeyboardEvent): void {
    if (key === 'Enter') this.searchMembers();
  }

  /**
   * Asks first, then removes, and touches the list only after success. Refusing the question ends
   * it before any request.
   */
  async removeMembers(row: NetworkMemberRow): Promise<void> {
    const question = { title: 'remove_member_network', message: 'remove_member_network_subtitle', danger: true };
    const style = 'charged-confirmation-alert';
    if (!(await this.#dialogs.confirm({ ...question, style, params: { name: row.fullname } }))) return;
    try {
      // The member is addressed by user and agency database together, the same pair that makes up
      // the row's key.
      const removal = this.#networks.removeNetworkGroupMember(this.networkDatabase(), row.db_id, row.database);
      // firstValueFrom subscribes and gives a promise that can be awaited. It also rejects if the
      // removal completes without emitting a value.
      await this.#dialogs.during(firstValueFrom(removal));
    } catch (key) {
      // The caught value itself is turned into the key of the notice. Returning here keeps the
      // row, as the member hasn't been confirmed as removed.
      this.#notices.error(String(key), BRIEF);
      return;
    }
    // Filters whatever rows are current, which may come from a newer search. Comparing whole keys
    // matters when a user is listed twice: removing '7 a' leaves '7 b' in place.
    this.searchResult.update((rows) => rows?.filter((other) => this.keyOf(other) !== this.keyOf(row)));
  }
}
