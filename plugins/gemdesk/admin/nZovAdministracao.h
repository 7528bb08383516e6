#pragma once

class TnPacote;

// Classes whose menu entries depend on the installation. They are entered before the plug-in's declarations.

/// The viewer of import logs, which is offered where a folder for them is set.
void RegistrarLogImportacoes(TnPacote &pacote);
/// The editor of report sequences, and with it an entry for each report and sequence in the folders.
void RegistrarRelatorios(TnPacote &pacote);
