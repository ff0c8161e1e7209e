import { computed, Injectable, signal } from '@angular/core';
import { disabled, form, hidden } from '@angular/forms/signals';
import { differ } from '#core/utils/differ';
import type { PrefeituraCaracteristicas } from '#invoices/enotas.service';
import type { Integration, IntegrationEntries } from '../integration';
import { fillIntegration, newIntegrations } from '../integration-defaults';
import { integrationKinds, type IntegrationKind } from '../integration-kinds';
import { integrationRules } from './integration-rules';

/** What asks a partner to do something goes with one write, and is never carried over from an earlier one. */
const NO_REQUEST: Partial<Record<IntegrationKind, object>> = {
  devolusVistoria: { sync_devolus: false },
  kavoriBankSlip: { request_authorization: false },
  profile_picture: { sync_all: false },
};

/** The copy that one integration form works on. It has fields for every kind; only those of its own count. */
@Injectable()
export class IntegrationDraft {
  readonly kind = signal<IntegrationKind | undefined>(undefined);
  readonly mayChange = signal(false);
  /** Which fields the city hall of the service invoices asks for. */
  readonly cityHall = signal<PrefeituraCaracteristicas | undefined>(undefined);
  readonly #entries = signal(newIntegrations);
  readonly #opened = signal(newIntegrations);
  #given = newIntegrations;

  readonly fields = form(this.#entries, (entries) => {
    disabled(entries, { when: () => !this.mayChange() });
    for (const kind of integrationKinds)
      hidden(entries[kind] as typeof entries.googleMaps, { when: () => kind !== this.kind() });
    integrationRules(entries, this.cityHall);
  });
  readonly entry = computed((): Integration => this.#entries()[this.kind()!]);
  readonly wasActive = computed(() => this.#opened()[this.kind()!].active);
  readonly isChanged = computed(() => this.mayChange() && differ(this.entry(), this.#opened()[this.kind()!]));

  open(kind: IntegrationKind, integration: Integration): void {
    this.kind.set(kind);
    const given = fillIntegration(kind, { ...integration, ...NO_REQUEST[kind] });
    this.#given = { ...this.#given, [kind]: given };
    this.adjust(kind, () => given);
  }

  /** Takes over what has been stored since the entry was read, but for the fields that the person has changed. */
  catchUp(integration: Integration): void {
    const kind = this.kind()!;
    const [given, entry, opened] = [this.#given, this.#entries(), this.#opened()].map(
      (all): Record<string, unknown> => ({ ...all[kind] }),
    );
    const latest = fillIntegration(kind, { ...integration, ...NO_REQUEST[kind] });
    const newer = Object.entries(latest).filter(([name, value]) => differ(value, given![name]));
    this.#given = { ...this.#given, [kind]: latest };
    const untouched = newer.filter(([name]) => !differ(entry![name], opened![name]));
    this.#opened.update((all) => ({ ...all, [kind]: { ...all[kind], ...Object.fromEntries(newer) } }));
    this.#entries.update((all) => ({ ...all, [kind]: { ...all[kind], ...Object.fromEntries(untouched) } }));
  }

  /** A change that the form makes by itself: it is saved with the rest, but nobody is asked about losing it. */
  adjust<K extends IntegrationKind>(kind: K, edit: (entry: IntegrationEntries[K]) => IntegrationEntries[K]): void {
    for (const entries of [this.#entries, this.#opened]) entries.update((all) => ({ ...all, [kind]: edit(all[kind]) }));
  }
}
