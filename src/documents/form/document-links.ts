import type { ParamsOf } from '#core/navigation/names';
import type { PropertyReserve } from '#deals/property-reserve';
import type { Lease } from '#leases/lease';
import type { OwnerShare } from '#properties/property';
import { type Document, type DocumentAgreement, type DocumentContact, fillDocument } from '../document';
import { addSigner } from './signers/signer-rules';

type Phone = NonNullable<DocumentContact['phone']>;

/** Somebody as a search, a lease, a contract or a deal names them. */
export interface Somebody {
  db_id: string | number;
  type?: string;
  contact_type?: string;
  name?: string;
  fullname?: string;
  code?: string;
  email?: string | readonly string[] | null;
  emails?: readonly string[];
  phone?: Phone | readonly Phone[] | null;
  phones?: readonly Phone[];
  profile_image_url?: string | null;
  image_url?: string | null;
}

/** The words for "lease 12" and "contract 4". */
export type AgreementTitle = (kind: 'lease' | 'contract', code: string) => string;

export function toDocumentContact(somebody: Somebody): DocumentContact {
  return {
    db_id: String(somebody.db_id),
    contact_type: (somebody.contact_type || somebody.type || '').toLowerCase(),
    name: somebody.name || somebody.fullname || '',
    code: somebody.code ?? '',
    email: [somebody.email ?? [], somebody.emails ?? []].flat().find(Boolean) ?? '',
    phone: [somebody.phone ?? somebody.phones ?? []].flat()[0] ?? null,
    profile_image_url: somebody.profile_image_url ?? somebody.image_url ?? null,
  };
}

/** An owner's own key is that of their share; the contact's is `id`. */
export function ownersOf(property: { owners?: readonly (OwnerShare & { db_id?: string })[] } | null): Somebody[] {
  return (property?.owners ?? []).flatMap((owner) => {
    const db_id = owner.id ?? owner.db_id;
    return db_id ? [{ ...owner, db_id }] : [];
  });
}

/** The tenants of a lease, and who guarantees it. */
export function tenantsAndSponsors({
  tenants,
  guarantee,
}: Pick<Lease, 'tenants'> & Partial<Pick<Lease, 'guarantee'>>): Somebody[] {
  const sponsors = guarantee?.guarantee_type === 'guarantor' ? guarantee.sponsors : [];
  return [...tenants, ...sponsors.flatMap(({ db_id, ...sponsor }) => (db_id ? [{ ...sponsor, db_id }] : []))];
}

/** Whoever is new among the contacts is to sign, too. */
export function addContactDocument(document: Document, somebody: Somebody): Document {
  const contact = toDocumentContact(somebody);
  if (document.contacts.some(({ db_id }) => String(db_id) === contact.db_id)) return document;
  return { ...document, contacts: [...document.contacts, contact], signers: addSigner(document.signers, contact) };
}

export function toLinkedProperty(property: {
  db_id?: string | null;
  code?: string;
  address?: string;
}): NonNullable<Document['property']> {
  return { db_id: String(property.db_id), code: property.code ?? '', address: property.address ?? '' };
}

export function toAgreement(
  kind: 'lease' | 'contract',
  { db_id, code, source }: { db_id: string | null; code: string | null; source: string },
  titleOf: AgreementTitle,
): DocumentAgreement {
  return { db_id: String(db_id), code: code ?? '', title: titleOf(kind, code ?? ''), source };
}

/** What a deal is about: the property of its open proposal, or else one that is being held for it. */
export function reservedProperty(reserves: readonly PropertyReserve[]): Document['property'] {
  const active = reserves.filter(({ status, property }) => status === 'active' && property);
  const property = (active.find(({ proposal }) => proposal) ?? active[0])?.property;
  return property ? toLinkedProperty(property) : null;
}

/** A new document for the records that its opener shows. Their people are its contacts; who signs is chosen later. */
export function setLinks(given: ParamsOf<'DocumentFormComponent'>, titleOf: AgreementTitle): Document {
  const { visit, contact, deal, lease, contract, property, documentType } = given;
  const people = [
    contact ?? [],
    lease ? tenantsAndSponsors(lease) : [],
    contract?.contacts ?? [],
    ownersOf(property ?? null),
  ];
  return fillDocument({
    ...(documentType === 'notify_signers' && { document_type: documentType, status: documentType }),
    contacts: people.flat().map(toDocumentContact),
    deal: deal ? { deal_key: String(deal.db_id), title: deal.title } : null,
    lease: lease && !contract ? toAgreement('lease', lease, titleOf) : null,
    contract: contract ? toAgreement('contract', contract, titleOf) : null,
    property: property ? toLinkedProperty(property) : null,
    visit: visit
      ? {
          db_id: String(visit.db_id),
          title: visit.title,
          properties: visit.properties.map((one) => ({
            ...toLinkedProperty(one),
            thumbnail: one.profile_image_url ?? null,
          })),
          initial_date: visit.initial_date,
          final_date: visit.final_date,
          is_passed: false,
        }
      : null,
  });
}
