/*
 * Fills a card that has nothing to list with an icon, a message and, if given, a hint and a
 * button. The caller passes translation keys and a page name; the page name both selects the
 * button's label and is the target of the navigation. The icon is drawn here, with its own ring,
 * and not by the message component.
 */
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';

/** Shown on an empty card: what will fill it, and a button to begin. */
@Component({
  selector: 'card-empty',
  imports: [ItemEmptyMessageComponent, TranslatePipe],
  template: `
    <i class="icon" aria-hidden="true">{{ icon() }}</i>
    <item-empty-message icon="" [message]="message()" />
    @if (hint()) {
      <p>{{ hint() | translate }}</p>
    }
    @if (leadsTo(); as page) {
      <button type="button" class="button" (click)="navigation.push(page)">{{ ways[page] | translate }}</button>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex: 1;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      padding: 16px 28px 24px;
      text-align: center;
    }
    .icon {
      box-sizing: content-box;
      margin-block-end: 28px;
      padding: 18px;
      border-radius: 50%;
      background: var(--chip);
      box-shadow: 0 0 0 12px var(--field);
      color: var(--brand-second);
      font-size: 30px;
    }
    :host item-empty-message {
      padding: 0;
      color: var(--ink);
      font-weight: 600;
    }
    p {
      margin: 4px 0 0;
      color: var(--ink-second);
      font-size: 14px;
      line-height: 20px;
      text-wrap: balance;
    }
    .button {
      margin-block-start: 16px;
    }
  `,
})
export class CardEmptyComponent {
  readonly icon = input.required<string>();
  /** Translation keys. */
  readonly message = input('message_empty_card');
  /**
   * Left empty, it adds no paragraph. The media source card does so when just the chosen period is
   * empty.
   */
  readonly hint = input('');
  /**
   * Without a page there is no button. These names are passed to the navigation unchanged, and
   * each needs a label in ways.
   */
  readonly leadsTo = input<'deals' | 'contacts-page' | 'properties-page'>();

  protected readonly navigation = inject(Navigation);
  /**
   * Button labels by page. 'contacts-page', for example, shows the text of 'go_to_contacts'. A
   * page added to leadsTo needs an entry here too.
   */
  protected readonly ways = {
    deals: 'go_to_deals',
    'contacts-page': 'go_to_contacts',
    'properties-page': 'go_to_properties',
  };
}
