/*
 * Prepares several properties for a customer and hands them to a WhatsApp modal, an e-mail modal
 * or the server's offer letter report. Only the WhatsApp path reads the properties again, because
 * its message contains their links; the other two pass on just the `db_id` keys. For a letter, the
 * caller first gets the user's choice from `askWithMyUser` and then passes it to
 * `offerLetterReport`, which reports success or failure as a notice instead of throwing.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom, tap } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { AgencyTexts } from '#core/language/agency-texts.service';
import { LARGE } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { propertyLine } from '#mail/whatsapp/property-line';
import { ReportsService } from '#reports/reports.service';
import { runEach } from '#widgets/lists/run-each';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { getPropertyUrlShare } from '../details/share-address';
import type { Property } from '../property';
import { PropertiesService } from '../properties.service';

const LONG_NOTICE = 7000;
const WHATSAPP = { style: 'whatsapp-sharing-size' };

/** The minutes that the server needs for an offer letter. */
const offerLetterWait = (count: number): string => (count === 1 ? '3' : count <= 6 ? '5' : '10');

/** Shares several properties with customers: by WhatsApp, e-mail or an offer letter. */
@Injectable({ providedIn: 'root' })
export class PropertySharing {
  readonly #properties = inject(PropertiesService);
  readonly #reports = inject(ReportsService);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(AgencyTexts);

  async whatsappSharing(selectedProperties: readonly Property[]): Promise<void> {
    const links = await this.#dialogs.during(this.#links(selectedProperties));
    // `#links` returns one address per row in the same order, so the index pairs them. Filtering
    // or sorting in between would give properties the wrong links. The spread makes copies, so the
    // selected rows themselves don't get a `link`.
    const linked = selectedProperties.map((property, i) => ({ ...property, link: links[i]! }));
    const text = await this.#texts.translator();
    // The lines are joined without a separator, so any line break has to come from the
    // introduction or from `propertyLine`.
    const defaultMessage = text('share_properties_on_whatsapp_body') + linked.map(propertyLine).join('');
    const params = { selectedProperties: linked, defaultMessage };
    await this.#navigation.openModal('WhatsAppSendComponent', params, WHATSAPP);
  }

  async sendEmail(properties: readonly Property[]): Promise<void> {
    const propertiesKeys = properties.map(({ db_id }) => db_id);
    await this.#navigation.openModal('SendEmailComponent', { propertiesKeys }, LARGE);
  }

  /** Asks whether the letter names the user instead of the listing broker. Undefined when the user cancels. */
  async askWithMyUser(box: DOMRect): Promise<boolean | undefined> {
    const items = [
      { name: 'offer_letter_button_label_listing_broker', enabled: true, value: false },
      { name: 'offer_letter_button_label_my_user', enabled: true, value: true },
    ];
    // Without a choice there is no result, and `?.` makes that undefined. Callers have to compare
    // with undefined, because false is a valid answer: it stands for the listing broker.
    return (
      await this.#navigation.openPopover(PopoverMenuComponent, { items }, { box, style: 'property-list-options' })
    )?.value;
  }

  /** Starts the offer letter. The server notifies the user when it is ready. */
  async offerLetterReport(properties: readonly Property[], with_my_user: boolean): Promise<void> {
    const properties_ids = properties.map(({ db_id }) => db_id);
    // Both outcomes use this notice. One property gives '3' minutes, two to six give '5', and
    // seven or more give '10'.
    const notice = { params: { value: offerLetterWait(properties.length) }, duration: LONG_NOTICE };
    try {
      // The `await` has to stay inside the `try`, or a failed request would reject this method
      // instead of showing the error notice. `firstValueFrom` also rejects if the request
      // completes without a value.
      await firstValueFrom(this.#reports.generateOfferLetterReportLink({ properties_ids, with_my_user }));
      this.#notices.show('offer_letter_toast', notice);
    } catch {
      this.#notices.error('offer_letter_toast_error', notice);
    }
  }

  /** The public addresses of the properties, read again. If that fails, the row's address is used. */
  async #links(properties: readonly Property[]): Promise<string[]> {
    // The key is the row object itself, so each reply finds its row in whatever order the replies
    // arrive.
    const fresh = new Map<Property, Property>();
    await runEach(properties, (row) =>
      this.#properties.getProperty(row._id, row.code, row.db_id).pipe(tap(({ property }) => fresh.set(row, property))),
    );
    // Mapping over the rows, not over the replies, keeps their order and number, which
    // `whatsappSharing` relies on. If the second of three rows has no reply, its own data still
    // yields the second address.
    return properties.map((row) => getPropertyUrlShare(fresh.get(row) ?? row));
  }
}
