import { get, post, quiet, record } from '../call-builders'

export const creationCenterCalls = {
  getCreationTabs: get('creation_center.php', 'get_tabs')(),
  saveCreationTabs: post('creation_center.php', 'save_tabs')(record),
  getCreationItemOrder: get('creation_center.php', 'get_item_order')(record),
  saveCreationItemOrder: post('creation_center.php', 'save_item_order')(record),
  getCreationCharacters: get('creation_center.php', 'get_creation_characters')(record),
  getCreationWorlds: get('creation_center.php', 'get_creation_worlds')(record),
  getCreationStories: get('creation_center.php', 'get_creation_stories')(record),
  getCreationHistory: get('creation_center.php', 'get_history')(record),
  getCreationChats: get('creation_center.php', 'get_chats')(record),
  pinCreationChat: post('creation_center.php', 'pin_chat')(record),
  deleteCreationChat: post('creation_center.php', 'delete_chat')(record),
  recordHistory: post('creation_center.php', 'record_history', quiet)(record),
}
