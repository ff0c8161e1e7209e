import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { coverPageWhile } from '#core/navigation/cover-page';
import { TakesFocusDirective } from '#core/navigation/takes-focus.directive';

/** A panel that covers a list, such as its filter. Content marked `panelAction` goes into the panel's head. */
@Component({
  selector: 'pane-panel',
  imports: [TranslatePipe],
  template: `
    <header>
      <button type="button" class="icon-button" [attr.aria-label]="'close' | translate" (click)="closed.emit()">
        <i class="icon" aria-hidden="true">close</i>
      </button>
      <h1>{{ heading() | translate }}</h1>
      <ng-content select="[panelAction]" />
    </header>
    <ng-content />
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      block-size: 100%;
      background: var(--card);
    }
    header {
      display: flex;
      align-items: center;
      gap: 8px;
      flex: none;
      min-block-size: 56px;
      padding: 0 16px 0 12px;
      border-block-end: 1px solid var(--line);
    }
    h1 {
      flex: 1;
      margin: 0 4px;
      font-size: 17px;
      line-height: 24px;
    }
    @media (max-width: 1023px) {
      header {
        padding-block-start: env(safe-area-inset-top);
        border: 0;
        background: var(--brand);
        color: var(--on-brand);
      }
      .icon-button {
        color: inherit;
      }
    }
    @media (max-width: 339px) {
      /* No room for the heading; the buttons suffice. */
      h1:not(:last-child) {
        max-inline-size: 0;
        overflow: hidden;
        margin: 0 auto 0 0;
      }
    }
  `,
  hostDirectives: [TakesFocusDirective],
  host: { '(keydown.escape)': 'leave($event)' },
})
export class PanePanelComponent {
  /** A translation key. */
  readonly heading = input.required<string>();
  /** Whether the page stays visible beside the panel. True on desktops by default. */
  readonly beside = input<boolean>();
  readonly closed = output();

  constructor() {
    coverPageWhile(
      () => !(this.beside() ?? screenType() === ScreenType.desktop),
      () => this.closed.emit(),
    );
  }

  /** Close only the panel, not the dialog around it. A field's suggestions have handled Escape before. */
  protected leave(event: Event): void {
    if (event.defaultPrevented) return;
    event.preventDefault();
    event.stopPropagation();
    this.closed.emit();
  }
}
