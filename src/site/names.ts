import type { AgencyParameters } from '#core/agency/agency-parameters';
import type { SiteFile } from './files/site-file';

declare module '#core/navigation/names' {
  interface Screens {
    /** With `singleFile` it closes with the picked file. */
    FileManagerComponent: Opens<{ singleFile?: boolean }, SiteFile>;
    'settings/site': Opens;
    /** Edits a page in a modal, or creates one without `contentId`. Closes with true after saving. */
    SiteContentEditorComponent: Opens<{ contentId?: RecordKey }, true>;
    'site-configuration': Opens;
    'site-contents': Opens;
    'site-menu': Opens;
    'site-popups': Opens;
  }

  /** Both show a revision of the agency's parameters. */
  interface Blocks {
    'site-scripts-modal': Shows<{ script_head_revision: string; script_body_revision: string; readOnly: boolean }>;
    'site-settings': Shows<{ parametersBackup: AgencyParameters; readOnly: boolean }>;
  }
}
