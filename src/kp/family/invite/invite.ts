import type { ApiError, Fail, Ok } from '../../../core/http.ts';
import { string } from '../../../core/strings.ts';
import { make, setContent } from '../../../platform/dom.ts';
import { imageAt } from '../../../platform/images.ts';
import { html } from '../../../platform/markup.ts';
import { Widget } from '../../../platform/widget.ts';
import type { Profile } from '../../../vod/records.ts';
import { buds } from '../../../vod/user/contacts.ts';
import { type Credential, credential } from '../../../vod/user/signIn.ts';
import { User } from '../../../vod/user/user.ts';
import { Alert } from '../../../widgets/alert.ts';
import { busy } from '../../../widgets/busy.ts';
import { gc_button } from '../../../widgets/button.ts';
import type { PaintButton } from '../../../widgets/popup.ts';
import { press, pressable } from '../../../widgets/pressable.ts';
import { gc_scroll } from '../../../widgets/scroll.ts';
import { onClick } from '../../../widgets/taps.ts';
import { gc_text } from '../../../widgets/text.ts';
import { reasonOf } from '../../errors.ts';
import { kp_portrait } from '../../portrait.ts';
import { find, markOpen, openScreen } from '../screen.ts';
import { invitePicker } from './invite.html.ts';
import './texts.ts';

const INVITE_PICTURE = '/gc/kp/static/images/invite.png';
/** The invitation has been sent, but the friend's version of the game may be too old for it. */
const SENT_TO_AN_OLD_GAME = 405;

/** A player to invite. A friend from the portal may have no account here yet. */
export interface Invitee extends Profile {
  userId?: string;
  zelvId?: string;
  /** 1: online. */
  online?: number;
}

/** The recipient of an invitation, as the server identifies them. */
export type Invitation = Credential | { zelvId: string };

export interface InviteOptions {
  /** Picture next to a recipient whose address or name was typed. */
  $invite?: HTMLImageElement;
  /** Ids, addresses or names of the players who have been invited already. */
  invited?: Set<string>;
  /** The player can also invite others than friends, by typing their address or name. */
  externalInvite: boolean;
  /** Sends an invitation. Calls `done` with the error, or without one after a success. */
  onInvite: (display: string, id: string, invitation: Invitation, done: (error?: ApiError) => void) => void;
  /** Opens the game to anyone. */
  onRandom: () => void;
  onAddressBook?: () => void;
  onPaintButton: PaintButton;
}

/** Screen on which the player invites friends to a game, and others by their address. */
export class kp_invite<O extends InviteOptions = InviteOptions> extends Widget<O> {
  static override defaults = {
    externalInvite: true,
    onRandom: (): void => {},
    onPaintButton: ((button, $icon, text) => void gc_button.on(button, { text, $icon })) as PaintButton,
  };
  protected readonly defaultTab: number = 0;
  private readonly invited = this.options.invited ?? new Set<string>();
  /** Recipients of the invitations that are being sent. */
  private readonly inviting = new Set<string>();
  /** Players who can be invited, by row. Undefined until they are loaded. */
  private friends: Map<HTMLElement, Invitee> | undefined;
  /** Row for the address or name that was typed. */
  private $named: HTMLElement | undefined;
  private readonly $nobody = make('p', 'nobody', string('labelEmptyList'));
  private $list!: HTMLElement;
  private search!: gc_text;
  private scroller!: gc_scroll;

  protected override create(): void {
    super.create();
    const { element } = this;
    if (!element.childElementCount) setContent(element, invitePicker());
    element.classList.add('invitePicker');
    this.$title.textContent ||= string('titleInvite');
    openScreen(this);
    find(element, '.body').classList.add('flexBox', 'flex1');
    const view = find(element, '#inviteList');
    view.classList.add('flex1');
    this.$list = find(view, ':scope > *');
    this.scroller = gc_scroll.on(view, { scrollbar: 1 });
    this.search = gc_text.on(find(element, '.filter'), {
      inline: 0,
      defaultText: string(this.options.externalInvite ? 'textInvite' : 'textSearch'),
      target: () => this.onEnter(),
    });
    this.search.typed.addListener(() => this.populate());
    this.initTabs();
    this.initFooter();
    this.onSwap(this.defaultTab);
  }

  get $title(): HTMLElement {
    return find(this.element, '.title');
  }

  protected get tabs(): HTMLElement[] {
    return [...this.element.querySelectorAll<HTMLElement>('.tabs > *')];
  }

  protected initTabs(): void {
    for (const [index, tab] of this.tabs.entries()) {
      tab.textContent ||= string('titleFriend');
      this.addCleanup(pressable(tab));
      onClick(tab, () => this.onSwap(index));
    }
  }

  /** Loads the players of a tab. */
  protected initList(_tab: number, success: Ok<Invitee[]>, fail: Fail): void {
    buds(User.instance, success, fail);
  }

  /** Shows the players that match the typed text. */
  populate(): void {
    const text = this.search.text().trim().toLowerCase();
    for (const [row, { display = '' }] of this.friends ?? [])
      row.hidden = !display.toLowerCase().includes(text);
    this.$named?.remove();
    const named = this.options.externalInvite ? credential(text) : undefined;
    this.$named =
      named && this.rowOf(text, text, named, imageAt(this.options.$invite?.src ?? INVITE_PICTURE));
    if (this.$named) this.$list.append(this.$named);
    this.$nobody.hidden = !this.friends || this.hasMatch() || Boolean(this.$named);
    this.scroller.resize();
  }

  private onSwap(tab: number): void {
    markOpen(this.tabs, tab);
    const answered = busy(this, string('waitFetchContact'));
    this.initList(
      tab,
      answered((friends) => this.list(friends)),
      answered((_, error) => void Alert.start(string('titleError'), reasonOf(error))),
    );
  }

  private list(friends: Invitee[]): void {
    this.friends = new Map(friends.map((friend) => [this.row(friend), friend]));
    setContent(this.$list, this.$nobody, ...this.friends.keys());
    this.populate();
  }

  private hasMatch(): boolean {
    return [...(this.friends?.keys() ?? [])].some((row) => !row.hidden);
  }

  private row(friend: Invitee): HTMLElement {
    const { userId, zelvId = '', display = string('unknown'), online } = friend;
    const face = make('canvas');
    const row = this.rowOf(display, userId ?? zelvId, userId ? { userId } : { zelvId }, face, online === 1);
    row.classList.toggle('unknown', !userId);
    kp_portrait.on(face, { userId, photo: friend });
    return row;
  }

  private rowOf(
    display: string,
    id: string,
    invitation: Invitation,
    picture: HTMLElement,
    isHere = false,
  ): HTMLElement {
    const name = html`
      <span class="flex1"><bdi class="name">${display}</bdi>${isHere && html`<small>${string('lableOnline')}</small>`}</span>
      <i></i>`;
    const row = make('button', 'person', picture, name);
    row.type = 'button';
    row.setAttribute('_uid', id);
    onClick(row, () => this.onClick(display, id, invitation));
    this.updateRow(row);
    return row;
  }

  /** Sends an invitation once. After a failure, the player can tap again. */
  private onClick(display: string, id: string, invitation: Invitation): void {
    if (this.invited.has(id) || this.inviting.has(id)) return;
    const updateRows = (): void => {
      for (const row of this.$list.querySelectorAll<HTMLElement>('.person')) this.updateRow(row);
    };
    this.inviting.add(id);
    updateRows();
    this.options.onInvite(display, id, invitation, (error) => {
      this.inviting.delete(id);
      if (!error || error.status === SENT_TO_AN_OLD_GAME) this.invited.add(id);
      updateRows();
    });
  }

  private updateRow(row: HTMLElement): void {
    const id = row.getAttribute('_uid') ?? '';
    const invited = this.invited.has(id);
    row.classList.toggle('invited', invited);
    row.classList.toggle('inviting', this.inviting.has(id));
    row.ariaPressed = String(invited);
    find(row, 'i').className = invited ? 'fi-check' : 'fi-plus';
  }

  /** Enter invites the typed address or name, unless it is part of a friend's name. */
  private onEnter(): void {
    if (this.$named && !this.hasMatch()) press(this.$named);
  }

  private initFooter(): void {
    const { onAddressBook, onRandom, onPaintButton } = this.options;
    const buttons = [find(this.element, '#addressBook'), find(this.element, '#inviteRandom')] as const;
    const [toAddressBook, toAnybody] = buttons;
    onPaintButton(toAddressBook, undefined, string('buttonAddressBook'), 0, buttons.length);
    onPaintButton(toAnybody, undefined, string('buttonInviteRandom'), 1, buttons.length);
    toAddressBook.hidden = !onAddressBook;
    if (onAddressBook) onClick(toAddressBook, onAddressBook);
    onClick(toAnybody, () => {
      onRandom();
      this.destroy();
    });
  }
}
