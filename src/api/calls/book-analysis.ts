import { idAs, get, post, noLoadingIndicator, anyFields, timeoutSeconds, fieldsOf } from '../call-builders'
import type { BookAnalysisRecord, BookAnalysisRow, BookIdea, NewAnalysis } from '../records/book-analysis'
import type { Id, PageLimitQuery, ListPage } from '../records/reply'

interface SceneAnalysisRequest {
  content: string
  analysis_type: string
  book_title: string
  book_author: string
}

interface BookAnalysisRequest {
  book_title: string
  book_author: string
  platform: string
}

/**
 * An analysis costs credits and takes minutes. With the usual timeout, users could be charged without getting the
 * result.
 */
const analysisOptions = { ...timeoutSeconds(600), ...noLoadingIndicator }

export const bookAnalysisCalls = {
  analyzeScene: post<NewAnalysis>(
    'book_analysis_v3.php',
    'analyze_scene',
    analysisOptions,
  )(fieldsOf<SceneAnalysisRequest>()),
  analyzeFull: post<NewAnalysis>(
    'book_analysis_v3.php',
    'analyze_full',
    analysisOptions,
  )(fieldsOf<BookAnalysisRequest>()),
  getBookAnalysisHistory: get<ListPage<BookAnalysisRow>>(
    'book_analysis_v3.php',
    'get_history_list',
  )(fieldsOf<PageLimitQuery>()),
  getBookAnalysisDetail: get<BookAnalysisRecord>('book_analysis_v3.php', 'get_history_detail')(idAs('id')),
  generateImitationThinking: post<BookIdea>(
    'book_analysis_v3.php',
    'generate_imitation',
  )(fieldsOf<{ log_id: Id }>()),
  saveImitationThinking: post(
    'book_analysis_v3.php',
    'save_imitation',
  )(fieldsOf<{ log_id: Id; imitation_thinking: string }>()),
  fetchBookContent: post('book_analysis.php', 'fetch_book')(anyFields),
  favoriteTechnique: post('book_analysis.php', 'favorite_technique')(anyFields),
  getBookAnalysisFavorites: get('book_analysis.php', 'get_favorites')(anyFields),
  deleteBookAnalysisLog: post('book_analysis.php', 'delete_log')(anyFields),
}
