import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { screenType, ScreenType } from '#core/environment/screen-type';

/** The back button of a details pane. */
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
  /** Set where tablets show a light bar instead of one in the brand's color. */
  readonly changeColor = input(false);
  readonly closeClick = output<void>();

  protected readonly onLight = computed(() => this.changeColor() && screenType() === ScreenType.tablet);
}
