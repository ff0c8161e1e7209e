/*
 * Shows the rows of one ContactRows in a pane and opens the smart lists or the filter panel over
 * them, as containerView says. The filter panel edits a draft, while a chosen smart list is merged
 * into the current filter. Both ways end in apply, which hands the filter to the rows and returns
 * to the plain list. The rows do the loading, and this component only reads their signals.
 */
import { Component, computed, inject, input, linkedSignal, type OnInit, output, signal } from '@angular/core';
import { MenuCounters } from '#core/counters/menu-counters.service';
import { getAccountType } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { ListPaneComponent } from '#widgets/list-pane/list-pane.component';
import { fetchAhead } from '#widgets/lists/fetch-ahead';
import { SmartListCatalog, type SmartListEntry } from '#widgets/smart-lists/smart-list-catalog.service';
import { SmartListComponent } from '#widgets/smart-lists/smart-list.component';
import type { ContactFilters, ContactSummary } from '../contact';
import { type ContainerView, ContainerViewEnum } from '../contact-enums';
import type { ContactRows } from './contact-rows';
import { ContactsListComponent } from './contacts-list.component';
import { FilterContactsComponent } from './search/filter-contacts.component';

/** A contact list. The smart lists and the filter open above it. */
@Component({
  selector: 'contacts-container',
  imports: [ContactsListComponent, FilterContactsComponent, ListPaneComponent, SmartListComponent],
  template: `
    <list-pane>
      @if (rows().kind.source === 'leads') {
        <leads-list
          [rows]="rows()"
          [openKey]="openKey()"
          (containerViewChange)="changeView($event)"
          (afterSelectContact)="afterSelectContact.emit($event)"
          (afterContactCreate)="afterContactCreate.emit($event)"
        />
      } @else {
        <contacts-list
          [rows]="rows()"
          [openKey]="openKey()"
          (containerViewChange)="changeView($event)"
          (afterSelectContact)="afterSelectContact.emit($event)"
          (afterContactCreate)="afterContactCreate.emit($event)"
        />
      }
      @if (containerView() === views.Smartlist) {
        <smart-list
          #over
          over
          [sourcePage]="rows().kind.source"
          [countPending]="countPending()"
          [selectedSmartListFilter]="rows().filter().smart_list || 'all'"
          [accountType]="accountType()"
          (onSelect)="onSmartListSelect($event)"
          (onClose)="changeView(views.List)"
        />
      }
      @if (containerView() === views.Filter) {
        <ng-container over>
          @defer (on immediate) {
            <filter-contacts
              #over
              [(filterParams)]="draft"
              [accountType]="accountType()"
              [enabledTagsCheckbox]="!rows().kind.contactType"
              (onFilter)="apply(draft())"
              (onClose)="changeView(views.List)"
            />
          }
        </ng-container>
      }
    </list-pane>
  `,
})
export class ContactsContainerComponent implements OnInit {
  readonly rows = input.required<ContactRows>();
  /** The key of the contact that is open beside the list. */
  readonly openKey = input<string>();
  readonly afterSelectContact = output<ContactSummary>();
  readonly afterContactCreate = output<ContactSummary>();

  readonly #catalog = inject(SmartListCatalog);
  readonly #counters = inject(MenuCounters);
  readonly #users = inject(CurrentUserService);
  protected readonly views = ContainerViewEnum;
  /**
   * One value decides about both panels, so they are never open together.
   */
  protected readonly containerView = signal<ContainerView>(ContainerViewEnum.List);
  /** The filter as edited in the panel, before it is applied. */
  protected readonly draft = linkedSignal<ContactFilters>(() => this.rows().filter());
  /**
   * ContactRows sets this counter under the same source whenever the server replies, so the number
   * needs no request of its own. Replies from the device leave it as it was.
   */
  protected readonly countPending = computed(() => this.#counters.count(this.rows().kind.source));
  protected readonly accountType = computed(() => getAccountType(this.#users.user()?.profile));

  constructor() {
    fetchAhead((registry) => [import('../details/person-details.component'), registry.block('timeline')]);
  }

  /**
   * A required input can't be read in the constructor, because it has no value before the first
   * binding. That is why the rows begin here.
   */
  ngOnInit(): void {
    const { source, smartLists } = this.rows().kind;
    this.#catalog.register(source, smartLists);
    // Rows that were already loaded stay visible while they are read again, unless another smart
    // list has been stored since.
    this.rows().begin();
  }

  /** Closing the panel discards changes that weren't applied. */
  protected changeView(view: ContainerView): void {
    // The linked draft starts anew only when the filter of the rows changes. Closing the panel
    // changes no filter, so without this line the discarded edits would be there when it opens
    // again.
    this.draft.set(this.rows().filter());
    this.containerView.set(view);
  }

  protected onSmartListSelect({ filter }: SmartListEntry): void {
    // The other filters stay: with a tag set, choosing 'birthdays_month' asks for contacts that
    // meet both. The entry 'all' is passed by its name too, so it replaces the stored choice,
    // which a missing smart list wouldn't do.
    this.apply({ ...this.rows().filter(), smart_list: filter });
  }

  protected apply(filter: ContactFilters): void {
    // If the load fails and there were rows before, ContactRows restores the former filter, and
    // the linked draft follows it.
    this.rows().apply(filter);
    // The draft is read back from the rows because they may have changed the order: for contacts,
    // 'pending' with 'asc' is kept as 'recently_created'.
    this.changeView(ContainerViewEnum.List);
  }
}
