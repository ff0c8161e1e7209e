/*
 * Wraps modals, popovers and loading of lists in promises that give an item's form plain values.
 * Search results come back in different shapes, so the methods reduce them to one contact, one
 * record with its contact, a list of properties or one responsible user. For records, the draft's
 * present contact decides whether the record's own contact is passed on. An undefined contact in a
 * `PickedRecord` tells the form to keep what it has.
 */
import { inject, Injectable } from '@angular/core';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { MEDIUM } from '#core/navigation/modal-sizes';
import type { RecordKey } from '#core/navigation/names';
import { firstValueFrom } from 'rxjs';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { UsersService } from '#core/user/users.service';
import type { Deal } from '#deals/deal';
import { DealService } from '#deals/deal.service';
import { PropertyPicker } from '#properties/inputs/property-picker.service';
import { UsersSelectComponent } from '#widgets/users/users-select.component';
import type { CalendarLink } from '../calendar-item';
import type { ItemContact, ItemProperty, ItemRecord } from '../names';
import { asResponsible, type Draft } from './item-draft';

/** A deal, lease or contract, and the contact that comes with it. */
export interface PickedRecord {
  record: ItemRecord;
  contact: ItemContact | null | undefined;
}

/** Opens the pickers of other areas for an item's form. Each resolves with undefined when the user cancels. */
@Injectable({ providedIn: 'root' })
export class ItemPickers {
  readonly #navigation = inject(Navigation);
  readonly #properties = inject(PropertyPicker);
  readonly #users = inject(UsersService);
  readonly #deals = inject(DealService);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);

  async contact(): Promise<ItemContact | undefined> {
    const params = { searchOption: 'contact', searchContactOption: 'all' } as const;
    // The modal may return nothing, one contact or an array. Wrapping and flattening turns these
    // into a single list, so `[0]` gives the contact, the first of several, or undefined.
    return [(await this.#navigation.openModal('SearchModalComponent', params, MEDIUM)) ?? []].flat()[0];
  }

  async record(type: CalendarLink['type'], { parent }: Draft): Promise<PickedRecord | undefined> {
    if (type === 'Lease') {
      const params = { search_text: 'active', search_type: 'status' } as const;
      const lease = await this.#navigation.openModal('LeaseSearch', params, MEDIUM);
      // The first tenant is used only if the draft has no contact yet.
      return lease && { record: lease, contact: parent ? undefined : lease.tenants[0] };
    }
    if (type === 'Contract') {
      const params = { searchText: 'active', searchType: 'status' } as const;
      const contract = await this.#navigation.openModal('ContractSearchComponent', params, MEDIUM);
      // Unlike a lease, a contract passes on its first contact even if the draft already has one,
      // and the form then replaces it.
      return contract && { record: contract, contact: contract.contacts[0] };
    }
    const deal = await this.#navigation.openModal(
      'DealSearchComponent',
      { contact_id: parent?.db_id ?? '', contact_type: parent?.type ?? '', showAddButton: true, pipeline_type: 'all' },
      MEDIUM,
    );
    if (!deal) return undefined;
    // Without a contact in the draft, the deal's contact is taken and no participants are read.
    // Example: the draft has contact 7 and the deal's client is 5. If 7 is among the participants,
    // the contact stays undefined and the item keeps 7; if not, it moves to 5.
    const contact = parent && (await this.#takesPart(parent.db_id, deal)) ? undefined : deal.contact;
    return { record: { db_key: deal.db_key, title: deal.title }, contact };
  }

  /** Whether a contact is a participant of a deal, like the second of a couple. Then the item stays with that contact. */
  async #takesPart(contact: RecordKey, { db_key, contact: client }: Deal): Promise<boolean> {
    // Both cases are settled without a request: there is no client to switch to, or the client is
    // the same contact. Keys are compared as strings, because they may be numbers in one place and
    // text in another.
    if (!client || String(client.db_id) === String(contact)) return false;
    // A failed read counts as "not a participant", so the deal's client is used and the user's
    // choice of deal isn't lost.
    const read = await this.#dialogs.during(firstValueFrom(this.#deals.getDeal(db_key)).catch(() => undefined));
    return !!read?.deal.deal.participants?.some((one) => String(one.participant_id) === String(contact));
  }

  async properties({ links }: Draft, several: boolean): Promise<ItemProperty[]> {
    const dealId = links.find((link) => link.type === 'Deal')?.link_id ?? null;
    const params = {
      dealId,
      showFilter: true,
      showIconMoney: true,
      propertySearchType: 'properties',
    } as const;
    // Both branches give an array, which is empty after a cancelled single pick, so callers need
    // only check its length.
    return several ? this.#properties.pickMany(params) : [(await this.#properties.pickOne(params)) ?? []].flat();
  }

  /** Picks one of the active users for whom `isOffered` returns true. */
  async user(element: Element, isOffered: (uid: string) => boolean): Promise<Draft['user'] | undefined> {
    const all = await firstValueFrom(this.#users.getAllUsers()).catch(() => this.#notices.error('list_load_error'));
    if (!all) return undefined;
    // A user without an `active` value counts as active; only an explicit false excludes one.
    const users = all.filter((user) => user.active !== false && isOffered(user.uid));
    const [picked] =
      (await this.#navigation.openPopover(UsersSelectComponent, { users }, { element, style: 'users-popover' })) ?? [];
    // The choice is matched by key with the loaded list, so `asResponsible` receives a user from
    // that list. After a cancel, `picked` is undefined.
    const user = users.find(({ db_id }) => db_id === picked?.db_id);
    return user && asResponsible(user);
  }
}
