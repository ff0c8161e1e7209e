import { Component, computed, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { RegionalSettingsOptions } from '#core/language/regional-settings-options';
import type { RegionalSettings } from '#core/user/user-profile';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';

const optionsOf = (kind: string): { value: string; name: string; display_value: string }[] =>
  RegionalSettingsOptions.getRegionalSettingsList(kind)!.map(({ name, reference }) => ({
    value: reference,
    name,
    display_value: name,
  }));

/** Language, formats and time zone. The time zone has a search, as there are hundreds. */
@Component({
  selector: 'user-regional-settings',
  imports: [InputAutocompleteComponent, SelectFieldComponent, TranslatePipe],
  template: `
    <div class="pair">
      @for (choice of choices(); track choice.kind) {
        <select-field
          [label]="choice.label | translate"
          [items]="choice.items"
          [value]="choice.name"
          (chosen)="setRegionalSettingType($event.value, choice.kind)"
        />
      }
    </div>
    <input-autocomplete
      showAllItemsOnFocus
      arrowDropdown
      [label]="'profile_timezone' | translate"
      [helperText]="'profile_timezone_hint' | translate"
      [dataSource]="zones"
      [value]="regionalSettings().timezone"
      (valueChange)="setRegionalSettingType($event ?? '', 'timezone')"
      (customSelected)="setRegionalSettingType('', 'timezone')"
    />
  `,
  styleUrl: '../../settings/inputs/field-grid.css',
  styles: ':host { display: grid; gap: 12px }',
})
export class UserRegionalSettingsComponent {
  readonly regionalSettings = model.required<Required<RegionalSettings>>();

  protected readonly zones = optionsOf('timezone');
  protected readonly choices = computed(() =>
    (['language', 'local'] as const).map((kind) => {
      const items = optionsOf(kind);
      const name = items.find(({ value }) => value === this.regionalSettings()[kind])?.name ?? null;
      return { kind, items, name, label: kind === 'local' ? 'profile_local' : kind };
    }),
  );

  protected setRegionalSettingType(reference: string, kind: keyof RegionalSettings): void {
    this.regionalSettings.update((settings) => ({ ...settings, [kind]: reference }));
  }
}
