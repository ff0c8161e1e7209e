import { Component, computed, input } from '@angular/core';
import type { ScreenParams } from '#core/navigation/screen';
import type { ContactSummary } from '../contact';
import { type ChosenContact, contactKey } from './contact-key';
import { ContactPaneComponent } from './contact-pane.component';
import type { ContactRows } from './contact-rows';
import { ContactsContainerComponent } from './contacts-container.component';
import { SplitPageComponent } from '#widgets/lists/split-page.component';

/** A list of contacts beside the open contact. */
@Component({
  selector: 'contact-panes',
  imports: [ContactPaneComponent, ContactsContainerComponent, SplitPageComponent],
  template: `
    <split-page #panes [emptyMessage]="rows().kind.choose" [list]="list" [details]="chosen() ? details : undefined" />
    <ng-template #list>
      <contacts-container
        [rows]="rows()"
        [openKey]="openKey()"
        (afterSelectContact)="panes.open(paramsOf()($event))"
        (afterContactCreate)="panes.open(paramsOf()($event))"
      />
    </ng-template>
    <ng-template #details>
      @if (chosen(); as contact) {
        <contact-pane
          [contact]="contact"
          [dealId]="dealId()"
          [propertyID]="propertyID()"
          (closed)="panes.close(paramsOf()())"
        />
      }
    </ng-template>
  `,
  styles: `
    :host {
      display: block;
      block-size: 100%;
    }
  `,
})
export class ContactPanesComponent {
  readonly rows = input.required<ContactRows>();
  readonly chosen = input.required<ChosenContact | undefined>();
  /** Returns the page parameters that open a contact; without one, those of the list alone. */
  readonly paramsOf = input.required<(contact?: ContactSummary) => ScreenParams>();
  readonly dealId = input('');
  readonly propertyID = input('');

  /** A choice with only the server's key has no list key: `contactKey` would take the server's key for a code. */
  protected readonly openKey = computed(() => {
    const chosen = this.chosen();
    return chosen && (chosen.code || chosen._id) ? contactKey(chosen) : undefined;
  });
}
