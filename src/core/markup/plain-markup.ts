import { escapeHtml } from './escape-html';

/** The text of a description, with its paragraphs and line breaks. */
export function markupToText(markup: string): string {
  if (!/<\/?[a-z][^>]*>|&#?\w+;/i.test(markup)) return markup.trim();
  const lined = markup
    .replace(/>\s*\n\s*</g, '><')
    .replace(/<br\s*\/?>|<\/(li|div)>/gi, '\n')
    .replace(/<\/(p|h\d|ul|ol)>/gi, '\n\n');
  // Scripts and pictures in a parsed document don't run or load.
  return (new DOMParser().parseFromString(lined, 'text/html').body.textContent ?? '').replace(/\n{3,}/g, '\n\n').trim();
}

export function textToMarkup(text: string): string {
  const paragraphs = text.split(/\n\s*\n/).map((paragraph) => paragraph.trim());
  return paragraphs.map((one) => one && `<p>${escapeHtml(one).replaceAll('\n', '<br>')}</p>`).join('');
}
