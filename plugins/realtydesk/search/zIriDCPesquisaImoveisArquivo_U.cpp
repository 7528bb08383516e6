/*
 * Opens a register kept as text in the municipality's record and shows its lines as rows. Before
 * the open the municipality is checked and the text read into registro; a refusal shows its reason
 * and aborts, so the fill after the open doesn't run. That fill splits the text, skips the titles
 * and appends the other lines.
 */
#include "zIriDCPesquisaImoveisArquivo_U.h"
#include "nDialogos.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "npqUtil.h"
#include "zIriSFuncoes_U.h"

namespace zIriDCPesquisaImoveisArquivo_U {
namespace {

constexpr int64_t MunicipioConhecido = 4476;

[[noreturn]] void Desistir(const QString &motivo)
{
    nShowMessage(motivo);
    Abort();
}

/// In the order of the consultation's fields. What a short line lacks is empty.
VariantList LerImovel(const QStringList &linha)
{
    const auto campo = [&](int posicao) { return linha.value(posicao); };
    // Field 1 drops "null" in either case, field 2 in lower case alone: a "NULL" there stays as
    // text.
    const auto semNull = [&](int posicao, Qt::CaseSensitivity caixa) {
        return campo(posicao).compare("null", caixa) ? campo(posicao) : "";
    };
    // The "/" stands between two complements, as in "Apto 3/Bloco B"; with one missing the other
    // stands alone.
    const bool doisComplementos = !Trim(campo(12)).isEmpty() && !campo(16).isEmpty();
    VariantList valores = {campo(6),
                           semNull(1, Qt::CaseInsensitive),
                           semNull(2, Qt::CaseSensitive),
                           campo(7),
                           campo(8),
                           campo(13),
                           campo(12) + (doisComplementos ? "/" : "") + campo(16)};
    for (const int posicao : {9, 11, 0, 3, 4, 5, 17, 19})
        valores.push_back(campo(posicao));
    return valores;
}

}

void TnLeitorArquivoCamposPontoVirgula::Gerar()
{
    FStringArrayArray.clear();
    // "\r\n" becomes two breaks, and the empty line between them is skipped; a lone "\r" ends a
    // line as well.
    for (const QString &linha : QString(FConteudo).replace(u'\r', u'\n').split(u'\n', Qt::SkipEmptyParts))
        FStringArrayArray.push_back(StrToStrArray(linha, ";"));
}

void TnMobDCPesquisaImoveisArquivo::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    form.CriarToolButton("Imprimir", "Imprimir", "F6", [this] { ShowReport("nIncRRImovelPrefeitura", nClientDataSet); }, "imprimir");
}

void TnMobDCPesquisaImoveisArquivo::nClientDataSetBeforeOpen()
{
    // An office has the code of its person.
    const Variant municipio =
        PegarValorCampo("PESSOAENDERECO PE join ENDERECO E on E.CODIGOENDERECO = PE.CODIGOENDERECO", "E.CODIGOMUNICIPIO",
                        "PE.CODIGOPESSOAFIN = :ESCRIT and PE.PADRAO = '1'", {zIriSFuncoes_U::PegarCodigoEscritSelecao()});
    // An office without a standard address is refused here too, as nothing found isn't the known
    // code.
    if (municipio.AsInteger() != MunicipioConhecido)
        Desistir("Esta consulta não está disponível para o município padrão da empresa selecionada");
    registro = PegarValorCampo("MUNICIPIO", "FOTOGRANDE", "CODIGOMUNICIPIO = :MUNICIPIO", {municipio}).AsString();
    if (registro.isEmpty())
        Desistir("Não constam dados de imóveis para o município padrão da empresa selecionada");
}

void TnMobDCPesquisaImoveisArquivo::nClientDataSetAfterOpen()
{
    // Taken out of registro, so the text doesn't stay in the module once the rows are filled.
    TnLeitorArquivoCamposPontoVirgula leitor{std::exchange(registro, {}), {}};
    leitor.Gerar();
    const auto progresso = CriarProgresso();
    progresso->ConfigurarProgressoTotal(0, int(leitor.FStringArrayArray.size()), "Carregando Imóveis...");
    TnClientDataSet linhas; // the same rows, without the checks of a typed one
    linhas.CloneCursor(nClientDataSet);
    for (size_t i = 1; i < leitor.FStringArrayArray.size(); ++i) { // the first line has the titles
        linhas.AppendRecord(LerImovel(leitor.FStringArrayArray[i]));
        progresso->IncProgressoTotal();
    }
    nClientDataSet.First();
}

N_CLASSE(TnMobDCPesquisaImoveisArquivo);

}
