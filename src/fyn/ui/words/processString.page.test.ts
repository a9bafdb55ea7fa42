import { expect, test, vi } from 'vitest';
import { addTexts } from '../../../core/strings.ts';
import { theDisplays } from '../../../vod/caches/profiles.ts';
import { theBlocks } from '../../models/blocks.ts';
import { theFarmerProfile } from '../../models/farmers.ts';
import { theItem } from '../../models/items.ts';
import '../../texts.ts';
import { processString, type SentText } from './processString.ts';

const written = (text: SentText): HTMLElement => {
  const page = document.createElement('p');
  const callback = vi.fn((markup) => {
    page.innerHTML = String(markup);
  });
  processString(text, callback);
  expect(callback).toHaveBeenCalledOnce();
  return page;
};

test('the placeholders in texts from servers are filled with names, items, money and links', () => {
  addTexts({ feedDidSomeWork: '{0} | {1} | {2} | {3}' });
  theDisplays.set('fern', { display: 'Fern <b>' });
  vi.spyOn(theBlocks, 'get').mockImplementation((success) => success({}));
  vi.spyOn(theFarmerProfile, 'get').mockImplementation((_, callback) => callback({ isVIP: 1 } as never));
  theItem.set('5', {
    item: { itemId: 5, itemDisplayName: 'Corn', itemImgUrl: '/corn.png' } as never,
    _expire: 9e15,
  });
  const page = written({
    key: 'feedDidSomeWork',
    fills: [
      { type: 'userName', value: 'fern' },
      { type: 'item', value: 5, count: 3, showName: true },
      { type: 'vcAmount', value: 1_234_567 },
      { type: 'stringKey', key: 'labelTimeS', fills: 7 },
    ],
  });
  expect(page.textContent?.replace(/\s+/g, ' ')).toBe('Fern <b> | Corn ×3 | 1,234,567 | 7s');
  expect(page.querySelector('.atTag > .vipName')?.textContent).toBe('Fern <b>');
  expect(page.querySelector<HTMLElement>('.item')?.dataset.id).toBe('5');
});

test('unknown fills do not block a message, and unsafe links are removed', () => {
  vi.spyOn(theItem, 'all').mockImplementation((_, success) => success([]));
  const link = { type: 'link', value: 'custom', label: 'labelStore', href: 'javascript:alert(1)' } as const;
  const odd = { type: 'newKind', value: '<i>' } as never;
  const page = written({
    key: 'feedDidSomeWork',
    fills: [{ type: 'item', value: 404, count: 1 }, odd, link, null],
  });
  expect(page.textContent?.replace(/\s+/g, ' ')).toBe(' | <i> | Store | ');
  expect(page.querySelector('a, i')).toBeNull();
  expect(written({ key: 'keyOfTomorrow <b>' }).innerHTML).toBe('keyOfTomorrow &lt;b&gt;');
});
