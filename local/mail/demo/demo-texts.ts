/*
 * Adds message templates, support conversations and the choice of AI templates to the demo agency
 * whose story is 'homes', and does nothing for others. The templates and conversations come from
 * the two lists here, with dates reckoned by the demo book. Contacts are looked up there by key,
 * so the book must already hold them.
 */
import type { DemoAgency } from '#local/demo/agencies';
import type { DemoBook } from '#local/demo/book';
import { saveIntegration } from '#local/integrations/entries';
import type { Services } from '#local/services';
import { keepRevision } from '#local/timeline/revisions';
import type { ChatConversation } from '#mail/chat-conversation';
import type { TextTemplateGroup } from '#mail/text-template';
import { defaultTemplates } from '../templates/default-templates.ts';
import { conversations } from '../support-conversations.ts';
import { textTemplates } from '../templates/text-templates.ts';

interface DemoText {
  uid: string;
  group_name: TextTemplateGroup;
  title: string;
  /**
   * Names in double braces are placeholders. The whatsapp texts are plain, with \n for line
   * breaks, while those of the other groups are HTML paragraphs.
   */
  body: string;
  private?: true;
}

/** Templates of the agency's users. */
const texts: readonly DemoText[] = [
  {
    uid: 'ana-martins',
    group_name: 'emails',
    title: 'Avaliação gratuita do seu imóvel',
    body: '<p>Olá, {{cliente.primeiro_nome}}!</p><p>Terei prazer em avaliar o seu imóvel. A visita dura meia hora, e o laudo sai em dois dias, sem custo.</p><p>{{corretor.nome}}<br>{{imobiliaria.nome}}</p>',
  },
  {
    uid: 'ana-martins',
    group_name: 'emails',
    title: 'Rendimento para investidores',
    private: true,
    body: '<p>{{cliente.primeiro_nome}}, seguem os números do imóvel {{imovel.codigo}}: valor de {{imovel.valor_venda}} e aluguel estimado de {{imovel.valor_aluguel}}.</p>',
  },
  {
    uid: 'bruno-nakamura',
    group_name: 'emails',
    title: 'Primeira compra: como usar o FGTS',
    body: '<p>Olá, {{cliente.primeiro_nome}}!</p><p>Você pode usar o FGTS se tiver três anos de carteira assinada e nenhum imóvel na cidade. Ele entra como entrada ou abate as parcelas.</p><p>{{corretor.nome}}</p>',
  },
  {
    uid: 'bruno-nakamura',
    group_name: 'whatsapp',
    title: 'Estou a caminho',
    body: 'Oi, {{cliente.primeiro_nome}}! Já estou a caminho. Espero você na portaria: {{imovel.endereco}}.',
  },
  {
    uid: 'ana-martins',
    group_name: 'whatsapp',
    title: 'Imóvel novo na região',
    body: 'Olá, {{cliente.primeiro_nome}}! Acabou de chegar:\n\n{{imoveis.lista}}\n\nPosso marcar uma visita antes de anunciar?',
  },
  {
    uid: 'leticia-prado',
    group_name: 'whatsapp',
    title: 'Lembrete de vencimento',
    body: 'Olá, {{cliente.primeiro_nome}}! O aluguel vence no dia {{locacao.vencimento}}. Qualquer dúvida, é só chamar.\n\n_{{imobiliaria.nome}}_',
  },
  {
    uid: 'leticia-prado',
    group_name: 'lease',
    title: 'Autorização para pintura',
    body: '<p>Autorizamos {{cliente.nome}} a pintar o imóvel em {{imovel.endereco}}, com retorno à cor original na entrega das chaves.</p><p>{{hoje}}</p>',
  },
  {
    uid: 'thiago-barreto',
    group_name: 'deal',
    title: 'Contraproposta do proprietário',
    body: '<p>Olá, {{cliente.primeiro_nome}}!</p><p>O proprietário respondeu à sua proposta de {{negocio.proposta}}. Podemos conversar hoje?</p><p>{{corretor.nome}}</p>',
  },
];

/**
 * The days count back from the book's present. They are also part of the session id, which keeps
 * the two conversations with 'tatiana' apart: one ends in _4 and the other in _31.
 */
const talks: readonly ({ contact: string; days: number } & Pick<ChatConversation, 'last_message' | 'state'>)[] = [
  { contact: 'paulo', days: 2, state: 'unresolved', last_message: 'O studio aceita contrato de 12 meses?' },
  { contact: 'camila', days: 1, state: 'pending', last_message: 'Oi! Vocês atendem aos sábados?' },
  { contact: 'tatiana', days: 4, state: 'resolved', last_message: 'Obrigada, já enviei os documentos.' },
  { contact: 'tatiana', days: 31, state: 'resolved', last_message: 'Perdizes fica longe do meu trabalho, vou pensar.' },
  { contact: 'caio', days: 3, state: 'unresolved', last_message: 'O interfone parou de funcionar.' },
];

export function writeDemoTexts(
  services: Services,
  { database, story, administrator: by }: DemoAgency,
  book: DemoBook,
): void {
  if (story !== 'homes') return;
  for (const [i, text] of texts.entries()) {
    // The text is spread last, so its own private: true replaces the default of false. The other
    // defaults hold for every template, since DemoText has no such fields.
    const after = textTemplates(services).insert(database, {
      private: false,
      send_email: false,
      locale: 'pt-BR',
      ...text,
    });
    // A private template gets no revision. The index still counts it, so the dates leave a gap:
    // the first text is at -4, the second is private and skipped, the third is at -12, and the
    // last of the eight at -32. The administrator is recorded as the author, whoever owns the
    // template.
    if (!after.private)
      keepRevision(services, database, { kind: 'text_template', id: after.code, after, by, at: book.at(-4 - i * 4) });
  }
  for (const { contact, days, state, last_message } of talks) {
    // Replaces the key from the list with the id that the stored conversation refers to.
    const { db_id: contact_id } = book.find('contact', contact);
    const updated_at = book.at(-days, '16:20');
    conversations(services).insert(database, {
      contact_id,
      session_id: `session_demo_${contact}_${days}`,
      updated_at,
      last_message,
      state,
      simulated: true,
    });
  }
  // Takes the title from the default templates, so the name matches the key it is saved with. The
  // key must exist there; an unknown one would throw when its title is read.
  const chosen = (db_key: string): { name: string; db_key: string } => ({
    name: defaultTemplates.find(({ key }) => key === db_key)!.title,
    db_key,
  });
  // Runs after the lists are stored and refers only to default templates, not to the ones inserted
  // above.
  saveIntegration(services, database, 'openai', {
    template_description: chosen('ia-descricao'),
    template_site_title: chosen('ia-titulo-site'),
    template_site_meta_description: chosen('ia-descricao-site'),
  });
}
