/**
 * Pairs short keys with literal refusal codes; `as const` keeps their exact types.
 */
export const userRefusals = {
  userIsColleague: 'user_linked_in_database',
  userIsElsewhere: 'user_linked_another_database',
  teamInUse: 'team_in_use',
} as const;
