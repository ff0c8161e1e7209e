import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  effect,
  type ElementRef,
  forwardRef,
  inject,
  Injector,
  input,
  output,
  signal,
  untracked,
  viewChild,
  ViewEncapsulation,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { TextFieldBase } from '#widgets/fields/text-field-base';
import type { Mentionable, MentionQuery, PictureUpload } from './editor-options';
import { EditorToolbarComponent } from './editor-toolbar.component';
import type { Commands, TextEngine } from './engine';
import { MentionListComponent } from './mention-list.component';
import { type EditorButton, type EditorToolbar, type OwnButton, STANDARD_TOOLBAR } from './toolbars';

/**
 * The field for formatted text: `<rich-editor [formField]="form.body" />`, or `[(value)]`. The value is HTML, empty for
 * an empty editor, and changes only when the user changes the text. Given and pasted HTML is cleaned before it is
 * shown. The editor grows with its text and is at least `--editor-height` high.
 */
@Component({
  selector: 'rich-editor',
  imports: [EditorToolbarComponent, MentionListComponent, TranslatePipe],
  templateUrl: './rich-editor.component.html',
  styleUrl: './rich-editor.component.css',
  encapsulation: ViewEncapsulation.None,
  providers: [{ provide: TextFieldBase, useExisting: forwardRef(() => RichEditorComponent) }],
})
export class RichEditorComponent extends TextFieldBase<string | null> {
  /**
   * "plain" allows only lines and mentions. "code" shows the source without cleaning it, for the scripts of a site.
   * Later changes of this input have no effect.
   */
  readonly mode = input<'rich' | 'plain' | 'code'>('rich');
  /** Null hides the toolbar. */
  readonly toolbar = input<EditorToolbar | null>(STANDARD_TOOLBAR);
  /** The icon and name of the toolbar's "bind" button, which emits `bind`. */
  readonly bindButton = input<OwnButton>();
  /** Uploads the pictures of the text. Without it they stay inside the text. */
  readonly upload = input<PictureUpload>();
  /** If false, a picture whose upload fails is removed, with a notice. */
  readonly embedPictures = input(true);
  /** The people offered after an at sign, in this order. */
  readonly mentions = input<readonly Mentionable[]>();
  readonly bind = output<void>();

  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #injector = inject(Injector);
  readonly #life = inject(DestroyRef);
  protected readonly page = viewChild.required<ElementRef<HTMLElement>>('page');
  protected readonly mentionList = viewChild(MentionListComponent);

  readonly #engine = signal<TextEngine | undefined>(undefined);
  #commands?: Commands;
  readonly #waiting: ((engine: TextEngine) => void)[] = [];
  /** The value as the editor last showed it. */
  #shown?: string;
  #refusals = 0;
  readonly #moves = signal(0);
  readonly #sourceOpen = signal(false);
  protected readonly source = signal('');
  protected readonly failed = signal(false);
  protected readonly query = signal<MentionQuery | undefined>(undefined);
  protected readonly editable = computed(() => !this.isDisabled() && !this.readonly());
  protected readonly showsSource = computed(() => this.mode() === 'code' || (this.#sourceOpen() && this.editable()));
  protected readonly pressed = computed(() => {
    this.#moves();
    return this.showsSource() ? { source: true } : { source: false, ...this.#commands?.pressed() };
  });

  constructor() {
    super();
    afterNextRender(() => void this.start());
    effect(() => {
      const [html, engine] = [this.value() ?? '', this.#engine()];
      if (html === this.#shown) return;
      this.source.set(html);
      if (!engine && this.mode() !== 'code') return;
      this.#shown = html;
      untracked(() => engine?.show(html));
    });
    effect(() => {
      const [editor, editable, attributes] = [this.#engine()?.editor, this.editable(), this.#attributes()];
      untracked(() => editor?.setOptions({ editable, editorProps: { ...editor.options.editorProps, attributes } }));
    });
    this.#life.onDestroy(() => this.#engine()?.editor.destroy());
  }

  override focus(options?: FocusOptions): void {
    if (this.showsSource()) super.focus(options);
    else this.#whenReady(({ editor }) => editor.view.focus());
  }

  /** Inserts HTML at the caret and replaces the selection. */
  insert(html: string): void {
    this.#whenReady((engine) => engine.insert(html));
  }

  print(): void {
    this.#whenReady(() => this.#commands!.print());
  }

  /** Call it before saving: waits for pictures that are still uploading. Resolves with false when one was refused. */
  async settled(): Promise<boolean> {
    const refusals = this.#refusals;
    await this.#engine()?.pictures.settled();
    return refusals === this.#refusals;
  }

  protected async start(): Promise<void> {
    if (this.mode() === 'code') return;
    this.failed.set(false);
    const code = await import('./engine').catch(() => this.failed.set(true));
    if (!code || this.#life.destroyed || this.#engine()) return;
    const engine = new code.TextEngine({
      element: this.page().nativeElement,
      plain: this.mode() === 'plain',
      placeholder: this.placeholder,
      pictures: {
        upload: this.upload,
        mayStay: this.embedPictures,
        refused: () => {
          this.#refusals++;
          this.#notices.error('editor_picture_error');
        },
      },
      changed: (html) => this.#take(html),
      // Untracked: the library also reports a lost focus while Angular removes the page.
      moved: () => untracked(() => this.#moves.update((count) => count + 1)),
      mentions: {
        wanted: () => !!this.mentions(),
        show: (query) => this.query.set(query),
        takesKey: (event) => this.mentionList()?.takesKey(event) ?? false,
      },
    });
    this.#commands = new code.Commands(engine, this.#navigation);
    engine.show((this.#shown = this.value() ?? ''));
    this.#engine.set(engine);
    for (const work of this.#waiting.splice(0)) work(engine);
  }

  protected run(button: Exclude<EditorButton, 'dots'>, element: Element): void {
    if (button === 'bind') this.bind.emit();
    else if (button === 'source') this.#whenReady((engine) => this.#toggleSource(engine));
    else this.#whenReady(() => void this.#commands!.run(button, element));
  }

  protected typeSource(source: string): void {
    this.source.set(source);
    this.#take(this.mode() === 'code' ? source : this.#engine()!.clean(source));
  }

  #toggleSource(engine: TextEngine): void {
    if (this.#sourceOpen()) engine.show(this.value() ?? '');
    else this.source.set(this.value() ?? '');
    this.#sourceOpen.update((open) => !open);
    afterNextRender(() => this.focus(), { injector: this.#injector });
  }

  #take(html: string): void {
    this.#shown = html;
    this.value.set(html);
  }

  #whenReady(work: (engine: TextEngine) => void): void {
    const engine = this.#engine();
    if (engine) work(engine);
    else this.#waiting.push(work);
  }

  #attributes(): Record<string, string> {
    const [help, person] = [this.describedBy(), this.mentionList()?.activeId()];
    return {
      id: this.id(),
      role: 'textbox',
      spellcheck: 'false',
      'aria-multiline': 'true',
      'aria-label': this.label() || this.placeholder() || this.#texts.getTranslation('editor_text'),
      'aria-required': String(this.required()),
      'aria-invalid': String(this.showsError()),
      'aria-readonly': String(!this.editable()),
      ...(help && { 'aria-describedby': help }),
      ...(person && { 'aria-activedescendant': person }),
    };
  }
}
