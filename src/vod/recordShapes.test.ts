import { expect, test } from 'vitest';
import { messageShape, postShape, teamShape, topicShape } from './recordShapes.ts';

const topic = { _id: 't', cId: 'c', name: 'Lounge', mreq: 'vip' };
const post = { id: 'p', userId: 'moss', msg: { text: 'Hello' } };

test.each([
  ['a new member of a team', messageShape({ guild: { join: true } })?.guild, { join: 1 }],
  ['the restriction of a topic', topicShape({ ...topic, creq: true })?.creq, 1],
  ['the minimum level of a topic', topicShape({ ...topic, creq: '12' })?.creq, 12],
  [
    'the creation time of a team',
    teamShape({ _id: 't', created: '2015-03-02 10:00:00' })?.created,
    1425290400000,
  ],
  ['the time of a post', postShape({ ...post, created: 1425290400000 })?.created, '2015-03-02T10:00:00.000Z'],
])('the client understands %s in every format that a server may use', (_, read, meant) => {
  expect(read).toEqual(meant);
});
