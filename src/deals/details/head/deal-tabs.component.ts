/*
 * Offers the tabs of a deal and passes the chosen one to the parent, which owns the selection and
 * hands it back as `tab`.
 */
import { Component, computed, input, output } from '@angular/core';
import { TabBarComponent } from '#widgets/details/tab-bar.component';

/**
 * The order here is the order on screen, and `DealTab` follows from this list.
 */
const TABS = ['activities', 'details', 'linked_items'] as const;
export type DealTab = (typeof TABS)[number];

@Component({
  selector: 'deal-tabs',
  imports: [TabBarComponent],
  template: `<tab-bar
    class="toolbar"
    [tabs]="tabs()"
    [selected]="tab()"
    (selectedChange)="tabChanged.emit($any($event))"
    (click)="repeat($event)"
  />`,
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

  /** Another click on the selected tab scrolls to its start. */
  protected repeat({ target }: Event): void {
    // The click may land on an element inside the tab, so look upwards for the selected one.
    if ((target as Element).closest('[aria-selected=true]')) this.tabChanged.emit(this.tab());
  }
}
