export const UserFilter = { all: 0, actives: 1, inactives: 2, teams: 3 } as const;
export type UserFilter = (typeof UserFilter)[keyof typeof UserFilter];
