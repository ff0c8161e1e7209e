import { Injectable } from '@angular/core';
import { Subject } from 'rxjs';

/** What pages ask of the side menu, which they don't know. */
@Injectable({ providedIn: 'root' })
export class MenuRequests {
  readonly toggle = new Subject<void>();
}
