/*
 * Derives the demo documents from records that other areas have already stored, as plans without
 * files or signers. Contracts and leases come from the book and homes from the property records,
 * while the papers of deals are written out one by one and attached to deals found by key. All of
 * it reads existing ids, so those records must be written first. The papers of contracts, leases
 * and homes are dated before today, even when their source begins later.
 */
import { addDays, type Day } from '#core/dates/day';
import type { Document } from '#documents/document';
import type { DocumentKindEnum, DocumentStatusEnum } from '#documents/document-enums';
import type { StoredContract } from '#local/contracts/contract-records';
import type { StoredDeal } from '#local/deals/deal-records';
import type { DemoAgency } from '#local/demo/agencies';
import type { DemoBook } from '#local/demo/book';
import type { StoredLease } from '#local/leases/lease-records';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import type { Services } from '#local/services';

/** A demo document before its file and signers are created. */
export interface DemoDocumentPlan extends Partial<Pick<Document, 'deal' | 'lease' | 'contract' | 'text_templates'>> {
  name: string;
  kind: DocumentKindEnum;
  status: DocumentStatusEnum;
  day: Day;
  user: string;
  /** Keys of its contacts, who are also its signers. */
  who: readonly number[];
  property?: number | null;
  /** How many of them have signed a document that is still waiting for the others. */
  signed?: number;
  /** The text of its file. Without it the document has no file. */
  lines?: readonly string[];
}

/**
 * Compares days as text, which works because year, month and day stand in that order. Today itself
 * also becomes yesterday: for a lease that starts in ten days, the agreement's date would be four
 * days ahead, so it moves to yesterday.
 */
const past = (day: Day, book: DemoBook): Day => (day < book.today ? day : addDays(book.today, -1));
const ownersOf = (property: StoredProperty | undefined): number[] => (property?.owners ?? []).map((owner) => owner.id);
/**
 * Leaves out an empty part together with its comma, and gives an empty string when there is no
 * property.
 */
const placeOf = (property: StoredProperty | undefined): string =>
  [property?.address, property?.address_complement].filter(Boolean).join(', ');

/** One document for each contract. */
export function contractPapers(
  services: Services,
  { database, story }: DemoAgency,
  book: DemoBook,
): DemoDocumentPlan[] {
  return book.all<StoredContract>('contract').map((contract): DemoDocumentPlan => {
    const { db_id, code, source, status, contract_type, property_id, description } = contract;
    const property = property_id ? propertyRecords(services).get(database, property_id) : undefined;
    const sale = contract_type === 'sale';
    // Only these two states are unfinished: one in review becomes a draft, and one in progress
    // waits for signatures. Every other state counts as signed.
    const open = status === 'in_review' || status === 'in_progress';
    return {
      name: sale ? `Compromisso de compra e venda – ${placeOf(property)}` : `Contrato de prestação de serviços ${code}`,
      kind: story === 'homes' ? 'electronic_signature' : 'face_to_face_signature',
      status: open ? (status === 'in_review' ? 'draft' : 'waiting_signature') : 'signed',
      day: past(contract.created_at.slice(0, 10), book),
      user: contract.created_by,
      who: [...contract.contacts.map((contact) => contact.id), ...ownersOf(property)],
      property: property_id,
      contract: { db_id: String(db_id), code, title: `Contrato ${code}`, source },
      lines: sale
        ? [`Imóvel: ${placeOf(property)}`, `Preço em ${contract.duration} parcelas mensais.`]
        : [`Objeto: ${description.split('\n')[0]}`],
    };
  });
}

/** An agreement and an inspection report for each lease. */
export function leasePapers(services: Services, { database }: DemoAgency, book: DemoBook): DemoDocumentPlan[] {
  // Vacation rentals and rejected leases get no papers at all.
  const leases = book
    .all<StoredLease>('lease')
    .filter((lease) => lease.lease_type !== 'vacation_rental' && lease.status !== 'not_approved');
  return leases.flatMap((lease): DemoDocumentPlan[] => {
    const { db_id, code, source, status, start_at, property_id, tenants, created_by } = lease;
    const property = property_id ? propertyRecords(services).get(database, property_id) : undefined;
    const tenantIds = tenants.map((tenant) => tenant.id);
    const waits = status === 'in_progress';
    const common = {
      user: created_by,
      property: property_id,
      lease: { db_id: String(db_id), code, title: `Aluguel ${code}`, source },
    };
    // Dated six days before the lease starts and the inspection two days before, so the signing
    // comes first unless `past` moves both to yesterday. Tenants and owners sign this one, only
    // the tenants the inspection.
    const agreement: DemoDocumentPlan = {
      ...common,
      name: `Contrato de locação – ${placeOf(property)}`,
      kind: 'electronic_signature',
      status: waits ? 'waiting_signature' : 'signed',
      signed: 1,
      day: past(addDays(start_at.slice(0, 10), -6), book),
      who: [...tenantIds, ...ownersOf(property)],
      lines: [
        `Imóvel: ${placeOf(property)}`,
        `Prazo: ${lease.duration} meses, com vencimento no dia ${lease.due_day}.`,
      ],
    };
    // A lease still in progress has no inspection yet, as the report describes the state of the
    // home when the keys are handed over.
    if (waits) return [agreement];
    const report: DemoDocumentPlan = {
      ...common,
      name: `Vistoria de entrada – ${placeOf(property)}`,
      kind: 'attach_file',
      status: 'file_save',
      day: past(addDays(start_at.slice(0, 10), -2), book),
      who: tenantIds,
      lines: [
        'Pintura nova, pisos sem danos, torneiras e tomadas testadas.',
        'Leituras de água, luz e gás anotadas na entrega das chaves.',
      ],
    };
    return [agreement, report];
  });
}

/** For most properties, the owner's permission to offer it. */
export function homePapers(services: Services, { database }: DemoAgency, book: DemoBook): DemoDocumentPlan[] {
  const homes = propertyRecords(services).all(database, {
    building: false,
    building_id: 0,
    active: true,
    status: ['available', 'reserved'],
  });
  // Skips every third home by its index in the unfiltered list, so homes without owners count too.
  // Of six homes with owners, 0, 1, 3 and 4 get a paper.
  return homes
    .filter((home, i) => home.owners.length && i % 3 !== 2)
    .map((home): DemoDocumentPlan => {
      // Strict, so a missing value means no exclusivity. A home that is not exclusive gets a
      // permission to sell as soon as it has a sale value, even if it is also for rent.
      const exclusive = home.values['exclusivity'] === true;
      return {
        name: `${exclusive ? 'Contrato de exclusividade' : `Autorização de ${home.sale_value ? 'venda' : 'locação'}`} – ${placeOf(home)}`,
        kind: 'face_to_face_signature',
        status: 'signed',
        day: past(home.created_at.slice(0, 10), book),
        user: home.links.find((link) => link.contact_type === 'user')?.contact_id ?? 'ana-martins',
        who: ownersOf(home),
        property: home.db_id,
        lines: [
          `Imóvel: ${placeOf(home)}`,
          exclusive
            ? 'A imobiliária oferece o imóvel com exclusividade por 180 dias.'
            : 'A imobiliária pode anunciar e mostrar o imóvel.',
        ],
      };
    });
}

/**
 * Repeats the street and the rent of the home `aspicuelta` in the story as fixed text, so a change
 * there has to be made here by hand.
 */
const DRAFT = `<h2>Contrato de locação residencial</h2><p>As partes ajustam a locação do studio da Rua Aspicuelta, 345, pelo prazo de 30 meses.</p>
<ol><li>O aluguel mensal é de R$ 2.950,00.</li><li>A garantia será definida até a assinatura.</li></ol>`;

/** Proposals, requested papers and drafts of open deals. */
export function dealPapers(book: DemoBook): DemoDocumentPlan[] {
  // Fills in what a deal already knows: its user, contact and first presented property. `plan` is
  // spread last, so its own `who` replaces the deal's contact. `ago` is a positive number of days.
  // The keys are fixed, so the book must belong to the agency whose story has these deals.
  const of = (
    key: string,
    plan: Pick<DemoDocumentPlan, 'name' | 'kind' | 'status'> & Partial<DemoDocumentPlan>,
    ago: number,
  ): DemoDocumentPlan => {
    const deal = book.find<StoredDeal>('deal', key);
    const shown = deal.properties_presented[0]?.property_id;
    return {
      day: book.day(-ago),
      user: deal.user,
      who: deal.contact_id ? [deal.contact_id] : [],
      property: shown ? Number(shown) : null,
      deal: { deal_key: String(deal.db_id), title: deal.title },
      ...plan,
    };
  };
  // `ipe` owns the house that `andre` wants to buy, so the two sign the proposal. `helena` owns
  // the studio and receives its condominium rules in place of the deal's contact.
  const [andre, helena] = ['andre', 'helena'].map((key) => book.find('contact', key).db_id) as [number, number];
  const ipe = book.find('contact', 'ipe').db_id;
  // The offer equals the value of the deal `andre-sumare`, 2280000, of which 40 percent is 912000.
  const price = ['Oferta: R$ 2.280.000,00, com 40% de entrada e financiamento do restante.', 'Validade: quinze dias.'];
  // Goes into `text_templates` instead of `lines`, so the draft has text to edit but no file.
  const aspicuelta = [{ title: 'Contrato de locação residencial', content: DRAFT }];
  return [
    of(
      'andre-sumare',
      {
        name: 'Proposta de compra – Rua Cayowaá, 918',
        kind: 'electronic_signature',
        status: 'waiting_signature',
        who: [andre, ipe],
        signed: 1,
        lines: price,
      },
      2,
    ),
    of(
      'beatriz-perdizes',
      { name: 'Comprovantes de renda e extrato do FGTS', kind: 'request_document', status: 'waiting_file_attach' },
      3,
    ),
    of(
      'tatiana-aspicuelta',
      {
        name: 'Contrato de locação – minuta',
        kind: 'electronic_signature',
        status: 'draft',
        text_templates: aspicuelta,
      },
      1,
    ),
    of(
      'tatiana-perdizes',
      {
        name: 'Proposta de compra – Rua Monte Alegre, 1024',
        kind: 'electronic_signature',
        status: 'canceled',
        lines: ['Oferta: R$ 900.000,00.'],
      },
      31,
    ),
    of(
      'paulo-aspicuelta',
      {
        name: 'Regras do condomínio – Rua Aspicuelta, 345',
        kind: 'notify_signers',
        status: 'notified_signers',
        who: [helena],
        lines: ['Horários de mudança e de obras, e uso do terraço.'],
      },
      1,
    ),
  ];
}
