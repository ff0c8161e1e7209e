/*
 * Shows one network as three segments, about, feed and properties, and draws one of them at a
 * time. Below desktop width the tab bar writes the chosen segment and `shown` follows it; on a
 * desktop the bar is left out and `shown` stays at the about segment. The search is bound in both
 * directions between the host and the properties, while clicks on edit and filter and the leaving
 * of the network are passed up as outputs. The properties are deferred, with a reading note in
 * their place until they are loaded.
 */
import { Component, computed, inject, input, linkedSignal, model, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { screenType, ScreenType } from '#core/environment/screen-type';
import type { UserProfile } from '#core/user/user-profile';
import type { PropertySearch } from '#properties/property-search';
import { type Tab, TabBarComponent } from '#widgets/details/tab-bar.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { NetworkFeedComponent } from '../inputs/network-feed.component';
import type { Network } from '../network';
import { NetworkPageSegment } from '../network-post';
import { NetworkService } from '../network.service';
import { NetworkAboutComponent } from './network-about.component';
import { NetworkPropertiesComponent } from './network-properties.component';

/**
 * Segments are kept as strings, in the same form as the `value` of a tab, so that `===` in the
 * template matches what the tab bar writes.
 */
const ABOUT = String(NetworkPageSegment.Details);
const FEED = String(NetworkPageSegment.Feed);
const PROPERTIES = String(NetworkPageSegment.Properties);

/** A network for its members. On desktops the networks page shows the feed and the properties instead. */
@Component({
  selector: 'network-page',
  imports: [
    NetworkAboutComponent,
    NetworkFeedComponent,
    NetworkPropertiesComponent,
    ReadingNoteComponent,
    TabBarComponent,
  ],
  template: `
    @if (!onDesktop()) {
      <tab-bar [tabs]="segments()" [(selected)]="segment" />
    }
    @if (shown() === about) {
      <network-about [network]="network()" [user]="user()" (edit)="edit.emit()" (afterLeaveNetwork)="left.emit()" />
    }
    @if (shown() === feed) {
      <network-feed [database]="database()" [network]="network()" [user]="user()" />
    }
    @if (shown() === properties) {
      @defer (on immediate) {
        <network-properties [network]="network()" [(search)]="search" (onFilterClick)="onFilterClick.emit($event)" />
      } @placeholder {
        <reading-note />
      }
    }
  `,
  styles: `
    :host {
      display: block;
    }
    tab-bar {
      position: sticky;
      inset-block-start: 0;
      z-index: 4;
    }
    network-feed {
      --news-top: 60px;
      max-inline-size: 680px;
      margin-inline: auto;
      padding-block: 8px;
    }
  `,
})
export class NetworkPageComponent {
  readonly database = input.required<string>();
  readonly network = input.required<Network>();
  readonly user = input.required<UserProfile>();
  /** The search for the network's properties. */
  readonly search = model<PropertySearch>();
  readonly onFilterClick = output<Event>();
  readonly edit = output();
  /** Emits after the user has left the network. */
  readonly left = output();

  /**
   * Undefined until the service first emits, hence the `?.` in `segments`.
   */
  readonly #unseen = toSignal(inject(NetworkService).unseenPosts());

  protected readonly about = ABOUT;
  protected readonly feed = FEED;
  protected readonly properties = PROPERTIES;
  protected readonly onDesktop = computed(() => screenType() === ScreenType.desktop);
  /**
   * Goes back to the feed whenever `database` changes, so a component reused for another network
   * doesn't keep the former tab.
   */
  protected readonly segment = linkedSignal({ source: this.database, computation: () => FEED });
  /**
   * `segment` keeps its value on a desktop, so the chosen tab is back when the screen gets smaller
   * again.
   */
  protected readonly shown = computed(() => (this.onDesktop() ? ABOUT : this.segment()));
  /**
   * The feed is marked only while another segment is shown. The mark of the properties depends on
   * their number alone, so it also stays while they are open.
   */
  protected readonly segments = computed((): Tab[] => [
    { value: ABOUT, name: 'about' },
    { value: FEED, name: 'feed', marked: this.shown() !== FEED && !!this.#unseen()?.[String(this.network().db_id)] },
    { value: PROPERTIES, name: 'properties', marked: this.network().new_properties > 0 },
  ]);
}
