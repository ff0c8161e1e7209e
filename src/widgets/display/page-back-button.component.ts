import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { screenType, ScreenType } from '#core/environment/screen-type';

/** Leaves a details pane. It stands on the brand's bar, except on tablets whose bar is light. */
@Component({
  selector: 'page-back-button',
  imports: [TranslatePipe],
  template: `
    <button
      type="button"
      class="icon-button details-back-button"
      [style.color]="onLight() ? 'var(--brand)' : 'var(--on-brand)'"
      [attr.aria-label]="'back' | translate"
      (click)="closeClick.emit()"
    >
      <i class="icon" aria-hidden="true">arrow_back</i>
    </button>
  `,
})
export class PageBackButtonComponent {
  /** The bar is light on tablets. */
  readonly changeColor = input(false);
  readonly closeClick = output<void>();

  protected readonly onLight = computed(() => this.changeColor() && screenType() === ScreenType.tablet);
}
