#pragma once
#include <QString>

// Open the importers of electronic documents with an access key filled in, and return at once. They raise where the program
// has no such importer.
namespace nArqSFuncoes_U {

void ImportarNFE(const QString &chaveAcesso);
void ImportarCTE(const QString &chaveAcesso);

/// The XML of an NF-e as the portal's DANFE page gives it, for which it waits; empty when nothing was read. Without the page
/// the person is warned.
QString PegarDadosDANFE(const QString &chaveAcesso, bool fecharForm);

}
