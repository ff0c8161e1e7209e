/*
 * Leads the user through the release of an online rental and ends in one save of the deal with
 * `send_for_lease_online`. `#release` picks the way: a visit together with a release stage, an
 * active proposal, or else the form that adds what is missing. These ways meet in `#finish`, which
 * checks the property, saves, and then offers a WhatsApp message. The steps share their data
 * through `OpenedDeal`, so it must be read again after a form has changed a visit, a proposal or
 * the e-mail address, before the next step relies on it. Cancelling a required step ends the run
 * without a release.
 */
import { inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { CalendarItemTypeEnum } from '#calendar/calendar-enums';
import { CalendarItems } from '#calendar/calendar-items.service';
import { CalendarService } from '#calendar/calendar.service';
import { type Contact, contactName } from '#contacts/contact';
import { ContactEditor } from '#contacts/inputs/contact-editor.service';
import { Dates } from '#core/dates/dates.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { LARGE_FORM, SLIM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { WhatsAppTemplateKey } from '#mail/text-template';
import { TimelineService } from '#timeline/timeline.service';
import type { Deal } from '../deal';
import { OpenedDeal } from '../details/opened-deal.service';
import { type PropertyReserve, PropertyReserveStatus, type PropertyToReserve } from '../property-reserve';
import { reserveParamsOf } from '../reserves/reserve-rules';
import { isAvailableOnline, visitedProperties, wasReleasedOn } from './release-rules';

const TITLE = 'confirm_release_lease_online_title';
/**
 * The second text is for runs in which a proposal was added or the property was edited on the way.
 */
const [RELEASED, RELEASED_WITH_PROPOSAL] = ['sent_rent_online', 'sent_rent_online_proposal'];

/**
 * Releases the online rental to the deal's contact. This requires an e-mail address, a property that is offered online,
 * and a visit or a proposal. The user is asked for whatever is missing.
 */
export class LeaseRelease {
  readonly #opened = inject(OpenedDeal);
  readonly #timeline = inject(TimelineService);
  readonly #calendar = inject(CalendarService);
  readonly #items = inject(CalendarItems);
  readonly #contacts = inject(ContactEditor);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #dates = inject(Dates);
  readonly #user = inject(CurrentUserService).user;
  #running = false;

  async releaseLeaseOnline(): Promise<void> {
    // No `await` stands between this check and setting the flag, so two clicks can't both pass.
    if (this.#running || !this.#opened.canWrite()) return;
    this.#running = true;
    try {
      await this.#release();
    } finally {
      // Also runs after an error or an early return; otherwise the release would stay blocked for
      // the rest of the page's life.
      this.#running = false;
    }
  }

  async #release(): Promise<void> {
    // A deal without a contact can get one in its form. The contact is read again below, because
    // the user may have declined or closed the form without choosing one.
    if (!this.#opened.contact() && (await this.#confirm(TITLE, 'contact_required_to_release_for_lease')))
      await this.#opened.edit();
    const contact = this.#opened.contact();
    if (!contact) return;
    if (!contactName(contact)) return this.#notices.error('contact_access_not_permitted', { duration: 5000 });
    // Visits, proposals and properties may have changed since the page opened.
    const reads = [this.#wasSentToday(contact), this.#opened.readAgain(), this.#opened.readReserves()];
    // Only the first result is used. The other two reads take effect through `OpenedDeal`, and
    // they must be finished before its visits and reserves are looked at below.
    const [sentToday] = await this.#dialogs.during(Promise.all(reads), 'loading');
    // The release isn't sent twice on one day; the user can still pass it on by WhatsApp.
    if (sentToday) {
      this.#notices.show('sent_rent_online_today', { duration: 9000 });
      return this.#whatsappShare();
    }
    if (!(await this.#hasEmail())) return;

    // The order of the cases below matters. With a release stage, a visited property is preferred
    // to a proposal. Without such a stage, visits alone aren't enough and an active proposal is
    // needed. The last two cases ask for the missing visit or proposal.
    const properties = visitedProperties(this.#opened.deal().visits);
    const stage = this.#opened.details()!.pipelines.find((one) => one.digital_real_estate_allow_lease_create)?.db_id;
    const proposal = this.#opened.reserves().find((one) => one.proposal && one.status === PropertyReserveStatus.Active);
    if (stage && properties.length) {
      // One visited property with the online flag is enough, and undefined then makes `#finish`
      // skip its check. If only the second of two has the flag, nothing is asked; if neither has
      // it, the first must be edited.
      const toCheck = properties.some((one) => one.available_digital_real_estate) ? undefined : properties[0];
      // The empty object is the move to use after an edit: if the user has to change the property
      // in `#finish`, the deal is released but stays in its stage.
      if (await this.#confirm(TITLE, 'confirm_release_lease_online_subtitle'))
        await this.#finish(toCheck, { stage }, RELEASED, {});
    } else if (proposal) {
      if (await this.#confirm(TITLE, 'confirm_release_lease_online_subtitle'))
        await this.#byProposal(proposal, RELEASED);
    } else if (stage) {
      if (await this.#offer('visit_required_to_release_for_lease')) await this.#addVisit({ stage });
    } else if (await this.#offer('active_proposal_required_to_release_for_lease')) await this.#addPropertyReserve();
  }

  /**
   * A history that can't be read counts as empty, so a failed request doesn't block the release.
   */
  async #wasSentToday({ db_id, type }: Contact): Promise<boolean> {
    const reading = this.#timeline.getTimeline(db_id, type, 'all', '', this.#opened.deal().db_id!);
    const history = (await firstValueFrom(reading).catch(() => undefined))?.timeline_items.history ?? [];
    return wasReleasedOn(this.#dates.today(), history, this.#dates.style().timeZone);
  }

  /** Asks for an e-mail address until the contact has one, or the user cancels. */
  async #hasEmail(): Promise<boolean> {
    // Takes the contact anew in each round, because reading the deal again may have replaced it.
    // Without a contact the loop ends and the answer is false.
    for (let contact = this.#opened.contact(); contact; contact = this.#opened.contact()) {
      if (contact.emails?.[0]) return true;
      if (!(await this.#confirm('contact_has_no_email', 'sent_rent_contact_has_no_email'))) break;
      // The deal may hold only a part of the contact, while the editor needs all of it. If it
      // can't be read, the release ends here.
      const whole = await this.#contacts.read(contact.code, contact.db_id, contact.type);
      if (!whole) break;
      await this.#contacts.edit(whole);
      // Brings a newly entered address into `OpenedDeal`. The editor's result isn't looked at: if
      // the address is still missing, the next round asks again.
      await this.#dialogs.during(this.#opened.readAgain(), 'loading');
    }
    return false;
  }

  async #addVisit(move: Partial<Deal>): Promise<void> {
    const saved = await this.#items.openForm({
      title: this.#texts.getTranslation('release_lease_online'),
      deal: this.#opened.deal(),
      contact: this.#opened.contact(),
      itemType: CalendarItemTypeEnum.visit,
      callEnded: true,
      initialDate: new Date(),
      openAfterCreate: false,
    });
    if (!saved) return;
    // Read the deal, because the calendar doesn't say whether the visited property is offered online.
    await this.#dialogs.during(this.#opened.readAgain(), 'loading');
    // Takes the first visited property in the order of the deal's visits. A saved visit may have
    // no property, and then there is nothing to release.
    const [property] = visitedProperties(this.#opened.deal().visits);
    // Passes no separate move for an edited property, so here the deal goes to the release stage
    // even if the user has to change the property first.
    if (property) await this.#finish(property, move);
    else this.#notices.error('release_visit_without_property');
  }

  async #addPropertyReserve(): Promise<void> {
    const deal = this.#opened.deal();
    const [property] = visitedProperties(deal.visits);
    // `proposal: true` follows the spread, so the form makes a proposal whatever the deal's
    // parameters say. `property` is undefined if no visit has one.
    const params = { ...reserveParamsOf(deal, this.#opened.contact()), proposal: true, property };
    const saved = await this.#navigation.openModal('PropertyReserveFormComponent', params, SLIM);
    if (!saved) return;
    this.#opened.historyChanged();
    // The new proposal has changed the status of its property.
    await this.#dialogs.during(this.#opened.readReserves(), 'loading');
    // Prefers the proposal from the fresh list, whose property has the new status. If the list
    // doesn't have it, the form's result is used.
    const stored = this.#opened.reserves().find(({ db_id }) => db_id === saved.db_id);
    await this.#byProposal(stored ?? saved, RELEASED_WITH_PROPOSAL);
  }

  async #byProposal(proposal: PropertyReserve, text: string): Promise<void> {
    // The visits hold the property's key as a string, so the proposal's is converted: 42 has to
    // match "42". Without this, a visited property would look unvisited and get another visit.
    const visited = this.#opened.deal().visits.some(({ property }) => property?.db_id === String(proposal.property_id));
    // The visit must exist before the release is sent. If it can't be created, nothing is saved.
    // The empty move leaves the deal in its stage.
    if (visited || (await this.#createOnlineRentalVisit(proposal)))
      await this.#finish(proposal.property ?? undefined, {}, text);
  }

  /** An online rental needs a visit, so create one for a proposal without it. */
  async #createOnlineRentalVisit({
    start,
    contact_id,
    contact_type,
    property,
    property_id,
  }: PropertyReserve): Promise<boolean> {
    const { db_id, title } = this.#opened.deal();
    const { uid, profile } = this.#user()!;
    // Records the visit as already done, at the start of the proposal, and links it to the deal's
    // timeline. `getTimezoneOffset` counts minutes from local time to UTC, so the sign is turned:
    // 180 becomes -3 hours.
    const inserting = this.#calendar.insertCalendarItem(
      {
        type: 'visit',
        all_day: false,
        done: true,
        initial_date: start,
        user: { ...profile, uid },
        parent: contact_id ? { db_id: contact_id, type: contact_type } : null,
        links_timeline: [{ link_id: db_id!, title, type: 'Deal' }],
        properties: [{ address: property?.address ?? '', code: property?.code ?? '', db_id: String(property_id) }],
        title: this.#texts.getTranslation(TITLE),
        description: this.#texts.getTranslation('create_lease_online_visit'),
        timezone: -new Date().getTimezoneOffset() / 60,
      },
      CalendarItemTypeEnum.visit,
    );
    try {
      await this.#dialogs.during(firstValueFrom(inserting));
      return true;
    } catch {
      // The error ends here as a notice, and `false` tells `#byProposal` to stop.
      this.#notices.error('deal_update_error');
      return false;
    }
  }

  /** Sends the release and the move to the release stage in one request. */
  async #finish(
    given: PropertyToReserve | undefined,
    move: Partial<Deal>,
    text = RELEASED,
    moveAfterEdit = move,
  ): Promise<void> {
    // Checks the property again after each edit, until it can be rented online or the user gives
    // up. Giving up returns before anything is saved. Without a given property the loop is
    // skipped.
    let property = given;
    while (property && !isAvailableOnline(property)) {
      property = await this.#changeProperty(property);
      if (!property) return;
    }
    // Compares the objects themselves: the form's result is another object than the given one,
    // even if their fields are alike.
    const edited = property !== given;
    const told = { text: edited ? RELEASED_WITH_PROPOSAL : text, duration: 6000 };
    const changes = { ...(edited ? moveAfterEdit : move), send_for_lease_online: true };
    // The message is offered only after a successful save, since it tells the contact of the
    // release.
    if (await this.#dialogs.during(this.#opened.save(changes, told))) await this.#whatsappShare();
  }

  async #changeProperty(property: PropertyToReserve): Promise<PropertyToReserve | undefined> {
    // A property with the online flag gets here because of its status, one without it because of
    // the missing flag. The user reads the matching reason.
    const why = property.available_digital_real_estate
      ? 'sent_rent_property_not_active_subtitle'
      : 'sent_rent_property_not_available_subtitle';
    if (!(await this.#confirm('sent_rent_property_not_available_title', why))) return undefined;
    const params = { form_type: 'edit' as const, dbId: property.db_id!, code: property.code };
    return this.#navigation.openModal('property/edit', params, LARGE_FORM);
  }

  async #whatsappShare(): Promise<void> {
    if (!(await this.#confirm('sent_rent_online_whatsapp'))) return;
    const params = {
      contact: this.#opened.contact()!,
      deal: this.#opened.deal(),
      selectedTemplateId: WhatsAppTemplateKey.rentalReleased,
      source: 'digital_real_estate',
    };
    // The history is marked as changed only if the form returns a result.
    if (await this.#navigation.openModal('WhatsAppSendComponent', params, { style: 'whatsapp-sharing-size' }))
      this.#opened.historyChanged();
  }

  #confirm(title: string, message?: string): Promise<boolean> {
    return this.#dialogs.confirm({ title, message });
  }

  /**
   * Differs from `#confirm` in its fixed title and its own button texts. It asks for something
   * that must be added before the release can go on.
   */
  #offer(message: string): Promise<boolean> {
    return this.#dialogs.confirm({ title: TITLE, message, yes: 'ok', no: 'cancel' });
  }
}
