import { Injectable } from '@angular/core';
import { Subject } from 'rxjs';
import type { MailListComponent } from './mail-list.component';

/** Tells lists what has happened to the open e-mail, which on phones and tablets is on a page above them. */
@Injectable({ providedIn: 'root' })
export class OpenMail {
  readonly changes = new Subject<(list: MailListComponent) => void>();
}
