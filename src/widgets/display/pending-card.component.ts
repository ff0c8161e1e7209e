/*
 * Looks up three translation keys by the kind of record and shows them as heading, explanation and
 * button. The card keeps no state: a click only emits `buttonClick`, and the parent has to remove
 * the card.
 */
import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { screenType, ScreenType } from '#core/environment/screen-type';

/**
 * Holds translation keys, not finished texts; the template translates each one.
 */
interface CardTexts {
  title: string;
  description: string;
  button: string;
}

/**
 * The keys must cover the values that `cardType` accepts. The type allows any string, so the
 * compiler wouldn't report a missing kind, and the card would stay empty.
 */
const TEXTS: Record<string, CardTexts> = {
  lead: {
    title: 'lead_received_by_your_site',
    description: 'review_lead_data_assigned_broker',
    button: 'lead_review_confirmed',
  },
  contact: {
    title: 'message_received_by_your_site',
    description: 'review_contact_data_assigned_broker',
    button: 'contact_review_confirmed',
  },
  property: {
    title: 'property_registered_by_third',
    description: 'review_property_to_divulge',
    button: 'property_review_confirmed',
  },
};

/** A hint on a record from the agency's site or a partner, until a user has reviewed it. */
@Component({
  selector: 'pending-card',
  imports: [TranslatePipe],
  template: `
    @if (texts(); as texts) {
      <i class="icon" aria-hidden="true">priority_high</i>
      <div>
        <h2>{{ texts.title | translate }}</h2>
        <p>{{ texts.description | translate }}</p>
      </div>
      <button type="button" class="button" (click)="buttonClick.emit()">{{ texts.button | translate }}</button>
    }
  `,
  styleUrl: './pending-card.component.css',
  host: { '[class.desktop-layout]': 'desktop()' },
})
export class PendingCardComponent {
  readonly cardType = input.required<'lead' | 'contact' | 'property'>();
  readonly buttonClick = output<void>();

  protected readonly texts = computed(() => TEXTS[this.cardType()]);
  protected readonly desktop = computed(() => screenType() === ScreenType.desktop);
}
