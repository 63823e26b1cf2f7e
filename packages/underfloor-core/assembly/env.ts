// The module's only imports; the name of this file is the name they are imported under.
export declare function pow(base: f64, exponent: f64): f64
export declare function log10(value: f64): f64
