import type { Type } from '@angular/core';
import type { AgencyAccount, CurrentUser } from '#core/user/user-profile';
import type { BlockComponent, BlockName, ScreenComponent, ScreenName } from './names';
import type { ScreenParams } from './screen';

/** A screen that opens by name, as a page, a modal or a popover. Its code loads when it first opens. */
export type ScreenEntry = { [Name in ScreenName]: KnownScreen<Name, ScreenComponent<Name>> }[ScreenName];

/** Any registered screen, for code that handles all of them. */
export interface KnownScreen<Name = ScreenName, Component = unknown> {
  name: Name;
  load: () => Promise<Type<Component>>;
  /**
   * The pattern of the page's address, such as "contacts/:show?". A "?" marks an optional parameter, a "*" one that keeps its
   * place in the address when it is an empty text.
   */
  address?: string;
  /** Parameters that a link may have after a "?". The page's own address leaves them out. */
  query?: readonly string[];
  /** Opens without a sign-in. */
  public?: boolean;
  /** As a page, only administrators of the agency may open it. */
  administrators?: boolean;
}

/** A block that other areas embed by name, such as a timeline. */
export type BlockEntry = {
  [Name in BlockName]: { name: Name; load: () => Promise<Type<BlockComponent<Name>>> };
}[BlockName];

/**
 * Work that runs while a user is signed in, such as live counters. Write it as an injectable class. It starts when the
 * first page is ready, and starts again after a change of agency.
 */
export interface BackgroundWork {
  /**
   * Returns the function that ends the work. With `signingOut`, requests that it sends at once still have the user's
   * token, for example to unregister the device.
   */
  start(user: CurrentUser, account: AgencyAccount): (signingOut: boolean) => void;
}

/** Everything that an area offers to other areas by name. */
export interface Area {
  screens?: ScreenEntry[];
  blocks?: BlockEntry[];
  background?: (() => Promise<Type<BackgroundWork>>)[];
}

/** A page with the parameters from its address. */
export interface AddressedPage {
  entry: KnownScreen;
  params: ScreenParams;
}
