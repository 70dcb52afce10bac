import { expect, test } from 'vitest'
import { isIpOrCidr } from './ipRanges'

test.each([
  [true, ['::', '::ffff:1.2.3.4', '::ffff:1.2.3.4/97', '1:2:3:4:5:6:1.2.3.4', '10.0.0.1/8', 'FE80::1/128']],
  [
    false,
    [
      ...[
        '::ffff:1.2.3.4/96',
        '::ffff:1.2.3.04',
        '1.2.3.4/0',
        '1.2.3.4/33',
        '1.2.3.4/08',
        '01.2.3.4',
        '1.2.3',
      ],
      ...['1::2::3', '1:2:3:4:5:6:7:8:9', 'fe80::1%eth0', '1.2.3.4/8/8', ':::', ':1', '1:2:3:4:5:6:7::8', ''],
    ],
  ],
])('address entries that are valid: %s', (valid, entries) => {
  expect(entries.filter(entry => isIpOrCidr(entry) !== valid)).toEqual([])
})
