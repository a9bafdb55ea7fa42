/** The steps of both tutorials. What a device has stored names them by their place here. */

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

/** Where players come from the maker's portal, they raise animals. */
export const STEPS_ME = [
  'Welcome',
  'Water',
  'Harvest',
  'Harvest2',
  'Debug',
  'GoToZedo',
  'SellZedo',
  'SellZedo2',
  'BackToFarm',
  'UseCalf1',
  'UseCalf2',
  'UseCalf3',
  'BuyAndUseWheat1',
  'BuyAndUseWheat2',
  'BuyAndUseWheat3',
  'FeedCalf1',
  'FeedCalf2',
  'FeedCalf3',
  'UseChick1',
  'UseChick2',
  'UseChick3',
  'WhatToFeed1',
  'WhatToFeed2',
  'WhatToFeed3',
  'WhatToFeed4',
  'BuyAndUseBarley1',
  'BuyAndUseBarley2',
  'BuyAndUseBarley3',
  'GoToEmptyPlot',
  'BuyAndUseBasic',
  'PressAndHold',
  'FriendPlot',
  'AskForHelp',
  'VorevIntro',
  'FindNewFriends',
  'Fertilize1',
  'Fertilize2',
  'Fertilize3',
  'VisitVorev',
  'VisitFriend',
  'MoveCowToZedo',
  'MoveChickenToZedo',
  'SellCow1',
  'SellCow2',
  'SellMilk',
  'TreeHouseIntro',
  'WorkshopIntro',
  'LevelUpME',
  'GoToBling',
  'BlingsView',
  'GoToBlingCategory',
  'GoToTrophy',
  'ExplainTrophy',
  'Explore',
  'Intro',
  'Invite',
] as const;

export type Step = (typeof STEPS)[number] | (typeof STEPS_ME)[number];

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
  /** The arrow says it all. */
  wordless?: boolean;
  /** The thing to tap grows while it is pointed at. */
  grows?: boolean;
}

export type Done = (step: Step) => boolean;

/** What other steps lead to. Those with numbers lead to the next number. */
const LEADS_TO: Partial<Record<Step, Step>> = { GoToZedo: 'SellZedo', GoToEmptyPlot: 'BuyAndUseBasic' };

/** The step for which this one only opens the way. */
export function leadsTo(step: Step, steps: readonly Step[]): Step | undefined {
  const name = step.replace(/\d$/, '');
  const next = `${name}${Number(step.slice(name.length) || 1) + 1}`;
  return LEADS_TO[step] ?? steps.find((one) => one === next);
}

/** The first step that is due, by what the player sees. */
export type Finder = (done: Done) => Offer | undefined;

/** A way to lead newcomers through the game. */
export interface Tour {
  steps: readonly Step[];
  /** An arrow points at what is meant, and the hint stays until that is tapped. */
  points?: boolean;
  /** What is said after a step, wherever the player is by then. */
  next: Partial<Record<Step, Offer>>;
  find: Finder;
  /** Whether the farm shows only its first corner, so that nobody is lost on it. */
  isSmall?: (done: Done) => boolean;
  /** From when on it is time for the player to confirm their address. */
  knowsOthers: Step;
}
