import { expect, test } from 'vitest';
import { messageShape, postShape, teamShape, topicShape } from './received.ts';

const topic = { _id: 't', cId: 'c', name: 'Lounge', mreq: 'vip' };
const post = { id: 'p', userId: 'moss', msg: { text: 'Hello' } };

test.each([
  ['that somebody has joined', messageShape({ guild: { join: true } })?.guild, { join: 1 }],
  ['that a topic is for some', topicShape({ ...topic, creq: true })?.creq, 1],
  ['from which level a topic is open', topicShape({ ...topic, creq: '12' })?.creq, 12],
  [
    'since when there is a team',
    teamShape({ _id: 't', created: '2015-03-02 10:00:00' })?.created,
    1425290400000,
  ],
  [
    'when a post was written',
    postShape({ ...post, created: 1425290400000 })?.created,
    '2015-03-02T10:00:00.000Z',
  ],
])('the client understands %s in every format that a server may use', (_, read, meant) => {
  expect(read).toEqual(meant);
});
