import { ago } from '../../../core/ago.ts';
import { now } from '../../../core/clock.ts';
import { serverText, string } from '../../../core/strings.ts';
import { addContent, empty, make, remove } from '../../../platform/dom.ts';
import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';
import { theIMsgs } from '../../../vod/caches/messages.ts';
import type { Profile, TubeMessage } from '../../../vod/records.ts';
import { postMsg } from '../../../vod/user/messages.ts';
import { profile } from '../../../vod/user/profile.ts';
import { User } from '../../../vod/user/user.ts';
import { Alert } from '../../../widgets/alert.ts';
import { gc_button } from '../../../widgets/button.ts';
import type { PaintButton } from '../../../widgets/popup.ts';
import { gc_scroll } from '../../../widgets/scroll.ts';
import { onClick } from '../../../widgets/taps.ts';
import { gc_text } from '../../../widgets/text.ts';
import { linkOf } from '../../chats.ts';
import { reasonOf } from '../../errors.ts';
import '../../forum/texts.ts';
import { kp_portrait } from '../../portrait.ts';
import { closeBy, overGame } from '../screen.ts';
import { kp_text } from '../words/text.ts';

type Side = 'left' | 'right';

export interface ChatOptions {
  /** Id of the other player. */
  targetId: string;
  /** Shows the chat on a layer over the game. */
  fullscreen: boolean | 0 | 1;
  /** Leaves out the other player's name and the close button. */
  hideTitle: boolean | 0 | 1;
  /** Shows a photo next to each message, on the sides given for the player and for the other one. */
  portrait: boolean | 0 | 1;
  portraitMe: Side;
  portraitOther: Side;
  onPaintButton?: PaintButton;
  /** Creates the text field and styles the send button. */
  footer?: (footer: HTMLElement, text: HTMLElement, button: HTMLElement) => void;
}

/** The conversation with another player. There is only one for each player: a second widget stays empty. */
export class kp_chat<O extends ChatOptions = ChatOptions> extends Widget<O> {
  static override defaults: Omit<ChatOptions, 'targetId'> = {
    fullscreen: 1,
    hideTitle: 0,
    portrait: 0,
    portraitMe: 'right',
    portraitOther: 'left',
  };
  /** The player has closed the chat. */
  readonly closed = new Signal();
  private readonly $title = make('h2', 'title');
  private readonly $messages = make('div', 'scroller');
  private readonly $text = make('div', 'flex1');
  /** Ids of the messages that have come from the server. */
  private readonly known = new Set<string>();
  private scroller: gc_scroll | undefined;

  protected override create(): void {
    super.create();
    const { element, $title, $messages } = this;
    const { targetId, fullscreen, hideTitle } = this.options;
    if (document.querySelector(`[lid="${CSS.escape(targetId)}"]`)) return;
    element.setAttribute('lid', targetId);
    element.classList.add('lounge', 'flexBox');
    $messages.role = 'log';
    const body = make('div', 'body flex1', $messages);
    element.append(body);
    if (fullscreen) {
      element.classList.add('familyScreen');
      overGame(this, 'shade', hideTitle ? undefined : () => this.close());
    }
    if (!hideTitle) {
      const exit = make('button');
      element.prepend($title, exit);
      closeBy(this, exit, () => this.close());
    }
    this.scroller = gc_scroll.on(body, { bottom: 1, scrollbar: 1 });
    profile(
      targetId,
      this.whileAlive((partner) => this.init(partner)),
    );
  }

  close(): void {
    this.closed.publish();
    remove(this.element);
  }

  protected init({ display = string('unknown') }: Profile): void {
    const { element, $title, $text, options } = this;
    this.addPortrait(options.targetId, $title);
    $title.append(make('bdi', 'name dotdotdot', display));
    const button = make('button');
    button.id = 'buttonPost';
    onClick(button, () => this.post());
    const footer = make('footer', 'footer flexBoxH', $text, button);
    element.append(footer);
    if (options.footer) options.footer(footer, $text, button);
    else {
      const text = string('buttonPost');
      gc_text.on($text, {
        inline: 0,
        autoClose: false,
        defaultText: string('hintPost'),
        target: () => this.post(),
      });
      if (options.onPaintButton) options.onPaintButton(button, undefined, text, 0, 1);
      else gc_button.on(button, { text });
    }
    this.refresh();
  }

  /** Returns the text that the player has typed. */
  protected getPost(): string {
    return gc_text.of(this.$text)?.text().trim() ?? '';
  }

  /** Sends the typed text. It is shown at once, and returns to the text field after a failure. */
  protected post(): void {
    const text = this.getPost();
    if (!text) return;
    const field = gc_text.of(this.$text);
    const row = this.row({ msgId: '', userId: User.instance.userId, created: now(), msg: { text } });
    this.scroll();
    field?.clear().keyboard();
    postMsg(
      User.instance,
      this.options.targetId,
      text,
      ({ msgId }) => {
        // The message may already have arrived through the channel.
        if (this.known.has(msgId)) remove(row);
        this.known.add(msgId);
      },
      (status, error) => {
        remove(row);
        if (!this.getPost()) field?.text(text);
        Alert.start(string('titleError'), reasonOf({ ...error, status }));
      },
    );
  }

  /** Shows a received message, unless it is shown already. Scrolls to it, unless `noscroll` is set. */
  addPost(message: TubeMessage, noscroll = false): void {
    if (this.known.has(message.msgId)) return;
    this.known.add(message.msgId);
    this.row(message);
    if (!noscroll) this.scroll();
  }

  /** Scrolls to the latest message. */
  scroll(): void {
    this.scroller?.resize();
  }

  /** Shows all stored messages of the conversation again. */
  refresh(): void {
    empty(this.$messages);
    this.known.clear();
    theIMsgs.get(this.options.targetId, (messages) => {
      for (const message of messages) if (message.msg) this.addPost(message, true);
    });
    this.scroll();
  }

  protected renderPost({ userId = '', created, msg, system = {} }: TubeMessage, row: HTMLElement): void {
    const { portrait, portraitMe, portraitOther } = this.options;
    const mine = userId === User.instance.userId;
    const side = portrait && (mine ? portraitMe : portraitOther);
    const words = this.toText(make('bdi', 'msg', theIMsgs.text(msg ?? system, serverText)));
    const link = linkOf(msg ?? {});
    if (link) addContent(words, link);
    row.classList.add(mine ? 'me' : 'other');
    if (side === 'left') this.addPortrait(userId, row);
    row.append(make('div', 'bubble', words, make('small', 'date', ago(created))));
    if (side === 'right') this.addPortrait(userId, row);
  }

  /** Formats the text of a message. */
  protected toText(words: HTMLElement): HTMLElement {
    kp_text.on(words);
    return words;
  }

  protected addPortrait(userId: string, row: HTMLElement): void {
    const face = make('canvas');
    row.append(face);
    kp_portrait.on(face, { userId });
  }

  private row(message: TubeMessage): HTMLElement {
    const row = make('div', 'message');
    this.renderPost(message, row);
    this.$messages.append(row);
    return row;
  }
}
