/*
 * Both directives take the same query, and their selectors divide the elements: a template's block
 * is created or removed, any other element gets or loses `disabled`. Each asks the store inside a
 * `computed`, so a new level or query updates the page.
 */
import { computed, Directive, effect, inject, input, TemplateRef, untracked, ViewContainerRef } from '@angular/core';
import { type PermissionQuery, PermissionStoreService } from './permission-store.service';

/** `*applyPermission="query"` shows the block only if the user's level allows it. */
@Directive({ selector: 'ng-template[applyPermission]' })
export class ApplyPermissionDirective {
  readonly applyPermission = input.required<PermissionQuery>();
  readonly #store = inject(PermissionStoreService);
  /**
   * An area without a level gives `undefined`, which counts as forbidden here.
   */
  readonly #allowed = computed(() => this.#store.hasOneDefined(this.applyPermission()) === true);

  constructor() {
    const template = inject<TemplateRef<unknown>>(TemplateRef);
    const place = inject(ViewContainerRef);
    effect(() => {
      // This changes only when the answer does, so going from `read_write` to `admin` doesn't add
      // a second view.
      const allowed = this.#allowed();
      // Signals read while the view is created must not become dependencies, or their changes
      // would run the effect again.
      untracked(() => (allowed ? place.createEmbeddedView(template) : place.clear()));
    });
  }
}

/** `[applyPermission]="query"` disables the element if the user's level doesn't allow it. */
@Directive({
  selector: '[applyPermission]:not(ng-template)',
  host: { '[attr.disabled]': 'allowed() ? null : true' },
})
export class ApplyPermissionDisableDirective {
  readonly applyPermission = input.required<PermissionQuery>();
  readonly #store = inject(PermissionStoreService);
  protected readonly allowed = computed(() => this.#store.hasOneDefined(this.applyPermission()) === true);
}
