/*
 * Quotes a guarantee for a deal that has no lease yet, either a surety bond or the guarantee
 * firm's plans. The form's values are in `asked`; `change` edits them and drops results that no
 * longer fit, and `calculateGuarantee` checks them, makes sure the integration is on and sends the
 * request. Requests go through `#ask`, which fills `offers` or `refusal` and scrolls to the
 * result. For the guarantee firm there are two steps: plans, which need just the rent and its
 * charges, and the analysis of the tenant, which also gives a rating. A rating that asks for
 * manual analysis leads to the suggestion to create the lease.
 */
import {
  afterNextRender,
  Component,
  computed,
  type ElementRef,
  inject,
  Injector,
  input,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { type Contact, contactName } from '#contacts/contact';
import { Dates } from '#core/dates/dates.service';
import { lastDayOf } from '#core/dates/day';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { queryPair } from '#core/requests/query-text';
import { agreementRights } from '#core/user/agreement-rights';
import { differ } from '#core/utils/differ';
import { PropertyReserveService } from '#deals/property-reserve.service';
import type { Property } from '#properties/property';
import { DayFieldComponent } from '#widgets/dates/day-field.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputValueCurrencyComponent } from '#widgets/fields/input-value-currency.component';
import { ChoiceFieldComponent } from '#widgets/forms/choice-field.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { LatestAnswer } from '#core/requests/latest-answer';
import type { LeaseGuaranteeDetails } from '../../lease-guarantee';
import { LeaseService } from '../../lease.service';
import { additionalValue } from '../guarantee-rules';
import { bondOffer, type Offer, OfferChoiceComponent, planOffer } from '../offer-choice.component';
import { PartnerRefusals } from '../partner-refusals';
import { type GuaranteePartner, Partners } from '../partners.service';
import {
  analysisRequest,
  bondQuotation,
  plansRequest,
  type Quotation,
  quotationFault,
  reserveForLease,
} from './quotation';

/**
 * Both fields are optional: a missing zip code becomes an empty form field that the user can fill
 * in.
 */
export type QuotedProperty = Partial<Pick<Property, 'fields' | 'zipcode'>>;

/**
 * Compared with the firm's own message and not shown, so it must keep the wording of that message
 * and must not be translated.
 */
const MANUAL_ANALYSIS = 'Será necessária uma análise manual';

/** Asks what a guarantee would cost the tenant of a deal, and how the guarantee firm rates the tenant. */
@Component({
  selector: 'guarantee-quotation',
  imports: [
    ChoiceFieldComponent,
    FormFrameComponent,
    FormSectionComponent,
    DayFieldComponent,
    InputFieldComponent,
    InputValueCurrencyComponent,
    OfferChoiceComponent,
    TranslatePipe,
  ],
  templateUrl: './guarantee-quotation.component.html',
  styleUrls: ['../partner.css', '../modal.css'],
})
export class GuaranteeQuotationComponent {
  readonly partner = input.required<GuaranteePartner>();
  readonly item = input<LeaseGuaranteeDetails>();
  readonly property = input<QuotedProperty>();
  readonly tenant = input<Contact>();
  readonly dealId = input.required<string>();

  readonly #leases = inject(LeaseService);
  readonly #reserves = inject(PropertyReserveService);
  readonly #partners = inject(Partners);
  readonly #refusals = inject(PartnerRefusals);
  readonly #dialogs = inject(Dialogs);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #injector = inject(Injector);
  readonly #mayWriteAgreements = agreementRights().write;
  readonly #today = inject(Dates).today();
  private readonly result = viewChild.required<ElementRef<HTMLElement>>('result');

  /**
   * Shared by the plans, the analysis and the bond quote, so that they don't compete for the same
   * list of offers.
   */
  protected readonly answer = new LatestAnswer();
  protected readonly propertyTypes = ['residential', 'commercial', 'university_housing'] as const;
  protected readonly isCredPago = computed(() => this.partner() === 'credPago');
  /**
   * Starts from the inputs and can then be edited. If an input it reads changes, it is computed
   * afresh and the user's edits are lost. A rent that is missing or not a number becomes 0, which
   * counts as not entered. The default end of the period depends on the partner.
   */
  protected readonly asked = linkedSignal((): Quotation => ({
    leaseValue: Number(this.item()?.['lease_value']) || 0,
    tenantDocument: String(this.item()?.['tenant_document'] ?? ''),
    startContract: this.#today,
    endContract: lastDayOf(this.#today, this.isCredPago() ? 12 : 30),
    zipcode: this.property()?.zipcode ?? '',
    tenantName: contactName(this.tenant() ?? {}),
    studentName: '',
    propertyType: 'residential',
    condominium: additionalValue(this.property(), 'condominium'),
    otherTaxes: 0,
  }));
  protected readonly offers = signal<readonly Offer[]>([]);
  /**
   * Each new list selects its first offer again; an empty list leaves nothing chosen.
   */
  protected readonly chosen = linkedSignal(() => this.offers()[0]?.key);
  /** The firm's rating of the tenant, and why a request was refused; both for display. */
  protected readonly verdict = signal('');
  protected readonly refusal = signal('');

  constructor() {
    // Required inputs such as `partner` can't be read yet while the constructor runs, so this
    // waits for the first render.
    afterNextRender(async () => {
      // The order matters: `activated` may open a question, so it comes last and is skipped for
      // the other partner or without a rent.
      if (!this.isCredPago() || !this.asked().leaseValue || !(await this.#partners.activated('credPago'))) return;
      this.#askPlans();
    });
  }

  /**
   * Removes the rating and the offers, which were for the previous values. CredPago's plans depend only on the rent and its
   * charges.
   */
  protected change(changes: Partial<Quotation>): void {
    const before = this.asked();
    const asked = { ...before, ...changes };
    this.asked.set(asked);
    // For the guarantee firm, a new tenant name leaves the plans request equal, so the offers stay
    // and just the rating goes. A rent changed from 1500 to 1600 makes the requests differ and
    // clears both. For the bond, any change clears the offers.
    this.#forget(this.isCredPago() && !differ(plansRequest(asked), plansRequest(before)));
  }

  protected async calculateGuarantee(): Promise<void> {
    // Taken once, before the wait for the integration, so that the bond quote and the analysis
    // send the same values that were checked.
    const asked = this.asked();
    // Plans already shown stay visible until the analysis replaces them; bond offers are cleared
    // at once.
    this.#forget(this.isCredPago());
    const fault = quotationFault(this.partner(), asked);
    // Checked before the integration, so nobody is asked to switch it on for a quotation that
    // can't be sent.
    if (fault) return this.#notices.error(fault);
    const state = await this.#partners.activated(this.partner());
    if (!state) return;
    if (!this.isCredPago())
      return this.#ask(this.#leases.calculateGuarantee(bondQuotation(asked, this.dealId())), (quote) =>
        this.offers.set(quote.payment_options.map(bondOffer)),
      );
    // Show the prices before the tenant is analyzed.
    if (state === 'switched_on') return this.#askPlans();
    const analysis = this.#leases.calculateCredPagoGuarantee(analysisRequest(asked, this.dealId(), this.tenant()));
    this.#ask(analysis, ({ options, message }) => {
      this.offers.set(options.map(planOffer));
      // Has to be set before `needsDocuments` is called below, since that reads the rating from
      // this signal.
      this.verdict.set(message);
      if (message) this.#notices.show(message, { duration: 8000 });
      // Not awaited, so the answer is shown and scrolled to while the question is open.
      if (this.needsDocuments()) void this.#suggestLease();
    });
  }

  protected needsDocuments(): boolean {
    return this.verdict().includes(MANUAL_ANALYSIS);
  }

  #forget(keepsOffers: boolean): void {
    for (const text of [this.verdict, this.refusal]) text.set('');
    if (keepsOffers) return;
    // Canceled before the list is emptied, so that an answer for the old values doesn't fill it
    // again.
    this.answer.cancel();
    this.offers.set([]);
  }

  /**
   * Uses the same service call as the analysis, but without the tenant's data. The message in the
   * answer is ignored, so the rating stays empty.
   */
  #askPlans(): void {
    const plans = this.#leases.calculateCredPagoGuarantee(plansRequest(this.asked()));
    this.#ask(plans, ({ options }) => this.offers.set(options.map(planOffer)));
  }

  #ask<T>(request: Observable<T>, take: (answer: T) => void): void {
    // The result has to be rendered before it can be scrolled to. The injector is passed because
    // this runs when an answer comes, outside of an injection context. With 'nearest', a result
    // that is already in view doesn't move.
    const show = (): unknown =>
      afterNextRender(() => this.result().nativeElement.scrollIntoView({ block: 'nearest' }), {
        injector: this.#injector,
      });
    // Success and failure both end in `show`. On failure, `tell` displays a notice and returns its
    // text, which also stays in the form as `refusal`.
    this.answer.ask({
      ask: () => request,
      take: (answer) => [take(answer), show()],
      fail: (error) => [
        this.refusal.set(this.#refusals.tell(this.isCredPago() ? 'credPago' : 'bondQuote', error)),
        show(),
      ],
    });
  }

  /** If the firm wants documents, suggests creating the lease: it accepts them only for a stored one. */
  async #suggestLease(): Promise<void> {
    const question = { title: 'create_lease_suggestion', message: this.verdict() };
    // The right to write agreements and the tenant are checked first, so the user isn't asked
    // about a lease that can't be started from here.
    if (!this.#mayWriteAgreements() || !this.tenant() || !(await this.#dialogs.confirm(question))) return;
    try {
      const reading = firstValueFrom(this.#reserves.getReserveList(queryPair('deal_id', this.dealId())));
      // Without a reserve this is undefined, and the lease is started without one.
      const propertyReserve = reserveForLease(await this.#dialogs.during(reading));
      const start = { dealValue: this.asked().leaseValue, dealContact: this.tenant(), propertyReserve };
      // The new page opens only if `makeRoom` agrees; otherwise the quotation stays as it is. The
      // push isn't awaited, so a later rejection of it doesn't reach the catch below.
      if (await this.#navigation.makeRoom()) void this.#navigation.push('leases-page', start);
    } catch {
      this.#notices.error('reserve_error_list');
    }
  }
}
