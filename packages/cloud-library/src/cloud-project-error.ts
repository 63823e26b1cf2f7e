/** The only kind of failure whose text reaches a client. */
export class CloudProjectError extends Error {
  readonly status: number

  constructor(status: number, message: string) {
    super(message)
    this.status = status
  }
}
