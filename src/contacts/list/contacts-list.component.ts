/*
 * Shows the rows of a ContactRows and keeps them current. Signals derived from its filter, its
 * kind and the menu counters supply the title, the headings, the empty message and the add
 * options. A change to a single contact is put into the loaded rows at once, whereas uploads,
 * refusals and connection changes make the list read itself again after a pause. A contact that
 * was just added is handed to the rows first, so that the next load can place it, and is revealed
 * when that load has ended.
 */
import { DecimalPipe } from '@angular/common';
import {
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { debounceTime, filter, merge, pairwise, skip } from 'rxjs';
import { MenuCounters } from '#core/counters/menu-counters.service';
import { ConnectionStatusService } from '#core/environment/connection-status.service';
import { PlatformService } from '#core/environment/platform.service';
import { TextsService } from '#core/language/texts.service';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { SyncService } from '#core/offline/sync.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { PluralizePipe } from '#core/pipes/pluralize.pipe';
import { mayAdd } from '#core/user/own-rights';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { AddButtonComponent } from '#widgets/list-pane/add-button.component';
import { ListHeadComponent } from '#widgets/list-pane/list-head.component';
import { OfflineStripComponent } from '#widgets/list-pane/offline-strip.component';
import { ResultStripComponent } from '#widgets/list-pane/result-strip.component';
import type { ContactSummary } from '../contact';
import { type ContainerView, ContainerViewEnum } from '../contact-enums';
import { BulkActionsComponent } from './bulk-actions.component';
import { type ContactChange, ContactChanges } from './contact-changes.service';
import { contactKey, toRow } from './contact-key';
import { ContactListComponent } from './contact-list.component';
import type { ContactRows } from './contact-rows';
import { ContactSearchBarComponent } from './search/contact-search-bar.component';
import { type AddOption, headingIn, isFiltered, orderOf, showsCreatedAt } from './list-kind';

/**
 * Uploads of other kinds don't restart the list. The list of leads uses the same kinds, so an
 * uploaded person restarts it too.
 */
const KINDS = ['person', 'organization', 'lead'];
/** Debounce: one request after several uploads. */
const PAUSE = 300;

/** A list of contacts. Its head has the smart list's name, the count, the search and the filter. */
@Component({
  selector: 'contacts-list, leads-list',
  imports: [
    AddButtonComponent,
    BulkActionsComponent,
    ContactListComponent,
    ContactSearchBarComponent,
    DecimalPipe,
    ItemEmptyMessageComponent,
    ListHeadComponent,
    OfflineStripComponent,
    PluralizePipe,
    ResultStripComponent,
    TranslatePipe,
  ],
  templateUrl: './contacts-list.component.html',
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class ContactsListComponent {
  readonly rows = input.required<ContactRows>();
  /** The key of the contact that is open beside the list. */
  readonly openKey = input<string>();
  readonly containerViewChange = output<ContainerView>();
  readonly afterSelectContact = output<ContactSummary>();
  readonly afterContactCreate = output<ContactSummary>();

  readonly #counters = inject(MenuCounters);
  readonly #navigation = inject(Navigation);
  readonly #permissions = inject(PermissionStoreService);
  protected readonly locale = inject(TextsService).locale;
  protected readonly views = ContainerViewEnum;
  protected readonly search = viewChild(ContactSearchBarComponent);

  protected readonly shown = viewChild.required(ContactListComponent);
  /**
   * The key of an added contact that is still to be revealed, or empty if there is none.
   */
  readonly #toReveal = signal('');
  protected readonly searchToggle = signal(false);

  protected readonly kind = computed(() => this.rows().kind);
  /**
   * The list of contacts has no contactType, so the right is then looked up for 'contact'. Without
   * the right there are no options.
   */
  protected readonly additions = computed(() =>
    mayAdd(this.#permissions.rules(), this.kind().contactType ?? 'contact') ? this.kind().add : [],
  );
  protected readonly list = computed(() => this.rows().list);
  protected readonly filterParams = computed(() => this.rows().filter());
  protected readonly smartList = computed(() => this.filterParams().smart_list || 'all');
  /**
   * 'birthdays_month' is its own title, while 'all' takes the source, such as 'contacts'.
   */
  protected readonly title = computed(() => (this.smartList() === 'all' ? this.kind().source : this.smartList()));
  protected readonly pending = computed(() => this.#counters.count(this.kind().source));
  /**
   * Rows from the device are sorted by sortStored, with favorites first and then by name, whatever
   * the filter says. Their headings must therefore be those of 'asc', even with 'desc' or
   * 'recently_created' in the filter.
   */
  protected readonly heading = computed(() =>
    headingIn(this.rows().fromDevice() ? 'asc' : orderOf(this.filterParams())),
  );
  protected readonly showCreatedAt = computed(() => showsCreatedAt(this.filterParams(), this.kind()));
  /**
   * Off while the rows come from the device, so an empty list then says 'smart_list_empty' and not
   * 'nobody_fits_filter'.
   */
  protected readonly filterActive = computed(() => isFiltered(this.filterParams()) && !this.rows().fromDevice());
  protected readonly inactives = computed(() => this.smartList() === 'inactives');
  protected readonly emptyMessage = computed(() => {
    if (this.filterActive()) return 'nobody_fits_filter';
    // Without a connection the list is incomplete, so don't say that the agency has no contacts.
    return this.smartList() === 'all' && !this.rows().fromDevice() ? this.kind().empty : 'smart_list_empty';
  });

  constructor() {
    // Waits until the list has loaded and rendered, because the new row may not be there before.
    // Emptying the key afterwards keeps later loads from revealing the same contact again.
    afterRenderEffect(() => {
      if (!this.#toReveal() || this.list().loading()) return;
      this.shown().reveal(this.#toReveal());
      this.#toReveal.set('');
    });
    const sync = inject(SyncService);
    const uploaded = sync.uploaded.pipe(filter(({ kind }) => KINDS.includes(kind)));
    // The value itself isn't looked at: after the first one, each restarts the list, whichever
    // state it reports.
    const reconnected = inject(ConnectionStatusService).isConnected().pipe(skip(1));
    const { isInstalledApp } = inject(PlatformService);
    const { changes } = inject(ContactChanges);
    // Compares two successive keys so that only closing counts: 'person-12' followed by undefined
    // passes, 'person-12' followed by 'person-13' doesn't.
    const closed = toObservable(this.openKey).pipe(
      pairwise(),
      filter(([before, now]) => !!before && !now),
    );
    // The installed app reads the list after the upload: before that, the server's reply would show the old values.
    const changed = merge(changes, closed, inject(Screen).shownAgain).pipe(filter(() => !isInstalledApp));
    // Outside the installed app, a change is followed at once and also read again after the pause.
    // Uploads at 0, 100 and 250 ms lead to a single restart at 550 ms.
    const followings = [
      changes.subscribe((change) => this.#follow(change)),
      merge(uploaded, sync.refused, reconnected, changed)
        .pipe(debounceTime(PAUSE))
        .subscribe(() => this.list().restart()),
    ];
    // The services can outlive this component, and without this they would go on restarting a list
    // whose view is gone.
    inject(DestroyRef).onDestroy(() => followings.forEach((following) => following.unsubscribe()));
  }

  /** Desktops always show the search, so it is also emptied. */
  protected onHideSearch(): void {
    this.searchToggle.set(false);
    this.search()?.searchTerm.set('');
  }

  protected async add({ form, params, type }: AddOption): Promise<void> {
    const contact = await this.#navigation.openModal(form, params, LARGE_FORM);
    if (!contact) return;
    // The key and the row are built from the type, so the option's own type fills in where the
    // saved record names none.
    const created = { ...contact, type: contact.type ?? type };
    // Must be set before the restart, since the load inserts this contact below the favorites if
    // the server's first page lacks it.
    this.rows().created = toRow(created);
    this.list().restart();
    this.#toReveal.set(contactKey(created));
    this.afterContactCreate.emit(created);
  }

  protected bulkFinished(): void {
    this.shown().scrollToTop();
    this.list().restart();
    this.search()?.reloadContacts();
  }

  /**
   * Puts one change into the three places that hold contacts: created, the list and the checked
   * ones. A change without a row means that the contact is gone. If created kept its former value,
   * the next load could insert a removed contact again.
   */
  #follow({ key, row }: ContactChange): void {
    const { created } = this.rows();
    if (created && contactKey(created) === key) this.rows().created = row;
    if (row) this.list().replace(key, row);
    else this.list().remove(key);
    // An empty array adds nothing in flatMap, so a removed contact drops out: three checked
    // contacts become two. If nothing was checked, the value stays undefined.
    this.rows().checked.update((checked) =>
      checked?.flatMap((contact) => (contactKey(contact) === key ? (row ?? []) : contact)),
    );
  }
}
