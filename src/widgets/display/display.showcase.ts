/*
 * Gathers twelve display widgets on one demo page, whose markup is in a separate HTML template.
 * The class holds only sample state for that template and has no methods of its own. Its fields
 * are protected, so the template can read them while other classes can't.
 */
import { Component, signal } from '@angular/core';
import { FormMode } from '#core/utils/enumerations';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { DesktopDetailsEmptyMessageComponent } from './desktop-details-empty-message.component';
import { FileIconComponent } from './file-icon.component';
import { ItemEmptyMessageComponent } from './item-empty-message.component';
import { LoadBarComponent } from './load-bar.component';
import { PageBackButtonComponent } from './page-back-button.component';
import { PendingCardComponent } from './pending-card.component';
import { ProgressRingComponent } from './progress-ring.component';
import { SeparateLineComponent } from './separate-line.component';
import { TooltipTextComponent } from './tooltip-text.component';
import { ViewMoreComponent } from './view-more.component';
import { WizardFooterComponent } from './wizard-footer.component';

@Component({
  selector: 'display-showcase',
  imports: [
    DesktopDetailsEmptyMessageComponent,
    FileIconComponent,
    ItemEmptyMessageComponent,
    LoadBarComponent,
    PageBackButtonComponent,
    PendingCardComponent,
    ProfileImageComponent,
    ProgressRingComponent,
    SeparateLineComponent,
    TooltipTextComponent,
    ViewMoreComponent,
    WizardFooterComponent,
  ],
  templateUrl: './display.showcase.html',
  styles: `
    .row {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 16px;
    }
    .stack {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 12px;
      max-inline-size: 800px;
    }
    .bar {
      display: flex;
      padding: 8px;
      background: var(--brand);
    }
    .visit {
      padding: 12px 18px;
    }
    .large {
      --size: 72px;
    }
  `,
})
export class DisplayShowcase {
  /**
   * Templates can't see the imports of their file, so the enum needs a field to be usable there.
   */
  protected readonly mode = FormMode;
  /**
   * Starts at 0 because WizardFooterComponent counts its steps from 0; it only emits events and
   * leaves the index to its parent.
   */
  protected readonly step = signal(0);
  protected readonly reviewed = signal(0);
  /**
   * Within 0 to 100, so neither the bar nor the ring has to clamp it.
   */
  protected readonly progress = signal(35);
  /**
   * Four entries, one more than the default limit of ViewMoreComponent, which would show three and
   * offer its button.
   */
  protected readonly visits = signal(['Rua Harmonia, 412', 'Alameda Lorena, 1304', 'Rua Augusta, 90', 'Rua Tupi, 17']);
}
