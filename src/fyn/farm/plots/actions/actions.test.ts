/*
 * Checks `getActions` together with the real action tables, from a plot's allowed actions to the
 * buttons and gestures that result. `plot` builds a complete record from a few changes, and `read`
 * condenses the outcome into one line of text. Each case compares that line exactly, so a button
 * in the wrong place fails just as a missing one does.
 */
import { expect, test } from 'vitest';
import type { AllowedActions, FarmAccount, PlotDetails } from '../../../api/records.ts';
import type { Plot } from '../../../models/plots.ts';
import { getActions } from './actions.ts';

function plot(actions: AllowedActions, changes: Partial<Plot> = {}): Plot {
  // The default replaces only a missing id, so an explicit 0 stays 0 and also reaches the
  // occupant.
  const { itemId = 3 } = changes;
  return {
    type: 'dirtPlot',
    land: { id: 9, icon: 'Dirt' },
    occupant: { itemId },
    state: '',
    actions,
    details: {},
    s_crd: '0_0',
    plotType: 'sector',
    gamesId: 'fern',
    itemId,
    status: null,
    landImgUrl: '',
    wanded: false,
    turnsAt: 0,
    ...changes,
  };
}

/** Lists the button ids, then the actions of a tap and a long press. */
function read(shown: Plot, relationship: FarmAccount['relationship'] = 'self'): string {
  const { actions, primaryAction, secondaryAction } = getActions(shown, relationship);
  // Removes `action_` as well as `action`, so `action_pet` reads as "pet" and `actionHarvest` as
  // "Harvest". The profile picture button is dropped because it would appear in nearly every case
  // with an occupied plot of the player's own.
  const ids = actions
    .map(({ btnId }) => btnId.replace(/^action_?/, ''))
    .filter((id) => id !== 'SetProfilePic');
  // A dash stands for a gesture without an action. With no buttons at all the text starts with a
  // space, hence the expected ' | - -'.
  return `${ids.join(' ')} | ${[primaryAction, secondaryAction].map((one) => one?.btnId.slice(6) ?? '-').join(' ')}`;
}

/**
 * Takes offsets in seconds from the present: `contest(-9, 9)` is running, and `contest(-9, -1)`
 * ended a second ago.
 */
const contest = (from: number, to: number): PlotDetails => {
  const seconds = Date.now() / 1000;
  return { contest: { start: seconds + from, end: seconds + to, type: '' } };
};

// In the pet case, "pet" comes first because it is not in `PET_ORDER` and gets place -1, ahead of
// donate at 0 and harvest at 1.
test.each<[what: string, Plot, relationship: FarmAccount['relationship'], buttons: string]>([
  ["the player's own ripe plot", plot({ harvest: 1, water: 1 }), 'self', 'Harvest | - Harvest'],
  ["a friend's ripe plot", plot({ harvest: 1, water: 1 }), 'friend', 'Build | Build -'],
  ['a harvest with a choice of rewards', plot({ harvest: 1, mystery: 1 }), 'self', 'HarvestMystery | - -'],
  [
    'a plot with several needs',
    plot({ water: 1, input: 1, killsBugs: 1 }),
    'self',
    'Build Input KillBugs | KillBugs Input',
  ],
  ['a plot with several building steps', plot({ build: 1, melt: 1 }), 'self', 'Build | Build -'],
  [
    'a ripe plot with a treat',
    plot({ harvest: 1, trickOrTreat: 1 }),
    'self',
    'Harvest TrickOrTreat | TrickOrTreat Harvest',
  ],
  [
    'a running contest',
    plot({ plant: { store: true }, blings: 1 }, { itemId: 0, details: contest(-9, 9) }),
    'self',
    'BuyAndUseItem | - -',
  ],
  [
    'a finished contest',
    plot({ plant: { store: true } }, { itemId: 0, details: contest(-9, -1) }),
    'self',
    ' | - -',
  ],
  [
    'a plot with two locks',
    plot({}, { itemId: 0, plotLocked: { bbs: 1, fwb: 1 } }),
    'self',
    'UnlockBB | - -',
  ],
  ["a friend's locked plot", plot({}, { itemId: 0, plotLocked: { bbs: 1, fwb: 1 } }), 'friend', ' | - -'],
  [
    "a friend's farm hand",
    plot({ activate: 1 }, { type: 'freeholdPlot', plotType: 'freehold' }),
    'friend',
    'GiftFWB | - -',
  ],
  [
    'the empty place of a farm hand',
    plot({ activate: 1, farmhands: 1 }, { type: 'freeholdPlot', plotType: 'freehold', itemId: 0 }),
    'self',
    'ActivateFarmHand ChangeFarmHand ExtendFWB | - -',
  ],
  [
    'a pet',
    plot(
      { pet: 1, leaders: 7, donate: 1, harvest: 1, loots: 1 },
      { type: 'freeholdPlot', occupant: { itemId: 3, itemType: 'Pandemic' } },
    ),
    'self',
    'pet donate Harvest leaders ViewLoot | - Harvest',
  ],
])(
  '%s has the expected buttons, and actions for a tap and a long press',
  (_, shown, relationship, buttons) => {
    expect(read(shown, relationship)).toBe(buttons);
  },
);
