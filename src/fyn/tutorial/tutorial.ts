import { now } from '../../core/clock.ts';
import { theCrons } from '../../core/cron.ts';
import { DAY, date, toAge } from '../../core/dates.ts';
import { listen } from '../../platform/events.ts';
import { theDisplays } from '../../vod/caches/profiles.ts';
import { theUser } from '../../vod/users.ts';
import { Alert } from '../../widgets/alert.ts';
import { hasDialog } from '../../widgets/layerStack.ts';
import { CONFIG } from '../config.ts';
import { auditEmail, inviteContacts, showInvites } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { withPictures } from '../pictures.ts';
import { getStaticVars, setStaticVar } from '../ui/screen/deviceSettings.ts';
import { classic } from './classic.ts';
import { hasAddressBook, isHome, MAIN } from './conditions.ts';
import { isHinting, showHint } from './hint.ts';
import { showIntro } from './intro.ts';
import { type DueStep, leadsTo, type Step, type Tour } from './steps.ts';
import { tutorialME } from './tutorialME.ts';
import { showWelcome } from './welcome.ts';

const LATER = 500;
/** Milliseconds. After this time, the result of a tap is usually visible. */
const AFTER_TAP = 1500;
const AFTER_CHANGE = 1000;
/**
 * Milliseconds between regular checks, which cover changes without an event: a slow screen, or a dialog that is closed
 * by a key.
 */
const WATCH = 1000;
const ADULT = 18;
/** Steps that lead to the list of strangers. */
const TO_STRANGERS: Step[] = ['ShowOnlineUsers', 'ShowOnlineUsers2', 'FindNewFriends'];
/** Steps about the players in that list. */
const STRANGERS: Step[] = ['ShowOnlineUsers3', 'ShowOnlineUsers4'];
/** Number of steps that remind a guest that they may have an account. */
const REMINDERS = 3;

/**
 * Leads a new player through the game one step at a time. Every change on the screen triggers a search for the next
 * step.
 */
class Tutorial {
  private readonly steps = new Set<Step>();
  /** Completed steps that the player has skipped. */
  private readonly declined = new Set<Step>();
  /** The step to show next, on any screen. */
  private chained: DueStep | undefined;
  /** The player has opened the invitations, which is enough for this visit. */
  private invited = false;
  /** Id of the player who does not want to enter a name on this device. */
  private nameless = '';
  /** Ids of the players who have been asked for an email address. */
  private readonly asked = new Set<string>();
  /** Steps that have reminded a guest. A hint may appear again after another dialog, and is counted once. */
  private readonly reminders = new Set<Step>();
  /** False until the player has entered their age, which may make more steps available. */
  private knewAge = false;
  private readonly tour: Tour;

  constructor(tour: Tour) {
    this.tour = tour;
    getStaticVars(({ tutor, declined, nameless = '' }) => {
      this.nameless = nameless;
      for (const step of this.read(tutor)) this.steps.add(step);
      for (const step of this.read(declined)) this.declined.add(step);
    });
    this.reopenSteps();
    // Any tap may complete a step or make another one available.
    document.addEventListener('gc.drag.click', this.onTap, true);
    for (const event of ['fyn.plot', 'fyn.barn'] as const) {
      listen(window, event, () => isNewcomer() && showTutorial(AFTER_CHANGE));
    }
    listen(window, 'fyn.farmDrawn', () => this.sizeFarm());
  }

  completed = (step: Step): boolean => {
    if (step === 'Welcome') return this.steps.has(step) && (hasName() || this.nameless === theUser.userId);
    if (step === 'Invite' && this.invited) return true;
    return this.steps.has(step) || !isAllowed(step);
  };

  /**
   * Reopens steps without their follow-up, for example a tap on a ripe plot that was not harvested. Steps that the
   * player may not do stay closed: a player who refuses to enter their age would be asked at every start.
   */
  private reopenSteps(): void {
    const { steps } = this.tour;
    const isOpen = (step: Step): boolean => {
      const next = !this.declined.has(step) && leadsTo(step, steps);
      return (!this.steps.has(step) && isAllowed(step)) || Boolean(next && isOpen(next));
    };
    for (const step of steps.filter(isOpen)) this.steps.delete(step);
  }

  /** Remembers that a step is done, also after a reload. */
  set(step: Step): void {
    this.steps.add(step);
    this.save();
  }

  reset(): void {
    this.steps.clear();
    this.declined.clear();
    this.save();
  }

  private save(): void {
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
    // Alerts have priority, for example if the player has been signed out.
    if (isHinting() || Alert.$alert) return;
    if (!isNewcomer()) return void this.askForAddress();
    const { chained } = this;
    // A hint about the whole game waits until no dialog is open.
    if (chained && !(chained.anchor === MAIN && hasDialog())) {
      this.chained = undefined;
      if (!this.completed(chained.step)) return this.show(chained);
    }
    if (isHome() && !this.completed('Intro')) {
      if (!hasDialog()) showIntro(Boolean(this.tour.points), () => this.end('Intro'));
      return;
    }
    const knowsAge = myAge() !== undefined;
    if (knowsAge && !this.knewAge) this.reopenSteps();
    this.knewAge = knowsAge;
    const offer = this.tour.find(this.completed);
    const isAsked =
      offer?.step !== 'Welcome' && this.steps.has(this.tour.askEmailAfter) && this.askForAddress();
    if (offer && !isAsked) this.show(offer);
  }

  private show(offer: DueStep): void {
    if (offer.step === 'Welcome') return showWelcome(Boolean(this.tour.points), () => this.welcomed());
    const { points } = this.tour;
    const isReminder = (): boolean => isGuest() && this.reminders.add(offer.step).size <= REMINDERS;
    showHint({ offer, points, isReminder, signOut: () => this.reminders.clear() }, (how) => {
      if (how === 'declined') this.declined.add(offer.step);
      if (offer.step !== 'Invite' || how !== 'followed') return this.finish(offer.step);
      // In the phone app, this step is done when the player has invited somebody.
      this.invited = true;
      if (hasAddressBook()) return void inviteContacts();
      this.set('Invite');
      showInvites();
    });
  }

  /** Completes a step if the player has done it before the hint appeared. */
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

  /** Asks for an email address, once per visit. Without a confirmed one, a farm can be lost. */
  private askForAddress(): boolean {
    const { userId, hasConfirmedEmail } = theUser;
    if (!userId || hasConfirmedEmail || this.asked.has(userId) || !isHome() || hasDialog()) return false;
    this.asked.add(userId);
    auditEmail();
    return true;
  }
}

let theTutorial: Tutorial | undefined;

/** Creates the tutorial on the first call. The one for the portal loads its pictures first. */
function withTutorial(callback: (tutorial: Tutorial) => void): void {
  const begin = (): void => {
    theTutorial ??= new Tutorial(CONFIG.me ? tutorialME : classic);
    callback(theTutorial);
  };
  if (theTutorial || !CONFIG.me) begin();
  else withPictures('tutorialMe', begin);
}

/** True for accounts of the last seven days, and if the page's address asks for the tutorial. */
function isNewcomer(): boolean {
  const { userId, created } = theUser.get();
  if (!userId) return false;
  const asked = fyn.theGame?.url.query.tutor;
  return asked === '1' || asked === true || date(created).getTime() + 7 * DAY > now();
}

/** Guests have no account, so their farm is tied to this device. */
function isGuest(): boolean {
  const { deviceId, facebookId, email } = theUser.get();
  return Boolean(deviceId && !facebookId && !email);
}

const myDisplay = () => theDisplays.getFromCache(theUser.userId, true);

const myAge = (): number | undefined => toAge(myDisplay()?.birthday);

/** Also true until the profile has loaded, so that a player with a name is not asked for one. */
const hasName = (): boolean => !myDisplay()?._empty;

/** The list of strangers asks for the player's age, and is not available to minors. */
function isAllowed(step: Step): boolean {
  const age = myAge();
  const isAdult = age !== undefined && age >= ADULT;
  if (STRANGERS.includes(step)) return isAdult;
  return isAdult || age === undefined || !TO_STRANGERS.includes(step);
}

/** Marks a step as done that the player has done without a hint. */
export const finishTutorialStep = (step: Step): void => withTutorial((tutorial) => tutorial.set(step));

/** Lets the player repeat all steps. */
export const resetTutorial = (): void => withTutorial((tutorial) => tutorial.reset());

/** Shows the next step of the tutorial, when one is due. */
export function showTutorial(delay = 0): void {
  if (fyn.theGame?.url.query.rewardedVideo !== undefined) return;
  theCrons.stop('tutorial');
  theCrons.once('tutorial', () => withTutorial((tutorial) => tutorial.next()), delay);
}
