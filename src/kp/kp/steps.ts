import { Core } from '../../core/core.ts';
import { each_a, type Next } from '../../core/flow.ts';
import type { ApiError } from '../../core/http.ts';
import { Utils } from '../../core/language.ts';
import { readCookie } from '../../platform/cookies.ts';
import { resources } from '../../platform/images.ts';
import { http } from '../../vod/http.ts';
import type { CarrierConfig } from '../../vod/records.ts';
import { queryIcode } from '../../vod/user/messages.ts';
import { profile } from '../../vod/user/profile.ts';
import { theUser } from '../../vod/users.ts';
import { cannotLoad } from '../resourceLoader.ts';
import type { User } from '../user.ts';
import { GameData } from './gameData.ts';

declare global {
  interface Window {
    /** The current step of the start. Helps to find out where a start has stalled. */
    g_step?: string;
  }
}

/** Finds the language: the one chosen on this device, else that of the carrier, the player's profile or the browser. */
export function findLanguage(
  user: User,
  { languageId }: CarrierConfig,
  callback: (language: string) => void,
): void {
  if (readCookie('lang')) return callback(Utils.languageId());
  if (languageId || !user.loggedIn()) return callback(languageId ?? Utils.languageId());
  profile(user.userId, (mine) => callback(Utils.languageId(mine.languageId ?? Utils.languageId())));
}

/** Requests all data in parallel. */
export function loadAll(user: User, data: GameData[], next: Next): void {
  each_a(
    data,
    (one, done) => {
      if (!(one instanceof GameData)) throw new Error('_data must return a list of GameData');
      one.get(
        user,
        () => done(),
        (status) => done({ status }),
      );
    },
    (error) => next(error as ApiError | undefined),
  );
}

/** Loads page templates, given as file names by key. */
export function loadTemplates(templates: Record<string, string>, next: Next): void {
  each_a(
    Object.entries(templates),
    ([key, file], done) => {
      const keep = (content: string): void => {
        resources.templates[key] = content;
        done();
      };
      const url = `/gc/kp/static/templates/${file}?seed=${Core.revision()}`;
      http.fetch(url, {}, keep, (_, { msg }) => done({ msg: cannotLoad(file), detail: msg }));
    },
    (error) => next(error as ApiError | undefined),
  );
}

/** Signs in the recipient of an invitation. Does nothing if it has expired or has no recipient. */
export function redeem(user: User, icode: string, done: () => void): void {
  const found = (invitation: { user?: { apiKey?: string } } | undefined): void => {
    if (!invitation?.user?.apiKey) return done();
    theUser.me(
      invitation.user.apiKey,
      (invited) => {
        user.signedIn(invited);
        done();
      },
      done,
    );
  };
  queryIcode(user, icode, found, done);
}
