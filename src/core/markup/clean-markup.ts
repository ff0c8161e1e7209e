import createPurifier, { type Config } from 'dompurify';

const purifier = createPurifier(window);

/** A form in a foreign text could ask for a password as if it were the app. The text inside these elements stays. */
const FORMS = ['form', 'input', 'textarea', 'select', 'button', 'dialog'];
const RULES: Config = {
  USE_PROFILES: { html: true },
  // Without this, a style sheet at the start of the text is dropped.
  FORCE_BODY: true,
  ALLOWED_URI_REGEXP:
    /^(?:(?:https?|ftp|rtsp|mailto|tel|callto|sms|cid|skype|whatsapp):|[^a-z]|[a-z+.-]+(?:[^a-z+.\-:]|$))/i,
};
/** For markup inside a page: a style sheet would apply to the whole app. */
const INLINE: Config = { ...RULES, FORBID_TAGS: [...FORMS, 'style'] };

/** A web address without "https://", such as "www.site.com.br/casa". */
const BARE_HOST = /^[\p{L}\p{N}-]+(\.[\p{L}\p{N}-]+)+(:\d+)?([/?#]|$)/u;

/** Addresses that open another program. In a new window they would leave an empty page. */
const HANDED_OVER = /^(?:mailto|tel|callto|sms|skype|whatsapp):/i;

/** Marks a mentioned user in a note, or names the action of a word in a notification, such as "open_deal". */
const KEPT_CLASS = /^(user-name-badge|[a-z]+(_[a-z]+)+)$/;

purifier.addHook('uponSanitizeAttribute', (_, attribute) => {
  if (attribute.attrName === 'class' && KEPT_CLASS.test(attribute.attrValue)) attribute.forceKeepAttr = true;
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
 * Removes everything that can run or send data: scripts, event handlers, script addresses and forms. Styles, pictures
 * and links stay. Links open in a new window, and classes are removed, so that a text can't look like a part of the
 * app.
 *
 * Templates use `SafeHtmlPipe`, which calls this function: `<div [innerHTML]="note.content | safeHtml"></div>`. Without
 * the pipe, Angular removes all styles. No other code may call `bypassSecurityTrustHtml`.
 *
 * The library has 14 kB. The pipe loads it on demand; a static import adds it to your page's code.
 */
export function cleanMarkup(html: string): string {
  return purifier.sanitize(html ?? '', { ...INLINE, FORBID_ATTR: ['class'] });
}

/**
 * Like `cleanMarkup`, but keeps classes. Use it for texts that the user writes and publishes elsewhere, where the
 * classes may have a meaning.
 */
export function cleanSource(html: string): string {
  return purifier.sanitize(html, INLINE);
}

/**
 * Like `cleanMarkup`, but returns elements, so that a long e-mail isn't parsed twice. Style sheets stay: show the
 * result only in a shadow root.
 */
export function cleanDocument(html: string): DocumentFragment {
  const clean = purifier.sanitize(html ?? '', { ...RULES, FORBID_TAGS: FORMS, RETURN_DOM_FRAGMENT: true });
  return clean ?? new DocumentFragment();
}
