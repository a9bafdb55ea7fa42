import { now } from '../../../core/clock.ts';
import type { ApiError } from '../../../core/http.ts';
import { string } from '../../../core/strings.ts';
import type { Html } from '../../../platform/markup.ts';
import { theGames } from '../../../vod/caches/games.ts';
import { theFRequests, theMessages } from '../../../vod/caches/messages.ts';
import type { GameRecord, Profile, TubeMessage } from '../../../vod/records.ts';
import type { Handler } from '../../../vod/tuber.ts';
import { chatMessages, enqueue, notify } from '../../../vod/user/messages.ts';
import { gotoUrl } from '../../../vod/user/portal.ts';
import { profiles } from '../../../vod/user/profile.ts';
import { Alert } from '../../../widgets/alert.ts';
import { Fill } from '../../../widgets/fill.ts';
import { closeLayers } from '../../../widgets/onTop.ts';
import { gc_popup } from '../../../widgets/popup.ts';
import { Wait } from '../../../widgets/wait.ts';
import { reasonOf } from '../../errors.ts';
import { Kp } from '../../kp/kp.ts';
import { endSearch } from './finding.ts';
import { acceptFriend, ask, follow, onAnswer, type Question } from './notices.ts';
import { afk } from './presence.ts';
import '../texts.ts';
import './texts.ts';

/** The game that the player is in, and what this client alone knows of those who are there. */
export interface LobbyGame extends GameRecord {
  /** In the order in which they have joined. */
  users: string[];
  _ready: Record<string, 1>;
  /** When each was last heard of, in milliseconds. */
  _active: Record<string, number>;
  /** Who has not answered, and has not been heard of since. */
  _offline: Record<string, 1>;
}

const marks = <T>(): Record<string, T> => Object.create(null);
const nothing = (): void => {};
const listOf = (value: unknown): string[] =>
  Array.isArray(value) ? value.filter((id) => typeof id === 'string') : [];

/**
 * A game that players of the family play together: they gather in it, talk, say when they are ready, and start. Finding
 * one, and asking who is there, stand in the modules beside this one. A game replaces the hooks that show something.
 */
export class Lobby extends Kp {
  declare game: LobbyGame | undefined;
  /** They see every message, whoever it is for. */
  readonly watching = new Set<Handler>();

  /** A line in the game's chat: from a player, or from nobody. */
  addPost(_userId: string | undefined, _text: string, _markup?: Html): void {}

  /** Whether players may be asked if they are still there. */
  canPlayerMenu(): boolean {
    return true;
  }

  paintButton(button: HTMLElement, icon: Element | undefined, text: string): HTMLElement {
    button.classList.add('gc_button');
    if (text) button.textContent = text;
    if (icon) button.prepend(icon);
    return Fill.glass(button);
  }

  /** What the lobby shows brings its markup with it. */
  override _templates(): Record<string, string> {
    return {};
  }

  /** Takes the player into a game, and out of the one before. False when it is the same. */
  joinGame(record: GameRecord): boolean {
    Wait.stop();
    closeLayers();
    if (this.isIn(record.gameId)) return false;
    this.leaveGame();
    this.game = Object.assign(record, {
      users: record.users ?? [],
      _ready: marks<1>(),
      _active: Object.assign(marks<number>(), { [this.user.userId]: now() }),
      _offline: marks<1>(),
    });
    return true;
  }

  leaveGame(): void {
    if (this.game) this.user.leaveGame(this.gameName, this.game.gameId);
    this.game = undefined;
  }

  isIn(gameId: string): boolean {
    return this.game?.gameId === gameId;
  }

  /** Shows again what has been said in a game. */
  populateChat(gameId: string): void {
    chatMessages(gameId, (messages) => {
      for (const { userId, msg } of messages) if (msg?.text) this.addPost(userId, msg.text);
    });
  }

  override peek(message: TubeMessage): boolean {
    for (const watcher of [...this.watching]) watcher.peek(message);
    return super.peek(message);
  }

  /** What the players of the game tell one another. */
  override handle(message: TubeMessage): boolean {
    const { msg = {}, userId = '' } = message;
    // Who leaves is not back.
    if (!msg.uninvite) this.keepAlive(userId);
    if (msg.queue !== undefined) {
      if (msg.queue) this.onEnqueue();
      else this.onDequeue();
    } else if (msg.ping) {
      if (msg.query === 'afk') afk(this);
      else this.say({ reply: 1 }, [userId]);
    } else if (msg.kick) this.kicked();
    else if (msg.invite) this.haveJoined(listOf(msg.invite));
    else if (msg.uninvite) for (const id of listOf(msg.uninvite)) this.userHasLeft(id);
    else if (msg.ready) this.userIsReady(userId);
    else if (msg.start) this.startGame(message);
    else if (msg.text) {
      this.addPost(userId, msg.text);
      theMessages.add(message.gameId ?? '', message);
    } else if (msg.update === 'ready') this.clearReady();
    return true;
  }

  /** Tells the other players something that needs no answer, or only some of them. */
  say(command: object, userIds?: string[]): void {
    if (this.game) notify(this.user, this.game.gameId, command, nothing, nothing, userIds);
  }

  userHasJoined(userId: string): void {
    if (!this.game || this.game.users.includes(userId)) return;
    this.game.users.push(userId);
    this.addPost(userId, string('msgJoinGame'));
  }

  userHasLeft(userId: string): void {
    const { game } = this;
    if (!game) return;
    const place = game.users.indexOf(userId);
    if (place >= 0) {
      game.users.splice(place, 1);
      this.addPost(userId, string('msgLeftGame'));
    }
    delete game._active[userId];
    delete game._offline[userId];
    this.clearReady();
  }

  userIsReady(userId: string): void {
    if (!this.game) return;
    this.game._ready[userId] = 1;
    this.addPost(userId, string('msgReady'));
  }

  startGame(_message: TubeMessage): void {
    this.clearReady();
  }

  clearReady(): void {
    if (this.game) this.game._ready = marks();
  }

  /** A player has been heard of. */
  keepAlive(userId: string): void {
    if (!this.game || !userId) return;
    if (this.game._offline[userId]) this.online(userId);
    else this.game._active[userId] = now();
  }

  online(userId: string): void {
    if (!this.game) return;
    delete this.game._offline[userId];
    this.game._active[userId] = now();
    this.addPost(userId, string('msgOnline'));
  }

  offline(userId: string): void {
    if (!this.game) return;
    this.game._offline[userId] = 1;
    this.addPost(userId, string('msgOffline'));
  }

  /** Opens the game to strangers. */
  inviteRandom(): void {
    if (!this.game) return;
    enqueue(
      this.user,
      this.game.gameId,
      () => this.onEnqueue(),
      (status, error) => this.onHttpError(status, error),
    );
  }

  onEnqueue(): void {
    if (!this.game) return;
    this.game.queue = 1;
    this.addPost(undefined, string('msgEnqueue'));
  }

  onDequeue(): void {
    if (!this.game) return;
    this.game.queue = 0;
    this.addPost(undefined, string('msgDequeue'));
  }

  onHttpError(_status: number, error: ApiError): void {
    Alert.start(string('titleError'), reasonOf(error));
  }

  /** The others have sent the player away. The game is not to be found again on this device. */
  kicked(): void {
    if (this.game) theGames.del(this.game.gameId).save();
    this.game = undefined;
    Alert.stop();
    Alert.start(string('titleGame403'), string('errorGame403'));
  }

  override onTurnNotification(message: TubeMessage, title: string, url: string): void {
    ask('turn', message, title, (sender, question) =>
      this.onTurnDialog(message, sender, title, url, question),
    );
  }

  override onGameCreated(message: TubeMessage, title: string, game: string, url: string): void {
    this.onGameInvited(message, title, game, url, endSearch);
  }

  /** `closed` runs when the player is done with the question. */
  override onGameInvited(
    message: TubeMessage,
    title: string,
    game: string,
    url: string,
    closed: () => void = nothing,
  ): void {
    ask('invitation', message, title, (sender, question) => {
      const dialog = this.onInviteDialog(message, sender, title, game, url, question);
      gc_popup.of(dialog)?.closed.hear(closed);
    });
  }

  override onFriendRequest(message: TubeMessage, closed: () => void = nothing): void {
    ask('friend', message, '', (sender, question) => {
      const dialog = this.onFriendRequestDialog(message, sender, question);
      gc_popup.of(dialog)?.closed.hear(closed);
    });
  }

  onTurnDialog(
    _message: TubeMessage,
    _sender: Profile,
    _title: string,
    url: string,
    question: Question,
  ): HTMLElement {
    return onAnswer(this.createDialog(question), (plays, popup) => {
      popup.close();
      if (plays) gotoUrl(url);
    });
  }

  onInviteDialog(
    message: TubeMessage,
    _sender: Profile,
    _title: string,
    game: string,
    url: string,
    question: Question,
  ): HTMLElement {
    return onAnswer(this.createDialog(question), (joins, popup) => {
      popup.close();
      if (joins) follow(this, message, game, url);
    });
  }

  onFriendRequestDialog(message: TubeMessage, { display }: Profile, question: Question): HTMLElement {
    return onAnswer(this.createDialog(question), (accepts, popup) => {
      if (accepts) return acceptFriend(this, message, display, popup);
      theFRequests.pull(this.user.userId, message);
      popup.close();
    });
  }

  private haveJoined(userIds: string[]): void {
    const { game } = this;
    profiles(userIds, () => {
      if (this.game === game) for (const id of userIds) this.userHasJoined(id);
    });
  }
}
