import { type PointerEvent, useRef, useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Button, Dialog, SegmentedControl, useToast } from '../../../shell/kit/ui'
import type { EditMask } from '../imageFormState'
import './maskPainter.css'
import {
  clearPaint,
  isPainted,
  MASK_OVERLAY_OPACITY,
  type Point,
  paintStroke,
  pointOnLayer,
  readMask,
  restorePaint,
} from './paintLayer'

const BRUSH_SIZES = [
  { id: 'small', label: '细', cssPx: 14 },
  { id: 'medium', label: '中', cssPx: 26 },
  { id: 'large', label: '粗', cssPx: 44 },
] as const
type BrushId = (typeof BRUSH_SIZES)[number]['id']

interface MaskPainterProps {
  readonly open: boolean
  /** The picture to paint over, as a data URL. */
  readonly src: string
  /** The paint of the last time. */
  readonly initialOverlay: string | null
  readonly onDone: (mask: EditMask) => void
  readonly onClose: () => void
}

/** Here the user marks what an edit may change. */
export function MaskPainter({ open, src, initialOverlay, onDone, onClose }: MaskPainterProps) {
  const { t } = useI18n()
  const toast = useToast()
  const base = useRef<HTMLImageElement>(null)
  const layer = useRef<HTMLCanvasElement>(null)
  /** There is new paint that only this dialog holds. */
  const [isTouched, setIsTouched] = useState(false)

  const close = () => {
    setIsTouched(false)
    onClose()
  }
  const finish = () => {
    // The layer gets the size of the picture when that has loaded.
    if (!base.current || !layer.current || !base.current.naturalWidth) return
    if (!isPainted(layer.current)) {
      toast(t('还没圈选任何区域：在图上涂抹想修改的部位，或直接关闭改整张图'))
      return
    }
    const mask = readMask(base.current, layer.current)
    if (!mask) return
    setIsTouched(false)
    onDone(mask)
  }
  return (
    <Dialog
      open={open}
      dirty={isTouched}
      onClose={close}
      title={t('圈选要修改的区域')}
      width={720}
      footer={
        <>
          <Button variant="ghost" onClick={close}>
            {t('取消')}
          </Button>
          <Button variant="primary" onClick={finish}>
            {t('完成圈选')}
          </Button>
        </>
      }
    >
      <Painting
        src={src}
        initialOverlay={initialOverlay}
        base={base}
        layer={layer}
        onPaint={() => setIsTouched(true)}
      />
    </Dialog>
  )
}

interface PaintingProps extends Pick<MaskPainterProps, 'src' | 'initialOverlay'> {
  readonly base: { current: HTMLImageElement | null }
  readonly layer: { current: HTMLCanvasElement | null }
  readonly onPaint: () => void
}

/** Made anew with each opening, and with it the brush. */
function Painting({ src, initialOverlay, base, layer, onPaint }: PaintingProps) {
  const { t } = useI18n()
  const [brushId, setBrushId] = useState<BrushId>('medium')
  const [tool, setTool] = useState<'paint' | 'erase'>('paint')
  const stroke = useRef<{ readonly pointerId: number; last: Point } | null>(null)
  const brush = { cssPx: BRUSH_SIZES.find(({ id }) => id === brushId)?.cssPx ?? 0, erases: tool === 'erase' }

  const fitLayer = () => {
    if (!base.current || !layer.current) return
    const { naturalWidth: width, naturalHeight: height } = base.current
    Object.assign(layer.current, { width, height })
    // Makes the browser set up the drawing surface now; the first touch would wait for it.
    clearPaint(layer.current)
    if (initialOverlay) void restorePaint(layer.current, initialOverlay)
  }
  const begin = (event: PointerEvent<HTMLCanvasElement>) => {
    const canvas = event.currentTarget
    const point = pointOnLayer(canvas, event)
    if (stroke.current || !point || !base.current?.complete) return
    try {
      canvas.setPointerCapture(event.pointerId)
    } catch {
      // The pointer has left already; what it touched is painted all the same.
    }
    stroke.current = { pointerId: event.pointerId, last: point }
    paintStroke(canvas, brush, [point])
    onPaint()
  }
  const draw = (event: PointerEvent<HTMLCanvasElement>) => {
    const running = stroke.current
    if (running?.pointerId !== event.pointerId) return
    const canvas = event.currentTarget
    // Between two frames a quick finger leaves more points than one.
    const moves = event.nativeEvent.getCoalescedEvents?.() ?? []
    const points = (moves.length > 0 ? moves : [event])
      .map(move => pointOnLayer(canvas, move))
      .filter(point => point !== null)
    paintStroke(canvas, brush, [running.last, ...points])
    running.last = points.at(-1) ?? running.last
  }
  const end = (event: PointerEvent) => {
    if (stroke.current?.pointerId === event.pointerId) stroke.current = null
  }

  return (
    <div className="qc-mask">
      <p className="qc-hint">
        {t('涂到的地方会被修改，没涂到的保持原样。圈完回到页面，说一句怎么改就能生成。')}
      </p>
      <div className="qc-mask-stage">
        <img ref={base} src={src} alt="" draggable={false} onLoad={fitLayer} />
        <canvas
          ref={layer}
          width={0}
          height={0}
          role="img"
          aria-label={t('涂抹画布')}
          style={{ opacity: MASK_OVERLAY_OPACITY }}
          onPointerDown={begin}
          onPointerMove={draw}
          onPointerUp={end}
          onPointerCancel={end}
        />
      </div>
      <div className="qc-mask-tools">
        <SegmentedControl
          label={t('笔刷粗细')}
          options={BRUSH_SIZES.map(({ id, label }) => ({ value: id, label: t(label) }))}
          value={brushId}
          onChange={setBrushId}
        />
        <SegmentedControl
          label={t('画笔或橡皮')}
          options={[
            { value: 'paint', label: t('涂抹') },
            { value: 'erase', label: t('擦除') },
          ]}
          value={tool}
          onChange={setTool}
        />
        <Button small variant="ghost" onClick={() => layer.current && clearPaint(layer.current)}>
          {t('清空重涂')}
        </Button>
      </div>
    </div>
  )
}
