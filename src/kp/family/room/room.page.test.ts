/*
 * Runs the seats and the chat of a room in a real browser page, because positions, canvas pixels,
 * scrolling and focus are what is checked. Before each test the world is renewed, 'ann' becomes
 * the signed-in user and the names of all friends are put in the cache. `row` builds seats with a
 * known size, and `seated` reads their order back from the layout instead of from the widgets' own
 * lists.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { make } from '../../../platform/dom.ts';
import { raise } from '../../../platform/events.ts';
import { html } from '../../../platform/markup.ts';
import { theDisplays } from '../../../vod/caches/profiles.ts';
import { newWorld, requests } from '../../../vod/testing.ts';
import { User } from '../../../vod/user/user.ts';
import { gc_scroll } from '../../../widgets/scroll.ts';
import { pause, picture, stage } from '../../../widgets/testing.ts';
import { kp_lounge } from './lounge.ts';
import { kp_player } from './player.ts';
import { kp_players } from './players.ts';

const FRIENDS = ['ann', 'bob', 'cat', 'dan', 'eve', 'fay'];

beforeEach(async () => {
  vi.restoreAllMocks();
  await newWorld('room');
  // The chat compares each poster with this id, so lines from 'ann' count as the player's own.
  new User().userId = 'ann';
  // The names contain markup, so a name inserted as HTML would lose its visible tags and fail the
  // comparisons of text.
  for (const id of FRIENDS) theDisplays.set(id, { display: `<i>${id}</i>`, _expire: Date.now() + 60_000 });
});

/** Creates a row of seats for some players. */
function row(...users: string[]): kp_players {
  const element = stage(400, 60);
  // `sort` sets only offsets, which need positioned seats to take effect, and it returns early
  // while a seat has no width.
  element.insertAdjacentHTML(
    'beforeend',
    '<style>.kp_player { position: absolute; width: 40px; height: 40px }</style>',
  );
  const place = make('div');
  place.style.cssText = 'position:relative;width:400px;height:60px';
  element.append(place);
  // At 400 by 60 the four seats form one row, at x = 48, 136, 224 and 312, so `offsetLeft` alone
  // gives their order.
  return kp_players.on(place, { game: { gameId: '7', game: 'chess', users } });
}

/** Lists the players in the order of their positions. */
const seated = ({ element }: kp_players): string =>
  [...element.querySelectorAll<HTMLElement>('.kp_player')]
    .sort((a, b) => a.offsetLeft - b.offsetLeft)
    .map((seat) => kp_player.of(seat)?.userId || '-')
    .join(' ');

test('players are sorted by score, and a new player takes the first free seat', () => {
  const players = row('ann', 'bob', 'cat');
  expect(seated(players)).toBe('ann bob cat -');
  for (const [id, score] of [
    ['ann', 5],
    ['bob', 7],
    ['cat', 5],
    ['nobody', 9],
  ] as const)
    players.setScore(id, score);
  players.addScore('bob', 2);
  // New scores alone move nothing; the seats change places only with the next `sort`.
  expect(seated(players)).toBe('ann bob cat -');
  // Bob leads with 7 + 2 = 9. Ann and Cat are level at 5 and keep the order in which they came,
  // because the sort is stable.
  players.sort();
  expect([seated(players), players.$player('bob')?.textContent]).toEqual([
    'bob ann cat -',
    expect.stringMatching(/<i>bob<\/i>\s*9/),
  ]);
  players.ready('ann');
  // Leaving frees Ann's seat and hides her ready mark, so the second `leave` finds nobody. Dan
  // then takes her old seat element, but stands third because his score is 0.
  expect([players.join('ann'), players.leave('ann'), players.leave('ann'), players.join('dan')]).toEqual([
    false,
    true,
    false,
    true,
  ]);
  expect(seated(players)).toBe('bob cat dan -');
  expect(players.element.querySelectorAll('.kp_ready:not([hidden])')).toHaveLength(0);
  players.setPlayers(FRIENDS);
  expect(seated(players)).toBe('ann bob cat dan');
  // `join` returns false only for a player who is already seated. With all four seats taken it
  // still returns true, yet Eve gets none.
  expect([players.join('eve'), players.$player('eve')]).toEqual([true, undefined]);
});

test('a player who leaves before their profile is loaded gets no seat, and no player gets two', () => {
  // Without cached names the profiles must be requested, so the test decides when they arrive.
  theDisplays.reset();
  const asked = requests();
  const players = row('cat', 'dan');
  for (const id of ['ann', 'ann', 'bob', 'dan']) players.join(id);
  for (const id of ['bob', 'cat']) players.leave(id);
  // The answers come in reverse, so Dan is seated before Ann. Bob and Cat are no longer in
  // `coming`, and a repeated answer finds its id already removed, so neither case takes a seat.
  for (const { answer } of asked.reverse()) answer({});
  expect(seated(players)).toBe('dan ann - -');
});

test('a tap reports the player in the seat, or that the seat is free', () => {
  const players = row('ann');
  const events: unknown[] = [];
  players.playerClick.addListener((id) => events.push(id));
  players.playerAdd.addListener(() => events.push('free'));
  for (const photo of [...players.element.querySelectorAll('canvas')].slice(0, 2))
    raise(photo, 'gc.drag.click');
  expect(events).toEqual(['ann', 'free']);
});

test('a picture flashes over the photo, and a late photo of another player is not shown', async () => {
  const players = row('ann');
  const seat = players.$player('ann');
  const player = seat && kp_player.of(seat);
  const canvas = seat?.querySelector('canvas');
  if (!player || !canvas) throw new Error('nobody is there');
  canvas.style.cssText = 'width:40px;height:40px';
  // Called directly so that the canvas has its new size before anything is drawn.
  player.resize();
  // Alpha is 255 where an opaque picture was drawn and 0 after the canvas was cleared.
  const dark = (): boolean => canvas.getContext('2d')?.getImageData(20, 20, 1, 1).data[3] === 255;
  const black = await picture(10, 10);
  player.draw(black.src);
  // Freeing the seat shows another picture, which makes the pending load outdated, so the black
  // one must not appear when it is ready.
  players.leave('ann');
  await black.decode();
  await pause(50);
  expect(dark()).toBe(false);
  // Must come before `flash`, so that the timer it starts is a fake one that can be advanced by
  // exactly the flash time.
  vi.useFakeTimers();
  player.flash(black);
  expect(dark()).toBe(true);
  vi.advanceTimersByTime(2000);
  expect(dark()).toBe(false);
  vi.useRealTimers();
});

test('the chat keeps its last lines, and shows player names as plain text', () => {
  const $players = row('ann', 'bob');
  const place = make('div');
  document.body.append(place);
  const lounge = kp_lounge.on(place, { $players, postfixName: ':' });
  const posts = (): Element[] => [...place.querySelectorAll('.kp_post')];
  lounge.post('ann', 'Hello <b>all</b>');
  lounge.post('bob', '', html`<b>Hi</b>`);
  // Neither text nor markup: no line is added, and the alternation does not advance.
  lounge.post(undefined, '');
  // The welcome line has index 0, Ann's 1 and Bob's 2. Only even indexes above 0 get `alt`, so
  // Bob's line is the first with it.
  expect(posts().map(({ className, textContent }) => [className, textContent])).toEqual([
    ['kp_post system', expect.stringContaining('Please click Ready!')],
    ['kp_post me kp_p0', '<i>ann</i>: Hello <b>all</b>'],
    ['kp_post alt kp_p1', '<i>bob</i>: Hi'],
  ]);
  // 3 + 38 = 41 lines is one more than the chat keeps, so the welcome line goes and Ann's becomes
  // the first.
  for (let i = 0; i < 38; i++) lounge.post(undefined, String(i));
  expect([posts().length, posts()[0]?.textContent, posts().at(-1)?.textContent]).toEqual([
    40,
    '<i>ann</i>: Hello <b>all</b>',
    '37',
  ]);
});

test('lines from others do not scroll the chat, but the player’s own lines do', async () => {
  const lounge = kp_lounge.on(stage());
  const view = lounge.element.querySelector<HTMLElement>('#kp_chatScroll');
  const scroller = view && gc_scroll.of(view);
  if (!scroller) throw new Error('nothing scrolls');
  view.style.height = '100px';
  /** Returns how much of the chat is below the visible area. */
  const below = (): number =>
    (view.firstElementChild?.getBoundingClientRect().bottom ?? 0) - view.getBoundingClientRect().bottom;
  for (let i = 0; i < 20; i++) lounge.post('bob', String(i));
  await vi.waitFor(() => expect(below()).toBeLessThan(1));
  scroller.scroll(0, 0);
  const before = below();
  lounge.post('bob', 'Are you there?');
  await pause(50);
  expect(below()).toBeGreaterThan(before);
  // An own line scrolls within `post` itself, so the next check needs no wait.
  lounge.post('ann', 'Yes');
  expect(below()).toBeLessThan(1);
});

test('the player’s text is sent once, and only the game shows it', async () => {
  const lounge = kp_lounge.on(stage(300, 300));
  const sent: string[] = [];
  lounge.posted.addListener((text) => sent.push(text));
  lounge.$textbox?.focus();
  await userEvent.keyboard('Good day{Enter}');
  await vi.waitFor(() => expect(document.activeElement).toBe(lounge.$textbox));
  const send = lounge.element.querySelector('button');
  // Enter has already sent the text and emptied the field, so this tap publishes nothing.
  if (send) raise(send, 'gc.drag.click');
  // The single line is the welcome text: sending only publishes to `posted` and adds no line.
  expect([sent, lounge.$textbox?.value, lounge.element.querySelectorAll('.kp_post').length]).toEqual([
    ['Good day'],
    '',
    1,
  ]);
});
