export const siteRefusals = {
  /** Of a copy that is older than what the server has. */
  writtenMeanwhile: 'Written meanwhile',
} as const;
