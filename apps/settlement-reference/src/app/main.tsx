import '@marlox/ui/styles.css'
import { createRoot } from 'react-dom/client'
import { ReferenceApp } from './reference-app.tsx'

createRoot(document.getElementById('root')!).render(<ReferenceApp />)
