/*
 * Lists place names either as a short section of a card or as a full modal page. The section takes
 * its list from one input and cuts it; its button opens the same class with the whole list in
 * another input, which takes precedence and is never cut. The two inputs stay separate, so the
 * modal finds nothing left to reveal and shows no button.
 */
import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { WHOLE } from './property-facts';

const LIMIT = 6;

/** The places near a property. With `nearbyLimit` it is part of a card and opens the whole list as a modal. */
@Component({
  selector: 'property-nearby',
  imports: [PageHeaderComponent, TranslatePipe],
  template: `
    @let title = 'nearby places in the region' | translate;
    @if (nearbyLimit()) {
      <h3>{{ title }}</h3>
    } @else {
      <page-header back [title]="title" />
    }
    <div class="body">
      <ul [class.columns]="nearbyLimit()">
        @for (place of shown(); track $index) {
          <li class="line"><i class="icon" aria-hidden="true">place</i>{{ place }}</li>
        }
      </ul>
      @if (shown().length < listNearby().length) {
        <button type="button" class="text-link" (click)="showMore()">{{ 'more_details' | translate }}</button>
      }
    </div>
  `,
  styleUrl: './card-body.css',
  styles: `
    h3 {
      margin: 0;
      padding: 16px 18px 0;
      font-size: 13px;
    }
    ul {
      display: grid;
      gap: 10px 16px;
      margin: 0;
      padding: 0;
    }
    @media (min-width: 720px) {
      .columns {
        grid-template-columns: repeat(2, minmax(0, 1fr));
      }
    }
    @media (min-width: 1024px) {
      .columns {
        grid-template-columns: repeat(3, minmax(0, 1fr));
      }
    }
    @media (max-width: 719px) {
      h3 {
        padding: 18px 16px 4px;
        font-size: 15px;
      }
    }
  `,
})
export class PropertyNearbyComponent {
  /**
   * Names may repeat, because the template tracks rows by index. In the modal this keeps its empty
   * default, so the test for the button compares with zero and fails.
   */
  readonly listNearby = input<readonly string[]>([]);
  /** The list, when this component is opened as a modal. */
  readonly nearby = input<readonly string[]>();
  /**
   * The transform lets a parent write the bare attribute, whose empty string counts as true. It
   * also selects the small heading and the columns.
   */
  readonly nearbyLimit = input(false, { transform: booleanAttribute });

  readonly #navigation = inject(Navigation);
  /**
   * Nullish, not falsy: an empty list from the modal input is still used. Otherwise, nine places
   * with the limit give six rows and, as 6 < 9, a button; exactly six give no button. Without the
   * limit the end is undefined, and slice returns the whole list.
   */
  protected readonly shown = computed(
    () => this.nearby() ?? this.listNearby().slice(0, this.nearbyLimit() ? LIMIT : undefined),
  );

  protected showMore(): void {
    // Leaves out nearbyLimit, so the opened instance gets the page header with its back button.
    void this.#navigation.openModal(PropertyNearbyComponent, { nearby: this.listNearby() }, WHOLE);
  }
}
