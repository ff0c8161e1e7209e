/*
 * Runs the orders to the partners for fire insurance, surety bonds and CredPago. The three public
 * hire methods describe their order as a `Hire` and hand it to `#hire`, which checks the lease,
 * the partner's activation and the user's consent, saves the lease, and then calls `#send`. After
 * a success the lease is read back, so that the draft holds what the partner's hire added. `#busy`
 * lets one hire run at a time in an instance. `stored` and `save` also serve callers that just
 * need a saved lease.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { Dialogs, type DialogText } from '#core/dialogs/dialogs.service';
import { TextsService } from '#core/language/texts.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { RequestError } from '#core/requests/request-error';
import { ownerAsParty } from '../inputs/parties/parties';
import { PartyContacts } from '../inputs/parties/party-contacts.service';
import type { Lease } from '../lease';
import { LeaseService } from '../lease.service';
import { ChargesCheck } from '../wizard/charges/charges-check.service';
import { type LeaseChange, LeaseDraft } from '../wizard/lease-draft.service';
import { LeaseSaver } from '../wizard/lease-saver.service';
import { managementFaults } from '../wizard/management/fees';
import { firstStepFaults } from '../wizard/terms/first-step-faults';
import { guaranteeFaults } from './guarantee-faults';
import { setupValue } from './guarantee-rules';
import { insuranceHire, payerOf } from './insurance/insurance-rules';
import { PartnerRefusals, type RequiredData, requiredData } from './partner-refusals';
import { type GuaranteePartner, Partners } from './partners.service';

/**
 * `T` is the partner's reply, which ties `send` to `follow`.
 */
interface Hire<T> {
  partner: GuaranteePartner;
  /**
   * Shown before anything is saved or sent; a refusal ends the hire.
   */
  question: DialogText;
  /** Gets the lease as it was just saved. */
  send: (lease: Lease) => Observable<T>;
  /** What follows from the reply, also if the services don't store it in the lease. */
  follow?: (reply: T) => LeaseChange;
  /**
   * Translation key of the notice after a success. `#send` also uses it to pick how long the
   * notice stays.
   */
  done: string;
  /**
   * Tells the user about the failure. Its result is awaited, so forms that it opens keep the hire
   * busy until they close.
   */
  refused: (error: unknown) => unknown;
}

/**
 * The one required field that is kept in the guarantee's details instead of with the contact, so
 * it needs another form.
 */
const MOTHER = 'tenant_mother_name';
const CHARGED = 'charged-confirmation-alert';

/** Hires insurances and guarantees at the partners. Each hire is confirmed by the user; saving a lease never hires. */
@Injectable()
export class LeaseHiring {
  readonly #draft = inject(LeaseDraft);
  readonly #saver = inject(LeaseSaver);
  readonly #charges = inject(ChargesCheck);
  readonly #leases = inject(LeaseService);
  readonly #partners = inject(Partners);
  readonly #refusals = inject(PartnerRefusals);
  readonly #people = inject(PartyContacts);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #locale = inject(TextsService).locale;
  readonly #screen = inject(Screen);
  /**
   * A plain field rather than a signal, because no view depends on it.
   */
  #busy = false;

  /** Saves a new lease. Resolves with whether the lease is stored. */
  async stored(): Promise<boolean> {
    // A `db_id` is enough: changes that aren't saved yet stay unsaved here.
    return !!this.#draft.lease().db_id || this.save();
  }

  /** Saves without closing the wizard. */
  async save(hires = false): Promise<boolean> {
    if (!this.#passesChecks()) return false;
    // Read before saving, because a stored lease has a `db_id` and would no longer count as new.
    const isFirst = !this.#draft.lease().db_id;
    // `hires` tells the saver that an order follows. It is true only when `#hire` calls.
    const saved = await this.#dialogs.during(this.#saver.saveAndStay(hires));
    if (saved && isFirst) this.#notices.show('lease_saved_ready_to_hire_insurance', { duration: 8000 });
    return !!saved;
  }

  /**
   * After the hire, `follow` turns off the due date notice for the insurance in the draft and
   * leaves the other notification settings as they are.
   */
  hireInsurance(place: number): Promise<void> {
    return this.#hire({
      partner: 'migraSeguros',
      question: { title: 'confirm_contracting_fire_insurance', message: 'hire_insurance_consequence' },
      // `insuranceHire` gets the lease that `#send` reads after the save, so its `db_id` is there.
      send: (lease) => this.#leases.contractInsurance(insuranceHire(lease, place)),
      follow:
        () =>
        ({ notification }) => ({ notification: { ...notification, send_insurance_closeduedate_to_tenant: false } }),
      done: 'contracted_fire_insurance',
      refused: (error) => this.#refusals.tell('fireHire', error),
    });
  }

  /** `editHiringData` opens the form for tenant data that the lease itself stores. */
  hireBond(editHiringData: () => Promise<void>): Promise<void> {
    return this.#hire({
      partner: 'migraSeguros',
      question: { title: 'confirm_contracting_surety_bond', message: 'hire_insurance_consequence' },
      // The terms come from the stored guarantee details, so the order carries the offer that was
      // saved and not a fresh quote.
      send: ({ db_id, property, guarantee: { start_at, end_at, details } }) =>
        this.#leases.contractGuarantee({
          lease_id: db_id!,
          insurance_type: 'bail_insurance',
          property_type: property?.property_type,
          safe_start_at: start_at,
          safe_end_at: end_at,
          id: details.id,
          payment_condition: details.payment_condition,
          insurance_value: details.value,
          insurance_recurrent_value: details.recurrent_value,
          insurance_recurrent_total: details.recurrent_total,
          tenant_mother_name: details.tenant_mother_name,
        }),
      done: 'contracted_surety_bond',
      // If the message names missing personal data, the user gets the forms to fill it in. Any
      // other refusal is just explained.
      refused: (error) => {
        const missing = requiredData(RequestError.from(error).message);
        return missing ? this.#showAlertRequiredData(missing, editHiringData) : this.#refusals.tell('bondHire', error);
      },
    });
  }

  hireCredPago(): Promise<void> {
    return this.#hire({
      partner: 'credPago',
      question: { title: 'confirm_contracting_surety_bond', message: 'hire_credpago_consequence' },
      // The description falls back to the general one only if `guarantee_description` is null or
      // undefined; an empty text is sent as it is.
      send: ({ db_id, value, guarantee: { details } }) =>
        this.#leases.contractCredPago({
          lease_id: db_id!,
          insurance_type: 'credpago',
          lease_value: value,
          condominium_value: details.condominium_value,
          other_taxes: details.other_taxes,
          guarantee_description: details.guarantee_description ?? details.description,
          guarantee_installment: details.guarantee_installment,
          setup_value: setupValue(details),
          setup_installment: details.setup_installment,
        }),
      // The reply's `property_id` goes into the guarantee's details. A reply without one changes
      // nothing.
      follow:
        ({ property_id }) =>
        ({ guarantee }) =>
          property_id ? { guarantee: { ...guarantee, details: { ...guarantee.details, property_id } } } : {},
      done: 'credpago_surety_bond_analysis',
      refused: (error) => this.#refusals.tell('credPago', error),
    });
  }

  async #hire<T>(hire: Hire<T>): Promise<void> {
    // The first check spares the user a question about a lease that can't be saved. `save` checks
    // again, as the draft may change while the dialogs are open.
    if (this.#busy || !this.#passesChecks()) return;
    // Set before the first `await`, so a second click can't start another order in between.
    this.#busy = true;
    try {
      if (!(await this.#partners.activated(hire.partner))) return;
      if (!(await this.#dialogs.confirm({ ...hire.question, style: CHARGED }))) return;
      // The order refers to the stored lease, so nothing is sent if the save fails.
      if (await this.save(true)) await this.#send(hire);
    } finally {
      // Runs on the early returns and on errors too; otherwise one declined question would block
      // further hires.
      this.#busy = false;
    }
  }

  async #send<T>({ send, follow, done, refused }: Hire<T>): Promise<void> {
    let reply: T;
    try {
      // Reads the draft only now, after the save. `firstValueFrom` also rejects if the request
      // ends without a reply, which then counts as an error.
      reply = await this.#dialogs.during(firstValueFrom(send(this.#draft.lease())));
    } catch (error) {
      // Without a clear refusal the partner may have hired it all the same.
      const { status } = RequestError.from(error);
      // A 422 is a clear refusal and goes straight to `refused`. A 503, or no status at all after
      // a lost connection, loads the lease first, so that a policy hired in spite of the error
      // isn't missed.
      if (!status || status >= 500) await this.#readBack();
      await refused(error);
      return;
    }
    this.#notices.show(done, { duration: done === 'contracted_surety_bond' ? 7000 : 5000 });
    await this.#readBack();
    // Comes after the read, so that the reply's changes are made to the lease just loaded and
    // aren't overwritten by it.
    if (follow) this.#draft.follow(follow(reply));
  }

  /**
   * Loads the hired policy into the draft. If that fails and the user gives up, the wizard closes, because its next save
   * would erase the policy.
   */
  async #readBack(): Promise<void> {
    // Repeats until the read succeeds or the user chooses to close. There is no limit on the
    // attempts.
    while (!(await this.#dialogs.during(this.#saver.readHired())))
      if (!(await this.#dialogs.confirm({ title: 'hired_not_read', yes: 'try_again', no: 'close' })))
        return this.#screen.close();
  }

  /** Checks all steps before a save. A new lease may still lack its guarantee. */
  #passesChecks(): boolean {
    const lease = this.#draft.lease();
    // The order matters, because just the first fault is shown: those of the first step, with the
    // guarantee's passed in, come before those of the management fees.
    const faults = [
      ...firstStepFaults(
        lease,
        this.#draft.newOwners(),
        this.#draft.today(),
        this.#draft.isNew() ? [] : guaranteeFaults(lease),
      ),
      ...managementFaults(lease),
    ];
    // Problems with the charges are looked up only if the steps have no fault.
    const problem = faults[0]?.message ?? this.#charges.problem();
    if (problem) this.#notices.error(problem, { duration: 5000 });
    return !problem;
  }

  /**
   * Lists the missing fields and, if the user agrees, opens the forms for them one after the
   * other. The order isn't sent again afterwards; the user has to start it anew.
   */
  async #showAlertRequiredData({ of, fields }: RequiredData, editHiringData: () => Promise<void>): Promise<void> {
    // Joins the names as the user's language does, with its own commas and word for "and".
    const names = new Intl.ListFormat(this.#locale()).format(fields.map((field) => this.#texts.translateKnown(field)));
    const [before, after] = ([of, 'confirmation'] as const).map((part) =>
      this.#texts.getTranslation(`error_hiring_required_fields_${part}`),
    );
    const message = `${before} ${names}. ${after}`;
    if (!(await this.#dialogs.confirm({ title: 'attention_with_exclamation', message, style: CHARGED }))) return;
    const lease = this.#draft.lease();
    // For a tenant this is the payer, the same person that `insuranceRequest` uses. Otherwise it
    // is the first owner, or undefined if the lease has no property.
    const party = of === 'tenant' ? payerOf(lease) : lease.property?.owners.map(ownerAsParty)[0];
    // Skipped if the mother's name is all that is missing, since the contact form isn't where it
    // is kept. If a phone number were missing too, both forms would open, this one first.
    if (party && fields.some((field) => field !== MOTHER)) await this.#people.complete(party, '');
    if (fields.includes(MOTHER)) await editHiringData();
  }
}
