/*
 * Keeps the draft of a calendar item in one signal, which the signal form and the computed values
 * read. The screen's parameters become the starting draft once; it stays unchanged as the base for
 * detecting edits and goes along with an update. The channels and the recurrence are held outside
 * the draft and join the item only on saving. A save validates, sends a create or an update,
 * closes the screen with the result and may then open the item's details.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { form, FormField, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, map, of } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { Screen } from '#core/navigation/screen';
import { getAccountType } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { tellsByWhatsApp } from '#integrations/integration';
import { IntegrationsService } from '#integrations/integrations.service';
import { InputCheckboxComponent } from '#widgets/fields/input-checkbox.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { FormSaving } from '#widgets/forms/form-saving';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { isMeeting, kindsOffered } from '../appointment-kinds';
import type { CalendarItemKind } from '../calendar-enums';
import type { CalendarItem } from '../calendar-item';
import { CalendarItems } from '../calendar-items.service';
import { spanOf } from '../item-days';
import { IconRowComponent } from '../icon-row.component';
import type { ItemFormParams as Params } from '../names';
import { type RecurrenceConfig, toRecurring } from '../recurrence';
import { NO_REPEAT, type Translate } from '../series/recurrence-choices';
import { ItemDescriptionComponent } from './item-description.component';
import { asResponsible, CHANNELS, defaultChannels, type Draft, startDraft, toSent } from './item-draft';
import { type Given, ItemLinksComponent } from './item-links.component';
import { ItemPlaceComponent } from './item-place.component';
import { ItemPropertiesComponent } from './item-properties.component';
import { ItemRequests } from './item-requests.service';
import { withHours } from './item-times';
import { ItemTimesComponent } from './item-times.component';

/** Plans a call, task, visit or WhatsApp conversation, logs one that has happened, or edits one. */
@Component({
  selector: 'calendar-item-form',
  imports: [
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    InputCheckboxComponent,
    InputFieldComponent,
    ItemDescriptionComponent,
    ItemLinksComponent,
    ItemPlaceComponent,
    ItemPropertiesComponent,
    IconRowComponent,
    ItemTimesComponent,
    SelectFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './calendar-item-form.component.html',
  styleUrl: './calendar-item-form.component.css',
})
export class CalendarItemFormComponent {
  /**
   * Inputs have no values yet while the fields of the class are initialised, so the starting draft
   * is built from the screen's parameters and not from these signals.
   */
  readonly itemType = input<Params['itemType']>();
  readonly calendarItem = input<Params['calendarItem']>();
  readonly links = input<Params['links']>();
  readonly notificationBy = input<Params['notificationBy']>();
  readonly initialDate = input<Params['initialDate']>();
  readonly callEnded = input<Params['callEnded']>();
  readonly contact = input<Params['contact']>();
  readonly id = input<Params['id']>();
  readonly name = input<Params['name']>();
  readonly type = input<Params['type']>();
  readonly deal = input<Params['deal']>();
  readonly lease = input<Params['lease']>();
  readonly contract = input<Params['contract']>();
  readonly properties = input<Params['properties']>();
  readonly property = input<Params['property']>();
  readonly parentPropertyCode = input<Params['parentPropertyCode']>();
  readonly title = input<Params['title']>();
  readonly showObservations = input<Params['showObservations']>();
  readonly openAfterCreate = input<Params['openAfterCreate']>();
  readonly allowSwitchModal = input<Params['allowSwitchModal']>();
  readonly screen = inject<Screen<CalendarItem | true>>(Screen);

  readonly #requests = inject(ItemRequests);
  readonly #items = inject(CalendarItems);
  readonly #texts = inject(TranslateUtils);
  readonly #text: Translate = (key, params) => this.#texts.getTranslation(key, params);
  readonly #zone = inject(Dates).style().timeZone;
  /**
   * A user must be signed in before the form is created, since the profile is read during
   * construction for the account type and the responsible person.
   */
  readonly #me = inject(CurrentUserService).user()!;
  protected readonly accountType = getAccountType(this.#me.profile);

  /** The item before any edit. */
  readonly #before = startDraft(this.screen.params(), {
    user: asResponsible(this.#me.profile),
    now: new Date(),
    zone: this.#zone,
    text: this.#text,
  });
  /**
   * Starts as the very object that serves as the base. Each edit must therefore replace the draft,
   * as the updates here do by spreading; a change in place would alter the base too and hide the
   * edit.
   */
  protected readonly draft = signal(this.#before);
  protected readonly recurringConfig = signal(NO_REPEAT);
  /**
   * The draft is validated as a whole, because the order rule involves both dates and the series.
   * The rule also reads the recurrence signal, so changing only the series validates again.
   */
  protected readonly form = form(this.draft, (path) =>
    validate(path, ({ value }) => mistakeOf(value(), this.recurringConfig(), this.#zone)),
  );
  protected readonly attempts = new SaveAttempts(this.form, 'calendar-item-form');
  protected readonly saving = new FormSaving(() => this.#isChanged());

  protected readonly edit = computed(() => !!this.calendarItem());
  protected readonly kind = computed(() => this.draft().type);
  protected readonly isMeeting = computed(() => isMeeting(this.kind()));
  /**
   * Editing wins over logging: without an item, an ended call gives "calendar_log_call", and with
   * one it gives "calendar_edit_call".
   */
  protected readonly heading = computed(
    () => `calendar_${this.edit() ? 'edit' : this.callEnded() ? 'log' : 'new'}_${this.kind()}`,
  );
  protected readonly kinds = kindsOffered(this.accountType, 'task', 'call', 'whatsapp').map((value) => ({
    value,
    name: `calendar_kind_${value}`,
  }));
  /**
   * Tells which records the opener passed. A contact counts only with its server id, so one that
   * exists just on the device is not given, while a deal counts with either of its keys.
   */
  protected readonly given = computed((): Given => ({
    contact: !!this.contact()?.db_id,
    Deal: !!(this.deal()?.db_id || this.deal()?.db_key),
    Lease: !!this.lease(),
    Contract: !!this.contract(),
  }));

  protected readonly channelOptions = Object.entries(CHANNELS).map(([code, name]) => ({ code, name }));
  /**
   * Undefined until the answer arrives and also after a failed request. Without the catch, reading
   * this signal after a failure would throw the error.
   */
  readonly #whatsapp = toSignal(
    inject(IntegrationsService)
      .getIntegrations('whatsapp')
      .pipe(
        map(({ whatsapp }) => whatsapp),
        catchError(() => of(undefined)),
      ),
  );
  protected readonly whatsappAllowed = computed(() => tellsByWhatsApp(this.#whatsapp(), this.draft().user?.uid));
  /** What presets the channels: a contact that the user has picked or that the opener passed, or a change of the kind. */
  readonly #preset = signal<'contact' | 'kind' | undefined>(this.#before.parent ? 'contact' : undefined);
  /** The user's choice, which wins over the preset. */
  readonly #chosenChannels = signal(this.#before.db_id === null ? undefined : this.#before.notification_by);
  /**
   * A choice wins even when it is an empty list. A preset is computed anew when its sources
   * change: a new visit with a contact has email alone until WhatsApp is allowed, and then both.
   */
  protected readonly channels = computed(
    () =>
      this.#chosenChannels() ??
      (this.#preset() ? defaultChannels(this.kind(), this.whatsappAllowed(), this.#preset() === 'kind') : []),
  );

  protected switchKind(type: CalendarItemKind): void {
    // Only meetings can take whole days.
    this.draft.update((draft) => ({
      ...draft,
      type,
      ...(draft.all_day && !isMeeting(type) && withHours(draft, undefined, this.#zone)),
    }));
    // Only a task keeps its series; for the other kinds it is dropped here, so it is neither
    // validated nor sent.
    if (type !== 'task') this.recurringConfig.set(NO_REPEAT);
    // This also discards an earlier choice: switching to a visit presets email, plus WhatsApp if
    // allowed, and switching to a call presets none.
    this.#presetChannels('kind');
  }

  /**
   * Channels already in effect stay when a contact is picked. If there are none, also after the
   * user has unticked them, the contact's preset applies; for a task that is empty too.
   */
  protected onContactPicked(): void {
    if (!this.channels().length) this.#presetChannels('contact');
  }

  /**
   * Starts from the channels in effect, so the first click turns the preset into a choice.
   * Filtering the known codes keeps their order: adding email to WhatsApp gives email first.
   */
  protected chooseChannel(channel: string, wanted: boolean): void {
    const codes = Object.keys(CHANNELS);
    this.#chosenChannels.set(codes.filter((one) => (one === channel ? wanted : this.channels().includes(one))));
  }

  protected async save(): Promise<void> {
    // A second click during a save does nothing, and the check must pass before anything is sent.
    if (this.saving.running() || !this.attempts.check()) return;
    // The sent item has no device key of the contact, so the key is taken from the draft and
    // handed over separately.
    const { localContact } = this.draft();
    // The channels come last to replace the draft's own list, which the clicks on channels don't
    // update.
    const item = { ...toSent(this.draft(), this.#text), notification_by: this.channels() };
    // Goes along with a create only; an update passes no series.
    const recurring = toRecurring(this.recurringConfig());
    const saved = await this.saving.attempt<CalendarItem | boolean | undefined>(
      () =>
        this.edit()
          ? this.#requests.update(item, this.#before, localContact)
          : this.#requests.create({ ...item, recurring }, localContact),
      (refusal) =>
        this.#items.tellRefusal(refusal, this.edit() ? 'error on update visit' : 'calendar_event_insert_error'),
    );
    // A falsy result leaves the form open with the draft as it was.
    if (!saved) return;
    this.screen.close(saved);
    // A result of true carries no item to open. Otherwise the opener's setting decides, and an
    // explicit false counts; without a setting only a visit is opened.
    if (saved !== true && saved.db_id && (this.openAfterCreate() ?? saved.type === 'visit'))
      void this.#items.openDetails(saved.db_id);
  }

  /**
   * The choice has to be cleared as well, or it would go on hiding the new preset.
   */
  #presetChannels(by: 'contact' | 'kind'): void {
    this.#preset.set(by);
    this.#chosenChannels.set(undefined);
  }

  #isChanged(): boolean {
    // For a stored item the choice begins as the base's own array, so comparing identities shows
    // whether a channel has been clicked.
    const chosen = this.#chosenChannels();
    // The kind is blanked on both sides: switching it is not a change in itself, unless it also
    // gives a whole-day item hours.
    const content = (draft: Draft): string => JSON.stringify({ ...draft, type: null });
    return (
      content(this.draft()) !== content(this.#before) ||
      !!this.recurringConfig().freq ||
      (!!chosen && chosen !== this.#before.notification_by)
    );
  }
}

/**
 * Returns one mistake at a time, the order of the dates before the missing user. An end equal to
 * the start passes, as in a logged call that begins and ends at the same moment.
 */
function mistakeOf(
  item: Draft,
  { until }: RecurrenceConfig,
  zone: string,
): { kind: string; message: string } | undefined {
  const { initial_date, final_date, user } = item;
  // The user may have moved the start after the last day of the series.
  if (Date.parse(final_date) < Date.parse(initial_date) || (until && until < spanOf(item, zone).first))
    return { kind: 'order', message: 'calendar_end_before_start' };
  return user ? undefined : { kind: 'required', message: 'calendar_user_missing' };
}
