import {
  Component,
  effect,
  inject,
  input,
  inputBinding,
  outputBinding,
  reflectComponentType,
  resource,
  untracked,
  viewChild,
  ViewContainerRef,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { declaredInputs } from '#core/navigation/declared-inputs';
import { Registry } from '#core/navigation/registry';
import type { ScreenParams } from '#core/navigation/screen';

/**
 * A block of another area, by the name that the area has registered it with. It gets those of the
 * inputs and outputs that it declares:
 * `<registered-block name="timeline" [inputs]="{ parent: contact() }" [outputs]="{ showDealDetails: openDeal }" />`
 */
@Component({
  selector: 'registered-block',
  imports: [TranslatePipe],
  template: `
    <ng-container #place />
    @if (block.error()) {
      <p role="alert">
        {{ 'page_load_error' | translate }}
        <button type="button" class="button" (click)="block.reload()">{{ 'try_again' | translate }}</button>
      </p>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    p {
      display: grid;
      justify-items: center;
      gap: 12px;
      margin: 0;
      padding: 32px 24px;
      color: var(--ink-second);
      text-align: center;
    }
  `,
})
export class RegisteredBlockComponent {
  readonly name = input.required<string>();
  /** Which of them there are is settled when the block shows; their values may change. */
  readonly inputs = input<ScreenParams>({});
  readonly outputs = input<Record<string, (value: never) => unknown>>({});

  readonly #registry = inject(Registry);
  protected readonly place = viewChild.required('place', { read: ViewContainerRef });
  protected readonly block = resource({ params: this.name, loader: ({ params }) => this.#registry.block(params) });

  constructor() {
    effect(() => {
      const component = this.block.hasValue() ? this.block.value() : undefined;
      const place = this.place();
      untracked(() => {
        place.clear();
        if (!component) return;
        const outputs = reflectComponentType(component)?.outputs.map(({ templateName }) => templateName) ?? [];
        place.createComponent(component, {
          bindings: [
            ...declaredInputs(component, this.inputs()).map((name) => inputBinding(name, () => this.inputs()[name])),
            ...outputs
              .filter((name) => name in this.outputs())
              .map((name) => outputBinding(name, (value: never) => this.outputs()[name]?.(value))),
          ],
        });
      });
    });
  }
}
