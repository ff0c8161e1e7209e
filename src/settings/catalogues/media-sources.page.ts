/*
 * Shows the sources of contacts in one list and opens a name form or an options menu for a row.
 * The name form gets a store function, which chooses between insert and update by db_id. The menu
 * gets functions built from the same service. CatalogueActions holds the function that restarts
 * the list, so changes made through it can be shown.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map, type Observable } from 'rxjs';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { SMALL } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { pagedList } from '#widgets/lists/paged-list';
import { fillMediaSource, type MediaSource, NO_MEDIA_SOURCE } from '../media-source';
import { MediaSourceService } from '../media-source.service';
import { CatalogueActions, letterOf } from '#widgets/catalogue/catalogue-actions';
import { CatalogueFrameComponent } from '#widgets/catalogue/catalogue-frame.component';
import { CatalogueRowComponent } from '#widgets/catalogue/catalogue-row.component';
import { NameFormComponent } from '#widgets/catalogue/name-form.component';

/** The sources of contacts. Adverts refer to a portal by its name, so a portal can only be deactivated. */
@Component({
  selector: 'media-sources-page',
  imports: [
    CatalogueFrameComponent,
    CatalogueRowComponent,
    ListRowDirective,
    LongListComponent,
    TranslateKnownPipe,
    TranslatePipe,
  ],
  template: `
    <catalogue-frame heading="media_source" (add)="edit()">
      <long-list [label]="'media_source' | translate" [rows]="sources" [heading]="letters()" (opened)="edit($event)">
        <catalogue-row
          *listRow="let source of sources"
          [class.default]="source.default"
          [name]="source.name | translateKnown"
          [locked]="source.name === noSource"
          [active]="source.active"
          [mark]="source.settings ? 'catalogue_portal' : source.default ? 'catalogue_default' : ''"
          (edit)="source.settings ? showOptions($event, source) : edit(source)"
          (options)="showOptions($event, source)"
        />
        <div listEnd></div>
      </long-list>
    </catalogue-frame>
  `,
})
export class MediaSourcesPage {
  readonly #service = inject(MediaSourceService);
  readonly #navigation = inject(Navigation);
  /**
   * The arrow reads sources when it is called, not here, so it may name a field that is set
   * further down.
   */
  readonly #actions = new CatalogueActions(() => this.sources.restart());

  /** Contacts without a source have this one. */
  protected readonly noSource = NO_MEDIA_SOURCE;
  /**
   * Without a heading function, as on screens other than desktop, the list gets no letters.
   */
  protected readonly letters = computed(() => (screenType() === ScreenType.desktop ? letterOf : undefined));
  protected readonly sources = pagedList<MediaSource>({
    // The service returns the whole list, so it is wrapped as a page that has rows and nothing
    // else.
    load: () => this.#service.getMediaSources().pipe(map((rows) => ({ rows }))),
  });

  protected async edit(source = fillMediaSource()): Promise<void> {
    // Opening a row calls this method for locked and portal rows too, so they have to be turned
    // away here and not just in the row's buttons.
    if (source.settings || source.name === this.noSource) return;
    // A renamed source is no longer one of the defaults.
    const store = ({ name }: { name: string }): Observable<unknown> => {
      // The copy keeps the other properties of the source, and the untouched source goes along to
      // update as the state before the edit.
      const edited = { ...source, name, default: false };
      return source.db_id ? this.#service.update(edited, source) : this.#service.insert(edited);
    };
    const heading = source.db_id ? 'media_source_edit' : 'media_source_new';
    const params = { heading, renameHint: 'catalogue_rename_hint', name: source.name, store };
    await this.#actions.after(this.#navigation.openModal(NameFormComponent, params, SMALL));
  }

  protected showOptions(event: Event, source: MediaSource): Promise<void> {
    // For a source with settings, edit and remove are false instead of functions, which leaves
    // setActive as the one action passed.
    return this.#actions.showOptions(event, {
      name: source.name,
      active: source.active,
      edit: !source.settings && (() => this.edit(source)),
      // The entry holds the same fact twice, so both flags change together: switching off sends
      // active false and inactive true.
      setActive: (active) => this.#service.update({ ...source, active, inactive: !active }, source),
      remove: !source.settings && (() => this.#service.delete(source)),
    });
  }
}
