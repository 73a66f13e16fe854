/*
 * Checks how the wordings of several drivers become findings: severity, the author's line, the
 * symbol and the friendlier message. A table sends one raw log line per case through
 * parseDriverLog. Two further tests cover logs without an error, first for a failed compile and
 * then for a shader that the driver accepted.
 */
import { expect, it } from 'vitest';
import { parseDriverLog } from './driverLog';

const lines = { headerLineCount: 38 };

it.each([
  [
    "ERROR: 0:41: 'glow' : undeclared identifier",
    {
      severity: 'error',
      line: 3,
      column: null,
      generatedLine: 41,
      symbol: 'glow',
      format: 'angle',
    },
    "'glow' isn't declared",
  ],
  [
    "WARNING: 0:20: 'glow' : undeclared identifier",
    { severity: 'warning', line: null, origin: 'header', generatedLine: 20 },
    "'glow' isn't declared — in Studio's generated header, not your file",
  ],
  [
    '0:45(7): error: syntax error, unexpected IDENTIFIER',
    { severity: 'error', line: 7, column: 7, origin: 'author', format: 'mesa' },
    'syntax error',
  ],
  [
    '0(40) : error C1503: undefined variable "glow"',
    { severity: 'error', line: 2, column: null, symbol: 'glow', format: 'nvidia' },
    "'glow' isn't declared",
  ],
  [
    '0(40) : warning C7050: "col" might be used before being initialized',
    { severity: 'warning', line: 2, symbol: 'col' },
    '"col" might be used before being initialized',
  ],
  [
    "0:40(3): error: no matching function for call to `mix(float)'",
    { severity: 'error', line: 2, column: 3 },
    "no matching function for call to `mix(float)'",
  ],
  [
    "ERROR: 0:40: 'mix' : no matching overloaded function found",
    { line: 2 },
    "no version of 'mix' takes these arguments",
  ],
  [
    'ERROR: Missing main()',
    { severity: 'error', line: null, origin: 'unknown', format: 'unrecognised' },
    'ERROR: Missing main()',
  ],
])('reads %j', (raw, finding, message) => {
  // The trailing space, the caret underline, the CRLF breaks and the NUL must leave no trace, so
  // `raw` equals the bare line. Just the first finding is compared, because a lone warning in a
  // failed compile gets an error added after it.
  expect(parseDriverLog(`${raw} \r\n   ^~~~\r\n\0`, true, lines)[0]).toMatchObject({
    ...finding,
    message,
    raw,
    source: 'driver',
  });
});

it('gives a failed compile an error of its own when the log holds none', () => {
  expect(parseDriverLog('\0', true, lines)).toMatchObject([
    { severity: 'error', message: 'the shader did not compile, and the driver gave no reason' },
  ]);
  // The warning keeps its place, and the error is added behind it because the log itself held
  // none.
  const warned = parseDriverLog("WARNING: 0:40: 'x' : odd", true, lines);
  expect(warned.map(({ severity }) => severity)).toEqual(['warning', 'error']);
});

it('finds no error in what a driver says about a shader that it accepted', () => {
  const findings = parseDriverLog('Fragment shader was successfully compiled.', false, lines);
  expect(findings).toMatchObject([{ severity: 'warning', format: 'unrecognised' }]);
});
