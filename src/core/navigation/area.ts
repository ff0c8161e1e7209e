import type { Type } from '@angular/core';
import type { AgencyAccount, CurrentUser } from '#core/user/user-profile';
import type { BlockComponent, BlockName, ScreenComponent, ScreenName } from './names';
import type { ScreenParams } from './screen';

/** A screen that opens by its name, as a page, a modal or a popover. Its code loads when it first opens. */
export type ScreenEntry = { [Name in ScreenName]: KnownScreen<Name, ScreenComponent<Name>> }[ScreenName];

/** A registered screen, whichever it is. */
export interface KnownScreen<Name = ScreenName, Component = unknown> {
  name: Name;
  load: () => Promise<Type<Component>>;
  /** The browser address that reopens it as a page, "contacts/:show?"; a "?" ends what may be missing. */
  address?: string;
  /** The parameters that a link may give behind a "?". They serve once: the page's own address doesn't keep them. */
  query?: readonly string[];
  /** Opens without a sign-in. */
  public?: boolean;
  /** As a page it opens only for the agency's administrators. */
  administrators?: boolean;
}

/** A block of one area that another embeds by name, such as a timeline. */
export type BlockEntry = {
  [Name in BlockName]: { name: Name; load: () => Promise<Type<BlockComponent<Name>>> };
}[BlockName];

/**
 * What goes on while somebody is signed in, such as live counters. It is an injectable class; it
 * starts once the first page can be used, and anew after a switch to another agency.
 */
export interface BackgroundWork {
  /**
   * Gives back what ends it. Where the user is about to sign out, requests that leave at once still
   * carry their token, so that a device can be withdrawn.
   */
  start(user: CurrentUser, account: AgencyAccount): (signingOut: boolean) => void;
}

/** What an area offers to the rest of the product. Nothing else of it is known outside. */
export interface Area {
  screens?: ScreenEntry[];
  blocks?: BlockEntry[];
  background?: (() => Promise<Type<BackgroundWork>>)[];
}

/** A page with the parameters that its address holds. */
export interface AddressedPage {
  entry: KnownScreen;
  params: ScreenParams;
}
