import { expect, expectFarm, fail, play, test } from './game.ts';

test('the sister game signs the player in, and a prize is not offered again after its response was lost', async ({
  page,
  console,
}) => {
  await play(page);
  const open = (): Promise<void> => page.evaluate(() => location.assign('#/mhmarathon'));
  const signIn = page.getByRole('button', { name: 'Sign in' });
  await open();
  await signIn.waitFor();
  await page.goBack();
  await expectFarm(page);
  await open();
  await signIn.click();
  const claim = page.getByRole('button', { name: 'Take the prizes' });
  await claim.waitFor();
  // There was no prize for the rank in the other marathon.
  await expect(page.locator('.prevMarathons > li')).toHaveCount(2);
  await expect(claim).toHaveCount(1);
  await expect(page.locator('.countdown')).toHaveText(/^Ends in \d+\w/);
  await fail(page, 'user/mhmarathon', 0);
  await claim.click();
  await expect(page.getByRole('button', { name: 'You have them' })).toBeDisabled();
  console.splice(0);
});
