import { computed, Injectable, signal } from '@angular/core';
import { disabled, form, hidden } from '@angular/forms/signals';
import { differ } from '#core/utils/differ';
import type { PrefeituraCaracteristicas } from '#invoices/enotas.service';
import type { Integration, IntegrationEntries } from '../integration';
import { fillIntegration, newIntegrations } from '../integration-defaults';
import { integrationKinds, type IntegrationKind } from '../integration-kinds';
import { integrationRules } from './integration-rules';

/** Requests to a partner apply to one save only, so they are reset when an entry is opened. */
const NO_REQUEST: Partial<Record<IntegrationKind, object>> = {
  devolusVistoria: { sync_devolus: false },
  kavoriBankSlip: { request_authorization: false },
  profile_picture: { sync_all: false },
};

/**
 * The copy that an integration's form edits. It has fields for every kind, but only those of the current kind are used.
 */
@Injectable()
export class IntegrationDraft {
  readonly kind = signal<IntegrationKind | undefined>(undefined);
  readonly mayChange = signal(false);
  /** The fields for service invoices that the chosen city hall needs. */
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

  /** Counts as a change by the user. */
  switchOn(): void {
    const kind = this.kind()!;
    this.#entries.update((all) => ({ ...all, [kind]: { ...all[kind], active: true } }));
  }

  /** Takes over what was stored after the entry was read, except for fields that the user has changed. */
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

  /** A change that the form makes by itself. It is saved, but closing the form doesn't ask about it. */
  adjust<K extends IntegrationKind>(kind: K, edit: (entry: IntegrationEntries[K]) => IntegrationEntries[K]): void {
    for (const entries of [this.#entries, this.#opened]) entries.update((all) => ({ ...all, [kind]: edit(all[kind]) }));
  }
}
