import { open } from './moves'

export const openCategoryList = () => open('/category')
export const openNewCategory = () => open('/category/new')
export const openCategory = (id: string) => open(`/category/${id}`)
