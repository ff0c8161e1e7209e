export const siteRefusals = {
  /** The sent copy is older than the stored one. */
  writtenMeanwhile: 'Written meanwhile',
} as const;
