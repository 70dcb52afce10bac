const timeText = (iso: string, locale?: string): string => {
  const date = new Date(iso)
  return Number.isNaN(date.getTime()) ? iso : date.toLocaleString(locale)
}

/** Date and time as this device writes them. */
export const deviceTime = (iso: string): string => timeText(iso)

export const chineseTime = (iso: string): string => timeText(iso, 'zh-CN')
