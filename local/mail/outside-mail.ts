import type { Email } from '#mail/email';

export interface Delivery {
  status: Extract<Email['email_status'], 'sent' | 'failed_permanent' | 'failed_temporary'>;
  /** In the words of the provider. */
  error: string;
}

/**
 * What a mail provider would answer. No e-mail leaves this machine: every address takes what it is sent,
 * except those that can't exist ("ana@nada.invalid", "inexistente@…") and full mailboxes ("caixa.cheia@…").
 */
export function deliverOutside(address: string): Delivery {
  const [mailbox = '', host = ''] = address.toLowerCase().split('@');
  if (/(^|\.)(invalid|invalido)$/.test(host))
    return { status: 'failed_permanent', error: `O servidor ${host} não foi encontrado.` };
  if (mailbox === 'inexistente') return { status: 'failed_permanent', error: `O endereço ${address} não existe.` };
  if (mailbox === 'caixa.cheia') return { status: 'failed_temporary', error: `A caixa de ${address} está cheia.` };
  return { status: 'sent', error: '' };
}
