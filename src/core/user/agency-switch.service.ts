import { Injectable } from '@angular/core';

/** The way for those who don't know the session to take the user over to another of their agencies. */
@Injectable({ providedIn: 'root' })
export class AgencySwitch {
  /** Resolves once the agency's pages may open; false when it is in use already, or isn't open to the user. */
  enter: (database: string) => Promise<boolean> = () => Promise.resolve(false);
}
