import { addTexts } from '../../../core/strings.ts';

/** Texts of the dialogs around plots: gifts, land, trades, contests and special buildings. */
const texts = {
  // Plot details.
  labelPlantedBy: 'Planted by',
  labelTricksters: 'tricksters',
  labelNumOfGifts: 'Gifts: {0}',
  labelNumGiftsGiven: '{0} given away',
  labelOpenIn: 'Opens {0}',
  labelHarvestsLeft: 'Harvests left: {0}',
  labelPlotYours: 'Yours for {0}',
  labelFindHelpers: 'Find helpers',
  labelRecentHelpers: 'Latest helpers',
  labelTopHelpers: 'Top helpers',
  labelAction_pet: 'Pet',
  labelAction_donate: 'Donate',
  labelAction_protect: 'Protect',
  labelAction_test: 'Test',
  labelAction_vanity: 'Dress up',
  labelAction_stats: 'Statis\u00adtics',
  bodyFriendPlanting: "Plantings left on friends' farms today: {0}",

  buttonMorePlantings: 'Plant more',

  // Items and rewards to choose from.
  labelBuyContestItem: 'Choose your contestant',
  titleFullGrowthFertilize: 'Grown at once',
  bodyRecycleCollector: 'Once it is empty, you can put it back into your barn.',
  bodyBuyCollectHint: 'Open your gifts first, then you can set up a new basket.',
  bodyBuyCollectorNotStarted: 'There are no baskets to buy right now. Check back soon!',
  bodyTimeMachineHint: 'Each thing that you put in takes you somewhere else in time.',
  labelChooseRewards: '{0}: choose one',
  bodyMysteryGiftNotAvailable: 'There are no rewards to choose from right now.',
  labelVipReward: 'VIP',
  bodyVipRequired: 'This reward is for VIP players.',
  bodyYouNeedFriends: 'You need a few friends for this. Shall we look for farmers who are online?',

  // Contests.
  labelWinner: 'For the winner',
  labelRunnerUps: 'For those who come close',
  buttonStartContest: 'Start the contest',
  bodyContestInstructions1: 'Make your {0} as heavy as you can.',
  bodyContestInstructions2: 'Each injection makes your {0} heavier, and a little more likely to burst.',
  bodyContestInstructions3: "Rub it to calm it down, and spy on your friends' contestants.",
  bodyContestInstructions4: 'The heaviest {0} wins when the contest ends!',
  bodyContestWillStart: 'The contest starts in {0}.',
  bodyContestWillEnd: 'The contest ends in {0}.',
  bodyContestEnded: 'The contest is over.',
  bodySpiesRemain: 'Spying left: {0}',
  labelContestSafe: 'Safe',
  labelContestUnstable: 'Unstable',
  labelContestLow: 'Low risk',
  labelContestMed: 'Some risk',
  labelContestHigh: 'High risk',

  // Land.
  // The server defines the key with this spelling.
  lableSeasonal: 'Seasonal',
  titleLandTypes: 'Choose your land',
  labelUsing: 'In use',
  labelMaxReached: 'You have them all',
  bodyChangeLandConfirm: 'Turn this plot into new land?',

  // Moving plots.
  labelMyFarmEditMode: 'Move plots',
  bodySwapPlotGuide: 'Tap two plots and they change places.',
  bodyNoChange: 'Everything is where it was.',
  bodySwapPlotSuccess: 'You have moved {0} plots for {1}.',

  // Gifts.
  titleGifts: 'Gifts',
  bodyUnwrapIn: 'You can unwrap them in {0}.',
  bodyGiftsReady: 'Your gifts are ready to unwrap!',
  labelPeek: 'Peek',
  bodyConfirmPeek: 'Do you want to peek into this gift?',
  labelFrom: 'From',
  bodyGiftMovedToZedo: 'Your gift is in the barn.',
  bodyEndOfList: 'That is all.',
  titleGiftShop: 'Gift shop',
  labelNumGiftsGivenToUser: 'Gifts you have given to {0}: {1}',
  labelNumGiftsReceivedFromUser: 'Gifts you have received from {0}: {1}',
  labelBuyGiftFor: 'A gift for {0}',
  labelGiftCost: 'Gift',
  labelSelectFeeType: 'Wrapping and delivery',
  labelTotal: 'Total',
  bodySelectFeeType: 'Please choose how to pay for the delivery.',
  bodyGetFWBDiscount: 'Members pay less for delivery',
  bodyFWBDiscountApplied: 'You pay less, because you are a member.',
  bodyAwesomeGift: 'What an awesome gift!',

  // Trades between friends.
  bodyNoItem: 'Nothing yet',
  bodyBeforeCancelled: 'This offer ends in {0}.',
  bodyCancelTradeConfirm: 'Take back your offer to {0}?',

  // The farm hand.
  labelFarmHandIdle: 'Your farm hand is waiting for work.',
  labelFarmHandWorking: 'Hard at work for another {0}',
  labelFarmHandResting: 'Resting for another {0}',
  labelFarmHandDelay: 'Begins after {0}',
  labelPlantCrops: 'Plant crops',
  labelBuild: 'Build',
  labelWater: 'Water',
  labelFWBRemaining: 'Your membership lasts for {0}.',
  msgHandActivated: 'Your farm hand is on the way!',
  msgHandChanged: 'Say hello to your new farm hand!',

  // The sanctuary and the workshop.
  bodySanctuary: 'Helpers who live here make every harvest richer.',
  titleUpgradeTreeHouse: 'A bigger sanctuary',
  msgTreeUpgraded: 'Your sanctuary has grown!',
  labelFundRaised: 'Raised: {0}',
  titleFarmBling: 'Choose a trophy to show',

  // The pet and its health.
  titlePetNews: 'Pet news',
  bodyNoPetNews: 'All is quiet.',
  labelLastTested: 'Tested {0}',
  labelImmunityEndsIn: 'Immune for {0}',
  labelProtectionEndsIn: 'Protected for {0}',
  labelPandemicPhase_2: 'Feeling a little odd',
  labelPandemicPhase_3: 'Under the weather',
  labelPandemicPhase_4: 'Getting better',
  labelPandemicPhase_5: 'Fit as a fiddle',
  labelPandemicStats_healthtest: 'Tests',
  labelPandemicStats_positive: 'Positive tests',
  labelPandemicStats_total_recovered: 'Recovered',
  labelPandemicStats_total_mutated: 'Mutated',
};

declare module '../../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
