#pragma once
#include "nUtilDB.h"

/// The database to which the maker's customers report how they use the suite.
namespace nBaseEstatistica {

/// Open while it exists. "BaseEstatistica.txt" names the database; server, user and password are settings.
struct TnConexaoEstatistica : TnDMConexao {
    TnConexaoEstatistica();
};

/// How the details of a type of statistic are added up.
struct TnEstatInfo {
    const char *Nome = "";
    bool NomeEValor = false; ///< each row is a name and a number
    QStringList Distintos;   ///< fields whose values are counted
    QStringList Numericos;   ///< fields with a count, a sum and a maximum
};
const std::map<int64_t, TnEstatInfo> &PegarEstatisticasConfigCampos();

/// The format that the suite's databases have, when the reported one is another; else empty.
QString ChecarODS(const QString &versao);

/// Gives a dataset the fields and rows of a column INFORMACAO. False, and nothing changes, when that can't be read. Unpacked it is
///     <dados><campo nome="NOME"/><campo nome="QTDE" tipo="numero"/><linha NOME="FUNCATIVO" QTDE="12"/></dados>
bool LerInformacao(const QString &pacote, TnClientDataSet &detalhes);

}
