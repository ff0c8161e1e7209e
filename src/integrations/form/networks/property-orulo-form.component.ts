/*
 * Gets the network's credentials and sends the browser to the network's authorization page. The
 * credentials come from the input if the opener passed them, otherwise from IntegrationsService.
 * Until they are there, a reading note takes the place of the button and offers another try after
 * a failure. The click handler checks them, adds the user's database and leaves the app.
 */
import { Component, inject, input } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { of } from 'rxjs';
import { NoticeService } from '#core/notices/notice.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { getCurrentDatabase } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { settings } from '#platform/settings';
import type { Property } from '#properties/property';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import type { OruloDetails } from '../../integration';
import { IntegrationsService } from '../../integrations.service';
import { authorizationAddress } from './network-rules';

/** Opens the network of buildings, where the user signs in and authorizes the agency. */
@Component({
  selector: 'property-orulo-form',
  imports: [LocalizedDatePipe, PageHeaderComponent, ReadingNoteComponent, TranslatePipe],
  template: `
    <page-header [title]="'orulo' | translate" />
    @if (credentials.hasValue()) {
      <section>
        <img src="assets/images/orulo.svg" alt="" width="48" height="48" />
        <p>{{ 'orulo_authorization_description' | translate }}</p>
        @if (credentials.value().authorized_at; as at) {
          <p class="done">{{ 'orulo_authorized_at' | translate: { date: (at | localizedDate: 'shortDate') } }}</p>
        }
        <button type="button" class="button main" (click)="openAuthOrulo(credentials.value())">
          {{ 'orulo_sign_in' | translate }}
        </button>
        <p>{{ 'orulo_authorization_leaves' | translate }}</p>
      </section>
    } @else {
      <reading-note [failure]="credentials.error() ? 'orulo_integration_error' : ''" (again)="credentials.reload()" />
    }
  `,
  styles: `
    section {
      display: grid;
      justify-items: center;
      gap: 16px;
      padding: 32px 24px;
      text-align: center;
    }
    p {
      max-inline-size: 48ch;
      margin: 0;
      color: var(--ink-second);
    }
    .done {
      color: var(--good);
      font-weight: 550;
    }
  `,
})
export class PropertyOruloFormComponent {
  /** Without them, they are read from the server. */
  readonly oruloDetails = input<OruloDetails>();
  /** The property that the user wants to see. The authorization applies to all properties. */
  readonly property = input<Property>();

  readonly #service = inject(IntegrationsService);
  readonly #notices = inject(NoticeService);
  readonly #user = inject(CurrentUserService).user;
  /**
   * The template asks hasValue() before value(), because reading the value of a resource that has
   * failed throws.
   */
  protected readonly credentials = rxResource({
    // Details from the input are wrapped in of(), so both sources give an observable. The stream
    // has no params, so a later change of the input doesn't start it again; reload() does.
    stream: () => (this.oruloDetails() ? of(this.oruloDetails()!) : this.#service.getOruloDetails()),
  });

  /**
   * Both values must be filled in, though only client_id goes into the address; client_secret is
   * just checked for presence.
   */
  protected openAuthOrulo(details: OruloDetails): void {
    if (!details.client_id || !details.client_secret) return this.#notices.error('orulo_integration_error');
    // Without a profile, the database is undefined too, and authorizationAddress then leaves the
    // auth_token part out of the return address.
    const profile = this.#user()?.profile;
    // Replaces the app in the same tab, so unsaved state in the page is lost.
    location.assign(authorizationAddress(details, settings, profile && getCurrentDatabase(profile)));
  }
}
