import type {
  Category,
  ForumSummaryRecord,
  GameRecord,
  MessageContent,
  Partner,
  Post,
  Profile,
  Subject,
  SystemNotice,
  TeamRecord,
  Topic,
  TubeMessage,
} from './records.ts';
import {
  id,
  listOf,
  mark,
  moment,
  number,
  oneOf,
  or,
  record,
  type Shape,
  tableOf,
  text,
  time,
} from './shapes.ts';

/** Shapes that validate data from other players, and from the servers on their behalf. */

/** Some records store times as text. */
const timeText: Shape<string> = (value) => text(value) ?? moment(value)?.toISOString();

const game = record<GameRecord>(
  { gameId: or(id, ''), game: text },
  { users: listOf(id), queue: mark, lastAccess: text, _expire: number },
);

const notice = record<SystemNotice>(
  {},
  {
    inviteUrl: text,
    title: text,
    data: record<NonNullable<SystemNotice['data']>>({}, { game: text, pin: id, gameId: id }),
    profile: mark,
    app: text,
    pid: id,
    pending: number,
    friend: mark,
    sync: mark,
    buds: listOf(record<Partner>({ userId: id, game: text }, {})),
    frequest: mark,
    rid: id,
    wallet: mark,
    status: number,
    url: text,
    guildId: id,
  },
);

/**
 * Every record counts as a message: even an unreadable one has the time up to which the player has received messages.
 */
export const messageShape = record<TubeMessage>(
  { msgId: or(id, ''), created: or<TubeMessage['created']>(moment, '') },
  {
    userId: id,
    targetId: id,
    gameId: id,
    chatId: id,
    game,
    guild: record<NonNullable<TubeMessage['guild']>>(
      {},
      { text, join: mark, leave: id, promote: id, disband: mark, motd: text },
    ),
    system: notice,
    msg: record<MessageContent>({}, { text, stringId: text, type: number, url: text, action: text }),
    _url: text,
    _game: text,
    _read: mark,
  },
);

export const profileShape = record<Profile>(
  {},
  {
    _id: id,
    display: text,
    auto: (value) => (value === undefined ? undefined : (mark(value) ?? 0)),
    pic: oneOf(0, 1, 2),
    photoId: id,
    avatarId: id,
    languageId: text,
    sex: oneOf(0, 1),
    birthday: text,
    countryId: id,
    guildId: id,
    _empty: mark,
    _untold: mark,
    _expire: number,
  },
);

const member = record<TeamRecord['members'][string]>({ created: or(number, 0) }, { admin: mark });

export const teamShape = record<TeamRecord>(
  {
    _id: id,
    name: or(text, ''),
    members: or(tableOf(member), {}),
    invites: or(tableOf(number), {}),
    c: or(number, 0),
    created: or(time, 0),
  },
  {
    points: number,
    motd: text,
    pub: mark,
    minLevel: number,
    casual: oneOf(1, 2),
    focus: oneOf(1, 2, 3),
    _expire: number,
  },
);

const threads = or(number, 0);

export const summaryShape = tableOf<ForumSummaryRecord[string]>(
  record({ threads, topics: or(tableOf(record<{ threads: number }>({ threads }, {})), {}) }, {}),
);

export const categoryShape = record<Category>({ _id: id, name: text }, { description: text });

export const topicShape = record<Topic>(
  { _id: id, cId: id, name: text },
  { weight: number, mreq: text, creq: (value) => number(value) ?? mark(value), _expire: number },
);

export const subjectShape = record<Subject>(
  { _id: id, tId: id, subject: text, userId: id, count: threads, views: threads, created: or(timeText, '') },
  { lastAccess: timeText, sticky: mark, lock: mark, blue: mark, _expire: number },
);

export const postShape = record<Post>(
  { id, userId: id, created: or(timeText, ''), msg: record<Post['msg']>({ text }, {}) },
  { blue: mark },
);
