/*
 * Shows the tags of a contact as a wrapping row of chips in a card, with each tag run through the
 * translateKnown pipe.
 */
import { Component, input } from '@angular/core';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { DetailsCardComponent } from '#widgets/details/details-card.component';

@Component({
  selector: 'contact-tags',
  imports: [DetailsCardComponent, TranslateKnownPipe],
  template: `
    <details-card heading="Tags">
      <ul>
        @for (tag of tags(); track $index) {
          @if (tag) {
            <li>{{ tag | translateKnown }}</li>
          }
        }
      </ul>
    </details-card>
  `,
  styles: `
    ul {
      display: flex;
      flex-wrap: wrap;
      gap: 6px;
      margin: 0;
      padding: 12px 18px 18px;
      list-style: none;
    }
    li {
      padding: 2px 12px;
      border-radius: 13px;
      background: var(--chip);
      color: var(--brand);
      font-weight: 550;
      font-size: 13px;
      line-height: 22px;
      overflow-wrap: anywhere;
    }
    @media (max-width: 719px) {
      ul {
        padding: 8px 16px 16px;
      }
    }
  `,
})
export class ContactTagsComponent {
  /**
   * Empty strings draw no chip. Chips are tracked by position, so a tag that occurs twice is shown
   * twice. With an empty list the card still shows its heading, so the parent has to leave it out.
   */
  readonly tags = input.required<readonly string[]>();
}
