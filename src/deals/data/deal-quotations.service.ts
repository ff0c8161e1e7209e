/*
 * Offers the partners in a popover and opens the form that fits the choice: a credit analysis, or
 * the quotation of a guarantee. The forms are filled from `OpenedDeal`, which is told afterwards
 * that the deal's history may have changed.
 */
import { inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { AnalysisRights } from '#leases/analysis/analysis-rights';
import { PropertiesService } from '#properties/properties.service';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';
import { OpenedDeal } from '../details/opened-deal.service';
import { activeProposal } from '../property-reserve';

/**
 * `as const` keeps each `type` a literal. Once the analysis is ruled out, the compiler knows that
 * only the two guarantee types are left.
 */
const QUOTATIONS = [
  { type: 'fc_analise', name: '', image: './assets/images/fc-analise.png' },
  { type: 'migra_surety_bond', name: 'surety_bond_by', image: './assets/images/migra-seguros.svg' },
  { type: 'credpago', name: '', image: './assets/images/credpago.png' },
] as const;

/** Requests a credit analysis of the deal's contact, or the price of a rental guarantee, from partners. */
export class DealQuotations {
  readonly #opened = inject(OpenedDeal);
  readonly #properties = inject(PropertiesService);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #analyses = inject(AnalysisRights);

  async showOptions(element: Element): Promise<void> {
    const how = { element, style: 'popover-default' };
    // Only the analysis depends on a right of its own; the guarantees are offered to everyone who
    // gets here.
    const items = QUOTATIONS.filter(({ type }) => type !== 'fc_analise' || this.#analyses.mayWrite());
    const chosen = await this.#navigation.openPopover(PopoverItemsComponent, { items }, how);
    if (chosen?.type === 'fc_analise') await this.#openAnalysisModal();
    else if (chosen) await this.#openGuaranteeDetailsModal(chosen.type);
  }

  async #openAnalysisModal(): Promise<void> {
    const params = { contact: this.#opened.contact() ?? undefined, deal: this.#opened.deal() };
    // A form that was closed without a result leaves the history as it is.
    if (await this.#navigation.openModal('AnalysisFinancingFormComponent', params, LARGE_FORM))
      this.#opened.historyChanged();
  }

  async #openGuaranteeDetailsModal(guaranteeType: 'migra_surety_bond' | 'credpago'): Promise<void> {
    const [deal, tenant] = [this.#opened.deal(), this.#opened.contact() ?? undefined];
    // The property comes from the active proposal. Without a proposal, or if it names no property,
    // nothing is read.
    const proposal = activeProposal(this.#opened.reserves());
    const reading =
      proposal?.property &&
      firstValueFrom(this.#properties.getProperty(null, proposal.property.code, proposal.property.db_id));
    // A failed read doesn't stop the quotation: the form then opens without a property.
    const property = reading
      ? (await this.#dialogs.during(reading, 'loading').catch(() => undefined))?.property
      : undefined;
    // Flattens the nested lists of fields and takes the last match, so with two "cpf" fields the
    // later one counts. Without a match the document is an empty string.
    const cpf = tenant?.fields?.['group_personal']?.flat().findLast(({ field_id }) => field_id === 'cpf');
    // `||` passes over zero as well as missing values. A proposal of 0 and a deal of 1500 give
    // 1500; if both are 0, the property's rental value is used, and 0 without one.
    const item = {
      lease_value: proposal?.value || deal.value || (property?.rental_value ?? 0),
      tenant_document: String(cpf?.value ?? ''),
    };
    await this.#navigation.openModal(
      'GuaranteeHiringComponent',
      { item, property, guaranteeMode: 'quotation', dealId: deal.db_id!, guaranteeType, tenant },
      { style: 'modal-tablet-full-screen form-guarantee-desktop', closeOnOutside: false },
    );
    // Runs whatever the form returned, unlike after the analysis.
    this.#opened.historyChanged();
  }
}
