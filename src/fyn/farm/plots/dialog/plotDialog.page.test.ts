import { afterEach, expect, test, vi } from 'vitest';
import { now } from '../../../../core/clock.ts';
import { theUser } from '../../../../vod/users.ts';
import { stage } from '../../../../widgets/testing.ts';
import type { FarmAccount } from '../../../api/records.ts';
import { theAccount } from '../../../models/account.ts';
import '../../../texts.ts';
import { plotOf } from '../../testing.ts';
import '../../texts.ts';
import { showPlot } from './plotDialog.ts';

afterEach(() => vi.useRealTimers());

test('the end of a contest removes its button and keeps the others', () => {
  stage();
  vi.useFakeTimers();
  const gamesId = theUser.userId;
  const time = now() / 1000;
  const plot = plotOf(gamesId, {
    type: 'contestPlot',
    actions: { lands: 1, swap: 1 },
    details: { contest: { start: time - 60, end: time + 2, type: 'cockerel' } },
  });
  const sectors = { sector_0_0: plot };
  const account = { ...({} as FarmAccount), gamesId, relationship: 'self' as const, sectors, freeholds: {} };
  theAccount.set(gamesId, { account, _expire: now() + 60_000 });
  showPlot(plot);
  const buttons = (): string[] => [...document.querySelectorAll('.buttonWrap')].map(({ id }) => id);
  expect(buttons()).toEqual(['actionBuyAndUseItem', 'actionChangeType', 'actionSwap']);
  vi.advanceTimersByTime(3000);
  expect(buttons()).toEqual(['actionChangeType', 'actionSwap']);
});
