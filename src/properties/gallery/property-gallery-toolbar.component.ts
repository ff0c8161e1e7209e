/*
 * Connects the gallery's header bar with its parent: mode, selection and permissions come in as
 * inputs, and the user's commands go out as outputs. The class keeps no state of its own, so the
 * parent has to answer a command by setting new inputs. The number of selected items is derived
 * here from the three lists of the selection.
 */
import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PluralizePipe } from '#core/pipes/pluralize.pipe';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { PropertyGalleryHeader } from '../property-enums';
import type { SelectedMultimedia } from './media';

/** The gallery's toolbar, which changes while the user selects or sorts items. */
@Component({
  selector: 'property-gallery-toolbar',
  imports: [PageHeaderComponent, PluralizePipe, TranslatePipe],
  templateUrl: './property-gallery-toolbar.component.html',
  styles: `
    header {
      display: flex;
      align-items: center;
      gap: 8px;
      min-block-size: 56px;
      padding: env(safe-area-inset-top) 16px 0 12px;
      background: var(--brand);
      color: var(--on-brand);
    }
    header .icon-button {
      color: inherit;
    }
    header .icon-button:disabled {
      opacity: 0.5;
    }
    h1 {
      flex: 1;
      margin: 0 4px;
      font-size: 17px;
    }
    label {
      display: flex;
      align-items: center;
      gap: 8px;
      min-block-size: var(--button);
      padding-inline: 8px;
      cursor: pointer;
    }
    input {
      inline-size: 18px;
      block-size: 18px;
      accent-color: var(--brand-third);
    }
    @media (max-width: 1023px) {
      .button.main {
        border-color: var(--brand-third);
      }
    }
  `,
})
export class PropertyGalleryToolbarComponent {
  readonly propertyGalleryHeaderActive = input.required<PropertyGalleryHeader>();
  /**
   * The gallery builds this from its selected keys, so outside the selecting mode all three lists
   * are empty.
   */
  readonly selectedMultimedia = input.required<SelectedMultimedia>();
  /** How many items can be selected. */
  readonly total = input(0);
  readonly networkProperty = input(false);
  readonly canAdd = input(false);
  /** Whether photos are being uploaded. */
  readonly busy = input(false);
  readonly onAddMultimedia = output();
  readonly onShowSubmenu = output<Event>();
  readonly onInactiveMultipleSelection = output();
  readonly onSelectAllItens = output<boolean>();
  readonly onShowSubmenuMultipleSelection = output<Event>();
  readonly onInactiveDragDropMultimedia = output();
  readonly onUpdatePositionMultimedia = output();

  /**
   * Templates can read only members of their component, so the enum is made available as a field.
   */
  protected readonly modes = PropertyGalleryHeader;
  /**
   * Counts photos, videos and tours together: two photos and one tour give 3.
   */
  protected readonly count = computed(() => Object.values(this.selectedMultimedia()).flat().length);
}
