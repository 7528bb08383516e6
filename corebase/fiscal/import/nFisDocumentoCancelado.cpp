/*
 * Sets the amounts of a stored fiscal document to 0, table by table, leaving the rows in place.
 * For each child table the columns to clear are worked out from the import's own record type, and
 * one update then clears them under the document's company and key. An entry also has withheld
 * taxes and fixed assets outside those tables, found by its key or by the columns they repeat. The
 * accounting posting of the withheld taxes is taken back before they are cleared, and a limited
 * period stops that with an exception.
 */
#include "nFisDocumentoCancelado.h"
#include "nFisContabilizacao.h"
#include "nFisDPImportarLctoFis_U.h"
#include "nFisImportarComplementos.h"
#include "nFisImportarDocumentos.h"
#include "nUtilDB.h"

namespace nFisDPImportarLctoFis_U {

namespace {

void ZerarColunas(const QString &tabela, const QStringList &colunas, const QString &condicao, const VariantList &valores)
{
    // The join puts " = 0" after each column but the last, which gets it from the pattern: A and B
    // give "set A = 0, B = 0 where". The list needs at least one column.
    ExecutarSQLDireto(QString("update %1 set %2 = 0 where ").arg(tabela, colunas.join(" = 0, ")) + condicao, valores);
}

/// What the import leaves at 0 in such a row.
template <class Registro> QStringList ColunasZeradas(const QString &tabela)
{
    using enum TnRegraCampo;
    QStringList colunas;
    // The record is built empty just to walk its destinations; its values are ignored.
    Registro().ParaCada([&](const TnDestino &destino, const auto &) {
        const bool zera = destino.Regra == Zera || destino.Regra == SomaOuZera || destino.Regra == SeNovaOuZera;
        if (zera && TabelaCampoExiste(tabela, destino.Coluna)) // exits lack some
            colunas << destino.Coluna;
    });
    return colunas;
}

/// Nobody posts a document again that has no amounts left.
void DescontabilizarRetidos(int64_t empresa, const QString &condicao, const VariantList &valores)
{
    nFisContabilizacao::TnContabilizacao contabilizacao(empresa);
    contabilizacao.SomarRetidos(condicao, valores);
    // Thrown before Excluir, so the postings are still there when the period is limited.
    if (const QString limite = contabilizacao.Limite(); !limite.isEmpty())
        throw Exception("Os impostos retidos desta nota já foram contabilizados em período limitado para este usuário.\r\n" + limite);
    contabilizacao.Excluir();
}

struct TnDocumento {
    QString Lado;
    int64_t Empresa, Chave;

    void Zerar(const QString &filha, const QStringList &colunas) const
    {
        // Side and child name build both table and key: "ENT" with "CFOP" updates LCTOFISENTCFOP
        // by CHAVELCTOFISENT, and an empty child name means the header itself.
        ZerarColunas("LCTOFIS" + Lado + filha, colunas, QString("CODIGOEMPRESA = :EMPRESA and CHAVELCTOFIS%1 = :CHAVE").arg(Lado),
                     {Empresa, Chave});
    }
    template <class Registro> void Zerar(const char *filha) const { Zerar(filha, ColunasZeradas<Registro>("LCTOFIS" + Lado + filha)); }
};

}

void ZerarDocumento(const QString &lado, int64_t empresa, int64_t chave)
{
    const TnDocumento documento{lado, empresa, chave};
    if (lado == "ENT") {
        documento.Zerar<TnInsLctoFisEnt>("");
        documento.Zerar<TnInsLctoFisEntCFOP>("CFOP");
        documento.Zerar<TnInsItensEnt>("PRODUTO");
        documento.Zerar<TnInsPisCofinsEnt>("PISCOFINS");
        documento.Zerar<TnInsLctoFisEntSubTribut>("SUBTRIBUT");
        // The header is read because withheld documents and assets are also found by what they
        // repeat of it. If it is gone, both are skipped.
        if (const auto entrada =
                ExecutarSQL("select * from LCTOFISENT where CODIGOEMPRESA = :EMPRESA and CHAVELCTOFISENT = :CHAVE", {empresa, chave});
            !entrada->IsEmpty()) {
            const TnNotaDaEntrada nota = TnNotaDaEntrada::Ler(*entrada);
            ZerarRetidosDaEntrada(nota, chave);
            // A fixed asset that wasn't bought gives no credit.
            ZerarColunas("LCTOBEM", {"VALORCONTABIL", "VALORCREDITOICMS"}, TnNotaDaEntrada::Condicao, nota.Valores());
        }
    } else {
        documento.Zerar<TnInsLctoFisSai>("");
        documento.Zerar<TnInsLctoFisSaiCFOP>("CFOP");
        documento.Zerar<TnInsItemNFSA>("PRODUTO");
        documento.Zerar<TnInsPisCofinsSai>("PISCOFINS");
        documento.Zerar<TnInsSubTributSai>("SUBTRIBUT");
        documento.Zerar<TnLctoFisSaiRetido>("RETIDO");
        documento.Zerar<TnLctoFisSaiRetidoPagamento>("RETIDOPAGAMENTO");
        documento.Zerar("FUNRURAL", {"BASECALCULOFUNRURAL", "VALORFUNRURAL"});
    }
    documento.Zerar("SPEDC191", {"VALORFCPST"});
    documento.Zerar<TnInsLctoFisComplementar>("COMPL");
    documento.Zerar<TnInsLCTOFISCFOPDET>("CFOPDET");
    documento.Zerar<TnInsLctoFisDifal>("DIFAL");
}

void ZerarRetidosDaEntrada(const TnNotaDaEntrada &entrada, int64_t chave)
{
    const QStringList colunas = ColunasZeradas<TnLctoFisEntRetido>("LCTOFISENTRETIDO");
    // The second link asks for a null key, so no row falls under both and none is processed twice.
    const std::pair<QString, VariantList> ligacoes[] = {{"CODIGOEMPRESA = :EMPRESA and CHAVELCTOFISENT = :CHAVE", {entrada.Empresa, chave}},
                                                        {"CHAVELCTOFISENT is null and " + TnNotaDaEntrada::Condicao, entrada.Valores()}};
    for (const auto &[condicao, valores] : ligacoes) {
        DescontabilizarRetidos(entrada.Empresa.AsInteger(), condicao, valores);
        ZerarColunas("LCTOFISENTRETIDO", colunas, condicao, valores);
    }
}

}
