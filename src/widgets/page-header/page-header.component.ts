import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { MenuButtonComponent } from './menu-button.component';

/**
 * The head of a page or modal: the way out or the menu, the title, and the screen's own buttons.
 * It knows by itself whether the screen can go back or must be closed.
 */
@Component({
  selector: 'page-header',
  imports: [MenuButtonComponent, TranslatePipe],
  template: `
    @if (screen.kind === 'page') {
      @if (navigation.canGoBack()) {
        <button type="button" class="icon-button" [attr.aria-label]="'back' | translate" (click)="screen.close()">
          <i class="icon" aria-hidden="true">arrow_back</i>
        </button>
      } @else {
        <menu-button />
      }
    }
    <h1>{{ title() }}</h1>
    <ng-content />
    @if (screen.kind !== 'page') {
      <button type="button" class="icon-button" [attr.aria-label]="'close' | translate" (click)="screen.close()">
        <i class="icon" aria-hidden="true">close</i>
      </button>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 8px;
      flex: none;
      min-block-size: 56px;
      padding: 0 16px 0 12px;
      background: var(--card);
      border-block-end: 1px solid var(--line);
    }
    h1 {
      flex: 1;
      margin: 0 4px;
      min-inline-size: 0;
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
      font-size: 17px;
      line-height: 24px;
    }
    @media (max-width: 1023px) {
      :host {
        padding-block-start: env(safe-area-inset-top);
        background: var(--brand);
        color: var(--on-brand);
        border: 0;
      }
      :host ::ng-deep .icon-button {
        color: inherit;
      }
    }
  `,
})
export class PageHeaderComponent {
  /** Already in the user's language. */
  readonly title = input.required<string>();
  protected readonly screen = inject(Screen);
  protected readonly navigation = inject(Navigation);
}
