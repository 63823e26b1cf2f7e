/** A malformed request, as opposed to a fault of the program or of its data. */
export class InputError extends TypeError {
  override name = 'InputError'
}
