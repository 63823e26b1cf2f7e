/*
 * Joins the editor, the order form and the calculation into one page object, and keeps which tab
 * and which dialog are open. The form is built on the editor, and the calculation on both, so
 * their construction order matters. Commands that may need an answer first set a dialog; the
 * dialog then calls the command that does the work, which closes it on success.
 */
import type { TableKind } from '../model/order.ts'
import { takeOptimizerWorker } from '../optimiser/worker-slot.ts'
import { deleteSavedCalculation, saveCalculation } from '../store/saved-calculations.ts'
import type { CuttingWorkspaceStore } from '../store/workspace-store.ts'
import { Observable } from './observable.ts'
import { Calculation } from './run/calculation.ts'
import { OrderForm } from './workspace/order-form.ts'
import { WorkspaceEditor } from './workspace/workspace-editor.ts'

export type PageTab = 'calculation' | 'saved' | 'warehouse'

type PageDialog =
  | { name: 'help' | 'context-help' | 'save' }
  | { name: 'clear'; table: TableKind }
  | { name: 'open-saved'; id: string }

/** The parts of the page's state, with its tab and dialog and the commands that lead from one to another. */
export class CuttingPage extends Observable<{ tab: PageTab; dialog?: PageDialog }> {
  readonly editor: WorkspaceEditor
  readonly form: OrderForm
  readonly calculation: Calculation

  constructor(store: CuttingWorkspaceStore) {
    super({ tab: 'calculation' })
    this.editor = new WorkspaceEditor(store)
    this.form = new OrderForm(this.editor)
    this.calculation = new Calculation(this.editor, this.form, takeOptimizerWorker)
    // An offer takes the place of any dialog but the one in which the user is typing a name.
    this.calculation.subscribe(() => {
      // During `save` the offer stays in the calculation's state, and it appears once that dialog
      // closes.
      if (this.calculation.state.offer && this.state.dialog?.name !== 'save') this.closeDialog()
    })
  }

  readonly selectTab = (tab: PageTab): void => this.set({ tab })
  /**
   * The key has to be present with `undefined`: `set` merges the keys it is given, so an empty
   * object would leave the dialog open.
   */
  readonly closeDialog = (): void => this.set({ dialog: undefined })
  readonly showHelp = (): void => this.set({ dialog: { name: 'help' } })
  readonly showContextHelp = (): void => this.set({ dialog: { name: 'context-help' } })

  readonly askForName = (): void => {
    if (this.form.reportValidity()) this.set({ dialog: { name: 'save' } })
  }

  async save(name: string): Promise<void> {
    // If the commit rejects, the next line is not reached: the dialog stays open with the typed
    // name and can tell the failure.
    await this.editor.commitWorkspace(workspace => saveCalculation(workspace, name))
    this.closeDialog()
  }

  async clearTable(table: TableKind, confirmed: boolean): Promise<void> {
    // A first call with `confirmed` false that clears nothing opens the `clear` dialog, whose
    // button calls again with true; once done, the same line closes it.
    const done = await this.form.clearTable(table, confirmed)
    this.set({ dialog: done ? undefined : { name: 'clear', table } })
  }

  readonly deleteSaved = (id: string): Promise<void> =>
    this.editor.runAction(() =>
      this.editor.commitWorkspace(workspace => deleteSavedCalculation(workspace, id)),
    )

  /** Opens the calculation at once only when that loses nothing. */
  readonly askToOpenSaved = (id: string): Promise<void> =>
    this.editor.runAction(async () => {
      if (await this.form.hasUnsavedWork()) this.set({ dialog: { name: 'open-saved', id } })
      else await this.openSaved(id)
    })

  async openSaved(id: string): Promise<void> {
    // The running calculation is given up before the form is replaced, as it belongs to the order
    // being left.
    this.calculation.abandon()
    await this.form.openSaved(id)
    this.set({ tab: 'calculation', dialog: undefined })
  }
}
