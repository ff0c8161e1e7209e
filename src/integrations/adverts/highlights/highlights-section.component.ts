/*
 * Presents the places of one section, or of the banner, and turns what the user does there into
 * outputs. The places come in through `siteHighlight` and no copy is kept, so deleting or moving a
 * property only emits, and the view changes when the parent passes in a new highlight. List
 * indexes start at 0 here, while the positions of an emitted move start at 1.
 */
import type { CdkDragDrop } from '@angular/cdk/drag-drop';
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { propertyName } from '#properties/inputs/property-card';
import { PropertyItemComponent } from '#properties/inputs/property-item.component';
import type { Property } from '#properties/property';
import type { HighlightReorder, SiteHighlightSection } from '#site/highlights/site-highlights';
import { SortableItemComponent } from '#widgets/ordering/sortable-item.component';
import { SortableListComponent } from '#widgets/ordering/sortable-list.component';
import { BANNER } from './highlight-edits';

/** The places for properties in one section of the site or in its banner. */
@Component({
  selector: 'highlights-section',
  imports: [PropertyItemComponent, SortableItemComponent, SortableListComponent, TranslatePipe],
  templateUrl: './highlights-section.component.html',
  styleUrl: './highlights-section.component.css',
  host: { '[class.disabled]': '!enableDragDropMultimedia()' },
})
export class HighlightsSectionComponent {
  readonly section_name = input.required<string>();
  /** "banner" for the banner. */
  readonly section_id = input.required<string | number>();
  readonly siteHighlight = input.required<SiteHighlightSection>();
  /** Whether the user may change the places. */
  readonly enableDragDropMultimedia = input(false);
  readonly deletePropertyEmit = output<{ sectionId: string | number; propertyId: string }>();
  readonly searchPropertyEmit = output<{ property_idx: number; section_name: string }>();
  readonly reorderPropertiesHighlightsEmit = output<HighlightReorder>();

  readonly #navigation = inject(Navigation);
  protected readonly nameOf = propertyName;
  protected readonly isBanner = computed(() => this.section_id() === BANNER);
  protected readonly slots = computed(() => this.siteHighlight().properties);
  /**
   * An empty place stays in the list as a slot whose property is null, so the length of `slots`
   * would count too many.
   */
  protected readonly filled = computed(() => this.slots().filter(({ property }) => property).length);

  protected showProperty({ code, db_id }: Property): void {
    void this.#navigation.push('properties-page', { code, propertyDbId: db_id });
  }

  protected deleteProperty({ db_id }: Property): void {
    // The id goes out as text, because `without` compares it with `String(db_id)` and a number
    // would never match.
    this.deletePropertyEmit.emit({ sectionId: this.section_id(), propertyId: String(db_id) });
  }

  /** The list itself doesn't tell of a place that was dropped where it was. */
  protected dropped({ previousIndex, currentIndex }: CdkDragDrop<unknown>): void {
    // A drop from index 2 onto index 2 emits the positions 3 and 3. `moved` then leaves the order
    // as it is, but the parent still sends the request.
    if (previousIndex === currentIndex) this.reorder({ from: previousIndex, to: currentIndex });
  }

  /**
   * The place at `from` must hold a property, since an empty one would throw here. A move from
   * index 0 to index 2 emits the positions 1 and 3, and `moved(1, 3)` turns A, B, C into B, C, A.
   */
  protected reorder({ from, to }: { from: number; to: number }): void {
    this.reorderPropertiesHighlightsEmit.emit({
      section_id: this.section_id(),
      banner: this.isBanner(),
      property_id: Number(this.slots()[from]!.property!.db_id),
      before_position: from + 1,
      current_position: to + 1,
    });
  }
}
