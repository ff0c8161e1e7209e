/*
 * Hands a paged list to `long-list`, which draws a heading for each group and a row for each
 * entry. The card inside a row comes from a template that the host projects, while this component
 * adds the connecting line and marks where a group ends. Keyboard opening is handled by one
 * listener on the list, which passes Enter on to the clickable part of the card.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, contentChild, inject, input, ViewEncapsulation } from '@angular/core';
import { Dates } from '#core/dates/dates.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { SeparateLineComponent } from '#widgets/display/separate-line.component';
import { ListHeadingDirective, ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import type { PagedList } from '#widgets/lists/paged-list';
import type { EntryRow } from './entry-rows';

/** Entries along a line, grouped by period. `*listRow` renders the card of an entry. */
@Component({
  selector: 'entry-list',
  imports: [
    ItemEmptyMessageComponent,
    ListHeadingDirective,
    ListRowDirective,
    LongListComponent,
    NgTemplateOutlet,
    SeparateLineComponent,
  ],
  template: `
    <long-list
      inPage
      [rows]="rows()"
      [label]="label()"
      [heading]="groupOf"
      [failedText]="failedText()"
      (keydown.enter)="openRow($event)"
    >
      <ng-container *listHeading="let group">{{ titleOf(group) }}</ng-container>
      <div *listRow="let row of rows()" class="entry">
        <ng-container *ngTemplateOutlet="card().template; context: { $implicit: row }" />
        <separate-line [class.last-item-separate-line]="lastOfGroups().has(row.key)" />
      </div>
      <item-empty-message whenEmpty message="timeline_item_not_found" />
    </long-list>
  `,
  styleUrl: './entry-list.component.css',
  // Scoped styles don't apply to the rows, which `long-list` renders.
  encapsulation: ViewEncapsulation.None,
  host: { class: 'card' },
})
export class EntryListComponent<T> {
  readonly rows = input.required<PagedList<EntryRow<T>>>();
  readonly label = input.required<string>();
  readonly failedText = input.required<string>();

  readonly #dates = inject(Dates);
  readonly #texts = inject(TranslateUtils);
  /**
   * Finds the `*listRow` that the host projects, not the one in this component's own template. It
   * is required, so reading it without such a template throws.
   */
  protected readonly card = contentChild.required<ListRowDirective<EntryRow<T>>>(ListRowDirective);
  protected readonly groupOf = (row: EntryRow<T>): string => row.group;
  protected readonly lastOfGroups = computed(() => {
    // Compares each row with the next one: for today, today, 2026-03 it picks the second and third
    // rows. After the last row the neighbour is undefined, so that row counts too. This works only
    // if rows of a group are adjacent, which `inGroups` ensures in `EntryPages`.
    const last = (row: EntryRow<T>, i: number, all: readonly EntryRow<T>[]): boolean => row.group !== all[i + 1]?.group;
    return new Set(
      this.rows()
        .rows()
        .filter(last)
        .map((row) => row.key),
    );
  });

  protected titleOf(group: string): string {
    if (group === 'future' || group === 'today') return this.#texts.getTranslation(group);
    // A month needs a day to be formatted, hence "-01". If today is in 2026, "2026-03" is shown as
    // the month alone, and "2025-12" with its year.
    return this.#dates.format(
      `${group}-01`,
      group.slice(0, 4) === this.#dates.today().slice(0, 4) ? 'MMM' : 'MMM yyyy',
    );
  }

  /** Enter on a focused row opens its entry, like a click on the marker or heading that does so. */
  protected openRow({ target }: Event): void {
    // Enter also bubbles up from buttons and links inside a row. The role check ignores those,
    // otherwise they would open the entry in addition to their own action. Cards without a
    // clickable part do nothing.
    if (target instanceof HTMLElement && target.role === 'row')
      target.querySelector<HTMLElement>('.marker[role=button], .head > [role=button]')?.click();
  }
}
