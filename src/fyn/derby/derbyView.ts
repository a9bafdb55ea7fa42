import { backSoon, isDown, whenBack } from '../../core/line.ts';
import { string } from '../../core/strings.ts';
import { make, setContent } from '../../platform/dom.ts';
import { latest } from '../../platform/latest.ts';
import { settle } from '../../platform/promises.ts';
import { hearTabs, type TabNews, tellTabs } from '../../vod/browserTabs.ts';
import { theUser } from '../../vod/users.ts';
import { gc_pulldown } from '../../widgets/pulldown.ts';
import { shield } from '../../widgets/shield.ts';
import type { DerbyMessage, DerbyRound, RunningDerby } from '../api/derbyRecords.ts';
import type { DerbyTicket } from '../api/endpoints/events.ts';
import type { GSock, SocketError } from '../api/gsock.ts';
import { fyn } from '../fyn.ts';
import { theItem } from '../models/items.ts';
import type { Letter } from '../models/news.ts';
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
import type { Harbour } from './harbour.ts';
import { Interval } from './interval.ts';
import { firstRound, Meeting } from './meeting.ts';
import { readMessage, refusalText } from './messages.ts';
import {
  afterNotice,
  afterResult,
  type DerbyRecord,
  type DerbyState,
  goesOn,
  KeptDerby,
  placeOf,
  readRecord,
  roundRecord,
  stateOf,
} from './record.ts';
import { REWARD } from './rewards.ts';
import { type Play, Round } from './round.ts';
import type { Stage } from './stage.ts';
import { Standings } from './standings.ts';
import { Tickets } from './tickets.ts';
import { WaitingRoom } from './waitingRoom.ts';
import './texts.ts';

declare module '../../vod/browserTabs.ts' {
  interface TabNews {
    /** What has come of a card: the derby's server answers only the tab that has played it. */
    derbyAction: { derbyId: string; told: DerbyMessage };
  }
}

/** In milliseconds: how often the clock is looked at, and how long a notice may be on its way before we ask. */
const TICK = 200;
const PATIENCE = 20_000;
const MOMENT = 1000;

/** After these the server has no place for this player: they begin anew. */
const ENDINGS = [401, 502, 504, 531];

/**
 * The fishing derby. Its state follows from the last record of it and from the time, and each has a stage of its own.
 * Records come from the game's service, from notices, and from the derby's own server.
 */
class fyn_derby extends Screen {
  private mState: DerbyState | undefined;
  private derby!: KeptDerby;
  private theSock: GSock | undefined;
  /** Which derby the connection is for. */
  private connected: string | undefined;
  /** The derby that is out of reach, and of which the player has had enough. */
  private declined: string | undefined;
  private stage: Stage | undefined;
  /** The derby that the player has left last. */
  private past: string | undefined;
  private refusedAt = 0;
  private trouble: fyn_modal | undefined;
  private readonly question = latest();

  protected override create(): void {
    super.create();
    this.say(string('titleDerby'));
    this.withPictures('derby', () => this.open());
  }

  private open(): void {
    const { element } = this;
    // Notices that have come before the pictures were there lie in the storage.
    this.derby = new KeptDerby();
    element.id = 'derby';
    setBackground(element, 'derby_Background4');
    this.listen('fyn.letter', (letter) => this.hear(letter), window);
    const back = (): void => this.comeBack();
    // The connection itself notices only after a while that nobody is there.
    const lose = (): boolean => element.classList.toggle('connecting', Boolean(this.connected));
    for (const [target, name, hear] of [
      [window, 'focus', back],
      [window, 'offline', lose],
      [window, 'online', () => this.renew()],
      [document, 'resume', back],
    ] as const) {
      target.addEventListener(name, hear);
      this.own(() => target.removeEventListener(name, hear));
    }
    this.own(() => this.cleanDerby());
    const share = this.whileHere(({ derbyId, told }: TabNews['derbyAction']) => {
      if (derbyId === this.connected) this.receive(told);
    });
    hearTabs('derbyAction', share);
    this.every(() => this.follow(), TICK);
    this.every(() => this.lookAgain(), PATIENCE);
    this.refresh();
    // The device may have kept what is long over.
    this.lookAgain();
  }

  /** Shows what the record says now. */
  refresh(): void {
    this.question();
    // Without the server's place, only the service can tell more.
    if (this.derby.record && goesOn(this.derby.record) && !this.derby.parameters.port) this.derby.forget();
    const { record } = this.derby;
    const state = stateOf(record);
    if (record && goesOn(record)) this.connect(record.data.id ?? '');
    const isSame = state === this.mState && record && this.stage?.take(record);
    this.mState = state;
    if (isSame) return;
    // Somebody may be playing their last cards at this moment.
    if (this.stage instanceof Round) this.own(shield());
    this.stage = undefined;
    if (record) this.show(record, state);
    else this.wait();
  }

  /** Leaves the derby, and asks the service where the player stands. */
  resetDerby(declined?: string): void {
    this.past = this.derby.record?.data.id ?? this.past;
    this.declined = declined;
    this.cleanDerby();
    this.refresh();
  }

  private cleanDerby(): void {
    this.hangUp();
    this.derby.forget();
  }

  /** Rounds begin by the clock. */
  private follow(): void {
    if (this.mState && stateOf(this.derby.record) !== this.mState) this.refresh();
  }

  private show(record: DerbyRecord, state: DerbyState): void {
    const me = theUser.userId;
    const place = make('div', 'stage');
    const enter = <S extends Stage>(stage: S): S => {
      this.draw(Waters.on(make('div')).element, place, make('p', 'offline', string('bodyDerbyOffline')));
      this.stage = stage;
      stage.left.hear(() => this.resetDerby());
      return stage;
    };
    const first = firstRound(record);
    if ('derbyProgress' in record) this.enterHarbour(enter(WaitingRoom.on(place, { data: record.data })));
    else if (state === 'inGame' && 'derbyRoundUpdate' in record) {
      const { energyRate } = this.derby.parameters;
      const round = enter(Round.on(place, { record, energyRate, me }));
      round.played.hear((play) => this.useCard(round, play));
    } else if (first) enter(Meeting.on(place, { ...first, me }));
    else if ('derbyRoundUpdate' in record) {
      const { data } = record;
      if (data.round) enter(Interval.on(place, { data, me }));
      else {
        enter(Standings.on(place, { data, me }));
        this.end(record);
      }
    }
  }

  /** The result stays on the screen. Everything else begins anew. */
  private end(record: DerbyRecord): void {
    this.hangUp();
    theCharity.drop(REWARD);
    this.later(() => this.derby.leaveBehind(record), MOMENT);
  }

  private enterHarbour(harbour: Harbour): void {
    harbour.watched.hear((game) => this.watch(game));
    gc_pulldown.on(harbour.element).pulled.hear(() => harbour.look());
  }

  /** Without a record, the service knows more. Who has had enough of a derby hears of no more trouble. */
  private wait(): void {
    const panel = waitPanel();
    this.draw(panel);
    if (!this.declined) return this.ask(() => this.refresh());
    const button = retryButton(() => this.resetDerby());
    setContent(panel, button);
    this.ask();
  }

  private ask(again?: () => void): void {
    const answered = this.question();
    fyn.api.getDerbyTicket(
      this.whileHere(answered((reply) => this.take(reply))),
      this.whileHere(answered((error) => again && apiError(error, again))),
    );
  }

  private take(reply: DerbyTicket): void {
    if (reply.state !== 'ACTIVE') this.declined = undefined;
    if (reply.state === 'PENDING') {
      const { derbyId: id, numPlayers, playersReqd } = reply;
      this.derby.keep({ derbyProgress: 1, data: { id, numPlayers, playersReqd } });
      this.refresh();
    } else if (reply.state === 'ACTIVE') {
      const { host, port, er: energyRate, derbyId } = reply;
      if (derbyId === this.declined) return;
      this.derby.locate({ host, port, energyRate });
      this.connect(derbyId);
    } else {
      this.cleanDerby();
      this.mState = 'notReady';
      const place = make('div', 'stage');
      const tickets = Tickets.on(place, reply);
      this.draw(Waters.on(make('div')).element, place);
      this.stage = tickets;
      // Who taps "Leave" once more takes no ticket.
      this.own(shield());
      tickets.joined.hear(() => this.refresh());
      this.enterHarbour(tickets);
    }
  }

  /** Notices can be lost: whoever waits for one looks for themselves now and then, and whenever they come back. */
  private lookAgain(): void {
    if (this.mState === 'ready') this.ask();
  }

  /** A connection that has been given up gets another chance. */
  private comeBack(): void {
    const { record } = this.derby;
    this.lookAgain();
    if (!this.connected && (record ? goesOn(record) : !this.stage)) this.refresh();
  }

  /** A new connection begins with all that the derby's server knows of the round. */
  private renew(): void {
    this.hangUp();
    this.comeBack();
  }

  private hear(letter: Letter): void {
    const { system } = letter.message;
    if (letter.about !== 'derby' || !system) return;
    letter.shown = true;
    const record = readRecord(system);
    if (!record) return this.resetDerby();
    // Its last notice may be late, and would bring its standings back.
    if ('derbyRoundUpdate' in record && record.data.id === this.past) return;
    const shown = this.derby.record;
    if (shown && 'derbyRoundUpdate' in shown) {
      // The server itself has been faster than the notice.
      const isLate = shown.data.id === record.data.id;
      // Whoever watches another derby goes on watching until their own begins.
      if ('derbyProgress' in record) letter.shown = isLate;
      if ('derbyProgress' in record || isLate) return this.derby.keep(shown);
    }
    if ('derbyStart' in record) this.derby.locate(placeOf(system));
    this.derby.keep(record);
    this.refresh();
  }

  private watch({ id, host, port }: RunningDerby): void {
    this.question();
    this.derby.locate({ host, port });
    this.connect(id);
    this.stage = undefined;
    this.draw(waitPanel());
  }

  /** One connection at a time, for the derby that is on show. */
  private connect(derbyId: string): void {
    if (this.connected === derbyId) return;
    this.hangUp();
    const { port = 0 } = this.derby.parameters;
    this.connected = derbyId;
    const heard = <A extends unknown[]>(callback: (...args: A) => void) =>
      this.whileHere((...args: A) => {
        if (this.connected === derbyId) callback(...args);
      });
    this.theSock = connectTo(derbyId, port, {
      message: heard((message) => this.receive(readMessage(message))),
      refused: heard((error) => this.onRefused(error)),
      online: heard((online) => {
        this.element.classList.toggle('connecting', !online);
        if (online) this.endTrouble();
      }),
      givenUp: heard(() => {
        this.onGivenUp();
        this.awaitLine();
      }),
    });
  }

  private hangUp(): void {
    const socket = this.theSock;
    this.theSock = undefined;
    this.connected = undefined;
    this.element.classList.remove('connecting');
    socket?.disconnect();
  }

  private onRefused(error: SocketError): void {
    const { name, status = 0 } = error;
    smokeySimple(refusalText(error));
    // Whoever has nothing on show yet would wait for ever.
    if (this.stage && name !== 'NotAuthorized' && !ENDINGS.includes(status)) return;
    const isAgain = Date.now() - this.refusedAt < PATIENCE;
    this.refusedAt = Date.now();
    // The service and the server may not agree: then the player says when to try again.
    if (isAgain) this.onGivenUp();
    else this.resetDerby();
  }

  /** Where the line is up, it is the derby's server that is out of reach: the player says when to try again. */
  private awaitLine(): void {
    const back = this.whileHere(() => this.comeBack());
    settle(backSoon(), (isBack) => (isBack ? back() : isDown() && whenBack(back)), reportError);
  }

  private onGivenUp(): void {
    const { connected } = this;
    this.hangUp();
    this.element.classList.add('connecting');
    this.endTrouble();
    const question = confirm(
      { body: string('errorServerTrouble') },
      this.whileHere(() => this.resetDerby()),
    );
    this.trouble = question;
    question.closed.hear(this.whileHere(() => this.trouble === question && this.resetDerby(connected)));
  }

  private endTrouble(): void {
    const { trouble } = this;
    this.trouble = undefined;
    trouble?.close();
  }

  private receive(told: DerbyMessage | undefined): void {
    if (!told) return;
    if ('derbyRoundUpdate' in told) return this.takeRound(told.data);
    const { record } = this.derby;
    const round = this.stage instanceof Round ? this.stage : undefined;
    if (!record || !('derbyRoundUpdate' in record)) return;
    if ('derbyAction' in told) {
      const next = afterResult(record, told.data);
      this.derby.keep(next);
      // The card was played again before its answer came. The first play counts, and has been told.
      if ('error' in told.data && told.data.cardId && !record.data.cards?.includes(told.data.cardId)) return;
      round?.derbyActionUpdate(told.data, next);
      // The player holds other cards by now: they have played on another device, too.
      if ('error' in told.data && told.data.error.stringKey === 'bodyInvalidSelection') this.renew();
    } else if ('derbyActionNotify' in told) {
      const next = afterNotice(record, told.data);
      this.derby.keep(next);
      round?.derbyActionNotify(told.data, next);
    }
  }

  private takeRound(data: DerbyRound): void {
    this.derby.keep(roundRecord(data, this.derby.record));
    // The cards are at hand when the round starts.
    theItem.all(
      data.cards?.filter(Boolean) ?? [],
      () => {},
      () => {},
    );
    this.refresh();
  }

  /** A card of which nothing is heard can be played again. What the server has done comes with the next message. */
  private useCard(round: Round, play: Play): void {
    const derbyId = this.derby.record?.data.id;
    const giveBack = round.whileHere(() => round.giveBack(play.cardId));
    if (!this.theSock || !derbyId) return giveBack();
    playCard(this.theSock, derbyId, play, (told) => {
      if (!told) return giveBack();
      this.receive(told);
      if ('derbyAction' in told && !('error' in told.data)) tellTabs('derbyAction', { derbyId, told });
    });
  }
}

export const showDerby = (): void => void fyn_derby.on(mainArea());
