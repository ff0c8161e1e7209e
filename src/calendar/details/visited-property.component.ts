/*
 * Shows one property of a visit as a row: its address opens the property's details, and thumbs at
 * the end show or take the visitor's opinion. The opinion comes in with the property and goes out
 * as an event when a thumb is clicked. The row keeps no copy of it, so a thumb looks pressed only
 * once the owner passes in a property with the new value.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { addressLine } from '#properties/address-line';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import type { CalendarProperty } from '../calendar-item';
import { IconRowComponent } from '../icon-row.component';
import { ItemTargets } from './item-targets.service';

/** A property of a visit with the visitor's opinion. */
@Component({
  selector: 'visited-property',
  imports: [IconRowComponent, ProfileImageComponent, TranslatePipe],
  template: `
    @let address = addressLine(property()) || ('property' | translate);
    <icon-row>
      <profile-image start [isProperty]="true" [profileImageUrl]="property().profile_image_url" />
      <button type="button" class="text-link" (click)="targets.openPropertyDetails(property())">{{ address }}</button>
      <small>{{ 'code' | translate }} {{ property().code }}</small>
      <span end>
        @for (thumb of thumbs(); track thumb.name) {
          <button
            type="button"
            class="icon-button"
            [class]="thumb.name"
            [disabled]="!canJudge()"
            [title]="thumb.name | translate"
            [attr.aria-label]="thumb.name | translate"
            [attr.aria-pressed]="thumb.given"
            (click)="liked.emit(thumb.liked)"
          >
            <i class="icon" aria-hidden="true">{{ thumb.liked ? 'thumb_up' : 'thumb_down' }}</i>
          </button>
        }
      </span>
    </icon-row>
  `,
  styles: `
    profile-image {
      --size: 48px;
    }
    [end] {
      display: flex;
    }
    .calendar_liked[aria-pressed='true'] {
      background: var(--good-ground);
      color: var(--good);
    }
    .calendar_disliked[aria-pressed='true'] {
      background: var(--danger-ground);
      color: var(--danger);
    }
  `,
})
export class VisitedPropertyComponent {
  readonly property = input.required<CalendarProperty>();
  protected readonly addressLine = addressLine;
  /** Whether the opinion can be edited. Otherwise it is only shown. */
  readonly canJudge = input(false);
  /**
   * Emits the opinion that the clicked thumb stands for. A click on a thumb that is already
   * pressed emits the same value again and doesn't clear it.
   */
  readonly liked = output<boolean>();

  protected readonly targets = inject(ItemTargets);
  /**
   * With editing allowed both thumbs stay, otherwise just the given one, and none at all if there
   * is no opinion.
   */
  protected readonly thumbs = computed(() => {
    // Keeps a missing opinion apart from a dislike: a held false or 0 marks the second thumb as
    // given, while null or undefined marks neither.
    const held = this.property().visit_liked ?? null;
    return [true, false]
      .map((liked) => ({
        liked,
        name: liked ? 'calendar_liked' : 'calendar_disliked',
        given: held !== null && !!held === liked,
      }))
      .filter(({ given }) => this.canJudge() || given);
  });
}
