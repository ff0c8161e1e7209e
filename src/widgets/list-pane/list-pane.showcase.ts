/*
 * Puts the parts of a list pane together over sample people, so that search, filter, selection,
 * adding and bulk deletion can be tried with local data. `#all` holds the people, and `shown`
 * derives the visible rows from it, the search and the note filter. The head's count, the result
 * strip and the long list all read `shown`, so they agree. `view` names the panel that covers the
 * list.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { of, throwError } from 'rxjs';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import type { Selection } from '#widgets/lists/list-selection';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { people } from '#widgets/lists/showcase-people';
import { FieldSearchBarComponent } from '#widgets/search/field-search-bar.component';
import type { FieldSearch, SearchField } from '#widgets/search/search-field';
import { AddButtonComponent } from './add-button.component';
import { BulkWork } from './bulk-work.service';
import { FilterPanelComponent } from './filter-panel.component';
import { ListHeadComponent } from './list-head.component';
import { ListPaneComponent } from './list-pane.component';
import { OfflineStripComponent } from './offline-strip.component';
import { PanePanelComponent } from './pane-panel.component';
import { ResultStripComponent } from './result-strip.component';

/**
 * Each panel has both `#over` and `over`: the reference lets `list-pane` notice the panel and make
 * the rows inert, and the attribute places it in the covering layer. When the filter is applied,
 * its switch is read before `view` changes, which removes the panel.
 */
@Component({
  selector: 'list-pane-showcase',
  imports: [
    AddButtonComponent,
    FieldSearchBarComponent,
    FilterPanelComponent,
    ListHeadComponent,
    ListPaneComponent,
    ListRowDirective,
    ListTextComponent,
    LongListComponent,
    OfflineStripComponent,
    PanePanelComponent,
    ResultStripComponent,
    SwitchFieldComponent,
  ],
  template: `
    <list-pane class="card">
      <list-head
        #head
        heading="contacts"
        hasFilter
        selectable
        [count]="shown().length"
        (listsOpened)="view.set('lists')"
        (filterOpened)="view.set('filter')"
        (selectionToggled)="selected.set(selected() ? undefined : nobody)"
      >
        <add-button [options]="[{ name: 'person', icon: 'person' }]" (chosen)="add()" />
        @if (head.showsSearch()) {
          <field-search-bar
            listSearch
            [permanent]="head.onDesktop()"
            [searchFields]="fields()"
            [(searchText)]="typed"
            (searched)="search.set($event)"
            (cleared)="search.set(undefined)"
            (hideSearch)="head.searching.set(false); clear()"
          />
        }
      </list-head>
      @if (offline()) {
        <offline-strip />
      }
      @if (search() || withNote()) {
        <result-strip (cleared)="clear()">{{ shown().length }} found. </result-strip>
      }
      <long-list label="People" selectable [rows]="shown()" [(selected)]="selected">
        <list-text *listRow="let person of shown()" [main]="person.name" [more]="person.phone" />
        <button selectionAction type="button" class="button" (click)="remove()">Delete</button>
      </long-list>
      @if (view() === 'filter') {
        <filter-panel #over over (applied)="withNote.set(note.checked()); view.set('')" (closed)="view.set('')">
          <switch-field #note label="With a note" [checked]="withNote()" />
        </filter-panel>
      }
      @if (view() === 'lists') {
        <pane-panel #over over heading="settings" (closed)="view.set('')">
          <switch-field class="padded" label="Without a connection" [(checked)]="offline" />
        </pane-panel>
      }
    </list-pane>
  `,
  styles: `
    list-pane {
      inline-size: min(384px, 100%);
      block-size: 640px;
      overflow: clip;
    }
    .padded {
      margin: 16px;
    }
  `,
})
export class ListPaneShowcase {
  readonly #bulk = inject(BulkWork);
  readonly #all = signal(people(200));
  protected readonly view = signal('');
  /**
   * The text in the search bar. It narrows only the suggestions; the rows wait for `search`, which
   * is set when the bar emits `searched`.
   */
  protected readonly typed = signal('');
  protected readonly search = signal<FieldSearch | undefined>(undefined);
  /**
   * Changes only when the filter is applied. Closing the panel destroys its switch, so a change
   * that wasn't applied is lost, and the next opening starts from this value.
   */
  protected readonly withNote = signal(false);
  /**
   * Bound both ways to its switch, so unlike the note filter it takes effect at once.
   */
  protected readonly offline = signal(false);
  /**
   * Undefined means that no selection is going on. An empty set is truthy, so it stands for a
   * started selection with nothing checked, and the head's button toggles between the two.
   */
  protected readonly selected = signal<Selection>(undefined);
  /**
   * Used for each start of a selection, so nothing may be added to it in place.
   */
  protected readonly nobody: Selection = new Set();

  protected readonly fields = computed((): SearchField[] => {
    // `flatMap` filters and maps in one step: a string adds a name, an empty array adds none. If
    // ten names match, the first four are suggested.
    const names = this.#all().flatMap(({ name }) => (holds(name, this.typed()) ? name : []));
    return [
      { value: null },
      { value: 'phone', display_value: 'phone' },
      { value: 'name', display_value: 'name', references: names.slice(0, 4) },
    ];
  });
  /**
   * Only the field 'phone' searches the numbers; any other field, or none, searches the names.
   * Both conditions must hold: a search for "12" in 'phone' with the note filter on leaves people
   * whose number contains 12 and who have a note.
   */
  protected readonly shown = computed(() => {
    const { field, text = '' } = this.search() ?? {};
    return this.#all().filter(
      ({ name, phone, note }) => holds(field === 'phone' ? phone : name, text) && (note || !this.withNote()),
    );
  });

  /**
   * The strip stands for the search and the note filter alike, so its button has to reset both.
   * `typed` is reset too, or the bar would keep the old text above unfiltered rows.
   */
  protected clear(): void {
    this.typed.set('');
    this.search.set(undefined);
    this.withNote.set(false);
  }

  protected add(): void {
    // Builds a new array, because a signal that gets the same array back doesn't notify `shown`.
    // With 200 people, the last of `people(1200)` is put first.
    this.#all.update((all) => [people(all.length + 1000).at(-1)!, ...all]);
  }

  /** People with a note are refused. */
  protected remove(): void {
    // `BulkWork` asks first, so cancelling leaves `#all` as it is. Nothing here waits for the end,
    // as `settled` updates the rows.
    void this.#bulk.run({
      action: 'delete',
      items: this.#all().filter(({ db_id }) => this.selected()?.has(db_id)),
      nameOf: ({ name }) => name,
      // The error is a translation key, as `BulkWork` passes it on to the notice and the list of
      // failures. Of three people, one of them with a note, two are deleted, and the third is
      // listed with this reason.
      step: ({ note }) => (note ? throwError(() => 'error_on_delete') : of(true)),
      // Removes only the people whose step succeeded. They are compared by identity, not by
      // `db_id`.
      settled: (done) => this.#all.update((all) => all.filter((person) => !done.includes(person))),
    });
  }
}

/**
 * Ignores case: "Anna Berg" holds "BER". It can stand below the class because it is called only
 * after the module has loaded.
 */
const holds = (text: string, part: string): boolean => text.toLowerCase().includes(part.toLowerCase());
