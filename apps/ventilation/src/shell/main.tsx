import '@marlox/ui/styles.css'
import { createRoot } from 'react-dom/client'
import { VentStudio } from './vent-studio.tsx'

createRoot(document.getElementById('root')!).render(<VentStudio />)
