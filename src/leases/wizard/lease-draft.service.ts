import { computed, inject, Injectable, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import type { RentalParameters } from '#core/agency/agency-parameters';
import { Dates } from '#core/dates/dates.service';
import type { Day } from '#core/dates/day';
import { AgencyIntegrations } from '#integrations/agency-integrations.service';
import { fillLease, type Lease, type LeaseOwner } from '../lease';
import { LeaseState } from '../lease-enums';
import type { Fault } from '../inputs/faults';
import { followOwners, ownersDiffer } from './management/beneficiaries';
import { firstStepFaults } from './terms/first-step-faults';

export type LeaseChange = Partial<Lease> | ((lease: Lease) => Partial<Lease>);

/** The lease that the wizard is writing. Every step and section reads it here and changes it here; nothing waits in a field. */
@Injectable()
export class LeaseDraft {
  readonly #dates = inject(Dates);
  readonly #lease = signal(fillLease());
  readonly #opened = signal(this.#lease());
  readonly #newOwners = signal<LeaseOwner[]>([]);
  readonly #edited = signal(false);

  readonly lease = this.#lease.asReadonly();
  /** The lease as the wizard found it. */
  readonly opened = this.#opened.asReadonly();
  /** For the frame, which shows the server's refusals until something changes. */
  readonly fields = form(this.#lease);
  /** The owners as they are to be; the property keeps its own until the lease is saved. */
  readonly newOwners = this.#newOwners.asReadonly();
  /** What the server has, as far as this wizard knows: an edit sends only what differs from it. */
  readonly known = signal(this.#lease());
  readonly rentalParams = signal<Partial<RentalParameters>>({});
  /** The agency types the codes of its leases. */
  readonly typesCode = signal(false);

  /** Something would be lost by leaving. */
  readonly changed = this.#edited.asReadonly();
  /** It wasn't there when the wizard opened, though it may have been saved since. */
  readonly isNew = computed(() => !this.#opened().db_id);
  readonly leaseState = computed(() => (this.#lease().db_id ? LeaseState.EDIT : LeaseState.CREATE));
  readonly isVacationRental = computed(() => this.#lease().lease_type === 'vacation_rental');
  readonly ownersChanged = computed(() => ownersDiffer(this.#newOwners(), this.#lease().property?.owners ?? []));
  readonly firstStepFaults = computed((): Fault[] => firstStepFaults(this.#lease(), this.#newOwners(), this.today()));
  readonly pjBankAccountType = inject(AgencyIntegrations).pjBankAccountType;

  today(): Day {
    return this.#dates.today();
  }

  open(lease: Lease): void {
    this.#lease.set(lease);
    this.#opened.set(lease);
    this.known.set(lease);
    this.#newOwners.set(lease.property?.owners ?? []);
  }

  /** What somebody has typed or chosen. */
  change(changes: LeaseChange): void {
    this.follow(changes);
    this.#edited.set(true);
  }

  /** What follows by itself, from a rule or from the server: nobody is asked about it on leaving. */
  follow(changes: LeaseChange): void {
    this.#lease.update((lease) => ({ ...lease, ...(typeof changes === 'function' ? changes(lease) : changes) }));
  }

  /** What the server has decided, and so knows. */
  take(stored: Partial<Lease>): void {
    this.follow(stored);
    this.known.update((known) => ({ ...known, ...stored }));
  }

  /** Beneficiaries that were just the owners stay the owners. */
  setOwners(owners: LeaseOwner[]): void {
    const before = this.#newOwners();
    this.#newOwners.set(owners);
    this.change(({ beneficiaries }) => ({ beneficiaries: followOwners(beneficiaries, before, owners) }));
  }

  /** The server has all that is on screen, and the wizard stays open. New owners may have made it another lease. */
  markSaved({ db_id, code, has_invoice, in_progress, initial_value, property }: Lease): void {
    this.take({ db_id, code, has_invoice, in_progress, initial_value, property });
    this.#newOwners.set(property?.owners ?? []);
    this.#edited.set(false);
  }
}
