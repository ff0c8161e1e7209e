/*
 * Offers the sections of a property as a tab bar and reports choices through `tabChanged`. The
 * parent owns the open tab: nothing here changes `tab`, so the selection moves when the parent
 * passes a new value.
 */
import { Component, computed, input, output } from '@angular/core';
import { type Tab, TabBarComponent } from '#widgets/details/tab-bar.component';

export type PropertyTab = 'sales_mirror' | 'details' | 'activities' | 'performance';

@Component({
  selector: 'property-tabs',
  imports: [TabBarComponent],
  template: `<tab-bar
    class="toolbar"
    [tabs]="tabs()"
    [selected]="tab()"
    (selectedChange)="changeTab($event)"
    (click)="onClick($event)"
  />`,
})
export class PropertyTabsComponent {
  readonly tab = input.required<PropertyTab>();
  readonly isBuilding = input(false);
  readonly disableActivities = input(false);
  readonly disablePerformance = input(false);
  readonly tabChanged = output<PropertyTab>();

  protected readonly tabs = computed((): Tab[] => [
    ...(this.isBuilding() ? [{ value: 'sales_mirror', name: 'sales_mirror' }] : []),
    { value: 'details', name: 'details' },
    { value: 'activities', name: 'activities', disabled: this.disableActivities() },
    { value: 'performance', name: 'performance', disabled: this.disablePerformance() },
  ]);

  /** The tab bar doesn't emit the open tab again. A click on it scrolls up, too. */
  protected onClick({ target }: Event): void {
    // `closest` also finds the selected tab when the click lands on an element inside it. Clicks
    // elsewhere emit nothing here.
    if ((target as Element).closest('[aria-selected=true]')) this.tabChanged.emit(this.tab());
  }

  protected changeTab(tab: string): void {
    // The cast relies on the bar emitting a value from `tabs`. A tab added there needs its value
    // in `PropertyTab`, too.
    this.tabChanged.emit(tab as PropertyTab);
  }
}
