export const UserFilter = { all: 0, actives: 1, inactives: 2, teams: 3 } as const;
export type UserFilter = (typeof UserFilter)[keyof typeof UserFilter];

/** What the list pane of the users page shows. The details pane follows it. */
export const UsersContainerView = { List: 0, Filter: 1, Teams: 2 } as const;
export type UsersContainerView = (typeof UsersContainerView)[keyof typeof UsersContainerView];

export const UserProfileTab = { Details: 0, Properties: 1, Activities: 2 } as const;
export type UserProfileTab = (typeof UserProfileTab)[keyof typeof UserProfileTab];

/** The areas of the access rules. */
export const RuleResource = {
  Property: 0,
  Contact: 1,
  Lead: 2,
  Calendar: 3,
  Deal: 4,
  Adverts: 5,
  Lease: 6,
  Finances: 7,
  Document: 8,
  DealRotation: 9,
  Analysis: 10,
  Reserve: 11,
  Site: 12,
} as const;
export type RuleResource = (typeof RuleResource)[keyof typeof RuleResource];
