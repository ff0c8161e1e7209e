import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** The bar above a user or a team: the way out, which is its content, the name once the head has gone, and the menu. */
@Component({
  selector: 'details-bar',
  imports: [TranslatePipe],
  template: `
    <ng-content />
    <span aria-hidden="true">{{ name() }}</span>
    @if (hasMenu()) {
      <button
        type="button"
        class="icon-button"
        aria-haspopup="menu"
        [attr.aria-label]="'actions' | translate"
        (click)="menuOpened.emit($event)"
      >
        <i class="icon" aria-hidden="true">more_vert</i>
      </button>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex: none;
      align-items: center;
      gap: 12px;
      min-block-size: 56px;
      padding: env(safe-area-inset-top) 12px 0;
      background: var(--brand);
      color: var(--on-brand);
    }
    :host ::ng-deep .icon-button {
      outline-color: currentColor;
      color: inherit;
    }
    span {
      flex: 1;
      overflow: hidden;
      font-size: 16px;
      font-weight: 600;
      white-space: nowrap;
      text-overflow: ellipsis;
    }
  `,
})
export class DetailsBarComponent {
  readonly name = input('');
  readonly hasMenu = input(true);
  readonly menuOpened = output<Event>();
}
