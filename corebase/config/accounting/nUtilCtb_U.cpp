/*
 * Keeps one company's chart of accounts and settings in memory and answers questions about
 * accounts by code or by classification. A change of company is merely noted; the next question
 * notices it through VerificarCarregarDados and reads everything anew. A found account is copied
 * by Assumir into the object's own fields, together with the settings of its group, so the answer
 * is read from the object and lasts until the next question. The definitions are read later, when
 * first asked for, and are dropped whenever the chart is loaded again.
 */
#include "nUtilCtb_U.h"
#include "nGruposConta.h"
#include "nLerRegistro.h"
#include "nUtilDB.h"
#include "nUtilMascara.h"
#include <algorithm>

using namespace nGruposConta;

namespace nUtilCtb_U {

namespace {

constexpr char DaEmpresa[] = "CODIGOEMPRESA = :EMPRESA";

// The fields serve twice: their names make up the select in CarregarPlano, and their values are
// those of the row on which the dataset stands.
struct TMapPlanoEspec : TnMapa {
    N_CAMPO(CONTACTB);
    N_CAMPO(TIPOCONTA);
    N_CAMPO(CLASSIFCONTA);
    N_CAMPO(DESCRCONTA);
    N_CAMPO(TIPOCONTACALC);
    N_CAMPO(EMITIRBALANCO);
    N_CAMPO(NATURSALDO);
    N_CAMPO(CTRLSALDO);
    N_CAMPO(APELIDOCONTA);
    N_CAMPO(TIPOCOTACAO);
    N_CAMPO(TIPOCONTROLECONTABIL);
};

TnDadosConta LerConta(const TMapPlanoEspec &linha)
{
    // Any book code except LS and LF, an empty one included, reads as both books. Likewise any
    // account type other than 1 reads as analytic.
    const QString livro = linha.TIPOCONTROLECONTABIL.AsString();
    return {.TipoConta = linha.TIPOCONTA.AsInteger() == 1 ? tpcSintetica : tpcAnalitica,
            .ClassifConta = linha.CLASSIFCONTA.AsString(),
            .DescrConta = linha.DESCRCONTA.AsString(),
            .ApelidoConta = linha.APELIDOCONTA.AsString(),
            .TipoControleCtb = livro == "LS" ? ccSocietario
                : livro == "LF"              ? ccFiscal
                                             : ccAmbos,
            .FEmitirBalanco = int(linha.EMITIRBALANCO.AsInteger()),
            .FTipoContaCalc = int(linha.TIPOCONTACALC.AsInteger()),
            .FNaturSaldo = int(linha.NATURSALDO.AsInteger()),
            .FCtrlSaldo = int(linha.CTRLSALDO.AsInteger()),
            .FTipoCotacao = int(linha.TIPOCOTACAO.AsInteger())};
}

}

// One instance serves all callers, so the company and account that one of them sets are what the
// next one finds.
TnUtilCtb &ControleCTB() { return TnSingleton<TnUtilCtb>::GetInstance(); }
void ControleCTBDestroy() { TnSingleton<TnUtilCtb>::ReleaseInstance(); }

TnUtilCtb::TnUtilCtb(int64_t codigoEmpresa) : empresa(codigoEmpresa) { CarregarDados(); }

void TnUtilCtb::SetCodigoEmpresa(int64_t codigo)
{
    // The option to go by nickname falls back to off here, so it has to be set after the company.
    empresa = codigo;
    GerarClassificacaoPeloApelido = false;
}

// ---- reading

void TnUtilCtb::VerificarCarregarDados()
{
    if (carregada != empresa)
        CarregarDados();
}

void TnUtilCtb::CarregarDados()
{
    // Both marks are dropped before reading, so that a load that throws halfway does not pass for
    // a complete one.
    carregada.reset();
    definicoes.reset();
    CarregarConfiguracao();
    CarregarPlano();
    // A company without accounts is not marked as loaded, and each question reads it again until
    // it has some.
    if (!contas.empty())
        carregada = empresa;
}

void TnUtilCtb::CarregarConfiguracao()
{
    // The three lists are indexed by group number less one: the nature of group 3 is at position
    // 2.
    naturezas = PegarValorCampo("CFGPLANOESPEC", ColunasDosGrupos("NATURGRUPO"), DaEmpresa, {empresa});
    tipos = PegarValorCampo("CFGPLANOESPEC", ColunasDosGrupos("TIPOGRUPO"), DaEmpresa, {empresa});
    mascaras = PegarValorCampo("CFGPLANOESPEC", ColunasDosGrupos("MASCGRUPO"), DaEmpresa, {empresa});

    const auto linha =
        ExecutarSQL("select C.*, C.NUMERODCTO INFORMANUMERODCTO from CFGEMPRESACTB C where C.CODIGOEMPRESA = :EMPRESA", {empresa});
    nUtilCache_U::LerRegistro(*linha, cfg);
    cfg.ControlaFecham = (*linha)["CONTROLAFECHAM"].AsInteger() == 1;
    // A start date left over from earlier use has no effect in cfg. The list built below keeps the
    // column as stored.
    if (!cfg.UtilCentroCusto)
        cfg.InicioUtilCentroCusto = {};

    // Callers pick these values by position, as with cfgNumeroDcto, so the order of the columns
    // must not change.
    VariantList posicoes;
    for (const char *coluna : {"DATAINICIALEXERC", "DATAFINALEXERC", "INFORMAORIGEMLCTOCTB", "NUMERODCTO", "UTILLOTE", "UTILCENTROCUSTO",
                               "INICIOUTILCENTROCUSTO", "UTILDIFERENCALCTOCTB", "EXIBEDESCTITDEBCRED", "DATAINICIALLCTOUSU",
                               "DATAFINALLCTOUSU", "UTILLISTAULTIMOSLCTOCTB"})
        posicoes.push_back((*linha)[coluna].AsVariant());
    // A company without a row gives an empty value instead of a list of nulls.
    cfgPorPosicao = linha->IsEmpty() ? Variant() : Variant(std::move(posicoes));
}

void TnUtilCtb::CarregarPlano()
{
    contas.clear();
    porCodigo.clear();
    sinteticas.clear();
    // Among accounts of equal classification this order by code survives, because the sort below
    // is stable.
    const auto plano =
        ExecutarSQL(QString("select %1 from PLANOESPEC where %2 order by CONTACTB").arg(TMapPlanoEspec().Colunas(), DaEmpresa), {empresa});
    // The mapper is bound to the dataset, so each Next gives the same object the values of another
    // row.
    const auto &linha = plano->PegarMapper<TMapPlanoEspec>();
    contas.reserve(size_t(plano->RecordCount()));
    for (; !plano->Eof(); plano->Next())
        contas.push_back({LerConta(linha), linha.CONTACTB.AsInteger()});
    // Sorted here, since the search for a prefix must not depend on the database's collation.
    std::ranges::stable_sort(contas, {}, &TConta::ClassifConta);
    // The indexes hold positions in contas. They are therefore built after the sort, and contas
    // must keep its order until the next load.
    porCodigo.reserve(contas.size());
    for (size_t i = 0; i < contas.size(); ++i) {
        porCodigo.emplace(contas[i].Codigo, i);
        if (contas[i].TipoConta == tpcSintetica)
            sinteticas.emplace(contas[i].ClassifConta, i);
    }
}

Variant TnUtilCtb::CFGEmpresaCtb()
{
    VerificarCarregarDados();
    return cfgPorPosicao;
}

const TnCFGEmpresaCTB &TnUtilCtb::CFGEmpresaCtbObj()
{
    VerificarCarregarDados();
    return cfg;
}

// ---- accounts

const TnUtilCtb::TConta *TnUtilCtb::PorCodigo(int64_t codigo) const
{
    // The pointer leads into contas and is void once CarregarPlano runs again.
    const auto achada = porCodigo.find(codigo);
    return achada == porCodigo.end() ? nullptr : &contas[achada->second];
}

const TnUtilCtb::TConta *TnUtilCtb::Sintetica(const QString &classificacao) const
{
    const auto achada = sinteticas.find(classificacao);
    return achada == sinteticas.end() ? nullptr : &contas[achada->second];
}

bool TnUtilCtb::Assumir(const TConta *achada)
{
    TnDadosConta &dados = *this;
    // After a change of company the old account's data are cleared even if the new one is not
    // found. Within the same company a miss leaves the last account in place.
    if (std::exchange(empresaDaConta, empresa) != empresa) {
        dados = {};
        grupo = {};
    }
    if (!achada)
        return false;

    dados = *achada;
    conta = achada->Codigo;
    const int digito = GrupoDe(ClassifConta);
    if (digito < 1)
        throw Exception(QString("Classificação cadastrada inválida: %1. ContaCtb: %2").arg(ClassifConta, QString::number(conta)));
    const auto posicao = size_t(digito - 1);
    // Nature and type are required, whereas a missing mask is let through. The account's own
    // fields are already taken over when this throws.
    if (naturezas[posicao].IsNull() || tipos[posicao].IsNull())
        throw EConvertError(
            QString("A natureza e o tipo do grupo %1 não estão configurados no plano de contas da empresa %2.").arg(digito).arg(empresa));
    grupo = {int(naturezas[posicao].AsInteger()), int(tipos[posicao].AsInteger()), mascaras[posicao].AsString()};
    return true;
}

void TnUtilCtb::SetConta(int64_t codigo)
{
    // The account's data are not fetched yet; ContaValida does that for the code kept here.
    conta = codigo;
    VerificarCarregarDados();
}

bool TnUtilCtb::ContaValida()
{
    VerificarCarregarDados();
    return Assumir(PorCodigo(conta));
}

bool TnUtilCtb::ClassifValida()
{
    VerificarCarregarDados();
    // Assumir can overwrite or clear ClassifConta, so the text that was asked for is saved and put
    // back whether or not it was found.
    const QString procurada = ClassifConta;
    const bool valida = Assumir(Sintetica(procurada));
    ClassifConta = procurada;
    return valida;
}

const TnUtilCtb::TGrupo &TnUtilCtb::Grupo()
{
    ContaValida();
    return grupo;
}

TnUtilCtb &TnUtilCtb::DadosConta(int64_t codigo)
{
    conta = codigo;
    if (!ContaValida())
        throw Exception(QString("Conta contábil \"%1\" não foi localizada no plano de contas!").arg(codigo));
    // Returns the object itself, so a second call replaces what a reference from the first one
    // shows.
    return *this;
}

TnUtilCtb::TPai TnUtilCtb::Pai(int64_t codigo, const QString &texto)
{
    VerificarCarregarDados();
    // The classification is what stands before the first space. Without a space indexOf gives -1,
    // which becomes 0 and leaves an empty text.
    const QString classificacao = texto.left(std::max<qsizetype>(texto.indexOf(u' '), 0));
    // Analytic accounts may share the classification of the account above them.
    const TConta *pai = Sintetica(classificacao);
    if (!pai || pai->Codigo == codigo)
        pai = Sintetica(RetirarUltimoNivelClassificacao(classificacao));
    return pai ? TPai{QString::number(pai->Codigo), pai->ClassifConta + "   " + pai->DescrConta} : TPai{};
}

QString TnUtilCtb::ContaCtbArquivo(const QString &codigo)
{
    int64_t numero = 0;
    // Text that is no number, and 0, come back unchanged; a number that is not in the chart throws
    // in DadosConta.
    if (!TryStrToInt(codigo, numero) || numero == 0)
        return codigo;
    DadosConta(numero);
    if (GerarClassificacaoPeloApelido)
        return ApelidoConta;
    return TipoConta == tpcSintetica ? ClassifConta : RetirarUltimoNivelClassificacao(ClassifConta) + u'.' + QString::number(numero);
}

// ---- definitions

void TnUtilCtb::VerificarCarregarDefs()
{
    if (carregada != empresa || !definicoes)
        CarregarDefs();
}

void TnUtilCtb::CarregarDefs()
{
    // Has to come first, since loading the chart resets definicoes and fills the accounts that are
    // searched below.
    VerificarCarregarDados();
    TnSQLPreparado linhas = nDMConexao.Preparar(
        "select CONTACTB, TIPOCONTA, CODIGOHISTCTBDEB, CODIGOHISTCTBCRED from DEFPLANOESPEC where CODIGOEMPRESA = :EMPRESA order by CONTACTB");
    std::vector<std::pair<int64_t, TDefinicao>> proprias;
    for (linhas.Params({empresa}).Abrir(); linhas.Buscar();)
        proprias.push_back(
            {linhas.Valor(0).AsInteger(), {linhas.Valor(1).AsInteger(), linhas.Valor(2).AsInteger(), linhas.Valor(3).AsInteger()}});

    // Of several accounts above one, that with the lowest code hands its definition down.
    auto &todas = definicoes.emplace(proprias.begin(), proprias.end());
    for (const auto &[codigo, definicao] : proprias) {
        const TConta *dona = PorCodigo(codigo);
        // Definitions of analytic accounts, or of codes missing from the chart, are kept for their
        // own code and not handed down.
        if (!dona || dona->TipoConta != tpcSintetica)
            continue;
        // Thanks to the sort, the accounts below one stand together: for 1.1 the run covers 1.1,
        // 1.1.01 and 1.1.02 and stops at 1.2. try_emplace leaves a definition that is already
        // there untouched.
        auto abaixo = std::ranges::lower_bound(contas, dona->ClassifConta, {}, &TConta::ClassifConta);
        for (; abaixo != contas.end() && PertenceAoGrupo(abaixo->ClassifConta, dona->ClassifConta); ++abaixo)
            todas.try_emplace(abaixo->Codigo, definicao);
    }
}

TnUtilCtb::TDefinicao TnUtilCtb::Definicao(int64_t codigo)
{
    VerificarCarregarDefs();
    const auto achada = definicoes->find(codigo);
    // An account with neither its own nor an inherited definition gets an empty one.
    return achada == definicoes->end() ? TDefinicao() : achada->second;
}

}
