import {
  idAs,
  del,
  get,
  multipart,
  paid,
  post,
  noLoadingIndicator,
  anyFields,
  retry,
  fieldsOf,
} from '../call-builders'
import { uploadCover, type CoverImage } from '../picture-upload'
import type { NovelCharacter, PlannedCharacter } from '../records/character'
import type {
  CoverRequest,
  AiCoverRequest,
  NewWork,
  Novel,
  NovelTemplate,
  TemplateField,
  PlainCoverRequest,
} from '../records/novel'
import type { Id, ListPage } from '../records/reply'

/** The part of an uploaded image that becomes the cover, in pixels of the original image. */
export interface CropRect {
  x: number
  y: number
  width: number
  height: number
}

/** Changes of a novel. Fields that are left out keep their values. */
type NovelChange = Pick<Novel, 'id'> & Partial<Pick<Novel, 'title' | 'idea' | 'outline' | 'template_data'>>

type Cast = Partial<Record<'protagonists' | 'supportings', NovelCharacter[]>>
/**
 * The service sends the characters as a plain list, as a record with a list, or divided into `protagonists` and
 * `supportings`. The type allows all three.
 */
type StoredCast = Cast & NovelCharacter[] & ListPage<NovelCharacter>

interface NewOutline {
  novel_id: Id
  background: string
  plot: string
  highlights: string
  first_chapter_required_characters: string[]
  chapter_count: number | ''
}

interface ShortStoryCastRequest {
  title?: string
  idea: string
  category?: string
  template_id: Id
  background: string
}

interface TextAuditResult {
  pass?: boolean
  rejected?: boolean
  violation?: boolean
  detail?: string
  message?: string
}

interface NewTemplate {
  name: string
  category: string
  fields: TemplateField[]
}

export const novelCalls = {
  getNovels: get<Novel[]>('novel.php', 'list')(),
  getNovel: get<Novel>('novel.php', 'detail')(idAs('id')),
  getNovelDetail: get<Novel & { novel?: Novel }>('novel.php', 'detail')(fieldsOf<{ id: Id }>()),
  createNovel: post<{ novel_id?: Id; id?: Id }>('novel.php', 'create')(fieldsOf<NewWork>()),
  updateNovel: post('novel.php', 'update')(fieldsOf<NovelChange>()),
  updateNovelCover: post('novel.php', 'update_cover', multipart)(anyFields),
  deleteNovel: del('novel.php', 'delete')(idAs('id')),
  getSelectedNovels: get<Novel[]>('novel.php', 'get_selected_novels')(),
  saveSelectedNovels: post('novel.php', 'save_selected_novels')((ids: Id[]) => ({ novel_ids: ids })),
  insertNovelToFirst: post('novel.php', 'insert_novel_to_first')(idAs('novel_id')),
  getCharacters: get<StoredCast>('novel.php', 'get_characters')(idAs('novel_id')),
  generateOutline: post('novel.php', 'generate_outline')(anyFields),
  saveOutline: post('novel.php', 'save_outline', retry)(anyFields),
  saveNewOutline: post('novel.php', 'save_new_outline', retry)(fieldsOf<NewOutline>()),
  saveCharacters: post(
    'novel.php',
    'save_characters',
    retry,
  )(fieldsOf<{ novel_id: Id; characters: PlannedCharacter[] }>()),
  generateBackground: paid('novel.php', 'generate_background'),
  generateCharacters: paid<Cast, { novel_id: Id; background: string }>(
    'novel.php',
    'generate_characters',
    noLoadingIndicator,
  ),
  generatePlot: paid('novel.php', 'generate_plot'),
  generateHighlights: paid('novel.php', 'generate_highlights'),
  generateShortStoryTemplate: post<NovelTemplate & { template_data?: string | Record<string, unknown> }>(
    'novel.php',
    'auto_select_template',
    noLoadingIndicator,
  )(fieldsOf<{ idea: string; gender: string }>()),
  generateShortStoryBackground: paid('novel.php', 'generate_background'),
  generateShortStoryCharacters: paid<Cast, ShortStoryCastRequest>(
    'novel.php',
    'generate_characters',
    noLoadingIndicator,
  ),
  generateShortStoryPlot: paid('novel.php', 'generate_plot'),
  auditNovelInput: post('novel.php', 'audit_novel_input')(anyFields),
  auditTexts: post<TextAuditResult>('novel.php', 'audit_texts')(fieldsOf<{ texts: string[] }>()),

  getTemplates: get<NovelTemplate[]>('template.php', 'list')(),
  getTemplate: get<NovelTemplate>('template.php', 'detail')(idAs('id')),
  createTemplate: post('template.php', 'create')(fieldsOf<NewTemplate>()),
  updateTemplate: post('template.php', 'update')(fieldsOf<NewTemplate & { id: Id }>()),
  deleteTemplate: del('template.php', 'delete')(idAs('id')),
  generateStyle: post('template.php', 'generate_style')(anyFields),

  generateCover: paid<CoverImage, CoverRequest>('generate_cover.php', undefined, noLoadingIndicator),
  generateAICover: paid<CoverImage, AiCoverRequest>('generate_cover.php', 'ai_generate', noLoadingIndicator),
  generateDefaultCover: post<CoverImage>(
    'generate_cover.php',
    'default_generate',
    noLoadingIndicator,
  )(fieldsOf<PlainCoverRequest>()),
  uploadAndCropCover: ({ image, cropRect }: { image: Blob; cropRect: CropRect }) =>
    post<CoverImage>('generate_cover.php', 'upload_crop', { ...multipart, ...noLoadingIndicator })(anyFields)(
      {
        image,
        cropRect: JSON.stringify(cropRect),
      },
    ),
  uploadCover,
}
