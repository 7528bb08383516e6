/*
 * Gathers the units and products that a DRCST refers to, each once. A new unit becomes a 0190
 * record in the caller's list at once, and a map keeps a pointer to it. A product is noted only by
 * its code, with a message when its CEST is missing. Both lookups filter by the company in the
 * parameters, which must be set first.
 */
#include "nFisDRCSTICMSBloco0Controle.h"
#include "nFisDRCSTICMSSCEstruturaBloco0_U.h"
#include "nSQLTexto.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"

namespace nFisDRCSTICMSBloco0Controle0190 {

void TnDRCSTICMSSC0190::AdicionarRegistroNalista0190(const QString &unidade)
{
    if (unidade.isEmpty() || registros.contains(unidade))
        return;
    // Tested after the early return, so a repeated or empty unit passes even without a list.
    if (!Lista)
        throw Exception("O arquivo que recebe os registros 0190 não foi informado.");
    // Queried before the record is created, so that a failing query leaves no half-filled record
    // in the list.
    const QString descricao = GetDescricao0190(unidade);
    auto &registro = nFisDRCSTICMSSCEstruturaBloco0_U::TnRecordBloco0::CriarRecord(*Lista, "0190");
    registro["REG"] = "0190";
    registro["UNID"] = unidade;
    registro["DESCR"] = descricao;
    registros[unidade] = &registro;
}

QString TnDRCSTICMSSC0190::GetDescricao0190(const QString &unidade) const
{
    return PegarValorCampo("UNIDMEDIDANOME", "NOMEUN", "CODIGOEMPRESA = :EMPRESA and CODIGOUN = " + ValorParaSQL(unidade),
                           {parametros.CodigoEmpresa})
        .AsString();
}

static TnUtilitario<TnDRCSTICMSSC0190> controle;
TnDRCSTICMSSC0190 &ControleDRCSTICMSSC0190() { return CriarUtilitarios(controle); }
void ControleDRCSTICMSSC0190Destroy() { DesRegistrarUtilitarios(controle); }

}

namespace nFisDRCSTICMSBloco0Controle0200 {

void TnDRCSTICMSSC0200::LimparListas()
{
    // The setter empties the set too; a code left there would make later additions of that product
    // return early.
    SetALstRegistros0200({});
    semCEST.clear();
}

void TnDRCSTICMSSC0200::SetALstRegistros0200(const QStringList &outros)
{
    produtos = outros;
    listados = {produtos.begin(), produtos.end()};
}

void TnDRCSTICMSSC0200::AdicionarRegistroNalista0200(const QString &produto)
{
    if (listados.contains(produto))
        return;
    if (!ProdutoPossuiCEST(produto))
        semCEST << "Produto " + produto + " sem a informação do Código CEST. Campo obrigatório para DRCST.";
    produtos << produto;
    listados << produto;
}

QString TnDRCSTICMSSC0200::GetSQLCESTProduto()
{
    return "SELECT CODIGOCEST FROM PRODUTO WHERE CODIGOPRODUTO = :CodigoProduto AND CODIGOEMPRESA = :CodigoEmpresa";
}

bool TnDRCSTICMSSC0200::ProdutoPossuiCEST(const QString &produto) const
{
    // A code that isn't a number is searched as product -1.
    return !ExecutarSQL(GetSQLCESTProduto(), {VarToIntDef(produto, -1), parametros.CodigoEmpresa})->Fields(0).AsString().isEmpty();
}

static TnUtilitario<TnDRCSTICMSSC0200> controle;
TnDRCSTICMSSC0200 &ControleDRCSTICMSSC0200() { return CriarUtilitarios(controle); }
void ControleDRCSTICMSSC0200Destroy() { DesRegistrarUtilitarios(controle); }

}
