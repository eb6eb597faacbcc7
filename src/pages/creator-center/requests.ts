import { plainEndpoint } from '@/shell/plain-endpoint'

export const { get: creatorCenterGet, post: creatorCenterPost } = plainEndpoint('creator_center.php')
