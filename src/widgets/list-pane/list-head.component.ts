import { DecimalPipe, NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, computed, inject, input, model, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { TextsService } from '#core/language/texts.service';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { MenuButtonComponent } from '#widgets/page-header/menu-button.component';

/**
 * The head of a list: which smart list it shows, how many there are, and its buttons. The search bar,
 * marked `listSearch` and drawn `@if (head.showsSearch())`, stands below it on desktops and in its place
 * elsewhere. Other content joins the buttons.
 */
@Component({
  selector: 'list-head',
  imports: [DecimalPipe, MenuButtonComponent, NgTemplateOutlet, TranslatePipe],
  templateUrl: './list-head.component.html',
  styleUrl: './list-head.component.css',
})
export class ListHeadComponent {
  /** A translation key. */
  readonly heading = input.required<string>();
  readonly count = input<number>();
  /** Something waits in one of the smart lists. */
  readonly pending = input(false);
  readonly hasFilter = input(false, { transform: booleanAttribute });
  /** Offers to select rows where there is a mouse; a finger holds one. */
  readonly selectable = input(false, { transform: booleanAttribute });
  /** Somebody has opened the search where it isn't always there. */
  readonly searching = model(false);
  readonly listsOpened = output();
  /** With its button, for a popover to stand at. */
  readonly filterOpened = output<HTMLElement>();
  readonly selectionToggled = output();

  readonly onDesktop = computed(() => screenType() === ScreenType.desktop);
  readonly showsSearch = computed(() => this.onDesktop() || this.searching());

  protected readonly screen = inject(Screen);
  protected readonly navigation = inject(Navigation);
  protected readonly locale = inject(TextsService).locale;
}
