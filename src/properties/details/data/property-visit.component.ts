/*
 * Shows in a card whether visits need a realtor and at what time they are possible, each as a line
 * that is left out when its field is empty.
 */
import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import type { Property } from '../../property';

/** The conditions for visits to a property. */
@Component({
  selector: 'property-visit',
  imports: [DetailsCardComponent, TranslatePipe],
  template: `
    <details-card [heading]="'visit' | translate">
      <div class="body">
        @if (property().visit_only_realtor) {
          <p class="line"><i class="icon" aria-hidden="true">person</i>{{ 'visit only realtor' | translate }}</p>
        }
        @if (property().visit_time; as time) {
          <p class="line"><i class="icon" aria-hidden="true">access_time</i>{{ time }}</p>
        }
      </div>
    </details-card>
  `,
  styleUrl: './card-body.css',
})
export class PropertyVisitComponent {
  /**
   * Two fields are enough, so a caller needn't have a whole property. With both empty the card
   * still appears, with its heading alone.
   */
  readonly property = input.required<Pick<Property, 'visit_only_realtor' | 'visit_time'>>();
}
