/*
 * Shows one partner's paged list under a heading with its count, and draws each row with a card
 * template from the parent. If a preview is asked for, the group starts folded and a short slice
 * of the loaded rows stands in for the list. Unfolding swaps the slice for the list itself and
 * asks for more rows. Taps on a row and on the narrowing link go to the parent as outputs, while
 * the network's page is opened from here.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input, linkedSignal, output, type TemplateRef } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import type { Property } from '../property';
import { type FoundNetwork, propertyKey } from './found-properties';

/** How many properties a preview shows. */
const PREVIEW = 3;

/** The found properties of one partner network. */
@Component({
  selector: 'network-group',
  imports: [ListRowDirective, LongListComponent, NgTemplateOutlet, TranslatePipe],
  template: `
    @let name = group().name || ('partner_network' | translate);
    <header>
      <i class="icon" aria-hidden="true">hub</i>
      @let heading = name + ' (' + (group().list.count() ?? group().list.rows().length) + ')';
      @if (withLinks()) {
        <h2>
          <button type="button" class="banner" [title]="'network_about' | translate" (click)="showNetworkPage()">
            {{ heading }}<i class="icon" aria-hidden="true">info_outline</i>
          </button>
        </h2>
        <button type="button" class="text-link" (click)="narrowed.emit()">{{ 'network_only' | translate }}</button>
      } @else {
        <h2>{{ heading }}</h2>
      }
    </header>
    <long-list
      inPage
      readsOnTap
      [label]="name"
      [rows]="rows()"
      [key]="key"
      [openRow]="openKey()"
      (opened)="opened.emit($event)"
    >
      <ng-container *listRow="let property of rows()">
        <ng-container *ngTemplateOutlet="card(); context: { $implicit: property }" />
      </ng-container>
    </long-list>
    @if (propertiesPreview()) {
      <button type="button" class="button capitals more" (click)="showAll()">{{ 'view_more' | translate }}</button>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
    }
    header {
      display: flex;
      align-items: center;
      gap: 8px;
      min-block-size: 44px;
      padding: 0 16px;
      background: var(--chip);
      color: var(--brand);
    }
    h2 {
      flex: 1;
      margin: 8px 0;
      font-size: 14px;
    }
    .banner {
      display: flex;
      align-items: center;
      gap: 8px;
      inline-size: 100%;
      min-block-size: 44px;
      margin-block: -8px;
      color: inherit;
      font-weight: inherit;
      text-align: start;
    }
    .text-link {
      min-block-size: var(--button);
      color: inherit;
      font-size: 13px;
      text-decoration: underline;
      white-space: nowrap;
    }
    .more {
      margin: 8px 16px 16px;
    }
  `,
})
export class NetworkGroupComponent {
  readonly group = input.required<FoundNetwork>();
  readonly card = input.required<TemplateRef<{ $implicit: Property }>>();
  /**
   * Must have the form that `propertyKey` gives, because the rows are keyed by that function.
   */
  readonly openKey = input<string>();
  /** Shows only the first few at first. */
  readonly preview = input(false);
  /** Shows links to the network's page and to a list of its properties. */
  readonly withLinks = input(false);
  readonly opened = output<Property>();
  /**
   * Carries no value, as the parent knows which group it has bound.
   */
  readonly narrowed = output();

  readonly #navigation = inject(Navigation);
  protected readonly key = propertyKey;
  /**
   * Reading `group()` makes it a dependency, so a different group folds again even if `preview`
   * stays the same. A known group keeps its object when the same question is read again, so that
   * doesn't fold it.
   */
  readonly #folded = linkedSignal(() => !!this.group() && this.preview());
  /**
   * Undefined means that nothing is held back, which also hides the button. With 5 loaded rows it
   * gives the first 3; with 3 or fewer it gives undefined.
   */
  protected readonly propertiesPreview = computed(() => {
    const rows = this.group().list.rows();
    return this.#folded() && rows.length > PREVIEW ? rows.slice(0, PREVIEW) : undefined;
  });
  /**
   * A plain array while folded, otherwise the paged list, which can load further rows.
   */
  protected readonly rows = computed(() => this.propertiesPreview() ?? this.group().list);

  protected showAll(): void {
    // The loaded rows beyond the preview appear through this change alone; `more()` then asks the
    // list for further ones.
    this.#folded.set(false);
    this.group().list.more();
  }

  protected showNetworkPage(): void {
    // The database identifies the network, since its name may be empty. Nothing waits for the
    // navigation to end.
    void this.#navigation.push('networks', { database: this.group().database });
  }
}
