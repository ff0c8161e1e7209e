/*
 * Shows a report's file as one item and opens a menu of actions for it. A click on the item opens
 * the file directly; its menu event leads to `showSubmenu`, which runs the entry that the user
 * chose. Nothing is rendered while the file has no `file_type`.
 */
import { Component, inject, input } from '@angular/core';
import { PlatformService } from '#core/environment/platform.service';
import { download } from '#core/files/image-file-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { LeaseFileItemControlsComponent } from '#financial/inputs/lease-file-item-controls.component';
import { Device } from '#platform/device/device';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import type { CfAnalysisFile } from '../../analysis';

/** The menu of the report's file: view, download, and share in the installed app. */
@Component({
  selector: 'analysis-report-controls',
  imports: [LeaseFileItemControlsComponent],
  template: `
    @let file = analysisFile();
    @if (file.file_type) {
      <analysis-report-item-controls
        [leaseFile]="{ ...file, description: file.name }"
        (open)="openFile(file)"
        (showMenu)="showSubmenu(file, $event.event)"
      />
    }
  `,
  styles: `
    analysis-report-item-controls {
      padding: 6px 4px 6px 12px;
      border: 1px solid var(--line);
      border-radius: var(--corner);
    }
  `,
})
export class AnalysisReportControlsComponent {
  readonly analysisFile = input.required<CfAnalysisFile>();

  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #platform = inject(PlatformService);
  readonly #device = inject(Device);

  protected async showSubmenu(file: CfAnalysisFile, event: Event): Promise<void> {
    // Sharing needs both the installed app and a device that can share; otherwise the entry is
    // left out rather than disabled.
    const shares = this.#platform.isInstalledApp && this.#device.canShare;
    const items = [
      { name: 'view', icon: 'remove_red_eye', enabled: true, run: () => this.openFile(file) },
      { name: 'download', icon: 'get_app', enabled: true, run: () => this.#saveFile(file) },
      ...(shares ? [{ name: 'share', icon: 'share', enabled: true, run: () => this.#share(file) }] : []),
    ];
    const how = { event, style: 'popover-toolbar property-details' };
    const chosen = await this.#navigation.openPopover(PopoverMenuComponent, { items }, how);
    try {
      // The choice is compared by identity, so the popover has to return one of these very
      // objects; after any other result nothing runs. The `await` matters: without it a failed
      // download or share would reject outside this `try`, and no notice would appear.
      await items.find((item) => item === chosen)?.run();
    } catch {
      this.#notices.error('analysis_download_error');
    }
  }

  /**
   * Does nothing for a file without a URL.
   */
  protected openFile({ url }: CfAnalysisFile): void {
    if (url) this.#device.openInSystem(url);
  }

  /**
   * The download finishes before `writeFile` is called, so a failed one writes nothing. It rejects
   * to `showSubmenu`, which reports it.
   */
  async #saveFile({ url, name }: CfAnalysisFile): Promise<void> {
    await this.#device.writeFile(`${this.#platform.getRootDirectory()}Download`, name, await download(url));
  }

  async #share({ url, name, file_type }: CfAnalysisFile): Promise<void> {
    // Comes before the download, because the share can start only when the whole file has arrived.
    this.#notices.show('analysis_start_download');
    await this.#device.share({ files: [new File([await download(url)], name, { type: file_type })] });
  }
}
