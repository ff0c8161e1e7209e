import { booleanAttribute, Component, computed, forwardRef, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { FieldFrameComponent } from './field-frame.component';
import { InputFieldComponent } from './input-field.component';
import { MaskDirective } from './masks/mask.directive';
import { TextFieldBase } from './text-field-base';

/** The money field of leases, contracts, invoices and transactions. Its value is a number in the agency's currency. */
@Component({
  selector: 'input-value-currency',
  imports: [FieldFrameComponent, MaskDirective, TranslatePipe],
  templateUrl: './input-field.component.html',
  providers: [{ provide: TextFieldBase, useExisting: forwardRef(() => InputValueCurrencyComponent) }],
})
export class InputValueCurrencyComponent extends InputFieldComponent {
  readonly allowNegative = input(false, { transform: booleanAttribute });
  protected override readonly maskName = computed(() => (this.allowNegative() ? 'currencyNegative' : 'currency'));

  /** Puts a minus before the typed amount. The caret stays at its digit, so that the user can go on typing. */
  negate(): void {
    const native = this.native()!.nativeElement;
    native.setRangeText('-', 0, 0, 'preserve');
    this.text.set(native.value);
  }
}
