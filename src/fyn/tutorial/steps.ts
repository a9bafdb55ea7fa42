/** The steps that lead a newcomer through the first days. What a device has stored names them by their place here. */
export const STEPS = [
  'Welcome',
  'Water',
  'Harvest',
  'Harvest2',
  'Debug',
  'FeedZedo',
  'FeedZedo2',
  'FeedZedo3',
  'SellZedo',
  'SellZedo2',
  'BackToFarm',
  'GoToEmptyPlot',
  'BuyAndUseBasic',
  'BuyAndUseBasic2',
  'FriendPlot',
  'AskForHelp',
  'VorevIntro',
  'ShowOnlineUsers',
  'ShowOnlineUsers2',
  'ShowOnlineUsers3',
  'ShowOnlineUsers4',
  'Fertilize',
  'Fertilize2',
  'GoToZedo',
  'Spin',
  'Stamp',
  'VisitFriend',
  'Comment',
  'LevelUp',
  'Intro',
  'Invite',
] as const;
export type Step = (typeof STEPS)[number];

/** What stands in a step's text for the thing to tap. */
export const ICONS: Partial<Record<Step, string>> = {
  Water: 'status_water',
  Harvest: 'status_harvest',
  Harvest2: 'action_harvest',
  Debug: 'status_bugs',
  FeedZedo: 'status_food',
  FeedZedo2: 'action_feed',
  BackToFarm: 'farm_50',
  BuyAndUseBasic: 'action_store',
  BuyAndUseBasic2: 'sales_40',
  FriendPlot: 'friend_plot',
  AskForHelp: 'action_help',
  ShowOnlineUsers2: 'online',
  Fertilize: 'action_fertilize',
  GoToZedo: 'zedo_50',
  Spin: 'dovSpin',
  Stamp: 'stamp_50',
  Comment: 'action_setasprofilepicture',
};

/** A step that is due now, and what the player is to tap for it. */
export interface Offer {
  step: Step;
  /** Finds it on the page. */
  anchor: string;
  /** Nothing pulses, for the hint is about the whole screen. */
  calm?: boolean;
  /** A tap anywhere goes on, and reaches what lies there. */
  clickThrough?: boolean;
}
