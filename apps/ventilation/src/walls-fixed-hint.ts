/** For whoever tries to move or delete walls that are already formed. */
export const WALLS_FIXED_HINT =
  'Перемещение и удаление стен доступны в режиме редактирования: нажмите ПКМ на стене и выберите «Редактировать стены»'
