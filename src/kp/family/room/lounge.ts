import { string } from '../../../core/strings.ts';
import { empty, make, remove, setContent } from '../../../platform/dom.ts';
import { imageAt } from '../../../platform/images.ts';
import type { Html } from '../../../platform/markup.ts';
import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';
import { photo, profile } from '../../../vod/user/profile.ts';
import { User } from '../../../vod/user/user.ts';
import { gc_button } from '../../../widgets/button.ts';
import { gc_scroll } from '../../../widgets/scroll.ts';
import { onClick } from '../../../widgets/taps.ts';
import { gc_text, type TextOptions } from '../../../widgets/text.ts';
import '../../forum/texts.ts';
import { find } from '../screen.ts';
import { kp_text } from '../words/text.ts';
import type { kp_players } from './players.ts';
import { lounge } from './room.html.ts';

export interface LoungeOptions {
  /** Text after a player's name. */
  postfixName: string;
  /** The room's seats. Each line gets the colour of its player's seat. */
  $players?: kp_players;
  onPaintButton: (button: HTMLElement) => void;
  /** Creates the text field. */
  onPaintEdit: (text: HTMLElement, settings: Partial<TextOptions>) => void;
}

const MAX_LINES = 40;
/** Pixels. */
const PHOTO_SIZE = 32;

/** The chat of a game. It does not show the player's own text by itself: the game passes every line to `post`. */
export class kp_lounge<O extends LoungeOptions = LoungeOptions> extends Widget<O> {
  static override defaults = {
    postfixName: '',
    onPaintButton: (button: HTMLElement): void => void gc_button.on(button),
    onPaintEdit: (text: HTMLElement, settings: Partial<TextOptions>): void => void gc_text.on(text, settings),
  };
  /** The player has sent a text. */
  readonly posted = new Signal<string>();
  private $msgs!: HTMLElement;
  private scroller!: gc_scroll;
  private posts = 0;

  protected override create(): void {
    super.create();
    const { element, options } = this;
    element.classList.add('kp_lounge', 'flexBox');
    if (!element.childElementCount) setContent(element, lounge());
    this.$msgs = find(element, '#kp_chatMsgs');
    this.scroller = gc_scroll.on(find(element, '#kp_chatScroll'), { bottom: 1 });
    const send = find(element, '#kp_chatPost');
    options.onPaintEdit(find(element, '#kp_chatText'), {
      inline: 0,
      autoClose: false,
      defaultText: string('hintPost'),
      target: () => this.send(),
    });
    options.onPaintButton(send);
    onClick(send, () => this.send());
    this.post(undefined, string('msgWelcomeGame'));
  }

  /** The text field. */
  get $textbox(): HTMLInputElement | null {
    return find(this.element, '#kp_chatText').querySelector('input');
  }

  clear(): void {
    empty(this.$msgs);
  }

  /** Shows a line from a player, or from the game itself if there is no id. `markup` replaces the text. */
  post(posterId: string | undefined, text: string, markup?: Html): void {
    if (!text && !markup) return;
    const { $players, postfixName } = this.options;
    const ownClass = posterId === User.instance.userId ? 'me' : '';
    const post = make('div', `kp_post ${posterId ? ownClass : 'system'}`);
    post.classList.toggle('alt', this.posts > 0 && this.posts % 2 === 0);
    this.posts++;
    if (markup) post.append(make('div', '', markup));
    else {
      const words = make('bdi', 'text', text);
      post.append(words);
      kp_text.on(words);
    }
    if (posterId) {
      const seat = $players?.$player(posterId)?.id;
      if (seat) post.classList.add(seat);
      profile(
        posterId,
        this.whileAlive((person) => {
          const face = imageAt(photo(User.instance, person, PHOTO_SIZE, PHOTO_SIZE));
          const name = make('bdi', 'poster', person.display ?? string('unknown'));
          post.prepend(face, name, `${postfixName} `);
        }),
      );
    }
    this.$msgs.append(post);
    for (const old of [...this.$msgs.children].slice(0, -MAX_LINES)) remove(old);
    // Lines from others do not scroll the chat, so that the player can read older ones.
    if (ownClass) this.scroll();
  }

  /** Scrolls to the latest line. */
  scroll(): void {
    this.scroller.resize();
  }

  private send(): void {
    const field = this.$textbox;
    if (field?.value) this.posted.publish(field.value);
    if (field) field.value = '';
    field?.focus();
  }
}
