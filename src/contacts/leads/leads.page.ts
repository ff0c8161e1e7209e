import { Component, computed, inject, input, type OnInit } from '@angular/core';
import { Screen, type ScreenParams } from '#core/navigation/screen';
import { LeftLists } from '#widgets/list-pane/left-lists.service';
import type { ContactSummary } from '../contact';
import { chosenContact } from '../list/contact-key';
import { ContactPanesComponent } from '../list/contact-panes.component';
import { ContactRows } from '../list/contact-rows';
import { leadsKind } from './leads-kind';

/** Leads are persons who aren't customers of the agency yet. */
@Component({
  selector: 'leads-page',
  imports: [ContactPanesComponent],
  template: `<contact-panes [rows]="rows" [chosen]="chosen()" [paramsOf]="paramsOf" />`,
})
export class LeadsPage implements OnInit {
  /** The lead's code, or "all" for the list alone. */
  readonly code = input<string | number>();
  /** The server's key of the lead. */
  readonly leadId = input<string | number>();
  /** The device's key of the lead. */
  readonly _id = input<string>();
  /** The tapped row, shown until the whole lead has been read. */
  readonly contact = input<ContactSummary>();

  readonly #screen = inject(Screen);
  protected readonly rows = inject(LeftLists).take('leads', () => new ContactRows(leadsKind));
  protected readonly chosen = computed(() => {
    const [code, _id] = [this.code() ?? '', this._id()];
    if (code === 'all' || !(code || _id)) return undefined;
    return chosenContact({ show: `lead-${code}`, contactId: this.leadId(), _id, contact: this.contact() });
  });

  protected readonly paramsOf = (contact?: ContactSummary): ScreenParams => ({
    code: contact?.code ?? 'all',
    leadId: contact?.db_id,
    _id: contact?._id,
    contact,
  });

  ngOnInit(): void {
    if (!this.code() && !this._id()) this.#screen.setParams({ code: 'all' });
  }
}
