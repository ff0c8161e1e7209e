/*
 * Shows a hint to everyone, and adds a button that leaves for the 'adverts' page if the user has
 * the right and the draft is unchanged.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { HomeDraft } from '../home-draft.service';

/** Explains where the properties on the home page are chosen, and links there if there are no unsaved changes. */
@Component({
  selector: 'highlights-link',
  imports: [TranslatePipe],
  template: `
    <p class="note">
      {{ 'site_highlights_hint' | translate }}
      @if (mayChoose() && !draft.isChanged()) {
        <button type="button" class="text-link" (click)="navigation.push('adverts')">
          {{ 'site_highlights_choose' | translate }}
        </button>
      }
    </p>
  `,
  styleUrl: './cards.css',
})
export class HighlightsLinkComponent {
  protected readonly navigation = inject(Navigation);
  /**
   * Shared with the editor of the home page. The link disappears with the first change and returns
   * when isChanged is false again.
   */
  protected readonly draft = inject(HomeDraft);
  readonly #rules = inject(PermissionStoreService).rules;
  /**
   * Either right is enough. The rules are read inside computed, so the link follows them if they
   * change.
   */
  protected readonly mayChoose = computed(() => !!(this.#rules().admin || this.#rules().adverts));
}
