import { recordOf } from '../isRecord'
import { OPERATIONS } from './operations'
import { BODY, del, field, get, KEY, OPTIONS, pageQuery, param, post, put, type Row, type Slot } from './row'

export interface MatchedOperation {
  /** Namespace and operation, such as "wallet.redeem". */
  name: string
  args: unknown[]
}

export interface ReceivedRequest {
  method: string
  pathname: string
  /** The query with or without its "?". */
  search?: string
  /** The parsed JSON body. */
  body?: unknown
  /** As Node's server gives them: names in lower case. */
  headers?: Readonly<Record<string, string | string[] | undefined>>
}

/** One request that an operation makes, with the arguments that its path alone decides. */
type Served = readonly [name: string, row: Row, ...decided: unknown[]]

const SERVED: readonly Served[] = [
  ...Object.entries<Readonly<Record<string, Row>>>(OPERATIONS).flatMap(([namespace, rows]) =>
    Object.entries(rows).map(([name, row]): Served => [`${namespace}.${name}`, row]),
  ),
  ['auth.register', post('auth/register', BODY, KEY)],
  ['auth.login', post('auth/login', BODY)],
  ['auth.refresh', post('auth/refresh', field('refreshToken'))],
  ['auth.resetPassword', post('auth/reset-password', BODY, KEY)],
  ['auth.logout', post('auth/logout')],
  ['auth.sendCode', post('auth/send-code', BODY)],
  ['chat.stream', post('chat/completions', BODY, OPTIONS)],
  ['models.list', get('models')],
  ['roleplay.favorite', put('roleplay/characters/{characterId}/favorite'), true],
  ['roleplay.favorite', del('roleplay/characters/{characterId}/favorite'), false],
  ['admin.setInviteDisabled', post('admin/invites/{inviteId}/disable'), true],
  ['admin.setInviteDisabled', post('admin/invites/{inviteId}/enable'), false],
  ['admin.upstreamModels', get('admin/upstream-models')],
  ['admin.roleplayCards', get('admin/roleplay/characters', param('type'), pageQuery('q', 'status'))],
]

const NUMBER_PARAMS = ['limit', 'days', 'hours', 'windowMinutes']

/** The call that a request stands for, so that a server can hand it to any `QichuanApi`; null for none. */
export function matchOperation({
  method,
  pathname,
  search = '',
  body,
  headers = {},
}: ReceivedRequest): MatchedOperation | null {
  const segments = pathname.replace(/^\//, '').split('/')
  const fields = recordOf(body)
  const hits = SERVED.filter(([, row]) => row.method === method && fits(row.path, segments))
  // "memories/settings" is no memory's id, and one path serves two operations that differ in their fields.
  const rank = ({ slots }: Row) =>
    slots.filter(slot => slot.to === 'path' || (slot.to === 'field' && !(slot.name in fields))).length
  const [hit] = hits.sort(([, a], [, b]) => rank(a) - rank(b))
  if (!hit) return null

  const [name, row, ...decided] = hit
  const query = new URLSearchParams(search)
  const key = headers['idempotency-key']
  const pattern = row.path.split('/')
  const argument = (slot: Slot): unknown => {
    switch (slot.to) {
      case 'path':
        return decodeURIComponent(segments[pattern.indexOf(`{${slot.name}}`)] ?? '')
      case 'param':
        return readParam(query, slot.name)[1]
      case 'params': {
        const entries = (slot.names ?? [...query.keys()]).map(name => readParam(query, name))
        const given = entries.filter(([, value]) => value !== undefined)
        return given.length > 0 ? Object.fromEntries(given) : undefined
      }
      case 'body':
        return body
      case 'field':
        return fields[slot.name]
      case 'key':
        return key
      case 'options':
        return key === undefined ? undefined : { idempotencyKey: key }
      case 'signal':
        return undefined
    }
  }
  return { name, args: [...row.slots.map(argument), ...decided] }
}

function fits(path: string, segments: readonly string[]): boolean {
  const pattern = path.split('/')
  return (
    pattern.length === segments.length &&
    pattern.every(
      (part, index) => part === segments[index] || (part.startsWith('{') && segments[index] !== ''),
    )
  )
}

function readParam(query: URLSearchParams, param: string): [name: string, value: unknown] {
  const [name = param, flagText] = param.split('=')
  const text = query.get(name)
  if (text === null) return [name, undefined]
  if (flagText !== undefined) return [name, text === flagText]
  return [name, NUMBER_PARAMS.includes(name) ? Number(text) : text]
}
