import { computed, inject, Injectable, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import type { RentalParameters } from '#core/agency/agency-parameters';
import { Dates } from '#core/dates/dates.service';
import type { Day } from '#core/dates/day';
import { editedOver } from '#core/utils/edited-over';
import { pick } from '#core/utils/pick';
import { AgencyIntegrations } from '#integrations/agency-integrations.service';
import { fillLease, type Lease, type LeaseBeneficiary, type LeaseOwner } from '../lease';
import { LeaseState } from '../lease-enums';
import type { LeaseInsurance } from '../lease-guarantee';
import { isKept } from '../inputs/items/item-rules';
import type { Fault } from '../inputs/faults';
import { createLeaseItemForNewInsurances } from './charges/lease-items';
import { followOwners, ownersDiffer } from './management/beneficiaries';
import type { EditWithOwners } from './over-latest';
import { firstStepFaults, withholdingApplies } from './terms/first-step-faults';
import { isStayBilled } from './terms/lease-term';

export type LeaseChange = Partial<Lease> | ((lease: Lease) => Partial<Lease>);

/** The lease that the wizard edits. All steps read it from here and write each change back at once. */
@Injectable()
export class LeaseDraft {
  readonly #dates = inject(Dates);
  readonly #lease = signal(fillLease());
  readonly #opened = signal(this.#lease());
  readonly #newOwners = signal<LeaseOwner[]>([]);
  /** The owners and beneficiaries before the change of owners, and the beneficiaries after it. */
  #followed?: { owners: LeaseOwner[]; payees: LeaseBeneficiary[]; after: LeaseBeneficiary[] };
  readonly #edited = signal(false);
  /** Withholding was switched on for the present parties, or the user has decided about it. */
  #withholds = false;

  readonly lease = this.#lease.asReadonly();
  /** The lease as it was when the wizard opened. */
  readonly opened = this.#opened.asReadonly();
  /** For the wizard frame, which shows a refusal by the server until the lease changes. */
  readonly fields = form(this.#lease);
  /** The owners that the user has chosen. `property.owners` keeps the stored ones until the lease is saved. */
  readonly newOwners = this.#newOwners.asReadonly();
  /** The lease as the server has it. An edit sends only what differs from this. */
  readonly known = signal(this.#lease());
  readonly rentalParams = signal<Partial<RentalParameters>>({});
  /** The agency doesn't number its leases automatically, so the user types the code. */
  readonly typesCode = signal(false);

  /** There are unsaved changes by the user. */
  readonly changed = this.#edited.asReadonly();
  /** The lease wasn't stored when the wizard opened. Stays true after `saveAndStay`. */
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
    // Nobody has seen the steps of a lease that was made online.
    const isSeen = !!lease.db_id && !(lease.source === 'digital_real_estate' && lease.status === 'in_progress');
    this.#withholds = isSeen && withholdingApplies(lease, this.#newOwners());
  }

  /**
   * Applies what follows from the first step: charges for new insurances, and the tax that a company withholds. Call it
   * whenever the user leaves that step or saves.
   */
  completeFirstStep(): void {
    // A last day that was entered before the user took "canceled" back would be proposed when the tenant really leaves.
    if (this.#lease().status !== 'canceled') this.follow({ termination: this.known().termination });
    if (!isStayBilled(this.#lease())) this.follow((lease) => createLeaseItemForNewInsurances(lease, this.today()));
    const withholds = withholdingApplies(this.#lease(), this.#newOwners());
    // Switch withholding on only once: the user may have switched it off.
    if (withholds && !this.#withholds) this.follow({ irrf: true });
    if (this.isVacationRental()) this.follow({ irrf: false });
    this.#withholds = withholds;
  }

  /** Applies a change by the user. The wizard then asks before it closes. */
  change(changes: LeaseChange): void {
    this.follow(changes);
    this.#edited.set(true);
  }

  /** Applies a change by a rule or the server, which the user need not confirm on closing. */
  follow(changes: LeaseChange): void {
    this.#lease.update((lease) => ({ ...lease, ...(typeof changes === 'function' ? changes(lease) : changes) }));
  }

  /** Applies values that the server has already stored. */
  take(stored: Partial<Lease>): void {
    this.follow(stored);
    this.known.update((known) => ({ ...known, ...stored }));
  }

  /** Merges lists that a request of the wizard has changed on the server with the user's own edits. */
  takeLists(stored: Lease, names: readonly ('insurances' | 'items')[]): void {
    const [known, latest] = [pick(this.known(), names), pick(stored, names)];
    this.follow((lease) => editedOver(pick(lease, names), known, latest));
    this.known.update((before) => ({ ...before, ...latest }));
  }

  /**
   * Updates the beneficiaries too. They follow from the owners before the user's first change, because owners are
   * removed and added one by one.
   */
  setOwners(owners: LeaseOwner[]): void {
    const { beneficiaries } = this.#lease();
    if (beneficiaries !== this.#followed?.after)
      this.#followed = { owners: this.#newOwners(), payees: beneficiaries, after: beneficiaries };
    const { owners: before, payees } = this.#followed;
    this.#followed.after = followOwners(payees, before, owners);
    this.#newOwners.set(owners);
    this.change({ beneficiaries: this.#followed.after });
  }

  /** Shows payees and owners that a colleague has changed too, so that the user can correct their shares. */
  merge({ beneficiaries, property }: Lease, { edit, owners }: EditWithOwners): void {
    this.take({ beneficiaries });
    if (edit.beneficiaries) this.follow({ beneficiaries: edit.beneficiaries });
    if (!owners || edit.property) return;
    this.take({ property });
    this.#newOwners.set(owners);
  }

  /** Call after a save that keeps the wizard open. The keys may be new: a change of owners can create a new lease. */
  markSaved({ db_id, code, has_invoice, in_progress, initial_value, property }: Lease): void {
    this.take({ db_id, code, has_invoice, in_progress, initial_value, property });
    // The server doesn't store these marks, which would look like changes by a colleague.
    const unmarked = ({ action: _, item_created: __, ...insurance }: LeaseInsurance): LeaseInsurance => insurance;
    this.take({ insurances: this.#lease().insurances.map((one) => (isKept(one) ? unmarked(one) : one)) });
    this.#newOwners.set(property?.owners ?? []);
    this.#edited.set(false);
  }
}
