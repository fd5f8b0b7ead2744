/** What a resume membership gives. Each row says what the app really does: whoever changes that changes it here, too. */
export interface Privilege {
  icon: string
  name: string
  /** What everybody has of it. */
  free: string
  member: string
  equity: string
  /** Belongs to the lifetime membership alone. */
  ifLife?: boolean
}

export const equityList: Privilege[] = [
  { icon: 'i-tabler-files', name: '简历份数', free: '中英文各1份', member: '不限', equity: '为每个岗位准备一份简历，份数不限。也可以把任意一份复制下来，在副本上修改。' },
  { icon: 'i-tabler-language', name: '一键翻译', free: '', member: '不限', equity: '中文简历一键生成英文版，英文简历一键生成中文版。译文由程序自动生成，投递前请自行核对。' },
  { icon: 'i-tabler-template', name: '简历模板', free: '基础模板', member: '全部模板', equity: '所有标有“会员”的模板都可以使用，写好的简历随时可以换上。' },
  { icon: 'i-tabler-photo', name: '简历背景', free: '基础背景', member: '全部背景', equity: '所有会员专属的页面背景都可以使用，下载后没有水印。' },
  { icon: 'i-tabler-download', name: '简历下载', free: '每天5份', member: '不限', equity: '下载PDF和图片，每天的份数不限。' },
  { icon: 'i-tabler-file-import', name: '简历导入', free: '1次', member: '不限', equity: '上传已有的简历文件，自动填入各个模块，次数不限。' },
  { icon: 'i-tabler-bulb', name: '案例与建议', free: '部分', member: '全部', equity: '查看全部优秀案例，以及对简历的每一条优化建议。' },
  { icon: 'i-tabler-file-type-docx', name: 'Word下载', free: '', member: '终身会员', equity: '把简历下载为Word文档，在电脑上继续修改。', ifLife: true },
]
