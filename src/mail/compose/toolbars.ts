import { type EditorToolbar, STANDARD_TOOLBAR, TEXT_STYLES } from '#widgets/editor/toolbars';

/** The "bind" button opens the site's files. */
export const MAIL_TOOLBAR: EditorToolbar = {
  full: [...STANDARD_TOOLBAR.full, 'bind'],
  medium: STANDARD_TOOLBAR.medium.flatMap((name) => (name === 'dots' ? (['bind', name] as const) : name)),
  small: [...TEXT_STYLES, 'brush', 'font', 'fontsize', 'align', 'image', 'bind', 'dots'],
  installed: [...STANDARD_TOOLBAR.installed, 'bind'],
};
