import { now } from '../../../src/core/clock.ts';
import { HOUR } from '../../../src/core/dates.ts';
import { kp_chat } from '../../../src/kp/family/chat/chat.ts';
import { type ChatsOptions, kp_chats } from '../../../src/kp/family/chat/chats.ts';
import { make } from '../../../src/platform/dom.ts';
import { theIMsgs } from '../../../src/vod/caches/messages.ts';
import { gc_fullscreen } from '../../../src/widgets/layer.ts';
import { sampleFriends } from '../sampleFriends.ts';

const TEXTS = [
  'Hello! Your turnips look lovely :)',
  '<b>Bold</b> of you to say. Shall we trade? I have more corn than my barn can hold, and the hens look hungry.',
  'See you at lunch (6)',
];

/** Adds messages from some of the player's friends. */
function write(): string[] {
  const friends = sampleFriends();
  theIMsgs.reset();
  for (const [i, friend] of friends.slice(0, 8).entries())
    for (let count = 0; count < 3 + i * 2; count++)
      theIMsgs.add(friend, {
        msgId: `${friend}.${count}`,
        userId: count % 4 === 1 ? 'me' : friend,
        targetId: count % 4 === 1 ? friend : 'me',
        created: new Date(now() - (i + 1) * HOUR + count * 1000),
        msg: { text: TEXTS[count % 3], url: count ? undefined : '/fyn5/?from=chat' },
      });
  return friends;
}

function open(options: Partial<ChatsOptions>): void {
  write();
  const place = make('div');
  gc_fullscreen.on(make('div', '', place));
  const chats = kp_chats.on(place, options);
  chats.chat.addListener((targetId) => kp_chat.on(make('div'), { targetId, portrait: 1 }));
}

export const exhibits = {
  chats: () => open({ title: 'Chats', enableHide: 1 }),
  'chats with messages only': () => open({ hideEmpty: 1 }),
  chat: () => kp_chat.on(make('div'), { targetId: write()[2] ?? '' }),
};
