import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { isDay } from '#core/dates/day';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { selectsText } from '#widgets/lists/rows/selects-text';

/** The frame of all entries: a marker, a heading (`<span heading>`), the date with the author, and the content. */
@Component({
  selector: 'entry-card',
  imports: [LocalizedDatePipe, TranslatePipe],
  template: `
    <!-- Keyboard users and screen readers open the entry with its marker, or else with its heading. -->
    <span
      class="marker touch-area"
      [class]="tone()"
      [class.bare]="!icon()"
      [attr.role]="opens() && markerOpens() ? 'button' : null"
      [attr.tabindex]="opens() && markerOpens() ? 0 : null"
      [attr.aria-label]="opens() && markerOpens() ? ('timeline_open_entry' | translate) : null"
      (keydown.enter)="press($event)"
      (keydown.space)="press($event)"
    >
      @if (icon() === 'whatsapp') {
        <img src="assets/images/whatsapp-blank.svg" alt="" width="18" height="18" />
      } @else {
        <i class="icon" aria-hidden="true">{{ icon() }}</i>
      }
    </span>
    <div class="head">
      <div
        [attr.role]="opens() && !markerOpens() ? 'button' : null"
        [attr.tabindex]="opens() && !markerOpens() ? 0 : null"
        (keydown.enter)="press($event)"
        (keydown.space)="press($event)"
      >
        <ng-content select="[heading]" />
      </div>
      <div class="timeline-date" [class]="state() ?? ''">
        <time [attr.datetime]="date()">{{
          date() | localizedDate: (isDay(date()) ? 'dd MMM y' : 'dd MMM y, H:mm')
        }}</time>
        @if (state() === 'overdue') {
          <span class="visually-hidden">{{ 'timeline_overdue' | translate }}</span>
        }
        @if (by(); as name) {
          {{ 'by' | translate }} {{ name }}
        }
      </div>
    </div>
    <div class="content"><ng-content /></div>
  `,
  styleUrl: './entry-card.component.css',
  host: {
    '[class.item-clickable]': '!!opens()',
    '[class.whole]': 'opens() === "whole"',
    '(click)': 'click($event)',
  },
})
export class EntryCardComponent {
  /** An icon, "whatsapp" for its logo, or an empty text for none. */
  readonly icon = input.required<string>();
  /** A style class of the marker. */
  readonly tone = input('');
  /** An instant, or a day for whole-day activities. */
  readonly date = input<string>();
  readonly state = input<string>();
  readonly by = input<string>();
  /** The part of the card that emits `opened` when it is clicked. */
  readonly opens = input<'head' | 'whole' | false>(false);
  readonly markerOpens = input(true);
  readonly opened = output();
  protected readonly isDay = isDay;

  protected click(event: MouseEvent): void {
    const target = event.target as Element;
    if (!this.opens() || target.closest('a, button') || selectsText(event)) return;
    if (!this.markerOpens() && target.closest('.marker')) return;
    if (this.opens() === 'whole' || target.closest('.head, .marker')) this.opened.emit();
  }

  protected press(event: Event): void {
    // The heading may have links of its own.
    if (!this.opens() || event.target !== event.currentTarget) return;
    event.preventDefault();
    this.opened.emit();
  }
}
