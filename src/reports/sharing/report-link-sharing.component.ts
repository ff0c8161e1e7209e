/*
 * Shows whether a report has a public link and lets the user create, copy, share or revoke it. On
 * opening it reads the current link; after that the switch starts a request that creates or
 * revokes one. Link, switch position and spinner are signals that change together when a request
 * ends, whether it succeeds or fails. While the spinner is on, the template shows plain text in
 * place of the switch, so a second request can't start from it. The link field is rendered only
 * when there is a link and no request runs, so selecting its text has to wait for a render.
 */
import {
  afterNextRender,
  Component,
  DestroyRef,
  type ElementRef,
  inject,
  Injector,
  input,
  type OnInit,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { copyToClipboard } from '#core/utils/app-utils';
import { Device } from '#platform/device/device';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { ReportsService } from '../reports.service';

/** Turns a report's public link on and off. A shown link has already been copied to the clipboard. */
@Component({
  selector: 'report-link-sharing',
  imports: [PageHeaderComponent, SwitchFieldComponent, TranslatePipe],
  template: `
    <page-header [title]="'generate_link' | translate" />
    <div class="content">
      @let state =
        ('reports_link_sharing' | translate) +
        ' ' +
        ((linkActive() ? 'reports_sharing_enabled' : 'reports_sharing_disabled') | translate);
      <div class="state">
        @if (spinnerActive()) {
          {{ state }}
          <span class="spinner" role="status" [attr.aria-label]="'loading' | translate"></span>
        } @else {
          <switch-field [label]="state" [checked]="linkActive()" (checkedChange)="getLink($event)" />
        }
      </div>
      @if (generateLinkError()) {
        <p class="failure" role="alert">{{ 'reports_generate_link_error' | translate }}</p>
      }
      @if (linkActive() && !spinnerActive()) {
        @let link = reportLink()!;
        <div class="link">
          @let action = shares ? 'share' : 'copy';
          <button
            type="button"
            class="icon-button"
            [title]="action | translate"
            [attr.aria-label]="action | translate"
            (click)="shares ? shared(link) : copy(link)"
          >
            <i class="icon" aria-hidden="true">{{ shares ? 'share' : 'content_copy' }}</i>
          </button>
          <input
            #field
            readonly
            [value]="link"
            [attr.aria-label]="'reports_link_sharing' | translate"
            (focus)="field.select()"
          />
        </div>
        <p>{{ 'reports_shared_link_description' | translate }}</p>
      }
    </div>
  `,
  styles: `
    .content {
      display: grid;
      gap: 12px;
      padding: 16px 16px 20px;
    }
    .state {
      display: flex;
      align-items: center;
      justify-content: space-between;
      min-block-size: 44px;
    }
    switch-field {
      flex: 1;
    }
    .link {
      display: flex;
      border-radius: var(--corner);
      background: var(--field);
    }
    input {
      flex: 1;
      min-inline-size: 0;
      padding: 0 12px 0 4px;
      border: 0;
      background: none;
      text-overflow: ellipsis;
    }
    p {
      margin: 0;
      color: var(--ink-second);
    }
    .failure {
      color: var(--danger);
    }
  `,
})
export class ReportLinkSharingComponent implements OnInit {
  readonly reportId = input.required<string>();

  readonly #service = inject(ReportsService);
  readonly #screen = inject(Screen);
  readonly #notices = inject(NoticeService);
  readonly #device = inject(Device);
  /**
   * Needed because ngOnInit runs outside an injection context, where takeUntilDestroyed can't find
   * the DestroyRef by itself.
   */
  readonly #destroyed = inject(DestroyRef);
  /**
   * Lets #select register its render callback outside an injection context, for instance after an
   * await.
   */
  readonly #injector = inject(Injector);
  /**
   * Undefined while the link isn't rendered, that is, without a link or during a request.
   */
  private readonly field = viewChild<ElementRef<HTMLInputElement>>('field');

  /**
   * Chooses between one button that shares and one that copies. It reads #device, so it has to
   * stay below that field.
   */
  protected readonly shares = inject(PlatformService).isInstalledApp && this.#device.canShare;
  protected readonly reportLink = signal<string | undefined>(undefined);
  /** The position of the switch, also while its request runs. */
  protected readonly linkActive = signal(false);
  /**
   * Starts as true because the first request begins in ngOnInit, before the state of the link is
   * known.
   */
  protected readonly spinnerActive = signal(true);
  /**
   * Stays set after a failed attempt until a later one succeeds, while the notice goes away by
   * itself.
   */
  protected readonly generateLinkError = signal(false);

  ngOnInit(): void {
    this.#service
      .getReportExternalAccess(this.reportId())
      .pipe(takeUntilDestroyed(this.#destroyed))
      .subscribe({
        next: ({ link }) => {
          this.#show(link);
          if (link) this.copy(link);
        },
        // Without the current state the switch would mean nothing, so the screen closes after the
        // notice.
        error: () => {
          this.#fail('reports_sharing_get_error');
          this.#screen.close();
        },
      });
  }

  protected async getLink(active: boolean): Promise<void> {
    // Moves the switch at once; #show later confirms the position or puts it back.
    this.linkActive.set(active);
    this.spinnerActive.set(true);
    // The stored link decides, not the switch: with a link the request revokes it, without one it
    // creates one.
    await (this.reportLink() ? this.#revokeLink() : this.#generateLink());
  }

  async #generateLink(): Promise<void> {
    // Kept as a promise and not awaited here, since the clipboard call below has to start before
    // the answer arrives.
    const link = firstValueFrom(this.#service.generateLink(this.reportId())).then((made) => made.link);
    // Safari only copies if this begins within the tap.
    void copyToClipboard(link);
    // A failed request becomes undefined, so failure and an empty link take the same path below.
    const made = await link.catch(() => undefined);
    this.generateLinkError.set(!made);
    if (!made) return this.#fail('reports_generate_link_error');
    this.#show(made);
    this.#select();
  }

  async #revokeLink(): Promise<void> {
    // Both outcomes are handled here, so the promise doesn't reject. After a failure the link is
    // kept and the switch goes back to on.
    await firstValueFrom(this.#service.revokeLink(this.reportId())).then(
      () => this.#show(undefined),
      () => this.#fail('reports_revoke_link_error'),
    );
  }

  protected copy(link: string): void {
    void copyToClipboard(link);
    this.#select();
  }

  /** Marks the copied text. */
  #select(): void {
    // The field appears only after the signals set by #show have been rendered; selecting right
    // away would find no element. If it is gone by then, nothing happens.
    afterNextRender(() => this.field()?.nativeElement.select(), { injector: this.#injector });
  }

  protected shared(url: string): Promise<void> {
    return this.#device.share({ url });
  }

  /**
   * Sets the three signals that have to agree, and so ends each request. An empty link counts as
   * none: it is stored as undefined and the switch is off.
   */
  #show(link: string | undefined): void {
    this.reportLink.set(link || undefined);
    this.linkActive.set(!!link);
    this.spinnerActive.set(false);
  }

  #fail(key: string): void {
    this.#notices.error(key, { duration: 2000 });
    // Shows the last known link again, which turns the spinner off and returns the switch to its
    // position before the request.
    this.#show(this.reportLink());
  }
}
