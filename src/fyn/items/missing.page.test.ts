import { expect, test, vi } from 'vitest';
import { requests } from '../../vod/testing.ts';
import { stage } from '../../widgets/testing.ts';
import { Wait } from '../../widgets/wait.ts';
import type { GameError } from '../api/records.ts';
import { showItemInfo, showItemNA, swapPlots } from '../doors.ts';
import { theItem } from '../models/items.ts';
import '../texts.ts';

test.each([
  ['the details of an item', () => showItemInfo(7)],
  ['the message about an unavailable item', () => showItemNA(7)],
  ['the view for swapping plots', () => swapPlots()],
])('if the catalogue lacks an item, opening %s ends with a message', async (_, tap) => {
  requests();
  stage();
  let answer = (): void => {};
  vi.spyOn(theItem, 'all').mockImplementation((_keys, success) => {
    answer = () => success([]);
  });
  await tap();
  expect(Wait.busy()).toBe(true);
  answer();
  expect(Wait.busy()).toBe(false);
  expect(document.getElementById('smokey')?.textContent).toMatch(/could not find|went wrong/);
});

test.each<[GameError, string]>([
  [{ status: 404 }, 'could not find'],
  [{ status: 500 }, 'went wrong'],
  [{ status: 503, unreachable: true }, 'internet connection'],
])('only an item that the catalogue lacks is reported as not found (%o)', async (reason, message) => {
  requests();
  stage();
  vi.spyOn(theItem, 'all').mockImplementation((_keys, _success, fail) => fail?.(reason));
  await showItemInfo(7);
  expect(document.getElementById('smokey')?.textContent).toContain(message);
});
