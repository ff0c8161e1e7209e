/*
 * Shows a property's visit figures and a button for each contact who came. It requests nothing
 * itself: the data comes from the inputs, which have defaults, so the card can be drawn before the
 * host has any. A click goes to `contactDetails`, which chooses between the leads page and the
 * contacts page.
 */
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { PersonLinkComponent } from '#widgets/details/person-link.component';
import type { PropertyVisitContact } from '../property-answers';

/** The contacts who visited a property, with their opinions. */
@Component({
  selector: 'property-visits',
  imports: [DetailsCardComponent, LocalizedDatePipe, PersonLinkComponent, TranslatePipe],
  template: `
    <details-card [heading]="'contacts visited this property' | translate">
      <p class="figures visits">
        <span
          ><b>{{ visits_count() }}</b> {{ 'visits' | translate }}</span
        >
        <span
          ><b>{{ liked() }}</b> {{ 'liked' | translate }}</span
        >
      </p>
      @for (contact of contacts(); track $index) {
        @let verdict = contact.visit_liked ?? null;
        <button
          personLink
          [picture]="contact.profile_image_url"
          [letters]="contact.name"
          (click)="contactDetails(contact)"
        >
          <b>{{ contact.name }}</b>
          <small>
            @if (verdict !== null) {
              <i
                class="icon"
                role="img"
                [class]="verdict ? 'up' : 'down'"
                [attr.aria-label]="(verdict ? 'visit_one_liked' : 'visit_one_disliked') | translate"
                >{{ verdict ? 'thumb_up' : 'thumb_down' }}</i
              >
            }
            {{ 'visited_in' | translate }} {{ contact.last_visit | localizedDate: 'dd MMM y' }}
          </small>
        </button>
      }
    </details-card>
  `,
  styleUrl: './cards.css',
})
export class PropertyVisitsComponent {
  /**
   * The host supplies this figure and `liked`. They aren't counted from `contacts`, so they
   * needn't match the length of that list.
   */
  readonly visits_count = input(0);
  /**
   * A contact without `visit_liked` gets no thumb, whereas false gets a thumb down. The template
   * therefore tests for null and not for a falsy value.
   */
  readonly contacts = input<readonly PropertyVisitContact[]>([]);
  readonly liked = input(0);

  readonly #navigation = inject(Navigation);

  protected async contactDetails({ tags, contact_type, code }: PropertyVisitContact): Promise<void> {
    // Must come first, since both branches below push a page.
    if (!(await this.#navigation.makeRoom())) return;
    // A lead is opened by its code alone. Other contacts, including those without `tags`, are
    // named by type and code, such as 'owner-7'.
    if (tags?.includes('lead')) await this.#navigation.push('leads-page', { code });
    else await this.#navigation.push('contacts-page', { show: `${contact_type}-${code}` });
  }
}
