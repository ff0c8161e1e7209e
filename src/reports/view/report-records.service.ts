import { inject, Injectable, Injector } from '@angular/core';
import { LARGE } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';

const SOURCES = ['deal', 'property', 'contact_and_lead', 'calendar', 'finances', 'leases', 'contracts', 'invoices'];

/** Opens the record behind a row of a report. */
@Injectable({ providedIn: 'root' })
export class ReportRecords {
  readonly #navigation = inject(Navigation);
  readonly #injector = inject(Injector);

  /**
   * Resolves with whether the record was changed in a dialog. For records that open as a page it resolves with false:
   * the report is read again when the user returns.
   */
  async open(source: string, key: string): Promise<boolean> {
    if (!SOURCES.includes(source)) return false;
    if (source === 'calendar') {
      const { CalendarItems } = await import('#calendar/calendar-items.service');
      return this.#injector.get(CalendarItems).openDetails(key);
    }
    if (source === 'invoices') {
      return !!(await this.#navigation.openModal('InvoiceDetailsComponent', { invoice: { invoice_id: key } }, LARGE));
    }
    await this.#push(source, key);
    return false;
  }

  #push(source: string, key: string): Promise<unknown> {
    const navigation = this.#navigation;
    if (source === 'deal') return navigation.push('deal/details', { deal_id: key });
    if (source === 'property') return navigation.push('properties-page', { db_id: key });
    if (source === 'leases') return navigation.push('leases-page', { code: key });
    if (source === 'contracts') return navigation.push('contracts-page', { code: key });
    if (source === 'finances') return navigation.push('financial-transaction-page', { financialTransactionId: key });
    const [, lead] = /^lead-(.*)/.exec(key) ?? [];
    return lead ? navigation.push('leads-page', { code: lead }) : navigation.push('contacts-page', { show: key });
  }
}
