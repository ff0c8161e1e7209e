import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ConnectionStatusService } from '#core/environment/connection-status.service';
import { NO_PICTURE } from '#core/files/picture-size';

/** Background and text colors for letters, with enough contrast. */
const TINTS = [
  '#dde9f5 #23425a',
  '#f5dfd3 #7a3e1d',
  '#dff0df #2c5e30',
  '#e6def3 #4d3480',
  '#fae3e7 #8c2740',
  '#f7e8c9 #6b4b0c',
];

/** The picture of a person, agency or property. Without a picture, shows the first letter of the name. */
@Component({
  selector: 'profile-image',
  imports: [TranslatePipe],
  template: `
    @if (picture(); as address) {
      <img [src]="address" alt="" loading="lazy" (error)="failed()" />
    } @else if (letter()) {
      <span aria-hidden="true">{{ letter() }}</span>
    } @else {
      <i class="icon nobody" aria-hidden="true">person</i>
    }
    @if (showIconMoney()) {
      @let deed = 'with_deed' | translate;
      <i class="icon money" role="img" [title]="deed" [attr.aria-label]="deed">attach_money</i>
    }
  `,
  styles: `
    :host {
      position: relative;
      display: inline-grid;
      place-items: center;
      flex: none;
      inline-size: var(--size, 40px);
      block-size: var(--size, 40px);
      border-radius: 50%;
      font-weight: 600;
      font-size: calc(var(--size, 40px) * 0.44);
      user-select: none;
    }
    :host(.property) {
      border-radius: var(--corner);
    }
    :host(.start) {
      margin-inline-end: 12px;
    }
    img {
      inline-size: 100%;
      block-size: 100%;
      object-fit: cover;
      border-radius: inherit;
    }
    .nobody {
      font-size: calc(var(--size, 40px) * 0.6);
    }
    .money {
      position: absolute;
      inset: auto -4px -4px auto;
      font-size: 16px;
      color: var(--good);
      background: var(--card);
      border-radius: 50%;
    }
  `,
  host: {
    '[class]': 'classCss()',
    '[class.property]': 'isProperty()',
    '[class.start]': 'itemStart()',
    '[style.background]': 'tint().ground',
    '[style.color]': 'tint().ink',
  },
})
export class ProfileImageComponent {
  readonly profileImageUrl = input<string | null | undefined>('');
  /** A letter, or a name whose first letter is shown. */
  readonly letterProfileImage = input<string | null | undefined>('');
  readonly classCss = input('');
  readonly isProperty = input(false);
  readonly itemStart = input(false);
  /** Marks a property with a deed. */
  readonly showIconMoney = input(false);

  protected readonly notFound = NO_PICTURE;
  readonly #online = inject(ConnectionStatusService).online;
  /** Starts anew with the connection, so that pictures that failed offline are loaded. */
  protected readonly picture = linkedSignal({
    source: () => ({ given: this.profileImageUrl(), online: this.#online() }),
    computation: ({ given }) => given || (this.isProperty() ? this.notFound : ''),
  });
  protected readonly letter = computed(() => initial(this.letterProfileImage() ?? ''));
  protected readonly tint = computed(() =>
    this.picture() ? { ground: 'transparent', ink: 'inherit' } : tintOf(this.letterProfileImage() ?? ''),
  );

  /** Replaces a broken picture by the letter, or by a placeholder picture for a property. */
  protected failed(): void {
    this.picture.update((address) => (this.isProperty() && address !== this.notFound ? this.notFound : ''));
  }
}

/** The first letter of a name, shown without a picture. */
export function initial(name: string): string {
  // Spread the name, because an emoji consists of several code units.
  return ([...name.trim()][0] ?? '').toUpperCase();
}

/** The same name always gets the same color. */
function tintOf(name: string): { ground: string; ink: string } {
  if (!name) return { ground: 'var(--chip)', ink: 'var(--brand-second)' };
  const sum = [...name].reduce((total, letter) => total + letter.codePointAt(0)!, 0);
  const [ground = '', ink = ''] = TINTS[sum % TINTS.length]!.split(' ');
  return { ground, ink };
}
