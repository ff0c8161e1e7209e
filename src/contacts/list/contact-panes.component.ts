/*
 * Joins a list and the open contact in a split page. Selecting or creating a contact doesn't set
 * `chosen` here: `paramsOf` turns the contact into page parameters, the split page opens them, and
 * the page using this component passes the new choice back in. Closing takes the same way with the
 * parameters of the list alone.
 */
import { Component, computed, inject, input, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { ScreenParams } from '#core/navigation/screen';
import type { ContactSummary } from '../contact';
import { ContactChanges } from './contact-changes.service';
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
    <split-page [emptyMessage]="rows().kind.choose" [list]="list" [details]="chosen() ? details : undefined" />
    <ng-template #list>
      <contacts-container
        [rows]="rows()"
        [openKey]="openKey()"
        (afterSelectContact)="panes().open(paramsOf()($event))"
        (afterContactCreate)="panes().open(paramsOf()($event))"
      />
    </ng-template>
    <ng-template #details>
      @if (chosen(); as contact) {
        <contact-pane
          [contact]="contact"
          [dealId]="dealId()"
          [propertyID]="propertyID()"
          (closed)="panes().close(paramsOf()())"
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
  /**
   * Undefined leaves the details side without a template, and the split page gets the message to
   * choose a contact.
   */
  readonly chosen = input.required<ChosenContact | undefined>();
  /** Returns the page parameters that open a contact; without one, those of the list alone. */
  readonly paramsOf = input.required<(contact?: ContactSummary) => ScreenParams>();
  /**
   * This and `propertyID` are only passed through to the pane.
   */
  readonly dealId = input('');
  readonly propertyID = input('');

  protected readonly panes = viewChild.required(SplitPageComponent);

  /** A choice with only the server's key has no list key: `contactKey` would take the server's key for a code. */
  protected readonly openKey = computed(() => {
    // A code of 12 on a person gives "person-12", which marks that row in the list. A contact with
    // no code but a device's key is marked by that key.
    const chosen = this.chosen();
    return chosen && (chosen.code || chosen._id) ? contactKey(chosen) : undefined;
  });

  /**
   * `takeUntilDestroyed` takes its end from the injection context, so the subscription has to be
   * made here or be given a `DestroyRef`.
   */
  constructor() {
    inject(ContactChanges)
      .deletedInList.pipe(takeUntilDestroyed())
      .subscribe((deleted) => {
        // Both sides use `contactKey`, so the open contact is recognized even though the deleted
        // row is a different object. With nothing open the key is undefined and matches no
        // contact.
        if (deleted.some((contact) => contactKey(contact) === this.openKey())) this.panes().close(this.paramsOf()());
      });
  }
}
