import { afterEach, expect, it } from 'vitest'
import { installStandIns } from './standIns'

const { canParse } = URL
afterEach(() => {
  URL.canParse = canParse
})

it('tells older browsers which addresses can be read', () => {
  Reflect.deleteProperty(URL, 'canParse')
  installStandIns()
  const addresses = [['https://qc.example'], ['/keys'], ['/keys', 'https://qc.example']] as const
  expect(addresses.map(([address, base]) => URL.canParse(address, base))).toEqual([true, false, true])
})
