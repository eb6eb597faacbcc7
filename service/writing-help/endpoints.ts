import type { Endpoint } from '../core/call.ts'
import { bookAnalysis } from './answers/book_analysis_v3.ts'
import { home } from './answers/home.ts'
import { writingWorkbench } from './answers/writing_workbench.ts'

export const writingHelpEndpoints: Record<string, Endpoint> = {
  'book_analysis_v3.php': bookAnalysis,
  'home.php': home,
  'writing_workbench.php': writingWorkbench,
}
