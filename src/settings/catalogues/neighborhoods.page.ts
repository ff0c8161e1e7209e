/*
 * Searches and lists neighborhoods, and opens a form or an options menu for the chosen one. Text
 * from the search box goes into a signal, a settled form of it becomes the question of the paged
 * list, and the list passes that question and a cursor to the service. Edits and menu actions run
 * through CatalogueActions, which holds the function that restarts the list.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { TranslateUtils } from '#core/language/translate-utils';
import { SMALL } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { pagedList } from '#widgets/lists/paged-list';
import { SearchBoxComponent } from '#widgets/search/search-box.component';
import { settledText } from '#widgets/search/settled-text';
import type { Neighborhood } from '../neighborhood';
import { NeighborhoodService } from '../neighborhood.service';
import { CatalogueActions, letterOf } from '#widgets/catalogue/catalogue-actions';
import { CatalogueFrameComponent } from '#widgets/catalogue/catalogue-frame.component';
import { CatalogueRowComponent } from '#widgets/catalogue/catalogue-row.component';
import { NeighborhoodFormComponent } from './neighborhood-form.component';

/**
 * The neighborhoods where the agency works. There may be thousands, so the server searches them and returns them in
 * pages.
 */
@Component({
  selector: 'neighborhoods-page',
  imports: [
    CatalogueFrameComponent,
    CatalogueRowComponent,
    ItemEmptyMessageComponent,
    ListRowDirective,
    LongListComponent,
    SearchBoxComponent,
    TranslatePipe,
  ],
  template: `
    <catalogue-frame heading="neighborhoods" (add)="edit()">
      <search-box
        tools
        permanent
        hint="neighborhoods_search_hint"
        [text]="searchText()"
        (typed)="searchText.set($event)"
        (cleared)="searchText.set('')"
        (left)="searchText.set('')"
      />
      <long-list
        id="neighborhoods"
        [label]="'neighborhoods' | translate"
        [rows]="neighborhoods"
        [heading]="letters()"
        (opened)="edit($event)"
      >
        <catalogue-row
          *listRow="let one of neighborhoods"
          [name]="one.name"
          [more]="placeOf(one)"
          [active]="one.active"
          (edit)="edit(one)"
          (options)="showNeighborhoodOptions($event, one)"
        />
        <item-empty-message whenEmpty icon="map" message="neighborhoods_none" />
        <div listEnd></div>
      </long-list>
    </catalogue-frame>
  `,
})
export class NeighborhoodsPage {
  readonly #service = inject(NeighborhoodService);
  readonly #navigation = inject(Navigation);
  readonly #texts = inject(TranslateUtils);
  /**
   * The list is set up further down, so it is reached through an arrow that runs later.
   */
  readonly #actions = new CatalogueActions(() => this.neighborhoods.restart());

  /**
   * Clearing the search box and leaving it both put this back to '', which returns to the
   * unfiltered question.
   */
  protected readonly searchText = signal('');
  /**
   * The list asks with this signal and not with searchText, so that it doesn't follow the raw text
   * at each key. It has to be set before the list, which reads it during setup.
   */
  readonly #asked = settledText(this.searchText);
  protected readonly letters = computed(() => (screenType() === ScreenType.desktop ? letterOf : undefined));
  protected readonly neighborhoods = pagedList<Neighborhood, string>({
    question: this.#asked,
    // The service's neighborhoods are renamed to rows, as the list expects. The rest of the answer
    // is passed on as it is, so paging details must not be dropped here.
    load: (cursor, text) =>
      this.#service.getNeighborhoods(text, cursor).pipe(map(({ neighborhoods: rows, ...page }) => ({ rows, ...page }))),
  });

  protected placeOf({ zone, city }: Neighborhood): string {
    // An empty zone is filtered out together with its separator. Zone 'Centro' in Campinas gives
    // 'Centro · Campinas, Brasil' if the country's text is 'Brasil', and without the zone just
    // 'Campinas, Brasil'.
    return [zone, `${city.name}, ${this.#texts.translateKnown(city.country)}`].filter(Boolean).join(' · ');
  }

  protected edit(neighborhood?: Neighborhood): Promise<void> {
    // The add button calls this without a neighborhood, so the form's input is undefined and it
    // starts a new entry.
    return this.#actions.after(this.#navigation.openModal(NeighborhoodFormComponent, { neighborhood }, SMALL));
  }

  protected showNeighborhoodOptions(event: Event, neighborhood: Neighborhood): Promise<void> {
    return this.#actions.showOptions(event, {
      name: neighborhood.name,
      active: neighborhood.active,
      edit: () => this.edit(neighborhood),
      // The row itself isn't changed: update gets a copy with the new flag, and the row as the
      // state before it.
      setActive: (active) => this.#service.update({ ...neighborhood, active }, neighborhood),
      remove: () => this.#service.delete(neighborhood),
    });
  }
}
