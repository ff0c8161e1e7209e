/*
 * Renders groups of features as lists with headings and a check mark at each feature. It only
 * displays: limits and the omission of empty categories are up to whoever builds the groups, as
 * `featureGroups` does. Features are tracked by position, so equal names do no harm.
 * `features_by_url` is translated even with `asStored`, because it is a translation key and not a
 * readable name.
 */
import { booleanAttribute, Component, input } from '@angular/core';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import type { FeatureGroup } from './feature-choice';

/** Features grouped by category, in one column on phones, two on tablets and three on desktops. */
@Component({
  selector: 'feature-list',
  imports: [TranslateKnownPipe],
  template: `
    @for (group of groups(); track group.category) {
      @if (group.category) {
        <h3>
          {{ asStored() && group.category !== 'features_by_url' ? group.category : (group.category | translateKnown) }}
        </h3>
      }
      <ul>
        @for (feature of group.features; track $index) {
          <li><i class="icon" aria-hidden="true">done</i>{{ feature.name }}</li>
        }
      </ul>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 6px;
    }
    :host(:empty) {
      display: none;
    }
    h3 {
      margin: 0;
      color: var(--ink-quiet);
      font-size: 12px;
      font-weight: 550;
    }
    ul {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(max(180px, 30%), 1fr));
      gap: 6px 12px;
      margin: 0 0 6px;
      padding: 0;
      list-style: none;
    }
    @media (max-width: 1023px) {
      ul {
        grid-template-columns: repeat(2, minmax(0, 1fr));
      }
    }
    @media (max-width: 719px) {
      ul {
        grid-template-columns: 1fr;
      }
    }
    :host(.one-column) ul {
      grid-template-columns: 1fr;
    }
    li {
      display: flex;
      gap: 8px;
    }
    .icon {
      color: var(--good);
    }
  `,
})
export class FeatureListComponent {
  /**
   * Categories must be unique, as the groups are tracked by them. An empty array leaves no
   * elements in the host, so `:host(:empty)` hides it and it takes no gap in a surrounding grid.
   */
  readonly groups = input.required<readonly FeatureGroup[]>();
  /** Shows the names of categories as the catalogue has them, untranslated. */
  readonly asStored = input(false, { transform: booleanAttribute });
}
