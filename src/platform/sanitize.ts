import { safeUrl } from './address.ts';
import { type Html, html, type Piece, trusted } from './markup.ts';

/** Tags that only format text. */
const FORMATTING_TAGS = new Set(['b', 'strong', 'i', 'em', 'u', 'p', 'ul', 'ol', 'li', 'h1', 'h2', 'h3']);

/** Decodes the character references in a name from outside, such as "Witch&#39;s". */
export const html2text = (text: string): string =>
  text.includes('&#') ? (new DOMParser().parseFromString(text, 'text/html').body.textContent ?? text) : text;

/** Sanitizes HTML from outside, such as a letter or terms. Only text, formatting and safe links remain. */
export function sanitizeHtml(markup: string): Html {
  const { body } = new DOMParser().parseFromString(markup, 'text/html');
  return html`${inside(body)}`;
}

const inside = (element: Element): Piece => [...element.childNodes].map(piece);

function piece(node: Node): Piece {
  if (node instanceof Text) return node.data;
  if (!(node instanceof Element) || node.matches('script, style, template')) return '';
  const tag = node.localName;
  if (tag === 'br') return html`<br>`;
  const address = tag === 'a' && safeUrl(node.getAttribute('href') ?? undefined);
  if (address) return html`<a href="${address}" target="_blank" rel="noopener">${inside(node)}</a>`;
  return FORMATTING_TAGS.has(tag) ? [trusted(`<${tag}>`), inside(node), trusted(`</${tag}>`)] : inside(node);
}
