import type { Theme } from '../../src/fyn/blings/persona/themes.ts';
import { sessionOf } from '../people/sessions.ts';
import { network, readCookie } from '../server/router.ts';
import { newId } from '../server/values.ts';
import { page } from './page.ts';

/** The service of the sister game: its colours, the cats of its players, and the sign-in page. */

const COLOURS = [
  'F2B25CFF',
  'B9B2A5FF',
  '6B5546FF',
  'FFF3DCFF',
  '59B4E0FF',
  'C8392FFF',
  '8FCE55FF',
  'FFC83AFF',
];
const PATTERNS = ['stripes', 'spots'];
const EYES = ['open', 'sleepy'];

network.on('GET', '/mh/1/cat/all/0', () => ({
  data: COLOURS.map((color, id) => ({ id, type: 'color', slot: 'fur', color })),
}));

/** Every player has a cat. It is derived from the ID, so it never changes. */
network.on('GET', '/mh/1/theme/:id', ({ params }): Theme => {
  const seed = [...params.id].reduce((sum, letter) => sum * 31 + letter.charCodeAt(0), 7) >>> 0;
  const pick = <T>(list: readonly T[], turn: number): T | undefined => list[(seed >>> turn) % list.length];
  const fur = seed % 4;
  return {
    '#Body': fur,
    Head: 'cat',
    '#Head': fur,
    Pattern_head: pick(PATTERNS, 3) ?? '',
    '#Pattern_head': (fur + 1) % 4,
    Eyes: pick(EYES, 5) ?? '',
    ...(seed & 64 ? { Item_head: 'straw' } : { Item_neck: 'bow', '#Item_neck': 4 + (seed % 4) }),
  };
});

/**
 * Sends the player's account in the sister game back to the game, but never to another site, because it contains a key.
 */
network.on('GET', '/mh/login', ({ world, query, request }) => {
  const from = query.get('from') ?? '';
  const back = URL.canParse(from) ? new URL(from) : undefined;
  if (!back || back.host !== request.headers.host) return page('Mewheist would ask you here to sign in.');
  const apiKey = readCookie(request, 'ZelvAPIKey');
  const account = { ak: newId(), uid: sessionOf(world, apiKey)?.player.userId ?? newId() };
  const fields = Object.entries(account).map(
    ([name, id]) => `<input type="hidden" name="${name}" value="${id}">`,
  );
  return page(
    'Mewheist would ask you here to sign in.',
    `<form action="${back.href}">${fields.join('')}<button>Sign in</button></form>`,
  );
});
