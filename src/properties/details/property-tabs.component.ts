import { Component, input, output } from '@angular/core';
import type { BlockName } from '#core/navigation/names';
import { type Tab, TabBarComponent } from '#widgets/details/tab-bar.component';

export type PropertyTab = 'sales_mirror' | 'details' | 'activities' | 'performance';
type OfferedTab = Tab & { value: PropertyTab };

/** The tabs of a property, the first one first. Only what there is a block for is offered. */
export function tabsOf(
  {
    isBuilding,
    disableActivities,
    disablePerformance,
  }: Record<'isBuilding' | 'disableActivities' | 'disablePerformance', boolean>,
  hasBlock: (name: BlockName) => boolean,
): OfferedTab[] {
  const tab = (value: PropertyTab, shown: boolean, disabled = false): OfferedTab[] =>
    shown ? [{ value, name: value, disabled }] : [];
  return [
    ...tab('sales_mirror', isBuilding && hasBlock('property-sales-mirror')),
    ...tab('details', true),
    ...tab('activities', hasBlock('timeline'), disableActivities),
    ...tab('performance', hasBlock('property-performance'), disablePerformance),
  ];
}

@Component({
  selector: 'property-tabs',
  imports: [TabBarComponent],
  template: `<tab-bar [tabs]="offered()" [selected]="tab()" (selectedChange)="tabChanged.emit($any($event))" />`,
})
export class PropertyTabsComponent {
  readonly offered = input.required<readonly OfferedTab[]>();
  readonly tab = input.required<PropertyTab>();
  readonly tabChanged = output<PropertyTab>();
}
