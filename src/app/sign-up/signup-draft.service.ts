import { Injectable, signal } from '@angular/core';
import { emptyAnswers } from './signup';

/** The answers of the sign-up, kept while the user moves between its pages. */
@Injectable({ providedIn: 'root' })
export class SignupDraft {
  readonly answers = signal(emptyAnswers());

  begin(): void {
    this.answers.set(emptyAnswers());
  }
}
