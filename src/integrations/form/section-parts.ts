import { FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { PartnerKeyComponent } from './partner-key.component';
import { PickedFieldComponent } from './picked-field.component';

/** The components that all sections use. */
export const SECTION_PARTS = [
  FormField,
  FormSectionComponent,
  InputFieldComponent,
  PartnerKeyComponent,
  PickedFieldComponent,
  SelectFieldComponent,
  SwitchFieldComponent,
  TranslatePipe,
] as const;
