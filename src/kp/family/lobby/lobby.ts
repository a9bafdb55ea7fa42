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
import { closeLayers } from '../../../widgets/layerStack.ts';
import { gc_popup } from '../../../widgets/popup.ts';
import { Wait } from '../../../widgets/wait.ts';
import { reasonOf } from '../../errors.ts';
import { Kp } from '../../kp/kp.ts';
import { endSearch } from './finding.ts';
import { acceptFriend, ask, follow, onAnswer, type Question } from './notices.ts';
import { afk } from './presence.ts';
import '../texts.ts';
import './texts.ts';

/** The player's current game, with details about its players that only this client keeps. */
export interface LobbyGame extends GameRecord {
  /** In the order in which they have joined. */
  users: string[];
  _ready: Record<string, 1>;
  /** Time of the last message from each player, in milliseconds. */
  _active: Record<string, number>;
  /** Players who have not answered a ping and have sent no message since. */
  _offline: Record<string, 1>;
}

const emptyTable = <T>(): Record<string, T> => Object.create(null);
const nothing = (): void => {};
const idsFrom = (value: unknown): string[] =>
  Array.isArray(value) ? value.filter((id) => typeof id === 'string') : [];

/**
 * A game for several players: they join, chat, report that they are ready, and start. The search for a game and the
 * checks for absent players are in the modules next to this one. A game overrides the hooks that display something.
 */
export class Lobby extends Kp {
  declare game: LobbyGame | undefined;
  /** Handlers that get every message, even if it belongs to another game. */
  readonly watching = new Set<Handler>();

  /** Shows a line in the game's chat: from a player, or from the game itself if there is no id. */
  addPost(_userId: string | undefined, _text: string, _markup?: Html): void {}

  /** Whether the player may poke others. */
  canPlayerMenu(): boolean {
    return true;
  }

  paintButton(button: HTMLElement, icon: Element | undefined, text: string): HTMLElement {
    button.classList.add('gc_button');
    if (text) button.textContent = text;
    if (icon) button.prepend(icon);
    return Fill.glass(button);
  }

  /** The lobby's widgets contain their own markup. */
  override _templates(): Record<string, string> {
    return {};
  }

  /** Joins a game and leaves the previous one. Returns false if the player is in this game already. */
  joinGame(record: GameRecord): boolean {
    Wait.stop();
    closeLayers();
    if (this.isIn(record.gameId)) return false;
    this.leaveGame();
    this.game = Object.assign(record, {
      users: record.users ?? [],
      _ready: emptyTable<1>(),
      _active: Object.assign(emptyTable<number>(), { [this.user.userId]: now() }),
      _offline: emptyTable<1>(),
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

  /** Shows the earlier chat messages of a game. */
  populateChat(gameId: string): void {
    chatMessages(gameId, (messages) => {
      for (const { userId, msg } of messages) if (msg?.text) this.addPost(userId, msg.text);
    });
  }

  override peek(message: TubeMessage): boolean {
    for (const watcher of [...this.watching]) watcher.peek(message);
    return super.peek(message);
  }

  /** Handles the messages between the players of a game. */
  override handle(message: TubeMessage): boolean {
    const { msg = {}, userId = '' } = message;
    // A player who is leaving does not count as online.
    if (!msg.uninvite) this.keepAlive(userId);
    if (msg.queue !== undefined) {
      if (msg.queue) this.onEnqueue();
      else this.onDequeue();
    } else if (msg.ping) {
      if (msg.query === 'afk') afk(this);
      else this.sendCommand({ reply: 1 }, [userId]);
    } else if (msg.kick) this.kicked();
    else if (msg.invite) this.haveJoined(idsFrom(msg.invite));
    else if (msg.uninvite) for (const id of idsFrom(msg.uninvite)) this.userHasLeft(id);
    else if (msg.ready) this.userIsReady(userId);
    else if (msg.start) this.startGame(message);
    else if (msg.text) {
      this.addPost(userId, msg.text);
      theMessages.add(message.gameId ?? '', message);
    } else if (msg.update === 'ready') this.clearReady();
    return true;
  }

  /** Sends a command to all other players, or to some of them, without waiting for a response. */
  sendCommand(command: object, userIds?: string[]): void {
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
    if (this.game) this.game._ready = emptyTable();
  }

  /** Notes that a player has sent a message. */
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

  /**
   * The other players have removed this player. Deletes the game from the cache, so that the player does not return to
   * it.
   */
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

  /** `closed` runs when the dialog is closed. */
  override onGameInvited(
    message: TubeMessage,
    title: string,
    game: string,
    url: string,
    closed: () => void = nothing,
  ): void {
    ask('invitation', message, title, (sender, question) => {
      const dialog = this.onInviteDialog(message, sender, title, game, url, question);
      gc_popup.of(dialog)?.closed.addListener(closed);
    });
  }

  override onFriendRequest(message: TubeMessage, closed: () => void = nothing): void {
    ask('friend', message, '', (sender, question) => {
      const dialog = this.onFriendRequestDialog(message, sender, question);
      gc_popup.of(dialog)?.closed.addListener(closed);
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
