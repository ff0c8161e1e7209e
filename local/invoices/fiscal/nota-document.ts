import { escapeHtml } from '#core/markup/escape-html';
import { netValueOf, type NotaFiscal } from '#invoices/nota-fiscal';
import { plainPdf } from '#local/files/plain-pdf';
import { sendAutomaticMail } from '#local/mail/mail-sending';
import type { StoredEmail } from '#local/mail/mail-records';
import type { Services } from '#local/services';
import { writtenDay } from '#local/settings/agency-day';
import { reais } from '#local/settings/agency-money';

type Nota = Omit<NotaFiscal, 'db_key'>;

/** Creates the nota fiscal as a PDF and returns its address. */
export function writeNota(services: Services, database: string, key: string, nota: Nota): string {
  const { numero, codigoVerificacao, cliente, servico, valorTotal, dataCompetencia } = nota;
  const texts = [
    `Tomador: ${cliente.nome}`,
    `CPF/CNPJ: ${cliente.cpfCnpj}`,
    `Competência: ${writtenDay(dataCompetencia)}`,
    servico.descricao,
    `Valor do serviço: ${reais(valorTotal)}`,
    `Valor líquido: ${reais(netValueOf(nota))}`,
    `Código de verificação: ${codigoVerificacao}`,
    'Nota simulada: nenhuma prefeitura foi acionada.',
  ];
  const lines = [
    [{ text: `Nota fiscal de serviço ${numero}`, x: 0, size: 16, bold: true }],
    ...(nota.status === 'Cancelada' ? [[{ text: 'Nota cancelada', x: 0, size: 12, bold: true }]] : []),
    [],
    ...texts.map((text) => [{ text, x: 0 }]),
  ];
  return services.files.put(`notas-fiscais/${database}/${key}.pdf`, 'application/pdf', plainPdf(lines));
}

/** Mails the document to the client. Returns undefined if there is no address. */
export function mailNota(
  services: Services,
  database: string,
  { cliente, numero, valorTotal, linkDownloadPDF }: Nota,
): StoredEmail | undefined {
  return sendAutomaticMail(services, database, {
    to: [cliente.email],
    subject: `Nota fiscal ${numero}`,
    body: `<p>Olá, ${escapeHtml(cliente.nome)}!</p><p><a href="${linkDownloadPDF}">Nota fiscal ${numero}</a>: ${reais(valorTotal)}.</p>`,
    area: 'invoices',
  });
}
