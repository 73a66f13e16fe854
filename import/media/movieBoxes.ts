interface MovieBox {
  readonly type: string;
  readonly start: number;
  /** Beyond the file's size when the file ends too early. */
  readonly end: number;
}

/** The parts that a QuickTime or MP4 file consists of; none of any other file. */
export async function* movieBoxes(file: Blob): AsyncGenerator<MovieBox> {
  for (let start = 0; start + 16 <= file.size; ) {
    const head = new DataView(await file.slice(start, start + 16).arrayBuffer());
    const short = head.getUint32(0);
    const length = short === 1 ? Number(head.getBigUint64(8)) : short || file.size - start;
    const type = await readText(file, start + 4, start + 8);
    if (length < 8 || !/^[\w ]{4}$/.test(type)) return;
    yield { type, start, end: start + length };
    start += length;
  }
}

export const readText = async (file: Blob, start: number, end: number) =>
  new TextDecoder('latin1').decode(await file.slice(start, end).arrayBuffer());
