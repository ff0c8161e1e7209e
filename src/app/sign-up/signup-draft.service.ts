import { inject, Injectable, signal } from '@angular/core';
import { TextsService } from '#core/language/texts.service';
import { emptyAnswers } from './signup';

/** What has been typed on the way to a new account, for as long as somebody is on that way. */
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
