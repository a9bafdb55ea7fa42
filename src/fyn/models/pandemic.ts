import { now } from '../../core/clock.ts';
import { MINUTE } from '../../core/dates.ts';
import type { Fail, Ok } from '../../core/http.ts';
import { listen } from '../../platform/events.ts';
import { Cache } from '../../vod/cache.ts';
import type { Flag, GamesId, Milliseconds, Seconds } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { BUILDINGS } from '../landmarks.ts';
import { mapShortKeys, PET_FIELDS, type PlotOccupant } from './plots.ts';
import { statusFirst } from './responseCache.ts';

/** The pet of a farm, with the state of its illness. */
interface Pet extends PlotOccupant {
  actions: { research?: 1 };
  /** What players have donated for a cure. */
  donations?: { researchComplete?: Flag };
  timeRemainTillAction?: { timeLeft: Seconds };
  endsAt?: Milliseconds;
}

interface Entry {
  pandemic: Pet;
  _expire: Milliseconds;
}

const LIFE = 5 * MINUTE;
const CRD = `0_${BUILDINGS.indexOf('mood')}`;
/** Default values for fields that the service may omit. */
const PET = { itemType: 'pandemic', type: 'pandemic', icon: 'PandemicCow', itemId: 0 };

/** The pets of farms, separate from the plots on which they stand. */
class Pandemic extends Cache<Entry> {
  constructor() {
    super('pandemic', 'page');
    for (const news of ['fyn.farm', 'fyn.farmDrawn'] as const) listen(window, news, (id) => this.del(id));
  }

  /** Creates a pet from the service's record. */
  construct(record: object): Pet {
    const pet: Pet = { ...PET, actions: {}, ...mapShortKeys(record, PET_FIELDS) };
    const { donations, timeRemainTillAction: time } = pet;
    if (donations && !donations.researchComplete) pet.actions = { ...pet.actions, research: 1 };
    if (time?.timeLeft) pet.endsAt = now() + time.timeLeft * 1000;
    return pet;
  }

  /** Updates a cached pet. The entry expires together with the pet's protection from the illness. */
  update(userId: GamesId, record: object | undefined): Pet | undefined {
    const entry = this.getFromCache(userId, true);
    if (!entry || !record) return undefined;
    const pandemic = this.construct(record);
    const { ex } = pandemic.protectionItem ?? {};
    this.set(userId, { pandemic, _expire: ex ? ex * 1000 : entry._expire });
    return pandemic;
  }

  protected override fetch(userId: GamesId, success: Ok<Entry>, fail: Fail): void {
    fyn.api.getPlot(
      userId,
      CRD,
      'freehold',
      ({ Accounts }) => {
        const pet = Accounts?.[userId]?.freeholds?.[`freehold_${CRD}`]?.occupant;
        if (pet) success({ pandemic: this.construct(pet), _expire: now() + LIFE });
        else fail(404, {});
      },
      statusFirst(fail),
    );
  }
}
export const thePandemic = new Pandemic();
