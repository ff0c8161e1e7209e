import { Component, computed, input, output } from '@angular/core';
import type { ContactTab } from '../../contact-enums';
import { TabBarComponent } from '#widgets/details/tab-bar.component';

/** The tabs of a contact. */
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
  /** The tabs have reached the bar; what follows passes below them. */
  readonly tabFixed = input(false);
  readonly tabChanged = output<ContactTab>();

  protected readonly tabs = computed(() => this.contactTabList().map((value) => ({ value, name: tabName(value) })));
}

/** What a tab is called, as a translation key. */
export function tabName(tab: ContactTab): string {
  return tab === 'deals' ? 'performance' : tab;
}
