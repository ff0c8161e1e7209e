import { type AnyExtension, type Attribute, Extension, Mark, Node } from '@tiptap/core';
import { Image } from '@tiptap/extension-image';
import { Table, TableKit } from '@tiptap/extension-table';
import { TextAlign } from '@tiptap/extension-text-align';
import { TextStyleKit } from '@tiptap/extension-text-style';
import { StarterKit } from '@tiptap/starter-kit';
import { isSafeAddress } from '#platform/device/safe-address';
import { BLOCKS } from './foreign-markup';

export const LINES = ['paragraph', 'heading'];

/** New lines are `div`s, to which mail programs add no margin. Existing `p` elements stay. */
const Line = Node.create({
  name: 'paragraph',
  priority: 1000,
  group: 'block',
  content: 'inline*',
  addAttributes: () => ({
    tag: { default: 'div', rendered: false, parseHTML: (line) => (line.localName === 'p' ? 'p' : 'div') },
  }),
  parseHTML: () => [{ tag: 'p' }, { tag: 'div', getAttrs: (div) => (div.querySelector(BLOCKS) ? false : null) }],
  renderHTML: ({ node, HTMLAttributes }) => [node.attrs['tag'] as string, HTMLAttributes, 0],
});

/** A `div` around lines. Boxes without a style are dropped. */
const Box = Node.create({
  name: 'box',
  group: 'block',
  content: 'block+',
  parseHTML: () => [{ tag: 'div[style]' }],
  renderHTML: ({ HTMLAttributes }) => ['div', HTMLAttributes, 0],
});

/** Leaves out the widths that the library adds. */
const PlainTable = Table.extend({
  renderHTML: ({ HTMLAttributes }) => ['table', HTMLAttributes, ['tbody', 0]],
  addNodeView: () => null,
});

const simpleMark = (tag: string): Mark =>
  Mark.create({ name: tag, parseHTML: () => [{ tag }], renderHTML: () => [tag, 0] });

function kept(...names: string[]): Record<string, Attribute> {
  return Object.fromEntries(
    names.map((name) => [name, { default: null, parseHTML: (element: HTMLElement) => element.getAttribute(name) }]),
  );
}

/** Without the alignment, which the editor stores separately. */
function styleOfLine(line: HTMLElement): string | null {
  const { style } = line.cloneNode() as HTMLElement;
  style.removeProperty('text-align');
  return style.cssText || null;
}

/** Keeps the styles of letters, signatures and contracts that were written elsewhere. */
const KeptLook = Extension.create({
  name: 'keptLook',
  addGlobalAttributes: () => [
    { types: LINES, attributes: { style: { default: null, parseHTML: styleOfLine } } },
    {
      types: ['box', 'blockquote', 'bulletList', 'orderedList', 'listItem', 'horizontalRule', 'image', 'link'],
      attributes: kept('style'),
    },
    {
      types: ['table'],
      attributes: kept('style', 'width', 'align', 'bgcolor', 'border', 'cellpadding', 'cellspacing'),
    },
    { types: ['tableRow', 'tableCell', 'tableHeader'], attributes: kept('style', 'width', 'valign', 'bgcolor') },
  ],
});

/** The library would add an empty last line, which counts as a change. */
const BASE = { paragraph: false, trailingNode: false } as const;

export function richSchema(): AnyExtension[] {
  return [
    StarterKit.configure({
      ...BASE,
      link: {
        openOnClick: false,
        defaultProtocol: 'https',
        HTMLAttributes: { target: '_blank', rel: 'noopener' },
        isAllowedUri: (address) => isSafeAddress(address ?? ''),
        // Don't link fields of templates, such as "contato.email".
        shouldAutoLink: (text) => /^(https?:\/\/|www\.)|@/i.test(text),
      },
    }),
    Line,
    Box,
    TextStyleKit,
    TextAlign.configure({ types: LINES }),
    Image.configure({ inline: true, allowBase64: true }),
    TableKit.configure({ table: false }),
    PlainTable,
    simpleMark('sub'),
    simpleMark('sup'),
    KeptLook,
  ];
}

/** Lines and mentions only. */
export function plainSchema(): AnyExtension[] {
  // prettier-ignore
  const formats = ['blockquote', 'bold', 'bulletList', 'code', 'codeBlock', 'heading', 'horizontalRule', 'italic', 'link', 'listItem', 'listKeymap', 'orderedList', 'strike', 'underline'];
  return [
    StarterKit.configure({ ...BASE, ...Object.fromEntries(formats.map((name) => [name, false])) }),
    Line.extend({ addAttributes: () => ({ tag: { default: 'div', rendered: false, parseHTML: () => 'div' } }) }),
  ];
}
