/*
 * Draws a button with an image, a heading, an optional state badge and a second line that the
 * parent projects into it. It sits on a native button element, so click handlers and keyboard use
 * come from the browser, and the host sets type to button so that a tile inside a form doesn't
 * submit it.
 */
import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** A partner, application, webhook or scenario in a list. Projected content is the second line. */
@Component({
  selector: 'button[integrationTile]',
  imports: [TranslatePipe],
  template: `
    <img alt="" [src]="image()" />
    <span class="text">
      <span class="first">
        <b>{{ heading() }}</b>
        @if (state()) {
          <span class="state" [class]="state()">{{ state() | translate }}</span>
        }
      </span>
      <span class="second"><ng-content /></span>
    </span>
    <i class="icon hide-on-desktop hide-on-tablet" aria-hidden="true">chevron_right</i>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 14px;
      padding: 12px 14px;
      text-align: start;
    }
    :host(:hover) {
      border-color: var(--brand-second);
    }
    img {
      flex: none;
      inline-size: 48px;
      block-size: 48px;
      padding: 11px;
      border-radius: var(--corner-card);
      background: var(--field);
    }
    img[src$='third-party.svg'] {
      padding: 0;
    }
    .text {
      flex: 1;
      min-inline-size: 0;
      overflow-wrap: anywhere;
    }
    .first {
      display: flex;
      align-items: start;
      justify-content: space-between;
      gap: 8px;
    }
    b {
      font-weight: 550;
    }
    .second,
    .icon {
      color: var(--ink-second);
    }
    .second {
      display: block;
      margin-block-start: 2px;
      font-size: 0.93em;
      line-height: 1.35;
    }
    .state {
      flex: none;
      padding: 2px 8px;
      border-radius: 10px;
      background: var(--chip);
      color: var(--ink-second);
      font-size: 12px;
      font-weight: 550;
      line-height: 16px;
    }
    .active {
      background: var(--good-ground);
      color: var(--good);
    }
    .in_approval {
      background: var(--waiting-ground);
      color: var(--waiting);
    }
  `,
  host: { type: 'button', class: 'card' },
})
export class IntegrationTileComponent {
  /**
   * The address of the picture. The styles drop the padding for an address that ends in
   * third-party.svg, so renaming that file or appending a query brings the padding back.
   */
  readonly image = input.required<string>();
  /** Already in the user's language. */
  readonly heading = input.required<string>();
  /**
   * Serves as both translation key and CSS class of the badge, so a new state needs a text and, if
   * it should stand out, a colour rule. The value inactive keeps the neutral colours, and an empty
   * one hides the badge.
   */
  readonly state = input<'active' | 'inactive' | 'in_approval' | ''>('');
}
