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
 * Shows pictures over the whole screen for as long as it stands in a template. The back button, Escape and a swipe
 * down close it, and so does an empty list. Icon buttons marked `viewerAction` stand in its bar; other content stands
 * under the picture's description.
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
  /** It may change while it is shown; where the shown one goes, the next takes its place. */
  readonly pictures = input.required<readonly Picture[]>();
  readonly index = model(0);
  readonly closed = output();

  readonly actions = viewChild.required<TemplateRef<unknown>>('actions');
  readonly caption = viewChild.required<TemplateRef<unknown>>('caption');
  /** Its screen has taken it away. */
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
