/*
 * Looks up a picture for a contact's e-mail address, either through the profile picture
 * integration or among the users of the application. Both ways share one search step, which
 * compares the picture before and after the request and drops the result if the user has changed
 * it meanwhile. A picture that passes is written into the contact's form and remembered, so that a
 * parallel search doesn't mistake it for the user's choice. Without an active integration, the
 * first way offers to open its settings, and saving them there loads the integration again.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { catchError, firstValueFrom, map, type Observable, of, startWith, Subject, switchMap } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { IntegrationTypeEnum } from '#integrations/integration-kinds';
import { IntegrationsService } from '#integrations/integrations.service';
import { ContactsService } from '../contacts.service';
import type { ContactForm } from './contact-rules';

/** Stricter than forms, to look up finished addresses only. */
const WELL_FORMED =
  /^([^<>()[\]\\.,;:\s@']+(\.[^<>()[\]\\.,;:\s@']+)*|'.+')@(\[\d{1,3}(\.\d{1,3}){3}\]|([a-z\d-]+\.)+[a-z]{2,})$/i;
const SETTINGS = 'IntegrationsFormModalComponent';

/**
 * Finds a contact's picture by their e-mail address. It never replaces a picture that the user chooses during the
 * search.
 */
@Injectable()
export class ContactPictures {
  readonly #contacts = inject(ContactsService);
  readonly #users = inject(CurrentUserService);
  readonly #integrations = inject(IntegrationsService);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);

  readonly showLoading = signal(false);
  /** The picture that the last search has found. Another search may replace it. */
  #taken = '';
  readonly #changed = new Subject<void>();
  /**
   * The error is caught inside `switchMap`, so a failed request only counts as a missing
   * integration. Caught further out, it would end the stream, and later signals from `#changed`
   * would load nothing.
   */
  readonly #integration = toSignal(
    this.#changed.pipe(
      startWith(undefined),
      switchMap(() =>
        this.#integrations
          .getIntegrations('profile_picture')
          .pipe(catchError(() => of({ profile_picture: undefined }))),
      ),
      map((entries) => entries.profile_picture),
    ),
  );
  readonly buttonTooltipMessage = computed(() =>
    this.#integration()?.active ? 'search_profile_picture' : 'enable_profile_picture_integration',
  );

  async getProfilePicture(email: string, contact: ContactForm): Promise<void> {
    if (!email) return;
    if (!this.#integration()?.active) return this.enableProfilePictureIntegration();
    this.showLoading.set(true);
    const found = await this.#find(this.#contacts.getProfilePicture(email), contact);
    // A failed request ends as undefined in `#find` instead of throwing, so the flag is also reset
    // after an error.
    this.showLoading.set(false);
    // Undefined stays silent, while an empty text goes on to the "not found" notice.
    if (found === undefined) return;
    if (found) this.#take(found, contact, true);
    this.#notices.show(found ? 'image_found' : 'image_not_found');
  }

  /** Contacts may be users of Kavori: offers their profile picture. */
  async getPhotoProfile(email: string, contact: ContactForm): Promise<void> {
    if (!WELL_FORMED.test(email)) return;
    const found = await this.#find(
      this.#users.getProfileByEmail(email).pipe(map((profile) => profile.profile_image_url)),
      contact,
    );
    if (!found) return;
    // Checked after the search, so a picture that arrived during the request also needs the
    // person's consent.
    const replaces = !!contact().value().profile_image_url;
    if (replaces && !(await this.#dialogs.confirm({ title: 'photo_found', message: 'photo_found_title' }))) return;
    this.#take(found, contact);
  }

  async enableProfilePictureIntegration(): Promise<void> {
    if (await this.#dialogs.confirm({ title: 'attention', message: 'enable_profile_picture_integration_sub_title' }))
      await this.openProfilePictureIntegrationModal();
  }

  async openProfilePictureIntegrationModal(): Promise<void> {
    const integration = this.#integration();
    const params = {
      integration,
      integrationTypeSelected: IntegrationTypeEnum.profile_picture,
      formDisabled: !!integration?.admin,
    };
    const style = 'integration-form-modal modal-tablet-full-screen modal-desktop-large-size';
    // Reloads the integration only if the modal closes with a truthy result.
    if (await this.#navigation.openModal(SETTINGS, params, { style })) this.#changed.next();
  }

  /**
   * Returns an empty text if there is no other picture, and undefined if the user has chosen one during the search.
   */
  async #find(search: Observable<string | null | undefined>, contact: ContactForm): Promise<string | undefined> {
    const before = contact().value().profile_image_url;
    const found = await firstValueFrom(search.pipe(catchError(() => of(undefined))), { defaultValue: undefined });
    const shown = contact().value().profile_image_url;
    // Example: the picture was null at the start and is "a" now. If another search has set "a", it
    // equals `#taken` and the result still counts; if the user has chosen it, the result is
    // dropped.
    if (found === undefined || (shown !== before && shown !== this.#taken)) return undefined;
    // A picture that is already shown counts as nothing new, and so does null.
    return found === shown ? '' : (found ?? '');
  }

  /**
   * Every write by a search must pass here to keep `#taken` current. Only the integration search
   * also sets `not_search_profile_picture`; otherwise the spread of false adds nothing.
   */
  #take(address: string, contact: ContactForm, bySearch = false): void {
    this.#taken = address;
    contact().value.update((record) => ({
      ...record,
      profile_image: address,
      profile_image_url: address,
      ...(bySearch && { not_search_profile_picture: true }),
    }));
  }
}
