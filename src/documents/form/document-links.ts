/*
 * Builds and compares the links between a document and other records, without any service or
 * request. `setLinks` creates the document that the wizard starts with, using the small converters
 * for properties, agreements and owners. Later changes keep contacts and signers in step: adding a
 * person touches both lists, and so does removing people. Comparing the links before and after a
 * change shows which ones were dropped.
 */
import type { ParamsOf } from '#core/navigation/names';
import type { PropertyReserve } from '#deals/property-reserve';
import type { OwnerShare } from '#properties/property';
import { type Document, type DocumentAgreement, fillDocument, type LinkedPerson, toDocumentContact } from '../document';
import { addSigner, removeSigner } from './signers/signer-rules';

/**
 * The visit is not among them, so `formerLinks` doesn't report it.
 */
export type Links = Pick<Document, 'deal' | 'lease' | 'contract' | 'property'>;

/** Returns the translated "lease 12" or "contract 4". */
export type AgreementTitle = (kind: 'lease' | 'contract', code: string) => string;

/** `db_id` is the key of the owner's share, `id` that of the contact. */
export function ownersOf(property: { owners?: readonly (OwnerShare & { db_id?: string })[] } | null): LinkedPerson[] {
  // The contact's key takes the place of the share's key, because contacts and signers are matched
  // by `db_id`. An owner with `id: 2` comes out with `db_id: 2`. An owner with neither key is left
  // out, and no property gives an empty list.
  return (property?.owners ?? []).flatMap((owner) => {
    const db_id = owner.id ?? owner.db_id;
    return db_id ? [{ ...owner, db_id }] : [];
  });
}

/** Adds a contact, also as a signer. */
export function addContactDocument(document: Document, person: LinkedPerson): Document {
  // The conversion comes first because it makes the key a string. A found key 7 then matches a
  // stored '7'.
  const contact = toDocumentContact(person);
  // Returns the very same object for a known contact, and adds no signer either.
  if (document.contacts.some(({ db_id }) => String(db_id) === contact.db_id)) return document;
  // The signer is made from the person as found, not from the contact, since details such as the
  // e-mail addresses are read from there.
  return { ...document, contacts: [...document.contacts, contact], signers: addSigner(document.signers, person) };
}

/** Removes people from the contacts and the signers. */
export function withoutPeople({ contacts, signers }: Document, ids: readonly string[]): Partial<Document> {
  // Only the two changed lists are returned, for merging into the document. The ids must be
  // strings. `removeSigner` runs once for each matching signer and decides whether the entry
  // disappears or stays marked with 'DELETE', so the signers can't simply be filtered like the
  // contacts.
  return {
    contacts: contacts.filter(({ db_id }) => !ids.includes(String(db_id))),
    signers: signers
      .map(({ contact_id }) => String(contact_id))
      .filter((id) => ids.includes(id))
      .reduce(removeSigner, [...signers]),
  };
}

/** The links that the document had before and doesn't have any more. */
export function formerLinks(before: Links, { deal, lease, contract, property }: Links): Links {
  // When the lease changes from '1' to '2', lease '1' is returned, and an unchanged property gives
  // null. A link that was empty before gives null too, whatever replaced it.
  const unless = <T>(isSame: boolean, link: T): T | null => (isSame ? null : link);
  return {
    deal: unless(before.deal?.deal_key === deal?.deal_key, before.deal),
    lease: unless(before.lease?.db_id === lease?.db_id, before.lease),
    contract: unless(before.contract?.db_id === contract?.db_id, before.contract),
    property: unless(before.property?.db_id === property?.db_id, before.property),
  };
}

/**
 * Missing texts become '', so readers have to test for empty strings rather than null.
 */
export function toLinkedProperty(property: {
  db_id?: string | null;
  code?: string;
  address?: string;
}): NonNullable<Document['property']> {
  return { db_id: String(property.db_id), code: property.code ?? '', address: property.address ?? '' };
}

/**
 * The title is made in the current user's language. The list of links makes it again from the code
 * when it is shown.
 */
export function toAgreement(
  kind: 'lease' | 'contract',
  { db_id, code, source }: { db_id: string | null; code: string | null; source: string },
  titleOf: AgreementTitle,
): DocumentAgreement {
  return { db_id: String(db_id), code: code ?? '', title: titleOf(kind, code ?? ''), source };
}

/** The property of the deal's active proposal, or else one that is reserved for the deal. */
export function reservedProperty(reserves: readonly PropertyReserve[]): Document['property'] {
  // Reserves without a property are dropped here, so an active proposal that lacks one can't hide
  // a usable reserve.
  const active = reserves.filter(({ status, property }) => status === 'active' && property);
  const property = (active.find(({ proposal }) => proposal) ?? active[0])?.property;
  return property ? toLinkedProperty(property) : null;
}

/** A new document linked to the given records. Their people become its contacts; the user chooses the signers later. */
export function setLinks(given: ParamsOf<'DocumentFormComponent'>, titleOf: AgreementTitle): Document {
  const { visit, contact, deal, lease, contract, property, documentType, name } = given;
  // The order decides how the contacts are listed: the given contact, tenants, the contract's
  // contacts, then owners. Nobody is filtered out here, so a tenant who is also an owner is passed
  // on twice.
  const people = [contact ?? [], lease?.tenants ?? [], contract?.contacts ?? [], ownersOf(property ?? null)];
  return fillDocument({
    ...(name && { name }),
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
