/*
 * Shows a WhatsApp message with its recipient, text and delivery mark. The heading adapts to what
 * is known: name and number give "to Ana - 123", a number alone gives "to 123", and without both
 * only the title remains. A number containing "..." gets a tooltip saying that it isn't permitted.
 * The heading links to the contact only if there is a name.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { linkifyText } from '#core/markup/linkify-text';
import { SafeHtmlPipe } from '#core/pipes/safe-html.pipe';
import type { EntryDetails } from '../../entry-details';
import type { TimelineLink } from '../../timeline-item';
import { CARD, DatedCard } from '../card-base';
import { whatsAppDelivery } from '../delivery';
import { DeliveryMarkComponent } from '../delivery-mark.component';
import { contactTarget } from '../entry-targets';

@Component({
  selector: 'timeline-item-whatsapp-message',
  imports: [CARD, DeliveryMarkComponent, SafeHtmlPipe],
  template: `
    @let name = timelinePropertyWhats()?.title;
    @let number = eventDetails().whatsapp_number;
    <entry-card icon="whatsapp" [date]="eventDate()" [by]="eventOwner()?.name">
      <span heading>
        <span [entryLink]="name ? contact() : undefined">
          <b>{{ title() | translate }}</b>
          {{ name || number ? ('to' | translate) : '' }}
          @if (name) {
            <b>{{ name }}</b> {{ number ? '-' : '' }}
          }
          <span [title]="number?.includes('...') ? ('not_permitted' | translate) : ''">{{ number }}</span>
        </span>
      </span>
      @if (message(); as markup) {
        <p class="text markup" [innerHTML]="markup | safeHtml"></p>
        @if (delivery(); as mark) {
          <delivery-mark [delivery]="mark" />
        }
      }
    </entry-card>
  `,
  styleUrl: '../card.css',
})
export class TimelineItemWhatsappMessageComponent extends DatedCard {
  readonly title = input('');
  readonly timelinePropertyWhats = input<TimelineLink>();
  /**
   * The empty default lets the card render without details: number and message are then simply
   * undefined.
   */
  readonly eventDetails = input<EntryDetails>({});

  readonly #texts = inject(TranslateUtils);
  /** Automatic messages may be translation keys. */
  protected readonly message = computed(() =>
    linkifyText(this.#texts.translateKnown(this.eventDetails().message ?? '')),
  );
  /**
   * The template asks for this only inside the message block, so an entry without text shows no
   * delivery mark, whatever its status.
   */
  protected readonly delivery = computed(() => whatsAppDelivery(this.eventDetails()));
  /**
   * Without a link, both arguments are undefined. The template ignores the result while the link
   * has no title.
   */
  protected readonly contact = computed(() => {
    const link = this.timelinePropertyWhats();
    return contactTarget(link?.type, link?.link_code);
  });
}
