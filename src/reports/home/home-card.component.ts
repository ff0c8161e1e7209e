import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { CardData } from './card-data';
import { kindOf, PRODUCT_NEWS } from './dashboard-items';

/**
 * The frame of every card. It shows the title with elements marked `tool`, the line marked `lead`, the content, and the
 * elements marked `foot`. While data loads or after a failure it shows shapes or a message instead of the content.
 */
@Component({
  selector: 'home-card',
  imports: [TranslatePipe],
  template: `
    <header>
      <span class="mark" aria-hidden="true">
        @if (icon().includes('/') && !renewing()) {
          <img alt="" [src]="icon()" />
        } @else {
          <i class="icon" [class.turning]="renewing()">{{ renewing() ? 'autorenew' : icon() }}</i>
        }
      </span>
      <div>
        <h3>{{ heading() || (title() | translate) }}</h3>
        @if (note()) {
          <small>{{ note() }}</small>
        }
      </div>
      <ng-content select="[tool]" />
    </header>
    <ng-content select="[lead]" />
    @if (data()?.failed()) {
      <div class="failed" role="alert">
        <i class="icon" aria-hidden="true">cloud_off</i>
        {{ 'card_load_error' | translate }}
        <button type="button" class="button" (click)="data()!.reload()">{{ 'try_again' | translate }}</button>
      </div>
    } @else if (waiting()) {
      <div class="shapes spinner" aria-hidden="true"><i></i><i></i><i></i><i></i><i></i></div>
    } @else {
      <div class="body"><ng-content /></div>
    }
    <ng-content select="[foot]" />
  `,
  styleUrl: './home-card.component.css',
  host: { class: 'card', '[attr.aria-busy]': '!!data()?.loading()' },
})
export class HomeCardComponent {
  readonly name = input.required<string>();
  /** Without data the content shows at once. */
  readonly data = input<CardData>();
  /** Replace the card's own title, and add a line below it. Both are already translated. */
  readonly heading = input('');
  readonly note = input('');

  protected readonly icon = computed(() => kindOf(this.name()).icon);
  protected readonly title = computed(() => (this.name() === PRODUCT_NEWS ? 'loading' : this.name()));
  protected readonly waiting = computed(() => !!this.data()?.loading() && this.data()!.value() === undefined);
  protected readonly renewing = computed(() => !!this.data()?.loading() && !this.waiting());
}
