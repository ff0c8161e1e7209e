import type { Contact } from '#contacts/contact';
import type { ActionListTypeEnum } from '#core/utils/enumerations';

declare module '#core/navigation/names' {
  interface Screens {
    ActionListComponent: Opens<{ contact?: Contact }, boolean>;
  }

  interface Blocks {
    timeline: Shows<
      {
        parent: Contact;
        parentType: string;
        actionListType?: ActionListTypeEnum;
        updateTimeline?: boolean;
        websiteID?: string;
        conversations?: readonly unknown[];
      },
      { timelineUpdated: void; showDealDetails: string }
    >;
  }
}
