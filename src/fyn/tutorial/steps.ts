/** The steps of both tutorials. Devices store them by index, so the order must not change. */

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

/** For players from the games portal. Here, the tutorial is about animals. */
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

/** Icons that represent the element to tap in a step's text. */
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

/** A step that is due, and the element that the player should tap. */
export interface DueStep {
  step: Step;
  /** Selector of the element. */
  anchor: string;
  /** The hint is about the whole screen, so nothing is highlighted. */
  calm?: boolean;
  /** A tap anywhere continues, and still reaches the element below. */
  clickThrough?: boolean;
  /** Only the arrow is visible. The text remains available to screen readers. */
  wordless?: boolean;
  /** Enlarges the element while the hint is visible. */
  grows?: boolean;
}

export type Done = (step: Step) => boolean;

/** Follow-up steps. Steps with a number lead to the next number. */
const LEADS_TO: Partial<Record<Step, Step>> = { GoToZedo: 'SellZedo', GoToEmptyPlot: 'BuyAndUseBasic' };

/** A request to a new friend. It may be impossible, because the players who are online can all be friends already. */
const OPTIONAL: Step = 'ShowOnlineUsers4';

/** Returns the step that this one prepares, unless it is optional. */
export function leadsTo(step: Step, steps: readonly Step[]): Step | undefined {
  const name = step.replace(/\d$/, '');
  const next = `${name}${Number(step.slice(name.length) || 1) + 1}`;
  return LEADS_TO[step] ?? steps.find((one) => one === next && one !== OPTIONAL);
}

/** Returns the first step that is due, depending on what is on the screen. */
export type Finder = (done: Done) => DueStep | undefined;

/** One of the tutorials for new players. */
export interface Tour {
  steps: readonly Step[];
  /** Hints have an arrow and stay until the player taps their target. */
  points?: boolean;
  /** Hints that follow a step directly, on any screen. */
  next: Partial<Record<Step, DueStep>>;
  find: Finder;
  /** Whether only a corner of the farm is visible, so that new players find their way. */
  isSmall?: (done: Done) => boolean;
  /** Once this step is done, the player is asked to confirm their email address. */
  askEmailAfter: Step;
}
