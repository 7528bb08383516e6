#pragma once
#include "nTipos.h"
#include <QStringList>
#include <vector>

namespace nSefazSCChromeArquivo_U {

/// An NF-e that was fetched.
struct TnXMLSefaz {
    QString ChaveAcesso, XML;
};

/// What a job of Santa Catarina's portal leaves: a zip file for each NF-e, and its messages as a tree in JSON.
class TnSefazSCChromeArquivo {
public:
    /// The folder exists, and ends with its separator.
    static QString GetCaminho();
    static QString GetCaminhoArquivoXML(const QString &chave);
    static QString GetAjustarChave(QString identificador, const QStringList &remover);
    /// False when the file has no document; a damaged one raises.
    static bool DescompactarXmlNFe(QString &xml, const QString &arquivoZip);

    /// The documents that can be read. Each of the others adds a message to the job's tree.
    std::vector<TnXMLSefaz> GerarListaXML(const QStringList &identificadores, const QString &jsonMensagem);
    const QString &GetJSONMensagem() const { return jsonMensagem; }

    /// One node of the tree.
    static QString AddMensagem(const QString &texto, TnTipoMensagem tipo);
    /// The number of its picture.
    static int GetTipoMensagem(TnTipoMensagem tipo);

private:
    QString jsonMensagem;
};

}
