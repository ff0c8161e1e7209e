import { Injectable, signal } from '@angular/core';
import { Subject } from 'rxjs';

/** Lets pages control the side menu, which they can't import. */
@Injectable({ providedIn: 'root' })
export class MenuRequests {
  readonly toggle = new Subject<void>();
  /** False on pages with a swipe of their own, such as the calendar: it turns off the menu's swipe. */
  readonly swipe = signal(true);
}
