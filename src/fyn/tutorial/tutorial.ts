import { now } from '../../core/clock.ts';
import { theCrons } from '../../core/cron.ts';
import { DAY, date, toAge } from '../../core/dates.ts';
import { listen } from '../../platform/events.ts';
import { theDisplays } from '../../vod/caches/profiles.ts';
import { theUser } from '../../vod/users.ts';
import { Alert } from '../../widgets/alert.ts';
import { hasDialog } from '../../widgets/onTop.ts';
import { CONFIG } from '../config.ts';
import { auditEmail, inviteContacts, showInvites } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { withPictures } from '../pictures.ts';
import { getStaticVars, setStaticVar } from '../ui/screen/deviceSettings.ts';
import { classic } from './classic.ts';
import { isHinting, showHint } from './hint.ts';
import { showIntro } from './intro.ts';
import { hasAddressBook, isHome, MAIN } from './sights.ts';
import { leadsTo, type Offer, type Step, type Tour } from './steps.ts';
import { tutorialME } from './tutorialME.ts';
import { showWelcome } from './welcome.ts';

const LATER = 500;
/** By then, most of what a tap has begun is on the screen. */
const AFTER_TAP = 1500;
const AFTER_CHANGE = 1000;
/** A screen that comes slowly, or a dialog that is closed with a key, asks for nothing. */
const WATCH = 1000;
const ADULT = 18;
/** They lead to the list of strangers. */
const TO_STRANGERS: Step[] = ['ShowOnlineUsers', 'ShowOnlineUsers2', 'FindNewFriends'];
/** They are about who is in it. */
const STRANGERS: Step[] = ['ShowOnlineUsers3', 'ShowOnlineUsers4'];
/** So many hints remind a guest that an account may be theirs. */
const REMINDERS = 3;

/** Leads a newcomer one step at a time: whatever has changed on the screen asks for the next one. */
class Tutorial {
  private readonly steps = new Set<Step>();
  /** Those of them that the player did not care for. */
  private readonly declined = new Set<Step>();
  /** Comes next, wherever the player is. */
  private chained: Offer | undefined;
  /** The player has seen the address book: once a visit is enough. */
  private invited = false;
  /** Who of this device does not want to give a name. */
  private nameless = '';
  /** Whom the game has asked for an address. */
  private readonly asked = new Set<string>();
  /** The steps with which a guest was reminded: a hint may come again after another dialog. */
  private readonly reminders = new Set<Step>();
  /** Who says how old they are on the way may be led further. */
  private knewAge = false;
  private readonly tour: Tour;

  constructor(tour: Tour) {
    this.tour = tour;
    getStaticVars(({ tutor, declined, nameless = '' }) => {
      this.nameless = nameless;
      for (const step of this.read(tutor)) this.steps.add(step);
      for (const step of this.read(declined)) this.declined.add(step);
    });
    this.takeUp();
    // Whatever the player does may be what another step waits for, or the step itself.
    document.addEventListener('gc.drag.click', this.onTap, true);
    for (const news of ['fyn.plot', 'fyn.barn'] as const) {
      listen(window, news, () => isNewcomer() && showTutorial(AFTER_CHANGE));
    }
    listen(window, 'fyn.farmDrawn', () => this.sizeFarm());
  }

  completed = (step: Step): boolean => {
    if (step === 'Welcome') return this.steps.has(step) && (hasName() || this.nameless === theUser.userId);
    if (step === 'Invite' && this.invited) return true;
    return this.steps.has(step) || !mayBeLed(step);
  };

  /**
   * Who left halfway, such as between a ripe plot and its harvest, is led there again, but never to where they may not go:
   * who has not wanted to say how old they are would be asked at every start.
   */
  private takeUp(): void {
    const { steps } = this.tour;
    const isOpen = (step: Step): boolean => {
      const next = !this.declined.has(step) && leadsTo(step, steps);
      return (!this.steps.has(step) && mayBeLed(step)) || Boolean(next && isOpen(next));
    };
    for (const step of steps.filter(isOpen)) this.steps.delete(step);
  }

  /** Remembers that a step is done, also after a reload. */
  set(step: Step): void {
    this.steps.add(step);
    this.keep();
  }

  /** Begins anew, with every step still to be done. */
  reset(): void {
    this.steps.clear();
    this.declined.clear();
    this.keep();
  }

  private keep(): void {
    setStaticVar('tutor', this.write(this.steps));
    setStaticVar('declined', this.write(this.declined));
  }

  private write(steps: Set<Step>): string {
    return this.tour.steps.flatMap((one, id) => (steps.has(one) ? [id] : [])).join(',');
  }

  private read(ids = ''): Step[] {
    return ids.split(',').flatMap((id) => (id && this.tour.steps[Number(id)]) || []);
  }

  next(): void {
    this.sizeFarm();
    if (isNewcomer()) showTutorial(WATCH);
    // What an alert says goes before, such as that the player has been signed out.
    if (isHinting() || Alert.$alert) return;
    if (!isNewcomer()) return void this.askForAddress();
    const { chained } = this;
    // What is about the game as a whole waits until the player has answered a dialog.
    if (chained && !(chained.anchor === MAIN && hasDialog())) {
      this.chained = undefined;
      if (!this.completed(chained.step)) return this.show(chained);
    }
    if (isHome() && !this.completed('Intro')) {
      if (!hasDialog()) showIntro(Boolean(this.tour.points), () => this.end('Intro'));
      return;
    }
    const knowsAge = myAge() !== undefined;
    if (knowsAge && !this.knewAge) this.takeUp();
    this.knewAge = knowsAge;
    const offer = this.tour.find(this.completed);
    const isAsked =
      offer?.step !== 'Welcome' && this.steps.has(this.tour.knowsOthers) && this.askForAddress();
    if (offer && !isAsked) this.show(offer);
  }

  private show(offer: Offer): void {
    if (offer.step === 'Welcome') return showWelcome(Boolean(this.tour.points), () => this.welcomed());
    const { points } = this.tour;
    const isReminder = (): boolean => isGuest() && this.reminders.add(offer.step).size <= REMINDERS;
    showHint({ offer, points, isReminder, signOut: () => this.reminders.clear() }, (how) => {
      if (how === 'declined') this.declined.add(offer.step);
      if (offer.step !== 'Invite' || how !== 'followed') return this.finish(offer.step);
      // In the phone app, it is done when somebody has been invited.
      this.invited = true;
      if (hasAddressBook()) return void inviteContacts();
      this.set('Invite');
      showInvites();
    });
  }

  /** Who is quicker than the hints need not hear of what they have done. */
  private readonly onTap = ({ target }: Event): void => {
    if (!isNewcomer()) return;
    showTutorial(AFTER_TAP);
    if (isHinting() || !(target instanceof Element) || !this.completed('Intro')) return;
    const { step, anchor, calm } = this.tour.find(this.completed) ?? {};
    if (step && anchor && !calm && step !== 'Welcome' && target.closest(anchor)) this.finish(step);
  };

  private finish(step: Step): void {
    this.chained = this.tour.next[step];
    this.end(step);
  }

  private end(step: Step): void {
    this.set(step);
    showTutorial(LATER);
  }

  private welcomed(): void {
    this.nameless = hasName() ? '' : theUser.userId;
    setStaticVar('nameless', this.nameless);
    this.end('Welcome');
  }

  private sizeFarm(): void {
    const isSmall = isHome() && isNewcomer() && this.tour.isSmall?.(this.completed);
    document.body.classList.toggle('smallFarm', Boolean(isSmall));
  }

  /** Without one that is confirmed, a farm can be lost. Once a visit is enough, for who would rather play. */
  private askForAddress(): boolean {
    const { userId, hasConfirmedEmail } = theUser;
    if (!userId || hasConfirmedEmail || this.asked.has(userId) || !isHome() || hasDialog()) return false;
    this.asked.add(userId);
    auditEmail();
    return true;
  }
}

let theTutorial: Tutorial | undefined;

/** There is one at a time. That of the portal waits for its pictures. */
function withTutorial(callback: (tutorial: Tutorial) => void): void {
  const begin = (): void => {
    theTutorial ??= new Tutorial(CONFIG.me ? tutorialME : classic);
    callback(theTutorial);
  };
  if (theTutorial || !CONFIG.me) begin();
  else withPictures('tutorialMe', begin);
}

/** Accounts of the last seven days, and whoever asks for it in the page's address. */
function isNewcomer(): boolean {
  const { userId, created } = theUser.get();
  if (!userId) return false;
  const asked = fyn.theGame?.url.query.tutor;
  return asked === '1' || asked === true || date(created).getTime() + 7 * DAY > now();
}

/** Who plays without an account has only this device. */
function isGuest(): boolean {
  const { deviceId, facebookId, email } = theUser.get();
  return Boolean(deviceId && !facebookId && !email);
}

const myDisplay = () => theDisplays.getFromCache(theUser.userId, true);

const myAge = (): number | undefined => toAge(myDisplay()?.birthday);

/** Before the service has said who the player is, nobody is called nameless. */
const hasName = (): boolean => !myDisplay()?._empty;

/** The list of strangers asks whoever has not said how old they are, and the young do not get it. */
function mayBeLed(step: Step): boolean {
  const age = myAge();
  const isAdult = age !== undefined && age >= ADULT;
  if (STRANGERS.includes(step)) return isAdult;
  return isAdult || age === undefined || !TO_STRANGERS.includes(step);
}

/** Remembers a step that the player has done without being led. */
export const finishTutorialStep = (step: Step): void => withTutorial((tutorial) => tutorial.set(step));

/** Lets the player do all steps once more. */
export const resetTutorial = (): void => withTutorial((tutorial) => tutorial.reset());

/** Shows the next step of the tutorial, when one is due. */
export function showTutorial(delay = 0): void {
  if (fyn.theGame?.url.query.rewardedVideo !== undefined) return;
  theCrons.stop('tutorial');
  theCrons.once('tutorial', () => withTutorial((tutorial) => tutorial.next()), delay);
}
