/*
 * Takes over the checkbox field's class, template and styles, and differs from it only in the
 * value of the inherited `role`.
 */
import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { InputCheckboxComponent } from '#widgets/fields/input-checkbox.component';

/** A setting that is on or off. */
@Component({
  selector: 'switch-field',
  imports: [TranslatePipe],
  templateUrl: '../fields/input-checkbox.component.html',
  styleUrl: '../fields/input-checkbox.component.css',
})
export class SwitchFieldComponent extends InputCheckboxComponent {
  protected override readonly role = 'switch';
}
