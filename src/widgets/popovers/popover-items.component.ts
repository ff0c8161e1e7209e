/*
 * Shows entries in a ChoiceListComponent and closes the screen with the one that is chosen. The
 * list handles mouse, keyboard and disabled rows; this component supplies stateOf, which turns a
 * PopoverItem into what the list needs, and a template for the visible row. No entry is reported
 * as selected, so keyboard focus starts at the first enabled row. An empty array adds a message
 * below the empty list.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { Screen } from '#core/navigation/screen';
import { ChoiceListComponent, type ChoiceState } from './choice-list.component';
import type { PopoverItem } from './popover-item';

/** A choice list beside the clicked element. Closes with the chosen entry, the same object that was passed in. */
@Component({
  selector: 'popover-items',
  imports: [ChoiceListComponent, TranslatePipe],
  template: `
    <h2 class="visually-hidden">{{ 'select' | translate }}</h2>
    <choice-list
      [items]="items()"
      [stateOf]="stateOf"
      [class.described]="described()"
      [attr.aria-label]="'select' | translate"
      (chosen)="returnItem($event)"
    >
      <ng-template let-item>
        <span class="label" [class]="item.name">
          @if (item.name) {
            <span class="text">{{ item.name | translate: item.interpolate }}</span>
          }
          @if (item.description) {
            <span class="description">{{ item.description | translate }}</span>
          } @else if (item.richDescription) {
            <span class="description" [innerHTML]="item.richDescription"></span>
          }
          @if (item.type === 'item-inactive') {
            <span class="inactive">{{ 'inactive' | translate }}</span>
          }
        </span>
        @if (item.image) {
          <img [src]="item.image" [alt]="item.name ? '' : stateOf(item).name" />
        }
        @if (item.icon) {
          <span class="icon-box"
            ><i class="icon" aria-hidden="true">{{ item.icon }}</i></span
          >
        }
      </ng-template>
    </choice-list>
    @if (!items().length) {
      <p>{{ 'not_found' | translate }}</p>
    }
  `,
  styleUrl: './popover-items.component.css',
})
export class PopoverItemsComponent {
  readonly items = input<readonly PopoverItem[]>([]);
  readonly screen = inject<Screen<PopoverItem>>(Screen);
  /**
   * Names are translated before they reach the list, so typed letters match the text that the user
   * reads, not the key.
   */
  readonly #texts = inject(TranslateUtils);

  /**
   * One entry with a description is enough to set the class for the whole list.
   */
  protected readonly described = computed(() => this.items().some((item) => item.description || item.richDescription));
  /** An entry with only a picture is named by its type. */
  protected readonly stateOf = (item: PopoverItem): ChoiceState => ({
    name: this.#texts.getTranslation(item.name || (item.type ?? ''), item.interpolate),
    disabled: !!item.disabled,
    css: item.remove ? 'remove' : '',
  });

  /**
   * Needs no check for disabled entries, because the list does not emit them.
   */
  returnItem(item: PopoverItem): void {
    this.screen.close(item);
  }
}
