/*
 * Adds a picture, a text column and a chevron to a native button, which keeps its own focus,
 * keyboard and disabled behavior. The host sets the type to button, so a click doesn't submit a
 * surrounding form. The projected name and role belong to the parent's template, so their styles
 * need ::ng-deep to reach them. A disabled button loses its chevron, as it leads nowhere.
 */
import { Component, input } from '@angular/core';
import { ProfileImageComponent } from '../profile-image/profile-image.component';

/** A person in a card of a record: `<button personLink …><b>name</b><small>role</small></button>`. */
@Component({
  selector: 'button[personLink]',
  imports: [ProfileImageComponent],
  template: `
    <profile-image classCss="image-contact" [profileImageUrl]="picture()" [letterProfileImage]="letters()" />
    <span><ng-content /></span>
    <i class="icon" aria-hidden="true">chevron_right</i>
  `,
  styles: `
    :host {
      --size: 36px;
      display: flex;
      align-items: center;
      gap: 12px;
      inline-size: 100%;
      min-block-size: var(--row);
      padding: 8px 12px 8px 18px;
      border-block-start: 1px solid var(--line);
      text-align: start;
    }
    :host(:enabled:hover) {
      background: var(--field);
    }
    :host(:focus-visible) {
      outline-offset: -3px;
    }
    span {
      display: grid;
      flex: 1;
      min-inline-size: 0;
      overflow-wrap: anywhere;
    }
    span ::ng-deep b {
      font-weight: 550;
    }
    span ::ng-deep small {
      color: var(--ink-second);
      font-size: 12px;
      line-height: 16px;
    }
    .icon {
      color: var(--ink-quiet);
    }
    :host(:disabled) .icon {
      display: none;
    }
    @media (max-width: 719px) {
      :host {
        padding-inline-start: 16px;
      }
    }
  `,
  host: { type: 'button' },
})
export class PersonLinkComponent {
  /**
   * Null and undefined are both accepted and passed on as they are to the profile image.
   */
  readonly picture = input<string | null>();
  /** The name whose first letter replaces a missing picture. */
  readonly letters = input<string | null>();
}
