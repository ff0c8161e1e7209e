/*
 * Edits one text template held in the signal textTemplate, on which the form fields work directly.
 * On start the template comes from the inputs or from the server, and a copy of the reference is
 * kept as original. That starting state serves twice: to tell whether something was typed, and as
 * the common base when saving merges with the latest stored template. Saving waits for the editor,
 * merges, writes and then closes the screen with the result; a failure leaves the form open.
 */
import { Component, computed, DestroyRef, inject, input, type OnInit, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { disabled, form, FormField, required, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import { UserSettingsService } from '#core/language/user-settings.service';
import { LARGE } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { CurrentUserService } from '#core/user/current-user.service';
import { differ } from '#core/utils/differ';
import { Merging } from '#core/notices/merging.service';
import { FileManagerService } from '#site/files/file-manager.service';
import { RichEditorComponent } from '#widgets/editor/rich-editor.component';
import { type EditorToolbar, STANDARD_TOOLBAR, TEXT_STYLES } from '#widgets/editor/toolbars';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import {
  isPlainGroup,
  newTextTemplate,
  type TextTemplate,
  type TextTemplateGroup,
  TextTemplatePageStateEnum,
} from '../text-template';
import { TextTemplateService } from '../text-template.service';
import { PlainBodyComponent } from './plain-body.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { TextTemplateFieldsComponent } from './text-template-fields.component';

const SMALLEST: EditorToolbar['smallest'] = [
  'bind',
  ...TEXT_STYLES,
  'brush',
  'font',
  'fontsize',
  'align',
  'print',
  'dots',
  'image',
  'link',
];
/**
 * The last entry of the standard medium toolbar is dropped to make room for print and dots. In a
 * browser the small size equals the smallest one, while the installed app has its own selection.
 */
const toolbarFor = (isInstalledApp: boolean): EditorToolbar => ({
  full: ['bind', ...STANDARD_TOOLBAR.full],
  medium: ['bind', ...STANDARD_TOOLBAR.medium.slice(0, -1), 'print', 'dots'],
  small: isInstalledApp ? ['bind', ...STANDARD_TOOLBAR.installed] : SMALLEST,
  smallest: SMALLEST,
});
/**
 * The Record type demands a title for each page state, so a new state doesn't compile without one.
 */
const TITLES: Record<TextTemplatePageStateEnum, string> = { 0: 'text_template', 1: 'edit', 2: 'add' };
/** The system sends these texts by itself, so they can't be private. */
const SENT_BY_ITSELF: readonly TextTemplateGroup[] = ['system', 'invoice', 'digital_real_estate'];
const FIELDS = `${LARGE.style} show-page modal-text-template-fields`;

/** Creates, changes or shows a text template. Closes with the saved template. */
@Component({
  selector: 'text-template-form',
  imports: [
    FormField,
    FormFrameComponent,
    InputFieldComponent,
    PlainBodyComponent,
    ProfileImageComponent,
    ReadingNoteComponent,
    RichEditorComponent,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './text-template-form.component.html',
  styles: `
    .card {
      display: flex;
      flex-direction: column;
      gap: 12px;
      min-block-size: 100%;
      padding: 16px;
    }
    .about,
    .owner {
      display: flex;
      align-items: center;
      gap: 8px 12px;
    }
    .about {
      flex-wrap: wrap;
      justify-content: space-between;
    }
    small {
      display: block;
      color: var(--ink-quiet);
      font-size: 12px;
    }
    rich-editor {
      flex: 1 0 auto;
      --editor-toolbar-top: -16px;
    }
    @media (max-width: 719px) {
      .card {
        padding: 12px;
      }
      switch-field {
        flex-basis: 100%;
      }
      rich-editor {
        --editor-toolbar-top: -8px;
      }
    }
  `,
})
export class TextTemplateFormComponent implements OnInit {
  readonly page_state = input.required<TextTemplatePageStateEnum>();
  readonly text_template = input<TextTemplate>();
  readonly text_template_id = input('');
  readonly group_name = input<TextTemplateGroup>('emails');
  readonly accountType = input('');
  readonly screen = inject<Screen<TextTemplate>>(Screen);

  readonly #service = inject(TextTemplateService);
  readonly #merging = inject(Merging);
  readonly #navigation = inject(Navigation);
  readonly #life = inject(DestroyRef);
  readonly #profile = inject(CurrentUserService).user()?.profile;
  /**
   * Taken once when the form is created, so a later change of the profile isn't followed. It has
   * to stand above textTemplate, whose initial value uses it.
   */
  readonly #me = {
    db_id: this.#profile?.uid ?? '',
    name: this.#profile?.fullname ?? '',
    profile_image_url: this.#profile?.profile_image_url ?? null,
  };
  protected readonly editor = viewChild(RichEditorComponent);
  protected readonly toolbar = toolbarFor(inject(PlatformService).isInstalledApp);
  protected readonly fieldButton = { icon: './assets/icon/ic-colchetes.svg', name: 'text_template_insert_field' };
  protected readonly upload = inject(FileManagerService).uploadPicture;

  /** The template as it was when the form opened; undefined while it is loading. */
  protected readonly original = signal<TextTemplate | undefined>(undefined);
  protected readonly readFailure = signal('');
  /**
   * The form needs a model before the inputs are bound, hence this blank template with a fixed
   * group. defineAction puts the real group or the given template in its place.
   */
  protected readonly textTemplate = signal(
    newTextTemplate({ group_name: 'emails', locale: inject(UserSettingsService).getLanguage(), user: this.#me }),
  );
  protected readonly showSpinner = signal(false);
  protected readonly title = computed(() => TITLES[this.page_state()]);
  protected readonly readOnly = computed(() => this.page_state() === TextTemplatePageStateEnum.Read);
  protected readonly isPlain = computed(() => isPlainGroup(this.textTemplate().group_name));
  protected readonly isOwner = computed(() => this.textTemplate().user.db_id === this.#me.db_id);
  protected readonly isSentByItself = computed(() => SENT_BY_ITSELF.includes(this.textTemplate().group_name));
  /** A private template of the product would disappear for all other users, who couldn't restore it. */
  protected readonly mayBePrivate = computed(
    () => this.readOnly() || (this.isOwner() && !this.textTemplate().template_default_id),
  );

  protected readonly fields = form(this.textTemplate, (template) => {
    disabled(template, { when: () => this.readOnly() });
    for (const text of [template.title, template.body]) {
      required(text);
      // A text of blanks such as '   ' satisfies required, so it is refused here with the same
      // kind of error. An empty text returns undefined, as required already reports it.
      validate(text, ({ value }) => (value() && !value().trim() ? { kind: 'required' } : undefined));
    }
  });
  protected readonly attempts = new SaveAttempts(this.fields, 'text-template-form');

  constructor() {
    // While the template is loading, original is undefined and nothing counts as changed.
    const isChanged = (): boolean => !!this.original() && differ(this.original(), this.textTemplate());
    keepTyped({ isChanged, isSaving: this.showSpinner });
  }

  ngOnInit(): void {
    this.defineAction();
  }

  /**
   * A new template starts from the blank one with the group from the input. Otherwise the template
   * passed in is shown without a request, and only without one is it read by its id. The failure
   * is cleared before reading, so the method can run again after an error.
   */
  protected defineAction(): void {
    const isNew = this.page_state() === TextTemplatePageStateEnum.Create;
    const given = isNew ? { ...this.textTemplate(), group_name: this.group_name() } : this.text_template();
    if (given) return this.#show(given);
    this.readFailure.set('');
    this.#service
      .getTextTemplate(this.text_template_id())
      .pipe(takeUntilDestroyed(this.#life))
      .subscribe({ next: (template) => this.#show(template), error: (key: string) => this.readFailure.set(key) });
  }

  /**
   * Puts a new object into the signal instead of changing the old one, so that original keeps the
   * former owner and the change is noticed.
   */
  protected currentUserAsOwner(): void {
    this.textTemplate.update((template) => ({ ...template, user: this.#me }));
  }

  /**
   * Works with whatever has an insert method, such as the plain text field. The group is taken
   * from the template, because a loaded one may belong to another group than the input says.
   * Closing the modal without a choice inserts nothing.
   */
  protected async openTextTemplateFields(editor: { insert(text: string): void }): Promise<void> {
    const params = { group_name: this.textTemplate().group_name, accountType: this.accountType() };
    const field = await this.#navigation.openModal(TextTemplateFieldsComponent, params, { style: FIELDS });
    if (field) editor.insert(field.text_template_parameter);
  }

  protected async save(): Promise<void> {
    // The spinner doubles as a lock: a second click during a running save returns here.
    if (this.showSpinner() || !this.attempts.check()) return;
    this.showSpinner.set(true);
    try {
      // Has to come before textTemplate is read below, so that what the editor writes into it
      // while settling is saved too. A template in the plain text field has no rich editor, and
      // the wait is skipped.
      await this.editor()?.settled();
      const template = await this.#overLatest(this.textTemplate());
      await firstValueFrom(
        template.db_id ? this.#service.saveTextTemplate(template) : this.#service.insertTextTemplate(template),
      );
      // Hands over the merged template rather than the typed one, so the caller sees the state
      // that was sent to the server.
      this.screen.close(template);
    } catch (key) {
      // Failures of reading the latest state and of merging end up here as well, not only those of
      // saving.
      this.attempts.refuse(key as string);
    } finally {
      // Releases the lock after a failure too, otherwise the user couldn't try again.
      this.showSpinner.set(false);
    }
  }

  /** Templates are saved whole. Merges the user's changes into what a colleague may have saved in the meantime. */
  async #overLatest(template: TextTemplate): Promise<TextTemplate> {
    // A new template has no id and no stored state to merge with.
    if (!template.db_id) return template;
    const latest = await firstValueFrom(this.#service.getTextTemplate(template.db_id));
    // The original shows which side has changed what: if the user edited the title and a colleague
    // the body, each differs from it in one place. It is set whenever a stored template is shown.
    // The latest state goes through newTextTemplate because the original did too, which keeps
    // their shapes comparable.
    return this.#merging.over(template, this.original()!, newTextTemplate(latest));
  }

  /**
   * The original is read back from the signal, not taken from the argument, so that whatever
   * newTextTemplate changes doesn't count as typed by the user.
   */
  #show(template: TextTemplate): void {
    this.textTemplate.set(newTextTemplate(template));
    this.original.set(this.textTemplate());
  }
}
