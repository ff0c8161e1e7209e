import { afterNextRender, Component, effect, ElementRef, inject, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { NoticeService } from './notice.service';

/**
 * Shows the notices, also above open dialogs. It is outside the rest of the app, because an open dialog hides that from
 * screen readers. It is always there, because screen readers only announce changes of elements that they know.
 */
@Component({
  selector: 'app-notices',
  imports: [TranslatePipe],
  template: `
    <div #list popover="manual">
      @for (notice of service.notices(); track notice.id) {
        <button
          type="button"
          class="notice"
          [class.error]="notice.kind === 'error'"
          animate.leave="leaving"
          (click)="service.dismiss(notice.id)"
        >
          {{ notice.text | translate: notice.params }}
        </button>
      }
    </div>
  `,
  styles: `
    div {
      position: fixed;
      inset: max(12px, env(safe-area-inset-top)) 0 auto;
      margin: 0 auto;
      padding: 0 16px;
      border: 0;
      background: none;
      overflow: visible;
      inline-size: fit-content;
      max-inline-size: min(560px, 100vw);
      flex-direction: column;
      align-items: center;
      gap: 8px;
      pointer-events: none;
    }
    div:popover-open {
      display: flex;
    }
    .notice {
      text-align: start;
      margin: 0;
      padding: 10px 16px;
      border-radius: var(--corner);
      background: var(--ink);
      color: #fff;
      font-weight: 550;
      box-shadow: var(--shadow);
      pointer-events: auto;
      cursor: pointer;
      animation: drop 160ms ease-out;
    }
    .error {
      background: var(--danger);
    }
    .leaving {
      opacity: 0;
      transition: opacity 120ms;
    }
    @keyframes drop {
      from {
        transform: translateY(-12px);
        opacity: 0;
      }
    }
  `,
  host: { role: 'status', 'aria-live': 'polite', 'aria-atomic': 'false' },
})
export class NoticesComponent {
  protected readonly service = inject(NoticeService);
  protected readonly list = viewChild.required<ElementRef<HTMLElement>>('list');

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterNextRender(() => document.body.append(host));
    effect(() => {
      const some = this.service.notices().length > 0;
      const list = this.list().nativeElement;
      // Show the popover again with each notice: this moves it above a dialog that has opened since.
      if (list.matches?.(':popover-open')) list.hidePopover();
      if (some) list.showPopover?.();
    });
  }
}
