import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input, linkedSignal, type TemplateRef } from '@angular/core';
import type { ParamsOf, ScreenName } from '#core/navigation/names';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen, type ScreenParams } from '#core/navigation/screen';
import { DesktopDetailsEmptyMessageComponent } from '#widgets/display/desktop-details-empty-message.component';

/**
 * A list and the record opened from it: side by side on desktops, one at a time elsewhere. The page's parameters name
 * the open record, so that its address opens it again.
 *
 *     <split-page #panes emptyMessage="choose_contact" [list]="list" [details]="code() ? details : undefined" />
 *     <ng-template #list><contacts-list (opened)="panes.open({ code: $event.code })" /></ng-template>
 *     <ng-template #details><contact-details [code]="code()" (closed)="panes.close({ code: undefined })" /></ng-template>
 */
@Component({
  selector: 'split-page',
  imports: [DesktopDetailsEmptyMessageComponent, NgTemplateOutlet],
  template: `
    @if (hasList()) {
      <section class="list" [class.covered]="!showsList()" [inert]="!showsList()">
        <ng-container *ngTemplateOutlet="list()" />
      </section>
    }
    @if (details(); as open) {
      <section class="details show-details"><ng-container *ngTemplateOutlet="open" /></section>
    } @else if (isWide()) {
      <section class="details"><desktop-details-empty-message [message]="emptyMessage()" /></section>
    }
  `,
  styles: `
    :host {
      position: relative;
      display: grid;
      grid-template: minmax(0, 1fr) / minmax(0, 1fr);
      block-size: 100%;
    }
    /* Panes with a layout of their own: changes in one don't affect the other. */
    section {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      contain: strict;
    }
    /* The list keeps its size and scroll position below the record. */
    .covered {
      position: absolute;
      inset: 0;
      visibility: hidden;
    }
    @media (min-width: 1024px) {
      :host {
        grid-template-columns: var(--list-pane) minmax(0, 1fr);
      }
      .list {
        border-inline-end: 1px solid var(--line);
      }
    }
  `,
})
export class SplitPageComponent {
  readonly list = input.required<TemplateRef<unknown>>();
  /** The open record; undefined for none. */
  readonly details = input<TemplateRef<unknown>>();
  /** A translation key. */
  readonly emptyMessage = input('');

  readonly #screen = inject(Screen);
  readonly #navigation = inject(Navigation);
  protected readonly isWide = computed(() => screenType() === ScreenType.desktop);
  protected readonly showsList = computed(() => this.isWide() || !this.details());
  /** A page that was opened for one record creates its list only when there is room for it. */
  protected readonly hasList = linkedSignal<boolean, boolean>({
    source: this.showsList,
    computation: (shows, before) => shows || !!before?.value,
  });

  /** Opens the record that the parameters name: beside the list on desktops, else on a new page. */
  open(params: ScreenParams): void {
    if (this.isWide()) this.#screen.setParams(params);
    else void this.#navigation.push(this.#screen.name as ScreenName, params as ParamsOf<ScreenName>);
  }

  /** Closes the record. `params` are the page's parameters without a record. */
  close(params: ScreenParams): void {
    if (this.hasList() || !this.#navigation.canGoBack()) this.#screen.setParams(params);
    else this.#screen.close();
  }
}
