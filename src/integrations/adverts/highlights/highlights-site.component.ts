/*
 * Loads the site's highlights, lists the banner and the sections, and saves what the user changes
 * in them. The loaded record stays in `site`, and `sections` shows it with the pending edits on
 * top, so a change appears before the server has answered. Choosing, deleting and moving each
 * build an edit and a matching request and hand both to `#write`. After a success the edit becomes
 * part of the stored record; after a failure it is dropped and the record is read again.
 */
import { Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, type Observable, tap } from 'rxjs';
import { NoticeService } from '#core/notices/notice.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { KeptReading } from '#core/requests/reading';
import { PropertyPicker } from '#properties/inputs/property-picker.service';
import type { HighlightReorder, SiteHighlights } from '#site/highlights/site-highlights';
import { SiteHighlightsService } from '#site/highlights/site-highlights.service';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { type Edit, PendingEdits } from '../pending-edits';
import { BANNER, inSection, moved, placed, without } from './highlight-edits';
import { HighlightsSectionComponent } from './highlights-section.component';

/** Chooses and sorts the properties on the site's home page. */
@Component({
  selector: 'highlights-site',
  imports: [HighlightsSectionComponent, ItemEmptyMessageComponent, ReadingNoteComponent, TranslatePipe],
  template: `
    @if (sections(); as sections) {
      @if (sections.length) {
        <p>{{ (enableDragDropMultimedia() ? 'advert_highlights_hint' : 'advert_read_only') | translate }}</p>
      }
      @for (section of sections; track section.db_id) {
        <highlights-section
          [section_name]="section.name"
          [section_id]="section.db_id"
          [siteHighlight]="section.highlight"
          [enableDragDropMultimedia]="enableDragDropMultimedia()"
          (searchPropertyEmit)="searchProperty(section.db_id, $event.property_idx)"
          (deletePropertyEmit)="deleteProperty($event)"
          (reorderPropertiesHighlightsEmit)="reorderPropertiesHighlights($event)"
        />
      } @empty {
        <item-empty-message icon="star_outline" message="advert_no_highlights" />
      }
    } @else {
      <reading-note [failure]="site.failureText()" (again)="site.again()" />
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 24px;
    }
    p {
      margin: 0 0 -8px;
      color: var(--ink-second);
    }
  `,
})
export class HighlightsSiteComponent {
  readonly #service = inject(SiteHighlightsService);
  readonly #permissions = inject(PermissionStoreService);
  readonly #picker = inject(PropertyPicker);
  readonly #notices = inject(NoticeService);
  readonly #edits = new PendingEdits<SiteHighlights>();

  /**
   * The access level comes with the record, so each reading that succeeds also defines the
   * permission on which `enableDragDropMultimedia` depends. A missing level is defined as null.
   */
  protected readonly site = new KeptReading(
    () =>
      this.#service
        .getHighlights()
        .pipe(
          tap(({ accessLevel }) =>
            this.#permissions.define({ at: 'site_highlights', access_level: accessLevel ?? null }),
          ),
        ),
    'advert_highlights_error_get',
  );
  protected readonly enableDragDropMultimedia = computed(
    () => !!this.#permissions.hasOneDefined({ permission_at: 'site_highlights', permissions_needed: ['true'] }),
  );
  /**
   * Undefined means that no record has been stored yet, and the template then shows the reading
   * note. An empty array means a record without sections, which shows the empty message instead.
   */
  protected readonly sections = computed(() => {
    const stored = this.site.value();
    if (!stored) return undefined;
    const { sitePages, sections } = this.#edits.over(stored);
    // The banner gets the shape of a section, with "banner" as its id, so that the template needs
    // no second case and `inSection` can recognize it. It comes first, and is left out if the
    // search type is another one.
    const banner =
      sitePages.search_type === BANNER ? [{ name: BANNER, db_id: BANNER, highlight: sitePages.banner }] : [];
    return [...banner, ...Object.entries(sections).map(([name, section]) => ({ name, ...section }))];
  });

  constructor() {
    // A new reading defines the access level again after the permission rules have changed.
    this.#permissions.rulesChanged.pipe(takeUntilDestroyed()).subscribe(() => void this.site.again());
  }

  protected async searchProperty(sectionId: string | number, index: number): Promise<void> {
    const property = await this.#picker.pickOne({
      sectionId: String(sectionId),
      chooseOnClick: true,
      notAllowMultiple: true,
      statusOnly: true,
    });
    // Nothing is sent if the user chose no property. The edit counts places from 0 and the request
    // from 1, so index 0 is sent as position 1.
    if (property)
      await this.#write(inSection(sectionId, placed(property, index)), () =>
        this.#service.addProperty(sectionId, property.db_id, index + 1),
      );
  }

  protected deleteProperty(removal: { sectionId: string | number; propertyId: string }): Promise<void> {
    return this.#write(inSection(removal.sectionId, without(removal.propertyId)), () =>
      this.#service.deleteProperty(removal),
    );
  }

  protected reorderPropertiesHighlights(move: HighlightReorder): Promise<void> {
    // Both positions already start at 1, as `moved` expects, so the same move serves the edit and
    // the request unchanged.
    const edit = inSection(move.section_id, moved(move.before_position, move.current_position));
    return this.#write(edit, () => this.#service.reorderPropertiesHighlights(move));
  }

  async #write(edit: Edit<SiteHighlights>, request: () => Observable<unknown>): Promise<void> {
    // An answer asked for before this change could otherwise replace the stored record and hide a
    // change that was already kept.
    this.site.stop();
    // Runs only after a successful request, just before the edit leaves the pending ones. If there
    // is no stored record, it stays undefined.
    const keep = (): void => this.site.value.update((site) => site && edit(site));
    // The request is passed as a function, because it must start only when the earlier writes are
    // done. `firstValueFrom` rejects if the request completes without a value, so that counts as a
    // failure too.
    if (await this.#edits.run(edit, () => firstValueFrom(request()), keep)) return;
    this.#notices.error('advert_highlights_error_save');
    // Other users may have moved places in the meantime, so read them again.
    await this.#edits.whenSettled();
    // The writes queued before the wait have ended by now, so the answer can include them.
    void this.site.again();
  }
}
