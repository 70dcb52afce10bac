import './plainAnswer.css'

export function PlainAnswer({ content }: { content: string }) {
  return <div className="md-body qc-md-plain">{content}</div>
}
