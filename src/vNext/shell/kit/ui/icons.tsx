import type { SVGProps } from 'react'
import { classes } from './classes'

/** The frame of every line icon drawn here. Parts of class `qc-gd` are filled with gold, `qc-gs` drawn in it. */
export function lineIconProps(size: number, className: string | undefined, strokeWidth: number) {
  return {
    width: size,
    height: size,
    viewBox: '0 0 24 24',
    fill: 'none',
    stroke: 'currentColor',
    // As a style: the class would overrule an attribute.
    style: { strokeWidth },
    strokeLinecap: 'round',
    strokeLinejoin: 'round',
    focusable: false,
    className: classes('qc-icon', className),
  } as const satisfies SVGProps<SVGSVGElement>
}

export interface LineIconProps {
  readonly size?: number
  readonly className?: string
}

export function ImageModuleIcon({ size = 20, className }: LineIconProps) {
  return (
    <svg {...lineIconProps(size, className, 1.7)} aria-hidden="true">
      <path d="M16 5h6" />
      <path d="M19 2v6" />
      <path d="M21 11.5V19a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2V5a2 2 0 0 1 2-2h7.5" />
      <path d="m21 15-3.086-3.086a2 2 0 0 0-2.828 0L6 21" />
      <circle className="qc-gd" cx="9" cy="9" r="2.2" />
    </svg>
  )
}

export function VideoModuleIcon({ size = 20, className }: LineIconProps) {
  return (
    <svg {...lineIconProps(size, className, 1.7)} aria-hidden="true">
      <rect x="2" y="6" width="14" height="12" rx="2" />
      <path d="m16 13 5.223 3.482a.5.5 0 0 0 .777-.416V7.87a.5.5 0 0 0-.752-.432L16 10.5" />
      <circle className="qc-gd" cx="9" cy="12" r="2" />
    </svg>
  )
}

export function RoleModuleIcon({ size = 20, className }: LineIconProps) {
  return (
    <svg {...lineIconProps(size, className, 1.7)} aria-hidden="true">
      <path d="M4 6a2 2 0 0 0-2 2v4a5 5 0 0 0 5 5 8 8 0 0 1 5 2 8 8 0 0 1 5-2 5 5 0 0 0 5-5V8a2 2 0 0 0-2-2h-3a8 8 0 0 0-5 2 8 8 0 0 0-5-2z" />
      <path className="qc-gs" d="M18 11c-1.5 0-2.5.5-3 2" />
      <path className="qc-gs" d="M6 11c1.5 0 2.5.5 3 2" />
    </svg>
  )
}

export function XuanxueModuleIcon({ size = 20, className }: LineIconProps) {
  return (
    <svg {...lineIconProps(size, className, 1.7)} aria-hidden="true">
      <path d="M9.937 15.5A2 2 0 0 0 8.5 14.063l-6.135-1.582a.5.5 0 0 1 0-.962L8.5 9.936A2 2 0 0 0 9.937 8.5l1.582-6.135a.5.5 0 0 1 .963 0L14.063 8.5A2 2 0 0 0 15.5 9.937l6.135 1.581a.5.5 0 0 1 0 .964L15.5 14.063a2 2 0 0 0-1.437 1.437l-1.582 6.135a.5.5 0 0 1-.963 0z" />
      <path className="qc-gs" d="M20 3v4" />
      <path className="qc-gs" d="M22 5h-4" />
    </svg>
  )
}

export function NewChatIcon({ size = 18, className }: LineIconProps) {
  return (
    <svg {...lineIconProps(size, className, 1.8)} aria-hidden="true">
      <path d="M12 3H5a2 2 0 0 0-2 2v14a2 2 0 0 0 2 2h14a2 2 0 0 0 2-2v-7" />
      <path
        className="qc-gs"
        d="M18.375 2.625a1 1 0 0 1 3 3l-9.013 9.014a2 2 0 0 1-.853.505l-2.873.84a.5.5 0 0 1-.62-.62l.84-2.873a2 2 0 0 1 .506-.852z"
      />
    </svg>
  )
}
