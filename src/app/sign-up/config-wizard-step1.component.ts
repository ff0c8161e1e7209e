import { afterNextRender, Component, ElementRef, inject, Injector, input, output, viewChild } from '@angular/core';
import { type FieldTree, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import type { UserProfile } from '#core/user/user-profile';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { phoneMask } from '#widgets/fields/phone/phone-mask';
import { RadioGroupComponent } from '#widgets/fields/radio-group.component';
import { ImagePickerComponent } from '#widgets/pictures/image-picker.component';
import { type Credentials, type SignupUser, suggestNickname } from './signup';
import { SignupService } from './signup.service';

/** Name, phone, nickname and password of the new user. */
@Component({
  selector: 'config-wizard-step1',
  imports: [FormField, ImagePickerComponent, InputFieldComponent, RadioGroupComponent, TranslatePipe],
  templateUrl: './config-wizard-step1.component.html',
  styleUrls: ['../introduction/entrance.css', './config-wizard-step.css'],
})
export class ConfigWizardStep1Component {
  readonly user = input.required<FieldTree<SignupUser>>();
  readonly userPassword = input.required<FieldTree<Credentials>>();
  /** Password managers store the password under this address. */
  readonly email = input('');
  readonly isFinalStep = input(false);
  readonly loadingButton = input(false);
  /** A signed-in user who opens another agency. They only confirm it with their password. */
  readonly userProfile = input<UserProfile>();
  /** Translation key of an error that doesn't belong to a field. */
  readonly failure = input<string>();
  readonly nextStep = output<void>();

  readonly #signup = inject(SignupService);
  readonly #injector = inject(Injector);
  private readonly nickname = viewChild.required<string, ElementRef<HTMLElement>>('nickname', { read: ElementRef });
  protected readonly phoneMask = phoneMask('+55');
  protected readonly genders = ['male', 'female'].map((value) => ({ value, name: value }));

  protected setPicture(picture: string | null): void {
    this.user()
      .profile_image_url()
      .value.set(picture ?? '');
  }

  /** Suggests a nickname made from the user's name. */
  protected async offerNickname(): Promise<void> {
    const user = this.user()().value();
    if (user.nickname || !user.lastname) return;
    const nickname = this.user().nickname().value;
    const offer = suggestNickname(user);
    this.#offer(offer);
    const free = await firstValueFrom(this.#signup.freeNickname(offer)).catch(() => offer);
    if (free !== offer && nickname() === offer) this.#offer(free);
  }

  /** The field may have the focus already. Its text is selected, as after the Tab key, so that typing replaces it. */
  #offer(nickname: string): void {
    this.user().nickname().value.set(nickname);
    const select = (): void => {
      const input = this.nickname().nativeElement.querySelector('input')!;
      if (input === document.activeElement) input.select();
    };
    afterNextRender(select, { injector: this.#injector });
  }

  protected next(event: Event): void {
    event.preventDefault();
    this.nextStep.emit();
  }
}
