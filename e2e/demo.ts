import type { Page } from '@playwright/test'
import type { QichuanApi } from '../src/vNext/core/api/QichuanApi'
import type { Page as PageOf, UserRole } from '../src/vNext/core/api/types'
import { skipIntroductions } from './settledUser'

/** Rows that the page gets in portions, as many as it asks for. */
interface Paged<Row> {
  readonly pagedRows: readonly Row[]
}

export const paged = <Row>(rows: readonly Row[]): Paged<Row> => ({ pagedRows: rows })

type AnswerOf<Operation> = Operation extends (...args: never[]) => Promise<infer Answer>
  ? Answer | (Answer extends PageOf<infer Row> ? Paged<Row> : never)
  : never

/** What single operations answer, whatever they are asked: plain data, since it travels into the page. */
type Answers = {
  readonly [Namespace in keyof QichuanApi]?: {
    readonly [Name in keyof QichuanApi[Namespace]]?: AnswerOf<QichuanApi[Namespace][Name]>
  }
}

interface DemoWorld {
  /** The rights of the signed-in user; an administrator if nothing is said. */
  as?: UserRole
  /** See `src/vNext/testing/records/` for long lists and rare records. */
  answers?: Answers
}

/** Opens a page of the demo as a user who has been here before. Every other operation answers as ever. */
export async function openDemo(page: Page, path: string, { as = 'admin', answers = {} }: DemoWorld = {}) {
  await skipIntroductions(page.context())
  const given: Record<string, Record<string, unknown> | undefined> = answers
  await page.addInitScript(given => {
    const portionOf = (rows: readonly unknown[], args: readonly unknown[]) => {
      const query = args.find(argument => typeof argument === 'object') as
        | { cursor?: string; limit?: number }
        | undefined
      const start = Number(query?.cursor ?? 0)
      const end = start + (query?.limit ?? 20)
      return { items: rows.slice(start, end), nextCursor: end < rows.length ? String(end) : null }
    }
    const operation =
      (answer: unknown) =>
      async (...args: unknown[]) =>
        typeof answer === 'object' && answer !== null && 'pagedRows' in answer
          ? portionOf(answer.pagedRows as unknown[], args)
          : answer
    const replaced = Object.entries(given).map(([namespace, named = {}]) => [
      namespace,
      Object.fromEntries(Object.entries(named).map(([name, answer]) => [name, operation(answer)])),
    ])
    window.qcReplaceOperations = () => Object.fromEntries(replaced)
  }, given)
  await page.goto(`/?role=${as}#${path}`)
}
