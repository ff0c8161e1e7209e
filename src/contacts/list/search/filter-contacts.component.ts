/*
 * Edits the filter object of a contact list and offers the choices for it. Users, tags and media
 * sources are requested when the component is created and kept as signals, from which the names on
 * offer are computed. Each choice goes through `change`, which writes a new filter into the shared
 * model. The outputs carry no data, so a parent reads the filter from the model.
 */
import { Component, computed, inject, input, model, output, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, type Observable, of } from 'rxjs';
import { toQueryText } from '#core/requests/query-text';
import { UsersService } from '#core/user/users.service';
import { MediaSourceService } from '#settings/media-source.service';
import { SeparateLineComponent } from '#widgets/display/separate-line.component';
import type { ContactFilters } from '../../contact';
import { ContactTagsService } from '../../contact-tags.service';
import { InputCheckboxComponent } from '#widgets/fields/input-checkbox.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { FilterPanelComponent } from '#widgets/list-pane/filter-panel.component';
import { kindNames, kindTags } from '../kind-tags';
import { PickManyComponent } from '#widgets/lists/pick-many.component';

/** The filter of a contact list. It takes effect when the user applies it. */
@Component({
  selector: 'filter-contacts',
  imports: [
    FilterPanelComponent,
    InputCheckboxComponent,
    PickManyComponent,
    SelectFieldComponent,
    SeparateLineComponent,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './filter-contacts.component.html',
  styles: `
    h2 {
      margin: 0;
      font-size: 14px;
    }
    .kinds {
      columns: 2;
    }
    input-checkbox {
      break-inside: avoid;
    }
  `,
})
export class FilterContactsComponent {
  /**
   * A model, so a parent with a two-way binding gets each change at once, independently of
   * `onFilter`.
   */
  readonly filterParams = model.required<ContactFilters>();
  /** Agencies of the type "saas" have fewer kinds of contact. */
  readonly accountType = input('');
  /** Whether to offer the kinds of contact besides the tags. */
  readonly enabledTagsCheckbox = input(true);
  readonly onFilter = output();
  readonly onClose = output();

  protected readonly orders = ['asc', 'desc', 'recently_created'];
  /**
   * `toSignal` needs an injection context, so these lists have to be created in field initializers
   * or the constructor. It subscribes at once and unsubscribes when the component is destroyed.
   */
  readonly #users = listOf(inject(UsersService).getUsers(toQueryText({ with_contacts: true })));
  readonly #allTags = listOf(inject(ContactTagsService).getTags());
  readonly #allSources = listOf(inject(MediaSourceService).getMediaSources());

  protected readonly kinds = computed(() => (this.enabledTagsCheckbox() ? kindNames(this.accountType()) : []));
  protected readonly kindTags = kindTags;
  protected readonly tags = computed(() => namesOf(this.#allTags()));
  /**
   * Inactive sources are not offered, even if the current filter still names one.
   */
  protected readonly sources = computed(() => namesOf(this.#allSources().filter(({ active }) => active)));
  protected readonly managers = computed(() => this.#users().map(({ uid, fullname }) => ({ name: fullname, uid })));
  /**
   * Null while the users are loading, and also if the filter's manager is not among them. It is
   * computed again when the list arrives.
   */
  protected readonly selectedUserName = computed(
    () => this.managers().find(({ uid }) => uid === this.filterParams().manager_id)?.name ?? null,
  );

  /**
   * Merges one level deep into a new object, because a signal doesn't notify if the same object is
   * set again. A given key replaces the old value entirely: `{ tags: [] }` empties the tags and
   * leaves `manager_id` as it was.
   */
  protected change(changes: ContactFilters): void {
    this.filterParams.update((filter) => ({ ...filter, ...changes }));
  }

  protected hasTag(tag: string): boolean {
    return !!this.filterParams().tags?.includes(tag);
  }

  /**
   * Takes the tag out before adding it, so it can't be there twice. With the tags a and b,
   * selecting a gives b, a; deselecting it gives b. Removing the last tag leaves an empty array,
   * not undefined.
   */
  protected onTagSelect(tag: string, wanted: boolean): void {
    const others = this.filterParams().tags?.filter((other) => other !== tag) ?? [];
    this.change({ tags: wanted ? [...others, tag] : others });
  }
}

/** Lists that can't be read stay empty. */
function listOf<T>(list: Observable<T[]>): Signal<readonly T[]> {
  // The error has to be caught before `toSignal`, since reading the signal of a failed observable
  // throws. The initial value lets the computed lists map over an empty array until the answer
  // comes.
  return toSignal(list.pipe(catchError(() => of([]))), { initialValue: [] });
}

const namesOf = (entries: readonly { name: string }[]): string[] => entries.map(({ name }) => name);
