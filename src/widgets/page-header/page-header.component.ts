import { booleanAttribute, Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TextsService } from '#core/language/texts.service';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { MenuButtonComponent } from './menu-button.component';

/**
 * The head of a page or modal: a button to go back, to close or for the menu, the title, and the screen's own buttons.
 * On desktops the cross of a modal stands at the end, or with the class "closes-first" at the start, as elsewhere.
 */
@Component({
  selector: 'page-header',
  imports: [MenuButtonComponent, TranslatePipe],
  template: `
    @if (screen.kind === 'page' || back()) {
      @if (back() || navigation.canGoBack()) {
        <button type="button" class="icon-button" [attr.aria-label]="'back' | translate" (click)="screen.close()">
          <i class="icon" aria-hidden="true">arrow_back</i>
        </button>
      } @else {
        <menu-button />
      }
    }
    <h1>{{ title() }}</h1>
    @if (count() !== undefined) {
      <span class="count">{{ count()?.toLocaleString(locale()) }}</span>
    }
    <ng-content />
    @if (screen.kind !== 'page' && !back()) {
      <button type="button" class="icon-button close" [attr.aria-label]="'close' | translate" (click)="screen.close()">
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
      padding: 0 16px 0 8px;
      background: var(--card);
      border-block-end: 1px solid var(--line);
    }
    h1 {
      flex: 1;
      margin: 0;
      min-inline-size: 0;
      display: -webkit-box;
      overflow: hidden;
      font-size: 17px;
      line-height: 22px;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 2;
    }
    h1:first-child {
      margin-inline-start: 8px;
    }
    h1:has(+ .count) {
      flex: 0 1 auto;
    }
    .count {
      flex: 1;
      color: var(--ink-second);
      font-variant-numeric: tabular-nums;
    }
    :host(.closes-first) .close {
      order: -1;
    }
    @media (max-width: 1023px) {
      .close {
        order: -1;
      }
      :host {
        gap: 0;
        padding: env(safe-area-inset-top) 8px 0;
        background: var(--brand);
        color: var(--on-brand);
        border: 0;
      }
      h1 {
        margin-inline: 8px;
      }
      .count,
      :host ::ng-deep .icon-button {
        color: inherit;
      }
    }
  `,
})
export class PageHeaderComponent {
  /** Already in the user's language. */
  readonly title = input.required<string>();
  /** A modal is left with an arrow at its start instead of the cross, which desktops have at the end. */
  readonly back = input(false, { transform: booleanAttribute });
  /** The number of records on the page. */
  readonly count = input<number>();
  protected readonly locale = inject(TextsService).locale;
  protected readonly screen = inject(Screen);
  protected readonly navigation = inject(Navigation);
}
