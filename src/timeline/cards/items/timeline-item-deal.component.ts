/*
 * Shows an event of a deal, such as a win, a loss or a reopening, with its title and a shortened
 * description. The deal's status picks the marker, and the marker in turn decides which part of
 * the card keyboard users reach. An unsubscribed contact gets a fixed explanation in place of the
 * deal's text. Opening the card pushes the deal's page.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import type { Entry } from '../../entry-details';
import { EntryCardComponent } from '../entry-card.component';

/**
 * The limit counts the text before the dots: 130 characters stay whole, while 131 become the first
 * 130 plus "...", 133 in all.
 */
const LONGEST = 130;
/**
 * Keys must match `deal_status` exactly, hence the two spellings of the running state. In the
 * template, the 'monetization_on' icon also makes the marker the button of the card; with another
 * icon or none, the heading takes that role and clicks on the marker do nothing.
 */
const MARKERS: Readonly<Record<string, { icon: string; tone?: string }>> = {
  in_progress: { icon: 'monetization_on' },
  'in progress': { icon: 'monetization_on' },
  win: { icon: 'thumb_up', tone: 'deal-win' },
  lost: { icon: 'thumb_down', tone: 'deal-lost' },
  reopen: { icon: 'refresh' },
};

@Component({
  selector: 'timeline-item-deal',
  imports: [EntryCardComponent, TranslateKnownPipe, TranslatePipe],
  template: `
    @let entry = timelineDeal();
    @let details = entry.details;
    <entry-card
      [icon]="marker()?.icon ?? ''"
      [tone]="marker()?.tone ?? ''"
      [date]="entry.created_at"
      [by]="entry.created_by?.name"
      [opens]="opens() && 'whole'"
      [markerOpens]="marker()?.icon === 'monetization_on'"
      (opened)="openDealDetails()"
    >
      <span heading>
        <b>{{ details.title | translateKnown }}{{ details.title === 'deal_lost' ? '.' : '' }}</b>
        @if (details.title === 'deal_lost' && details.deal_lost_reason) {
          {{ 'deal_reason_form_title' | translate }}: {{ details.deal_lost_reason }}
        }
        <b> {{ entry.links?.title }}</b>
      </span>
      @if (details.title === 'contact_unsubscribe') {
        <p>{{ 'contact_unsubscribe_description' | translate }}</p>
        <br />
        <p>
          <b>{{ 'contact_unsubscribe_description_title' | translate }}</b>
        </p>
        <br />
        <p>{{ 'contact_unsubscribe_description_step' | translate }}</p>
        <p>{{ 'contact_unsubscribe_description_step_two' | translate }}</p>
        <br />
        <p>{{ 'contact_unsubscribe_description_mid' | translate }}</p>
        <br />
        <p>{{ 'contact_unsubscribe_description_step_tree' | translate }}</p>
      } @else if (details.deal_title || (details.title && description())) {
        <div>
          @if (details.deal_title) {
            <h3>
              {{ details.deal_title }}
              @if (details.deal_pipeline_group_name; as group) {
                <span class="second">[{{ group }}]</span>
              }
            </h3>
          }
          <p class="second">{{ description() }}</p>
        </div>
      }
    </entry-card>
  `,
  styleUrl: '../card.css',
})
export class TimelineItemDealComponent {
  readonly timelineDeal = input.required<Entry>();
  /** The deal that the timeline belongs to, if any. */
  readonly timelineDealId = input<string | null>();

  readonly #navigation = inject(Navigation);
  /**
   * A missing or unlisted status gives undefined, which the template turns into a bare marker
   * without a tone.
   */
  protected readonly marker = computed(() => MARKERS[this.timelineDeal().details.deal_status ?? '']);
  /**
   * With a `timelineDealId`, the card opens nothing, so a deal's own timeline does not lead back
   * to a deal page. `openDealDetails` relies on the key that is checked here.
   */
  protected readonly opens = computed(() => !this.timelineDealId() && !!this.timelineDeal().details.deal_key);
  protected readonly description = computed(() => {
    const text = this.timelineDeal().details.deal_description ?? '';
    return text.length > LONGEST ? `${text.slice(0, LONGEST)}...` : text;
  });

  protected async openDealDetails(): Promise<void> {
    const deal_id = this.timelineDeal().details.deal_key!;
    // The page is pushed only if `makeRoom` resolves to a truthy value; otherwise the user stays
    // where they are.
    if (await this.#navigation.makeRoom()) await this.#navigation.push('deal/details', { deal_id });
  }
}
