/*
 * Decides which additions a user is offered for a record, and opens the form for the chosen one.
 * `add` hands the action to `#open`, which picks the form and fills it with the subject's records,
 * and then pairs the form's result with the action. Appointments share one path, because `KINDS`
 * leads from their action back to the kind. `add` doesn't repeat the check of `isOffered`, so a
 * menu has to ask that first.
 */
import { inject, Injectable } from '@angular/core';
import { catchError, firstValueFrom, of } from 'rxjs';
import { allAppointmentKinds, kindsOffered } from '#calendar/appointment-kinds';
import { type CalendarItemKind, CalendarItemTypeEnum } from '#calendar/calendar-enums';
import { CalendarItems } from '#calendar/calendar-items.service';
import { CalendarRights } from '#calendar/calendar-rights.service';
import type { Contact } from '#contacts/contact';
import type { Contract } from '#contracts/contract';
import { hasProperties } from '#core/agency/has-properties';
import { Navigation } from '#core/navigation/navigation.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { getAccountType, getCurrentDatabase } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { UsersService } from '#core/user/users.service';
import type { Deal } from '#deals/deal';
import { DealCreation } from '#deals/inputs/deal-creation.service';
import { reserveParamsOf } from '#deals/reserves/reserve-rules';
import type { Lease } from '#leases/lease';
import type { Property } from '#properties/property';
import { LARGE_FORM, SLIM_FORM } from '#core/navigation/modal-sizes';
import type { ActionKey, AddedActivity, PlanKey } from '../names';
import { linkToDeal } from '../notes/note-content';

/** The record that an activity is added to. Deals come with their contact. */
export interface ActivitySubject {
  /** The id and type with which its timeline is requested. */
  id: string;
  type: string;
  contact?: Contact | undefined;
  deal?: Deal;
  property?: Property;
  lease?: Lease;
  contract?: Contract;
}

/** The action that plans an appointment of the given kind. */
export const planKey = (kind: CalendarItemKind): PlanKey => (kind === 'whatsapp' ? kind : `timeline_add_${kind}`);

/**
 * The inverse of `planKey`: `timeline_add_call` leads to `call`, and `whatsapp` to itself. An
 * action without an appointment kind has no entry, which is how `isOffered` tells the two groups
 * apart.
 */
const KINDS: Partial<Record<ActionKey, CalendarItemKind>> = Object.fromEntries(
  allAppointmentKinds().map((kind) => [planKey(kind), kind]),
);

/** Decides what the user may add to records, and opens the forms. */
@Injectable({ providedIn: 'root' })
export class Activities {
  readonly #navigation = inject(Navigation);
  readonly #calendar = inject(CalendarItems);
  readonly #calendarRights = inject(CalendarRights);
  readonly #deals = inject(DealCreation);
  readonly #users = inject(UsersService);
  readonly #permissions = inject(PermissionStoreService);
  readonly #user = inject(CurrentUserService).user;

  /**
   * The order of the checks matters. Appointments are decided by the account type and the write
   * access to the user's own calendar, and the status of the deal limits reserves, both before
   * admins are let through. So an admin isn't offered a reserve for a lost deal either.
   */
  isOffered(action: ActionKey, { deal }: Pick<ActivitySubject, 'deal'>): boolean {
    const user = this.#user();
    if (!user) return false;
    const accountType = getAccountType(user.profile);
    const kind = KINDS[action];
    if (kind) return kindsOffered(accountType).includes(kind) && this.#calendarRights.onCalendar(user.uid).write;
    // Lost deals can't hold a property. Won ones have theirs, or get it on their own page.
    if (action === 'add_reserve' && (!hasProperties(accountType) || (deal && deal.status !== 'in progress')))
      return false;
    if (this.#permissions.isAdmin()) return true;
    if (action === 'timeline_add_deal') return this.#deals.allowed();
    // Notes and e-mails belong to no area and are offered to users who get this far. Documents and
    // reserves need a rule for the user's own records that starts with `read_write`; a missing
    // rule counts as a no.
    const area = action === 'documents' ? 'document' : action === 'add_reserve' ? 'reserve' : undefined;
    return !area || !!this.#permissions.rules()[area]?.own?.startsWith('read_write');
  }

  /** Returns undefined if the user has canceled the form. */
  async add(action: ActionKey, subject: ActivitySubject): Promise<AddedActivity | undefined> {
    // `#open` returns unknown because each form has its own result. The cast ties that result to
    // the action, so a changed form needs a matching change in `AddedActivity`.
    const item = await this.#open(action, subject);
    return item ? ({ action, item } as AddedActivity) : undefined;
  }

  #open(action: ActionKey, subject: ActivitySubject): Promise<unknown> {
    const { contact, deal, property, lease, contract } = subject;
    // Text templates use the address of a lease's or contract's property, for example.
    const home = property ?? ((lease ?? contract)?.property as Property | null | undefined) ?? undefined;
    // `home` is the subject's own property, otherwise that of the lease, otherwise that of the
    // contract. The contract is asked only if there is no lease, even if the lease has no
    // property.
    const records = { contact, deal, property: home, lease, contract };
    switch (action) {
      case 'timeline_add_note':
        return this.#writeNote(subject);
      case 'documents':
        return this.#navigation.openModal('DocumentFormComponent', records, LARGE_FORM);
      case 'timeline_add_deal':
        return this.#deals.open({ contact });
      case 'timeline_add_email': {
        // The form gets only the key and title of the deal, with `db_id` as the key if `db_key` is
        // empty. `propertyKey` comes from the subject's own property, not from `home`.
        const about = deal && { db_key: deal.db_key || deal.db_id!, title: deal.title };
        const params = { contact, deal: about, propertyKey: property?.db_id };
        return this.#navigation.openModal('SendEmailComponent', params, LARGE_FORM);
      }
      case 'add_reserve': {
        const ofDeal = deal && reserveParamsOf(deal, contact ?? null);
        // `ofDeal` comes last, so its values win over the ones before it. Without a deal it is
        // undefined, and spreading that adds nothing. A property that the subject brings along
        // can't be removed, unless `ofDeal` says otherwise.
        const params = { property, canRemoveProperty: !property, contact, ...ofDeal };
        return this.#navigation.openModal('PropertyReserveFormComponent', params, SLIM_FORM);
      }
      default: {
        // The cases above cover the actions without a kind, so the lookup has to succeed here. The
        // enum then turns the name into the number that the calendar uses, for example `call` into
        // 1 and `visit` into 3.
        const itemType = CalendarItemTypeEnum[KINDS[action]!];
        return this.#calendar.openForm({ ...records, itemType, parentPropertyCode: property?.code });
      }
    }
  }

  /**
   * The form gets the users as a parameter, so it opens only after they have been read. If reading
   * fails, the list is empty and the note can still be written. Needs a signed-in user.
   */
  async #writeNote({ id, type, deal }: ActivitySubject): Promise<unknown> {
    const reading = this.#users.getProfilesToTimelineNote(getCurrentDatabase(this.#user()!.profile));
    const users = await firstValueFrom(reading.pipe(catchError(() => of([]))));
    const params = { action: 'POST' as const, entry_id: id, entry_type: type, users, links: linkToDeal(deal) };
    return this.#navigation.openModal('NoteFormModalComponent', params, SLIM_FORM);
  }
}
