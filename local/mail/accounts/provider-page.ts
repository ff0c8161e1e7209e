/*
 * Builds the consent page that a simulated mail provider shows, as one HTML string with its own
 * style and script. wordsFor chooses the language, and providerPage puts those words around either
 * a question with two buttons or a notice that the request is over. A click posts the answer back
 * to the page's own path and then returns to the mail list.
 */
import { escapeHtml } from '#core/markup/escape-html';
import { prefersEnglish } from '#local/identity/accept-language';

type Words = Record<'lang' | 'title' | 'ask' | 'allow' | 'refuse' | 'expired' | 'back' | 'simulated', string>;

/**
 * Used for every request that prefersEnglish doesn't accept, so Portuguese is the default.
 */
const portuguese: Words = {
  lang: 'pt-BR',
  title: 'Permitir o acesso ao seu e-mail?',
  ask: 'O Kavori quer ler e enviar e-mails em seu nome:',
  allow: 'Permitir',
  refuse: 'Recusar',
  expired: 'Este pedido não vale mais. Salve a conta de novo no Kavori.',
  back: 'Voltar ao Kavori',
  simulated: 'Provedor simulado: nenhum e-mail sai desta máquina.',
};

const english: Words = {
  lang: 'en',
  title: 'Allow access to your e-mail?',
  ask: 'Kavori wants to read and send e-mails in your name:',
  allow: 'Allow',
  refuse: 'Refuse',
  expired: 'This request has expired. Save the account in Kavori again.',
  back: 'Back to Kavori',
  simulated: 'Simulated provider: no e-mail leaves this machine.',
};

export const wordsFor = (acceptLanguage?: string): Words => (prefersEnglish(acceptLanguage) ? english : portuguese);

/** The page where a user allows the access to their mail account. Without an address, the request has expired. */
export function providerPage(
  { lang, title, ask, allow, refuse, expired, back, simulated }: Words,
  address?: string,
): string {
  // Both buttons share one handler. The value "allow" sends {"allowed":true} and "refuse" sends
  // {"allowed":false}. The await holds back the change of page until the POST has been answered.
  const script = `for (const button of document.querySelectorAll('button')) button.onclick = async () => {
  const body = JSON.stringify({ allowed: button.value === 'allow' });
  await fetch(location.pathname, { method: 'POST', headers: { 'content-type': 'application/json' }, body });
  location.href = '/#/mails/all';
};`;
  // An empty address counts as missing too. The script stands after the buttons because it looks
  // them up as soon as it runs.
  const question = address
    ? `<p>${ask}</p><p><b>${escapeHtml(address)}</b></p><button value="allow">${allow}</button><button value="refuse" class="quiet">${refuse}</button><script>${script}</script>`
    : `<p>${expired}</p><p><a href="/">${back}</a></p>`;
  return `<!doctype html><html lang="${lang}"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>${title}</title>
<style>body{font:16px/1.5 system-ui;max-width:416px;margin:48px auto;padding:0 24px;color:#17242e}h1{font-size:24px;line-height:32px}
button{font:inherit;font-weight:600;min-height:48px;width:100%;margin:8px 0 0;border:0;border-radius:8px;background:#23425a;color:#fff}
.quiet{background:#e3ecf3;color:#17242e}small{color:#526473}</style><h1>${title}</h1>${question}<p><small>${simulated}</small></p></html>`;
}
