/*
 * Shows one linked record as a row, or a prompt to choose one while there is no link. The row
 * keeps no state: it emits presses and removals, and the parent answers by passing another link.
 * An empty row can be pressed regardless of the other inputs, but a filled one only if `opens` is
 * set.
 */
import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';

/** A record linked to a reserve: its property, contact, deal or broker. */
export interface ReserveLink {
  name: string;
  picture?: string | null;
  /**
   * Takes the place of the profile image, so `picture` and `isProperty` have no effect beside it.
   * Without an icon, the name is also passed to the image for its letter.
   */
  icon?: string;
  isProperty?: boolean;
}

/** A row with a linked record. Without one, the row asks the user to choose it. */
@Component({
  selector: 'reserve-link',
  imports: [ProfileImageComponent, TranslatePipe],
  template: `
    @let shown = link();
    <button type="button" class="row" [disabled]="!!shown && !opens()" (click)="pressed.emit()">
      @if (shown && !shown.icon) {
        <profile-image
          [isProperty]="!!shown.isProperty"
          [profileImageUrl]="shown.picture"
          [letterProfileImage]="shown.name"
        />
      } @else {
        <span class="sign"
          ><i class="icon" aria-hidden="true">{{ shown?.icon ?? icon() }}</i></span
        >
      }
      @if (shown) {
        <span class="words">
          <small>{{ label() | translate }}</small>
          <b>{{ shown.name }}</b>
        </span>
        @if (opens()) {
          <i class="icon" aria-hidden="true">chevron_right</i>
        }
      } @else {
        <span class="text-link">{{ prompt() | translate }}</span>
      }
    </button>
    @if (shown && removable()) {
      <button
        type="button"
        class="icon-button"
        [attr.aria-label]="('remove' | translate) + ' ' + shown.name"
        (click)="removed.emit()"
      >
        <i class="icon" aria-hidden="true">close</i>
      </button>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
    }
    .row {
      --size: 40px;
      display: flex;
      flex: 1;
      align-items: center;
      gap: 12px;
      min-inline-size: 0;
      min-block-size: 44px;
      border-radius: var(--corner);
      text-align: start;
    }
    .row:enabled:hover b {
      color: var(--link);
    }
    .sign {
      display: grid;
      place-items: center;
      flex: none;
      inline-size: var(--size);
      block-size: var(--size);
      border-radius: 50%;
      background: var(--chip);
      color: var(--brand);
    }
    .words {
      display: grid;
      flex: 1;
      overflow-wrap: anywhere;
    }
    b {
      font-weight: 550;
    }
    small,
    .row > .icon {
      color: var(--ink-quiet);
    }
    small {
      font-size: 12px;
      line-height: 16px;
    }
  `,
})
export class ReserveLinkComponent {
  /**
   * The parent must bind this, but may bind undefined, which selects the empty row with the
   * prompt.
   */
  readonly link = input.required<ReserveLink | undefined>();
  /** Translation keys. */
  readonly label = input.required<string>();
  readonly prompt = input('');
  /** The icon before the prompt. */
  readonly icon = input('add_circle_outline');
  /**
   * Enables the row while it has a link and adds the arrow at its end. Without it, a filled row is
   * a disabled button.
   */
  readonly opens = input(false);
  /**
   * The button for removing is a sibling of the row's button, so it works even if the row is
   * disabled. It needs a link to appear.
   */
  readonly removable = input(false);
  /**
   * Emitted for an empty row and for a filled one. The parent has to look at its own link to tell
   * choosing from opening.
   */
  readonly pressed = output();
  readonly removed = output();
}
