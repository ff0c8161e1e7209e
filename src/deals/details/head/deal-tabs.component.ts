import { Component, computed, input, output } from '@angular/core';
import { TabBarComponent } from '#widgets/details/tab-bar.component';

const TABS = ['activities', 'details', 'linked_items'] as const;
export type DealTab = (typeof TABS)[number];

@Component({
  selector: 'deal-tabs',
  imports: [TabBarComponent],
  template: `<tab-bar [tabs]="tabs()" [selected]="tab()" (selectedChange)="tabChanged.emit($any($event))" />`,
  styles: `
    :host {
      display: block;
    }
  `,
})
export class DealTabsComponent {
  readonly tab = input.required<DealTab>();
  readonly hasActivities = input(true);
  readonly tabChanged = output<DealTab>();

  protected readonly tabs = computed(() =>
    TABS.filter((tab) => tab !== 'activities' || this.hasActivities()).map((value) => ({ value, name: value })),
  );
}
