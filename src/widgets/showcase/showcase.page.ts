/*
 * Shows one section of widgets beside a list of buttons for the others. A button only changes the
 * section parameter of the screen; from it shown finds the entry, and the resource loads the
 * component that the template then creates.
 */
import { NgComponentOutlet } from '@angular/common';
import { Component, computed, inject, input, resource } from '@angular/core';
import { TextsService } from '#core/language/texts.service';
import { Screen } from '#core/navigation/screen';
import { sections } from './sections';

/** Shows all widgets to the developers who build screens with them. */
@Component({
  selector: 'showcase-page',
  imports: [NgComponentOutlet],
  template: `
    <nav>
      <h1>Widgets</h1>
      @for (entry of sections; track entry.name) {
        <button
          type="button"
          [attr.aria-current]="entry.name === shown().name ? 'page' : null"
          (click)="screen.setParams({ section: entry.name })"
        >
          {{ entry.name }}
        </button>
      }
    </nav>
    <div class="shown">
      @if (component.hasValue()) {
        <ng-container *ngComponentOutlet="component.value()" />
      }
    </div>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: 160px 1fr;
    }
    nav {
      padding: 16px 8px;
      border-inline-end: 1px solid var(--line);
    }
    h1 {
      margin: 0 12px 12px;
      font-size: 15px;
    }
    button {
      display: block;
      inline-size: 100%;
      padding: 8px 12px;
      border-radius: var(--corner);
      text-align: start;
    }
    [aria-current] {
      background: var(--chip);
      font-weight: 550;
    }
    .shown {
      overflow: auto;
      padding: 24px;
    }
    @media (max-width: 719px) {
      :host {
        grid-template: auto 1fr / 1fr;
      }
      nav {
        display: flex;
        overflow: auto;
        padding: 4px;
      }
      h1 {
        display: none;
      }
      button {
        inline-size: auto;
      }
      .shown {
        padding: 16px;
      }
    }
  `,
})
export class ShowcasePage {
  readonly section = input('');
  protected readonly screen = inject(Screen);
  protected readonly sections = sections;
  /**
   * An empty or unknown name falls back to the first section: "dates" finds its entry, while
   * "nothing" gives "fields".
   */
  protected readonly shown = computed(() => sections.find((entry) => entry.name === this.section()) ?? sections[0]!);
  readonly #texts = inject(TextsService);
  /**
   * Loads again only when shown yields another entry, so two unknown names in a row don't reload.
   * Meanwhile hasValue is false and the previous section is removed.
   */
  protected readonly component = resource({
    params: () => this.shown(),
    loader: async ({ params }) => {
      // Comes first, so that no section is created before the texts service has finished. If this
      // fails, the section isn't loaded.
      await this.#texts.complete();
      return params.load();
    },
  });
}
