/*
 * Produces what the client of a nota fiscal receives: a PDF and a mail that links to it.
 * `writeNota` returns the address but doesn't store it. The caller has to put it into
 * `linkDownloadPDF` before it calls `mailNota`, which takes the link from the nota.
 */
import { escapeHtml } from '#core/markup/escape-html';
import { writeTaxNumber } from '#core/validation/tax-number';
import { netValueOf, type NotaFiscal } from '#invoices/nota-fiscal';
import { plainPdf } from '#local/files/plain-pdf';
import { sendAutomaticMail } from '#local/mail/mail-sending';
import type { StoredEmail } from '#local/mail/mail-records';
import type { Services } from '#local/services';
import { writtenDay } from '#local/settings/agency-day';
import { moneyIn, reais } from '#local/settings/agency-money';
import { agencyLanguage, agencyParameters, registrationOf, sayFor } from '#local/settings/parameters';

/**
 * Stored notas keep their key beside them, so `writeNota` gets it as a separate argument.
 */
type Nota = Omit<NotaFiscal, 'db_key'>;

/** Creates the nota fiscal as a PDF and returns its address. */
export function writeNota(services: Services, database: string, key: string, nota: Nota): string {
  const { numero, codigoVerificacao, cliente, servico, valorTotal, dataCompetencia } = nota;
  const agency = agencyParameters(services, database).real_estate_data;
  // The document is in Portuguese whatever the agency's language is, unlike the mail, whose words
  // go through `say`.
  const texts = [
    `Prestador: ${[agency?.company_name, registrationOf(agency)].filter(Boolean).join(', ')}`,
    `Tomador: ${cliente.nome}`,
    `CPF/CNPJ: ${writeTaxNumber(cliente.cpfCnpj)}`,
    `Competência: ${writtenDay(dataCompetencia)}`,
    servico.descricao,
    `Valor do serviço: ${reais(valorTotal)}`,
    `Valor líquido: ${reais(netValueOf(nota))}`,
    `Código de verificação: ${codigoVerificacao}`,
    'Nota simulada: nenhuma prefeitura foi acionada.',
  ];
  // The status is read at the moment of writing, so a cancellation shows up only after the
  // document is written again.
  const lines = [
    [{ text: `Nota fiscal de serviço ${numero}`, x: 0, size: 16, bold: true }],
    ...(nota.status === 'Cancelada' ? [[{ text: 'Nota cancelada', x: 0, size: 12, bold: true }]] : []),
    [],
    ...texts.map((text) => [{ text, x: 0 }]),
  ];
  // The path depends on the key alone, so the document of a canceled nota goes to the same place
  // as the earlier one.
  return services.files.put(`notas-fiscais/${database}/${key}.pdf`, 'application/pdf', plainPdf(lines));
}

/** Mails the document to the client. Returns undefined if there is no address. */
export function mailNota(
  services: Services,
  database: string,
  { cliente, numero, valorTotal, linkDownloadPDF }: Nota,
): StoredEmail | undefined {
  const say = sayFor(services, database);
  const title = `${say('Nota fiscal')} ${numero}`;
  const amount = moneyIn('BRL', agencyLanguage(services, database))(valorTotal);
  return sendAutomaticMail(services, database, {
    to: [cliente.email],
    subject: title,
    body: `<p>${say('Olá')}, ${escapeHtml(cliente.nome)}!</p><p><a href="${linkDownloadPDF}">${title}</a>: ${amount}.</p>`,
    area: 'invoices',
  });
}
