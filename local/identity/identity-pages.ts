/*
 * Builds the HTML for setting a new password and for reading stored e-mails, along with the words
 * they use. `wordsFor` picks one of two tables from a language header, and the caller takes the
 * e-mail's text or the page's labels from it. `newPasswordPage` and `mailsPage` each make a body
 * and hand it to `page`, which adds the head, styles and heading. Nothing here keeps state or
 * touches the database.
 */
import { escapeHtml } from '#core/markup/escape-html';
import { prefersEnglish } from './accept-language.ts';

/** An e-mail of the identity service, stored to be read on this machine. */
export interface Mail {
  to: string;
  subject: string;
  text: string;
  /**
   * Kept apart from `text`, so that the page can show it as an anchor.
   */
  link: string;
  sent_at: string;
}

/**
 * Both tables have this type, so a key added here must be given in both languages before the types
 * check.
 */
type Words = Record<
  'lang' | 'subject' | 'mail' | 'title' | 'label' | 'save' | 'saved' | 'enter' | 'expired' | 'failed',
  string
>;

const portuguese: Words = {
  lang: 'pt-BR',
  subject: 'Kavori: crie uma nova senha',
  mail: 'Alguém pediu uma nova senha para esta conta. Se foi você, abra o endereço abaixo; ele vale por uma hora.',
  title: 'Crie uma nova senha',
  label: 'Senha nova, com ao menos 6 caracteres',
  save: 'Salvar',
  saved: 'Sua senha foi salva.',
  enter: 'Entrar no Kavori',
  expired: 'Este endereço não vale mais. Peça outro no Kavori, em “Esqueci a senha”.',
  failed: 'A senha não foi salva. Tente de novo em instantes.',
};

const english: Words = {
  lang: 'en',
  subject: 'Kavori: set a new password',
  mail: 'Somebody asked for a new password for this account. If it was you, open the address below; it works for an hour.',
  title: 'Set a new password',
  label: 'New password, with at least 6 characters',
  save: 'Save',
  saved: 'Your password has been saved.',
  enter: 'Sign in to Kavori',
  expired: 'This address has expired. Ask for another one in Kavori, under “Forgot your password?”.',
  failed: "The password wasn't saved. Try again in a moment.",
};

/**
 * Portuguese is the fallback for whatever `prefersEnglish` doesn't accept.
 */
export const wordsFor = (acceptLanguage?: string): Words => (prefersEnglish(acceptLanguage) ? english : portuguese);

export function newPasswordPage(words: Words): string {
  // Runs in the browser. A failed connection becomes status 0 and so shows the `failed` text, with
  // the form left open for another try. Success and 410 both hide the form, since a used or
  // expired code can't be sent again, and the link to sign in appears exactly when the form is
  // hidden.
  const script = `const [form] = document.forms, status = document.querySelector('[role=status]');
form.onsubmit = async (event) => {
  event.preventDefault();
  const code = new URLSearchParams(location.search).get('code');
  const body = JSON.stringify({ code, password: form.password.value });
  const reply = await fetch('new-password', { method: 'POST', headers: { 'content-type': 'application/json' }, body }).catch(() => ({ status: 0 }));
  status.textContent = reply.ok ? status.dataset.saved : reply.status === 410 ? status.dataset.expired : status.dataset.failed;
  form.hidden = reply.ok || reply.status === 410;
  document.querySelector('.enter').hidden = !form.hidden;
}`;
  // The script reads its three results from the data attributes, so it's the same in both
  // languages.
  return page(
    words.title,
    `<form><label>${words.label}<input type="password" name="password" minlength="6" required autofocus autocomplete="new-password"></label><button>${words.save}</button></form>
<p role="status" data-saved="${words.saved}" data-expired="${words.expired}" data-failed="${words.failed}"></p><p class="enter" hidden><a href="/">${words.enter}</a></p>
<script>${script}</script>`,
    words.lang,
  );
}

export function mailsPage(mails: readonly Mail[]): string {
  const articles = mails.map(({ to, subject, text, link, sent_at }) => {
    // Escaped once and used twice, as the target and as the visible text.
    const address = escapeHtml(link);
    return `<article><p>${escapeHtml(sent_at)} · ${escapeHtml(to)}</p><h2>${escapeHtml(subject)}</h2><p>${escapeHtml(text)}</p><p><a href="${address}">${address}</a></p></article>`;
  });
  return page('Mails', articles.join('') || '<p>Nenhum e-mail ainda. No mail yet.</p>');
}

/**
 * `title` and `body` go into the HTML as they are, so callers must escape values from outside
 * first, as `mailsPage` does.
 */
function page(title: string, body: string, lang = 'pt-BR'): string {
  return `<!doctype html><html lang="${lang}"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>${title}</title>
<style>body{font:16px/1.5 system-ui;max-width:416px;margin:48px auto;padding:0 24px;color:#17242e}h1{font-size:26px;line-height:32px}a{color:#1f6aa5;overflow-wrap:anywhere}
input,button{font:inherit;min-height:48px;padding:0 12px;width:100%;box-sizing:border-box;margin:4px 0 12px;border-radius:8px}input{border:1px solid #bfd0dd;background:#f1f6fa}
button{background:#23425a;color:#fff;border:0;font-weight:600}article{border-bottom:1px solid #e2e8ed}article h2{font-size:18px}</style><h1>${title}</h1>${body}</html>`;
}
