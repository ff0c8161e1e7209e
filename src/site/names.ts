import type { AgencyParameters } from '#core/agency/agency-parameters';
import type { SiteFile } from './files/site-file';

declare module '#core/navigation/names' {
  interface Screens {
    /** With `singleFile` it closes with the file that was picked. */
    FileManagerComponent: Opens<{ singleFile?: boolean }, SiteFile>;
    'settings/site': Opens;
    /** A modal; it reads the page by its key, or begins a new one. It closes with true once the page is saved. */
    SiteContentEditorComponent: Opens<{ contentId?: RecordKey }, true>;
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
