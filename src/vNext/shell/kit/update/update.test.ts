// @vitest-environment jsdom
import { keygenAsync, signAsync } from '@noble/ed25519'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { beginBusy, endBusy, ONBOARDING_GUIDE_BUSY_KEY } from '../../../core/flags/busy'
import type { UpdateEntry } from './check'

vi.mock('../../../core/settings', () => ({
  BUILD_SETTINGS: {
    publicHost: 'https://qichuan.test',
    mirrorHost: '',
    updatePublicKey: '',
    testFlightCode: 'own',
    apiMode: 'live',
  },
}))
const shell = vi.hoisted(() => ({
  installApk: vi.fn(async () => {}),
  downloadFile: vi.fn(async (_options: { readTimeout?: number }) => {}),
  isNative: true,
  onProgress: (_event: { url: string; bytes: number; contentLength: number }) => {},
}))
vi.mock('../../../core/device/platform', () => ({
  isNativeApp: () => shell.isNative,
  isNativeRuntime: () => shell.isNative,
  getNativePlatform: () => 'android-app',
}))
vi.mock('../../../core/device/nativeSse', () => ({
  loadNativeSse: async () => ({ installApk: shell.installApk }),
}))
vi.mock('@capacitor/core', () => ({ Capacitor: { isPluginAvailable: () => true } }))
vi.mock('@capacitor/filesystem', () => ({
  Directory: { Cache: 'CACHE' },
  Filesystem: {
    addListener: async (_name: string, listener: typeof shell.onProgress) => {
      shell.onProgress = listener
      return { remove: async () => {} }
    },
    downloadFile: shell.downloadFile,
    getUri: async ({ path }: { path: string }) => ({ uri: `file:///cache/${path}` }),
  },
}))
vi.mock('../device/appLifecycle', () => ({ onAppResume: () => () => {} }))

const { fetchUpdateManifest, pickAvailableUpdate, selectPlatformUpdate } = await import('./check')
const { installUpdate, isSlowDownload } = await import('./install')
const { parseIosUpdateBlock, parseUpdateManifest, verifyUpdateManifest } = await import('./manifest')
const { verifyUpdateSignature } = await import('./signature')
const { createUpdatePrompter } = await import('./updatePrompt')
const { useUpdateStore } = await import('./updateStore')
const { compareVersions } = await import('./versions')

const APK = 'https://qichuan.test/downloads/qichuan.apk'
const SHA = 'ab'.repeat(32)
const android = { versionCode: 200, versionName: '2.0.0', url: APK }
const manifest = (fields: object = {}, ios?: object) =>
  JSON.stringify({ android: { ...android, ...fields }, ...(ios && { ios }) })

const { secretKey, publicKey } = await keygenAsync()
const publicKeyHex = Buffer.from(publicKey).toString('hex')
const sign = async (...lines: (string | number)[]) =>
  Buffer.from(await signAsync(new TextEncoder().encode(lines.join('\n')), secretKey)).toString('base64')

describe('manifest', () => {
  it.each([
    ['a query', { url: `${APK}?x=1` }],
    ['a fragment', { url: `${APK}#x` }],
    ['credentials', { url: APK.replace('//', '//me@') }],
    ['another origin', { url: 'https://evil.test/downloads/a.apk' }],
    ['plain http', { url: APK.replace('https', 'http') }],
    ['a way out of the folder', { url: 'https://qichuan.test/downloads/../a.apk' }],
    ['a blank before the name', { versionName: ' 2.0.0' }],
    ['a version as text', { versionCode: '200' }],
    ['null for a digest', { sha256: null }],
    ['null for a signature', { sigV2: null }],
  ])('refuses %s', (_name, fields) => {
    expect(() => parseUpdateManifest(manifest(fields))).toThrow('版本清单格式不正确')
  })

  it('ignores a broken block for iPhones and trims a sound one', () => {
    const ios = {
      versionCode: '1.2',
      versionName: ' 1.2 ',
      url: 'https://testflight.apple.com/join/own',
      appId: 1234567,
    }
    const info = parseUpdateManifest(manifest({}, ios))
    expect(selectPlatformUpdate(info, true)).toEqual({
      code: '1.2',
      name: '1.2',
      apk: ios.url,
      appId: '1234567',
    })
    for (const url of ['https://evil.test', 'https://testflight.apple.com/join/other']) {
      expect(parseIosUpdateBlock({ ...ios, url })).toBeUndefined()
    }
    expect(selectPlatformUpdate(parseUpdateManifest(manifest()), true)).toBeNull()
  })

  const v1 = (code: number, minCode = 0) => sign('parley-update-v1', code, '2.0.0', APK, 0, minCode)
  const v2 = (sha256 = '') => sign('qichuan-update-v2', 200, '2.0.0', APK, 0, 0, sha256)
  const forged = () => sign('something else')

  it.each([
    ['v2 with digest', async () => ({ sha256: SHA, sigV2: await v2(SHA) }), 'verified-v2'],
    ['v2 without digest', async () => ({ sigV2: await v2() }), 'APK_HASH_REQUIRED'],
    [
      'v2 over another digest',
      async () => ({ sha256: SHA, sigV2: await v2('cd'.repeat(32)) }),
      'BAD_SIGNATURE',
    ],
    ['bad v2 beside good v1', async () => ({ sigV2: await forged(), sig: await v1(200) }), 'BAD_SIGNATURE'],
    ['v1 for 18', async () => ({ versionCode: 18, sig: await v1(18) }), 'verified-v1-transition'],
    ['v1 for 19', async () => ({ versionCode: 19, sig: await v1(19) }), 'V2_SIGNATURE_REQUIRED'],
    ['forged v1', async () => ({ versionCode: 18, sig: await forged() }), 'BAD_SIGNATURE'],
    ['unsigned 19', async () => ({ versionCode: 19 }), 'SIGNATURE_REQUIRED'],
    ['unsigned 18 that forces', async () => ({ versionCode: 18, minCode: 1 }), 'UNSAFE_UNSIGNED_MANIFEST'],
    ['unsigned 18', async () => ({ versionCode: 18, minCode: 0, sha256: SHA }), 'unsigned-transition'],
  ])('judges %s', async (_name, fields, expected) => {
    const text = manifest(await fields())
    const verdict = await verifyUpdateManifest(text, { publicKeyHex }).catch(error => error)
    expect(verdict.signature ?? verdict.code).toBe(expected)
    if (verdict.info) expect(verdict.info.sha256).toBe(expected === 'verified-v2' ? SHA : undefined)
  })

  it('calls every malformed signature or key bad', async () => {
    const good = await sign('x')
    expect(await verifyUpdateSignature(good, 'x', publicKeyHex)).toBe('ok')
    expect(await verifyUpdateSignature('', 'x', publicKeyHex)).toBe('unsigned')
    for (const bad of ['不是 base64', Buffer.alloc(63).toString('base64')]) {
      expect(await verifyUpdateSignature(bad, 'x', publicKeyHex)).toBe('bad')
    }
    expect(await verifyUpdateSignature(good, 'x', publicKeyHex.toUpperCase())).toBe('bad')
  })
})

it('compares versions part by part', () => {
  expect([compareVersions('1.2', '1.2.0'), compareVersions('1.10', '1.9'), compareVersions(3, '12')]).toEqual(
    [0, 1, -1],
  )
  for (const bad of ['0.1', '1.2.3.4', 'v1', '', null]) expect(compareVersions(bad, 1)).toBeNull()
})

it('reads a missing manifest as no update and other answers as failures', async () => {
  const answer = (status: number) => async () => new Response(manifest({ versionCode: 18 }), { status })
  expect(await fetchUpdateManifest(answer(404))).toBeNull()
  await expect(fetchUpdateManifest(answer(503))).rejects.toThrow('HTTP 503')
  const older = await fetchUpdateManifest(answer(200))
  expect(older?.signature).toBe('unsigned-transition')
  expect(await pickAvailableUpdate(older)).toBeNull()
})

describe('installUpdate', () => {
  const entry: UpdateEntry = { code: 200, name: '2.0.0', apk: APK, sha256: SHA, size: 1_000_000 }
  beforeEach(() => {
    vi.useFakeTimers()
    shell.installApk.mockClear()
  })
  afterEach(() => {
    vi.useRealTimers()
  })

  it('downloads with progress and hands the package over with its digest', async () => {
    const report = (bytes: number, url = APK) => shell.onProgress({ url, bytes, contentLength: 0 })
    shell.downloadFile.mockImplementationOnce(async () => {
      vi.advanceTimersByTime(8000)
      report(40 * 1024 * 8)
      report(1, 'https://elsewhere.test')
      expect(useUpdateStore.getState().progress).toEqual({
        bytes: 40 * 1024 * 8,
        total: 1_000_000,
        avgBps: 40 * 1024,
        slow: true,
      })
      report(900_000)
      expect(useUpdateStore.getState().progress?.slow).toBe(true)
    })
    await installUpdate(entry)
    expect(shell.installApk).toHaveBeenCalledWith({ path: '/cache/update-code200.apk', sha256: SHA })
    expect(useUpdateStore.getState()).toEqual({ installing: false, error: '', progress: null })
    expect(isSlowDownload(0, 7999)).toBe(false)
  })

  it('gives up a download that has gone silent, so that it can be tried again', async () => {
    // As Android reads: without a limit for ever.
    shell.downloadFile.mockImplementationOnce(
      ({ readTimeout }) =>
        new Promise((_, reject) => {
          if (readTimeout) setTimeout(() => reject(new Error('timeout')), readTimeout)
        }),
    )
    installUpdate(entry).catch(() => {})
    await vi.advanceTimersByTimeAsync(60_000)
    expect(useUpdateStore.getState()).toEqual({ installing: false, error: 'timeout', progress: null })
  })

  it.each([
    ['without a digest', { sha256: undefined }, '更新清单缺少有效的 APK SHA-256，拒绝安装'],
    ['of an older version', { code: 126 }, '更新版本或下载地址不合法，请重新检查更新'],
    [
      'from elsewhere',
      { apk: 'https://evil.test/downloads/a.apk' },
      '更新版本或下载地址不合法，请重新检查更新',
    ],
  ])('refuses a package %s', async (_name, fields, message) => {
    await expect(installUpdate({ ...entry, ...fields } as UpdateEntry)).rejects.toThrow(message)
    expect(useUpdateStore.getState()).toMatchObject({ installing: false, error: message })
    expect(shell.installApk).not.toHaveBeenCalled()
  })
})

describe('the prompt', () => {
  const entry: UpdateEntry = { code: 200, name: '2.0.0', apk: APK }
  const start = async (found: UpdateEntry) => {
    const prompter = createUpdatePrompter(async () => found)
    const stop = prompter.start()
    await Promise.resolve()
    await Promise.resolve()
    return { prompter, stop }
  }
  beforeEach(() => sessionStorage.clear())

  it('gives way to the welcome tour and comes back after it', async () => {
    const { prompter, stop } = await start(entry)
    expect(prompter.read()).toEqual({ entry, open: true })
    beginBusy(ONBOARDING_GUIDE_BUSY_KEY)
    expect(prompter.read().open).toBe(false)
    endBusy(ONBOARDING_GUIDE_BUSY_KEY)
    expect(prompter.read().open).toBe(true)
    stop()
  })

  it('leaves a user alone who downloads the update already, unless it is forced', async () => {
    useUpdateStore.setState({ installing: true })
    const forced = await start({ ...entry, minCode: 127 })
    expect(forced.prompter.read().open).toBe(true)
    forced.stop()

    const { prompter, stop } = await start(entry)
    const closeSurface = () => {
      beginBusy()
      endBusy()
    }
    closeSurface()
    expect(prompter.read().open).toBe(false)
    useUpdateStore.setState({ installing: false })
    closeSurface()
    expect(prompter.read().open).toBe(true)
    stop()
  })

  it('waits for open surfaces, and offers a skipped version again only when it is forced', async () => {
    beginBusy()
    const waiting = await start(entry)
    expect(waiting.prompter.read().open).toBe(false)
    endBusy()
    expect(waiting.prompter.read().open).toBe(true)
    waiting.prompter.skip()
    waiting.stop()

    for (const minCode of [126, 127]) {
      const { prompter, stop } = await start({ ...entry, minCode })
      expect(prompter.read().open).toBe(minCode === 127)
      stop()
    }
  })
})
