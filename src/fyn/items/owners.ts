import { string } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import type { GamesId } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { type FriendlyDisplay, getFriendlyDisplays } from '../models/blocks.ts';
import type { Item } from '../models/items.ts';
import { itemImage } from '../ui/controls/itemImage.ts';
import { fyn_dialog } from '../ui/dialogs/dialog.ts';
import { photoOf } from '../ui/players/portrait.ts';
import type { Fact } from './facts.ts';

const PICTURE = 100;

/** Who has one of an item of which there are only a few, in the order in which they got it. */
export async function owners({ itemId, limitedQty = 0 }: Item, most?: number): Promise<Fact[]> {
  const found = await new Promise<{ owners?: { userId: string }[] }>((success, fail) =>
    fyn.api.getItemProvenance(itemId, success, fail),
  );
  const people = (found.owners ?? []).slice(0, most).map(({ userId }) => userId);
  const profiles = await new Promise<Record<GamesId, FriendlyDisplay>>((success) =>
    getFriendlyDisplays(people, success),
  );
  return people.map((userId, i) => ({
    itemImgUrl: photoOf(profiles[userId], PICTURE),
    text: html`<bdi>${profiles[userId]?.display}</bdi> ${i + 1} / ${limitedQty}`,
    userId,
  }));
}

export async function showOwners(item: Item): Promise<void> {
  const all = await owners(item).catch(() => []);
  const list = all.map(
    (owner) =>
      html`<li><a href="#/user/${owner.userId}">${itemImage(owner)}<span>${owner.text}</span></a></li>`,
  );
  const element = make('div');
  element.id = 'farmerList';
  const content = list.length
    ? html`<ul class="rewardList">${list}</ul>`
    : html`<p>${string('bodyNoCustomOwners')}</p>`;
  fyn_dialog.on(element, { title: string('titleOwners'), content });
}
