import { isText, serverText, string } from '../../../core/strings.ts';
import { make, setContent } from '../../../platform/dom.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { Widget } from '../../../platform/widget.ts';
import { theUser } from '../../../vod/users.ts';
import { shield } from '../../../widgets/shield.ts';
import { onClick } from '../../../widgets/taps.ts';
import type { GamesId, ItemId, QuestRecord, QuestsRecord } from '../../api/records.ts';
import { showItemInfo } from '../../doors.ts';
import { fyn } from '../../fyn.ts';
import { type Item, theItem } from '../../models/items.ts';
import { clearQuestCache, theUserQuests } from '../../models/social.ts';
import { type Cost, costsOf } from '../../models/store.ts';
import { actionIcon } from '../../ui/controls/actionIcons.ts';
import { retryButton } from '../../ui/controls/buttons.ts';
import { itemImage } from '../../ui/controls/itemImage.ts';
import { smokeySimple } from '../../ui/dialogs/toast.ts';
import { confirmPrice } from '../../ui/money/confirmPrice.ts';
import { price } from '../../ui/money/price.ts';
import { onError } from '../../ui/screen/failures.ts';
import { opening } from '../../ui/screen/opening.ts';
import { sendChange } from '../../ui/screen/sendChange.ts';
import { readableSeconds } from '../../ui/words/durations.ts';

interface QuestsOptions {
  userId: GamesId;
}

const ORDER = ['easy', 'medium', 'hard'];

/** The daily quests of a farm's owner, who can skip them. */
export class Quests extends Widget<QuestsOptions> {
  protected override create(): void {
    super.create();
    this.element.classList.add('dailyQuests');
    this.listen('fyn.quests', () => this.load(), window);
    onClick(this.element, (target) => this.onTap(target));
    this.begin();
  }

  private begin(): void {
    this.say(string('labelLoading'));
    this.load();
  }

  /** Replaces the quests with a message. */
  private say(content: string | HTMLElement): void {
    setContent(this.element, make('p', 'emptyList', content));
  }

  private load(): void {
    theUserQuests.get(
      this.options.userId,
      this.whileAlive((record) => this.show(record)),
      this.whileAlive((error) => {
        onError('quests')(error);
        const isWhole = this.element.querySelector('.questWrapper') && !this.element.querySelector('[inert]');
        // The quests are missing, or a skipped one has not been replaced yet. Nothing else would load them again.
        if (!isWhole) this.say(retryButton(() => this.begin()));
      }),
    );
  }

  private show(record: QuestsRecord): void {
    const { userQuests, dailyLimitReached, numCompletedToday, timeRemaining } = record;
    if (dailyLimitReached) {
      return this.say(string('bodyNoMoreQuests', numCompletedToday, readableSeconds(timeRemaining)));
    }
    // Ignores incomplete records from the server.
    const quests = Object.entries(userQuests)
      .filter(([, quest]) => quest.reward && quest.count && quest.class)
      .toReversed()
      .toSorted(([, a], [, b]) => ORDER.indexOf(a.class) - ORDER.indexOf(b.class));
    if (!quests.length) return this.say(string('bodyEmptyList'));
    const ids = quests.flatMap(([, quest]) => [...wantedBy(quest), quest.reward.itemId]);
    theItem.all(
      [...new Set(ids)],
      this.whileAlive((items) => {
        const before = [...this.element.querySelectorAll<HTMLElement>('.questWrapper')];
        setContent(this.element, html`${quests.map(([id, quest]) => this.draw(id, quest, items, record))}`);
        // A second tap must not skip the next quest, too.
        if (before.some(({ dataset }) => dataset.qid && !(dataset.qid in userQuests))) shield();
      }),
    );
  }

  private draw(
    id: string,
    quest: QuestRecord,
    items: Item[],
    { timeUntilSkip, skipFee }: QuestsRecord,
  ): Html {
    const { action, count, reward } = quest;
    const itemOf = (wanted: ItemId | string): Item | undefined =>
      items.find(({ itemId, itemStringKey }) => itemId === wanted || itemStringKey === wanted);
    const needed = wantedBy(quest).flatMap((one) => itemOf(one) ?? []);
    const prize = itemOf(reward.itemId);
    const done = string('bodyFraction', reward.progress, count);
    const [fee] = timeUntilSkip ? costsOf(skipFee) : [];
    const own = this.options.userId === theUser.userId;
    return html`
      <article class="questWrapper ${quest.class}" data-qid="${id}">
        <header>${actionIcon(action)}<b>${string(`labelQuest_${quest.class}`)}</b><span>${done}</span></header>
        <p>${taskOf(quest, needed)}</p>
        <progress value="${reward.progress}" max="${count}" aria-label="${done}"></progress>
        <div class="qDetail">
          ${needed.map((item) => html`<button class="item" data-itemid="${item.itemId}" title="${item.itemDisplayName}">${itemImage(item)}</button>`)}
          <span class="reward">${string('labelQuestReward')} ${prize && itemImage(prize, prize.itemDisplayName)} ${string('labelMultiplyBy', reward.count)}</span>
          ${own && html`<button class="button quiet skipQuest" data-paytype="${fee?.payType}" data-amount="${fee?.amount}">${string('labelSkip')} ${fee && price(fee)}</button>`}
        </div>
      </article>`;
  }

  private onTap(target: Element): void {
    const item = target.closest<HTMLElement>('.item')?.dataset.itemid;
    const quest = target.closest<HTMLElement>('.questWrapper');
    if (item) showItemInfo(Number(item));
    else if (quest && target.closest('.skipQuest')) this.skip(quest);
  }

  /** Skips a quest. The fee is read again, because the waiting time may have ended since the quest was drawn. */
  private skip(quest: HTMLElement): void {
    const answered = opening();
    theUserQuests.get(
      this.options.userId,
      answered(
        this.whileAlive(({ timeUntilSkip, skipFee }) => {
          const [fee] = timeUntilSkip ? costsOf(skipFee) : [];
          if (!fee) return this.send(quest);
          confirmPrice(fee, () => this.send(quest, fee));
        }),
      ),
      answered(onError('quests')),
    );
  }

  private send(quest: HTMLElement, fee?: Cost): void {
    const { qid = '' } = quest.dataset;
    sendChange(Widget.on(quest), (...callbacks) => fyn.api.doSkipQuest(qid, fee?.payType, ...callbacks), {
      explainError: (error) => {
        const { timeUntilSkip } = error.data ?? {};
        if (timeUntilSkip) smokeySimple(string('bodyCantSkipQuest', readableSeconds(timeUntilSkip)));
        else onError('quests')(error);
      },
      onSuccess: ({ Misc }) => {
        // The skipped quest stays in place until the next one is loaded.
        quest.inert = true;
        if (!Misc?.userQuestsDataUpdated) clearQuestCache();
        smokeySimple(string('bodyQuestSkipped'));
      },
      onRefused: ({ Notification }) => {
        clearQuestCache();
        if (Notification) smokeySimple(string('bodyQuestFailed'));
      },
      onLostResponse: clearQuestCache,
    });
  }
}

/** Returns the items that count for a quest, or the item that represents a group of them. */
const wantedBy = ({ itemId, itemPool }: QuestRecord): (ItemId | string)[] =>
  itemId?.length ? itemId : itemPool ? [itemPool] : [];

function taskOf({ action, count, itemType }: QuestRecord, [first, ...others]: Item[]): string {
  const type = itemType && `label${itemType.charAt(0).toUpperCase()}${itemType.slice(1)}`;
  const single = first?.itemDisplayName ?? (type && isText(type) ? serverText(type) : (itemType ?? ''));
  const name = others.length ? string('bodyAndEtc', single) : single;
  if (action === 'inject') return string('bodyGrowBy', name, count);
  const task = `labelQuestTask_${action}`;
  return isText(task) ? serverText(task, count, name) : name;
}
