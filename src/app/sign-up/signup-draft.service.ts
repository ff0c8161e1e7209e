import { inject, Injectable, signal } from '@angular/core';
import { TextsService } from '#core/language/texts.service';
import { emptyAnswers } from './signup';

/** The answers of the sign-up, kept while the user moves between its pages. */
@Injectable({ providedIn: 'root' })
export class SignupDraft {
  readonly #texts = inject(TextsService);
  readonly answers = signal(this.#empty());

  begin(): void {
    this.answers.set(this.#empty());
  }

  #empty(): ReturnType<typeof emptyAnswers> {
    return emptyAnswers(this.#texts.language() === 'pt' ? 'pt-BR' : 'en-US');
  }
}
