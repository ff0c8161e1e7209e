import {
  afterNextRender,
  Component,
  DestroyRef,
  inject,
  input,
  model,
  output,
  signal,
  type TemplateRef,
  viewChild,
} from '@angular/core';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import type { Picture } from './picture';

/**
 * Shows pictures on the whole screen as long as it exists. The back button, Escape, a swipe down and an empty list
 * close it. Icon buttons marked `viewerAction` go into its bar; other content goes below the description.
 *
 *     @if (open()) {
 *       <picture-viewer [pictures]="photos()" [(index)]="at" (closed)="open.set(false)">
 *         <button viewerAction class="icon-button" (click)="showMenu($event, photos()[at()])">…</button>
 *       </picture-viewer>
 *     }
 */
@Component({
  selector: 'picture-viewer',
  template: `
    <ng-template #actions><ng-content select="[viewerAction]" /></ng-template>
    <ng-template #caption><ng-content /></ng-template>
  `,
  host: { hidden: '' },
})
export class PictureViewerComponent {
  /** May change while shown. If the current picture is removed, the next one is shown. */
  readonly pictures = input.required<readonly Picture[]>();
  readonly index = model(0);
  readonly closed = output();

  readonly actions = viewChild.required<TemplateRef<unknown>>('actions');
  readonly caption = viewChild.required<TemplateRef<unknown>>('caption');
  /** Whether the parent has removed the viewer. */
  readonly gone = signal(false);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);

  constructor() {
    afterNextRender(() => void this.#show());
    inject(DestroyRef).onDestroy(() => this.gone.set(true));
  }

  async #show(): Promise<void> {
    const stage = await import('./picture-stage.component').catch(() => this.#notices.error('viewer_load_error'));
    if (stage && !this.gone())
      await this.#navigation.openModal(stage.PictureStageComponent, { viewer: this }, { style: 'modal-pictures' });
    if (!this.gone()) this.closed.emit();
  }
}
