#pragma once

class TField;

/// Raises for a value that lies below the field's MinValue or above its MaxValue. Registries ask when a row is stored, processes when
/// their parameters are used or somebody types into their grid.
void ConferirLimites(const TField &campo);
