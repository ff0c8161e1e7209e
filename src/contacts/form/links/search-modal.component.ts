/*
 * Puts the contact search into a modal screen with a header. The inputs set by the opener are
 * handed to the search, and what the user selects becomes the result with which the screen closes.
 * Closing the search without a selection closes the screen without a result.
 */
import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { ResultOf } from '#core/navigation/names';
import { Screen } from '#core/navigation/screen';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import {
  type SearchContactOption,
  SearchContactOptionEnum,
  type SearchOption,
  SearchOptionEnum,
} from '../../contact-enums';
import { SearchContactComponent } from '../../inputs/search-contact.component';

/** A picker for one or several contacts or users. */
@Component({
  selector: 'search-modal',
  imports: [PageHeaderComponent, SearchContactComponent, TranslatePipe],
  template: `
    <page-header [title]="heading() | translate" />
    <search-contact
      [title]="heading() | translate"
      [searchOption]="searchOption()"
      [searchContactOption]="searchContactOption()"
      [multipleSelection]="multipleSelection()"
      [getUsers]="getUsers()"
      [creates]="creates()"
      (emityEntity)="screen.close($event)"
      (onClose)="screen.close()"
    />
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      min-block-size: min(560px, 80dvh);
    }
    search-contact {
      flex: 1;
    }
  `,
})
export class SearchModalComponent {
  readonly searchOption = input<SearchOption>(SearchOptionEnum.Contact);
  readonly searchContactOption = input<SearchContactOption>(SearchContactOptionEnum.All);
  /** A translation key or a text. */
  readonly title = input('');
  /**
   * The transform also accepts attribute notation: a bare attribute counts as true and the text
   * "false" as false.
   */
  readonly multipleSelection = input(false, { transform: booleanAttribute });
  readonly getUsers = input(false, { transform: booleanAttribute });
  /**
   * On by default, unlike the two switches above, so an opener that doesn't want it must pass
   * false.
   */
  readonly creates = input(true, { transform: booleanAttribute });
  readonly screen = inject<Screen<ResultOf<'SearchModalComponent'>>>(Screen);
  /**
   * A title from the opener wins, and an empty one counts as none. The template pipes the outcome
   * through `translate`, which by default returns a text that isn't a known key unchanged.
   */
  protected readonly heading = computed(
    () => this.title() || (this.searchOption() === SearchOptionEnum.User ? 'user' : 'contact'),
  );
}
