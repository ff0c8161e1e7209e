/*
 * Loads the agency's parameters, or takes the given backup of them, and lets the user edit the
 * site options among them in a signal form. `parameters` holds the latest known stored state and
 * `#draft` what is typed; the difference between the two is what can be saved. A save goes through
 * the shared SiteParametersService, whose `saved` stream brings the merged result back here, as it
 * does for saves made by other screens. That subscription brings both states up to date, so `save`
 * itself sets neither.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { rxResource, takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { disabled, form, FormField, maxLength, pattern } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { readChoice } from '#core/choices/local-choices';
import { agencyLanguage } from '#core/choices/shared-choices';
import { firstValueFrom, of } from 'rxjs';
import type { AgencyParameters } from '#core/agency/agency-parameters';
import { ParametersService } from '#core/agency/parameters.service';
import { writePhone } from '#core/masks/phone-format';
import { SLIM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { SupportHelperComponent } from '#core/support/support-helper.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { propertyOrdersOf } from './property-order';
import { SiteParametersService } from '../site-parameters.service';
import { mayBuild } from '../site-rights';
import { differ } from '#core/utils/differ';
import { FormSaving } from '#widgets/forms/form-saving';
import { SiteSettingsService } from '../site-settings.service';
import { SiteContactButtonOptionsComponent } from './site-contact-button-options.component';
import { SiteCustomCodeComponent } from './site-custom-code.component';
import {
  DESCRIPTION_LENGTH,
  exampleAddress,
  NO_CHOICES,
  siteEdits,
  type SiteOptions,
  siteOptionsOf,
  withSiteEdits,
} from './site-options';

/** The general settings of the agency's site, or a revision of them. */
@Component({
  selector: 'site-settings',
  imports: [
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    InputFieldComponent,
    InputTextareaComponent,
    ReadingNoteComponent,
    SiteContactButtonOptionsComponent,
    SiteCustomCodeComponent,
    SupportHelperComponent,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './site-settings.component.html',
  styleUrls: ['./settings-block.css', './site-settings.component.css'],
})
export class SiteSettingsComponent {
  readonly parametersBackup = input<AgencyParameters>();
  readonly readOnly = input(false);

  readonly #agency = inject(ParametersService);
  readonly #parameters = inject(SiteParametersService);
  readonly #site = inject(SiteSettingsService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);

  /**
   * A backup is given out as it is, without a request. A change of the input runs the stream again
   * and so replaces what is shown.
   */
  protected readonly read = rxResource({
    params: () => ({ backup: this.parametersBackup() }),
    stream: ({ params: { backup } }) => (backup ? of(backup) : this.#agency.getParameters()),
  });
  /**
   * `hasValue` is asked first, because reading the value of a resource that failed throws. Until
   * something is read, this is undefined.
   */
  readonly #first = computed(() => (this.read.hasValue() ? this.read.value() : undefined));
  /** Updated after every save, also those of the modals. The form keeps its unsaved edits. */
  protected readonly parameters = linkedSignal(this.#first);
  /**
   * Follows `#first`, not `parameters`: a save updates `parameters`, and a draft that followed it
   * would be reset and lose the edits typed meanwhile. Only a new read starts the draft afresh.
   */
  readonly #draft = linkedSignal(() => siteOptionsOf(this.#first()?.site_params));
  /**
   * Called in a field initializer because it injects. It gives true while the user's rules are
   * still unknown, so the form may become locked shortly after it opens.
   */
  readonly #mayBuild = mayBuild('settings');
  protected readonly locked = computed(() => this.readOnly() || !this.#mayBuild());
  protected readonly fields = form(this.#draft, (draft) => {
    disabled(draft, () => this.locked());
    maxLength(draft.meta_description, DESCRIPTION_LENGTH);
    // The anchors make the whole text count: http or https in upper or lower case, then at least
    // one character and no white space up to the end.
    pattern(draft.form_webhook_url, /^https?:\/\/\S+$/i, { message: 'url_invalid' });
  });
  protected readonly attempts = new SaveAttempts(this.fields, 'site-settings-form');
  protected readonly saving = new FormSaving(() =>
    differ(this.#draft(), siteOptionsOf(this.parameters()?.site_params)),
  );
  protected readonly clearing = signal(false);

  protected readonly orders = computed(() =>
    propertyOrdersOf(this.parameters()?.site_params, readChoice(agencyLanguage)),
  );
  protected readonly address = computed(() => exampleAddress(this.parameters() ?? {}));
  protected readonly descriptionLength = computed(() => ({
    count: this.#draft().meta_description.length,
    most: DESCRIPTION_LENGTH,
  }));
  /**
   * Takes only the first of the agency's numbers. Without one, or before anything is read, the
   * text is empty.
   */
  protected readonly phone = computed(() => {
    const first = this.parameters()?.real_estate_data?.phone?.[0];
    return first ? writePhone(first.number, first.country_code) : '';
  });

  constructor() {
    // The service lives as long as the app, so the subscription must end with this component.
    // Without an argument, `takeUntilDestroyed` works only where injection does, as in a
    // constructor.
    this.#parameters.saved.pipe(takeUntilDestroyed()).subscribe((site_params) => {
      // Must come before `parameters` is updated, since it compares the draft with the old state.
      // Say that the description is A both stored and in the form, and another screen saves B.
      // Compared now, nothing is edited and B is taken over; compared after the update, A would
      // look like an edit and hide B.
      const typed = this.#changes();
      // Stays undefined when nothing has been read yet, rather than becoming an object with
      // nothing but the site's part.
      this.parameters.update((parameters) => parameters && { ...parameters, site_params });
      this.#draft.set(withSiteEdits(siteOptionsOf(site_params), typed));
    });
  }

  protected async save(): Promise<void> {
    if (!this.attempts.check()) return;
    // The edits are collected when the write starts. The service then merges them into the state
    // that it reads just before writing, so the copy held here need not be the latest.
    const store = (): Promise<void> => this.#parameters.change(this.#changes(), NO_CHOICES);
    // `saved` emits before the promise of `change` resolves, so the form already shows the stored
    // state when the notice appears.
    if (await this.saving.run([store, 'parameters_update_error'])) this.#notices.show('parameters_saved');
  }

  #changes(): Partial<SiteOptions> {
    return siteEdits(this.#draft(), siteOptionsOf(this.parameters()?.site_params));
  }

  /**
   * The modal's code is fetched only when it is opened. Closing it without a result shows no
   * notice.
   */
  protected async openOrders({ site_params = {} }: AgencyParameters): Promise<void> {
    const { PropertyOrderModal } = await import('./property-order-modal.component');
    if (await this.#navigation.openModal(PropertyOrderModal, { site_params }, SLIM))
      this.#notices.show('site_orders_saved');
  }

  protected async openAddress(parameters: AgencyParameters): Promise<void> {
    const { SiteParametersFormComponent } = await import('./site-parameters-form.component');
    void this.#navigation.openModal(SiteParametersFormComponent, { parameters }, SLIM);
  }

  protected async clearCache(): Promise<void> {
    // A second click while the request runs does nothing.
    if (this.clearing()) return;
    this.clearing.set(true);
    try {
      // This also rejects when the stream ends without a value, which then counts as a failure.
      await firstValueFrom(this.#site.clearCache());
      this.#notices.show('site_cache_cleared');
    } catch {
      this.#notices.error('site_clear_cache_error');
    } finally {
      this.clearing.set(false);
    }
  }
}
