/*
 * Shows the cities cut off at one line, with a button that expands them if they don't fit. The
 * text is measured after rendering and again whenever the available width changes. Once expanded,
 * it stays so, as nothing here sets it back.
 */
import { afterRenderEffect, Component, type ElementRef, input, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** The cities of an agency or a network, in one line until the user expands it. */
@Component({
  selector: 'acting-cities',
  imports: [TranslatePipe],
  template: `
    <p #line>
      <b>{{ 'acting_cities' | translate }}:</b> {{ cities() }}
    </p>
    @if (!hideMoreCities() && !expanded()) {
      <button type="button" class="text-link" (click)="expanded.set(true)">... {{ 'show_more' | translate }}</button>
    }
  `,
  styles: `
    :host {
      position: relative;
      display: flex;
      gap: 2px;
    }
    p {
      flex: 1;
      margin: 0;
      overflow: hidden;
      white-space: nowrap;
    }
    :host(.expanded) p {
      white-space: normal;
    }
    b {
      font-weight: 550;
    }
    button {
      flex: none;
    }
    /* The whole line is the tap area. */
    button::before {
      content: '';
      position: absolute;
      inset: -8px 0;
    }
  `,
  host: { '[class.expanded]': 'expanded()' },
})
export class ActingCitiesComponent {
  readonly cities = input.required<string>();

  protected readonly line = viewChild.required<ElementRef<HTMLElement>>('line');
  protected readonly expanded = signal(false);
  /**
   * Starts as true, so the button doesn't appear before the first measurement.
   */
  protected readonly hideMoreCities = signal(true);

  constructor() {
    afterRenderEffect((onCleanup) => {
      // Read only to make the effect run again for a new text, which can change the length without
      // resizing the parent.
      this.cities();
      const line = this.line().nativeElement;
      // Compare with the whole width, because the label takes a part of the line.
      const watcher = new ResizeObserver(() =>
        this.hideMoreCities.set(line.scrollWidth <= line.parentElement!.clientWidth),
      );
      // Observing also reports the initial size, so this triggers the first measurement. With a
      // text of 350px in a parent of 400px, the button is hidden, even if it had narrowed the line
      // itself to 300px.
      watcher.observe(line.parentElement!);
      // Runs before the effect repeats and when the component is destroyed, so no more than one
      // observer is active.
      onCleanup(() => watcher.disconnect());
    });
  }
}
