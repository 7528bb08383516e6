#include "nFisDocumentoCancelado.h"
#include "nFisImportarComplementos.h"
#include "nFisImportarDocumentos.h"
#include "nUtilDB.h"

namespace nFisDPImportarLctoFis_U {

namespace {

constexpr char DaEntrada[] =
    "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and CODIGOPESSOA = :PESSOA and NUMERONF = :NUMERO and DATALCTOFIS = :DATA "
    "and coalesce(ESPECIENF, '') = coalesce(cast(:ESPECIE as varchar(60)), '') "
    "and coalesce(SERIENF, '') = coalesce(cast(:SERIE as varchar(60)), '')";

struct TnDocumento {
    QString Lado;
    int64_t Empresa, Chave;

    void Zerar(const QString &filha, const QStringList &colunas) const
    {
        ExecutarSQLDireto(QString("update LCTOFIS%1%2 set %3 = 0 where CODIGOEMPRESA = :EMPRESA and CHAVELCTOFIS%1 = :CHAVE")
                              .arg(Lado, filha, colunas.join(" = 0, ")),
                          {Empresa, Chave});
    }
    /// What the import leaves at 0 in such a row.
    template <class Registro> void Zerar(const char *filha) const
    {
        using enum TnRegraCampo;
        QStringList colunas;
        Registro().ParaCada([&](const TnDestino &destino, const auto &) {
            const bool zera = destino.Regra == Zera || destino.Regra == SomaOuZera || destino.Regra == SeNovaOuZera;
            if (zera && TabelaCampoExiste("LCTOFIS" + Lado + filha, destino.Coluna)) // exits lack some
                colunas << destino.Coluna;
        });
        Zerar(filha, colunas);
    }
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
        documento.Zerar<TnLctoFisEntRetido>("RETIDO");
        // A fixed asset that wasn't bought gives no credit.
        ExecutarSQLDireto(
            "update LCTOBEM B set VALORCONTABIL = 0, VALORCREDITOICMS = 0 where CODIGOEMPRESA = :EMPRESA and exists (select 1 "
            "from LCTOFISENT L where L.CODIGOEMPRESA = B.CODIGOEMPRESA and L.CHAVELCTOFISENT = :CHAVE "
            "and L.CODIGOESTAB = B.CODIGOESTAB and L.CODIGOPESSOA = B.CODIGOPESSOA and L.NUMERONF = B.NUMERONF "
            "and L.DATALCTOFIS = B.DATALCTOFIS and coalesce(L.ESPECIENF, '') = coalesce(B.ESPECIENF, '') "
            "and coalesce(L.SERIENF, '') = coalesce(B.SERIENF, ''))",
            {empresa, chave});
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

void ExcluirBensDaEntrada(const VariantList &entrada)
{
    // A note with IPI is stored as one entry for each CFOP, and the credits belong to all of them.
    if (!PegarTemRegistro("LCTOFISENT", DaEntrada, entrada))
        LimpaRegistro("LCTOBEM", DaEntrada, entrada);
}

}
