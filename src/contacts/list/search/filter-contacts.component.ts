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
import { OptionChipsComponent } from '#widgets/forms/option-chips.component';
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
    OptionChipsComponent,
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
  `,
})
export class FilterContactsComponent {
  readonly filterParams = model.required<ContactFilters>();
  /** Agencies of the type "saas" have fewer kinds of contact. */
  readonly accountType = input('');
  /** Whether to offer the kinds of contact besides the tags. */
  readonly enabledTagsCheckbox = input(true);
  readonly onFilter = output();
  readonly onClose = output();

  protected readonly orders = ['asc', 'desc', 'recently_created'];
  readonly #users = listOf(inject(UsersService).getUsers(toQueryText({ with_contacts: true })));
  readonly #allTags = listOf(inject(ContactTagsService).getTags());
  readonly #allSources = listOf(inject(MediaSourceService).getMediaSources());

  protected readonly kinds = computed(() => (this.enabledTagsCheckbox() ? kindNames(this.accountType()) : []));
  protected readonly chosenKinds = computed(() =>
    this.kinds().filter((name) => this.filterParams().tags?.includes(kindTags[name]!)),
  );
  readonly #ownTags = computed(() => this.kinds().map((name) => kindTags[name]!));
  protected readonly tags = computed(() => namesOf(this.#allTags()).filter((tag) => !this.#ownTags().includes(tag)));
  protected readonly chosenTags = computed(
    () => this.filterParams().tags?.filter((tag) => !this.#ownTags().includes(tag)) ?? [],
  );
  protected readonly sources = computed(() => namesOf(this.#allSources().filter(({ active }) => active)));
  protected readonly managers = computed(() => this.#users().map(({ uid, fullname }) => ({ name: fullname, uid })));
  protected readonly selectedUserName = computed(
    () => this.managers().find(({ uid }) => uid === this.filterParams().manager_id)?.name ?? null,
  );

  protected change(changes: ContactFilters): void {
    this.filterParams.update((filter) => ({ ...filter, ...changes }));
  }

  protected chooseKinds(names: string | string[] | null): void {
    this.change({ tags: [...[names ?? []].flat().map((name) => kindTags[name]!), ...this.chosenTags()] });
  }

  protected chooseTags(tags: readonly string[]): void {
    this.change({ tags: [...this.chosenKinds().map((name) => kindTags[name]!), ...tags] });
  }
}

/** Lists that can't be read stay empty. */
function listOf<T>(list: Observable<T[]>): Signal<readonly T[]> {
  return toSignal(list.pipe(catchError(() => of([]))), { initialValue: [] });
}

const namesOf = (entries: readonly { name: string }[]): string[] => entries.map(({ name }) => name);
