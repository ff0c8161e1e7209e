/*
 * Translates between the flat list that the neighborhood selection works with and the groups by
 * city that a link stores.
 */
import { Component, computed, model, output, viewChild } from '@angular/core';
import { NeighborhoodSelectComponent } from '#properties/inputs/filter/neighborhood-select.component';
import type { SiteLinkQueryParams } from '../site-menu';
import { groupedByCity, type LinkNeighborhood, ungrouped } from './link-rules';

/** Selects the neighborhoods for a link's search. They are stored by city. */
@Component({
  selector: 'site-neighborhood-groups',
  imports: [NeighborhoodSelectComponent],
  template: `<neighborhood-select [neighborhoods]="chosen()" (neighborhoodsChange)="choose($event)" />`,
})
export class SiteNeighborhoodGroupsComponent {
  readonly queryParams = model<SiteLinkQueryParams>({});
  readonly changeUrl = output();
  /**
   * Public, because the link editor calls its `check` before saving.
   */
  readonly place = viewChild.required(NeighborhoodSelectComponent);

  protected readonly chosen = computed(() => ungrouped(this.queryParams().neighborhood));

  protected choose(chosen: readonly LinkNeighborhood[]): void {
    this.queryParams.update((query) => ({ ...query, neighborhood: groupedByCity(chosen) }));
    // Emitted after the update, so a listener that reads the model finds the new neighborhoods.
    this.changeUrl.emit();
  }
}
