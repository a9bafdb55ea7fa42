import { string } from '../../core/strings.ts';
import { make, partsOf, setContent } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { Widget } from '../../platform/widget.ts';
import { shield } from '../../widgets/shield.ts';
import { onClick } from '../../widgets/taps.ts';
import { fyn } from '../fyn.ts';
import { getAssetImage, picture } from '../pictures.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { sendChange } from '../ui/screen/sendChange.ts';
import { DerbyLobby } from './lobby.ts';
import { PUMP, play } from './motion.ts';
import type { DerbyRecord, Waiting } from './record.ts';

const MOMENT = 600;
const NOT_WAITING = 405;

/** Shows the waiting players on rafts, until there are enough of them. */
export class WaitingRoom extends DerbyLobby<{ data: Waiting }> {
  private readonly line = make('p', 'playerCount');
  private readonly rafts = make('div', 'rafts');
  private count = 0;

  protected override create(): void {
    super.create();
    const { data } = this.options;
    this.element.classList.add('harbour', 'ready');
    this.line.role = 'status';
    this.element.append(make('section', 'pier', this.rafts, this.line));
    this.showRafts();
    const row = this.addFeedback(html`
      <button class="button friends">${string('buttonAskFriends')}</button>
      <button class="button quiet leave">${string('buttonDerbyLeave')}</button>`);
    const { friends, leave } = partsOf(row, 'friends', 'leave');
    onClick(friends, () => askFriends(Widget.on(friends)));
    onClick(leave, () => this.leave(Widget.on(leave)));
    this.addGames(data.id);
  }

  override acceptRecord(record: DerbyRecord): boolean {
    if (!('derbyProgress' in record) || record.data.playersReqd !== this.options.data.playersReqd)
      return false;
    this.options.data = record.data;
    this.playersCount(record.data.numPlayers);
    return true;
  }

  private showRafts(): void {
    const { playersReqd, numPlayers } = this.options.data;
    const rafts = Array.from(
      { length: playersReqd },
      () => html`<span class="raft">${picture('derby_raft_empty')}</span>`,
    );
    setContent(this.rafts, html`${rafts}`);
    this.playersCount(numPlayers);
  }

  private playersCount(count: number): void {
    const { playersReqd } = this.options.data;
    this.line.textContent = string('msgDerbyProgress', count, playersReqd);
    for (const [i, image] of this.rafts.querySelectorAll('img').entries()) {
      image.src = getAssetImage(i < count ? 'derby_raft' : 'derby_raft_empty') ?? '';
      if (i >= this.count && i < count) play(image, PUMP, MOMENT);
    }
    this.count = count;
  }

  /** Leaves the derby. If the server says that the player is not waiting, that counts as success. */
  private leave(button: Widget): void {
    const exit = this.whileAlive(() => this.exited.publish());
    sendChange(button, (...callbacks) => fyn.api.leaveDerby(...callbacks), {
      context: 'derby',
      onSuccess: exit,
      onLostResponse: exit,
      onRefused: ({ status }) => status === NOT_WAITING && exit(),
    });
  }
}

const askFriends = (button: Widget): void =>
  sendChange(button, (...callbacks) => fyn.api.derbyInviteFriends(...callbacks), {
    context: 'derby',
    onSuccess: () => {
      shield();
      smokeySimple(string('bodyShoutOutSent'));
    },
  });
