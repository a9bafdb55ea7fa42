import { isConnectionDown, retryWhenOnline, waitForConnection } from '../../core/connection.ts';
import { string } from '../../core/strings.ts';
import { make, setContent } from '../../platform/dom.ts';
import { latest } from '../../platform/latest.ts';
import { settle } from '../../platform/promises.ts';
import { onTabMessage, sendToTabs, type TabNews } from '../../vod/browserTabs.ts';
import { theUser } from '../../vod/users.ts';
import { gc_pulldown } from '../../widgets/pulldown.ts';
import { shield } from '../../widgets/shield.ts';
import type { DerbyMessage, DerbyRound, RunningDerby } from '../api/derbyRecords.ts';
import type { DerbyTicket } from '../api/endpoints/events.ts';
import type { GSock, SocketError } from '../api/gsock.ts';
import { fyn } from '../fyn.ts';
import type { Letter } from '../models/gameEvents.ts';
import { theItem } from '../models/items.ts';
import { theCharity } from '../models/social.ts';
import { setBackground } from '../pictures.ts';
import { retryButton } from '../ui/controls/buttons.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import type { fyn_modal } from '../ui/dialogs/modal.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { apiError } from '../ui/screen/failures.ts';
import { mainArea, Screen, waitPanel } from '../ui/screen/screen.ts';
import { Waters } from '../ui/screen/waters.ts';
import { connectTo, playCard } from './connection.ts';
import type { DerbyLobby } from './lobby.ts';
import { firstRound, Meeting } from './meeting.ts';
import { readMessage, refusalText } from './messages.ts';
import {
  afterNotice,
  afterResult,
  type DerbyRecord,
  type DerbyState,
  hasMoreMessages,
  readRecord,
  roundRecord,
  StoredDerby,
  serverOf,
  stateOf,
} from './record.ts';
import { REWARD } from './rewards.ts';
import { type Play, Round } from './round.ts';
import { RoundSummary } from './roundSummary.ts';
import type { Stage } from './stage.ts';
import { Standings } from './standings.ts';
import { Tickets } from './tickets.ts';
import { WaitingRoom } from './waitingRoom.ts';
import './texts.ts';

declare module '../../vod/browserTabs.ts' {
  interface TabNews {
    /**
     * The result of a card. The derby server sends it only to the tab that played the card, which shares it with the
     * others.
     */
    derbyAction: { derbyId: string; message: DerbyMessage };
  }
}

/** Milliseconds between checks whether the state has changed with time. */
const TICK = 200;
/**
 * Milliseconds between requests for the number of waiting players. If the derby server refuses the player twice within
 * this time, the client does not try again by itself.
 */
const POLL_INTERVAL = 20_000;
/** Milliseconds until the record of a finished derby is removed from the storage. */
const REMOVAL_DELAY = 1000;

/** Status codes after which the player cannot continue this derby, so the client starts over. */
const ENDINGS = [401, 502, 504, 531];

/**
 * The fishing derby. Its state follows from the latest record and the current time, and each state has its own `Stage`.
 * Records come from the game service, from notices, and from the derby server.
 */
class fyn_derby extends Screen {
  private mState: DerbyState | undefined;
  private derby!: StoredDerby;
  private theSock: GSock | undefined;
  /** Id of the derby whose server the client is connected to. */
  private connected: string | undefined;
  /** Id of an unreachable derby that the player has given up on. */
  private declined: string | undefined;
  private stage: Stage | undefined;
  /** Id of the derby that the player left last. */
  private past: string | undefined;
  private refusedAt = 0;
  private errorDialog: fyn_modal | undefined;
  private readonly latestRequest = latest();

  protected override create(): void {
    super.create();
    this.setTitle(string('titleDerby'));
    this.withPictures('derby', () => this.open());
  }

  private open(): void {
    const { element } = this;
    // Notices that arrived while the pictures were loading are in the storage.
    this.derby = new StoredDerby();
    element.id = 'derby';
    setBackground(element, 'derby_Background4');
    this.listen('fyn.letter', (letter) => this.onNotice(letter), window);
    const back = (): void => this.resumeDerby();
    // The connection itself detects a lost network only after a while.
    const lose = (): boolean => element.classList.toggle('connecting', Boolean(this.connected));
    for (const [target, name, listener] of [
      [window, 'focus', back],
      [window, 'offline', lose],
      [window, 'online', () => this.restartConnection()],
      [document, 'resume', back],
    ] as const) {
      target.addEventListener(name, listener);
      this.addCleanup(() => target.removeEventListener(name, listener));
    }
    this.addCleanup(() => this.cleanDerby());
    const share = this.whileAlive(({ derbyId, message }: TabNews['derbyAction']) => {
      if (derbyId === this.connected) this.receive(message);
    });
    onTabMessage('derbyAction', share);
    this.every(() => this.follow(), TICK);
    this.every(() => this.pollWhileWaiting(), POLL_INTERVAL);
    this.refresh();
    // The stored record may be outdated.
    this.pollWhileWaiting();
  }

  /** Shows the stage that belongs to the current record. */
  refresh(): void {
    this.latestRequest();
    // Without the port of the derby server, the client has to ask the game service.
    if (this.derby.record && hasMoreMessages(this.derby.record) && !this.derby.parameters.port)
      this.derby.forget();
    const { record } = this.derby;
    const state = stateOf(record);
    if (record && hasMoreMessages(record)) this.connect(record.data.id ?? '');
    const isSame = state === this.mState && record && this.stage?.acceptRecord(record);
    this.mState = state;
    if (isSame) return;
    // The player may still be tapping their last cards.
    if (this.stage instanceof Round) this.addCleanup(shield());
    this.stage = undefined;
    if (record) this.show(record, state);
    else this.wait();
  }

  /** Leaves the derby, and asks the game service for the player's current state. */
  resetDerby(declined?: string): void {
    this.past = this.derby.record?.data.id ?? this.past;
    this.declined = declined;
    this.cleanDerby();
    this.refresh();
  }

  private cleanDerby(): void {
    this.closeConnection();
    this.derby.forget();
  }

  /** Refreshes when the state changes with time, as at the start of a round. */
  private follow(): void {
    if (this.mState && stateOf(this.derby.record) !== this.mState) this.refresh();
  }

  private show(record: DerbyRecord, state: DerbyState): void {
    const me = theUser.userId;
    const place = make('div', 'stage');
    const enter = <S extends Stage>(stage: S): S => {
      this.draw(Waters.on(make('div')).element, place, make('p', 'offline', string('bodyDerbyOffline')));
      this.stage = stage;
      stage.exited.addListener(() => this.resetDerby());
      return stage;
    };
    const first = firstRound(record);
    if ('derbyProgress' in record) this.enterLobby(enter(WaitingRoom.on(place, { data: record.data })));
    else if (state === 'inGame' && 'derbyRoundUpdate' in record) {
      const { energyRate } = this.derby.parameters;
      const round = enter(Round.on(place, { record, energyRate, me }));
      round.played.addListener((play) => this.useCard(round, play));
    } else if (first) enter(Meeting.on(place, { ...first, me }));
    else if ('derbyRoundUpdate' in record) {
      const { data } = record;
      if (data.round) enter(RoundSummary.on(place, { data, me }));
      else {
        enter(Standings.on(place, { data, me }));
        this.end(record);
      }
    }
  }

  /** Disconnects and removes the record from the storage. The result stays on the screen. */
  private end(record: DerbyRecord): void {
    this.closeConnection();
    theCharity.invalidate(REWARD);
    this.later(() => this.derby.leaveBehind(record), REMOVAL_DELAY);
  }

  private enterLobby(lobby: DerbyLobby): void {
    lobby.watched.addListener((game) => this.watch(game));
    gc_pulldown.on(lobby.element).pulled.addListener(() => lobby.reloadGames());
  }

  /**
   * Shows a placeholder while the game service is asked for the state. After the player has given up on a derby, errors
   * are not reported.
   */
  private wait(): void {
    const panel = waitPanel();
    this.draw(panel);
    if (!this.declined) return this.ask(() => this.refresh());
    const button = retryButton(() => this.resetDerby());
    setContent(panel, button);
    this.ask();
  }

  private ask(again?: () => void): void {
    const answered = this.latestRequest();
    fyn.api.getDerbyTicket(
      this.whileAlive(answered((reply) => this.applyTicket(reply))),
      this.whileAlive(answered((error) => again && apiError(error, again))),
    );
  }

  private applyTicket(reply: DerbyTicket): void {
    if (reply.state !== 'ACTIVE') this.declined = undefined;
    if (reply.state === 'PENDING') {
      const { derbyId: id, numPlayers, playersReqd } = reply;
      this.derby.saveRecord({ derbyProgress: 1, data: { id, numPlayers, playersReqd } });
      this.refresh();
    } else if (reply.state === 'ACTIVE') {
      const { host, port, er: energyRate, derbyId } = reply;
      if (derbyId === this.declined) return;
      this.derby.saveServer({ host, port, energyRate });
      this.connect(derbyId);
    } else {
      this.cleanDerby();
      this.mState = 'notReady';
      const place = make('div', 'stage');
      const tickets = Tickets.on(place, reply);
      this.draw(Waters.on(make('div')).element, place);
      this.stage = tickets;
      // The second of two taps on "Leave" must not take a ticket.
      this.addCleanup(shield());
      tickets.joined.addListener(() => this.refresh());
      this.enterLobby(tickets);
    }
  }

  /** Asks the game service for the number of players who have joined, because notices can get lost. */
  private pollWhileWaiting(): void {
    if (this.mState === 'ready') this.ask();
  }

  /** Reconnects to a derby after the connection has been given up. */
  private resumeDerby(): void {
    const { record } = this.derby;
    this.pollWhileWaiting();
    if (!this.connected && (record ? hasMoreMessages(record) : !this.stage)) this.refresh();
  }

  /** Reconnects, because the derby server starts each connection with the complete state of the round. */
  private restartConnection(): void {
    this.closeConnection();
    this.resumeDerby();
  }

  private onNotice(letter: Letter): void {
    const { system } = letter.message;
    if (letter.about !== 'derby' || !system) return;
    letter.shown = true;
    const record = readRecord(system);
    if (!record) return this.resetDerby();
    // The last notice of a derby can be late, and would show its standings again.
    if ('derbyRoundUpdate' in record && record.data.id === this.past) return;
    const shown = this.derby.record;
    if (shown && 'derbyRoundUpdate' in shown) {
      // The derby server was faster than the notice.
      const isLate = shown.data.id === record.data.id;
      // A player who watches another derby continues to do so until their own begins. Its progress appears as a
      // notification.
      if ('derbyProgress' in record) letter.shown = isLate;
      if ('derbyProgress' in record || isLate) return this.derby.saveRecord(shown);
    }
    if ('derbyStart' in record) this.derby.saveServer(serverOf(system));
    this.derby.saveRecord(record);
    this.refresh();
  }

  private watch({ id, host, port }: RunningDerby): void {
    this.latestRequest();
    this.derby.saveServer({ host, port });
    this.connect(id);
    this.stage = undefined;
    this.draw(waitPanel());
  }

  /** Connects to the derby server. There is only one connection at a time. */
  private connect(derbyId: string): void {
    if (this.connected === derbyId) return;
    this.closeConnection();
    const { port = 0 } = this.derby.parameters;
    this.connected = derbyId;
    const ifConnected = <A extends unknown[]>(callback: (...args: A) => void) =>
      this.whileAlive((...args: A) => {
        if (this.connected === derbyId) callback(...args);
      });
    this.theSock = connectTo(derbyId, port, {
      message: ifConnected((message) => this.receive(readMessage(message))),
      refused: ifConnected((error) => this.onRefused(error)),
      online: ifConnected((online) => {
        this.element.classList.toggle('connecting', !online);
        if (online) this.closeErrorDialog();
      }),
      givenUp: ifConnected(() => {
        this.onGivenUp();
        this.reconnectWhenOnline();
      }),
    });
  }

  private closeConnection(): void {
    const socket = this.theSock;
    this.theSock = undefined;
    this.connected = undefined;
    this.element.classList.remove('connecting');
    socket?.disconnect();
  }

  private onRefused(error: SocketError): void {
    const { name, status = 0 } = error;
    smokeySimple(refusalText(error));
    // Other errors do not end a derby. But without a stage, the player would wait forever.
    if (this.stage && name !== 'NotAuthorized' && !ENDINGS.includes(status)) return;
    const isAgain = Date.now() - this.refusedAt < POLL_INTERVAL;
    this.refusedAt = Date.now();
    // The game service and the derby server may disagree about the player's state. To avoid an endless loop, the player
    // decides when to try again.
    if (isAgain) this.onGivenUp();
    else this.resetDerby();
  }

  /**
   * Reconnects when the network is back. If the network works, the derby server itself is unreachable, and the player
   * decides when to try again.
   */
  private reconnectWhenOnline(): void {
    const back = this.whileAlive(() => this.resumeDerby());
    settle(
      waitForConnection(),
      (isBack) => (isBack ? back() : isConnectionDown() && retryWhenOnline(back)),
      reportError,
    );
  }

  private onGivenUp(): void {
    const { connected } = this;
    this.closeConnection();
    this.element.classList.add('connecting');
    this.closeErrorDialog();
    const question = confirm(
      { body: string('errorServerTrouble') },
      this.whileAlive(() => this.resetDerby()),
    );
    this.errorDialog = question;
    question.closed.addListener(
      this.whileAlive(() => this.errorDialog === question && this.resetDerby(connected)),
    );
  }

  private closeErrorDialog(): void {
    const { errorDialog: trouble } = this;
    this.errorDialog = undefined;
    trouble?.close();
  }

  private receive(message: DerbyMessage | undefined): void {
    if (!message) return;
    if ('derbyRoundUpdate' in message) return this.takeRound(message.data);
    const { record } = this.derby;
    const round = this.stage instanceof Round ? this.stage : undefined;
    if (!record || !('derbyRoundUpdate' in record)) return;
    if ('derbyAction' in message) {
      const next = afterResult(record, message.data);
      this.derby.saveRecord(next);
      // The card was played again before the first response arrived. The first play counts, and its result has been
      // shown.
      if ('error' in message.data && message.data.cardId && !record.data.cards?.includes(message.data.cardId))
        return;
      round?.derbyActionUpdate(message.data, next);
      // The cards on the screen are outdated, because the player has also played on another device.
      if ('error' in message.data && message.data.error.stringKey === 'bodyInvalidSelection')
        this.restartConnection();
    } else if ('derbyActionNotify' in message) {
      const next = afterNotice(record, message.data);
      this.derby.saveRecord(next);
      round?.derbyActionNotify(message.data, next);
    }
  }

  private takeRound(data: DerbyRound): void {
    this.derby.saveRecord(roundRecord(data, this.derby.record));
    // Preloads the cards for the start of the round.
    theItem.all(
      data.cards?.filter(Boolean) ?? [],
      () => {},
      () => {},
    );
    this.refresh();
  }

  /**
   * Plays a card. Without a response, the card can be played again. If the server has received it after all, its next
   * message contains the result.
   */
  private useCard(round: Round, play: Play): void {
    const derbyId = this.derby.record?.data.id;
    const giveBack = round.whileAlive(() => round.giveBack(play.cardId));
    if (!this.theSock || !derbyId) return giveBack();
    playCard(this.theSock, derbyId, play, (result) => {
      if (!result) return giveBack();
      this.receive(result);
      if ('derbyAction' in result && !('error' in result.data))
        sendToTabs('derbyAction', { derbyId, message: result });
    });
  }
}

export const showDerby = (): void => void fyn_derby.on(mainArea());
