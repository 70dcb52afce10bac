/*
 * Turns pasted supplier price text into SupplierPrice records. The CSV and JSON parsers yield
 * loose rows without looking at what their fields mean, and normalizeSupplierPrice then takes one
 * row at a time, together with its site and the known groups. It settles the base prices first,
 * because the final prices and the reasons for missing ones are both derived from them. Input that
 * fails a check throws, so no half-filled price is returned.
 */
import type { SupplierPrice, SupplierSite, SupplierSiteGroup } from '../../../core/api/types'
import { isRecord } from '../../../core/isRecord'
import { refusal } from '../../engine/errors'
import { applyMultiplierMicros, PLAIN_MULTIPLIER } from '../../shared/prices'
import { optionalSafeInt, ratioPriceMicros, supplierInputError } from './amounts'

/**
 * Walks the line once, with isQuoted deciding whether a comma ends the field or belongs to it. The
 * line `"a ""b"", c",2` gives the two fields `a "b", c` and `2`.
 */
function csvFields(line: string): string[] {
  const fields: string[] = []
  let field = ''
  let isQuoted = false
  for (let at = 0; at < line.length; at++) {
    const char = line.charAt(at)
    // This case has to come before the plain quote: a doubled quote inside quotes stands for one
    // literal quote, and the extra step skips its second half.
    if (char === '"' && isQuoted && line.charAt(at + 1) === '"') {
      field += char
      at++
    } else if (char === '"') {
      isQuoted = !isQuoted
    } else if (char === ',' && !isQuoted) {
      fields.push(field.trim())
      field = ''
    } else {
      field += char
    }
  }
  if (isQuoted) throw supplierInputError('CSV 引号未闭合')
  // No comma follows the last field, so the loop never pushes it. A line that ends in a comma gets
  // an empty last field.
  return [...fields, field.trim()]
}

/** A record for each line after the first, which names the columns. A field cannot span lines. */
export function parseSupplierCsv(text: string): Record<string, string>[] {
  const lines = text.split(/\r?\n/).flatMap(line => line.trim() || [])
  if (lines.length < 2) throw supplierInputError('CSV 至少需要表头和一行价格')
  const [columns = [], ...records] = lines.map(csvFields)
  // Rows shorter than the header are filled with empty strings, fields beyond it are dropped, and
  // a repeated column name keeps its last value.
  return records.map(fields => Object.fromEntries(columns.map((column, at) => [column, fields[at] ?? ''])))
}

export function parseSupplierJson(text: string): unknown[] {
  let parsed: unknown
  try {
    parsed = JSON.parse(text)
  } catch {
    throw refusal(400, 'INVALID_SUPPLIER_JSON', '手工 JSON 格式无效')
  }
  // An object without rows gives undefined here, which the array check below refuses.
  const rows = isRecord(parsed) ? parsed.rows : parsed
  if (!Array.isArray(rows) || rows.length === 0) {
    throw refusal(400, 'INVALID_SUPPLIER_JSON', 'JSON 必须是非空数组或包含 rows 数组')
  }
  return rows
}

const PRICING_MODES = ['direct_base', 'direct_final', 'new_api_ratio'] as const
const PRECISIONS = ['exact', 'estimated'] as const

/** Every price that a row can have, with what it is called where it is missing. */
const DIMENSIONS = [
  ['input', '输入'],
  ['output', '输出'],
  ['cacheRead', '缓存读取'],
  ['cacheWrite', '缓存写入'],
  ['perUnit', '按次'],
] as const

const textOf = (value: unknown) => String(value ?? '').trim()

function choice<Option extends string>(
  value: unknown,
  options: readonly Option[],
  unset: Option,
  field: string,
): Option {
  const text = textOf(value)
  // Null, missing and blank values all take the default, while other text must match an option
  // exactly, case included.
  const chosen = text === '' ? unset : options.find(option => option === text)
  if (!chosen) throw supplierInputError(`${field} 不受支持`)
  return chosen
}

/** A row of a pasted list as a price of the site, with its final prices worked out. */
export function normalizeSupplierPrice(
  site: SupplierSite,
  siteGroups: readonly SupplierSiteGroup[],
  raw: unknown,
): SupplierPrice {
  if (!isRecord(raw)) throw supplierInputError('价格行必须是对象')
  const externalModelId = textOf(raw.externalModelId)
  const siteGroupExternalId = textOf(raw.siteGroupExternalId)
  if (externalModelId === '' || siteGroupExternalId === '') {
    throw supplierInputError('externalModelId 与 siteGroupExternalId 为必填项')
  }
  const pricingMode = choice(raw.pricingMode, PRICING_MODES, 'direct_final', 'pricingMode')
  const precision = choice(raw.precision, PRECISIONS, 'exact', 'precision')

  const siteGroup = siteGroups.find(
    ({ siteId, externalId }) => siteId === site.id && externalId === siteGroupExternalId,
  )
  const figure = (field: keyof SupplierPrice) => optionalSafeInt(raw[field], field)
  // The row's own multiplier wins over that of the stored group. A row may name a group that is
  // not stored; it then falls back to the plain multiplier.
  const groupMultiplierMicros =
    figure('groupMultiplierMicros') ?? siteGroup?.multiplierMicros ?? PLAIN_MULTIPLIER
  // These come from the row's unprefixed price fields, whatever the mode. Only in direct_final are
  // they also the final prices.
  const base = {
    input: figure('inputMicrounitsPerMillionTokens'),
    output: figure('outputMicrounitsPerMillionTokens'),
    cacheRead: figure('cacheReadMicrounitsPerMillionTokens'),
    cacheWrite: figure('cacheWriteMicrounitsPerMillionTokens'),
    perUnit: figure('perUnitMicrounits'),
  }
  const modelRatioMicros = figure('modelRatioMicros')
  const completionRatioMicros = figure('completionRatioMicros')

  if (pricingMode === 'new_api_ratio') {
    if (!modelRatioMicros || !completionRatioMicros) {
      throw supplierInputError('New API 价格行必须提供正 modelRatioMicros 与 completionRatioMicros')
    }
    const { ratioBaseMicrounitsPerMillionTokens } = site
    // The plain multiplier keeps the group's out of the base prices, since final applies it later;
    // using the group's here would count it twice. Input and output sent in the row are
    // overwritten, but cache and per-unit prices stay as sent.
    const ratios = {
      ratioBaseMicrounitsPerMillionTokens,
      modelRatioMicros,
      groupMultiplierMicros: PLAIN_MULTIPLIER,
    }
    base.input = ratioPriceMicros(ratios)
    base.output = ratioPriceMicros({ ...ratios, completionRatioMicros })
  }
  const final = (price: number | null) =>
    price === null || pricingMode === 'direct_final'
      ? price
      : applyMultiplierMicros(price, groupMultiplierMicros)

  const givenReasons = isRecord(raw.unavailableReasons) ? raw.unavailableReasons : {}
  // Runs after the ratio mode has filled in input and output, so those need no reason there. A
  // reason sent for a dimension that has a price is ignored, and a blank one gives way to the
  // default text.
  const unavailableReasons = DIMENSIONS.filter(([dimension]) => base[dimension] === null).map(
    ([dimension, name]) => {
      const given = Object.hasOwn(givenReasons, dimension) ? String(givenReasons[dimension]) : ''
      return [dimension, given || `未提供${name}价格`] as const
    },
  )

  return {
    externalModelId,
    siteGroupExternalId,
    pricingMode,
    precision,
    baseInputMicrounitsPerMillionTokens: base.input,
    baseOutputMicrounitsPerMillionTokens: base.output,
    baseCacheReadMicrounitsPerMillionTokens: base.cacheRead,
    baseCacheWriteMicrounitsPerMillionTokens: base.cacheWrite,
    basePerUnitMicrounits: base.perUnit,
    inputMicrounitsPerMillionTokens: final(base.input),
    outputMicrounitsPerMillionTokens: final(base.output),
    cacheReadMicrounitsPerMillionTokens: final(base.cacheRead),
    cacheWriteMicrounitsPerMillionTokens: final(base.cacheWrite),
    perUnitType: textOf(raw.perUnitType) || null,
    perUnitMicrounits: final(base.perUnit),
    modelRatioMicros,
    completionRatioMicros,
    groupMultiplierMicros,
    unavailableReasons: Object.fromEntries(unavailableReasons),
  }
}
