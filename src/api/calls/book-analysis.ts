import { by, get, post, quiet, record, seconds } from '../call-builders'

export const bookAnalysisCalls = {
  analyzeScene: post('book_analysis_v3.php', 'analyze_scene', { ...seconds(600), ...quiet })(record),
  analyzeFull: post('book_analysis_v3.php', 'analyze_full', { ...seconds(600), ...quiet })(record),
  getBookAnalysisHistory: get('book_analysis_v3.php', 'get_history_list')(record),
  getBookAnalysisDetail: get('book_analysis_v3.php', 'get_history_detail')(by('id')),
  generateImitationThinking: post('book_analysis_v3.php', 'generate_imitation')(record),
  saveImitationThinking: post('book_analysis_v3.php', 'save_imitation')(record),
  fetchBookContent: post('book_analysis.php', 'fetch_book')(record),
  favoriteTechnique: post('book_analysis.php', 'favorite_technique')(record),
  getBookAnalysisFavorites: get('book_analysis.php', 'get_favorites')(record),
  deleteBookAnalysisLog: post('book_analysis.php', 'delete_log')(record),
}
