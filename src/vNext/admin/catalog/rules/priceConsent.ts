/** What a record says of money. */
export const amountsOf = (record: object): unknown =>
  Object.entries(record).filter(([field]) => field.endsWith('Microunits'))

/**
 * Whether somebody means prices that the backend finds too low. A "yes" counts for those that the question was about,
 * not for what a colleague makes of them meanwhile, and for one save.
 */
export function createPriceConsent() {
  let sent = ''
  let meant = ''
  return {
    /** The prices that were refused last are meant. */
    give(): void {
      meant = sent
    },
    async send<Saved>(prices: unknown, save: (isMeant: boolean) => Promise<Saved>): Promise<Saved> {
      sent = JSON.stringify(prices)
      const saved = await save(sent === meant)
      meant = ''
      return saved
    },
  }
}
