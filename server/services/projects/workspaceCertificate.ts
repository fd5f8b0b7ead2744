/*
 * Draws a landscape certificate of 794 by 562 units as one string of SVG markup, from a
 * workspace's names and dates. Centred text goes through one local helper that also escapes it,
 * while the organiser's right-aligned name is escaped where it is inserted. Nothing is stored or
 * looked up here.
 */
import type { Workspace } from '@domain/projects/workspace'
import { escapeHtml } from '@domain/richText'
import { fittingSize, qrCodePath } from '../posters'

/**
 * Turns 2024-03-01 into 2024.03.01.
 */
const dotted = (date: string) => date.replaceAll('-', '.')

/** The certificate of completion as an SVG. Its QR code leads to `address`, where it can be verified. */
export function certificateSvg(workspace: Workspace, certId: string, address: string) {
  const { userName, projectName, gmtStart, gmtEnd } = workspace
  // An empty organiser also falls back to the default, because of `||`.
  const organiser = workspace.organiser || 'Velto简历'
  // 397 is half the width of 794. `text` is escaped but `more` goes in as raw attributes, so pass
  // only fixed markup there.
  const line = (y: number, size: number, text: string, more = '') => `<text x="397" y="${y}" font-size="${size}" text-anchor="middle" ${more}>${escapeHtml(text)}</text>`
  const bold = 'font-weight="700" fill="#1F2329"'
  // Later shapes paint over earlier ones, so the background comes first. Text without its own
  // `fill` inherits the grey set here.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="794" height="562" viewBox="0 0 794 562" fill="#5A6069" style="display:block">
<rect width="794" height="562" fill="#FFFDFB"/><rect x="18" y="18" width="758" height="526" fill="none" stroke="#F75A45" stroke-width="2"/><rect x="26" y="26" width="742" height="510" fill="none" stroke="#F9C9C0"/>
<path d="M18 98V18h80M776 464v80h-80M18 464v80h80M776 98V18h-80" fill="none" stroke="#F75A45" stroke-width="8"/>
${line(104, 44, '结业证书', 'font-weight="700" fill="#C93A27" letter-spacing="12"')}
${line(134, 13, `证书编号 ${certId}`)}
${line(200, fittingSize(userName, 36, 620), userName, bold)}<path d="M257 218h280" stroke="#E3D5CF"/>
${line(256, 17, `于 ${dotted(gmtStart)} 至 ${dotted(gmtEnd)} 参加`)}
${line(298, fittingSize(projectName, 27, 620), `《${projectName}》`, bold)}
${line(338, 17, '完成全部实践任务，准予结业。')}
<g text-anchor="end"><text x="716" y="466" font-size="${fittingSize(organiser, 17, 240)}" ${bold}>${escapeHtml(organiser)}</text><text x="716" y="494" font-size="14">${dotted(gmtEnd)}</text></g>
<g fill="#1F2329">${qrCodePath(address, 331, 362, 132)}</g>${line(518, 12, '扫码核对')}
<g fill="none" stroke="#F75A45" opacity=".85"><circle cx="112" cy="462" r="38" stroke-width="3"/><circle cx="112" cy="462" r="31"/><path d="m97 463 11 11 20-23" stroke-width="6" stroke-linecap="round" stroke-linejoin="round"/></g></svg>`
}
