import { expect, it } from 'vitest'
import { createPatientReader } from './patientReader'

it('shows a block plainly that takes too long, until something follows it or the answer ends', () => {
  let time = 0
  const read = createPatientReader(() => {
    time += 60
    return time
  })
  const kinds = (text: string, isGrowing = true) =>
    read(text, isGrowing).map(({ nodes: [node] }) =>
      node && 'children' in node ? node.children.map(({ type }) => type).join() : '',
    )
  expect(kinds('a\n\n**b** c')).toEqual(['text', 'strong,text'])
  expect(kinds('a\n\n**b** cd')).toEqual(['text', 'strong,text'])
  expect(kinds('a\n\n**b** cde')).toEqual(['text', 'text'])
  expect(kinds('a\n\n**b** cde\n\n**f')).toEqual(['text', 'strong,text', 'text'])
  expect(kinds('a\n\n**b** cde', false)).toEqual(['text', 'strong,text'])
})
