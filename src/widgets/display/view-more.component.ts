import { booleanAttribute, Component, computed, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/**
 * Shows the first three items of a list, and a button for the rest. The parent draws the rows:
 * `<view-more #more [items]="visits()">@for (visit of more.shown(); …) {…}</view-more>`.
 */
@Component({
  selector: 'view-more',
  imports: [TranslatePipe],
  template: `
    <ng-content />
    @if (items().length > limit() && (isCollapsed() || !staysOpen())) {
      <button type="button" [attr.aria-expanded]="!isCollapsed()" (click)="isCollapsed.set(!isCollapsed())">
        {{ (isCollapsed() ? 'view_more' : 'view_less') | translate }}
        <i class="icon" aria-hidden="true">{{ isCollapsed() ? 'expand_more' : 'expand_less' }}</i>
      </button>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    button {
      display: flex;
      align-items: center;
      justify-content: center;
      gap: 4px;
      inline-size: 100%;
      min-block-size: max(40px, var(--button));
      border-block-start: 1px solid var(--line);
      border-end-start-radius: inherit;
      border-end-end-radius: inherit;
      color: var(--link);
      font-size: 12px;
      font-weight: 650;
      letter-spacing: 0.03em;
      text-transform: uppercase;
      outline-offset: -2px;
    }
    button:hover {
      background: var(--field);
    }
  `,
})
export class ViewMoreComponent<T> {
  readonly items = input.required<readonly T[]>();
  readonly limit = input(3);
  /** Hides the button that would collapse the list again. */
  readonly staysOpen = input(false, { transform: booleanAttribute });
  readonly isCollapsed = model(true);

  readonly shown = computed(() => (this.isCollapsed() ? this.items().slice(0, this.limit()) : this.items()));
}
