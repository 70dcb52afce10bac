export * from './models/modelKinds'
export * from './models/priceTexts'
