/*
 * Shows a card with a link to the request form, whose address is computed from the user's data.
 * Whether the agency has a team decides the title and how prominent the link is.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { settings } from '#platform/settings';
import { buildMakeUrl } from './make-address';

/** Links to the form with which an agency requests automations. */
@Component({
  selector: 'make-info',
  imports: [TranslatePipe],
  template: `
    <div>
      <h3>{{ (teamId() ? 'make_info_more_title' : 'make_info_title') | translate }}</h3>
      <p>{{ 'make_info_text' | translate }}</p>
    </div>
    <a class="button" target="_blank" rel="noopener" [class.main]="!teamId()" [href]="address()">{{
      'start_now' | translate
    }}</a>
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 12px 24px;
      padding: 20px;
    }
    div {
      flex: 1 1 280px;
    }
    h3 {
      margin: 0 0 4px;
      font-size: 15px;
    }
    p {
      margin: 0;
      color: var(--ink-second);
    }
  `,
  host: { class: 'card' },
})
export class MakeInfoComponent {
  /**
   * Empty means that the agency has no team: the card then has the introductory title and the link
   * looks like the main button.
   */
  readonly teamId = input('');
  readonly phoneNumber = input('');
  readonly userName = input('');
  readonly realEstate = input('');

  /**
   * Follows the three inputs, so the link is rebuilt when the summary they come from is read
   * again.
   */
  protected readonly address = computed(() =>
    buildMakeUrl(settings.automationRequestUrl, {
      phoneNumber: this.phoneNumber(),
      userName: this.userName(),
      realEstate: this.realEstate(),
    }),
  );
}
