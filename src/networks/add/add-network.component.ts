/*
 * Offers two segments, one with the networks that exist and one with the wizard for a new one. The
 * list comes from a reading that combines the networks with the agency's parameters, and leaves
 * out the network whose database is the agency's own. After joining, the reading's value is
 * changed in place first and then read again, and the list follows because it is computed from
 * that value.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { forkJoin } from 'rxjs';
import { ParametersService } from '#core/agency/parameters.service';
import { Screen } from '#core/navigation/screen';
import { Reading } from '#core/requests/reading';
import { CurrentUserService } from '#core/user/current-user.service';
import { FormMode, NetworkWizardKind } from '#core/utils/enumerations';
import { type Tab, TabBarComponent } from '#widgets/details/tab-bar.component';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { NetworkCardComponent } from '../inputs/network-card.component';
import type { Network } from '../network';
import { NetworkService } from '../network.service';
import { NetworkWizardComponent } from '../wizard/network-wizard.component';

/**
 * The tabs identify themselves by strings, so the numeric kinds are converted once here and
 * compared as strings below.
 */
const EXISTING = String(NetworkWizardKind.ExistingNetwork);
const CREATING = String(NetworkWizardKind.AddNetwork);

/** Finds a network to join, or creates one. Closes with that network, even if the user doesn't belong to it yet. */
@Component({
  selector: 'add-network',
  imports: [
    ItemEmptyMessageComponent,
    ListRowDirective,
    LongListComponent,
    NetworkCardComponent,
    NetworkWizardComponent,
    PageHeaderComponent,
    ReadingNoteComponent,
    TabBarComponent,
    TranslatePipe,
  ],
  templateUrl: './add-network.component.html',
  styles: `
    :host,
    section:not([hidden]) {
      display: flex;
      flex: 1;
      flex-direction: column;
      min-block-size: 0;
    }
    tab-bar {
      flex: none;
    }
    long-list {
      --row-cursor: default;
    }
    @media (min-width: 720px) {
      tab-bar {
        padding-inline: 16px;
      }
    }
    .none {
      display: grid;
      gap: 16px;
      inline-size: 100%;
      max-inline-size: 480px;
      margin: auto;
      padding: 24px;
      color: var(--ink-second);
      text-align: center;
    }
    .none p {
      margin: 0;
    }
  `,
})
export class AddNetworkComponent {
  readonly screen = inject<Screen<Network>>(Screen);

  readonly #networks = inject(NetworkService);
  readonly #parameters = inject(ParametersService);
  /**
   * Read once, when the component is created. A user must be signed in by then, and a later change
   * of the user isn't followed.
   */
  protected readonly user = inject(CurrentUserService).user()!;

  protected readonly networkFormType = FormMode.New;
  protected readonly segments: Tab[] = [
    { value: EXISTING, name: 'network_group_existing' },
    { value: CREATING, name: 'create_network_group' },
  ];
  protected readonly segmentState = signal(EXISTING);
  protected readonly creating = computed(() => this.segmentState() === CREATING);

  /**
   * Both requests must succeed before there is a value. So the list is never shown without the
   * parameters that it is filtered by.
   */
  protected readonly read = new Reading(() =>
    forkJoin({ networkGroups: this.#networks.getExistingNetworks(), parameters: this.#parameters.getParameters() }),
  );
  /**
   * Empty until the first reading arrives. With networks "a" and "b" and parameters for database
   * "a", only "b" is offered. If the parameters have no database, no network with one is left out.
   */
  protected readonly offered = computed(() => {
    const { networkGroups = [], parameters } = this.read.value() ?? {};
    return networkGroups.filter(({ database }) => database !== parameters?.database);
  });
  /**
   * The database is what identifies a network here, as in the filter above and in the replacement
   * after joining. An arrow function can be handed over without losing its context.
   */
  protected readonly keyOf = ({ database }: Network): string => database;

  /**
   * Switches to the wizard from code, with the same effect as choosing the second tab.
   */
  setSegmentAddNetwork(): void {
    this.segmentState.set(CREATING);
  }

  /** Ask before closing if a new network was started in the other segment. */
  async close(network: Network): Promise<void> {
    // A screen without the check, or a check that answers undefined, counts as permission. Only an
    // answer of false or another falsy value besides null keeps the screen open.
    if ((await this.screen.mayClose?.()) ?? true) this.screen.close(network);
  }

  /** Shows the new membership on the card at once. The number of members is read again. */
  protected joined(network: Network): void {
    // Builds a new object and a new array, so that the signal notices the change and the offered
    // networks are computed again. If nothing has been read yet, the value stays as it is.
    this.read.value.update(
      (read) =>
        read && {
          ...read,
          networkGroups: read.networkGroups.map((other) => (other.database === network.database ? network : other)),
        },
    );
    // Not awaited, so the card doesn't wait for the server.
    void this.read.again();
  }
}
