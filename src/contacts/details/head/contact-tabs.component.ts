/*
 * Turns a list of tab values into titled entries for the shared tab bar and passes the user's
 * choice on. The current tab comes from the parent, which has to update it after the event, as no
 * selection is stored here.
 */
import { Component, computed, input, output } from '@angular/core';
import type { ContactTab } from '../../contact-enums';
import { TabBarComponent } from '#widgets/details/tab-bar.component';

@Component({
  selector: 'contact-tabs',
  imports: [TabBarComponent],
  template: `<tab-bar
    [class.fixed]="tabFixed()"
    [tabs]="tabs()"
    [selected]="tab()"
    (selectedChange)="tabChanged.emit($any($event))"
  />`,
  styles: `
    :host {
      display: block;
    }
    .fixed {
      box-shadow: 0 2px 8px rgb(19 42 58 / 12%);
    }
  `,
})
export class ContactTabsComponent {
  readonly contactTabList = input.required<readonly ContactTab[]>();
  readonly tab = input.required<ContactTab>();
  /** Whether the tabs stick to the bar, with the content scrolling below them. */
  readonly tabFixed = input(false);
  readonly tabChanged = output<ContactTab>();

  protected readonly tabs = computed(() => this.contactTabList().map((value) => ({ value, name: tabName(value) })));
}

/** The translation key of a tab's title. */
export function tabName(tab: ContactTab): string {
  // Only "deals" has a title key of its own; the other values serve as their own key.
  return tab === 'deals' ? 'performance' : tab;
}
