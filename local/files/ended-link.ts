import { prefersEnglish } from '#local/identity/accept-language';

/** The page for customers who open the address of a file that doesn't exist, or only a part of an address. */
export function endedLinkPage(acceptLanguage?: string): string {
  const [lang, title, text] = prefersEnglish(acceptLanguage)
    ? ['en', 'File not found', 'This link is incomplete or no longer active. Ask the sender for a new one.']
    : [
        'pt-BR',
        'Arquivo não encontrado',
        'Este link está incompleto ou não está mais ativo. Peça um novo a quem o enviou.',
      ];
  return `<!doctype html><html lang="${lang}"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>${title}</title>
<style>body{font:16px/1.5 system-ui;max-width:416px;margin:48px auto;padding:0 24px;color:#17242e}h1{font-size:24px;line-height:32px}</style><h1>${title}</h1><p>${text}</p></html>`;
}
