import { computed, inject, Injectable, linkedSignal, signal } from '@angular/core';
import { rxResource, takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { firstValueFrom, forkJoin } from 'rxjs';
import type { SiteConfiguration } from './site-configuration';
import { SiteParametersService } from '../site-parameters.service';
import { differ } from '#core/utils/differ';
import { FormSaving } from '#widgets/forms/form-saving';
import { SiteSettingsService } from '../site-settings.service';
import { homeToSave, layoutOf, withOwnHome } from './home-rules';
import { writeOnLatest } from '../write-on-latest';
import { isFaulty } from './sections/section-rules';

/** The stored home page and layout, and the copies that are being edited. */
@Injectable()
export class HomeDraft {
  readonly #service = inject(SiteSettingsService);
  readonly #parameters = inject(SiteParametersService);

  readonly read = rxResource({
    stream: () => forkJoin({ home: this.#service.getSiteConfiguration(), site: this.#parameters.get() }),
  });
  readonly #first = computed(() => (this.read.hasValue() ? this.read.value() : undefined));
  readonly #storedHome = linkedSignal(() => this.#first()?.home);
  readonly siteParams = linkedSignal(() => this.#first()?.site ?? {});
  readonly #storedLayout = computed(() => layoutOf(this.siteParams()));

  readonly siteConfiguration = linkedSignal(() => this.#first()?.home);
  readonly layout = linkedSignal(() => this.#storedLayout());
  readonly isChanged = computed(
    () => differ(this.siteConfiguration(), this.#storedHome()) || this.layout() !== this.#storedLayout(),
  );
  /** The number of saves that were stopped by a mistake. */
  readonly attempts = signal(0);
  readonly saving = new FormSaving(this.isChanged);

  constructor() {
    this.#parameters.saved.pipe(takeUntilDestroyed()).subscribe((site) => {
      this.siteParams.set(site);
      this.layout.set(layoutOf(site));
    });
  }

  change(edit: (home: SiteConfiguration) => SiteConfiguration): void {
    this.siteConfiguration.update((home) => home && edit(home));
  }

  /** Resolves with whether everything is stored now. */
  async save(): Promise<boolean> {
    if (this.siteConfiguration()?.sections.some(isFaulty)) {
      this.attempts.update((count) => count + 1);
      this.saving.failure.set('site_section_faulty');
      return false;
    }
    this.attempts.set(0);
    const site_layout = this.layout();
    return this.saving.run(
      [() => this.#saveHome(), 'site_settings_updated_error'],
      site_layout !== this.#storedLayout() && [() => this.#parameters.change({ site_layout }), 'site_layout_error'],
    );
  }

  async #saveHome(): Promise<void> {
    await writeOnLatest(
      async () => {
        const sent = this.siteConfiguration()!;
        await firstValueFrom(this.#service.postSiteConfiguration(homeToSave(sent)));
        this.#storedHome.set(sent);
      },
      () => this.#catchUp(),
    );
    // Read the keys of new sections, which are needed to place their properties. The page is stored even if this fails.
    await this.#catchUp().catch(() => this.read.reload());
  }

  /** Merges the user's changes into the stored page, which other users may have saved. */
  async #catchUp(): Promise<void> {
    const now = await firstValueFrom(this.#service.getSiteConfiguration());
    const before = this.#storedHome();
    if (!before) return;
    this.change((home) => withOwnHome(before, home, now));
    this.#storedHome.set(now);
  }
}
