// @vitest-environment jsdom
import { beforeEach, expect, it, vi } from 'vitest'
import { createApiError, createNetworkError } from '../../../core/errors'
import { openTestPart } from '../../../testing/openTestPart'
import { ConflictDialog, TextInput } from '../ui'
import { createActionKeys } from './actionKeys'
import type { SharedFields } from './mergeChanges'
import { type Edit, type EditorOptions, useEditor } from './useEditor'

interface Note {
  readonly id: string
  readonly title: string
  readonly text: string
}

type NoteForm = Omit<Note, 'id'>

const FIELDS: SharedFields<NoteForm> = { title: { label: '标题' }, text: { label: '正文' } }
/**
 * Null stands for a record yet to be made and opens an empty form.
 */
const formOf = (note: Note | null): NoteForm => ({ title: note?.title ?? '', text: note?.text ?? '' })
const idOf = (note: Note) => note.id

const opened: Note = { id: 'n1', title: '旧标题', text: '旧正文' }
/** What the backend holds; a colleague changes it behind the editor. */
let backend: Note
const send = vi.fn<(edit: Edit<Note, NoteForm>) => Promise<Note>>()
const onSaved = vi.fn()

beforeEach(() => {
  backend = opened
  // The reset also drops one-time answers that a test left unused. By default the backend takes
  // over the whole form and answers with the record as it then is.
  send.mockReset().mockImplementation(async ({ form }) => {
    backend = { ...backend, ...form }
    return backend
  })
})

function NoteEditor(options: Partial<EditorOptions<Note, NoteForm, Note>>) {
  // The caller's options are spread last, so a test can replace any of these defaults, `read` and
  // `stored` included.
  const editor = useEditor<Note, NoteForm, Note>({
    ...{ name: 'note', stored: opened, idOf, formOf, fields: FIELDS, send, onSaved },
    // Looks at `backend` when called, not when rendered, so it finds what a colleague wrote after
    // the editor had opened.
    read: async () => backend,
    ...options,
  })
  return (
    <>
      {(['title', 'text'] as const).map(name => (
        <TextInput
          key={name}
          aria-label={name}
          value={editor.form[name]}
          onChange={value => editor.change({ [name]: value })}
        />
      ))}
      <button type="button" onClick={editor.save}>
        save
      </button>
      <button type="button" onClick={editor.giveUp}>
        give up
      </button>
      <output>{editor.isChanged ? 'changed' : 'as stored'}</output>
      <ConflictDialog conflict={editor.conflict} />
    </>
  )
}

/**
 * The change takes effect and only the answer is lost: the backend holds the new words while the
 * editor sees a network error.
 */
const actWithoutAnswer = async ({ form }: Edit<Note, NoteForm>): Promise<Note> => {
  backend = { ...backend, ...form }
  throw createNetworkError()
}

const lastForm = () => send.mock.lastCall?.[0].form

it('takes over what a colleague has changed, and asks only where both wrote something else', async () => {
  const page = await openTestPart(<NoteEditor />)
  await page.type('title', '我的标题')
  // Each side has changed a different field, so the save can merge them without asking: own title,
  // the colleague's text.
  backend = { ...opened, text: '他的正文' }
  await page.click('save')
  expect(lastForm()).toEqual({ title: '我的标题', text: '他的正文' })

  await page.type('title', '又改')
  // Now both have changed the title since the last save, to '又改' and '他的标题'.
  backend = { ...backend, title: '他的标题' }
  await page.click('save')
  // Still the one call of the first save: nothing goes out until the conflict has been answered.
  expect(send).toHaveBeenCalledOnce()
  expect(page.element.textContent).toContain('他的标题')
  await page.click('现在的他的标题')
  await page.click('保存')
  expect(lastForm()).toEqual({ title: '他的标题', text: '他的正文' })
  expect(page.text()).toContain('as stored')
})

it('knows its own words again after a lost answer', async () => {
  const page = await openTestPart(<NoteEditor />)
  await page.type('title', '我的标题')
  send.mockImplementationOnce(actWithoutAnswer)
  await page.click('save')
  expect(page.text()).toContain('changed')
  await page.click('save')
  expect(onSaved).toHaveBeenCalled()
  expect(page.text()).toContain('as stored')
})

it('takes the words of a lost answer for its own when they are changed once more', async () => {
  const page = await openTestPart(<NoteEditor />)
  send.mockImplementationOnce(actWithoutAnswer)
  await page.type('title', '我的标题')
  await page.click('save')
  // Back to the title the editor opened with. It still counts as a change, because the unanswered
  // attempt may have put '我的标题' into the record.
  await page.type('title', opened.title)
  expect(page.text()).toContain('changed')
  await page.show(null)
  // The record now opens with '我的标题', written by the lost attempt. Taken for a colleague's change,
  // it would win over the old title or raise a conflict; as the editor's own, it is overwritten by
  // the save.
  await page.show(<NoteEditor stored={backend} />)
  await page.click('save')
  expect(backend.title).toBe(opened.title)
})

it('writes nothing over a record that is gone', async () => {
  const page = await openTestPart(<NoteEditor read={async () => undefined} />)
  await page.type('title', '我的标题')
  await page.click('save')
  expect(send).not.toHaveBeenCalled()
})

it('keeps the words of a page that went away, and makes nothing a second time', async () => {
  const keys: string[] = []
  const create = async ({ form, keyFor }: Edit<Note, NoteForm>): Promise<Note> => {
    keys.push(keyFor(form))
    throw createNetworkError()
  }
  // Makes an empty set of keys for each page, so a key that is the same after reopening must have
  // come back with the draft.
  const pageKeys = () => createActionKeys('note', 'unchanged')
  const page = await openTestPart(<NoteEditor stored={null} send={create} keys={pageKeys()} />)
  await page.type('title', '公告')
  await page.click('save')
  await page.show(null)
  await page.show(<NoteEditor stored={null} send={create} keys={pageKeys()} />)
  expect(page.find('title')).toMatchObject({ value: '公告' })
  await page.click('save')
  await page.type('title', '另一则')
  await page.click('save')
  // The first two saves send '公告' and must share a key, or the note could be made twice. The third
  // sends '另一则', which is another request and needs its own.
  expect(keys[1]).toBe(keys[0])
  expect(keys[2]).not.toBe(keys[0])

  // Giving up discards the draft, so the next editor for a new note opens empty.
  await page.click('give up')
  await page.show(null)
  await page.show(<NoteEditor stored={null} />)
  expect(page.find('title')).toMatchObject({ value: '' })
})

it('keeps no secret, not even in the key of what was sent', async () => {
  const create = async ({ form, keyFor }: Edit<Note, NoteForm>): Promise<Note> => {
    // The secret is part of the input the key is asked for, so keeping that input with the key
    // would store it too.
    keyFor(form)
    throw createNetworkError()
  }
  const page = await openTestPart(<NoteEditor stored={null} send={create} unkept={['text']} />)
  await page.type('title', '上游')
  await page.type('text', 'sk-secret')
  await page.click('save')
  const kept = JSON.stringify({ ...sessionStorage, ...localStorage })
  // Finding the title proves that a draft was written at all; without that, the missing secret
  // would show nothing.
  expect([kept.includes('上游'), kept.includes('sk-secret')]).toEqual([true, false])
})

it('makes nothing a second time that was sent as it had opened', async () => {
  const keys: string[] = []
  const create = async ({ form, keyFor }: Edit<Note, NoteForm>): Promise<Note> => {
    keys.push(keyFor(form))
    throw createNetworkError()
  }
  const openOn = (day: string) => (
    <NoteEditor stored={null} formOf={() => ({ title: day, text: '' })} send={create} />
  )
  const page = await openTestPart(openOn('一日'))
  await page.click('save')
  await page.show(null)
  await page.show(openOn('二日'))
  // Nothing was typed, yet the form that was sent comes back instead of the one this day would
  // open with. Sending '二日' would be other input and so get a new key.
  expect(page.find('title')).toMatchObject({ value: '一日' })
  await page.click('save')
  expect(keys[1]).toBe(keys[0])
})

it('lays a draft over the record as it is by then', async () => {
  const page = await openTestPart(<NoteEditor />)
  await page.type('title', '我的标题')
  await page.show(null)
  // The draft contributes only the title, the one field that was edited; the text follows the
  // newer record.
  await page.show(<NoteEditor stored={{ ...opened, text: '他的正文' }} />)
  expect(page.find('title')).toMatchObject({ value: '我的标题' })
  expect(page.find('text')).toMatchObject({ value: '他的正文' })
})

it('changes what an unanswered attempt has made, where the call takes no key', async () => {
  const refusal = createApiError({ code: 'PROMPT_BLOCKED', message: '未过审', status: 422 })
  const findMade = vi.fn(async () => backend)
  send.mockImplementationOnce(actWithoutAnswer)
  const page = await openTestPart(<NoteEditor stored={null} findMade={findMade} />)
  await page.type('title', '设定')
  await page.click('save')
  // It stays made when the change of it is refused.
  send.mockRejectedValueOnce(refusal)
  await page.click('save')
  // The search goes by the form that was sent, since no answer ever gave the new record's id.
  expect(findMade).toHaveBeenCalledWith({ title: '设定', text: '' })
  await page.click('save')
  // The first call has no record to change. The second and third are both given the one that was
  // found, so the refusal in between does not lead back to making another.
  expect(send.mock.calls.map(([{ now }]) => now?.title)).toEqual([undefined, '设定', '设定'])

  // Refused for certain: there is nothing to look for.
  findMade.mockClear()
  send.mockRejectedValueOnce(refusal)
  // The different `key` makes React mount a new editor instead of carrying on with the state of
  // the last one.
  await page.show(<NoteEditor key="next" stored={null} findMade={findMade} />)
  await page.type('title', '别的')
  await page.click('save')
  await page.click('save')
  expect(findMade).not.toHaveBeenCalled()
})
