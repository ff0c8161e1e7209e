/*
 * Loads the free media once through `pagedList`, sorts them into groups by kind and lets users
 * choose one. A click writes to `chosen`, which also tells the parent, and a second click on the
 * same medium clears it. While there are no groups, the template shows the empty message if the
 * list has ended, and otherwise a note that offers another try after a failure. The preview gets
 * "video/mp4" as the type of every video, whatever type the server gave.
 */
import { Component, computed, inject, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { pagedList } from '#widgets/lists/paged-list';
import { FileManagerService } from './file-manager.service';
import type { SiteFile } from './site-file';
import { FilePreviewComponent } from './file-preview.component';
import { kindOf } from './file-rules';

/** Pictures and videos that all agencies may use, to choose one. */
@Component({
  selector: 'free-media',
  imports: [FilePreviewComponent, ItemEmptyMessageComponent, ReadingNoteComponent, TranslatePipe],
  template: `
    @for (group of groups(); track group.kind) {
      <h2>{{ group.kind | translate }}</h2>
      @for (media of group.medias; track media.url) {
        @let checked = media.url === chosen()?.url;
        <button
          type="button"
          role="checkbox"
          [class.checked]="checked"
          [attr.aria-checked]="checked"
          [attr.aria-label]="media.name"
          (click)="chosen.set(checked ? undefined : media)"
        >
          <file-preview plays [url]="media.url" [type]="group.kind === 'video' ? 'video/mp4' : media.type" />
          @if (checked) {
            <i class="icon" aria-hidden="true">done</i>
          }
        </button>
      }
    } @empty {
      @if (medias.ended()) {
        <item-empty-message icon="perm_media" message="not_found" />
      } @else {
        <reading-note [failure]="medias.failed() ? 'file_manager_get_error' : ''" (again)="medias.restart()" />
      }
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-auto-rows: max-content;
      grid-template-columns: repeat(4, minmax(0, 1fr));
      gap: 12px;
      padding: 16px;
      overflow: auto;
    }
    :host > :not(button) {
      grid-column: 1 / -1;
    }
    h2 {
      margin: 0;
      font-size: var(--text);
    }
    button {
      position: relative;
      overflow: hidden;
      border-radius: var(--corner);
    }
    .checked {
      box-shadow: 0 0 0 3px var(--brand);
    }
    file-preview {
      --fit: cover;
      aspect-ratio: 4 / 3;
    }
    .icon {
      position: absolute;
      inset: 6px auto auto 6px;
      box-sizing: content-box;
      padding: 2px;
      border-radius: 50%;
      background: var(--brand);
      color: var(--on-brand);
    }
    @media (max-width: 719px) {
      :host {
        gap: 8px;
      }
    }
  `,
})
export class FreeMediaComponent {
  /**
   * Undefined means that nothing is chosen. The template compares URLs instead of objects, so the
   * mark survives if the list is loaded again with new objects.
   */
  readonly chosen = model<SiteFile>();

  readonly #service = inject(FileManagerService);
  protected readonly medias = pagedList<SiteFile>({
    // The service answers with a plain array, so it's wrapped into the `rows` that `pagedList`
    // takes.
    load: () => this.#service.getFiles('free').pipe(map((rows) => ({ rows }))),
    key: ({ url }) => url,
  });
  protected readonly groups = computed(() =>
    ['image', 'video']
      .map((kind) => ({ kind, medias: this.medias.rows().filter(({ type }) => kindOf(type) === kind) }))
      .filter(({ medias }) => medias.length),
  );
}
