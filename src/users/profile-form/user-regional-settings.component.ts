/*
 * Draws one select field for language, formats and time zone from a two-way model that the parent
 * owns. A choice goes up as a new settings object, and the shown names are then computed again
 * from it.
 */
import { Component, computed, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { RegionalSettingsOptions } from '#core/language/regional-settings-options';
import type { RegionalSettings } from '#core/user/user-profile';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';

const LABELS = { language: 'language', local: 'profile_local', timezone: 'profile_timezone' } as const;

/** Language, formats and time zone. */
@Component({
  selector: 'user-regional-settings',
  imports: [SelectFieldComponent, TranslatePipe],
  template: `
    <div class="pair">
      @for (choice of choices(); track choice.kind) {
        <select-field
          [label]="choice.label | translate"
          [items]="choice.items"
          [value]="choice.name"
          (chosen)="setRegionalSettingType($event.reference, choice.kind)"
        />
      }
    </div>
  `,
  styleUrl: '../../settings/inputs/field-grid.css',
})
export class UserRegionalSettingsComponent {
  readonly regionalSettings = model.required<Required<RegionalSettings>>();

  protected readonly choices = computed(() =>
    (['language', 'local', 'timezone'] as const).map((kind) => {
      const items = RegionalSettingsOptions.getRegionalSettingsList(kind)!;
      // The settings store a reference while the field shows a name, so the name is looked up in
      // the list. A reference missing from the list gives null.
      const name = items.find(({ reference }) => reference === this.regionalSettings()[kind])?.name ?? null;
      return { kind, items, name, label: LABELS[kind] };
    }),
  );

  protected setRegionalSettingType(reference: string, kind: keyof RegionalSettings): void {
    // Builds a new object because signals compare by identity. Changing the old one in place would
    // reach neither the fields nor the parent.
    this.regionalSettings.update((settings) => ({ ...settings, [kind]: reference }));
  }
}
