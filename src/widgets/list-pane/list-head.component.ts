import { DecimalPipe, NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, computed, inject, input, model, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { TextsService } from '#core/language/texts.service';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { MenuButtonComponent } from '#widgets/page-header/menu-button.component';

/**
 * The head of a list: the chosen smart list, the number of rows, and buttons. The search bar, marked `listSearch` and
 * drawn `@if (head.showsSearch())`, stands below it on desktops and replaces it elsewhere. With `searchOpens` it replaces
 * the head everywhere. Other content is added to the buttons.
 */
@Component({
  selector: 'list-head',
  imports: [DecimalPipe, MenuButtonComponent, NgTemplateOutlet, TranslatePipe],
  templateUrl: './list-head.component.html',
  styleUrl: './list-head.component.css',
  host: { '[class.search-opens]': 'searchOpens()' },
})
export class ListHeadComponent {
  /** A translation key. */
  readonly heading = input.required<string>();
  readonly count = input<number>();
  /** Shows a dot: one of the smart lists has something new. */
  readonly pending = input(false);
  readonly hasFilter = input(false, { transform: booleanAttribute });
  /** Shows the button that starts a selection, on devices with a mouse. On touch screens a long press selects. */
  readonly selectable = input(false, { transform: booleanAttribute });
  /** On desktops, too, a button opens the search. */
  readonly searchOpens = input(false, { transform: booleanAttribute });
  /** Whether the search is open, on screens where it isn't always visible. */
  readonly searching = model(false);
  readonly listsOpened = output();
  /** Emits the filter button, where a popover can open. */
  readonly filterOpened = output<HTMLElement>();
  readonly selectionToggled = output();

  readonly onDesktop = computed(() => screenType() === ScreenType.desktop);
  protected readonly hasSearchButton = computed(() => !this.onDesktop() || this.searchOpens());
  readonly showsSearch = computed(() => !this.hasSearchButton() || this.searching());

  protected readonly screen = inject(Screen);
  protected readonly navigation = inject(Navigation);
  protected readonly locale = inject(TextsService).locale;
}
