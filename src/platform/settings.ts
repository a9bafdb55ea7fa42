/**
 * What an operator sets: addresses, hosts and accounts of the servers and outside parties. The values here are
 * those of a machine that plays alone: everything comes from the page's own server, and outside parties are off.
 */
export const settings = {
  /** Profile photos and cropped photos. */
  imageHost: '',
  /** Stock avatars; also the only place from which a photo may be taken over by its address. */
  staticImageHost: '',
  /** The maker's games portal. */
  portalUrl: '/portal/games',

  /** Endings of host names, each with its leading dot, to which `from` may lead after sign-in. */
  redirectDomains: [] as string[],
  /** Hosts to which a player may return on leaving the game. */
  returnHosts: [] as string[],
  /** Page hosts whose Facebook sign-in happens on another host. */
  facebookRedirects: {} as Record<string, string>,

  facebookAppId: '',
  facebookSdkUrl: '',
  analyticsAccount: '',
  analyticsScriptUrl: '',
  analyticsCookieDomain: '',
  /** Scripts that show ads in the page, and play the videos that pay. */
  adTagsUrl: '',
  adNetworkCode: '',
  adBidderUrl: '',
  adPublisherId: '',
  videoAdsUrl: '',
  videoZoneId: '',
  videoGameId: '',
  videoDeveloperId: '',

  /** Vouches for players who come from that messenger. */
  kikScriptUrl: '',

  /** Where players write who want their account deleted. */
  helpMailbox: 'help@farm.example',
  /** To whom invitations go that players write by e-mail: from the phone's address book, and in its form for letters. */
  addressBookMailbox: '',
  inviteMailbox: '',

  /** Endings of host names on which the game is developed: there it needs no HTTPS and shows what it knows. */
  devDomainSuffixes: ['localhost', '127.0.0.1'],
  /** The host of the players' game, whose error messages keep the details to themselves. */
  productionHost: '',

  /** What the makers' other game offers to farmers; by language where there is another page. */
  sisterOffer: { en: '/u/fynBannerAward112017', es: '/u/fynBannerAward112017_es' },
  /** The host on which that game's figures are made: their colours lie beside them there. */
  figureHost: '',
  /** Where the pictures of items come from, unless the service names another place. */
  imageServer: '/images',
  urlToc: '/gc/kp/static/terms.html',
  urlPrivacy: '/gc/kp/static/privacy.html',
  /** These stand in where the service names pages of its own, but none in the player's language. */
  gameTocUrl: '/gc/kp/static/terms.html',
  gamePrivacyUrl: '/gc/kp/static/privacy.html',

  /** Threads of the forum that take what players say about derbies, and what did not work there. */
  DERBY_COMMENTS_FORUM_SUBJECT_ID: '9d1c5b0e6f3a4c7288e1d0b94a57f63c',
  DERBY_BUGS_FORUM_SUBJECT_ID: '2f8a6e4d71b94c05a3d7c61e90fb5824',

  /** For the pages that lead visitors to the game: who counts them, and where phones find the app. */
  landingAnalyticsAccount: '',
  appStoreCampaignUrl: '',
  androidPackageId: '',

  /** Where players rate the phone app. */
  androidStoreUrl: '',
  appleReviewUrl: '',

  /**
   * The private key with which the client signs its requests to the game service, as PEM text. The local services, which
   * read these settings outside of any build, need none.
   */
  clientCredential: import.meta.env?.VITE_CLIENT_CREDENTIAL ?? '',
};
