import { expect, fail, play, test } from './game.ts';

test('the sister game signs the player in, and a prize whose answer is lost is not offered again', async ({
  page,
  console,
}) => {
  await play(page);
  await page.evaluate(() => location.assign('#/mhmarathon'));
  await page.getByRole('button', { name: 'Sign in' }).click();
  const claim = page.getByRole('button', { name: 'Take the prizes' });
  await claim.waitFor();
  // Another place has won nothing.
  await expect(page.locator('.prevMarathons > li')).toHaveCount(2);
  await expect(claim).toHaveCount(1);
  await expect(page.locator('.countdown')).toHaveText(/^Ends in \d+\w/);
  await fail(page, 'user/mhmarathon', 0);
  await claim.click();
  await expect(page.getByRole('button', { name: 'You have them' })).toBeDisabled();
  console.splice(0);
});
