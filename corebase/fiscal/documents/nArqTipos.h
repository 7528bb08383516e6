#pragma once
#include "nDateTime.h"
#include <vector>

namespace nArqTipos {

/// A document that came from the cloud portal.
struct TnXMLVyk {
    QString XML, CaminhoArquivo;
    TDateTime DataEmissao, DataEntrada;
    QString Situacao;
};
using TnXMLVykList = std::vector<TnXMLVyk>;

}
