/*
 * Renders the public facts of one network: description, acting cities, activity figures and
 * contact entries. Everything is derived from the network input, so a new network replaces the
 * whole content at once. Description, cities and figures disappear when they have nothing to show,
 * while the contact section stays. A chat request from the contact entries goes to UserActions
 * with the e-mail address of the network's owner.
 */
import { DecimalPipe } from '@angular/common';
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TextsService } from '#core/language/texts.service';
import { UserActions } from '#users/user-actions.service';
import type { Network } from '../network';
import { ActingCitiesComponent } from './acting-cities.component';
import { ContactEntriesComponent } from './contact-entries.component';

/** The description and contact data of a network, without margins or a card of its own. */
@Component({
  selector: 'network-details-info',
  imports: [ActingCitiesComponent, ContactEntriesComponent, DecimalPipe, TranslatePipe],
  template: `
    @if (network().description; as description) {
      <p class="description">{{ description }}</p>
    }
    @if (network().cities; as cities) {
      <acting-cities [cities]="cities" />
    }
    @if (statistics().length) {
      <div class="statistics">
        @for (figure of statistics(); track figure.text) {
          <p>
            <b>{{ figure.count | number: '' : locale() }}</b> {{ figure.text | translate }}
          </p>
        }
      </div>
    }
    <section>
      <h3>{{ 'contact' | translate }}</h3>
      <contact-entries [owner]="network()" withChat (chat)="contact.openChat(network().user_owner_email, '')" />
    </section>
  `,
  styleUrl: './about.css',
  styles: `
    .statistics {
      display: grid;
      gap: 8px 16px;
    }
    .statistics p {
      padding: 10px 14px;
      border-radius: var(--corner);
      background: var(--field);
      color: var(--ink-second);
    }
    b {
      margin-inline-end: 2px;
      color: var(--ink);
      font-weight: 650;
      font-size: 20px;
      font-variant-numeric: tabular-nums;
    }
    @media (min-width: 720px) {
      .statistics {
        grid-template-columns: 75%;
      }
    }
    @media (min-width: 1024px) {
      .statistics {
        grid-template-columns: 1fr 1fr;
      }
      contact-entries {
        grid-template-columns: repeat(2, calc(100% * 5 / 12));
      }
    }
  `,
})
export class NetworkDetailsInfoComponent {
  readonly network = input.required<Network>();

  protected readonly contact = inject(UserActions);
  /**
   * Called in the template as an argument of the number pipe, so the figures are formatted for
   * this locale instead of the application's default one.
   */
  protected readonly locale = inject(TextsService).locale;

  /**
   * Picks the singular or plural translation key by count, then drops figures that aren't above
   * zero. With 1 property and 0 deals, the result is a single entry with count 1 and
   * 'network_property_active'; with both at 0 the list is empty and the template leaves out the
   * whole block. The keys also serve as track values, so they must stay different from each other.
   */
  protected readonly statistics = computed(() => {
    const { total_properties: properties, total_deals: deals } = this.network();
    return [
      { count: properties, text: properties === 1 ? 'network_property_active' : 'network_properties_active' },
      { count: deals, text: deals === 1 ? 'network_deal_closed' : 'network_deals_closed' },
    ].filter(({ count }) => count > 0);
  });
}
