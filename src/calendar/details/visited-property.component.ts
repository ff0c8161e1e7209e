import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { addressLine } from '#properties/address-line';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import type { CalendarProperty } from '../calendar-item';
import { IconRowComponent } from '../icon-row.component';
import { ItemTargets } from './item-targets.service';

/** A property of an item, with its route. Of a visit also its picture and the visitor's opinion. */
@Component({
  selector: 'visited-property',
  imports: [IconRowComponent, ProfileImageComponent, TranslatePipe],
  template: `
    @let address = addressLine(property()) || ('property' | translate);
    <icon-row [icon]="opinion() === 'none' ? 'home' : ''">
      @if (opinion() !== 'none') {
        <profile-image start [isProperty]="true" [profileImageUrl]="property().profile_image_url" />
      }
      <button type="button" class="text-link" (click)="targets.openPropertyDetails(property())">{{ address }}</button>
      <small>{{ 'code' | translate }} {{ property().code }}</small>
      <span end>
        @for (thumb of thumbs(); track thumb.name) {
          <button
            type="button"
            class="icon-button"
            [class]="thumb.name"
            [disabled]="opinion() !== 'asked'"
            [title]="thumb.name | translate"
            [attr.aria-label]="thumb.name | translate"
            [attr.aria-pressed]="thumb.given"
            (click)="liked.emit(thumb.liked)"
          >
            <i class="icon" aria-hidden="true">{{ thumb.liked ? 'thumb_up' : 'thumb_down' }}</i>
          </button>
        }
        @if (hasRoute()) {
          <button
            type="button"
            class="icon-button"
            [title]="'trace_route' | translate"
            [attr.aria-label]="'trace_route' | translate"
            (click)="targets.openMaps(property())"
          >
            <i class="icon" aria-hidden="true">directions</i>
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
  /** Whether the visitor's opinion can be edited, is only shown, or neither. */
  readonly opinion = input<'asked' | 'shown' | 'none'>('none');
  readonly liked = output<boolean>();

  protected readonly targets = inject(ItemTargets);
  protected readonly hasRoute = computed(
    () => !!Number(this.property().latitude) && !!Number(this.property().longitude),
  );
  protected readonly thumbs = computed(() => {
    const held = this.property().visit_liked ?? null;
    return [true, false]
      .map((liked) => ({
        liked,
        name: liked ? 'calendar_liked' : 'calendar_disliked',
        given: held !== null && !!held === liked,
      }))
      .filter(({ given }) => this.opinion() === 'asked' || (this.opinion() === 'shown' && given));
  });
}
