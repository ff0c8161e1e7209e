import createPurifier, { type Config } from 'dompurify';

const purifier = createPurifier(window);

/** They could ask for a password in the app's name. Their words stay. */
const FORMS = ['form', 'input', 'textarea', 'select', 'button', 'dialog'];
const RULES: Config = {
  USE_PROFILES: { html: true },
  // Else a style sheet at the very beginning is lost.
  FORCE_BODY: true,
  ALLOWED_URI_REGEXP:
    /^(?:(?:https?|ftp|rtsp|mailto|tel|callto|sms|cid|skype|whatsapp):|[^a-z]|[a-z+.-]+(?:[^a-z+.\-:]|$))/i,
};
/** Style sheets would dress the whole app. */
const INLINE: Config = { ...RULES, FORBID_TAGS: [...FORMS, 'style'] };

/** "www.site.com.br/casa": an address that was written without its scheme. */
const BARE_HOST = /^[\p{L}\p{N}-]+(\.[\p{L}\p{N}-]+)+(:\d+)?([/?#]|$)/u;

/** Addresses that another program takes over; a window for them would stay empty. */
const HANDED_OVER = /^(?:mailto|tel|callto|sms|skype|whatsapp):/i;

purifier.addHook('uponSanitizeAttribute', (_, attribute) => {
  // A mention in a note.
  if (attribute.attrName === 'class' && attribute.attrValue === 'user-name-badge') attribute.forceKeepAttr = true;
});

purifier.addHook('afterSanitizeAttributes', (node) => {
  if (node.hasAttribute('style')) (node as HTMLElement).style.removeProperty('position');
  const address = node.getAttribute('href');
  if (address === null) return;
  if (BARE_HOST.test(address)) node.setAttribute('href', `http://${address}`);
  if (HANDED_OVER.test(address)) return;
  node.setAttribute('target', '_blank');
  node.setAttribute('rel', 'noopener');
});

/**
 * Markup from people or servers without anything that acts: scripts, event handlers, script addresses,
 * forms. Styles, pictures and links stay; links open in a new window, and nothing takes on the look or the place of
 * the app's own parts.
 *
 * A template shows markup with `SafeHtmlPipe`, which calls this: `<div [innerHTML]="note.content | safeHtml"></div>`.
 * Without the pipe Angular would take the styles out. Nobody else calls `bypassSecurityTrustHtml`.
 *
 * The cleaner weighs 14 kB, so the pipe fetches it when it is needed. Who imports it plainly brings it along.
 */
export function cleanMarkup(html: string): string {
  return purifier.sanitize(html ?? '', { ...INLINE, FORBID_ATTR: ['class'] });
}

/** The same for the source of a text that the user is writing: its classes may mean something where it is published. */
export function cleanSource(html: string): string {
  return purifier.sanitize(html, INLINE);
}

/**
 * The same as elements, which saves a long e-mail from being written out and read again. It keeps its style sheets, and
 * so may only stand in a shadow root of its own.
 */
export function cleanDocument(html: string): DocumentFragment {
  const clean = purifier.sanitize(html ?? '', { ...RULES, FORBID_TAGS: FORMS, RETURN_DOM_FRAGMENT: true });
  return clean ?? new DocumentFragment();
}
