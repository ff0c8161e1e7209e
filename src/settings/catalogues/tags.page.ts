/*
 * Lists contact tags with a filter between the user's own and all of them, and adds, renames or
 * deletes them. The tags are loaded once as one page, and the filter works on the loaded rows
 * without asking the server. Opening a row, the row's edit button and the menu lead to the same
 * form method. CatalogueActions holds the function that restarts the list.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map, type Observable } from 'rxjs';
import { type ContactTag, ContactTagsService } from '#contacts/contact-tags.service';
import { SMALL } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { RadioGroupComponent } from '#widgets/fields/radio-group.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { pagedList } from '#widgets/lists/paged-list';
import { CatalogueActions } from '#widgets/catalogue/catalogue-actions';
import { CatalogueFrameComponent } from '#widgets/catalogue/catalogue-frame.component';
import { CatalogueRowComponent } from '#widgets/catalogue/catalogue-row.component';
import { NameFormComponent } from '#widgets/catalogue/name-form.component';

/** The tags of contacts. Built-in ones can't be changed. */
@Component({
  selector: 'tags',
  imports: [
    CatalogueFrameComponent,
    CatalogueRowComponent,
    ItemEmptyMessageComponent,
    ListRowDirective,
    LongListComponent,
    RadioGroupComponent,
    TranslateKnownPipe,
    TranslatePipe,
  ],
  template: `
    <catalogue-frame heading="tags" (add)="tagFormAlert()">
      <radio-group tools segments [label]="'filter' | translate" [options]="smartLists" [(value)]="smartList" />
      <long-list [label]="'tags' | translate" [rows]="shown()" (opened)="tagFormAlert($event)">
        <catalogue-row
          *listRow="let tag of shown()"
          [name]="tag.name | translateKnown"
          [mark]="tag.default ? 'catalogue_default' : ''"
          [locked]="tag.default"
          (edit)="tagFormAlert(tag)"
          (options)="showTagOptions($event, tag)"
        />
        <item-empty-message whenEmpty icon="sell" message="tags_none_own" />
        <div listEnd></div>
      </long-list>
    </catalogue-frame>
  `,
})
export class TagsComponent {
  readonly #service = inject(ContactTagsService);
  readonly #navigation = inject(Navigation);
  /**
   * The tags are set on the next line, so they can be named here just because the arrow runs
   * later.
   */
  readonly #actions = new CatalogueActions(() => this.#tags.restart());
  /**
   * The service gives the tags without pages, so the answer is wrapped as one page of rows.
   */
  readonly #tags = pagedList<ContactTag>({ load: () => this.#service.getTags().pipe(map((rows) => ({ rows }))) });

  protected readonly smartLists = [
    { value: 'only_custom_tags', name: 'only_custom_tags' },
    { value: 'all', name: 'tags_all' },
  ];
  /**
   * These values must match the options above. Anything other than 'all', null included, hides the
   * built-in tags.
   */
  protected readonly smartList = signal<string | null>('only_custom_tags');
  protected readonly shown = computed(() => {
    const all = this.#tags.rows();
    // The list gets one of two things: the paged list itself, or a plain array of the user's tags.
    // While no rows are there, the paged list is passed even under the filter, since a bare empty
    // array would say nothing about loading. Of 5 loaded tags with 2 built in, the filter leaves
    // 3.
    return this.smartList() === 'all' || !all.length ? this.#tags : all.filter((tag) => !tag.default);
  });

  protected async tagFormAlert(tag?: ContactTag): Promise<void> {
    // A locked row can still be opened from the list, so the rule has to be kept here as well.
    if (tag?.default) return;
    // Whether a tag was given decides between update and create. An update keeps the tag's other
    // properties, and a new tag is marked as not built in.
    const store = ({ name }: { name: string }): Observable<unknown> =>
      tag ? this.#service.updatedTag({ ...tag, name }, tag.db_id!) : this.#service.createTag({ name, default: false });
    // For a new tag the name is undefined, so the form has no name to start from.
    const params = { heading: tag ? 'tag_edit' : 'tag_new', renameHint: 'tag_rename_hint', name: tag?.name, store };
    await this.#actions.after(this.#navigation.openModal(NameFormComponent, params, SMALL));
  }

  protected showTagOptions(event: Event, tag: ContactTag): Promise<void> {
    // Neither active nor setActive is passed, as tags are just renamed or deleted here. Deleting
    // has its own question.
    return this.#actions.showOptions(event, {
      name: tag.name,
      edit: () => this.tagFormAlert(tag),
      remove: () => this.#service.deleteTag(tag.db_id!),
      question: 'tag_delete_question',
    });
  }
}
