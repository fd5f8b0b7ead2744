import './style.css'
import 'virtual:uno.css'
