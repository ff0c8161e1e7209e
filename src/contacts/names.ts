/*
 * Declares with types alone what each contact screen or dialog takes when it is opened and, for
 * some, what it gives back. The entries are merged into the `Screens` interface of the navigation
 * module, so they add nothing at run time. Add forms give a contact, while edit forms share
 * `Edited`, whose other outcomes a caller has to handle.
 */
import type { Contact, ContactSummary } from './contact';
import type { ParentName, SearchContactOption, SearchOption } from './contact-enums';
import type { CreatedContact } from './form/modals/create-contact-popover.component';
import type { FoundContact } from './inputs/found-contact.component';

/** "close" if the user left the form and `notifyClose` is set; null if the contact couldn't be read. */
export type Edited = Contact | 'close' | null;

/**
 * Shared by the edit forms of persons and organizations; the one for leads takes only
 * `notifyClose`.
 */
export interface EditOptions {
  parentName?: ParentName;
  notifyClose?: boolean;
  formSection?: string;
}

/**
 * Augments the existing module because this file has imports and exports of its own. The keys have
 * to equal the names under which screens are registered, such as 'contacts-page' in the list's
 * pages.
 */
declare module '#core/navigation/names' {
  interface Screens {
    'contacts-page': Opens<{
      /**
       * Has the same name as the optional `:show` part of the screen's address.
       */
      show?: string;
      contactId?: RecordKey;
      _id?: string;
      contactType?: string;
      contact?: ContactSummary;
      dealId?: string;
      propertyID?: string;
    }>;
    CreateContactPopoverComponent: Opens<
      { inputText?: string; contactType?: 'person' | 'organization' | '' },
      CreatedContact
    >;
    LeadAddModalComponent: Opens<{ parentName?: ParentName; email?: string }, Contact>;
    LeadEditModalComponent: Opens<{ person: Contact; notifyClose?: boolean }, Edited>;
    'leads-page': Opens<{ code?: RecordKey; leadId?: RecordKey; _id?: string; contact?: ContactSummary }>;
    OrganizationAddModalComponent: Opens<
      { parentName?: ParentName; organization?: Contact; name?: string; email?: string },
      Contact
    >;
    OrganizationDetailsComponent: Opens<{ code?: string; contact?: ContactSummary | Contact; contactType?: string }>;
    OrganizationEditModalComponent: Opens<{ organization: Contact } & EditOptions, Edited>;
    PersonAddModalComponent: Opens<
      {
        parentName?: ParentName;
        /**
         * Optional here, while the edit form requires a person.
         */
        person?: Contact;
        firstname?: string;
        lastname?: string;
        fullname?: string;
        email?: string;
      },
      Contact
    >;
    PersonDetailsComponent: Opens<{
      code?: string;
      personDbId?: string;
      contact?: ContactSummary | Contact;
      contactType?: string;
    }>;
    PersonEditModalComponent: Opens<{ person: Contact } & EditOptions, Edited>;
    /**
     * The result type doesn't depend on `multipleSelection`, so a caller has to tell a single
     * contact from an array itself.
     */
    SearchModalComponent: Opens<
      {
        searchOption?: SearchOption;
        searchContactOption?: SearchContactOption;
        title?: string;
        multipleSelection?: boolean;
        getUsers?: boolean;
        /** Whether the picker offers to create a contact that it doesn't find; true by default. */
        creates?: boolean;
      },
      FoundContact | readonly FoundContact[]
    >;
  }
}
