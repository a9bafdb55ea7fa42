/**
 * Settings of the operator: addresses, hosts and accounts of the servers and of external services. The default values
 * are for local development: everything comes from the page's own server, and external services are off.
 */
export const settings = {
  /** Host of profile photos and cropped photos. */
  imageHost: '',
  /** Host of the standard avatars. Photos can be set by their address only if they are on this host. */
  staticImageHost: '',
  /** The operator's games portal. */
  portalUrl: '/portal/games',

  /** Host name endings, each with a leading dot, to which the parameter `from` may redirect after sign-in. */
  redirectDomains: [] as string[],
  /** Hosts to which players may be sent when they leave the game. */
  returnHosts: [] as string[],
  /** For hosts of the game without Facebook sign-in: the host where it takes place. */
  facebookRedirects: {} as Record<string, string>,

  facebookAppId: '',
  facebookSdkUrl: '',
  analyticsAccount: '',
  analyticsScriptUrl: '',
  analyticsCookieDomain: '',
  /** Scripts and accounts for ads in the page and for rewarded videos. */
  adTagsUrl: '',
  adNetworkCode: '',
  adBidderUrl: '',
  adPublisherId: '',
  videoAdsUrl: '',
  videoZoneId: '',
  videoGameId: '',
  videoDeveloperId: '',

  /** Verifies players who come from the Kik messenger. */
  kikScriptUrl: '',

  /** Players write to this address to have their account deleted. */
  helpMailbox: 'help@farm.example',
  /**
   * Recipients of invitations by email: for those to the phone's address book, and for those in the phone's own email
   * form.
   */
  addressBookMailbox: '',
  inviteMailbox: '',

  /** Host name endings of development machines, where the game needs no HTTPS and shows debug information. */
  devDomainSuffixes: ['localhost', '127.0.0.1'],
  /** The production host, where error messages hide the technical details. */
  productionHost: '',

  /** The pages with an offer of our other game, by language. */
  sisterOffer: { en: '/u/fynBannerAward112017', es: '/u/fynBannerAward112017_es' },
  /** The host of our other game's character editor, which has its own copy of the catalogue. */
  figureHost: '',
  /** Address of the item pictures, unless the server specifies another one. */
  imageServer: '/images',
  urlToc: '/gc/kp/static/terms.html',
  urlPrivacy: '/gc/kp/static/privacy.html',
  /** Used if the server specifies its own pages, but none in the player's language. */
  gameTocUrl: '/gc/kp/static/terms.html',
  gamePrivacyUrl: '/gc/kp/static/privacy.html',

  /** Forum threads for comments and bug reports about derbies. */
  DERBY_COMMENTS_FORUM_SUBJECT_ID: '9d1c5b0e6f3a4c7288e1d0b94a57f63c',
  DERBY_BUGS_FORUM_SUBJECT_ID: '2f8a6e4d71b94c05a3d7c61e90fb5824',

  /** For the landing pages: the analytics account and the addresses of the phone app. */
  landingAnalyticsAccount: '',
  appStoreCampaignUrl: '',
  androidPackageId: '',

  /** Where players rate the phone app. */
  androidStoreUrl: '',
  appleReviewUrl: '',

  /**
   * PEM text of the private key with which the client signs its requests to the game server. The local services read
   * these settings without a build and need no key.
   */
  clientCredential: import.meta.env?.VITE_CLIENT_CREDENTIAL ?? '',
};
