import type { AgencyParameters } from '#core/agency/agency-parameters';
import type { SiteFile } from './site-file';

declare module '#core/navigation/names' {
  interface Screens {
    /** With `singleFile` it closes with the file that was picked. */
    FileManagerComponent: Opens<{ singleFile?: boolean }, SiteFile>;
    'settings/site': Opens<{ pageOrigin?: string; parameters?: AgencyParameters }>;
    /** A modal; it reads the page by its key. */
    SiteContentEditorComponent: Opens<{ contentId?: RecordKey }>;
    'site-configuration': Opens;
    'site-contents': Opens;
    'site-menu': Opens;
    'site-popups': Opens;
  }

  /** Both show what a revision of the agency's parameters holds. */
  interface Blocks {
    'site-scripts-modal': Shows<{ script_head_revision: string; script_body_revision: string; readOnly: boolean }>;
    'site-settings': Shows<{ parametersBackup: AgencyParameters; readOnly: boolean }>;
  }
}
