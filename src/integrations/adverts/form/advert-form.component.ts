/*
 * Edits a draft of one advert beside its stored state, and saves the draft over the latest state
 * from the server. `#show` replaces both signals together, after loading, after choosing a portal
 * and after saving, so that their difference is what the user has typed since. Saving, switching
 * the leads and updating the portal's data all go through `#write`, which checks the draft, reads
 * the advert again, merges and sends. The callers then decide on notices and on closing the
 * screen.
 */
import { Component, computed, DestroyRef, inject, input, type OnInit, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { disabled, form, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, forkJoin, of } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { refusalKeys } from '#core/requests/refusals';
import { RequestError } from '#core/requests/request-error';
import { sortByField } from '#core/utils/app-utils';
import { differ } from '#core/utils/differ';
import type { PortalMediaSource } from '#settings/media-source';
import { MediaSourceService } from '#settings/media-source.service';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { type Advert, type AdvertAnswer, advertFor, fillAdvert } from '../../advert';
import { AdvertsService } from '../../adverts.service';
import { AdvertConnectionComponent } from './advert-connection.component';
import {
  advertFault,
  advertRules,
  announcesClientCode,
  BY_EMAIL,
  clientCodeOf,
  draftOf,
  withDraft,
  withEdits,
  withPortalFields,
} from './advert-rules';
import { AdvertSettingsComponent } from './advert-settings.component';

/** The agency's settings for one portal. Closes with a new advert, or with true after changing an existing one. */
@Component({
  selector: 'advert-form',
  imports: [
    AdvertConnectionComponent,
    AdvertSettingsComponent,
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    InputFieldComponent,
    ReadingNoteComponent,
    SelectFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './advert-form.component.html',
  styles: `
    :host {
      display: flex;
      flex-direction: column;
    }
    form {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 12px;
    }
  `,
})
export class AdvertFormComponent implements OnInit {
  /** The keys of portals that already have an advert. */
  readonly mediaSourcesActive = input<readonly number[]>([]);
  /** All adverts, because a deleted one is activated again with its portal. */
  readonly adverts = input<readonly Advert[]>([]);
  /**
   * Empty for a new advert.
   */
  readonly advert_key = input('');
  readonly screen = inject<Screen<Advert | true>>(Screen);

  readonly #service = inject(AdvertsService);
  readonly #sources = inject(MediaSourceService);
  readonly #notices = inject(NoticeService);
  readonly #dialogs = inject(Dialogs);
  readonly #texts = inject(TranslateUtils);
  readonly #life = inject(DestroyRef);
  readonly #refusal = refusalKeys();
  /**
   * The client code that the portal knows already. While it is undefined, any code that is filled
   * in counts as new.
   */
  #oldClientCode: string | undefined;
  /** Something was stored while the form stayed open. */
  #written = false;

  /** The stored advert, or a new one for the chosen portal. */
  protected readonly propertyAdvert = signal(fillAdvert());
  /**
   * Undefined until the portals have been read.
   */
  protected readonly mediaSources = signal<readonly PortalMediaSource[] | undefined>(undefined);
  /**
   * Also serves as a lock: `#write` does nothing while another save is running.
   */
  protected readonly showLoading = signal(false);
  protected readonly advertCreated = signal(false);
  readonly #draft = signal(draftOf(this.propertyAdvert()));
  protected readonly fields = form(this.#draft, (draft) => {
    // An advert with a key belongs to its portal for good. The condition reads the signal, so the
    // field locks as soon as a first save brings a key or a deleted advert is taken up.
    disabled(draft.portal, { when: () => !!this.propertyAdvert().db_key });
    advertRules(draft);
  });
  protected readonly attempts = new SaveAttempts(this.fields, 'advert-form');
  /**
   * The portal's id is a number and the advert's is text, hence the conversion.
   */
  protected readonly mediaSourceSelected = computed(() =>
    this.mediaSources()?.find(({ db_id }) => String(db_id) === this.propertyAdvert().media_source_id),
  );
  protected readonly mediaSourcePopoverItems = computed(() =>
    sortByField(this.mediaSources() ?? []).map((portal) => ({
      name: portal.name,
      portal,
      disabled: this.mediaSourcesActive().includes(portal.db_id!),
    })),
  );

  constructor() {
    keepTyped({
      // Compared with a fresh draft of the stored advert, so an edit that the user takes back by
      // hand no longer counts.
      isChanged: () => differ(this.#draft(), draftOf(this.propertyAdvert())),
      isSaving: this.showLoading,
      // Leaving by another way than saving must still tell the opener that the advert was changed,
      // for example after the leads were switched.
      leftWith: () => this.#written || undefined,
    });
  }

  ngOnInit(): void {
    // Both answers are needed together. `of(null)` stands in for a new advert because `forkJoin`
    // gives no result if one source completes without a value.
    forkJoin([
      this.#sources.getOnlyIntegrations(),
      this.advert_key() ? this.#service.getAdvert(this.advert_key()) : of(null),
    ])
      .pipe(takeUntilDestroyed(this.#life))
      .subscribe({
        next: ([portals, advert]) => {
          // Must come before `#takeUp`, which looks up the advert's portal in this list.
          this.mediaSources.set(portals);
          if (advert) this.#takeUp(fillAdvert(advert));
        },
        error: () => {
          this.#notices.error('advert_error_get');
          this.screen.close();
        },
      });
  }

  protected selectMediaSource(portal: PortalMediaSource): void {
    const deleted = this.adverts().find(({ status, name }) => status === 'deleted' && name === portal.name);
    // The deleted advert brings its key along, so the next save updates it instead of creating a
    // second one. Its own values replace what was typed.
    if (deleted) return this.#takeUp(fillAdvert(deleted));
    // What was entered before choosing the portal is kept.
    const { description, filter } = this.#draft();
    this.#show({ ...advertFor(portal, { status: filter }), description });
  }

  /**
   * Stays open if `#write` gives no answer, because the mistake or refusal is shown in the form.
   */
  protected async save(): Promise<void> {
    // Needed only to decide on the notice and on the way to close; `#write` builds what is sent by
    // itself. Whether the advert is new must be known before the write, since `#show` then stores
    // its key.
    const advert = withDraft(this.propertyAdvert(), this.#draft());
    const isNew = !advert.db_key;
    const answer = await this.#write(!isNew && announcesClientCode(advert, this.#oldClientCode) ? 'enabled' : null);
    if (!answer) return;
    if (advert.name === BY_EMAIL) this.#tellActivation(answer);
    if (!isNew) this.screen.close(true);
    // Stay open to show the addresses that the agency must give to the portal.
    else if (this.mediaSourceSelected()?.settings.integration_type === 'xml') this.advertCreated.set(true);
    else this.screen.close(this.propertyAdvert());
  }

  protected async activeLeadIntegration(on: boolean): Promise<void> {
    if (await this.#write(on ? 'enabled' : 'disabled')) this.#notices.show('lead_integration_enabled');
  }

  /**
   * Sends the data again, and with it the notice to the portal if the leads are on. With the leads
   * off, null saves without touching them.
   */
  protected async updatePortalData(): Promise<void> {
    const on = this.propertyAdvert().settings.lead_integration_active;
    if (await this.#write(on ? 'enabled' : null)) this.#notices.show('advert_portal_data_updated');
  }

  /** The user may have switched the leads on at the portal. */
  protected async readLeads(): Promise<void> {
    // A failed read is ignored: the form keeps the last known state.
    const read = await firstValueFrom(this.#service.getAdvert(this.propertyAdvert().db_key!)).catch(() => undefined);
    if (!read) return;
    const { lead_integration_active } = read.settings;
    this.#written = true;
    // Only this setting is taken over, and the draft isn't touched, so unsaved input remains.
    this.propertyAdvert.update((advert) => ({ ...advert, settings: { ...advert.settings, lead_integration_active } }));
  }

  #takeUp(advert: Advert): void {
    // Wimoveis is notified of its client code with every save.
    this.#oldClientCode = advert.name === 'Wimoveis' || advert.status === 'deleted' ? undefined : clientCodeOf(advert);
    this.#show(this.#withPortal(advert));
  }

  #withPortal(advert: Advert): Advert {
    // The fields delivered with the advert come first, then those of the portal. If neither
    // exists, nothing is added.
    const portal = this.mediaSources()?.find(({ db_id }) => String(db_id) === advert.media_source_id);
    return withPortalFields(advert, advert.media_source_settings?.fields ?? portal?.settings.fields ?? []);
  }

  #show(advert: Advert): void {
    this.propertyAdvert.set(advert);
    this.#draft.set(draftOf(advert));
  }

  /**
   * Saves the form. `lead_integration_action` applies to this save only, and the form shows its effect after it has
   * succeeded.
   */
  async #write(lead_integration_action: Advert['lead_integration_action']): Promise<AdvertAnswer | undefined> {
    // Undefined means that nothing was saved, be it for a running save, a mistake or a refusal.
    if (this.showLoading() || !this.#validFormFields()) return undefined;
    this.showLoading.set(true);
    try {
      const known = this.propertyAdvert();
      // Others may have changed the advert since it was opened, for example by placing properties.
      // Sending the state known here would undo that.
      const latest = known.db_key ? fillAdvert(await firstValueFrom(this.#service.getAdvert(known.db_key))) : known;
      // An advert that was already deleted when taken up may be saved, as this activates it. One
      // deleted in the meantime must not come back unnoticed.
      if (latest.status === 'deleted' && known.status !== 'deleted') {
        this.attempts.refuse('advert_deleted_meanwhile');
        return undefined;
      }
      // `known` is the base for finding the user's edits. The portal's new fields are added to the
      // latest advert first, so that the edits made to them find their counterpart.
      const advert = withEdits(this.#draft(), known, this.#withPortal(latest));
      const settings = {
        ...advert.settings,
        ...(lead_integration_action && { lead_integration_active: lead_integration_action === 'enabled' }),
      };
      // The portal may have paused an advert, which a save doesn't change. Only a deleted one is activated again.
      const active = advert.active || latest.status === 'deleted';
      // Without an action, the property is left out altogether, and the server gets an ordinary
      // save.
      const sent = { ...advert, active, settings, ...(lead_integration_action && { lead_integration_action }) };
      const answer = await firstValueFrom(advert.db_key ? this.#service.update(sent) : this.#service.create(sent));
      // An update may answer without these values; the defaults then keep the known ones.
      const { db_key = advert.db_key, xml_url = advert.xml_url, lead_callback_url = advert.lead_callback_url } = answer;
      // Makes the saved state the new base, so the form counts as unchanged and a second save
      // updates the advert by its key.
      this.#show({ ...advert, settings, active: true, db_key, xml_url, lead_callback_url });
      // The portal now has this code, so the next save with the same one needs no notice.
      if (lead_integration_action) this.#oldClientCode = clientCodeOf(advert);
      this.#written = true;
      return answer;
    } catch (error) {
      // With an action, this status means that the portal refused the client code, which needs an
      // explanation in a dialog. Other errors appear in the form.
      if (RequestError.from(error).status === 409 && lead_integration_action)
        void this.#dialogs.alert('advert_client_code_refused', 'advert_client_code_refused_text');
      else this.attempts.refuse(this.#refusal(error, 'advert_error_save'));
      return undefined;
    } finally {
      this.showLoading.set(false);
    }
  }

  #validFormFields(): boolean {
    // `check()` runs before the rules of `advertFault`, even if one of those names the mistake in
    // the end.
    const fault = advertFault(this.#draft(), this.attempts.check());
    if (fault) {
      this.attempts.refuse(fault);
      this.#notices.error(fault);
    }
    return !fault;
  }

  /**
   * An id in the answer is the sign of success. The advert itself is saved in both cases, so a
   * failure is only reported.
   */
  #tellActivation({ real_estate_id, advert_error }: AdvertAnswer): void {
    if (real_estate_id) return this.#notices.show('portal_activated_successfully', { duration: 5000 });
    const [failed, error] = ['portal_activation_error', 'error'].map((key) => this.#texts.getTranslation(key));
    this.#notices.error(advert_error ? `${failed} ${error}: ${advert_error}` : failed!, { duration: 7000 });
  }
}
