import { River } from '../../shell/kit/ui'
import './secretBox.css'

/** A key in full. Its name stands above it where it does not go without saying. */
export function SecretBox({ name, secret }: { name?: string | undefined; secret: string }) {
  return (
    <div className="qc-secret">
      <River />
      {name}
      <code>{secret}</code>
    </div>
  )
}
