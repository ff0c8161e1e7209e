/*
 * Shows the bar with the back button, the title and the record buttons, and turns menu choices
 * into outputs for the parent to carry out. The contact's access level is written to the
 * permission store, and #may then asks that store what the user is allowed to do. The store is
 * shared between pages, so the level has to be defined again whenever this screen comes back into
 * view.
 */
import { Component, computed, effect, inject, input, output, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { type PermissionEntry, PermissionStoreService, WRITE } from '#core/permissions/permission-store.service';
import { DetailsBarComponent } from '#widgets/details/details-bar.component';
import { RecordButtonsComponent } from '#widgets/details/record-buttons.component';
import { PageBackButtonComponent } from '#widgets/display/page-back-button.component';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { isOwnScreen } from '../details-kinds';

/**
 * A list, because #may accepts several levels and one match is enough.
 */
const DELETE = ['read_write_delete'];

/** The bar above a contact's details: back, the name and the actions. */
@Component({
  selector: 'contact-toolbar',
  imports: [DetailsBarComponent, PageBackButtonComponent, RecordButtonsComponent],
  template: `
    <details-bar [class.scrolled]="scrolled()" [name]="title()" [nameShown]="true">
      @if (showBackButton) {
        <page-back-button (closeClick)="close()" />
      }
      <ng-content />
      @if (!readonly()) {
        <record-buttons
          [favorite]="isFavorite()"
          [canWrite]="canWrite()"
          [menuReady]="ready()"
          (favoriteChange)="updateFavorite.emit($event)"
          (menuOpened)="showSubmenu($event)"
        />
      }
    </details-bar>
  `,
  styles: `
    .scrolled {
      --bar: var(--menu);
    }
  `,
})
export class ContactToolbarComponent {
  readonly title = input('');
  readonly isFavorite = input(false);
  readonly accessLevel = input<PermissionEntry>();
  readonly isLead = input(false);
  /** Whether the whole record has been read. Before that it can't be edited. */
  readonly ready = input(true);
  /** Set for a revision from the history. */
  readonly readonly = input(false);
  /** Whether the head is scrolled away. */
  readonly scrolled = input(false);
  readonly onEditClick = output();
  readonly onDeleteClick = output();
  readonly migrateToPerson = output();
  readonly updateFavorite = output<boolean>();

  readonly #navigation = inject(Navigation);
  readonly #permissions = inject(PermissionStoreService);
  readonly #screen = inject(Screen);
  /** Pages that embed the details add their own back button. */
  protected readonly showBackButton = this.#screen.kind === 'modal' || isOwnScreen(this.#screen);
  /**
   * False until the record is ready, whatever the permissions say.
   */
  protected readonly canWrite = computed(() => this.ready() && this.#may(WRITE));

  constructor() {
    // Shared by the effect and the subscription below. Without a level the store is left
    // untouched.
    const define = (): void => {
      const level = this.accessLevel();
      // Signals that the store reads while defining the level must not become dependencies of the
      // effect, or it would run again for changes other than a new level.
      if (level) untracked(() => this.#permissions.define(level));
    };
    // Runs once at the start and again for each new access level.
    effect(define);
    // A page above this one may have set the access level of another contact.
    this.#screen.shownAgain.pipe(takeUntilDestroyed()).subscribe(define);
  }

  protected close(): void {
    this.#screen.close();
  }

  protected async showSubmenu(event: Event): Promise<void> {
    // Built when the menu opens, so the entries reflect the permissions of that moment. Each entry
    // carries the output to emit, and forbidden actions stay in the menu as not enabled. Only a
    // lead gets the third entry.
    const actions = [
      { icon: 'edit', name: 'edit', enabled: this.#may(WRITE), chosen: this.onEditClick },
      { icon: 'delete', name: 'delete', enabled: this.#may(DELETE), chosen: this.onDeleteClick },
      ...(this.isLead()
        ? [{ icon: 'person', name: 'lead_migrate', enabled: this.#may(WRITE), chosen: this.migrateToPerson }]
        : []),
    ];
    const action = await this.#navigation.openPopover(
      PopoverMenuComponent,
      { items: actions },
      { event, style: 'popover-default' },
    );
    // If the popover returns no entry, nothing is emitted.
    action?.chosen.emit();
  }

  /**
   * The area comes from isLead: with it set, the store is asked about "lead", otherwise about
   * "contact". The comparison with true turns an undefined answer into a plain false, so an
   * unknown permission counts as refused.
   */
  #may(levels: readonly string[]): boolean {
    return (
      this.#permissions.hasOneDefined({
        permission_at: this.isLead() ? 'lead' : 'contact',
        permissions_needed: levels,
      }) === true
    );
  }
}
