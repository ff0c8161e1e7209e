/*
 * Takes the user through three states that all follow from #secondsLeft: not yet requested,
 * waiting and ready. The first click requests access and stores the time at which it starts, a
 * countdown then runs with the button disabled, and after that a click opens the training. Because
 * the time is stored, a card created later picks the countdown up where it stands or goes straight
 * to ready.
 */
import { Component, computed, effect, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { readChoice, textChoice, writeChoice } from '#core/choices/local-choices';
import { NoticeService } from '#core/notices/notice.service';
import { Device } from '#platform/device/device';
import { settings } from '#platform/settings';
import { TrainingAccessService } from '../../training-access.service';

/** When the user's access starts. On another device the button requests it again and gets the same time. */
const accessReady = textChoice('training_ready_at', 'user');

/** Opens the online training: requests access, waits for the registration, then opens it. */
@Component({
  selector: 'training-access-card',
  imports: [TranslatePipe],
  template: `
    <img src="assets/icon/icon-graduation-cap.svg" alt="" />
    <h3>{{ 'kavori_academy' | translate }}</h3>
    <p>{{ 'kavori_academy_description' | translate }}</p>
    <div [class.disabled]="showTimer()">
      @if (showLoading()) {
        <span class="spinner" role="status" [attr.aria-label]="'loading' | translate"></span>
      } @else {
        <button
          type="button"
          class="button"
          [class.pulse]="showRegisteredButton()"
          [disabled]="showTimer()"
          (click)="getTrainovaAccess()"
        >
          {{ 'access_trainova' | translate }}
        </button>
        @if (showTimer()) {
          <small>{{ 'registering_trainnova_access' | translate }}: {{ countdownTimer() }}</small>
        } @else if (showRegisteredButton()) {
          <small role="status">{{ 'trainova_access_activated' | translate }}</small>
        }
      }
    </div>
  `,
  styles: `
    :host {
      position: relative;
      display: flex;
      flex-direction: column;
      padding: 24px 24px 8px;
      border-radius: var(--corner-card);
      background: linear-gradient(120deg, var(--brand), var(--brand-second));
      color: var(--on-brand);
    }
    img {
      position: absolute;
      inset: 16px 20px auto auto;
      inline-size: 64px;
      opacity: 0.25;
    }
    h3 {
      margin: 0;
      font-size: 18px;
    }
    p {
      flex: 1;
      margin: 6px 64px 0 0;
      color: var(--chip);
      font-size: 14px;
      line-height: 20px;
    }
    div {
      display: grid;
      align-content: start;
      justify-items: center;
      gap: 4px;
      block-size: calc(var(--button) + 28px);
      font-variant-numeric: tabular-nums;
    }
    .button {
      inline-size: 100%;
      outline-color: var(--on-brand);
    }
    .pulse {
      animation: pulse 1.2s 3;
    }
    @keyframes pulse {
      from {
        box-shadow: 0 0 0 0 rgb(255 255 255 / 60%);
      }
      to {
        box-shadow: 0 0 0 10px transparent;
      }
    }
  `,
})
export class TrainingAccessCardComponent {
  readonly #service = inject(TrainingAccessService);
  readonly #notices = inject(NoticeService);
  readonly #device = inject(Device);
  readonly #readyAt = signal(readChoice(accessReady));
  readonly #now = signal(Date.now());
  /**
   * Without a stored time that can be parsed this is NaN, for which both > 0 and <= 0 are false:
   * that is the state before a request. Rounding up keeps the timer on until the time has really
   * passed, so 200 ms left still count as 1 second.
   */
  readonly #secondsLeft = computed(() => Math.ceil((Date.parse(this.#readyAt() ?? '') - this.#now()) / 1000));

  protected readonly showLoading = signal(false);
  protected readonly showTimer = computed(() => this.#secondsLeft() > 0);
  /**
   * Not the same as !showTimer(), which would also be true for NaN and so open the training before
   * any request.
   */
  protected readonly showRegisteredButton = computed(() => this.#secondsLeft() <= 0);
  /**
   * 125 seconds give 2:05. Hours aren't split off, so 3700 seconds give 61:40.
   */
  protected readonly countdownTimer = computed(
    () => `${Math.floor(this.#secondsLeft() / 60)}:${String(this.#secondsLeft() % 60).padStart(2, '0')}`,
  );

  constructor() {
    // Depends on showTimer alone, which stays true from tick to tick, so the interval isn't
    // restarted each second. When the countdown ends or the card is destroyed, the cleanup stops
    // it.
    effect((onCleanup) => {
      if (!this.showTimer()) return;
      const clock = setInterval(() => this.#now.set(Date.now()), 1000);
      onCleanup(() => clearInterval(clock));
    });
  }

  protected async getTrainovaAccess(): Promise<void> {
    if (this.showRegisteredButton()) {
      this.#device.openInSystem(settings.trainingUrl);
      return;
    }
    // The spinner takes the place of the button, so a second click can't send another request
    // meanwhile.
    this.showLoading.set(true);
    try {
      const { ready_at } = await firstValueFrom(this.#service.trainovaAccess());
      writeChoice(accessReady, ready_at);
      // Before a request no clock runs, so #now can be as old as the card. Left at that, a card
      // open for 10 minutes would show a wait of 1 minute as 11:00.
      this.#now.set(Date.now());
      this.#readyAt.set(ready_at);
    } catch {
      // A failed request leaves #readyAt as it was, so the button comes back and can be tried
      // again. A response that completes without a value lands here too, as firstValueFrom then
      // rejects.
      this.#notices.error('training_access_error');
    } finally {
      this.showLoading.set(false);
    }
  }
}
