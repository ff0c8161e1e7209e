import { Component, computed, inject, input, model, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { PropertiesService } from '#properties/properties.service';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { apportionmentTotal, baseOf, ownCommission, withBase, withEntry } from '../../commission-amounts';
import { commissionModes, type Deal, type DealCommission } from '../../deal';
import type { PropertyReserve } from '../../property-reserve';
import { CommissionEntryComponent } from './commission-entry.component';
import { commissionsOfLinks, getPropertyProposal, newCommission } from './commission-split';
import { isPresent } from '../entries';

/** The statement of all parts, the agency's receipt ("total"), or the receipt for one part. */
export type CommissionReport = 'statement' | 'total' | DealCommission;

/** Splits a deal's commission. */
@Component({
  selector: 'deal-commission',
  imports: [
    CommissionEntryComponent,
    FormSectionComponent,
    SelectFieldComponent,
    SwitchFieldComponent,
    TranslatePipe,
    ValueFormatPipe,
  ],
  templateUrl: './deal-commission.component.html',
  styleUrls: ['../../inputs/field-rows.css', './deal-commission.component.css'],
  host: { id: 'deal-commission' },
})
export class DealCommissionComponent {
  readonly deal = model.required<Deal>();
  readonly propertyReserves = input<readonly PropertyReserve[]>();
  readonly blockCommission = input(false);
  /** Emits the report to open. The form opens it, because the deal must be saved first. */
  readonly reportAsked = output<CommissionReport>();

  readonly #dialogs = inject(Dialogs);
  readonly #texts = inject(TranslateUtils);
  readonly #properties = inject(PropertiesService);
  readonly #attention = `${this.#texts.getTranslation('attention')}!`;
  #askedForContacts = false;

  protected readonly modes = commissionModes.map((name) => ({ name }));
  protected readonly base = computed(() => baseOf(this.deal()));
  protected readonly apportionmentTotal = computed(() => apportionmentTotal(this.deal()));
  protected readonly ownCommission = computed(() => ownCommission(this.deal()));
  protected readonly rows = computed(() =>
    this.deal()
      .commissions.map((entry, index) => ({ entry, index }))
      .filter(({ entry }) => isPresent(entry)),
  );

  protected change(changes: Partial<Deal>): void {
    this.deal.update((deal) => withBase(deal, changes));
  }

  protected changeEntry(index: number, changes: Partial<DealCommission>): void {
    this.deal.update((deal) => withEntry(deal, index, changes));
  }

  /** Adds a part. The first time, offers the users linked to the proposal's property. */
  protected async commissionPush(): Promise<void> {
    const proposal = this.#askedForContacts ? undefined : getPropertyProposal(this.propertyReserves() ?? []);
    this.#askedForContacts = true;
    const added = proposal?.property
      ? await this.#alertBringPropertyContacts(proposal, proposal.property)
      : [newCommission()];
    this.change({ commissions: [...this.deal().commissions, ...added] });
  }

  protected async alertDeleteCommission(index: number): Promise<void> {
    const message = 'message_delete_commission';
    if (await this.#dialogs.confirm({ title: this.#attention, message })) this.changeEntry(index, { action: 'DELETE' });
  }

  async #alertBringPropertyContacts(
    { status }: PropertyReserve,
    { db_id, code, address, address_complement }: NonNullable<PropertyReserve['property']>,
  ): Promise<DealCommission[]> {
    const text = (key: string): string => this.#texts.getTranslation(key);
    const params = {
      proposal_status: text(status === 'deal_win' ? 'proposal_accepted' : `proposal_${status}`),
      property_address: `${code} -\n    ${address} - ${address_complement}?`,
    };
    if (!(await this.#dialogs.confirm({ title: this.#attention, message: 'message_bring_property_contact', params })))
      return [newCommission()];
    try {
      const reading = firstValueFrom(this.#properties.getProperty(null, code, db_id));
      return commissionsOfLinks((await this.#dialogs.during(reading)).property.links, text);
    } catch {
      return [];
    }
  }
}
