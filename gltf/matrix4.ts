/*
 * Builds and multiplies 4×4 matrices held as flat arrays, and turns a glTF node's placement into
 * one. In a product the right factor acts first, so a parent's matrix goes on the left and its
 * child's on the right. Each function returns a new array and leaves its arguments as they were.
 */
import type { GltfNode } from './glbJson';

/**
 * 16 numbers, column by column; 12, 13 and 14 hold the translation. As in a glTF node. Reckoned here
 * and not by three, which every panel that imports files would load with it.
 */
export type Matrix4 = readonly number[];

export const identityMatrix4 = (): number[] => [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1];

export function multiplyMatrix4(a: Matrix4, b: Matrix4): number[] {
  return identityMatrix4().map((_, entry) => {
    // `column` is where the column starts, not its number: entry 13 gives row 1 and column 12, so
    // it sums a[1]·b[12] + a[5]·b[13] + a[9]·b[14] + a[13]·b[15].
    const [row, column] = [entry % 4, entry - (entry % 4)];
    let sum = 0;
    for (let k = 0; k < 4; k++) sum += a[4 * k + row]! * b[column + k]!;
    return sum;
  });
}

/**
 * The fourth number weighs the translation: 1 moves a point once, n moves a sum of n points n
 * times.
 */
export const transformVector4 = (matrix: Matrix4, vector: readonly number[]): number[] =>
  vector.map((_, row) =>
    vector.reduce((sum, value, column) => sum + matrix[4 * column + row]! * value, 0),
  );

export const translationMatrix4 = ([x = 0, y = 0, z = 0]: readonly number[]): number[] => [
  ...identityMatrix4().slice(0, 12),
  ...[x, y, z, 1],
];

const scaleMatrix4 = ([x = 1, y = 1, z = 1]: readonly number[]): Matrix4 => [
  ...[x, 0, 0, 0],
  ...[0, y, 0, 0],
  ...[0, 0, z, 0],
  ...[0, 0, 0, 1],
];

/**
 * Expects a quaternion of length 1; nothing here normalises it.
 */
const rotationMatrix4 = ([x = 0, y = 0, z = 0, w = 1]: readonly number[]): Matrix4 => [
  ...[1 - 2 * (y * y + z * z), 2 * (x * y + z * w), 2 * (x * z - y * w), 0],
  ...[2 * (x * y - z * w), 1 - 2 * (x * x + z * z), 2 * (y * z + x * w), 0],
  ...[2 * (x * z + y * w), 2 * (y * z - x * w), 1 - 2 * (x * x + y * y), 0],
  ...[0, 0, 0, 1],
];

/** Where a node stands within its parent. */
export function nodeLocalMatrix({ matrix, translation, rotation, scale }: GltfNode): number[] {
  if (Array.isArray(matrix) && matrix.length === 16) return [...matrix];
  let local = identityMatrix4();
  // Each step multiplies from the left, so scale acts first and translation last. In another order
  // the translation would be scaled or turned as well.
  if (Array.isArray(scale)) local = multiplyMatrix4(scaleMatrix4(scale), local);
  if (Array.isArray(rotation)) local = multiplyMatrix4(rotationMatrix4(rotation), local);
  if (Array.isArray(translation)) local = multiplyMatrix4(translationMatrix4(translation), local);
  return local;
}
