import {
  Copy,
  Globe,
  GlobeOff,
  Layers2,
  Pencil,
  Search,
  ShieldCheck,
  Sparkles,
  Star,
  Trash2,
} from 'lucide-react'
import { type ReactNode, useRef, useState } from 'react'
import { createRoot } from 'react-dom/client'
import { SessionContext } from '../../core/contexts'
import { demoAuthResult, demoUser } from '../../core/demo/session'
import { LanguageProvider, useI18n } from '../../core/i18n/LanguageProvider'
import { LANGUAGE_OPTIONS } from '../../core/i18n/language'
import { languageReady } from '../../core/i18n/translate'
import { createMemorySessionStore } from '../../core/session/memory'
import { AppearanceProvider, FONT_SCALE_OPTIONS, useAppearance } from '../theme/appearance'
import { ThemeSwitch } from '../theme/ThemeSwitch'
import { ThemeContext, useThemeModeState } from '../theme/theme'
import {
  Amount,
  AppGlyph,
  AppLogo,
  Avatar,
  Banner,
  BusyButton,
  Button,
  Card,
  Checkbox,
  Chip,
  Choice,
  ConfirmDialog,
  Dialog,
  ErrorState,
  Field,
  FilterRow,
  GenerationProgress,
  Hero,
  IconButton,
  ImageModuleIcon,
  Kpi,
  ListEnd,
  Menu,
  NewChatIcon,
  PageHeader,
  PasswordInput,
  RefreshingBadge,
  River,
  RoleModuleIcon,
  RowButton,
  RowLabel,
  RowLink,
  Rows,
  Screen,
  ScrollArea,
  SegmentedControl,
  Sheet,
  SideDrawer,
  Skeleton,
  Spinner,
  SplashScreen,
  SpotlightDot,
  StaleDataNotice,
  StateBlock,
  StatusDot,
  Switch,
  TermHint,
  TextArea,
  TextInput,
  ToastProvider,
  useToast,
  VideoModuleIcon,
  XuanxueModuleIcon,
} from '../ui'
import '../styles/tokens.css'
import '../styles/base.css'
import './kitPage.css'

const SURFACES = ['sunken', 'page', 'card', 'raised', 'selected'] as const
const INKS = ['strong', 'body', 'muted', 'faint'] as const
const MEANINGS = ['danger', 'warning', 'success', 'info', 'gold'] as const
const MODEL_STATUSES = ['available', 'degraded', 'maintenance', 'offline'] as const
const LEDGER = [
  ['07-13 08:52', '消费', '-¥0.0184'],
  ['07-13 08:40', '充值', '+¥50.0000'],
  ['07-12 21:07', '消费', '-¥1.2000'],
] as const

const session = { user: demoUser, store: createMemorySessionStore(demoAuthResult) }
const startedAt = Date.now() - 18_000

function KitPage() {
  const theme = useThemeModeState()
  return (
    <LanguageProvider>
      <SessionContext value={session}>
        <ThemeContext value={theme}>
          <AppearanceProvider userId={null} theme={theme.resolved}>
            <ToastProvider>
              <Kit />
            </ToastProvider>
          </AppearanceProvider>
        </ThemeContext>
      </SessionContext>
    </LanguageProvider>
  )
}

function Kit() {
  return (
    <main className="kit">
      <KitTop />
      <KitSettings />
      <div className="kit-columns">
        <Colours />
        <Buttons />
        <Fields />
        <Choices />
        <Marks />
        <Notices />
        <States />
        <Surfaces />
        <Popups />
        <Lists />
        <Figures />
        <PageSample />
      </div>
    </main>
  )
}

function Tile({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className="kit-tile">
      <h2>{title}</h2>
      {children}
    </section>
  )
}

const Line = ({ children }: { children: ReactNode }) => <div className="kit-line">{children}</div>

function KitTop() {
  const { t } = useI18n()
  return (
    <header className="kit-top">
      <River x="86%" />
      <AppGlyph size={52} dot="gold" />
      <div>
        <h1>{t('栖川')} · UI kit</h1>
        <p>{t('一个账号，装下你需要的所有模型')}</p>
      </div>
    </header>
  )
}

function KitSettings() {
  const { t, lang, setLang } = useI18n()
  const { fontScale, setFontScale } = useAppearance()
  return (
    <div className="kit-settings">
      <ThemeSwitch />
      <SegmentedControl
        label={t('字号')}
        options={FONT_SCALE_OPTIONS.map(({ value, label }) => ({ value, label: t(label) }))}
        value={fontScale}
        onChange={setFontScale}
      />
      <SegmentedControl label={t('语言')} options={LANGUAGE_OPTIONS} value={lang} onChange={setLang} />
    </div>
  )
}

function Colours() {
  return (
    <Tile title="tokens.css">
      <div className="kit-swatches">
        {SURFACES.map(name => (
          <div key={name} style={{ background: `var(--surface-${name})`, color: 'var(--ink-strong)' }}>
            {name}
          </div>
        ))}
        {INKS.map(name => (
          <div key={name} style={{ background: `var(--ink-${name})`, color: 'var(--surface-raised)' }}>
            {name}
          </div>
        ))}
        <div style={{ background: 'var(--gold)', color: '#2f2715' }}>gold</div>
        {MEANINGS.map(name => (
          <div key={name} style={{ background: `var(--${name}-soft)`, color: `var(--${name}-ink)` }}>
            {name}
          </div>
        ))}
      </div>
    </Tile>
  )
}

function Buttons() {
  const { t } = useI18n()
  const [isBusy, setIsBusy] = useState(false)
  const work = () => {
    setIsBusy(true)
    setTimeout(() => setIsBusy(false), 1600)
  }
  return (
    <Tile title="Button · BusyButton · IconButton">
      <Line>
        <Button variant="primary">{t('保存')}</Button>
        <Button>{t('兑换')}</Button>
        <Button variant="ghost">{t('取消')}</Button>
        <Button variant="danger">{t('删除')}</Button>
      </Line>
      <Line>
        <BusyButton variant="primary" busy={isBusy} onClick={work}>
          {t('登录')}
        </BusyButton>
        <BusyButton variant="primary" busy busyText={t('登录中…')}>
          {t('登录')}
        </BusyButton>
        <Button variant="primary" disabled>
          {t('停用')}
        </Button>
      </Line>
      <Line>
        <Button small>
          <NewChatIcon size={15} />
          {t('新对话')}
        </Button>
        <Button small variant="ghost">
          {t('重试')}
        </Button>
        <Button small variant="ghost" disabled>
          {t('重试')}
        </Button>
        <Button small variant="text">
          {t('更多')}
        </Button>
        <Button small variant="text-danger">
          {t('停用')}
        </Button>
      </Line>
      <Line>
        <IconButton label={t('搜索')}>
          <Search size={20} className="qc-icon" />
        </IconButton>
        <IconButton label={t('搜索')} disabled>
          <Search size={20} className="qc-icon" />
        </IconButton>
        <IconButton label={t('收藏')} aria-pressed>
          <Star size={19} className="qc-icon" />
        </IconButton>
        <IconButton label={t('复制')} small>
          <Copy size={16} className="qc-icon" />
        </IconButton>
      </Line>
    </Tile>
  )
}

function Fields() {
  const { t } = useI18n()
  const [name, setName] = useState('')
  const [password, setPassword] = useState('12345678')
  const [isRemembered, setIsRemembered] = useState(true)
  const [isOn, setIsOn] = useState(true)
  return (
    <Tile title="Field · TextInput · PasswordInput · TextArea · Checkbox · Switch">
      <Field label={t('昵称')}>
        <TextInput value={name} onChange={setName} placeholder={t('昵称需为 1–24 个字符')} />
      </Field>
      <Field label={t('邀请码')} hint={t('邀请码已从链接自动填入，可直接注册')}>
        <TextInput value="QC-GUESTS-4817" onChange={() => {}} disabled />
      </Field>
      <Field label={t('密码')} error={password.length < 10 ? t('密码至少 10 位') : null}>
        <PasswordInput value={password} onChange={setPassword} autoComplete="new-password" />
      </Field>
      <Field label={t('说明')}>
        <TextArea value={name} onChange={setName} />
      </Field>
      <Line>
        <Checkbox checked={isRemembered} onChange={setIsRemembered}>
          {t('记住账号')}
        </Checkbox>
        <Switch checked={isOn} onChange={setIsOn} label={t('联网搜索')} />
        <Switch checked={!isOn} onChange={on => setIsOn(!on)} label={t('联网搜索')} small />
        <Switch checked onChange={() => {}} label={t('联网搜索')} disabled />
      </Line>
    </Tile>
  )
}

function Choices() {
  const { t } = useI18n()
  const [kind, setKind] = useState('全部')
  const [size, setSize] = useState('standard')
  return (
    <Tile title="Chip · Choice · FilterRow · SegmentedControl">
      <Line>
        <Chip>{t('正常')}</Chip>
        <Chip tone="warn">{t('处理中')}</Chip>
        <Chip tone="danger">{t('已停用')}</Chip>
        <Chip tone="neutral">{t('已冲正')}</Chip>
        <Chip tone="accent">{t('回复中')}</Chip>
        <span className="qc-count">12</span>
      </Line>
      <FilterRow label={t('资金流水')}>
        {['全部', '充值', '消费', '资金流水', '用量明细', '邀请码', '其他'].map(text => (
          <Choice key={text} active={kind === text} disabled={text === '其他'} onClick={() => setKind(text)}>
            {t(text)}
          </Choice>
        ))}
      </FilterRow>
      <SegmentedControl
        label={t('字号')}
        block
        options={FONT_SCALE_OPTIONS.map(({ value, label }) => ({
          value,
          label: t(label),
          disabled: value === 'xlarge',
        }))}
        value={size}
        onChange={setSize}
      />
    </Tile>
  )
}

function Marks() {
  const { t } = useI18n()
  const [isSplashing, setIsSplashing] = useState(false)
  return (
    <Tile title="StatusDot · Avatar · AppLogo · icons · GenerationProgress">
      <Line>
        {MODEL_STATUSES.map(status => (
          <StatusDot key={status} status={status} />
        ))}
        <SpotlightDot feature="memory" />
        <span className="qc-live" />
        <Spinner />
        <Spinner size={24} />
        <RefreshingBadge />
      </Line>
      <Line>
        {['initial', 'gold', 'night', 'paper'].map(value => (
          <Avatar key={value} avatar={{ kind: 'preset', value }} fallback={demoUser.displayName} />
        ))}
        <Avatar avatar={{ kind: 'emoji', value: '🐳' }} />
        <Avatar avatar={{ kind: 'preset', value: 'night' }} ai />
        <Avatar avatar={{ kind: 'preset', value: 'jiyan' }} ai />
        <AppLogo size={44} />
      </Line>
      <Line>
        <ImageModuleIcon />
        <VideoModuleIcon />
        <RoleModuleIcon />
        <XuanxueModuleIcon />
        <NewChatIcon />
        <Button small variant="text" onClick={() => setIsSplashing(true)}>
          SplashScreen
        </Button>
      </Line>
      <GenerationProgress
        startedAtMs={startedAt}
        typicalSeconds={60}
        stages={[{ until: 600, label: t('正在作画…') }]}
      />
      <GenerationProgress startedAtMs={startedAt} typicalSeconds={60} stages={[]} realPercent={46} />
      {isSplashing && <SplashScreen onDone={() => setIsSplashing(false)} />}
    </Tile>
  )
}

function Notices() {
  const { t } = useI18n()
  const failed = {
    status: 'error',
    data: [],
    error: new Error(t('服务暂时不可用，请稍后重试')),
    reload() {},
  } as const
  return (
    <Tile title="Banner · StaleDataNotice">
      <Banner>{t('邀请码已从链接自动填入，可直接注册')}</Banner>
      <Banner
        tone="warn"
        action={
          <button type="button" className="is-action">
            {t('新对话')}
          </button>
        }
      >
        {t('退出后本设备需要重新登录才能继续使用；不会影响你的余额与历史会话。')}
      </Banner>
      <Banner tone="danger" action={<a href="#/wallet">{t('充值')}</a>}>
        {t('可用余额不足')}
      </Banner>
      <Banner tone="ok">{t('昵称已更新')}</Banner>
      <StaleDataNotice state={failed} />
      <StaleDataNotice state={failed} align="flush" />
    </Tile>
  )
}

function States() {
  const { t } = useI18n()
  return (
    <Tile title="StateBlock · ErrorState · Skeleton · ListEnd">
      <Card flush>
        <StateBlock
          title={t('还没有会话')}
          hint={t('一个账号，装下你需要的所有模型')}
          action={
            <Button small variant="primary">
              {t('新对话')}
            </Button>
          }
        />
      </Card>
      <Card flush>
        <ErrorState error={new Error(t('服务暂时不可用，请稍后重试'))} onRetry={() => {}} />
      </Card>
      <Skeleton height={36} radius={8} />
      <Skeleton height={36} radius={8} width="82%" />
      <Skeleton height={36} radius={8} width="64%" />
      <ListEnd count={12_345} />
    </Tile>
  )
}

function Surfaces() {
  const { t } = useI18n()
  const showToast = useToast()
  const [open, setOpen] = useState<'sheet' | 'dirty' | 'drawer' | 'dialog' | 'confirm' | null>(null)
  const [text, setText] = useState('')
  const close = () => setOpen(null)
  return (
    <Tile title="Sheet · SideDrawer · Dialog · ConfirmDialog · useToast">
      <Line>
        <Button small onClick={() => setOpen('sheet')}>
          Sheet
        </Button>
        <Button small onClick={() => setOpen('dirty')}>
          Sheet dirty
        </Button>
        <Button small onClick={() => setOpen('drawer')}>
          SideDrawer
        </Button>
        <Button small onClick={() => setOpen('dialog')}>
          Dialog
        </Button>
        <Button small onClick={() => setOpen('confirm')}>
          ConfirmDialog
        </Button>
        <Button small onClick={() => showToast(t('昵称已更新'))}>
          Toast
        </Button>
      </Line>
      <div className="kit-screen">
        <section className="qc-screen">
          <StateBlock title={t('选择一个会话查看全文')} />
          <Sheet open={open === 'sheet'} onClose={close} title={t('账号与安全')} footnote={t('更多')}>
            <SettingsRows />
          </Sheet>
          <Sheet open={open === 'dirty'} onClose={close} title={t('修改昵称')} dirty={text !== ''}>
            <Field label={t('昵称')} hint={t('昵称需为 1–24 个字符')}>
              <TextInput value={text} onChange={setText} />
            </Field>
          </Sheet>
          <SideDrawer open={open === 'drawer'} onClose={close} title={t('会话')}>
            <StateBlock title={t('还没有会话')} />
          </SideDrawer>
        </section>
      </div>
      <Dialog
        open={open === 'dialog'}
        onClose={close}
        title={t('修改昵称')}
        error={text ? undefined : t('昵称需为 1–24 个字符')}
        footer={
          <Button small variant="primary" onClick={close}>
            {t('保存')}
          </Button>
        }
      >
        <Field label={t('昵称')}>
          <TextInput value={text} onChange={setText} />
        </Field>
      </Dialog>
      <ConfirmDialog
        open={open === 'confirm'}
        title={t('放弃未保存的修改？')}
        message={t('现在关掉的话，刚写的内容会丢掉。')}
        confirmText="放弃"
        danger
        onConfirm={close}
        onCancel={close}
      />
    </Tile>
  )
}

function Popups() {
  const { t } = useI18n()
  const anchor = useRef<HTMLButtonElement>(null)
  const [isOpen, setIsOpen] = useState(false)
  const [search, setSearch] = useState('auto')
  const options = [
    ['auto', '联网搜索', Sparkles],
    ['always', '搜索', Globe],
    ['off', '不联网', GlobeOff],
  ] as const
  return (
    <Tile title="Menu · TermHint">
      <Line>
        <Button
          ref={anchor}
          small
          aria-haspopup="menu"
          aria-expanded={isOpen}
          onClick={() => setIsOpen(!isOpen)}
        >
          <Globe size={15} className="qc-icon" />
          {t('联网搜索')}
        </Button>
        <Menu
          open={isOpen}
          onClose={() => setIsOpen(false)}
          anchor={anchor}
          label={t('联网搜索')}
          titled
          items={options.map(([value, label, Icon]) => ({
            label: t(label),
            icon: <Icon size={17} className="qc-icon" />,
            active: search === value,
            onSelect: () => setSearch(value),
          }))}
        />
        <span>
          {t('可用余额')}{' '}
          <TermHint text={t('价签 = 花 1 元大约能写多少字，¥ 越多越贵；聊得越久每轮越贵，费用以账单为准')} />
        </span>
      </Line>
    </Tile>
  )
}

function SettingsRows() {
  const { t } = useI18n()
  const [isOn, setIsOn] = useState(true)
  return (
    <Rows>
      <RowLink icon={<ShieldCheck size={19} className="qc-icon" />} href="#/me" end={t('登录设备')}>
        {t('账号与安全')}
      </RowLink>
      <RowButton icon={<Pencil size={19} className="qc-icon" />} onClick={() => {}}>
        {t('记忆')}
        <SpotlightDot feature="memory" />
      </RowButton>
      <RowLabel
        icon={<Layers2 size={19} className="qc-icon" />}
        end={<Switch checked={isOn} onChange={setIsOn} />}
      >
        {t('联网搜索')}
      </RowLabel>
      <RowButton icon={<Trash2 size={19} className="qc-icon" />} danger onClick={() => {}}>
        {t('删除')}
      </RowButton>
    </Rows>
  )
}

function Lists() {
  const { t } = useI18n()
  return (
    <Tile title="Rows · Card · ScrollArea">
      <SettingsRows />
      <Card
        title={t('资金流水')}
        extra={
          <a className="qc-more" href="#/wallet">
            {t('更多')}
          </a>
        }
        flush
      >
        <ScrollArea>
          <table className="qc-table">
            <thead>
              <tr>
                {['时间', '类型', '说明'].map(name => (
                  <th key={name}>{t(name)}</th>
                ))}
                <th className="is-num">{t('金额')}</th>
              </tr>
            </thead>
            <tbody>
              {LEDGER.map(([time, kind, amount]) => (
                <tr key={time}>
                  <td>{time}</td>
                  <td>{t(kind)}</td>
                  <td>{t('一个账号，装下你需要的所有模型')}</td>
                  <td className="is-num">
                    <b>{amount}</b>
                  </td>
                </tr>
              ))}
            </tbody>
          </table>
        </ScrollArea>
      </Card>
    </Tile>
  )
}

function Figures() {
  const { t } = useI18n()
  return (
    <Tile title="Hero · Amount · Kpi">
      <Hero>
        <p className="qc-hero-label">{t('可用余额')}</p>
        <Amount>¥1,286.5000</Amount>
        <Button variant="primary">{t('充值')}</Button>
      </Hero>
      <div className="qc-kpis">
        <Kpi label={t('模型请求数')} value="18,630" onClick={() => {}} />
        <Kpi label={t('错误率')} value="6.4%" tone="danger" />
        <Kpi label={t('处理中')} value="3" tone="warn" />
        <Kpi label={t('正常')} value="99.2%" />
      </div>
    </Tile>
  )
}

function PageSample() {
  const { t } = useI18n()
  return (
    <Tile title="Screen · PageHeader">
      <div className="kit-screen">
        <Screen
          header={
            <PageHeader
              title={t('账号与安全')}
              back="/me"
              actions={
                <Button small variant="primary">
                  {t('保存')}
                </Button>
              }
            />
          }
        >
          <SettingsRows />
          <ListEnd />
        </Screen>
      </div>
    </Tile>
  )
}

const container = document.getElementById('root')
if (container) languageReady.then(() => createRoot(container).render(<KitPage />))
