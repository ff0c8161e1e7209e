import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { InputCheckboxComponent } from './input-checkbox.component';

/** A setting that is on or off, and takes effect at once or with its form. */
@Component({
  selector: 'input-switch',
  imports: [TranslatePipe],
  templateUrl: './input-checkbox.component.html',
  styleUrl: './input-checkbox.component.css',
})
export class InputSwitchComponent extends InputCheckboxComponent {
  protected override readonly role = 'switch';
}
