import { by, get, post, quiet, record, seconds, values } from '../call-builders'
import type { BookAnalysisRecord, BookAnalysisRow, BookIdea, NewAnalysis } from '../records/book-analysis'
import type { Id, PageLimitQuery, ListPage } from '../records/reply'

interface SceneText {
  content: string
  analysis_type: string
  book_title: string
  book_author: string
}

interface KnownBook {
  book_title: string
  book_author: string
  platform: string
}

/** They cost words and take minutes. */
const analysis = { ...seconds(600), ...quiet }

export const bookAnalysisCalls = {
  analyzeScene: post<NewAnalysis>('book_analysis_v3.php', 'analyze_scene', analysis)(values<SceneText>()),
  analyzeFull: post<NewAnalysis>('book_analysis_v3.php', 'analyze_full', analysis)(values<KnownBook>()),
  getBookAnalysisHistory: get<ListPage<BookAnalysisRow>>(
    'book_analysis_v3.php',
    'get_history_list',
  )(values<PageLimitQuery>()),
  getBookAnalysisDetail: get<BookAnalysisRecord>('book_analysis_v3.php', 'get_history_detail')(by('id')),
  generateImitationThinking: post<BookIdea>(
    'book_analysis_v3.php',
    'generate_imitation',
  )(values<{ log_id: Id }>()),
  saveImitationThinking: post(
    'book_analysis_v3.php',
    'save_imitation',
  )(values<{ log_id: Id; imitation_thinking: string }>()),
  fetchBookContent: post('book_analysis.php', 'fetch_book')(record),
  favoriteTechnique: post('book_analysis.php', 'favorite_technique')(record),
  getBookAnalysisFavorites: get('book_analysis.php', 'get_favorites')(record),
  deleteBookAnalysisLog: post('book_analysis.php', 'delete_log')(record),
}
