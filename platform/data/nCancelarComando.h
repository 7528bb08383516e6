#pragma once

class TnBanco;

/// From another thread: the statement that runs on this database now ends with an error. Nothing happens when none runs, or
/// where the engine can't do it.
void CancelarComando(TnBanco &banco);
