import { Component, computed, inject, input } from '@angular/core';
import type { ScreenParams } from '#core/navigation/screen';
import { LeftLists } from '#widgets/list-pane/left-lists.service';
import type { ContactSummary } from '../contact';
import { chosenContact } from '../list/contact-key';
import { ContactPanesComponent } from '../list/contact-panes.component';
import { ContactRows } from '../list/contact-rows';
import { leadsKind } from './leads-kind';

/** The people who have asked the agency for something and aren't its contacts yet. */
@Component({
  selector: 'leads-page',
  imports: [ContactPanesComponent],
  template: `<contact-panes [rows]="rows" [chosen]="chosen()" [paramsOf]="paramsOf" />`,
})
export class LeadsPage {
  /** The lead's code; "all" opens nobody. */
  readonly code = input<string | number>();
  /** The lead's key on the server. */
  readonly leadId = input<string | number>();
  /** The key of a lead that this device keeps. */
  readonly _id = input<string>();
  /** The row that was tapped. */
  readonly contact = input<ContactSummary>();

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
}
