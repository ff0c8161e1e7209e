import { Injectable } from '@angular/core';

/** Lets areas change the agency. They can't import the session, which sets `enter`. */
@Injectable({ providedIn: 'root' })
export class AgencySwitch {
  /** Resolves when the agency's pages can open. False if it is the current agency, or the user has no access to it. */
  enter: (database: string) => Promise<boolean> = () => Promise.resolve(false);
}
