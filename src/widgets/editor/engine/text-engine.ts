import { type AnyExtension, Editor } from '@tiptap/core';
import { Mention } from '@tiptap/extension-mention';
import { Placeholder } from '@tiptap/extensions';
import { DOMParser, type Node as TextNode } from '@tiptap/pm/model';
import { EditorState } from '@tiptap/pm/state';
import { exitSuggestion, type SuggestionProps, SuggestionPluginKey } from '@tiptap/suggestion';
import { cleanSource } from '#core/markup/clean-markup';
import type { MentionQuery } from '../editor-options';
import { embed, EmbeddedPictures, PICTURE_TYPES, type PictureRules } from './embedded-pictures';
import { readMarkup, writeMarkup } from './foreign-markup';
import { plainSchema, richSchema } from './schema';

export interface EngineOptions {
  element: HTMLElement;
  plain: boolean;
  placeholder: () => string;
  pictures: PictureRules;
  /** The user has changed the text. */
  changed: (html: string) => void;
  /** The text or the selection has changed. */
  moved: () => void;
  mentions: {
    wanted: () => boolean;
    show: (query: MentionQuery | undefined) => void;
    /** Returns whether the mention list has handled the key. */
    takesKey: (event: KeyboardEvent) => boolean;
  };
}

/** The editor's library and all that needs it. Loads with the first editor that is shown. */
export class TextEngine {
  readonly editor: Editor;
  readonly pictures: EmbeddedPictures;
  readonly #options: EngineOptions;
  #given?: { html: string; text: TextNode };

  constructor(options: EngineOptions) {
    this.#options = options;
    this.editor = new Editor({
      element: { mount: options.element },
      extensions: [
        ...(options.plain ? plainSchema() : richSchema()),
        Placeholder.configure({ placeholder: options.placeholder }),
        mentions(options.mentions),
      ],
      // Typed asterisks and underscores must not become formats.
      enableInputRules: ['bulletList', 'orderedList'],
      enablePasteRules: ['link'],
      editorProps: {
        transformPastedHTML: (html) => readMarkup(html).innerHTML,
        // Office programs add a picture of copied text; prefer the text.
        handlePaste: (_, { clipboardData }) => !clipboardData?.getData('text/plain') && this.#take(clipboardData),
        handleDrop: (view, event, _, moved) => {
          if (moved || !event.dataTransfer?.files.length) return false;
          const place = view.posAtCoords({ left: event.clientX, top: event.clientY });
          if (place) this.editor.commands.setTextSelection(place.pos);
          this.#take(event.dataTransfer);
          // The browser would open the file in place of the app.
          return true;
        },
        handleDOMEvents: {
          // The library stops every Escape, so the dialog around the editor would never close.
          keydown: (_, event) => event.key === 'Escape' && !this.#leaveMention(event),
        },
      },
      onTransaction: options.moved,
      onUpdate: () => this.#changed(),
    });
    this.pictures = new EmbeddedPictures(this.editor, options.pictures);
  }

  /** Replaces the text. "Undo" can't restore the previous one. */
  show(html: string): void {
    const { view, schema, state } = this.editor;
    const text = DOMParser.fromSchema(schema).parse(readMarkup(html));
    this.#given = { html, text };
    view.updateState(EditorState.create({ doc: text, plugins: state.plugins }));
    if (!this.#options.pictures.mayStay()) this.pictures.leaveGiven();
    this.#options.moved();
  }

  insert(html: string): void {
    const { view, schema, state } = this.editor;
    const markup = readMarkup(html);
    // Plain text takes the format at the caret.
    const change = html.includes('<')
      ? state.tr.replaceSelection(DOMParser.fromSchema(schema).parseSlice(markup))
      : state.tr.insertText(markup.textContent);
    view.dispatch(change.scrollIntoView());
    view.focus();
  }

  insertPicture(src: string, alt = ''): void {
    this.pictures.forgetRefusal(src);
    const picture = { type: 'image', attrs: { src, alt, style: 'max-width: 100%;' } };
    this.editor.chain().focus().insertContent(picture).run();
  }

  insertPictures(files: readonly File[]): void {
    const insertAll = async (): Promise<void> => {
      for (const file of files) {
        const source = PICTURE_TYPES.includes(file.type) ? await embed(file).catch(() => '') : '';
        if (this.editor.isDestroyed) return;
        if (source) this.insertPicture(source);
        else this.#options.pictures.refused();
      }
    };
    void this.pictures.track(insertAll());
  }

  clean(html: string): string {
    return cleanSource(html);
  }

  #changed(): void {
    const text = this.editor.state.doc;
    // If the user undid all changes, return the original HTML.
    this.#options.changed(this.#given?.text.eq(text) ? this.#given.html : writeMarkup(text));
    this.pictures.store();
  }

  #take(data: DataTransfer | null): boolean {
    if (this.#options.plain || !data?.files.length) return false;
    this.insertPictures([...data.files]);
    return true;
  }

  #leaveMention(event: KeyboardEvent): boolean {
    if (!(SuggestionPluginKey.getState(this.editor.state) as { active: boolean } | undefined)?.active) return false;
    event.preventDefault();
    exitSuggestion(this.editor.view);
    return true;
  }
}

function mentions({ wanted, show, takesKey }: EngineOptions['mentions']): AnyExtension {
  const tell = ({ query, clientRect, command }: SuggestionProps): void =>
    show({ text: query, place: clientRect?.() ?? null, pick: ({ id, name }) => command({ id, label: name }) });
  return Mention.configure({
    HTMLAttributes: { class: 'user-name-badge' },
    deleteTriggerWithBackspace: true,
    suggestion: {
      pluginKey: SuggestionPluginKey,
      // Not within a word, such as an e-mail address.
      allow: ({ state, range }) =>
        wanted() && !/[\p{L}\d]/u.test(state.doc.textBetween(Math.max(0, range.from - 1), range.from)),
      // So that users can search for a first and a last name.
      allowSpaces: true,
      allowedPrefixes: null,
      render: () => ({
        onStart: tell,
        onUpdate: tell,
        onExit: () => show(undefined),
        onKeyDown: ({ event }) => takesKey(event),
      }),
    },
  });
}
