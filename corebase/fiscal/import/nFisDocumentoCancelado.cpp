#include "nFisDocumentoCancelado.h"
#include "nFisDPImportarLctoFis_U.h"
#include "nFisImportarComplementos.h"
#include "nFisImportarDocumentos.h"
#include "nFisSfuncoesChaves_U.h"
#include "nFisSfuncoesContabilizacao_U.h"
#include "nUtilDB.h"

namespace nFisDPImportarLctoFis_U {

namespace {

constexpr char DaEntrada[] =
    "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and CODIGOPESSOA = :PESSOA and NUMERONF = :NUMERO and DATALCTOFIS = :DATA "
    "and coalesce(ESPECIENF, '') = coalesce(cast(:ESPECIE as varchar(60)), '') "
    "and coalesce(SERIENF, '') = coalesce(cast(:SERIE as varchar(60)), '')";

void ZerarColunas(const QString &tabela, const QStringList &colunas, const QString &condicao, const VariantList &valores)
{
    ExecutarSQLDireto(QString("update %1 set %2 = 0 where ").arg(tabela, colunas.join(" = 0, ")) + condicao, valores);
}

/// What the import leaves at 0 in such a row.
template <class Registro> QStringList ColunasZeradas(const QString &tabela)
{
    using enum TnRegraCampo;
    QStringList colunas;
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
    for (const auto retidos = ExecutarSQL("select CHAVELCTOFISENTRETIDO from LCTOFISENTRETIDO where " + condicao, valores); !retidos->Eof();
         retidos->Next()) {
        const QString origem = nFisSfuncoes_U::TnFisFuncoes::PegarChaveOrigem("C", retidos->Fields(0).AsInteger());
        const QString limite =
            nFisSfuncoes_U::LimiteDosContabilizados(empresa, "CODIGOEMPRESA = :EMPRESA and CHAVEORIGEM = :ORIGEM", {empresa, origem});
        if (!limite.isEmpty())
            throw Exception("Os impostos retidos desta nota já foram contabilizados em período limitado para este usuário.\r\n" + limite);
        for (const bool definitivo : {true, false})
            nFisSfuncoes_U::ExcluirLctosContabilizados(empresa, origem, definitivo, false);
    }
}

struct TnDocumento {
    QString Lado;
    int64_t Empresa, Chave;

    void Zerar(const QString &filha, const QStringList &colunas) const
    {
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
        if (const Variant entrada = PegarValorCampo("LCTOFISENT", QString(ColunasDaEntrada).replace(';', ", "),
                                                    "CODIGOEMPRESA = :EMPRESA and CHAVELCTOFISENT = :CHAVE", {empresa, chave});
            !entrada.IsNull()) {
            ZerarRetidosDaEntrada(entrada.AsList(), chave);
            // A fixed asset that wasn't bought gives no credit.
            ZerarColunas("LCTOBEM", {"VALORCONTABIL", "VALORCREDITOICMS"}, DaEntrada, entrada.AsList());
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
    documento.Zerar<TnInsLctoFisComplementar>("COMPL");
    documento.Zerar<TnInsLCTOFISCFOPDET>("CFOPDET");
    documento.Zerar<TnInsLctoFisDifal>("DIFAL");
}

void ZerarRetidosDaEntrada(const VariantList &entrada, int64_t chave)
{
    const QStringList colunas = ColunasZeradas<TnLctoFisEntRetido>("LCTOFISENTRETIDO");
    const std::pair<QString, VariantList> ligacoes[] = {{"CODIGOEMPRESA = :EMPRESA and CHAVELCTOFISENT = :CHAVE", {entrada.front(), chave}},
                                                        {QString("CHAVELCTOFISENT is null and ") + DaEntrada, entrada}};
    for (const auto &[condicao, valores] : ligacoes) {
        DescontabilizarRetidos(entrada.front().AsInteger(), condicao, valores);
        ZerarColunas("LCTOFISENTRETIDO", colunas, condicao, valores);
    }
}

void ExcluirBensDaEntrada(const VariantList &entrada)
{
    // A note with IPI is stored as one entry for each CFOP, and the credits belong to all of them.
    if (!PegarTemRegistro("LCTOFISENT", DaEntrada, entrada))
        LimpaRegistro("LCTOBEM", DaEntrada, entrada);
}

void CorrigirBensDaEntrada(const VariantList &antes, const VariantList &depois)
{
    constexpr size_t Pessoa = 2, Data = 4;
    if (antes == depois || PegarTemRegistro("LCTOFISENT", DaEntrada, antes))
        return;
    QString sql = "update LCTOBEM set CODIGOPESSOA = :P, NUMERONF = :N, DATALCTOFIS = :D, ESPECIENF = :E, SERIENF = :S";
    VariantList valores(depois.begin() + Pessoa, depois.end());
    if (antes[Data] != depois[Data]) {
        sql += ", DATALIMITECALCULO = case REGRACALCULO when 1 then cast(:R1 as date) when 2 then cast(:R2 as date) "
               "when 3 then cast(:R3 as date) else DATALIMITECALCULO end";
        for (const int regra : {1, 2, 3})
            valores.push_back(TnFisDPImportarLctoFis::CalcularDataLimite(depois[Data].AsDateTime(), regra));
    }
    valores.insert(valores.end(), antes.begin(), antes.end());
    ExecutarSQLDireto(sql + " where " + DaEntrada, valores);
}

}
