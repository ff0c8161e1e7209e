/*
 * Lets the user edit a copy of the home button, with a live preview, and hands the result to the
 * page by closing the screen. The stored button is first opened into #original, from which the
 * draft starts. The form fields write into the draft directly, while the link editor's changes
 * come in through setLink. Saving runs the form's checks, the link editor's and then linkFault,
 * and only a draft that passes all three is settled and returned. Removing skips the checks and
 * returns null.
 */
import { Component, computed, inject, input, linkedSignal, signal, viewChild } from '@angular/core';
import { form, FormField, maxLength, required, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { readChoice } from '#core/choices/local-choices';
import { agencyLanguage } from '#core/choices/shared-choices';
import type { SiteParameters } from '#core/agency/agency-parameters';
import { Screen } from '#core/navigation/screen';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { RadioGroupComponent, type RadioOption } from '#widgets/fields/radio-group.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { linkFault, openedLink, orderOptionsOf, settledLink } from '../../menus/link/link-rules';
import { SiteCustomLinkEditorComponent } from '../../menus/link/site-custom-link-editor.component';
import type { HomeButton, SiteConfiguration } from '../site-configuration';
import type { SiteCustomLink } from '../../menus/site-menu';
import { differ } from '#core/utils/differ';
import { CustomButtonPreviewComponent } from './custom-button-preview.component';

/**
 * The starting point if there's no button yet. Its empty label doesn't pass the form, so it can't
 * be applied untouched.
 */
const NEW: HomeButton = { label: '', button_type: 'header', link: { query_params: {}, modal: '' } };
/** Longer texts break the site's header on phones. */
const LABEL_LENGTH = 30;

/** Edits the agency's own button on the home page. Closes with the button or without one, and the page saves it. */
@Component({
  selector: 'site-home-button-modal',
  imports: [
    CustomButtonPreviewComponent,
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    InputFieldComponent,
    RadioGroupComponent,
    SiteCustomLinkEditorComponent,
    TranslatePipe,
  ],
  template: `
    <form-frame
      saveLabel="apply"
      [title]="'site_home_button' | translate"
      [faults]="attempts.faults()"
      [failure]="failure()"
      (save)="apply()"
    >
      <div id="site-home-button-form" class="columns">
        <div>
          <form-section>
            <input-field [label]="'site_home_button_label' | translate" [formField]="fields.label" />
            <radio-group
              [label]="'site_home_button_place' | translate"
              [options]="places"
              [formField]="fields.button_type"
            />
          </form-section>
          <form-section>
            <site-custom-link-editor
              customButton
              [propertyOrder]="orders()"
              [siteCustomLink]="draft().link"
              (siteCustomLinkChange)="setLink($event)"
            />
          </form-section>
        </div>
        <div>
          <form-section heading="preview">
            <custom-button-preview
              [button_type]="draft().button_type"
              [label]="draft().label || ('site_home_button_label' | translate)"
            />
          </form-section>
          @if (button()) {
            <button type="button" class="button" (click)="screen.close({ home_button: null })">
              <i class="icon" aria-hidden="true">delete</i>{{ 'site_home_button_remove' | translate }}
            </button>
          }
        </div>
      </div>
    </form-frame>
  `,
  styleUrl: '../../../settings/inputs/field-grid.css',
})
export class SiteHomeButtonModalComponent {
  /**
   * Null means that the site has no button yet, and then the option to remove it is hidden.
   */
  readonly button = input.required<HomeButton | null>();
  readonly site_params = input.required<SiteParameters>();
  /**
   * Closing with `home_button: null` removes the button, which differs from closing without a
   * result.
   */
  readonly screen = inject<Screen<Pick<SiteConfiguration, 'home_button'>>>(Screen);

  /**
   * Can be read only once the template has been rendered, so it's used on saving and not in the
   * constructor.
   */
  private readonly editor = viewChild.required(SiteCustomLinkEditorComponent);
  /**
   * Needed by the link editor and by openedLink, so both work with the same orders.
   */
  protected readonly orders = computed(() =>
    orderOptionsOf({ site_params: this.site_params() }, readChoice(agencyLanguage)),
  );
  /** Values that the link editor fills in automatically don't count as changes. */
  readonly #original = computed(() => {
    const button = this.button() ?? NEW;
    return { ...button, link: openedLink(button.link, this.orders()) };
  });
  /**
   * Can be written like a signal, but starts over from #original whenever that changes, which
   * drops what was typed.
   */
  protected readonly draft = linkedSignal(this.#original);
  protected readonly fields = form(this.draft, ({ label }) => {
    required(label);
    maxLength(label, LABEL_LENGTH);
    // A label of spaces isn't empty to `required`, so it's refused here: three spaces are truthy
    // but trim to nothing. An empty label is left to `required`, so the fault isn't reported
    // twice.
    validate(label, ({ value }) => (value() && !value().trim() ? { kind: 'required' } : undefined));
  });
  /**
   * The id is that of the element around the fields in the template, so the two must be changed
   * together.
   */
  protected readonly attempts = new SaveAttempts(this.fields, 'site-home-button-form');
  protected readonly failure = signal('');
  /**
   * The preview compares the same values, so a new place needs a drawing there too.
   */
  protected readonly places: RadioOption<HomeButton['button_type']>[] = [
    { value: 'header', name: 'site_home_button_in_header' },
    { value: 'property_filter', name: 'site_home_button_at_search' },
  ];

  constructor() {
    // Compares with #original and not with the input, whose link hasn't been through openedLink.
    keepTyped({ isChanged: () => differ(this.draft(), this.#original()) });
  }

  /**
   * Clears the failure, because it was about the link that has just been replaced.
   */
  protected setLink(link: SiteCustomLink): void {
    this.draft.update((button) => ({ ...button, link }));
    this.failure.set('');
  }

  protected apply(): void {
    // The link editor is checked only after the form's own fields have passed, so its faults may
    // appear on a second attempt.
    if (!this.attempts.check() || !this.editor().check()) return;
    const button = this.draft();
    // An empty result means that the link has no fault. Setting it each time also clears the
    // failure of an earlier attempt.
    this.failure.set(linkFault(button.link));
    // The link is settled only in the returned copy. The draft keeps the form that the editor
    // works with.
    if (!this.failure()) this.screen.close({ home_button: { ...button, link: settledLink(button.link) } });
  }
}
