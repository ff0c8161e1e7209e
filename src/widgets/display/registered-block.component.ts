/*
 * Loads a component class by name and creates it at an anchor in its own template. The resource
 * asks the registry whenever `name` changes; the effect then empties the anchor and creates the
 * loaded class, bound to `inputs` and `outputs`. If loading fails, a message appears whose button
 * runs `tryAgain`.
 */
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
import { reloadForCode } from '#core/environment/reload-for-code';
import { declaredInputs } from '#core/navigation/declared-inputs';
import { Registry } from '#core/navigation/registry';
import type { BlockInputs, BlockName, BlockOutputs, Only } from '#core/navigation/names';
import type { ScreenParams } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';

/**
 * Embeds a block of another area by the name under which the area registered it. The area's `names.ts` declares its
 * inputs and outputs:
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
        <button type="button" class="button" (click)="tryAgain()">{{ 'try_again' | translate }}</button>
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
export class RegisteredBlockComponent<Name extends BlockName, Given extends BlockInputs<Name>> {
  readonly name = input.required<Name>();
  /** The values may change later, but not which inputs are given. */
  readonly inputs = input.required<Only<Given, BlockInputs<NoInfer<Name>>>>();
  readonly outputs = input<BlockOutputs<NoInfer<Name>>>({});

  readonly #registry = inject(Registry);
  readonly #notices = inject(NoticeService);
  protected readonly place = viewChild.required('place', { read: ViewContainerRef });
  protected readonly block = resource({ params: this.name, loader: ({ params }) => this.#registry.block(params) });

  constructor() {
    effect(() => {
      // `value()` of a resource throws in the error state, so `hasValue()` has to be asked first.
      const component = this.block.hasValue() ? this.block.value() : undefined;
      const place = this.place();
      // Only the loaded class and the anchor may rerun the effect. If `inputs` or `outputs` were
      // tracked here, a new object from the parent would destroy the block along with its state.
      untracked(() => {
        // Before the check below, so that the former block also goes when there is no new one to
        // show.
        place.clear();
        if (!component) return;
        const outputs = reflectComponentType(component)?.outputs.map(({ templateName }) => templateName) ?? [];
        // Functions instead of values: the bindings call them again later, so a changed input
        // reaches the existing block, and an event finds the handler that is current then.
        const inputs = (): ScreenParams => this.inputs();
        const listeners = (): Record<string, ((value: never) => unknown) | undefined> => this.outputs();
        // Binds the inputs that `declaredInputs` returns and the outputs that have a handler now.
        // An output that gets its first handler later stays unbound until the block is created
        // anew.
        place.createComponent(component, {
          bindings: [
            ...declaredInputs(component, inputs()).map((name) => inputBinding(name, () => inputs()[name])),
            ...outputs
              .filter((name) => name in listeners())
              .map((name) => outputBinding(name, (value: never) => listeners()[name]?.(value))),
          ],
        });
      });
    });
  }

  protected async tryAgain(): Promise<void> {
    // Most browsers ask again for a file that failed, so there is no need to reload the page.
    const isThere = await this.#registry.block(this.name()).then(
      () => true,
      () => false,
    );
    // A rejected load has become `false` above, so it leads here instead of ending the method.
    // With a reason, the user gets a notice and the message stays; without one, the resource loads
    // again.
    const reason = isThere ? undefined : await reloadForCode(true);
    if (reason) this.#notices.error(reason);
    else this.block.reload();
  }
}
