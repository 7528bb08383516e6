/*
 * Finds a company's FCONT option for the year of a day and keeps it in the inherited members, then
 * stamps its row once the file is generated. The search must come first, as the stamp uses the
 * DataOpcao it found.
 */
#include "nUtilFCONT.h"
#include "nDM.h"
#include "nLerRegistro.h"
#include "nUtilDB.h"

namespace nUtilFCONT {

TnUtilFCONT &UtilFCONT() { return TnSingleton<TnUtilFCONT>::GetInstance(); }

bool TnUtilFCONT::ProcurarOpcao(TDateTime dataBase)
{
    if (procurada != std::pair(CodigoEmpresa, dataBase)) {
        // Dropped before reading and set again only at the end, so a query that raises isn't
        // remembered as done.
        procurada.reset();
        TOpcaoFCONT &opcao = *this;
        // Empties only the inherited option fields; CodigoEmpresa stays.
        opcao = {};
        const int ano = YearOf(dataBase);
        const auto linha = ExecutarSQL("select O.*, O.UTILIZACENTCUSTO UTILIZACENTROCUSTO from OPCAOFCONT O "
                                       "where O.CODIGOEMPRESA = :EMPRESA and O.DATAOPCAO between :INICIO and :FIM order by O.DATAOPCAO",
                                       {CodigoEmpresa, EncodeDate(ano, 1, 1), EncodeDate(ano, 12, 31)});
        nUtilCache_U::LerRegistro(*linha, opcao);
        procurada.emplace(CodigoEmpresa, dataBase);
    }
    return !DataOpcao.Vazia();
}

void TnUtilFCONT::AtualizarInfoGeracao()
{
    if (!DataOpcao)
        return;
    const TDateTime agora = Now();
    ExecutarSQLDireto(
        "update OPCAOFCONT set DATAHORAGER = :AGORA, CODIGOUSUARIO = :USUARIO where CODIGOEMPRESA = :EMPRESA and DATAOPCAO = :OPCAO",
        {agora, nDMConexao.CodigoUsuario, CodigoEmpresa, DataOpcao});
    DATAHORAGER = agora;
    CODIGOUSUARIO = nDMConexao.CodigoUsuario;
    AtualizarDM("TnCtbDMOpcaoFCONT");
}

}
