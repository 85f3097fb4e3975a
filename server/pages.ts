/** The web pages of the server itself, which the app shows in a frame. */

const page = (title: string, content: string) => `<!doctype html>
<html lang="zh-CN">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${title}</title>
<style>
  body { margin: 0; padding: 20px 20px 48px; color: #1f2329; font: 15px/1.75 system-ui, 'PingFang SC', 'Noto Sans CJK SC', sans-serif }
  h1 { margin: 0 0 4px; font-size: 20px }
  h2 { margin: 24px 0 4px; font-size: 16px }
  p { margin: 8px 0 }
  small { color: #6f737e }
</style>
<h1>${title}</h1>
${content}`

/**
 * Numbers follow the place in the list, counted from 1, so moving or inserting a section renumbers
 * those after it. The first text of an entry is the heading, and each further one becomes a
 * paragraph. Texts go in as HTML, unescaped.
 */
const sections = (list: [heading: string, ...paragraphs: string[]][]) =>
  list
    .map(([heading, ...paragraphs], index) =>
      [`<h2>${index + 1}. ${heading}</h2>`, ...paragraphs.map(text => `<p>${text}</p>`)].join('\n'),
    )
    .join('\n')

/**
 * Put together once, when the module loads, after `page` and `sections` have been defined; as
 * constants they cannot be used any earlier.
 */
const termsOfService = page(
  '用户协议',
  `<small>自 2026 年 1 月 1 日起生效</small>
<p>欢迎使用 Pellarin。开始使用前，请阅读本协议；您登录或继续使用，即表示同意以下内容。</p>
${sections([
  [
    '服务内容',
    'Pellarin 帮助企业员工在手机上管理客户、工单、审批与日程。具体功能以您所在企业开通的范围为准。',
  ],
  [
    '账号',
    '账号由您所在的企业开通，或由您自行注册。请妥善保管密码和短信验证码，不要转借他人。',
    '您离开企业后，企业管理员可以停用您在该企业的账号。',
  ],
  ['企业数据', '您录入的客户、合同等业务数据归您所在的企业所有，我们仅按企业的指示处理。'],
  ['使用规范', '请勿上传违法、侵权或含有恶意程序的内容，也不要以技术手段干扰服务的正常运行。'],
  ['服务中断', '系统维护前我们会提前通知。因网络、设备等原因造成的中断，我们会尽快恢复。'],
  ['协议变更', '协议更新后会在此页面公布。如不同意更新内容，您可以停止使用并注销账号。'],
])}`,
)

/**
 * An entry may hold several paragraphs under one number: the second section lists three
 * permissions, each in a paragraph of its own.
 */
const privacyPolicy = page(
  '隐私政策',
  `<small>自 2026 年 1 月 1 日起生效</small>
<p>我们只收集提供服务所必需的信息，并告诉您用在哪里。</p>
${sections([
  [
    '我们收集的信息',
    '姓名、手机号、邮箱和头像，用于登录和在企业内识别您的身份。',
    '设备标识，用于核对企业的设备白名单。',
  ],
  [
    '需要您授权的权限',
    '位置：外勤签到和填写地址时使用。',
    '相机与相册：上传头像和附件时使用。',
    '电话：您点击呼叫客户时使用。',
  ],
  [
    '信息的共享',
    '业务数据仅对您所在企业中有相应权限的同事可见。未经您同意，我们不会向第三方提供您的个人信息。',
  ],
  ['保存与删除', '账号注销后，您的个人信息将被删除，法律另有规定的除外。'],
  ['您的权利', '您可以在「我的 - 账号管理」中查看和修改个人信息，也可以在「我的」中注销账号。'],
])}`,
)

/**
 * Keys are whole paths, so a lookup needs the exact path. For other paths it gives undefined,
 * although the type promises a string.
 */
export const webPages: Record<string, string> = {
  '/service/mobile/terms-of-service.html': termsOfService,
  '/service/mobile/privacy-policy.html': privacyPolicy,
}

/**
 * Has no path in `webPages`, so whoever serves pages has to choose it explicitly.
 */
export const placeholderPage = page(
  '网页版功能',
  '<p>这个页面由正式服务器提供，示例服务器中没有它的内容。</p>',
)
