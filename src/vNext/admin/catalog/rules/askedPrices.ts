interface Confirmable {
  readonly allowBelowCost?: boolean
}

/** Lets a "yes" to prices below cost hold only for the very save that was refused, whatever it was merged with. */
export function createAskedPrices() {
  let refused: string | null = null
  const describe = <Body extends Confirmable>({ allowBelowCost: _, ...body }: Body) => JSON.stringify(body)
  return {
    refuse<Body extends Confirmable>(body: Body): void {
      refused = describe(body)
    },
    /** `merged` differs from what the form says where a colleague has changed it. */
    allowed<Body extends Confirmable>(form: Body, merged: Body): Body {
      if (describe(form) === describe(merged) || describe(merged) === refused) return merged
      const { allowBelowCost: _, ...others } = merged
      return others as Body
    },
  }
}
