/** The icon and the translation key of each button. */
export const BUTTONS = {
  bold: ['format_bold', 'editor_bold'],
  italic: ['format_italic', 'editor_italic'],
  underline: ['format_underlined', 'editor_underline'],
  strikethrough: ['strikethrough_s', 'editor_strikethrough'],
  brush: ['format_color_text', 'editor_colors'],
  align: ['format_align_left', 'editor_align'],
  undo: ['undo', 'editor_undo'],
  redo: ['redo', 'editor_redo'],
  ol: ['format_list_numbered', 'editor_numbered_list'],
  ul: ['format_list_bulleted', 'editor_bulleted_list'],
  outdent: ['format_indent_decrease', 'editor_outdent'],
  indent: ['format_indent_increase', 'editor_indent'],
  font: ['font_download', 'editor_font'],
  fontsize: ['format_size', 'editor_font_size'],
  paragraph: ['title', 'editor_paragraph'],
  image: ['image', 'editor_picture'],
  link: ['link', 'editor_link'],
  table: ['table_chart', 'editor_table'],
  hr: ['horizontal_rule', 'editor_line'],
  eraser: ['format_clear', 'editor_clear_format'],
  print: ['print', 'print'],
  source: ['code', 'editor_source'],
  dots: ['more_horiz', 'editor_more'],
} as const;

/**
 * "bind" is the screen's own button. "dots" shows the buttons that only the widest toolbar has. Those after it are in a
 * second row.
 */
export type EditorButton = keyof typeof BUTTONS | 'bind';
export type EditorCommand = Exclude<EditorButton, 'bind' | 'dots' | 'source'>;

/** The buttons by the width of the editor. Where a list is missing, the next wider one is used. */
export interface EditorToolbar {
  full: readonly EditorButton[];
  /** Below 900 px. */
  medium?: readonly EditorButton[];
  /** Below 600 px. */
  small?: readonly EditorButton[];
  /** Below 400 px. */
  smallest?: readonly EditorButton[];
  /** Below 600 px in the installed app. */
  installed?: readonly EditorButton[];
}

/** A button that the screen adds. `name` is a translation key. */
export interface OwnButton {
  /** The name of an icon, or the address of a picture. */
  icon: string;
  name: string;
}

export const TEXT_STYLES: readonly EditorButton[] = ['bold', 'italic', 'underline'];

export const STANDARD_TOOLBAR = {
  // prettier-ignore
  full: [...TEXT_STYLES, 'brush', 'align', 'undo', 'redo', 'ol', 'ul', 'outdent', 'indent', 'font', 'fontsize', 'image', 'link', 'hr', 'eraser', 'print', 'source'],
  // prettier-ignore
  medium: [...TEXT_STYLES, 'brush', 'font', 'fontsize', 'align', 'image', 'link', 'outdent', 'indent', 'ol', 'ul', 'dots'],
  small: [...TEXT_STYLES, 'brush', 'font', 'fontsize', 'align', 'dots'],
  installed: [...TEXT_STYLES, 'outdent', 'indent', 'ol', 'ul'],
} as const satisfies EditorToolbar;

/** For long texts such as pages of the site: adds headings and tables. */
export const PAGE_TOOLBAR: EditorToolbar = {
  ...STANDARD_TOOLBAR,
  full: [
    'paragraph',
    ...STANDARD_TOOLBAR.full.flatMap((name) => (name === 'link' ? (['link', 'table'] as const) : name)),
  ],
};

export function buttonsFor(toolbar: EditorToolbar, width: number, installed: boolean): readonly EditorButton[] {
  const { full, medium = full, small = medium, smallest = small } = toolbar;
  if (width >= 900) return full;
  if (width >= 600) return medium;
  if (installed && toolbar.installed) return toolbar.installed;
  return width >= 400 ? small : smallest;
}

/** Cuts the first row, which ends with "dots", to those that fit. "dots" shows the others. */
export function fitting(buttons: readonly EditorButton[], room: number): readonly EditorButton[] {
  const dots = buttons.indexOf('dots');
  return dots < room ? buttons : [...buttons.slice(0, room - 1), ...buttons.slice(dots)];
}
