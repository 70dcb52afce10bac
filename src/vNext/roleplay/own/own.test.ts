import { expect, it } from 'vitest'
import type { PublishRequestStatus, RoleCardStatus } from '../../core/api/types'
import { ownRoleCard } from '../../testing/records/roleCards'
import { coverFindings, publishStateOf } from './publishState'
import { readScriptFile } from './scriptFile'
import { splitWords } from './words'

it.each([
  ['古风，治愈、 日常,  慢热', ['古风', '治愈', '日常', '慢热']],
  [' ，、\n', []],
])('splits %j', (text, words) => {
  expect(splitWords(text)).toEqual(words)
})

it.each<[RoleCardStatus, PublishRequestStatus | null, string]>([
  ['published', 'rejected', '已上架'],
  ['hidden', 'pending', '申请上架中'],
  ['hidden', 'rejected', '待修改'],
  ['hidden', 'approved', '已撤回，可重新申请'],
  ['hidden', 'withdrawn', '仅自用'],
  ['hidden', null, '仅自用'],
  ['hidden', 'newer than this version' as PublishRequestStatus, '仅自用'],
])('a %s script whose request is %s', (status, request, label) => {
  const publishRequest = request && { id: 'r', status: request, note: null, createdAt: '', handledAt: null }
  expect(publishStateOf({ status, publishRequest }).label).toBe(label)
})

it('tells what the machine noticed in a cover, and nothing else', () => {
  const finding = (category: string, term: string) => ({ action: 'flag' as const, category, term, spans: [] })
  const field = (name: string, ...findings: ReturnType<typeof finding>[]) =>
    ({ field: name, action: 'flag', findings }) as const
  const review = {
    action: 'flag' as const,
    fields: [
      field('name', finding('涉政', '甲')),
      field('portrait', finding('血腥', '刀'), finding('广告', '广告')),
    ],
  }
  expect(coverFindings(ownRoleCard({ review }))).toBe('血腥（刀）、广告')
  expect(coverFindings(ownRoleCard({ review: null }))).toBe('')
})

const text = (content: string) => new TextEncoder().encode(content)

it.each<[string, string, Uint8Array<ArrayBuffer>, object]>([
  ['UTF-8 with its mark', '雪夜.TXT', text('\ufeff栖川'), { name: '雪夜', text: '栖川', isGb18030: false }],
  ['UTF-16', '雪夜.md', new Uint8Array([0xff, 0xfe, 0x16, 0x68, 0xdd, 0x5d]), { name: '雪夜', text: '栖川' }],
  ['GB18030', 'a.txt.txt', new Uint8Array([0xc6, 0xdc, 0xb4, 0xa8]), { name: 'a.txt', isGb18030: true }],
  // The last character that fits would be cut in two.
  [
    'too much',
    '长'.repeat(30),
    text(`${'雪'.repeat(49_999)}😀夜`),
    { text: '雪'.repeat(49_999), isCut: true },
  ],
])('reads a script in %s', async (_, name, bytes, script) => {
  expect(await readScriptFile(new File([bytes], name))).toMatchObject(script)
})
