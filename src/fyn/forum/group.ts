import type { Fail } from '../../core/http.ts';
import { string } from '../../core/strings.ts';
import { FORUM_COUNT } from '../../kp/forum/forums.ts';
import { kp_paging } from '../../kp/forum/paging.ts';
import { type Content, make, setContent } from '../../platform/dom.ts';
import { latest, type Wrap } from '../../platform/latest.ts';
import type { Html } from '../../platform/markup.ts';
import { forumMod } from '../../vod/user/forumMod.ts';
import { User } from '../../vod/user/user.ts';
import { onClick } from '../../widgets/taps.ts';
import { fyn } from '../fyn.ts';
import { offerVip } from '../ui/money/offers.ts';
import { onError } from '../ui/screen/failures.ts';
import { pageHead } from '../ui/screen/pageHead.ts';
import { Screen, waitPanel } from '../ui/screen/screen.ts';
import { loadErrorHandler } from './shared.ts';

export const HOME = '#/forum';

/** Base class for screens of the forums that load page by page, with a title, a list and actions. */
export abstract class kp_fyn_group<O extends object = object> extends Screen<O> {
  protected offset = 0;
  protected readonly $list = make('ul', 'forumList scrollBox');
  protected readonly $actions = make('div', 'actions');
  private readonly $name = make('h2', 'name');
  private readonly paging = kp_paging.on(make('div'));
  /** Only the page that was requested last is shown. */
  private readonly pageRequests = latest();

  protected override create(): void {
    super.create();
    this.setTitle(string('labelForum'));
    this.element.classList.add('forumPanel', 'screenColumn');
    this.paging.navigate.addListener((page) => this.refresh(page * FORUM_COUNT));
    this.$list.append(waitPanel());
    this.$actions.hidden = true;
    this.draw(...this.frame());
    this.checkModerator();
  }

  /** Loads and shows the page that begins at an offset. */
  protected abstract refresh(offset?: number): void;

  /** Whether only VIP players can write here. */
  protected abstract isVIP(): boolean;

  /** Starts to load a page, and returns the wrapper for the callbacks of its requests. */
  protected turnPage(): Wrap {
    this.$list.ariaBusy = 'true';
    const answered = this.pageRequests();
    return (callback) => this.whileAlive(answered(callback));
  }

  /** Shows a page. A different page starts at its first row. */
  protected showPage(name: Html, rows: HTMLElement[], offset: number, pages: number): void {
    const turned = offset !== this.offset;
    this.offset = offset;
    this.$list.ariaBusy = null;
    this.$actions.hidden = false;
    setContent(this.$name, name);
    setContent(this.$list, ...rows);
    this.paging.set(offset / FORUM_COUNT, pages);
    if (turned) this.$list.scrollTop = 0;
  }

  /**
   * Returns the error handler of a page, which offers to try again. If the page no longer exists, the player is led to
   * the overview.
   */
  protected onLoadError(again: () => void): Fail {
    return (status, error) => {
      this.$list.ariaBusy = null;
      this.paging.set(this.offset / FORUM_COUNT, this.paging.options.pages);
      if (status === 404) onError('Forum', () => location.replace(HOME))(status, error);
      else loadErrorHandler(again)(status, error);
    };
  }

  /** Restricts an action to VIP players if the topic does. Others are offered VIP membership. */
  protected onVip(action: () => void): () => void {
    return () => {
      if (this.isVIP() && !fyn.user.isVIP) offerVip();
      else action();
    };
  }

  protected addAction(content: Content, action: () => void, kind = ''): void {
    const button = make('button', `button ${kind}`, content);
    onClick(button, action);
    this.$actions.append(button);
  }

  private frame(): HTMLElement[] {
    const footer = make('div', 'forumFooter', this.paging.element, this.$actions);
    return [pageHead(HOME, this.$name), this.$list, footer];
  }

  /** Checks whether the player is a moderator, because that may have changed. */
  private checkModerator(): void {
    const user = User.instance;
    const update = (answer: boolean): void => {
      if (user.isMod === Boolean(answer)) return;
      user.isMod = Boolean(answer);
      // A page that is still loading is going to be drawn correctly anyway.
      if (!this.$list.ariaBusy) this.refresh();
    };
    forumMod(user, this.whileAlive(update), () => {});
  }
}
