import 'katex/dist/katex.min.css'
// Chemical formulas: \ce{H2O}.
import 'katex/contrib/mhchem'

export { default } from 'katex'
