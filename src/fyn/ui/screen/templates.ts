import type { Html } from '../../../platform/markup.ts';

/**
 * Markup by its name, for callers to whom the name is data. A room adds its templates beside their code:
 *
 *     declare module './templates.ts' {
 *       interface Templates { chatItem: typeof chatItem }
 *     }
 *     templates.chatItem = chatItem;
 */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the rooms
export interface Templates {}

type Template = (context: never) => Html;

export const templates: Partial<Templates> = Object.create(null);

export function getTemplate<K extends keyof Templates>(name: K): Templates[K] | undefined;
export function getTemplate(name: string): Template | undefined;
export function getTemplate(name: string): Template | undefined {
  return (templates as Record<string, Template | undefined>)[name];
}
