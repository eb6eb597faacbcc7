import { plainEndpoint } from '@/shell/plain-endpoint'

export const { get: pointsMallGet, post: pointsMallPost } = plainEndpoint('points_mall.php')
