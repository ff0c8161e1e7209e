/*
 * Shows the details that fit the type of the chosen contact and hands them its three keys and, if
 * there is one, the tapped row. While the code of the details loads, an empty bar holds the place;
 * if loading fails, an error text appears with a back button, so the user can still leave. The
 * pane never closes itself: it emits `closed`, and the parent changes the page.
 */
import { Component, inject, input, output } from '@angular/core';
import { Registry } from '#core/navigation/registry';
import { TranslatePipe } from '@ngx-translate/core';
import { supportChatSite } from '#mail/chat-conversations';
import { PageBackButtonComponent } from '#widgets/display/page-back-button.component';
import { LeadDetailsComponent } from '../details/lead-details.component';
import { OrganizationDetailsComponent } from '../details/organization-details.component';
import { PersonDetailsComponent } from '../details/person-details.component';
import type { ChosenContact } from './contact-key';

/** The open contact. The code of the details loads with the first contact, not with the list. */
@Component({
  selector: 'contact-pane',
  imports: [
    LeadDetailsComponent,
    OrganizationDetailsComponent,
    PageBackButtonComponent,
    PersonDetailsComponent,
    TranslatePipe,
  ],
  template: `
    @defer (on immediate) {
      @switch (contact().type) {
        @case ('organization') {
          <organization-details
            [id]="contact()._id"
            [organizationDbId]="contact().db_id"
            [code]="contact().code"
            [contact]="contact().row"
            [websiteID]="websiteID()"
          >
            <page-back-button (closeClick)="closed.emit()" />
          </organization-details>
        }
        @case ('lead') {
          <lead-details
            [id]="contact()._id"
            [leadId]="contact().db_id"
            [code]="contact().code"
            [lead]="contact().row"
            [websiteID]="websiteID()"
            (unreadable)="closed.emit()"
          >
            <page-back-button (closeClick)="closed.emit()" />
          </lead-details>
        }
        @default {
          <person-details
            [id]="contact()._id"
            [personDbId]="contact().db_id"
            [code]="contact().code"
            [contact]="contact().row"
            [dealId]="dealId()"
            [propertyID]="propertyID()"
            [websiteID]="websiteID()"
          >
            <page-back-button (closeClick)="closed.emit()" />
          </person-details>
        }
      }
    } @placeholder {
      <div class="bar"></div>
    } @error {
      <div class="bar"><page-back-button (closeClick)="closed.emit()" /></div>
      <p role="alert">{{ 'page_load_error' | translate }}</p>
    }
  `,
  styles: `
    :host {
      display: block;
      min-inline-size: 0;
      min-block-size: 0;
    }
    .bar {
      display: flex;
      align-items: center;
      min-block-size: 56px;
      padding: env(safe-area-inset-top) 12px 0;
      background: var(--brand);
    }
    p {
      padding: 24px;
      text-align: center;
    }
  `,
})
export class ContactPaneComponent {
  /**
   * The type picks the details, and every type other than organization and lead gets those of a
   * person. When another contact of the same type follows, Angular keeps the component and only
   * changes its inputs, so the details must react to new keys instead of reading them once.
   */
  readonly contact = input.required<ChosenContact>();
  /**
   * The deal or property from which the user opened the contact. It may allow reading a contact that is hidden
   * otherwise.
   */
  readonly dealId = input('');
  /**
   * Like `dealId`, this reaches only the details of persons.
   */
  readonly propertyID = input('');
  /**
   * Fires for the back button and also when the details of a lead report it as unreadable.
   */
  readonly closed = output();

  /**
   * Read once when the pane is created; all three kinds of details get the same value.
   */
  protected readonly websiteID = supportChatSite();

  /**
   * The result isn't needed here, only the early start of loading. The empty `catch` keeps a
   * failed load from surfacing as an unhandled rejection; the pane itself goes on without it.
   * `inject` works here because the constructor runs in an injection context.
   */
  constructor() {
    // Load the code of the timeline together with the code of the details, not after the contact has been read.
    void inject(Registry)
      .block('timeline')
      .catch(() => undefined);
  }
}
