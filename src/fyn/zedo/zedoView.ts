/*
 * Runs the barn's screen. It loads the inventory, draws the frame and the shelves the first time,
 * and afterwards only updates the shelves, the counter and the number of places. Events about the
 * barn trigger another load, while a change of the filter redraws from the inventory already
 * known. If the first load is slow, the cached barn fills the gap until the answer replaces it.
 */
import { retryWhenOnline } from '../../core/connection.ts';
import { string } from '../../core/strings.ts';
import { partOf, partsOf } from '../../platform/dom.ts';
import { onClick } from '../../widgets/taps.ts';
import { showTutorial } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { type Barn, type Stack, theInventory } from '../models/inventory.ts';
import { setPictureVariables } from '../pictures.ts';
import { fyn_store } from '../ui/controls/itemGrid.ts';
import { insertScrollerTag } from '../ui/screen/ads.ts';
import { apiError } from '../ui/screen/failures.ts';
import { mainArea, Screen } from '../ui/screen/screen.ts';
import { chooseStacks } from './batch.ts';
import { FILTERS, type Filter } from './filters.ts';
import { showRecall } from './recall.ts';
import { sellStack } from './sell.ts';
import { showStack } from './stackDetail.ts';
import { showUpgrades } from './upgrades.ts';
import './texts.ts';
import { fill, zedo } from './zedo.html.ts';

const Shelves = fyn_store<Stack>;
/** Up to this number of stacks, larger pictures still fit on a phone's screen. */
const FEW = 12;
/** Milliseconds. After this time, the visible shelves are drawn. */
const FILLED = 300;
/** Milliseconds. If the barn takes longer to load, the cached one is shown meanwhile. */
const CACHED_BARN_DELAY = 1000;

/** The player's barn: the stacks on their shelves, and how much space is left. */
class ZedoView extends Screen {
  /**
   * Undefined until a barn has been drawn. This also decides between opening and updating, and
   * between waiting for the connection and showing an error.
   */
  private shelves: fyn_store<Stack> | undefined;
  /**
   * Kept outside the shelves, so the selection survives every reload.
   */
  private filter: Filter = FILTERS.all;
  private readonly again = this.whileAlive(() => this.load());

  protected override create(): void {
    super.create();
    this.setTitle(string('labelMyZedo'));
    // Sales and upgrades change the inventory elsewhere; this event is how the screen learns of
    // it.
    this.listen('fyn.barn', () => this.load(), window);
    // The setting passes through Number first, because the text "0" would otherwise count as true.
    // If it cannot be read, the shelves keep their normal size.
    fyn.api.getUserSettings(
      this.whileAlive(({ enableOldZedoView }) =>
        this.element.classList.toggle('largeShelves', Boolean(Number(enableOldZedoView))),
      ),
      () => {},
    );
    setPictureVariables(this.element, 'barn_lamp', 'barn_straw');
    this.load();
    this.later(() => {
      const known = theInventory.mine();
      // Skipped if the real answer was faster, so an older barn never replaces a newer one here.
      if (known && !this.shelves) this.show(known);
    }, CACHED_BARN_DELAY);
  }

  private load(): void {
    theInventory.get(
      this.whileAlive((barn) => this.show(barn)),
      this.whileAlive((error) => {
        // The stacks stay visible until the connection is back.
        if (this.shelves && error.unreachable) retryWhenOnline(this.again);
        else apiError(error, this.again);
      }),
    );
  }

  private show(barn: Barn): void {
    if (!this.shelves) return this.open(barn);
    partOf(this.element, 'detail', HTMLElement).textContent = fill(barn);
    // Set before the update, so that the shelves are drawn with the new number of places after an
    // upgrade.
    this.shelves.options.places = barn.maxSize;
    this.shelves.update(this.choices(barn));
  }

  private open(barn: Barn): void {
    // Decided once, on opening: 12 stacks get the larger pictures and 13 do not. Later sales leave
    // the layout alone.
    this.element.classList.toggle('fewThings', barn.stacks.length <= FEW);
    // The markup has to be in place before its parts can be looked up.
    this.draw(zedo(barn));
    const { shelves, select, recall, zedoStatus } = partsOf(
      this.element,
      'shelves',
      'select',
      'recall',
      'zedoStatus',
    );
    const filters = partOf(this.element, 'filters', HTMLSelectElement);
    this.shelves = Shelves.on(shelves, {
      choices: this.choices(barn),
      places: barn.maxSize,
      empty: string('labelVacant'),
      onHold: sellStack,
    });
    this.later(() => insertScrollerTag('barn', shelves, 'item'), FILLED);
    showTutorial(FILLED);
    // The entries on the shelves lack some details, so the page uses the original stack.
    this.shelves.open.addListener(({ id }) => {
      const stack = theInventory.mine()?.stacks.find((one) => one.id === id);
      // The stack may have left the inventory since the shelves were drawn.
      if (stack) showStack(stack);
    });
    onClick(select, chooseStacks);
    onClick(recall, showRecall);
    onClick(zedoStatus, showUpgrades);
    this.listenNative(filters, 'change', () => {
      // The index matches the order in which the template lists the filters. If nothing is
      // selected, it is -1, and the filter for everything applies.
      this.filter = Object.values<Filter>(FILTERS)[filters.selectedIndex] ?? FILTERS.all;
      const known = theInventory.mine();
      if (known) this.show(known);
    });
  }

  private choices({ stacks }: Barn): Stack[] {
    // Makes copies, so the inventory itself stays unchanged. Stacks that the filter rejects are
    // dimmed instead of removed, which keeps the others in their places.
    return stacks.map((stack) => ({
      ...stack,
      mark: stack.isPublic ? string('labelPublic') : undefined,
      foodAmount: undefined,
      dimmed: !this.filter.keeps(stack),
    }));
  }
}

export const showZedo = (): void => void ZedoView.on(mainArea());
