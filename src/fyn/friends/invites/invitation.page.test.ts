/*
 * Checks the format of invitation codes and how links and tokens are requested, with the server's
 * answers replaced by failures.
 */
import { expect, test, vi } from 'vitest';
import { User } from '../../../vod/user/user.ts';
import { createToken, pin, shortUrl } from './invitation.ts';

test('invitation codes have no ambiguous characters, and a link that cannot be shortened is used as it is', () => {
  // Codes are random, so a single one could miss a wrong character.
  for (let i = 0; i < 200; i++) expect(pin()).toMatch(/^[A-HJKMNP-Y][2-9A-HJKMNP-Y]{7}$/);
  const post = vi.spyOn(new User(), 'post');
  post.mockImplementation((_url, _body, _success, fail) => {
    fail(500, {});
    return { abort() {}, header: () => null };
  });
  const link = vi.fn();
  shortUrl('https://example.org/a', link);
  expect(link).toHaveBeenCalledWith('https://example.org/a');
  createToken(undefined, 0, vi.fn(), vi.fn());
  // Without a token, the body must contain neither token nor from.
  expect(Object.keys(post.mock.lastCall?.[1] ?? {})).toEqual(['inviterId', 'expiry', 'sourceApp', 'type']);
});
