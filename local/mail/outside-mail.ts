import type { Email } from '#mail/email';

export interface Delivery {
  status: Extract<Email['email_status'], 'sent' | 'failed_permanent' | 'failed_temporary'>;
  /** The mail provider's message. */
  error: string;
}

/**
 * Simulates the mail provider: no e-mail leaves this machine. Every delivery succeeds, except to addresses that don't
 * exist ("ana@nada.invalid", "inexistente@…") and full mailboxes ("caixa.cheia@…").
 */
export function deliverOutside(address: string, inEnglish = false): Delivery {
  const [mailbox = '', host = ''] = address.toLowerCase().split('@');
  if (/(^|\.)(invalid|invalido)$/.test(host))
    return {
      status: 'failed_permanent',
      error: inEnglish ? `The server ${host} wasn't found.` : `O servidor ${host} não foi encontrado.`,
    };
  if (mailbox === 'inexistente')
    return {
      status: 'failed_permanent',
      error: inEnglish ? `The address ${address} doesn't exist.` : `O endereço ${address} não existe.`,
    };
  if (mailbox === 'caixa.cheia')
    return {
      status: 'failed_temporary',
      error: inEnglish ? `The mailbox of ${address} is full.` : `A caixa de ${address} está cheia.`,
    };
  return { status: 'sent', error: '' };
}
