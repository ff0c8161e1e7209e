/*
 * Loads the texts of the site and its parameters, lets the user edit copies of the texts and the
 * layout, and saves the two separately. What was read stays unchanged as the basis for finding
 * edits, and the copies are linked to it, so they start again when it is read anew. On submitting,
 * the layout is sent without waiting for the answer, while the texts are first merged into the
 * latest ones from the server. Only the outcome of the texts decides whether the modal closes.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { forkJoin, type Observable, of, switchMap } from 'rxjs';
import type { SiteParameters } from '#core/agency/agency-parameters';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { refusalKeys } from '#core/requests/refusals';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { SeparateLineComponent } from '#widgets/display/separate-line.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import type { SiteTexts } from '../site-configuration';
import { SiteParametersService } from '../../site-parameters.service';
import { mayChooseLayout } from '../../site-rights';
import { differ } from '#core/utils/differ';
import { FormSaving } from '#widgets/forms/form-saving';
import { SiteSettingsService } from '../../site-settings.service';
import { LayoutSelectComponent } from '../cards/layout-select.component';
import { layoutOf, showsTextGroup, withOwnTexts } from '../home-rules';

/** Edits the texts of the site and its layout, which decides where they are shown. Closes with true after saving. */
@Component({
  selector: 'site-configuration-modal',
  imports: [
    FormFrameComponent,
    InputFieldComponent,
    InputTextareaComponent,
    LayoutSelectComponent,
    ReadingNoteComponent,
    SeparateLineComponent,
    TranslatePipe,
  ],
  templateUrl: './site-configuration-modal.component.html',
  styles: `
    .card,
    .fields-group-container {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 12px;
    }
    .card {
      padding: 16px;
    }
    h2,
    h3 {
      margin: 0;
      font-size: 14px;
    }
    h3 {
      margin-block-end: -8px;
      color: var(--ink-second);
      font-weight: 400;
    }
  `,
})
export class SiteConfigurationModalComponent {
  /** Read from the server if they aren't given. */
  readonly siteConfiguration = input<SiteTexts>();
  readonly site_params = input<SiteParameters>();
  readonly screen = inject<Screen<true>>(Screen);

  readonly #service = inject(SiteSettingsService);
  readonly #parameters = inject(SiteParametersService);
  readonly #notices = inject(NoticeService);
  readonly #refusal = refusalKeys();
  readonly #mayChooseLayout = mayChooseLayout();
  /**
   * forkJoin gives its value when both parts have completed, so the form never has texts without
   * parameters. A part that was given as an input is wrapped with of and needs no request: when
   * only site_params is passed, just the texts are read.
   */
  protected readonly read = rxResource({
    params: () => ({ texts: this.siteConfiguration(), site: this.site_params() }),
    stream: ({ params: { texts, site } }) =>
      forkJoin({
        texts: texts ? of(texts) : this.#service.getSiteTexts(),
        site: site ? of(site) : this.#parameters.get(),
      }),
  });
  readonly #first = computed(() => (this.read.hasValue() ? this.read.value() : undefined));
  protected readonly siteConfigurationGroup = linkedSignal(() => this.#first()?.texts ?? {});
  protected readonly layout = linkedSignal(() => layoutOf(this.#first()?.site));
  /**
   * A group that the layout doesn't show is only marked, not removed. Its texts stay in the edited
   * copy, still take part in saving, and reappear if the layout is changed back.
   */
  protected readonly groups = computed(() =>
    Object.entries(this.siteConfigurationGroup()).map(([key, fields]) => ({
      key,
      fields,
      shown: showsTextGroup(key, this.layout()),
    })),
  );
  /**
   * Compares the edited texts and layout with those first read. Both sides use the same fallbacks,
   * so before the answer arrives they have equal contents.
   */
  protected readonly saving = new FormSaving(() =>
    differ([this.siteConfigurationGroup(), this.layout()], [this.#first()?.texts ?? {}, layoutOf(this.#first()?.site)]),
  );

  protected write(group: string, index: number, text: string | number | null): void {
    this.siteConfigurationGroup.update((texts) => {
      const fields = texts[group]!;
      // Copies the group and the field instead of changing them, because the originals also belong
      // to the texts first read. An edit in place would alter both sides of the comparison and
      // hide itself. An emptied input gives null, which is stored as an empty text, and numbers
      // become text.
      return { ...texts, [group]: fields.with(index, { ...fields[index]!, value: String(text ?? '') }) };
    });
  }

  protected async submitForm(): Promise<void> {
    // Has to come first, so that a second submit during a save doesn't send the layout again
    // either.
    if (this.saving.running()) return;
    // Sent on each submit by users who may choose the layout, even if it hasn't changed.
    if (this.#mayChooseLayout()) void this.#saveLayout();
    // If saving the texts fails, the modal stays open with the edits, although the layout may
    // already be stored.
    if (await this.saving.run([() => this.#saveTexts(), 'site_settings_updated_error'])) this.screen.close(true);
  }

  /** The form doesn't wait for it, so a failure may appear after it has closed. */
  async #saveLayout(): Promise<void> {
    // The error is caught here because the caller doesn't await this method; otherwise it would
    // end as an unhandled rejection.
    await this.#parameters
      .change({ site_layout: this.layout() })
      .catch((error: unknown) => this.#notices.error(this.#refusal(error, 'parameters_update_error')));
  }

  /** A colleague may have changed other texts, so merge the edits into the latest ones. */
  #saveTexts(): Observable<unknown> {
    // Both versions are taken before the request starts, so typing while it runs doesn't get into
    // this save. The merge needs the texts first read as well as the edited ones to tell the
    // user's edits from a colleague's. If reading the latest texts fails, nothing is posted.
    const [before, own] = [this.#first()?.texts ?? {}, this.siteConfigurationGroup()];
    return this.#service
      .getSiteTexts()
      .pipe(switchMap((now) => this.#service.postSiteConfiguration(withOwnTexts(before, own, now))));
  }
}
