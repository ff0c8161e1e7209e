/*
 * Offers the known layouts to users with the right to choose one, and shows the others the current
 * name with an explanation.
 */
import { Component, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { layoutList } from '../site-configuration';
import { mayChooseLayout } from '../../site-rights';
import { DrawnSelectComponent } from '../drawings/drawn-select.component';

/** Selects the site's layout, or explains why the user can't. */
@Component({
  selector: 'layout-select',
  imports: [DrawnSelectComponent, TranslatePipe],
  template: `
    @if (mayChoose()) {
      <drawn-select
        label="site_layout"
        [options]="layouts"
        [value]="layout()"
        [text]="layout()"
        (chosen)="changeLayout($event)"
      />
    } @else {
      {{ 'site_layout' | translate }}: {{ layout() }}
      <small>{{ 'site_layout_needs_right' | translate }}</small>
    }
  `,
  styleUrl: './cards.css',
})
export class LayoutSelectComponent {
  readonly layout = model.required<string>();
  /**
   * The name is both the stored value and the shown text, so renaming a layout also changes what
   * is saved.
   */
  protected readonly layouts = layoutList.map(({ name }) => ({ value: name }));
  /**
   * Called while the component is being created and kept as a function, which the template calls
   * to choose the branch.
   */
  protected readonly mayChoose = mayChooseLayout();

  protected changeLayout(name: string): void {
    // Setting the model also tells the parent, which needs no separate output.
    this.layout.set(name);
  }
}
