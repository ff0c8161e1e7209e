import type { Contact } from '#contacts/contact';
import type { ActionListTypeEnum } from '#core/utils/enumerations';
import type { Property } from '#properties/property';

declare module '#core/navigation/names' {
  interface Screens {
    ActionListComponent: Opens<{ contact?: Contact }, boolean>;
    PropertyActionListComponent: Opens<{ property: Property }, boolean>;
  }

  interface Blocks {
    timeline: Shows<
      {
        parent: Contact | Property;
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
