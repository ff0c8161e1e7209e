/*
 * Turns toolbar buttons into changes of the text. A command either has a fixed step or first opens
 * a popover whose answer yields the step; the step then runs on a fresh chain that returns the
 * focus to the text. Printing and inserting pictures yield no step, because they do their work
 * directly or through the engine. Indenting and erasing share a helper that rewrites the inline
 * style of the selected lines.
 */
import type { ChainedCommands, Editor } from '@tiptap/core';
import type { Navigation } from '#core/navigation/navigation.service';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import type { EditorButton, EditorCommand } from '../toolbars';
import { AddressPopoverComponent } from './address-popover.component';
import { ColorPopoverComponent } from './color-popover.component';
import { writeMarkup } from './foreign-markup';
import { printMarkup } from './print-markup';
import { LINES } from './schema';
import type { TextEngine } from './text-engine';

/**
 * Only adds to a chain. run() starts the chain and dispatches it, so a step can be built long
 * before it is applied.
 */
type Step = (chain: ChainedCommands) => ChainedCommands;
/**
 * The name is both the label and the key by which the chosen entry is found again, so it must be
 * unique within its menu.
 */
type Choice = [name: string, step: Step, icon?: string];

const FONTS = ['Arial', 'Courier New', 'Georgia', 'Tahoma', 'Times New Roman', 'Verdana'];
const SIZES = [10, 12, 14, 16, 18, 24, 30, 36];
/**
 * Pixels of margin for each level.
 */
const INDENT = 40;
const NEW_TABLE = { border: '1', cellpadding: '6', style: 'border-collapse: collapse; width: 100%;' };

/** Buttons that show whether they are active, with the name of their format in the editor. */
const STATES: Partial<Record<EditorButton, string>> = {
  bold: 'bold',
  italic: 'italic',
  underline: 'underline',
  strikethrough: 'strike',
  ol: 'orderedList',
  ul: 'bulletList',
  link: 'link',
  table: 'table',
};

const STEPS: Partial<Record<EditorCommand, Step>> = {
  bold: (chain) => chain.toggleBold(),
  italic: (chain) => chain.toggleItalic(),
  underline: (chain) => chain.toggleUnderline(),
  strikethrough: (chain) => chain.toggleStrike(),
  undo: (chain) => chain.undo(),
  redo: (chain) => chain.redo(),
  ol: (chain) => chain.toggleOrderedList(),
  ul: (chain) => chain.toggleBulletList(),
  indent: (chain) => indent(chain, 1),
  outdent: (chain) => indent(chain, -1),
  hr: (chain) => chain.setHorizontalRule(),
  // Besides the marks and the alignment, this drops the whole inline style of the lines, including
  // the margin set by indenting.
  eraser: (chain) => restyleLines(chain.unsetAllMarks().unsetTextAlign(), (style) => (style.cssText = '')),
};

const MENUS: Partial<Record<EditorCommand, Choice[]>> = {
  align: [
    ['editor_align_left', (chain) => chain.setTextAlign('left'), 'format_align_left'],
    ['editor_align_center', (chain) => chain.setTextAlign('center'), 'format_align_center'],
    ['editor_align_right', (chain) => chain.setTextAlign('right'), 'format_align_right'],
    ['editor_align_justify', (chain) => chain.setTextAlign('justify'), 'format_align_justify'],
  ],
  font: [
    ['editor_usual', (chain) => chain.unsetFontFamily()],
    ...FONTS.map((font): Choice => [font, (chain) => chain.setFontFamily(font)]),
  ],
  fontsize: [
    ['editor_usual', (chain) => chain.unsetFontSize()],
    ...SIZES.map((size): Choice => [String(size), (chain) => chain.setFontSize(`${size}px`)]),
  ],
  paragraph: [
    ['editor_plain_text', (chain) => chain.clearNodes()],
    ['editor_heading_1', (chain) => chain.setHeading({ level: 1 })],
    ['editor_heading_2', (chain) => chain.setHeading({ level: 2 })],
    ['editor_heading_3', (chain) => chain.setHeading({ level: 3 })],
    ['editor_quote', (chain) => chain.toggleBlockquote()],
  ],
};

const TABLE_MENU: Choice[] = [
  ['editor_row_above', (chain) => chain.addRowBefore(), 'north'],
  ['editor_row_below', (chain) => chain.addRowAfter(), 'south'],
  ['editor_column_before', (chain) => chain.addColumnBefore(), 'west'],
  ['editor_column_after', (chain) => chain.addColumnAfter(), 'east'],
  ['editor_merge_cells', (chain) => chain.mergeOrSplit(), 'merge_type'],
  ['editor_delete_row', (chain) => chain.deleteRow(), 'table_rows'],
  ['editor_delete_column', (chain) => chain.deleteColumn(), 'view_week'],
  ['editor_delete_table', (chain) => chain.deleteTable(), 'delete'],
];

/**
 * Clears the height so that the picture keeps its proportions, and replaces its style so that 600
 * pixels still shrink to fit a narrower place. Null gives back the natural size.
 */
const width =
  (pixels: number | null): Step =>
  (chain) =>
    chain.updateAttributes('image', { width: pixels, height: null, style: 'max-width: 100%;' });
const PICTURE_MENU: Choice[] = [
  ['editor_picture_small', width(160), 'photo_size_select_small'],
  ['editor_picture_medium', width(320), 'photo_size_select_large'],
  ['editor_picture_large', width(600), 'photo_size_select_actual'],
  ['editor_picture_original', width(null), 'crop_free'],
  ['remove', (chain) => chain.deleteSelection(), 'delete'],
];

export class Commands {
  readonly #engine: TextEngine;
  readonly #editor: Editor;
  readonly #navigation: Navigation;

  constructor(engine: TextEngine, navigation: Navigation) {
    this.#engine = engine;
    this.#editor = engine.editor;
    this.#navigation = navigation;
  }

  /** For each of these buttons, whether its format is active at the caret. */
  pressed(): Partial<Record<EditorButton, boolean>> {
    // Buttons outside STATES get no key at all, so the toolbar leaves out their aria-pressed
    // attribute.
    return Object.fromEntries(Object.entries(STATES).map(([button, name]) => [button, this.#editor.isActive(name)]));
  }

  print(): void {
    printMarkup(writeMarkup(this.#editor.state.doc));
  }

  async run(command: EditorCommand, element: Element): Promise<void> {
    const step = STEPS[command] ?? (await this.#ask(command, element));
    // The editor may have been destroyed while a popover was open. A dismissed popover gives no
    // step, and the text stays as it is.
    if (step && !this.#editor.isDestroyed) step(this.#editor.chain().focus()).run();
  }

  async #ask(command: EditorCommand, element: Element): Promise<Step | void> {
    const editor = this.#editor;
    if (command === 'print') return this.print();
    if (command === 'brush') return this.#color(element);
    if (command === 'link') return this.#link(element);
    if (command === 'image')
      return editor.isActive('image') ? this.#menu(PICTURE_MENU, element) : this.#picture(element);
    // Relies on MENUS having an entry for each command that reaches this line.
    if (command !== 'table') return this.#menu(MENUS[command]!, element);
    if (editor.isActive('table')) return this.#menu(TABLE_MENU, element);
    // The caret is in the new table after inserting, so updateAttributes finds that table.
    return (chain) =>
      chain.insertTable({ rows: 3, cols: 3, withHeaderRow: false }).updateAttributes('table', NEW_TABLE);
  }

  async #menu(choices: Choice[], element: Element): Promise<Step | undefined> {
    const items = choices.map(([name, , icon]) => ({ name, enabled: true, ...(icon && { icon }) }));
    const chosen = await this.#navigation.openPopover(PopoverMenuComponent, { items }, { element });
    // A dismissed menu leaves chosen undefined, which matches no name and so gives no step.
    return choices.find(([name]) => name === chosen?.name)?.[1];
  }

  async #color(element: Element): Promise<Step | undefined> {
    const chosen = await this.#navigation.openPopover(ColorPopoverComponent, {}, { element });
    if (!chosen) return undefined;
    const { of, color } = chosen;
    if (of === 'text') return (chain) => (color ? chain.setColor(color) : chain.unsetColor());
    return (chain) => (color ? chain.setBackgroundColor(color) : chain.unsetBackgroundColor());
  }

  async #link(element: Element): Promise<Step | undefined> {
    const address = String(this.#editor.getAttributes('link')['href'] ?? '');
    // Text is needed only where there is nothing to turn into a link: no selection, and no link at
    // the caret.
    const asksText = !address && this.#editor.state.selection.empty;
    const chosen = await this.#navigation.openPopover(
      AddressPopoverComponent,
      { kind: 'link', address, asksText },
      { element },
    );
    if (!chosen) return undefined;
    const { address: href, text } = chosen;
    // The caret may stand anywhere in the link. Without extending the range first, only the
    // selected part would lose it.
    if (!href) return (chain) => chain.extendMarkRange('link').unsetLink();
    if (!asksText) return (chain) => chain.extendMarkRange('link').setLink({ href });
    // The popover guarantees a text, which matters because the editor's model allows no empty text
    // nodes. Removing the mark afterwards keeps what is typed next out of the link.
    return (chain) =>
      chain.insertContent({ type: 'text', text, marks: [{ type: 'link', attrs: { href } }] }).unsetMark('link');
  }

  async #picture(element: Element): Promise<void> {
    const chosen = await this.#navigation.openPopover(AddressPopoverComponent, { kind: 'picture' }, { element });
    // Files come first, because the address is empty when files were chosen.
    if (chosen?.files) this.#engine.insertPictures(chosen.files);
    else if (chosen) this.#engine.insertPicture(chosen.address);
  }
}

/** In a list, changes the level of the item; elsewhere, the margin of the line. */
function indent(chain: ChainedCommands, direction: 1 | -1): ChainedCommands {
  return chain.command(({ editor, commands, chain: next }) => {
    // An item without one before it can't sink; the command then changes nothing.
    if (editor.isActive('listItem'))
      return direction > 0 ? commands.sinkListItem('listItem') : commands.liftListItem('listItem');
    // next() opens a chain on the same transaction, so everything is dispatched together and one
    // undo reverts it.
    return restyleLines(next(), (style) => {
      // A line without a margin counts as 0: indenting gives 40px, then 80px. Outdenting from 40px
      // gives 0, which removes the margin, and it never goes below that.
      const margin = (parseFloat(style.marginLeft) || 0) + direction * INDENT;
      style.marginLeft = margin > 0 ? `${margin}px` : '';
    }).run();
  });
}

function restyleLines(chain: ChainedCommands, change: (style: CSSStyleDeclaration) => void): ChainedCommands {
  return chain.command(({ tr }) => {
    // Also finds the line around a mere caret. Setting attributes moves nothing, so the positions
    // stay valid throughout the loop.
    tr.doc.nodesBetween(tr.selection.from, tr.selection.to, (node, at) => {
      if (!LINES.includes(node.type.name)) return;
      // A detached element parses the style, so one property can change while the others stay.
      const { style } = document.createElement('div');
      style.cssText = String(node.attrs['style'] ?? '');
      change(style);
      // Stores null instead of an empty string when no style is left.
      tr.setNodeAttribute(at, 'style', style.cssText || null);
    });
    // Reports success even if the selection holds no line to change.
    return true;
  });
}
