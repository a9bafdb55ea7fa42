/** Compresses text, in a form that can be stored as text. */

/** Characters per call: the number of arguments is limited. */
const CHUNK = 0x8000;

export async function deflate(text: string): Promise<string> {
  const bytes = await through(new Blob([text]), new CompressionStream('deflate'));
  let binary = '';
  for (let i = 0; i < bytes.length; i += CHUNK)
    binary += String.fromCharCode(...bytes.subarray(i, i + CHUNK));
  return btoa(binary);
}

/** Rejects if the text does not come from `deflate`. */
export async function inflate(packed: string): Promise<string> {
  const bytes = Uint8Array.from(atob(packed), (character) => character.charCodeAt(0));
  return new TextDecoder().decode(await through(new Blob([bytes]), new DecompressionStream('deflate')));
}

const through = async (
  content: Blob,
  change: CompressionStream | DecompressionStream,
): Promise<Uint8Array<ArrayBuffer>> =>
  new Uint8Array(await new Response(content.stream().pipeThrough(change)).arrayBuffer());
