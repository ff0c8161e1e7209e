/*
 * Builds the list of tabs for a property and hands it to the general tab bar. A tab without its
 * block or its building is left out, while one that is merely not allowed stays visible but
 * disabled. The selected tab belongs to the parent: a click is only emitted, and the selection
 * moves when the parent changes `tab`.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { Registry } from '#core/navigation/registry';
import { type Tab, TabBarComponent } from '#widgets/details/tab-bar.component';

export type PropertyTab = 'sales_mirror' | 'details' | 'activities' | 'performance';

/** The tabs of a property. Only what there is a block for is offered. */
@Component({
  selector: 'property-tabs',
  imports: [TabBarComponent],
  template: `<tab-bar [tabs]="tabs()" [selected]="tab()" (selectedChange)="changeTab($event)" />`,
})
export class PropertyTabsComponent {
  readonly tab = input.required<PropertyTab>();
  readonly isBuilding = input(false);
  readonly disableActivities = input(false);
  readonly disablePerformance = input(false);
  readonly tabChanged = output<PropertyTab>();

  readonly #registry = inject(Registry);

  protected readonly tabs = computed(() => {
    // Returns a list of one or none, so that spreading it leaves no gap for a hidden tab. With
    // both blocks registered and no building, the result is details, activities and performance.
    const tab = (value: PropertyTab, shown: boolean, disabled = false): Tab[] =>
      shown ? [{ value, name: value, disabled }] : [];
    return [
      ...tab('sales_mirror', this.isBuilding()),
      ...tab('details', true),
      ...tab('activities', this.#registry.hasBlock('timeline'), this.disableActivities()),
      ...tab('performance', this.#registry.hasBlock('property-performance'), this.disablePerformance()),
    ];
  });

  protected changeTab(tab: string): void {
    // The bar deals in plain strings. The cast holds because the values it is given come from
    // `tabs`.
    this.tabChanged.emit(tab as PropertyTab);
  }
}
