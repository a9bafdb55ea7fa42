import { addTexts } from '../../../core/strings.ts';

/** Texts of a farm's details: comments, quests and themes. */
const texts = {
  // Comments and helpers.
  labelComments: 'Comments',
  bodyNoOneHasBeenHere: 'There are no comments yet. Be the first to say hello!',
  bodyNoVisitorsYet: 'There are no comments yet. Your visitors can leave you a few words.',
  bodyPostFailed: 'Your comment could not be posted. Please try again.',
  bodyCommentRemoved: 'The comment is gone.',
  bodyAllCommentsRemoved: 'All comments are gone.',
  bodyDeleteAllCommentsPrompt: 'You have removed quite a few. Do you want to remove all comments?',
  bodyFarmNoteUpdated: 'Your note is up.',
  bodyFarmNoteFailed: 'Your note could not be saved. Please try again.',

  labelFarmNote: 'A note for visitors',
  bodyNoNote: 'Write a few words for your visitors.',
  labelFarmViews_1: '{0} visit',
  labelFarmViews_s: '{0} visits',
  labelRemove: 'Remove',
  labelAnswer: 'Answer',
  bodyAnswerPosted: "Your answer is on {0}'s farm.",
  labelUsualLook: 'Usual',
  labelSkip: 'Skip',

  // Quests.
  labelQuests: 'Quests',
  labelQuest_easy: 'Easy',
  labelQuest_medium: 'Medium',
  labelQuest_hard: 'Hard',
  labelQuestTask_harvest: 'Harvest {1} ×{0}',
  labelQuestTask_sell: 'Sell {1} ×{0}',
  labelQuestTask_water: 'Water {1} ×{0}',
  labelQuestTask_feed: 'Feed {1} ×{0}',
  labelQuestTask_grow: 'Grow {1} ×{0}',
  labelQuestTask_killbug: 'Free {1} ×{0} from bugs',
  labelQuestTask_help: 'Help your friends ×{0}',
  bodyAndEtc: '{0} and the like',
  bodyGrowBy: 'Make your {0} heavier by {1} kg',
  labelQuestReward: 'Reward:',
  bodyNoMoreQuests: 'You have completed {0} quests today. New ones come in {1}.',
  bodyQuestSkipped: 'Here comes another quest.',
  bodyCantSkipQuest: 'You can skip another quest in {0}.',
  bodyQuestFailed: 'This quest could not be skipped. Please try again.',

  // Themes.
  titleVipTheme: 'Choose a theme',
  labelTheme_chocolate: 'Chocolate',
  labelTheme_antiValentines: 'Dark hearts',
  labelTheme_halloween1: 'Midnight',
  labelTheme_halloween2: 'Ghosts',
  labelTheme_christmas1: 'Fir tree',
  labelTheme_christmas2: 'Snowman',
  labelTheme_icecream: 'Ice cream',
  labelTheme_rainbow: 'Rainbow',
  labelTheme_beach: 'Beach',
  labelTheme_castle: 'Castle',
  labelTheme_spring: 'Spring',
  labelTheme_peach: 'Peach',
  labelTheme_peony: 'Peony',
  labelTheme_easter: 'Easter',
  labelTheme_mardiGras: 'Carnival',
  labelTheme_clover: 'Clover',
  labelTheme_autumn: 'Autumn',
  labelTheme_cherry: 'Cherry',
  labelTheme_rose: 'Rose',
  bodyVipThemesAccess: 'VIP players can choose a theme for their farm.',
};

declare module '../../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
