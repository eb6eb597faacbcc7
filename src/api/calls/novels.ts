import { by, del, get, multipart, paid, post, quiet, record, retry } from '../call-builders'
import { uploadCover } from '../picture-upload'
import type { Novel, NovelTemplate } from '../records/novel'
import type { Id } from '../records/reply'

/** In the picture's own pixels. */
export interface CropRect {
  x: number
  y: number
  width: number
  height: number
}

export const novelCalls = {
  getNovels: get<Novel[]>('novel.php', 'list')(),
  getNovel: get<Novel>('novel.php', 'detail')(by('id')),
  getNovelDetail: get<Novel & { novel?: Novel }>('novel.php', 'detail')(record),
  createNovel: post<{ novel_id?: Id; id?: Id }>('novel.php', 'create')(record),
  updateNovel: post('novel.php', 'update')(record),
  updateNovelCover: post('novel.php', 'update_cover', multipart)(record),
  deleteNovel: del('novel.php', 'delete')(by('id')),
  getSelectedNovels: get<Novel[]>('novel.php', 'get_selected_novels')(),
  saveSelectedNovels: post('novel.php', 'save_selected_novels')((ids: Id[]) => ({ novel_ids: ids })),
  insertNovelToFirst: post('novel.php', 'insert_novel_to_first')(by('novel_id')),
  getCharacters: get('novel.php', 'get_characters')(by('novel_id')),
  generateOutline: post('novel.php', 'generate_outline')(record),
  saveOutline: post('novel.php', 'save_outline', retry)(record),
  saveNewOutline: post('novel.php', 'save_new_outline', retry)(record),
  saveCharacters: post('novel.php', 'save_characters', retry)(record),
  generateBackground: paid('novel.php', 'generate_background'),
  generateCharacters: paid('novel.php', 'generate_characters', quiet),
  generatePlot: paid('novel.php', 'generate_plot'),
  generateHighlights: paid('novel.php', 'generate_highlights'),
  generateShortStoryTemplate: post<NovelTemplate & { template_data?: string | Record<string, unknown> }>(
    'novel.php',
    'auto_select_template',
    quiet,
  )(record),
  generateShortStoryBackground: paid('novel.php', 'generate_background'),
  generateShortStoryCharacters: paid('novel.php', 'generate_characters', quiet),
  generateShortStoryPlot: paid('novel.php', 'generate_plot'),
  auditNovelInput: post('novel.php', 'audit_novel_input')(record),
  auditTexts: post('novel.php', 'audit_texts')(record),

  getTemplates: get<NovelTemplate[]>('template.php', 'list')(),
  getTemplate: get<NovelTemplate>('template.php', 'detail')(by('id')),
  createTemplate: post('template.php', 'create')(record),
  updateTemplate: post('template.php', 'update')(record),
  deleteTemplate: del('template.php', 'delete')(by('id')),
  generateStyle: post('template.php', 'generate_style')(record),

  generateCover: post('generate_cover.php')(record),
  generateAICover: paid('generate_cover.php', 'ai_generate', quiet),
  generateDefaultCover: post('generate_cover.php', 'default_generate', quiet)(record),
  uploadAndCropCover: ({ image, cropRect }: { image: Blob; cropRect: CropRect }) =>
    post('generate_cover.php', 'upload_crop', { ...multipart, ...quiet })(record)({
      image,
      cropRect: JSON.stringify(cropRect),
    }),
  uploadCover,
}
