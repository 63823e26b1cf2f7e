import '@marlox/ui/styles.css'
import { createRoot } from 'react-dom/client'
import { WallThermalCalculator } from '../wall-thermal-calculator.tsx'

createRoot(document.getElementById('root')!).render(<WallThermalCalculator />)
