/*
 * Keeps a table of Portuguese and English words and turns the codes found in results into them.
 * inLanguage first settles the language on a copy of the reader, and wordsFor then reads that
 * setting and returns a lookup that can be applied to word after word. The order matters: for a
 * user without settings of their own, wordsFor alone falls back to Portuguese.
 */
import type { CalendarItemKind } from '#calendar/calendar-enums';
import type { AgencyAccount, UserProfile } from '#core/user/user-profile';
import type { Call } from '#local/rest/api';

/**
 * Keyed by CalendarItemKind, so a new kind without its two words fails to compile. The entries are
 * spread into WORDS below.
 */
const APPOINTMENTS: Record<CalendarItemKind, readonly [pt: string, en: string]> = {
  call: ['Ligação', 'Call'],
  task: ['Tarefa', 'Task'],
  visit: ['Visita', 'Visit'],
  whatsapp: ['WhatsApp', 'WhatsApp'],
};
/** The system's words that appear in results, in Portuguese and English. */
const WORDS: Record<string, readonly [pt: string, en: string]> = {
  all: ['Todos', 'All'],
  none: ['Não informado', 'Not given'],
  'in progress': ['Em andamento', 'In progress'],
  win: ['Ganho', 'Won'],
  lost: ['Perdido', 'Lost'],
  buy: ['Compra', 'Purchase'],
  rent: ['Locação', 'Rental'],
  vacation_rental: ['Temporada', 'Vacation rental'],
  available: ['Disponível', 'Available'],
  solded: ['Vendido', 'Sold'],
  rented: ['Alugado', 'Rented'],
  reserved: ['Reservado', 'Reserved'],
  with_proposal: ['Com proposta', 'With a proposal'],
  pending: ['Pendente', 'Pending'],
  inactive: ['Inativo', 'Inactive'],
  residential: ['Residencial', 'Residential'],
  commercial: ['Comercial', 'Commercial'],
  rural: ['Rural', 'Rural'],
  person: ['Pessoa', 'Person'],
  organization: ['Organização', 'Organization'],
  lead: ['Lead', 'Lead'],
  ...APPOINTMENTS,
  done: ['Concluída', 'Done'],
  scheduled: ['Agendada', 'Scheduled'],
  overdue: ['Atrasada', 'Overdue'],
  canceled: ['Cancelada', 'Canceled'],
  // The tags that every agency starts with
  contact: ['Contato', 'Contact'],
  client: ['Cliente', 'Customer'],
  customer: ['Cliente', 'Customer'],
  'property-owner': ['Proprietário', 'Owner'],
  renter: ['Inquilino', 'Tenant'],
  guarantor: ['Fiador', 'Guarantor'],
  seller: ['Vendedor', 'Seller'],
  provider: ['Fornecedor', 'Provider'],
  realtor: ['Corretor', 'Broker'],
  'listing broker': ['Captador', 'Listing broker'],
  photographer: ['Fotógrafo', 'Photographer'],
  indicator: ['Indicador', 'Referrer'],
  'property inspector': ['Vistoriador', 'Property inspector'],
  janitor: ['Zelador', 'Janitor'],
  'condo manager': ['Administradora do condomínio', 'Condominium manager'],
};

/** Without a chosen language, results use that of the agency, or else of the browser, as the user's screens do. */
export function inLanguage<T extends { user: UserProfile; agency?: AgencyAccount }>(
  reader: T,
  { headers }: Call['request'],
): T {
  // The settings are taken whole from one of the two, not merged field by field.
  const chosen = reader.user.regional_settings ?? reader.agency?.regional_settings;
  if (chosen) return { ...reader, user: { ...reader.user, regional_settings: chosen } };
  const accepted = headers['accept-language'];
  if (!accepted) return reader;
  // Only the start of the header decides: 'pt-PT,en;q=0.8' gives pt-BR, while 'en-US,pt;q=0.9' and
  // 'fr' both give en-US.
  const language = /^\s*pt\b/i.test(accepted) ? 'pt-BR' : 'en-US';
  return { ...reader, user: { ...reader.user, regional_settings: { language, local: language } } };
}

/** Translates the system's words into the user's language. Words that users typed stay as they are. */
export function wordsFor(user: Pick<UserProfile, 'regional_settings'>): (word: string) => string {
  // The index into each pair of words; missing settings give 0, which is Portuguese.
  const language = user.regional_settings?.language.startsWith('en') ? 1 : 0;
  // The match is exact, so 'win' becomes 'Ganho' but 'Win' stays. Object.hasOwn keeps inherited
  // names such as 'constructor' from being taken for entries.
  return (word) => (Object.hasOwn(WORDS, word) ? WORDS[word]![language] : word);
}
