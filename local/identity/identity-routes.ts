import type { FastifyInstance } from 'fastify';
import { refuse } from '#local/refusal';
import type { Database } from '#local/store/database';
import type { Accounts } from './accounts.ts';

interface Mail {
  to: string;
  subject: string;
  text: string;
  link: string;
  sent_at: string;
}

const text = (value: unknown): string => (typeof value === 'string' ? value : '');

/** Sign-in, renewal, sign-out and the password reset with its mail, which stays here to be read. */
export async function identityRoutes(app: FastifyInstance, accounts: Accounts, db: Database): Promise<void> {
  db.exec('CREATE TABLE IF NOT EXISTS mails (id INTEGER PRIMARY KEY, data TEXT)');

  app.post<{ Body: Record<string, unknown> }>('/sign-in', ({ body }) => accounts.signIn(text(body['email']), text(body['password'])));
  app.post<{ Body: Record<string, unknown> }>('/renew', ({ body }) => accounts.renew(text(body['refreshToken'])));
  app.post<{ Body: Record<string, unknown> }>('/sign-out', ({ body }) => {
    accounts.signOut(text(body['refreshToken']));
    return {};
  });
  app.post<{ Body: Record<string, unknown> }>('/password-reset', ({ body, protocol, host }) => {
    const { account, code } = accounts.startPasswordReset(text(body['email']));
    const mail: Mail = {
      to: account.email,
      subject: 'Kavori: crie uma nova senha',
      text: 'Alguém pediu uma nova senha para esta conta. Se foi você, abra o endereço abaixo; ele vale por uma hora.',
      link: `${protocol}://${host}/identity/new-password?code=${code}`,
      sent_at: new Date().toISOString(),
    };
    db.run('INSERT INTO mails (data) VALUES (?)', JSON.stringify(mail));
    return {};
  });
  app.get('/new-password', (_request, reply) => reply.type('text/html').send(NEW_PASSWORD_PAGE));
  app.post<{ Body: Record<string, unknown> }>('/new-password', ({ body }) => {
    accounts.resetPassword(text(body['code']), text(body['password']));
    return {};
  });
  app.get('/mails', (request, reply) => {
    // The mails of this machine are for whoever sits at it, not for a page of another origin.
    if (request.headers['sec-fetch-site'] && !['same-origin', 'none'].includes(String(request.headers['sec-fetch-site']))) refuse(403, 'no-permission');
    const mails = db.all<{ data: string }>('SELECT data FROM mails ORDER BY id DESC LIMIT 50').map((row) => JSON.parse(row.data) as Mail);
    return reply
      .type('text/html')
      .send(
        page(
          'Mails',
          mails
            .map(
              (mail) =>
                `<article><p>${escape(mail.sent_at)} · ${escape(mail.to)}</p><h2>${escape(mail.subject)}</h2><p>${escape(mail.text)}</p><p><a href="${escape(mail.link)}">${escape(mail.link)}</a></p></article>`,
            )
            .join('') || '<p>Nenhum e-mail ainda. No mail yet.</p>',
        ),
      );
  });
}

const escape = (value: string): string => value.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`);

function page(title: string, body: string): string {
  return `<!doctype html><html lang="pt-BR"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>${title}</title>
<style>body{font:16px/1.5 system-ui;max-width:640px;margin:48px auto;padding:0 16px;color:#17242e}input,button{font:inherit;padding:10px 12px;width:100%;box-sizing:border-box;margin:4px 0 12px}
button{background:#23425a;color:#fff;border:0;border-radius:8px}article{border-bottom:1px solid #e2e8ed}</style><h1>${title}</h1>${body}</html>`;
}

const NEW_PASSWORD_PAGE = page(
  'Nova senha',
  `<form><label>Senha nova, com ao menos 6 caracteres<input type="password" name="password" minlength="6" required autocomplete="new-password"></label><button>Salvar</button><p role="status"></p></form>
<script>document.forms[0].onsubmit = async (event) => {
  event.preventDefault();
  const code = new URLSearchParams(location.search).get('code');
  const reply = await fetch('new-password', { method: 'POST', headers: { 'content-type': 'application/json' }, body: JSON.stringify({ code, password: event.target.password.value }) });
  document.querySelector('[role=status]').innerHTML = reply.ok ? 'Senha salva. <a href="/">Entrar no Kavori</a>' : 'Este endereço não vale mais. Peça outro no Kavori.';
}</script>`,
);
