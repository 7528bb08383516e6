// Keying by CFOP: what can be done with the entry as a document.
#include "nArqSFuncoesImportar_U.h"
#include "nFisDMLctoFisDigCFOP_U.h"
#include "nFisSfuncoesChaveAcesso_U.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nFisDMLctoFisDigCFOP_U {

// Answers which parts of a document can be shown in detail, and offers its printing as PDF and its
// import by access key. The first method gathers the document's CFOPs and checks them against the
// settings of the selected establishment, giving one yes or no per part. The actions work with the
// access key of the current row, and the model decides between DANFe and DACTe.
QJsonObject TnFisDMLctoFisDigCFOP::VerificarHabilitarDetalhesCloud(bool entrada, int64_t chave)
{
    const Variant empresa = Selecao().Param("CODIGOEMPRESA"), estab = Selecao().Param("CODIGOESTAB");
    const QString lado = entrada ? "ENT" : "SAI", doEstab = "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB";
    // The side is a parameter of its own, hiding the outer one, since the list of imports always
    // reads the entry table. The order by CODIGOCFOP matters too: primeiro relies on it.
    const auto cfopsDe = [&](const QString &lado, const char *condicao) {
        return GetFieldRecordValues(
            *ExecutarSQL(
                QString(
                    "select CODIGOCFOP from LCTOFIS%1CFOP where CODIGOEMPRESA = :EMPRESA and CHAVELCTOFIS%1 = :CHAVE %2 order by CODIGOCFOP")
                    .arg(lado, condicao),
                {empresa, chave}),
            "CODIGOCFOP");
    };
    const VariantList cfops = cfopsDe(lado, "");
    const VariantList importacoes = cfopsDe("ENT", "and CODIGOCFOP like '3%'"); // only entries have them
    // The condition becomes part of the SQL text, so it may hold only fixed text. Just the company
    // and the establishment are bound as parameters.
    const auto tem = [&](const char *tabela, const QString &condicao) {
        return PegarTemRegistro(tabela, doEstab + " and " + condicao, {empresa, estab});
    };
    const auto marcado = [&](const Variant &cfop, const QString &coluna) {
        return PegarTemRegistro("CFOP", doEstab + " and CODIGOCFOP = :CFOP and " + coluna + " = '1'", {empresa, estab, cfop});
    };
    // One marked CFOP is enough here, whereas primeiro looks only at the lowest. With 1102
    // unmarked and 1933 marked, algum gives true and primeiro false. Without CFOPs both give
    // false.
    const auto algum = [&](const char *coluna) {
        return std::ranges::any_of(cfops, [&](const Variant &cfop) { return marcado(cfop, coluna); });
    };
    const auto primeiro = [&](const VariantList &lista, const char *coluna) { return !lista.empty() && marcado(lista.front(), coluna); };
    // One query brings both columns: index 0 is the model, index 1 the establishment of the
    // document, which "consumo" compares with the selected one.
    const Variant documento = PegarValorCampo("LCTOFIS" + lado, "CDMODELO, CODIGOESTAB",
                                              "CODIGOEMPRESA = :EMPRESA and CHAVELCTOFIS" + lado + " = :CHAVE", {empresa, chave});
    const QString modelo = documento[0].AsString();
    const auto complementar = [&](const Variant &cfop) {
        return PegarTemRegistro("CFOPCOMPL", doEstab + " and CODIGOCFOP = :CFOP", {empresa, estab, cfop});
    };
    return {
        {"complementares", std::ranges::any_of(cfops, complementar)},
        {"funrural", algum("APURAFUNRURAL")},
        {"conhecimento", !cfops.empty() && QStringList{"8", "8B", "9", "10", "11", "18", "26", "27", "57", "67"}.contains(modelo)},
        {"difal", algum("DETALHARDIFALFCP")},
        {"retidos", tem("CFOP", "'1' in (APURAIRRFRET, APURAIRPJRET, APURAINSSRET, APURAISSQNRET, APURAPISCOFINSCSLLRET)")},
        {"contabil", tem("CFGESTABFIS", "CONTABILIZA > 0")},
        {"spedc120", primeiro(importacoes, "APURAICMS")},
        {"substituicao", algum("APURASUBTRIBUT")},
        {"piscofins", primeiro(cfops, "APURAPISCOFINSOUTROS")},
        {"spedc111", PegarTemRegistro("PROCESREFERENC", "CODIGOEMPRESA = :EMPRESA", {empresa})},
        {"speda120", primeiro(importacoes, "APURAISS")},
        {"duplicatas", algum("DETALHARDUPLICATA")},
        {"retencoescontprevservpres", primeiro(cfops, "APURAINSSRET")},
        {"consumo", documento[1] == estab && QStringList{"6", "28", "29", "66"}.contains(modelo) && tem("CFGSPEDFIS", "REGC115 = 1")},
        {"retencaoinss", primeiro(cfops, "APURAINSSRET")},
    };
}

// The message is chosen by model alone: those in MODELOCTE get the one about DACTe, all others the
// one about DANFe.
QString TnFisDMLctoFisDigCFOP::GetMessageDanfeDacte(const QString &modelo)
{
    return MODELOCTE.contains(modelo)
        ? "Não é possível gerar DACTe em PDF! Modelo de Conhecimento de Transporte Eletrônico sem Chave de Acesso..."
        : "Não é possível gerar DANFe em PDF! Modelo de Nota Fiscal Eletrônica sem Chave de Acesso...";
}

void TnFisDMLctoFisDigCFOP::actGerarPDFNFeCte()
{
    const QString modelo = Campo("CDMODELO").AsString();
    // A key made only of blanks counts as missing. The test comes before the choice of the report,
    // so it holds for both of them.
    if (Trim(ChaveAcesso()).isEmpty())
        throw Exception(GetMessageDanfeDacte(modelo));
    MODELOCTE.contains(modelo) ? actGerarPDFCte() : actGerarPDFNFe();
}

void TnFisDMLctoFisDigCFOP::actGerarPDFNFe() { nFisSfuncoes_U::ImprimirDANFE(ChaveAcesso(), CodigoEmpresaSelecao(), CodigoEstabSelecao()); }

void TnFisDMLctoFisDigCFOP::actGerarPDFCte()
{
    nFisSfuncoes_U::ImprimirDACTE(ChaveAcesso(), Campo("CDMODELO").AsString(), CodigoEmpresaSelecao(), CodigoEstabSelecao());
}

void TnFisDMLctoFisDigCFOP::actImportarNFE() { nArqSFuncoes_U::ImportarNFE(ChaveAcesso()); }

void TnFisDMLctoFisDigCFOP::actImportarCTE() { nArqSFuncoes_U::ImportarCTE(ChaveAcesso()); }

// This only ever shows the button, which DepoisConfigurar creates hidden, and never hides it
// again. PodeConfigurarVisual has to be asked first, because Form() is used without a test of its
// own.
void TnFisDMLctoFisDigCFOP::ConfigurarActAuditarNF()
{
    if (TnAcaoForm *auditar = PodeConfigurarVisual() ? Form()->FindAction("actAuditarNotaFiscal") : nullptr)
        auditar->SetVisible(true);
}

}
