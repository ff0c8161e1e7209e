/** Where an account of a social network is found; any other network's account is an address by itself. */
export const SOCIAL_NETWORKS: Readonly<Record<string, (account: string) => string>> = {
  Facebook: (account) => `https://www.facebook.com/${account}`,
  Twitter: (account) => `https://twitter.com/${account}`,
  Instagram: (account) => `https://www.instagram.com/${account}`,
  Pinterest: (account) => `https://www.pinterest.com/${account}`,
  Youtube: (account) => `https://www.youtube.com/${account}`,
  LinkedIn: (account) => `https://www.linkedin.com/company/${account}`,
  Skype: (account) => `skype:${account}?call`,
};

/** The service that shows videos: its short links, its page with a player, and its pictures of videos. */
export const VIDEO_SERVICE = { shortLinks: 'youtu.be', player: 'www.youtube.com', pictures: 'img.youtube.com' } as const;
