import { Injectable, signal } from '@angular/core';
import { Subject } from 'rxjs';

/** What pages ask of the side menu, which they don't know. */
@Injectable({ providedIn: 'root' })
export class MenuRequests {
  readonly toggle = new Subject<void>();
  /** Pages that are swiped through themselves, such as a calendar, switch the menu's own swipe off. */
  readonly swipe = signal(true);
}
