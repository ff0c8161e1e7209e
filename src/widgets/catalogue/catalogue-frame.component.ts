import { booleanAttribute, Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { AddButtonComponent } from '#widgets/list-pane/add-button.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';

/**
 * The frame of small lists, such as tags or loss reasons: the title, the button that adds an entry, content marked
 * `tools`, and either one `long-list` or, with `cards`, several `catalogue-card`s.
 */
@Component({
  selector: 'catalogue-frame',
  imports: [AddButtonComponent, PageHeaderComponent, TranslatePipe],
  template: `
    <page-header [title]="heading() | translate">
      <add-button [options]="adds() ? [{ name: heading(), icon: 'add' }] : []" (chosen)="add.emit()" />
    </page-header>
    <ng-content select="tab-bar" />
    <div class="body" [class.cards]="cards()" [class.wide]="wide()">
      <div class="tools"><ng-content select="[tools]" /></div>
      <ng-content />
    </div>
  `,
  styleUrl: './catalogue-frame.component.css',
})
export class CatalogueFrameComponent {
  /** A translation key. */
  readonly heading = input.required<string>();
  /** False where each card has its own button to add an entry. */
  readonly adds = input(true);
  readonly cards = input(false, { transform: booleanAttribute });
  /** Desktops show three cards side by side. */
  readonly wide = input(false, { transform: booleanAttribute });
  readonly add = output();
}
