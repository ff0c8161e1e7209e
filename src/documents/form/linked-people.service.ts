/*
 * Reads linked records from the server and returns the keys of the people they bring. Requests for
 * the links that are set run side by side, and a contract with a property needs a second one after
 * its own. A record that is gone or forbidden brings nobody, while any other failure rejects the
 * whole call.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ContractService } from '#contracts/contract.service';
import { RequestError } from '#core/requests/request-error';
import { DealService } from '#deals/deal.service';
import { LeaseService } from '#leases/lease.service';
import { PropertiesService } from '#properties/properties.service';
import { type Links, ownersOf, toLinkedProperty } from './document-links';

type Keys = readonly string[];

/**
 * Text keys make ids comparable: 7 and '7' both give '7'. A missing id isn't dropped but becomes
 * 'null' or 'undefined', so there are as many keys as people.
 */
export const keysOf = (people: readonly { db_id?: string | number | null }[]): Keys =>
  people.map(({ db_id }) => String(db_id));

/** Reads whom linked records bring to a document. */
@Injectable({ providedIn: 'root' })
export class LinkedPeople {
  readonly #deals = inject(DealService);
  readonly #leases = inject(LeaseService);
  readonly #contracts = inject(ContractService);
  readonly #properties = inject(PropertiesService);

  /** The keys of the people. */
  async of({ deal, lease, contract, property }: Links): Promise<string[]> {
    const people = await Promise.all([
      deal && noneIfGone(this.#ofDeal(deal.deal_key)),
      lease && noneIfGone(this.#ofLease(lease.db_id)),
      contract && noneIfGone(this.#ofContract(contract.code)),
      property && noneIfGone(this.#ofProperty(property)),
    ]);
    // Links that aren't set have left empty places here. Duplicates stay, for example if a deal's
    // contact also owns the property.
    return people.flatMap((keys) => keys ?? []);
  }

  async #ofDeal(key: string): Promise<Keys> {
    const { deal } = await firstValueFrom(this.#deals.getDeal(key));
    return keysOf(deal.contact ? [deal.contact] : []);
  }

  async #ofLease(key: string): Promise<Keys> {
    const { tenants, property } = await firstValueFrom(this.#leases.getContract(key));
    return keysOf([...tenants, ...ownersOf(property)]);
  }

  async #ofContract(code: string): Promise<Keys> {
    const { contacts, property } = await firstValueFrom(this.#contracts.getContractByCode(code));
    // The property is guarded on its own. Otherwise a 404 for it would reach the guard around the
    // whole contract, and the contract's contacts would be lost, too.
    const owners = property ? await noneIfGone(this.#ofProperty(toLinkedProperty(property))) : [];
    return [...keysOf(contacts), ...owners];
  }

  async #ofProperty({ code, db_id }: NonNullable<Links['property']>): Promise<Keys> {
    const { property } = await firstValueFrom(this.#properties.getProperty(null, code, db_id));
    return keysOf(ownersOf(property));
  }
}

/** A record that was deleted, or that the user may not read, can still be unlinked. */
async function noneIfGone(people: Promise<Keys>): Promise<Keys> {
  try {
    // The await is needed: if the promise were returned as it is, its rejection would bypass the
    // catch below.
    return await people;
  } catch (error) {
    if ([403, 404].includes(RequestError.from(error).status)) return [];
    throw error;
  }
}
