/*
 * Lets the user write a message with the help of templates and properties, opens it in WhatsApp
 * and records it as an activity. `message` is the text in the field and `#offered` the text that
 * the code last put there; a difference means that the user has typed, and such text isn't
 * replaced by a newly chosen template without a question. A change of recipient or properties
 * fills an untouched template in again. `send` opens WhatsApp before it saves, and after a failed
 * save the next `send` only repeats the saving.
 */
import { Component, computed, DestroyRef, inject, input, linkedSignal, type OnInit, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { filter, firstValueFrom, interval, type Subscription, take } from 'rxjs';
import { CalendarItemTypeEnum } from '#calendar/calendar-enums';
import type { CalendarItem } from '#calendar/calendar-item';
import { CalendarService } from '#calendar/calendar.service';
import { contactName } from '#contacts/contact';
import { hasProperties } from '#core/agency/has-properties';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { getAccountType } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { Device } from '#platform/device/device';
import { getPropertyUrlShare } from '#properties/details/share-address';
import { addressLine } from '#properties/address-line';
import { PropertyPicker } from '#properties/inputs/property-picker.service';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import type { TextTemplate, TextTemplateTransformLink } from '../text-template';
import { TextTemplateService } from '../text-template.service';
import {
  type MessageProperty,
  likelyPhone,
  phonesOf,
  preselected,
  sentActivity,
  transformLinkOf,
  whatsAppAddress,
  type WhatsAppContact,
  type WhatsAppDeal,
  type WhatsAppPhone,
  whatsAppTemplates,
} from './whatsapp-message';
import { propertyLine } from './property-line';
import { WhatsAppTemplatesComponent } from './whatsapp-templates.component';

const REPLACE = {
  title: 'whatsapp_replace_message',
  message: 'whatsapp_replace_message_text',
  yes: 'whatsapp_use_template',
  no: 'cancel',
};

/** Writes a message, opens it in WhatsApp, and saves it as a finished activity if the agency's settings say so. */
@Component({
  selector: 'whatsapp-send',
  imports: [InputTextareaComponent, PageHeaderComponent, ProfileImageComponent, SelectFieldComponent, TranslatePipe],
  templateUrl: './whatsapp-send.component.html',
  styleUrl: './whatsapp-send.component.css',
})
export class WhatsAppSendComponent implements OnInit {
  readonly contact = input<WhatsAppContact>();
  readonly whatsappNumber = input<WhatsAppPhone>();
  readonly selectedProperties = input<readonly MessageProperty[]>();
  readonly property = input<MessageProperty>();
  readonly document = input<{ db_id: string | number | null }>();
  readonly deal = input<WhatsAppDeal>();
  /**
   * The deal is passed to templates only if this is `digital_real_estate`. The saved activity is
   * linked to the deal regardless.
   */
  readonly source = input('');
  /**
   * Takes effect once, when the first list of templates arrives.
   */
  readonly selectedTemplateId = input('');
  readonly defaultMessage = input('');
  /**
   * Closes with true if the activity was saved, and with false if there was none to save.
   */
  readonly screen = inject<Screen<boolean>>(Screen);

  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #service = inject(TextTemplateService);
  readonly #calendar = inject(CalendarService);
  readonly #picker = inject(PropertyPicker);
  readonly #device = inject(Device);
  readonly #users = inject(CurrentUserService);
  readonly #life = inject(DestroyRef);

  protected readonly hasProperties = hasProperties(getAccountType());
  protected readonly addressLine = addressLine;
  protected readonly nameOf = contactName;
  /**
   * Starts as the contact from the input and can be replaced by the user's choice.
   */
  protected readonly recipient = linkedSignal(this.contact);
  /** `whatsappNumber` belongs to `contact`, so it doesn't count after the user has chosen another recipient. */
  readonly #tapped = computed(() => (this.recipient() === this.contact() ? this.whatsappNumber() : undefined));
  readonly #phones = computed(() => phonesOf(this.recipient(), this.#tapped()));
  protected readonly numbers = computed(() => this.#phones().map(({ number }) => number));
  /**
   * Chosen anew when the recipient's phones change, so a number picked for the previous recipient
   * doesn't stay.
   */
  protected readonly contactPhone = linkedSignal(() => likelyPhone(this.#phones(), this.#tapped()));
  protected readonly propertiesSelected = linkedSignal(() =>
    eachOnce([this.selectedProperties() ?? [], this.property() ?? []].flat()),
  );

  /**
   * Undefined until the first list has arrived, which tells a failed first read from an empty
   * list.
   */
  protected readonly templates = signal<readonly TextTemplate[] | undefined>(undefined);
  protected readonly templatesFailed = signal(false);
  protected readonly selectedTemplate = signal<TextTemplate | undefined>(undefined);
  protected readonly filling = signal(false);
  #fill?: Subscription;
  /** The template of the message, or the one that is being filled in. */
  #template?: TextTemplate | undefined;
  /** The last text that was generated for the field. If the field differs, the user has typed in it. */
  readonly #offered = linkedSignal(this.defaultMessage);
  /**
   * Starts with the same text as `#offered`, so a default message doesn't count as typed.
   */
  protected readonly message = linkedSignal<string | null>(this.defaultMessage);
  /**
   * With `Oi` offered, `Oi!` counts as typed, but a blank field doesn't, since nothing would be
   * lost.
   */
  readonly #isTyped = computed(() => !!this.message()?.trim() && this.message() !== this.#offered());

  protected readonly saving = signal(false);
  /** The activity of a sent message that couldn't be saved. */
  protected readonly unkept = signal<Partial<CalendarItem> | undefined>(undefined);

  constructor() {
    // After a failed save, `unkept` holds the message that went to WhatsApp, so the text no longer
    // counts as unsaved.
    keepTyped({ isChanged: () => this.#isTyped() && !this.unkept(), isSaving: this.saving });
  }

  /**
   * The inputs have no values in the constructor yet.
   */
  ngOnInit(): void {
    this.getWhatsAppTextTemplates();
  }

  protected getWhatsAppTextTemplates(): void {
    this.templatesFailed.set(false);
    this.#service
      .getTextTemplates('', undefined, 'whatsapp')
      .pipe(takeUntilDestroyed(this.#life))
      .subscribe({
        next: (reply) => {
          // Must be read before the update below, which sets `templates`. Later reloads therefore
          // don't preselect a template again.
          const [isFirst, key] = [!this.templates(), this.selectedTemplateId()];
          // A reply without a WhatsApp section keeps the list as it was.
          this.templates.update((before) => whatsAppTemplates(reply) ?? before);
          const template = isFirst && key && preselected(this.templates() ?? [], key, !!this.document());
          // The user may have begun to type while the list was loading.
          if (template && !this.#isTyped()) this.#transformTextTemplate(template);
        },
        // A failed reload goes unmentioned if an earlier list can still be used.
        error: () => this.templatesFailed.set(!this.templates()),
      });
  }

  protected async chooseTemplate(event: Event): Promise<void> {
    const params = { whatsappTemplates: this.templates() ?? [] };
    const template = await this.#navigation.openPopover(WhatsAppTemplatesComponent, params, { event });
    // The user may have edited templates from the list.
    this.getWhatsAppTextTemplates();
    // The question comes only if typed text would be lost. Closing the list without a choice
    // leaves the message alone.
    if (template && (!this.#isTyped() || (await this.#dialogs.confirm(REPLACE)))) this.#transformTextTemplate(template);
  }

  protected async searchContact(): Promise<void> {
    const params = { searchOption: 'contact', searchContactOption: 'all' } as const;
    const [found] = [(await this.#navigation.openModal('SearchModalComponent', params, MEDIUM)) ?? []].flat();
    if (found) this.setContact(found);
  }

  protected setContact(contact: WhatsAppContact | undefined): void {
    this.recipient.set(contact);
    // Comes after the recipient is set, because the new request reads it from there.
    this.#fillAgain();
  }

  protected choosePhone(number: string): void {
    // Finds the phone by its text as listed in `numbers`. If none matches, the phone is unset, and
    // WhatsApp asks for the recipient.
    this.contactPhone.set(this.#phones().find((phone) => phone.number === number));
  }

  protected async searchProperties(): Promise<void> {
    const picked = await this.#picker.pickMany({ showFilter: true });
    const before = this.propertiesSelected();
    const chosen = picked.map((property) => ({ ...property, link: getPropertyUrlShare(property) }));
    this.propertiesSelected.set(eachOnce([...before, ...chosen]));
    // `eachOnce` keeps the earlier properties in place, so what follows them is new: with A and B
    // selected, picking B and C gives A, B, C, and only C is added to the text.
    const added = this.propertiesSelected().slice(before.length);
    if (added.length) this.#followProperties((text) => text + added.map(propertyLine).join(''));
  }

  protected removeProperty(index: number): void {
    // Builds the same line that was added for the property, and must do so before the property
    // leaves the list. If the user has altered that line, the text stays as it is.
    const removed = propertyLine(this.propertiesSelected()[index]!);
    this.propertiesSelected.update((properties) => properties.toSpliced(index, 1));
    this.#followProperties((text) => text.replace(removed, ''));
  }

  /** An untouched template is filled in again. Other messages get a line for each property. */
  #followProperties(change: (text: string) => string): void {
    if (this.#fillAgain()) return;
    // `#isTyped` must be read before the message changes, because the new text differs from
    // `#offered` and would count as typed.
    const [isTyped, text] = [this.#isTyped(), change(this.message() ?? '')];
    this.message.set(text);
    // Keeps an untouched message untouched, so that a template can still replace it without a
    // question.
    if (!isTyped) this.#offered.set(text);
  }

  protected async send(): Promise<void> {
    // A second tap while the activity is being saved would record the message twice.
    if (this.saving()) return;
    // An activity left over from a failed save means that WhatsApp was already opened, so it is
    // only saved again. No `await` may come before `#handOver`.
    const activity = this.unkept() ?? this.#handOver();
    if (!activity) return this.#end('whatsapp_send_and_not_saved_in_activities', false);
    this.saving.set(true);
    try {
      await firstValueFrom(this.#calendar.insertCalendarItem(activity, CalendarItemTypeEnum.whatsapp));
      this.#end(
        activity.links_timeline?.length
          ? 'whatsapp_send_and_saved_in_contact_and_deal_card_activies'
          : 'whatsapp_send_and_saved_in_contact_activities',
        true,
      );
    } catch {
      // Keeps the screen open with the activity, so that the user can try again.
      this.unkept.set(activity);
    } finally {
      this.saving.set(false);
    }
  }

  /** Call this synchronously in the click handler, or the browser blocks the new window. */
  #handOver(): Partial<CalendarItem> | undefined {
    const [message, contact, user] = [this.message()?.trim() ?? '', this.recipient(), this.#users.user()];
    this.#device.openInSystem(whatsAppAddress(this.contactPhone(), message));
    // Agencies can turn off saving. A contact that this device hasn't uploaded yet has no history.
    const isKept = this.#users.agencyParameters?.save_calendar_when_send_whatsapp !== false;
    // A missing setting counts as on, as only an explicit `false` turns saving off. Without a
    // recipient or a user the message still goes to WhatsApp, but nothing is recorded.
    return isKept && contact && String(contact.db_id) !== '0' && user
      ? sentActivity(contact, message, user.profile, this.deal())
      : undefined;
  }

  /** Shows the notice when the user returns from WhatsApp. */
  #end(notice: string, kept: boolean): void {
    // Deliberately not tied to the component's life, since the screen closes right below. The
    // first look comes after two seconds, and `take(1)` stops the timer once the page is visible.
    interval(2000)
      .pipe(
        filter(() => globalThis.document.visibilityState === 'visible'),
        take(1),
      )
      .subscribe(() => this.#notices.show(notice, { duration: 8000 }));
    this.screen.close(kept);
  }

  /** Fills the template in again after its records have changed. Returns false if the user has edited the text. */
  #fillAgain(): boolean {
    // Typed text doesn't prevent this while a fill is running: the user may just have agreed to
    // replace that text, and the request under way still has the old records.
    if (!this.#template || (this.#isTyped() && !this.filling())) return false;
    this.#transformTextTemplate(this.#template);
    return true;
  }

  #transformLink(): TextTemplateTransformLink {
    const deal = this.source() === 'digital_real_estate' ? this.deal() : undefined;
    return transformLinkOf(this.recipient(), this.propertiesSelected(), this.document()?.db_id, deal?.db_id);
  }

  #transformTextTemplate(template: TextTemplate): void {
    // Set before the reply, so that a change of recipient meanwhile requests this template and not
    // the previous one.
    this.#template = template;
    // If the message differs from this when the reply comes, the user has typed in between.
    const before = this.message();
    // Must come before `filling` is set, because ending the previous request runs its teardown,
    // which sets `filling` to false.
    this.#fill?.unsubscribe();
    this.filling.set(true);
    this.#fill = this.#service
      .getTextTemplateTransformed(template.db_id, this.#transformLink(), 'whatsapp')
      .pipe(takeUntilDestroyed(this.#life))
      .subscribe({
        next: ({ body }) => {
          // If the reply is dropped, the text still belongs to the template selected before, so
          // `#template` goes back to it.
          this.#template = this.selectedTemplate();
          // Keep what the user has typed meanwhile.
          if (this.message() !== before) return;
          this.#template = template;
          this.selectedTemplate.set(template);
          // Both get the same text, so the filled-in message counts as untouched.
          this.#offered.set(body);
          this.message.set(body);
        },
        error: (key: string) => {
          this.#template = this.selectedTemplate();
          this.#notices.error(key);
        },
      });
    // Runs after success, failure and cancellation alike. If the request has already ended, `add`
    // calls the function at once, so `filling` can't stay on.
    this.#fill.add(() => this.filling.set(false));
  }
}

function eachOnce(properties: readonly MessageProperty[]): MessageProperty[] {
  // A later entry with the same key replaces the earlier one but takes its place: A1, B, A2 gives
  // A2, B. Entries without a key are left out.
  return [...new Map(properties.filter((one) => one?.db_id).map((one) => [one.db_id, one])).values()];
}
