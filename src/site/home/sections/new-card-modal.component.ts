/*
 * Offers the kinds of section that can be added, filtered by a tab, and gives back a complete
 * section when one is clicked. The tab bar writes the chosen segment, the list of cards is
 * computed from it, and a click builds the section and closes the screen in one step. Nothing is
 * stored here: the caller has to insert the result into its own list.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { Screen } from '#core/navigation/screen';
import { TabBarComponent } from '#widgets/details/tab-bar.component';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import type { HomeSection } from '../site-configuration';
import { SiteSketchComponent } from '../drawings/site-sketch.component';
import { type CardKind, cardSegments, filterCards, newSection } from './section-rules';

/** Lists the kinds of section, and closes with a new section of the chosen one. */
@Component({
  selector: 'new-card-modal',
  imports: [ItemEmptyMessageComponent, PageHeaderComponent, SiteSketchComponent, TabBarComponent, TranslatePipe],
  template: `
    <page-header [title]="'site_section_add' | translate" />
    <tab-bar [tabs]="segments" [(selected)]="segment" />
    <div>
      @for (card of cards(); track card.name) {
        <button type="button" class="card" (click)="createSection(card)">
          <site-sketch [of]="card.highlight_type ?? card.type" />
          <b
            ><i class="icon" aria-hidden="true">{{ card.icon }}</i
            >{{ card.name | translate }}</b
          >
          <small>{{ card.subtitle | translate }}</small>
        </button>
      } @empty {
        <item-empty-message icon="toggle_on" message="site_sections_built_in" />
      }
    </div>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      background: var(--ground);
    }
    tab-bar {
      flex: none;
    }
    div {
      display: grid;
      flex: 1;
      grid-template-columns: repeat(auto-fill, minmax(260px, 1fr));
      align-content: start;
      gap: 12px;
      padding: 16px;
      overflow: auto;
    }
    button {
      display: grid;
      align-content: start;
      gap: 4px;
      padding: 12px;
      text-align: start;
    }
    button:hover {
      border-color: var(--brand-second);
    }
    b {
      display: flex;
      align-items: center;
      gap: 8px;
      font-weight: 550;
    }
    small {
      color: var(--ink-second);
      font-size: 0.9em;
    }
    item-empty-message {
      grid-column: 1 / -1;
    }
  `,
})
export class NewCardModalComponent {
  /** The sections that the page already has. */
  readonly section = input<readonly HomeSection[]>([]);
  /**
   * What is passed to close is the result that addSection waits for before it changes the draft.
   */
  readonly screen = inject<Screen<HomeSection>>(Screen);

  readonly #texts = inject(TranslateUtils);
  /**
   * The same string is the tab's name and the value that filterCards compares, so renaming a
   * segment affects both.
   */
  protected readonly segments = cardSegments.map((name) => ({ name, value: name }));
  protected readonly segment = signal('all');
  /**
   * "contents" gives the four highlights cards and "personalized" the custom one. "sections"
   * matches no type, so the list is empty and the template shows the message about built-in
   * sections instead.
   */
  protected readonly cards = computed(() => filterCards(this.segment()));

  protected createSection(card: CardKind): void {
    // The name is translated once and stored as plain text, so it doesn't follow a later change of
    // language. The position is one past the current count: on a page with 5 sections the new one
    // gets 6.
    this.screen.close(newSection(card, this.#texts.getTranslation(card.name), this.section().length + 1));
  }
}
