import { hasPassed, now } from '../../core/clock.ts';
import { DAY, date } from '../../core/dates.ts';
import { each } from '../../core/flow.ts';
import type { Ok } from '../../core/http.ts';
import { string } from '../../core/strings.ts';
import { deflate, inflate } from '../../platform/deflate.ts';
import { raise } from '../../platform/events.ts';
import { Alert } from '../../widgets/alert.ts';
import { BaseCache, type Life } from '../cache.ts';
import { ownerOfDevice } from '../deviceOwner.ts';
import { isRecord } from '../merge.ts';
import { messageShape } from '../recordShapes.ts';
import type { MessageContent, TubeMessage } from '../records.ts';
import { listOf, number } from '../shapes.ts';
import { localStorage } from '../storage.ts';

declare module '../../platform/events.ts' {
  interface GcEvents {
    /** Letters have arrived or have been read, here or in another tab. */
    'vod.letters': undefined;
  }
}

const MAX_MESSAGES = 20;

export interface MessageList {
  _expire?: number;
  msgs: TubeMessage[];
}

/** One conversation, as shown in the list of chats. */
export interface ActiveChat {
  new: number;
  targetId: string;
  last: TubeMessage;
}

type Test = (message: TubeMessage) => boolean;

const time = ({ created }: TubeMessage): number => date(created).getTime();
const byTime = (a: TubeMessage, b: TubeMessage): number => time(a) - time(b);

/**
 * The newest messages of each key. They are never requested from the server: they arrive through the message channel.
 */
export class Messages extends BaseCache<MessageList> {
  /** True if another tab has stored a message as unread that is read here, because both tabs wrote at the same time. */
  private hasNewerState = false;

  constructor(name = 'messages', life: Life = 'session') {
    super(name, life);
  }

  /** Returns how long a message is kept, in milliseconds. */
  override expire(): number {
    return 7 * DAY;
  }

  filter(_message: TubeMessage): boolean {
    return true;
  }

  override expired(entry: MessageList | null | undefined): boolean {
    return Boolean(entry?._expire) && hasPassed(entry?._expire ?? 0);
  }

  /** Returns the live list of a key. */
  protected entry(key: string): MessageList {
    const present = this.getFromCache(key);
    if (present) return present;
    const fresh = { _expire: now() + this.expire(), msgs: [] };
    this.set(key, fresh);
    return fresh;
  }

  get(key: string, success: Ok<TubeMessage[]>): void {
    success(this.entry(key).msgs);
  }

  add(key: string, message: TubeMessage): void {
    if (!key || !this.filter(message)) return;
    const entry = this.entry(key);
    if (entry.msgs.some(({ msgId }) => msgId === message.msgId)) return;
    entry._expire = now() + this.expire();
    entry.msgs.push(message);
    // Messages may arrive out of order.
    entry.msgs.sort(byTime).splice(0, entry.msgs.length - MAX_MESSAGES);
    this.save();
  }

  put(key: string, message: TubeMessage): void {
    this._findAndModify(key, message, ({ msgs }, index) => {
      msgs[index] = message;
      this.save();
    });
  }

  /** Removes messages: the one with the same id, or all that match a test. */
  pull(key: string, which: TubeMessage | Test, callback?: (removed: TubeMessage[]) => void): void {
    const entry = this.entry(key);
    const test: Test = typeof which === 'function' ? which : ({ msgId }) => msgId === which.msgId;
    const removed = entry.msgs.filter(test);
    if (!removed.length && typeof which !== 'function') return;
    entry.msgs = entry.msgs.filter((message) => !removed.includes(message));
    this.save();
    callback?.(removed);
  }

  /** Reads stored messages, and converts their times back to dates. */
  protected override readEntry(value: unknown): MessageList | undefined {
    const entry = isRecord(value) ? value : {};
    const all = listOf(messageShape)(entry.msgs)?.filter(({ msgId }) => msgId) ?? [];
    for (const message of all) message.created = date(message.created);
    const msgs = all.filter((message) => this.isValid(message));
    return msgs.length ? { _expire: number(entry._expire), msgs } : undefined;
  }

  protected isValid(message: TubeMessage): boolean {
    return this.filter(message) && !hasPassed(time(message) + this.expire());
  }

  override catchUp(): void {
    this.hasNewerState = false;
    super.catchUp();
    if (this.hasNewerState) this.save();
  }

  /**
   * Keeps every message that either tab has received, except those that one of them has deleted. Read messages stay
   * read.
   */
  protected override mergeEntry(
    before: unknown,
    mine: MessageList | null | undefined,
    theirs: unknown,
  ): MessageList | undefined {
    const [old, other] = [this.readEntry(before)?.msgs ?? [], this.readEntry(theirs)?.msgs ?? []];
    const own = mine?.msgs ?? [];
    const contains = (list: TubeMessage[], { msgId }: TubeMessage): boolean =>
      list.some((message) => message.msgId === msgId);
    for (const message of own) {
      const twin = other.find(({ msgId }) => msgId === message.msgId);
      if (twin?._read) message._read = 1;
      else if (twin && message._read) this.hasNewerState = true;
    }
    const stays = (message: TubeMessage, elsewhere: TubeMessage[]): boolean =>
      contains(elsewhere, message) || !contains(old, message);
    const msgs = [
      ...own.filter((message) => stays(message, other)),
      ...other.filter((message) => !contains(own, message) && stays(message, own)),
    ].sort(byTime);
    return msgs.length ? { ...mine, msgs: msgs.slice(-MAX_MESSAGES) } : undefined;
  }

  protected _findAndModify(
    key: string,
    message: TubeMessage,
    callback: (entry: MessageList, index: number) => void,
  ): void {
    const entry = this.entry(key);
    const index = entry.msgs.findIndex(({ msgId }) => msgId === message.msgId);
    if (index >= 0) callback(entry, index);
  }
}
export const theMessages = new Messages().init();

/** Friend requests to the player. */
export class FRequests extends Messages {
  constructor() {
    super('frequests', 'owner');
  }

  override expire(): number {
    return DAY;
  }

  protected override entry(userId: string): MessageList {
    const entry = this._storage[userId] ?? { msgs: [] };
    this._storage[userId] = entry;
    return entry;
  }

  /** Stores a request. It replaces an earlier one from the same player, which may no longer be valid. */
  override add(userId: string, message: TubeMessage, success?: () => void, fail?: () => void): void {
    const entry = this.entry(userId);
    const others = entry.msgs.filter((request) => request.userId !== message.userId);
    const isKnown = others.length < entry.msgs.length;
    entry.msgs = [...others, message];
    this.save();
    if (isKnown) fail?.();
    else success?.();
  }

  count(userId: string, success: Ok<number>): void {
    success(this.entry(userId).msgs.length);
  }
}
export const theFRequests = new FRequests().init();

/** Messages to the player's team. */
export class GMsgs extends Messages {
  constructor() {
    super('gmsgs', 'owner');
  }
}
export const theGMsgs = new GMsgs().init();

/**
 * Conversations with other players, by player id. The server does not send a letter again once it is stored here, so
 * letters are kept while another player is signed in. There may be many of them, so they are compressed meanwhile.
 */
export class IMsgs extends Messages {
  private isNotifying = false;

  constructor() {
    super('imsgs', 'owner');
  }

  override init(): this {
    super.init();
    this.unpack().catch((error) => reportError(error));
    return this;
  }

  override changeOwner(before: string | undefined, owner: string): void {
    super.changeOwner(before, owner);
    if (before) this.pack(before).catch((error) => reportError(error));
  }

  override filter(message: TubeMessage): boolean {
    return Boolean(message.msg?.text) && !hasPassed(time(message) + this.expire());
  }

  override add(peerId: string, message: TubeMessage): void {
    // A player who has replied, here or on another device, has read the earlier letters.
    if (message._read) this.mark(peerId, (letter) => time(letter) <= time(message));
    super.add(peerId, message);
  }

  override save(): this {
    super.save();
    this.notifyListeners();
    return this;
  }

  override catchUp(): void {
    super.catchUp();
    this.notifyListeners();
  }

  /** Raises one event for all changes of the same moment. */
  private notifyListeners(): void {
    if (this.isNotifying) return;
    this.isNotifying = true;
    queueMicrotask(() => {
      this.isNotifying = false;
      raise(window, 'vod.letters');
    });
  }

  /** Returns all conversations: those with unread messages first, then the latest first. */
  actives(): ActiveChat[] {
    const chats = Object.entries(this._storage).flatMap(([targetId, entry]) => {
      const last = entry?.msgs.at(-1);
      return last ? [{ new: unreadOf(entry).length, targetId, last }] : [];
    });
    return chats.sort((a, b) => Number(b.new > 0) - Number(a.new > 0) || time(b.last) - time(a.last));
  }

  /** Returns the number of unread messages from one player, or from all. */
  count(peerId?: string): number {
    const entries = peerId === undefined ? Object.values(this._storage) : [this._storage[peerId]];
    return entries.flatMap(unreadOf).length;
  }

  /** Marks a conversation as read. This cannot be undone, as another tab would mark it again. */
  read(peerId: string): void {
    if (this.mark(peerId, () => true)) this.save();
  }

  /** Marks letters as read. Returns whether any of them was unread. */
  private mark(peerId: string, test: Test): boolean {
    const fresh = unreadOf(this._storage[peerId]).filter(test);
    for (const message of fresh) message._read = 1;
    return fresh.length > 0;
  }

  text(body: MessageContent, lookup: (key: string) => string): string {
    return body.text || lookup(body.stringId || 'errorNotSupported');
  }

  /**
   * Removes messages from all conversations, and passes them on in order of time. Handles one conversation at a time,
   * so that the page stays responsive.
   */
  pullAll(test: Test, callback: (removed: TubeMessage[]) => void): void {
    const removed: TubeMessage[] = [];
    each(
      Object.keys(this._storage),
      (peerId, next) => {
        this.pull(peerId, test, (some) => removed.push(...some));
        setTimeout(next, 1);
      },
      () => callback(removed.sort((a, b) => time(a) - time(b))),
    );
  }

  private async pack(userId: string): Promise<void> {
    const key = this.asideKey(userId);
    const left = localStorage.getText(key);
    // Browsers without compression store them as they are.
    if (!left || left === '{}' || !('CompressionStream' in window)) return;
    const packed = await deflate(left);
    // The player may have returned meanwhile, or may have left again before the earlier archive was restored.
    if (localStorage.getText(key) !== left || localStorage.getText(archiveOf(userId))) return;
    if (localStorage.setItem(archiveOf(userId), packed)) localStorage.removeItem(key);
  }

  /** Adds the player's compressed letters to those that have arrived since. */
  private async unpack(): Promise<void> {
    const archive = archiveOf(ownerOfDevice());
    const packed = localStorage.getItem(archive);
    if (!packed) return;
    const letters = await inflate(String(packed)).then(JSON.parse, () => undefined);
    if (archive !== archiveOf(ownerOfDevice()) || packed !== localStorage.getItem(archive)) return;
    if (!isRecord(letters)) {
      localStorage.removeItem(archive);
      return void Alert.start(string('titleError'), string('errorLetters'));
    }
    for (const [peerId, entry] of Object.entries(letters)) {
      const joined = this.mergeEntry({}, this._storage[peerId], entry);
      if (joined) this.set(peerId, joined);
    }
    if (this.save().lasting) localStorage.removeItem(archive);
  }
}
const archiveOf = (userId: unknown): string => `imsgs_${userId}`;
export const theIMsgs = new IMsgs().init();

/** Returns the unread messages. */
const unreadOf = (entry: MessageList | null | undefined): TubeMessage[] =>
  (entry?.msgs ?? []).filter(({ _read }) => !_read);
