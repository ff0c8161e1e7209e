import { DOMSerializer, type Node as TextNode } from '@tiptap/pm/model';
import { cleanMarkup } from '#core/markup/clean-markup';

export const BLOCKS = 'div, p, h1, h2, h3, h4, h5, h6, ul, ol, li, table, blockquote, pre, hr';
const LINES = 'div, p, h1, h2, h3, h4, h5, h6';
/** The editor supports only `div` as a box, which replaces these elements. */
const BOXES = 'center, section, article, header, footer, main, aside, nav, address, figure, figcaption, dl, dt, dd';
const FONT_SIZES = ['10px', '13px', '16px', '18px', '24px', '32px', '48px'];

/** A separate document, in which nothing loads or runs. */
const workshop = document.implementation.createHTMLDocument('');

/** Cleans any HTML and converts it to the elements that the editor supports. */
export function readMarkup(html: string): HTMLElement {
  const root = workshop.createElement('div');
  root.innerHTML = cleanMarkup(html);
  for (const box of root.querySelectorAll<HTMLElement>(BOXES)) {
    const { style } = rename(box, 'div');
    if (box.localName === 'center') style.textAlign = 'center';
  }
  for (const font of root.querySelectorAll<HTMLElement>('font')) {
    const { style } = rename(font, 'span');
    style.color ||= font.getAttribute('color') ?? '';
    style.fontFamily ||= font.getAttribute('face') ?? '';
    style.fontSize ||= FONT_SIZES[Number(font.getAttribute('size')) - 1] ?? '';
  }
  for (const line of root.querySelectorAll<HTMLElement>(`:is(${LINES})[align]`))
    line.style.textAlign ||= line.getAttribute('align')!;
  for (const box of [root, ...root.querySelectorAll('div, td, th, li, blockquote')])
    if (box.localName !== 'div' || box === root || box.querySelector(BLOCKS)) wrapLooseText(box);
  // A `<br>` at the end of a line only keeps it open; the editor would show an extra line.
  for (const line of root.querySelectorAll(LINES)) finalBreak(line)?.remove();
  return root;
}

/** The text as HTML that looks the same outside the app; empty for an empty editor. */
export function writeMarkup(text: TextNode): string {
  const root = workshop.createElement('div');
  DOMSerializer.fromSchema(text.type.schema).serializeFragment(text.content, { document: workshop }, root);
  if (!root.textContent.trim() && !root.querySelector('img, table, hr')) return '';
  for (const line of root.querySelectorAll(LINES))
    if (!line.firstChild || finalBreak(line)) line.append(workshop.createElement('br'));
  return root.innerHTML;
}

function rename(element: HTMLElement, name: string): HTMLElement {
  const renamed = workshop.createElement(name);
  if (element.style.cssText) renamed.style.cssText = element.style.cssText;
  renamed.append(...element.childNodes);
  element.replaceWith(renamed);
  return renamed;
}

function wrapLooseText(box: Element): void {
  let line: HTMLElement | undefined;
  for (const child of [...box.childNodes]) {
    if (holdsBlock(child)) line = undefined;
    else if (line || !isBlank(child)) (line ??= box.insertBefore(workshop.createElement('div'), child)).append(child);
  }
}

function finalBreak(line: Element): ChildNode | undefined {
  let last = line.lastChild;
  while (last && last.nodeName !== 'BR') {
    if (isBlank(last)) last = last.previousSibling;
    else last = last instanceof Element && !last.matches(BLOCKS) ? last.lastChild : null;
  }
  return last ?? undefined;
}

const holdsBlock = (node: Node): boolean =>
  node instanceof Element && (node.matches(BLOCKS) || !!node.querySelector(BLOCKS));

const isBlank = (node: Node): boolean => node.nodeType === Node.TEXT_NODE && !/[^ \t\r\n]/.test(node.nodeValue!);
