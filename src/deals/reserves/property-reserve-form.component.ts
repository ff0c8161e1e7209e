/*
 * Creates or edits a reserve or proposal, and turns a reserve into a proposal. #opened holds the
 * record as the form began with it, from the server or built from the inputs, and propertyReserve
 * is the working state that fields and pickers change; setting #opened resets it. ReserveClashes
 * follows that state and supplies unavailable dates and an existing reserve, which a card lets the
 * user open, take over or dismiss. On saving, edits to a stored reserve are merged into its latest
 * state, the record is created or updated, and the screen closes with it.
 */
import { Component, computed, inject, input, linkedSignal, signal, untracked } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { form, FormField, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { type Contact, contactName } from '#contacts/contact';
import type { SearchOption } from '#contacts/contact-enums';
import type { FoundContact } from '#contacts/inputs/found-contact.component';
import { Dates } from '#core/dates/dates.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { MEDIUM, SLIM } from '#core/navigation/modal-sizes';
import type { RecordKey } from '#core/navigation/names';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { Merging } from '#core/notices/merging.service';
import { NoticeService } from '#core/notices/notice.service';
import type { RequestError } from '#core/requests/request-error';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { HomeHolders } from '#properties/inputs/home-holders.service';
import { PropertyPicker } from '#properties/inputs/property-picker.service';
import { PropertyChanges } from '#properties/list/property-changes.service';
import { PropertySearchType } from '#properties/property-enums';
import { DateTimePickerComponent } from '#widgets/dates/date-time-picker.component';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { FormSaving } from '#widgets/forms/form-saving';
import { OptionChipsComponent } from '#widgets/forms/option-chips.component';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { besideHelp } from '#widgets/popovers/beside-help';
import type { DealInterest } from '../deal-enums';
import { AmountFieldComponent } from '../inputs/amount-field.component';
import {
  fillPropertyReserve,
  finalityOf,
  type PropertyReserve,
  PropertyReserveAction,
  PropertyReserveCardType,
  PropertyReserveParentPage,
  type PropertyToReserve,
  reserveGuarantees,
} from '../property-reserve';
import { PropertyReserveService } from '../property-reserve.service';
import { dealRefusals } from '../server-refusals';
import { PropertyReserveCardComponent } from './property-reserve-card.component';
import { ReserveClashes } from './reserve-clashes';
import { ReserveLinkComponent } from './reserve-link.component';
import { linksOf } from './reserve-links';
import { defaultPeriod, ofProperty, reserveFault } from './reserve-rules';
import { ReserveRulesInfoComponent } from './reserve-rules-info.component';

/**
 * Translates the finality of a reserve into the interest that the property picker filters by, such
 * as 'sale' into 'buy'. An unknown finality gives undefined and so no filter.
 */
const INTERESTS: Record<string, DealInterest> = { sale: 'buy', rent: 'rent', vacation_rental: 'vacation_rental' };

/**
 * Fills all contact fields even without a contact. As change() spreads the result over the record,
 * removing a contact thus clears the old key, name and image instead of leaving them behind.
 */
function ofContact(contact: Contact | FoundContact | null | undefined): Partial<PropertyReserve> {
  return {
    contact_id: contact?.db_id ?? null,
    contact_type: contact?.type ?? '',
    contact_name: contact ? contactName(contact) : '',
    contact_image_url: contact?.profile_image_url ?? null,
  };
}

/**
 * The contact type counts too, so equal contact keys of different types are different contacts.
 */
const isForTheSame = (one: PropertyReserve, other: PropertyReserve): boolean =>
  (['property_id', 'contact_id', 'contact_type'] as const).every((key) => one[key] === other[key]);

/** Edits a reserve or proposal, and warns of conflicts. Closes with the saved record. */
@Component({
  selector: 'property-reserve-form',
  imports: [
    AmountFieldComponent,
    DateTimePickerComponent,
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    InputTextareaComponent,
    OptionChipsComponent,
    PropertyReserveCardComponent,
    ReserveLinkComponent,
    TranslatePipe,
  ],
  templateUrl: './property-reserve-form.component.html',
  styleUrl: '../inputs/field-rows.css',
  styles: `
    form {
      display: grid;
      gap: 12px;
    }
    .band {
      display: flex;
      gap: 8px;
      margin: 0;
      padding: 12px 16px;
      border-radius: var(--corner-card);
      background: var(--waiting-ground);
      color: var(--waiting);
    }
    .spinner {
      margin: 48px auto;
    }
  `,
})
export class PropertyReserveFormComponent {
  readonly property = input<PropertyToReserve>();
  readonly canRemoveProperty = input<boolean>();
  readonly dealId = input<string>();
  readonly dealTitle = input<string>();
  readonly dealInterest = input<string>();
  readonly dealValue = input<number>();
  readonly contact = input<Contact | null>();
  /** Whether this is a proposal. With `reserveId`, that reserve is turned into one. */
  readonly proposal = input<boolean>();
  readonly reserveId = input<RecordKey>();
  readonly screen = inject<Screen<PropertyReserve>>(Screen);

  readonly #reserves = inject(PropertyReserveService);
  readonly #merging = inject(Merging);
  readonly #properties = inject(PropertyPicker);
  readonly #holders = inject(HomeHolders);
  readonly #propertyChanges = inject(PropertyChanges);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #timeZone = inject(Dates).style().timeZone;
  /**
   * Read once when the form is created, so a user must be signed in by then.
   */
  readonly #user = inject(CurrentUserService).user()!;
  protected readonly permissions = inject(PermissionStoreService);

  /**
   * Without a reserveId the params are undefined, and the resource stays idle without sending a
   * request.
   */
  protected readonly stored = rxResource({
    params: this.reserveId,
    stream: ({ params }) => this.#reserves.getReserve(params),
  });
  /**
   * A new reserve is ready at once, a stored one after it has loaded.
   */
  protected readonly ready = computed(() => !this.reserveId() || this.stored.hasValue());
  /**
   * Depends on the loaded record alone. The builders read inputs and other signals, and without
   * untracked() a change of one of them would rebuild the record and discard what the user has
   * typed. It is writable because #openFound() replaces the record.
   */
  readonly #opened = linkedSignal(() => {
    const stored = this.stored.hasValue() ? this.stored.value() : undefined;
    return untracked(() => (stored ? this.#toEdit(stored) : this.#newReserve()));
  });
  /**
   * Starts as the very object in #opened and returns to it whenever #opened changes.
   */
  protected readonly propertyReserve = linkedSignal(this.#opened);
  /**
   * Receives signals rather than values, so the search for conflicts follows the user's changes.
   * It must be created after propertyReserve and stored, which it is handed here.
   */
  protected readonly clashes = new ReserveClashes(this.propertyReserve, {
    property: this.property,
    dealId: this.dealId,
    stored: computed(() => (this.stored.hasValue() ? this.stored.value() : undefined)),
  });
  protected readonly form = form(this.propertyReserve, (path) =>
    validate(path, ({ value }) => {
      // The rule covers the whole record, not a single field. It reads signals, so it runs again
      // when other unavailable dates arrive, even if the user has typed nothing.
      const message = reserveFault(value(), this.clashes.unavailableDates(), this.#timeZone);
      return message ? { kind: 'reserve', message } : undefined;
    }),
  );
  protected readonly attempts = new SaveAttempts(this.form, 'reserve-form');
  /**
   * Compares by identity: any change makes a new object and counts as an edit, even if the user
   * restores the old values.
   */
  protected readonly saving = new FormSaving(() => this.propertyReserve() !== this.#opened());

  protected readonly guarantees = reserveGuarantees;
  protected readonly chosenGuarantees = computed(() =>
    reserveGuarantees.filter((key) => this.propertyReserve().guarantee[key]),
  );
  protected readonly links = computed(() => linksOf(this.propertyReserve(), (key) => this.#texts.getTranslation(key)));
  /** The contact that the user has searched for. A linked deal replaces any other by its own. */
  readonly #contactSelected = signal<FoundContact | undefined>(undefined);
  /** Key of the found reserve that the user doesn't want to use. */
  readonly #dismissed = signal<number | null>(null);
  protected readonly reserveCardType = computed(() => {
    const found = this.clashes.found();
    // A dismissal holds for this one reserve. If another property or contact leads to a different
    // one, the card comes back.
    if (!found || found.db_id === this.#dismissed()) return undefined;
    return PropertyReserveCardType[this.propertyReserve().proposal ? 'ProposalReserveFound' : 'ContactReserveFound'];
  });

  /**
   * Applies changes from pickers and buttons. With a new property or contact, the key, code and
   * status return to those in #opened. For example, a new proposal that has taken over reserve 7
   * has the key 7; choosing another contact removes that key, so saving creates a record instead
   * of overwriting reserve 7.
   */
  protected change(changes: Partial<PropertyReserve>): void {
    this.propertyReserve.update((before) => {
      const reserve = { ...before, ...changes };
      if (isForTheSame(before, reserve)) return reserve;
      // A found reserve that was to become this proposal keeps its own property and contact.
      const { db_id, code, status } = this.#opened();
      return { ...reserve, db_id, code, status };
    });
  }

  /** If the start is after the end, the end moves too. */
  protected setInitialDate(date: Date | null): void {
    if (!date) return;
    const [start, end] = [Date.parse(this.propertyReserve().start), Date.parse(this.propertyReserve().end)];
    // Keeps the length of the period when the end has to move. With 10:00 to 11:00, a start at
    // 12:00 moves the end to 13:00, while a start at 10:30 leaves it at 11:00. If the end was
    // before the start, the length counts as 0 and the end becomes the new start.
    const moved = date.getTime() > end ? date.getTime() + Math.max(0, end - start) : end;
    this.change({ start: date.toISOString(), end: new Date(moved).toISOString() });
  }

  /**
   * A cleared picker is ignored, so the record keeps its end. Unlike in setInitialDate(), the
   * other date isn't moved.
   */
  protected setFinalDate(date: Date | null): void {
    if (date) this.change({ end: date.toISOString() });
  }

  /**
   * Replaces the whole set, and guarantees not chosen are absent rather than false. The keys may
   * be null, one or several: null gives an empty object, and ['a', 'b'] gives a and b as true.
   */
  protected setGuarantees(keys: string | string[] | null): void {
    this.change({ guarantee: Object.fromEntries([keys ?? []].flat().map((key) => [key, true])) });
  }

  /**
   * The picker is narrowed by interest just when a deal is linked, since the property then has to
   * suit that deal.
   */
  protected async propertySearch(): Promise<void> {
    const property = await this.#properties.pickOne({
      notAllowMultiple: true,
      showFilter: true,
      showIconMoney: true,
      propertySearchType: PropertySearchType.OnlyProperty,
      interest: this.propertyReserve().deal_id ? INTERESTS[this.propertyReserve().finality] : undefined,
    });
    if (property) this.setProperty(property);
  }

  protected setProperty(property?: PropertyToReserve): void {
    this.change(ofProperty(property));
  }

  protected async contactSearch(): Promise<void> {
    const contact = await this.#find('contact');
    if (contact) this.setContact(contact);
  }

  /**
   * Remembers the choice apart from the record, because searchDeal() treats a contact picked by
   * the user differently from one that came with a deal or an input. Without an argument both are
   * cleared.
   */
  protected setContact(contact?: FoundContact): void {
    this.#contactSelected.set(contact);
    this.change(ofContact(contact));
  }

  protected async searchDeal(): Promise<void> {
    // Limits the search to the contact the user picked. One from an input or an earlier deal isn't
    // used here, so any deal can be found and bring its own contact.
    const { db_id: contact_id = '', type: contact_type = '' } = this.#contactSelected() ?? {};
    const params = { contact_id, contact_type, showAddButton: true };
    const deal = await this.#navigation.openModal('DealSearchComponent', params, MEDIUM);
    if (!deal) return;
    this.change({
      deal_id: deal.db_key,
      deal_title: deal.title,
      value: deal.value,
      finality: finalityOf(deal.interest),
    });
    // A contact picked by the user stays. Otherwise the deal's contact replaces the current one,
    // and since #contactSelected isn't set, a later deal can replace it again.
    if (contact_id || !deal.contact) return;
    const { db_id, name, image_url = null, contact_type: type } = deal.contact;
    this.change({ contact_id: db_id, contact_type: type, contact_name: name, contact_image_url: image_url });
  }

  protected async searchUser(): Promise<void> {
    const user = await this.#find('user');
    if (user)
      this.change({
        user_id: user.db_id,
        user_name: contactName(user),
        user_image_url: user.profile_image_url ?? null,
      });
  }

  /**
   * Requires a found reserve, which holds while the card is shown, as reserveCardType is undefined
   * without one. The last branch takes over the key, code and status of the found reserve but
   * keeps the typed values, so saving updates that reserve as a proposal.
   */
  protected reserveCardAction(action: PropertyReserveAction): void {
    const found = this.clashes.found()!;
    if (action === PropertyReserveAction.OpenReserve) this.#openFound(found);
    else if (action === PropertyReserveAction.Close) this.#dismissed.set(found.db_id);
    else this.change({ db_id: found.db_id, code: found.code, status: found.status });
  }

  protected openHelpDescription(event: Event): void {
    const params = { isAdmin: this.permissions.isAdmin(), rules: this.permissions.rules().reserve };
    void this.#navigation.openPopover(ReserveRulesInfoComponent, params, { event, box: besideHelp(event) });
  }

  protected async save(): Promise<void> {
    // A second click during a running save would otherwise send the record twice.
    if (this.saving.running()) return;
    // Held for the whole save, so that the request, the refusal and the notice refer to the same
    // state even if the form changes meanwhile.
    const typed = this.propertyReserve();
    // A failed check brings a dismissed card back, as the found reserve may be what the user has
    // to deal with.
    if (!this.attempts.check()) return this.#dismissed.set(null);
    const stored = await this.saving.attempt(
      async () => {
        const reserve = await this.#overLatest(typed);
        if (reserve.db_id) await firstValueFrom(this.#reserves.updateReserve(reserve));
        // The server sets the key and the status of a new reserve.
        const { db_id: key, status: _, ...sent } = reserve;
        // A record with a key was updated above and keeps it. Without one it is created here and
        // takes the key from the answer.
        const db_id = key ?? (await firstValueFrom(this.#reserves.createReserve(sent))).db_id;
        return { ...reserve, db_id };
      },
      (refusal) => {
        this.#dismissed.set(null);
        // The message of the home holders comes first, and #refusalOf() is asked if they have
        // none.
        this.attempts.refuse(this.#holders.tell(refusal) ?? this.#refusalOf(refusal, typed));
      },
    );
    if (!stored) return;
    // Judged by the key before saving, so a found reserve that was turned into a proposal counts
    // as an update.
    this.#notices.show(typed.db_id ? 'success_update' : 'success_create');
    this.#propertyChanges.tell();
    this.screen.close(stored);
  }

  /** Applies the user's edits to the latest stored reserve. A reserve that becomes a proposal is sent as a whole. */
  async #overLatest(reserve: PropertyReserve): Promise<PropertyReserve> {
    // The record as loaded is the preferred base for the merge. #opened may already differ from it
    // by the proposal flag, a new period and a value, and with #opened as the base these would not
    // count as edits and could be lost.
    const read = this.stored.hasValue() ? fillPropertyReserve(this.stored.value()) : undefined;
    // #opened serves as the base for a found reserve opened in this form. A new record, or a found
    // one taken over through the card, matches neither and is returned as it is.
    const before = [read, this.#opened()].find((one) => one?.db_id && one.db_id === reserve.db_id);
    if (!before) return reserve;
    const latest = await firstValueFrom(this.#reserves.getReserve(reserve.db_id!));
    return this.#merging.over(reserve, before, fillPropertyReserve(latest));
  }

  /** Closed reserves, those of other users, and any while a stored one is edited, open read-only. */
  #openFound(reserve: PropertyReserve): void {
    // Setting #opened resets propertyReserve as well, so the entries for the new reserve give way
    // to the found one.
    if (!this.propertyReserve().db_id && this.clashes.mayEdit(reserve))
      return this.#opened.set(fillPropertyReserve(reserve));
    // With this parent page and no index, the details don't offer to delete the reserve.
    const params = { reserve, parentPage: PropertyReserveParentPage.other };
    void this.#navigation.openModal('PropertyReserveDetailsComponent', params, SLIM);
  }

  /**
   * The deal's value is filled in for proposals alone. The finality follows the deal's interest
   * and also determines the default period.
   */
  #newReserve(): PropertyReserve {
    const { uid, profile } = this.#user;
    const finality = finalityOf(this.dealInterest());
    return fillPropertyReserve({
      ...ofProperty(this.property()),
      ...ofContact(this.contact()),
      ...this.#periodFor(finality),
      finality,
      deal_id: this.dealId(),
      deal_title: this.dealTitle(),
      user_id: uid,
      user_name: profile.fullname,
      user_image_url: profile.profile_image_url,
      ...(this.proposal() && { proposal: true, value: this.dealValue() }),
    });
  }

  /**
   * Without the proposal flag the stored values stay as they are. With it, a missing or zero value
   * is replaced by the deal's: 0 with a deal of 250000 gives 250000, while a stored 240000
   * remains.
   */
  #toEdit(stored: PropertyReserve): PropertyReserve {
    const reserve = fillPropertyReserve(stored);
    if (!this.proposal()) return reserve;
    // A period that has already ended is replaced by a default one starting from the present,
    // while a running or future one is kept.
    const over = Date.parse(reserve.end) < Date.now();
    return {
      ...reserve,
      ...(over && this.#periodFor(reserve.finality)),
      proposal: true,
      value: reserve.value || (this.dealValue() ?? 0),
    };
  }

  #periodFor(finality: string): Pick<PropertyReserve, 'start' | 'end'> {
    return defaultPeriod(finality, new Date(), this.#timeZone);
  }

  /**
   * Gives a translation key or, for an explained conflict, a finished text. The order matters:
   * known messages are tested before the status 403, so they keep their own text whatever status
   * they come with, except 422.
   */
  #refusalOf({ status, message }: RequestError, { db_id }: PropertyReserve): string {
    if (status === 422) return 'property_active_proposals';
    if (message === dealRefusals.reserveHasEnded) return 'reserve_has_ended';
    if (message === dealRefusals.dealHasEnded) return 'reserve_deal_ended';
    if (message === dealRefusals.contactNotFound) return 'contact_not_found';
    if (message === dealRefusals.reserveDaysTaken) return 'reserve_date_exists';
    // The server sends exceeded limits as translation keys.
    if (status === 403) return message.startsWith('reserve_limit_') ? message : 'reserve_not_permitted';
    const failure = db_id ? 'error_update' : 'error_create';
    // A message that merely repeats the status, such as '409', explains nothing, so the general
    // failure is shown alone. With any other message, its translation follows the general one.
    const isExplained = status === 409 && message !== String(status);
    return isExplained ? `${this.#texts.getTranslation(failure)} ${this.#texts.translateKnown(message)}` : failure;
  }

  async #find(searchOption: SearchOption): Promise<FoundContact | undefined> {
    const params = { searchOption, searchContactOption: 'all' as const };
    // The modal may give nothing, one contact or a list. Flattening makes a list of all three, and
    // the first entry is taken, or undefined if it is empty.
    return [(await this.#navigation.openModal('SearchModalComponent', params, MEDIUM)) ?? []].flat()[0];
  }
}
