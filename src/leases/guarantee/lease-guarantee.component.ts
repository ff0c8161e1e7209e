/*
 * Edits the guarantee of the lease: the user picks a kind, then its sponsors and details, and
 * `GuaranteeDraft` takes the changes. Most of the view is computed from the draft, while blank
 * sponsor rows and the guarantees of kinds left behind live only in this component. Switching
 * kinds is the central path: it saves what was filled in, restores or begins the other kind, and
 * for the two partner kinds then looks up the partner as sponsor. That lookup is asynchronous, so
 * its result is applied only if the kind is still chosen.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { ContactLink } from '#contacts/contact';
import { LinksComponent } from '#contacts/inputs/links.component';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { isValidDbId } from '#properties/property';
import { DayFieldComponent } from '#widgets/dates/day-field.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { InputValueCurrencyComponent } from '#widgets/fields/input-value-currency.component';
import { type Choice, ChoiceFieldComponent } from '#widgets/forms/choice-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { AnalysisRights } from '../analysis/analysis-rights';
import { errorsByField } from '../inputs/faults';
import { type GuaranteeType, guaranteeTypes } from '../lease-enums';
import type { LeaseGuarantee } from '../lease-guarantee';
import { LeaseDraft } from '../wizard/lease-draft.service';
import { BondQuote } from './bond-quote.service';
import { CredPagoFieldsComponent } from './credpago-fields.component';
import { GuaranteeDraft } from './guarantee-draft.service';
import { guaranteeFaults, sponsorLabel } from './guarantee-faults';
import { isHiredBond, latestOwn, resumed, withKind } from './guarantee-rules';
import { LeaseHiring } from './lease-hiring.service';
import { type Named, Partners, toSponsor } from './partners.service';
import { PortoBondComponent } from './porto-bond.component';

/** The entries of partners, which have a picture. */
const PARTNERS: Partial<Record<GuaranteeType, Omit<Choice, 'reference'>>> = {
  migra_surety_bond: { name: 'surety_bond_by', image: './assets/images/migra-seguros.svg' },
  credpago: { name: '', type: 'guarantee_type_credpago', image: './assets/images/credpago.png' },
};

/** The guarantee for the rent: its kind, period, sponsors and the fields of that kind. */
@Component({
  selector: 'lease-guarantee',
  imports: [
    ChoiceFieldComponent,
    CredPagoFieldsComponent,
    FormSectionComponent,
    DayFieldComponent,
    InputFieldComponent,
    InputTextareaComponent,
    InputValueCurrencyComponent,
    LinksComponent,
    PortoBondComponent,
    TranslatePipe,
  ],
  providers: [BondQuote, GuaranteeDraft, LeaseHiring],
  templateUrl: './lease-guarantee.component.html',
  styleUrl: '../inputs/blocks.css',
  styles: 'links { flex: 1 }',
})
export class LeaseGuaranteeComponent {
  protected readonly edits = inject(GuaranteeDraft);
  readonly #draft = inject(LeaseDraft);
  readonly #quote = inject(BondQuote);
  readonly #hiring = inject(LeaseHiring);
  readonly #partners = inject(Partners);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  /** The guarantees of other kinds that the user has filled in, restored when the user goes back to that kind. */
  readonly #previous = new Map<string, LeaseGuarantee>();
  /**
   * Result of the last `latestOwn` call, passed back in at the next switch. It stays undefined
   * until the first switch.
   */
  #latestOwn?: LeaseGuarantee | undefined;

  /**
   * A kind with an entry in `PARTNERS` takes its name and picture from there. The others get a
   * translation key made from the kind, such as `guarantee_type_guarantor`.
   */
  protected readonly kinds = guaranteeTypes.map((reference) => ({
    ...(PARTNERS[reference] ?? { name: `guarantee_type_${reference}` }),
    reference,
  }));
  protected readonly analyses = inject(AnalysisRights);
  protected readonly guarantee = this.edits.guarantee;
  protected readonly hired = computed(() => isHiredBond(this.guarantee()));
  protected readonly sponsorLabel = computed(() => sponsorLabel(this.guarantee().guarantee_type));
  /** Rows for guarantors that the user has yet to choose. */
  readonly #emptyRows = signal(0);
  /**
   * The chosen sponsors come first, then the blank rows. `removeSponsor` depends on this order, as
   * it tells the two apart by index alone.
   */
  protected readonly sponsorRows = computed((): ContactLink[][] => {
    const { sponsors } = this.guarantee();
    // Without sponsors there is at least one blank row, even if the counter is 0, so that the user
    // has somewhere to choose.
    const empty = Math.max(this.#emptyRows(), sponsors.length ? 0 : 1);
    return [...sponsors.map((sponsor) => [sponsor]), ...Array.from({ length: empty }, () => [])];
  });
  /** A lease in progress may still be incomplete. */
  protected readonly required = computed(() => this.#draft.lease().status !== 'in_progress');
  /**
   * Recomputed from the whole lease at each change of the draft, not just from the guarantee.
   */
  protected readonly errors = computed(() => errorsByField(guaranteeFaults(this.#draft.lease())));

  protected async setKind(kind: GuaranteeType | ''): Promise<void> {
    const before = this.guarantee();
    // Choosing the current kind again must not reset its fields.
    if (!kind || kind === before.guarantee_type) return;
    // This has to happen before the draft changes, or the user's entries for the old kind would be
    // lost.
    this.#previous.set(before.guarantee_type, before);
    this.#emptyRows.set(0);
    // Runs at each switch, because the guarantee being left may be the newest one that counts for
    // `latestOwn`.
    this.#latestOwn = latestOwn(before, this.#latestOwn);
    const previous = this.#previous.get(kind);
    const guarantee = this.#latestOwn ?? before;
    // The new kind starts from the lease with `latestOwn`'s guarantee in place of the current one,
    // or with the current one if there is none.
    const begun = withKind(
      { ...this.#draft.lease(), guarantee },
      kind,
      this.#draft.rentalParams(),
      this.#draft.today(),
    );
    // A kind visited earlier is resumed from its saved entries, combined with the fresh start and
    // the base guarantee. A first visit uses the fresh start as it is.
    this.edits.change(previous ? resumed(previous, begun, guarantee) : begun);
    if (kind !== 'migra_surety_bond' && kind !== 'credpago') return;
    // Reads the draft again at each call, as the user may choose another kind while the requests
    // below are pending.
    const isChosen = (): boolean => this.guarantee().guarantee_type === kind;
    const firm = await this.#partners.sponsor(kind === 'credpago' ? 'credPago' : 'migraSeguros');
    // A sponsor that is already there, for example from a resumed guarantee, isn't replaced by the
    // partner.
    if (firm && isChosen() && !this.guarantee().sponsors.length) this.edits.change({ sponsors: [firm] });
    // The quote comes after the sponsor is set, and also runs if no partner was found.
    if (kind === 'migra_surety_bond' && isChosen()) await this.#quote.calculateGuarantee();
  }

  protected sponsorSelected(contact: Named): void {
    const { sponsors, guarantee_type } = this.guarantee();
    // A guarantor joins the others. Choosing one with the same `db_id` again moves it to the end
    // instead of adding it twice. For the other kinds the new contact replaces the previous
    // sponsor.
    const others = guarantee_type === 'guarantor' ? sponsors.filter(({ db_id }) => db_id !== contact.db_id) : [];
    const isKnown = isValidDbId(contact.db_id);
    if (!isKnown) this.#notices.error('contact_not_uploaded_yet');
    // A contact without a valid id is refused. The draft still gets a change, with the same
    // sponsors in a new array.
    this.edits.change({ sponsors: isKnown ? [...others, toSponsor(contact)] : [...sponsors] });
    // The chosen contact now has its own row, so one blank row has served its purpose. After a
    // refusal it stays.
    if (isKnown) this.#removeEmptyRow();
  }

  protected addSponsor(): void {
    // With no sponsors and a counter of 0, one blank row already shows, so a counter of 1 would
    // look the same. Going to 2 makes a second row appear. In the other cases one more is enough.
    this.#emptyRows.update((count) => count + (this.guarantee().sponsors.length || count ? 1 : 2));
  }

  protected removeSponsor(index: number): void {
    const { sponsors } = this.guarantee();
    // An index past the sponsors is a blank row. With 2 sponsors, index 1 removes the second
    // sponsor and index 2 lowers the counter.
    if (index < sponsors.length) this.edits.change({ sponsors: sponsors.toSpliced(index, 1) });
    else this.#removeEmptyRow();
  }

  #removeEmptyRow(): void {
    // Stops at 0, since a choice in the row that shows by default also ends up here.
    this.#emptyRows.update((count) => Math.max(count - 1, 0));
  }

  protected async openAnalysis(): Promise<void> {
    // The analysis needs the lease's code, so a new lease is saved first. If that fails, the form
    // stays closed.
    if (!(await this.#hiring.stored())) return;
    await this.#navigation.openModal(
      'AnalysisFinancingFormComponent',
      { leaseCode: this.#draft.lease().code! },
      LARGE_FORM,
    );
  }
}
