import { now } from '../../../src/core/clock.ts';
import { DAY } from '../../../src/core/dates.ts';
import { playerAdd } from '../../../src/kp/family/lobby/invitations.ts';
import { Lobby } from '../../../src/kp/family/lobby/lobby.ts';
import { playerMenu } from '../../../src/kp/family/lobby/playerMenu.ts';
import { afk } from '../../../src/kp/family/lobby/presence.ts';
import { kp_lounge } from '../../../src/kp/family/room/lounge.ts';
import { kp_players } from '../../../src/kp/family/room/players.ts';
import { make } from '../../../src/platform/dom.ts';
import type { Html } from '../../../src/platform/markup.ts';
import { theStats } from '../../../src/vod/caches/people.ts';
import { theDisplays } from '../../../src/vod/caches/profiles.ts';
import type { MessageContent, TubeMessage } from '../../../src/vod/records.ts';
import { gc_fullscreen } from '../../../src/widgets/layer.ts';
import { sampleFriends } from '../sampleFriends.ts';

/** A small multiplayer game whose room has seats and a chat. */
class Draughts extends Lobby {
  readonly friends: string[];
  private players: kp_players | undefined;
  private lounge: kp_lounge | undefined;

  constructor() {
    super('draughts');
    this.friends = sampleFriends();
    const _expire = now() + DAY;
    this.user.userId = 'me';
    theDisplays.set('me', { display: 'Fern', avatarId: 'f-nice-04', _expire });
    for (const id of this.friends)
      theStats.set(`draughts/${id}`, { win: 12, tie: 1340, loss: 0, played: 0, _expire });
  }

  /** The friend whose name contains HTML. */
  get hostile(): string {
    return this.friends[3] ?? '';
  }

  /** Opens the room, with some of the friends in it. */
  open(...friends: number[]): this {
    const users = ['me', ...friends.flatMap((i) => this.friends[i] ?? [])];
    this.joinGame({ gameId: '7', game: this.gameName, users });
    const [seats, chat] = [make('div'), make('div', 'flex1')];
    const layer = make('div', 'flexBox', seats, chat);
    layer.style.background = 'var(--grass)';
    gc_fullscreen.on(layer);
    const $players = kp_players.on(seats, { game: this.game });
    $players.playerClick.addListener((id) => playerMenu(this, id));
    $players.playerAdd.addListener(() => playerAdd(this));
    this.players = $players;
    this.lounge = kp_lounge.on(chat, { $players });
    this.lounge.posted.addListener((text) => this.addPost('me', text));
    return this;
  }

  receive(userId: string, msg: MessageContent): void {
    this.handle(this.message(userId, msg));
  }

  message(userId: string, msg: MessageContent = {}): TubeMessage {
    return { msgId: String(Math.random()), created: now(), userId, gameId: '7', msg };
  }

  override addPost(userId: string | undefined, text: string, markup?: Html): void {
    this.lounge?.post(userId, text, markup);
  }

  override userHasJoined(userId: string): void {
    super.userHasJoined(userId);
    this.players?.join(userId);
  }

  override userHasLeft(userId: string): void {
    super.userHasLeft(userId);
    this.players?.leave(userId);
  }

  override userIsReady(userId: string): void {
    super.userIsReady(userId);
    this.players?.ready(userId);
  }

  override offline(userId: string): void {
    super.offline(userId);
    this.players?.offline(userId);
  }

  score(userId: string, score: number): void {
    this.players?.setScore(userId, score);
    this.players?.sort();
  }
}

export const exhibits = {
  'game room': () => {
    const game = new Draughts().open(0, 3);
    const [moss = ''] = game.friends;
    game.receive(moss, { text: 'Hello everybody :) Is this seat taken?' });
    game.receive(game.hostile, { text: '<b>Bold</b> of you to ask (6)' });
    game.receive('me', {
      text: 'Take any seat you like, and mind the hens. They bite when they are hungry ;)',
    });
    game.receive(moss, { ready: 1 });
    game.score(game.hostile, 1250);
    game.offline(game.hostile);
    game.onEnqueue();
  },
  'empty game room': () => new Draughts().open(),
  'player menu': () => playerMenu(new Draughts().open(0), 'player0'),
  'player menu of a stranger': () => {
    const game = new Draughts();
    theDisplays.set('stranger', { display: '<img src=x onerror=alert(1)>', _expire: now() + DAY });
    playerMenu(game, 'stranger');
  },
  'your turn': () => {
    const game = new Draughts();
    game.onTurnNotification(game.message(game.hostile), 'Draughts', '#');
  },
  'game invitation': () => {
    const game = new Draughts();
    game.onGameInvited(game.message('player2'), 'Draughts & <i>more</i>', 'chess', '#');
  },
  'friend request': () => {
    const game = new Draughts();
    game.onFriendRequest(game.message(game.hostile));
  },
  'are you there': () => afk(new Draughts()),
};
