export * from './modelKinds'
export * from './priceTexts'
