/*
 * Keeps the quotations: shapes the date and value fields after the current row's currency, refuses
 * rows that break the period or cash rules, and imports the CUB series. The period kind and the
 * decimals are looked up per currency and kept under ChaveConfig, and labels, masks and validation
 * all read them from there. The CUB import posts through this same dataset, with saving held back
 * until one ApplyUpdates. However it ends, the registry is then read again and the user's row is
 * looked for.
 */
#include "nZovDMCotacao_U.h"
#include "nDireitoModulo.h"
#include "nDMPowerParam.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nFisSfuncoesCodigos_U.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilMoeda_U.h"
#include "nZovMoedas.h"
#include "zIriEntidadeCotacao.h"
#include <QScopeGuard>

using namespace nZovMoedas;
using namespace nUtilMoeda_U;

namespace nZovDMCotacao_U {

namespace {

constexpr char nZovSCotacaoRealNaoPodeCadastrar[] = "A moeda nacional (Real) não possui cotação!";
constexpr char nZovSDataIncorretaCfeTipoCotacao[] = "A data não confere com o tipo de cotação da moeda. A data correta é %1.";
constexpr char nZovSTipoCotacaoJaExisteCaixaAlt[] = "A cotação não pode ser alterada: há lançamentos de caixa nesta moeda e data!";
constexpr char nZovSTipoCotacaoJaExisteCaixa[] = "A cotação não pode ser excluída: há lançamentos de caixa nesta moeda e data!";

constexpr const char *Valores[] = {"VALORCOTACAO", "VALORCOTACAOVENDA"};

struct TnControleData {
    int MaxLength;
    const char *TipoData, *Rotulo;
};
// The lengths are those of dd/mm/yyyy, mm/yyyy and yyyy.
constexpr TnControleData Dia{10, "", "Data"}, Mes{7, "ntdMesAno", "Mês/Ano"}, Ano{4, "ntdAno", "Ano"};

std::unique_ptr<zIriEntidadeCotacao::TnBuscadorDadosCub> CriarBuscador(int64_t site)
{
    // A number outside 0 to 255, such as 300, gives no fetcher instead of being cast to the
    // enumeration, so callers must expect null.
    return std::in_range<uint8_t>(site) ? zIriEntidadeCotacao::TnBuscadorDadosCubFactory::CriarInstancia(zIriTipos::TnSiteDadosCUB(site))
                                        : nullptr;
}

}

// ---- the form

void TnZovDMCotacao::AtualizaDadosCotacao()
{
    // The lookups run only when the currency differs from the one in ChaveConfig, because
    // OnGetText asks for the decimals value by value. Clearing the key forces a new lookup. A null
    // currency gives 0 for both, which the formatting takes as no fixed number of decimals.
    const TField &moeda = Campo("CODIGOMOEDA");
    if (moeda.IsNull()) {
        tipoCotacao = casasDec = 0;
    } else if (moeda.AsString() != ChaveConfig) {
        tipoCotacao = nFisSfuncoes_U::GetTipoCotacaoMoeda(moeda.AsInteger());
        casasDec = nFisSfuncoes_U::GetCasasDecimaisMoeda(moeda.AsInteger());
    }
    ChaveConfig = moeda.AsString();
}

int TnZovDMCotacao::TipoCotacao()
{
    AtualizaDadosCotacao();
    return tipoCotacao;
}

int TnZovDMCotacao::CasasDec()
{
    AtualizaDadosCotacao();
    return casasDec;
}

QStringList TnZovDMCotacao::PegarRelatorios() const { return EhImobiliario() ? QStringList() : QStringList{"nZovRRMoeda"}; }

void TnZovDMCotacao::ConfigurarTabela()
{
    TnDMClientDataSet::ConfigurarTabela();
    // Lists have rows of several currencies. A control hides no decimal that is stored.
    for (const char *nome : Valores)
        Campo(nome).OnGetText = [this](TField &valor, QString &texto, bool display) {
            // With 2 decimals the display mask is "#,##0.00". For editing, a field with a
            // DecimalCount of 8 gets "#,##0.00######", so two places are fixed and six more appear
            // only when filled. A null value, or a currency without decimals, keeps the text as it
            // came.
            if (!valor.IsNull() && CasasDec() > 0)
                texto =
                    FormatFloat("#,##0." + QString(CasasDec(), '0').leftJustified(display ? 0 : valor.DecimalCount, '#'), valor.AsFloat());
        };
}

void TnZovDMCotacao::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    if (!EhImobiliario())
        form.CriarToolButton("Importar Cotação Site BCB", "Importar Cotação do Site do Banco Central do Brasil", "Ctrl+I",
                             [this] {
                                 // The right that counts is the one on this registry, and it is
                                 // checked before the import's window opens.
                                 ExigirDireitoEm(*this, ndIncluir);
                                 ShowForm(ExigirDM("TnZovDPImportarCotacaoSiteBCB"));
                             })
            .Name = "nActImportarCotacaoSiteBCB";
    form.CriarToolButton("Busca Dados Selic site Banco Central", "Busca Dados Selic, Fonte Banco Central", "F6",
                         [this] { actBuscarSelic(); })
        .Name = "nActBuscarDadosSelicBancoCentral";
    if (EhImobiliario())
        form.CriarToolButton("Busca Dados CUB", "Busca Dados CUB", "F8", [this] { BuscarCub(); });
}

void TnZovDMCotacao::actBuscarSelic()
{
    ExigirDireitoEm(*this, ndIncluir);
    // Ends an edit in progress before the import. AvisarCotacoesGravadas skips a registry whose
    // row is being changed, and this one would then not show the new rates.
    nClientDataSet.CheckBrowseMode();
    ExigirDMNovo<TnDMPowerParam>("TnZovDPImportarTaxaJurosSelicSiteBCB")->ExecutarPeloUsuario();
}

void TnZovDMCotacao::ConfigurarCampo(TField *campo)
{
    TnDMClientDataSet::ConfigurarCampo(campo);
    if (!Form() || !Trata(campo, "CODIGOMOEDA") || Campo("CODIGOMOEDA").IsNull())
        return;
    // Kinds up to tcDiaria take a full day and tcAnual takes a year; whatever else there is falls
    // to month and year.
    const TnControleData &controle = TipoCotacao() <= tcDiaria ? Dia : TipoCotacao() == tcAnual ? Ano : Mes;
    TField &data = Campo("DATACOTACAO");
    data.DisplayLabel = controle.Rotulo;
    data.Definicao.MaxLength = controle.MaxLength;
    data.Definicao.TipoData = controle.TipoData;
    nClientDataSet.AvisarConfiguracao(data);
}

void TnZovDMCotacao::ConfigurarAutoFormato(TField *campo)
{
    TnDMClientDataSet::ConfigurarAutoFormato(campo);
    if (nClientDataSet.Active() && Trata(campo, "CODIGOMOEDA"))
        ConfigurarFormatacao();
}

void TnZovDMCotacao::ConfigurarFormatacao()
{
    for (const char *nome : Valores) {
        TField &valor = Campo(nome);
        // A currency with 4 decimals gets "#,##0.0000"; one with none gets eight fixed places and
        // no thousands separator.
        valor.DisplayFormat = CasasDec() > 0 ? "#,##0." + QString(CasasDec(), '0') : "#0.00000000";
        valor.Definicao.DadoPrecisao = CasasDec();
        nClientDataSet.AvisarConfiguracao(valor);
    }
}

// ---- rules

void TnZovDMCotacao::ValidarDado()
{
    TnDMClientDataSet::ValidarDado();
    if (Campo("CODIGOMOEDA").AsInteger() == 0)
        throw EnField("CODIGOMOEDA", nZovSCotacaoRealNaoPodeCadastrar);
    LimparChaveConfig(); // the currency may have been changed in its own registry
    const TField &data = Campo("DATACOTACAO");
    // The date is refused, not corrected: for a monthly index, 15/03/2024 is turned down with a
    // message that asks for 01/03/2024.
    if (const TDateTime valida = RetornaDataValidaCotacao(TipoCotacao(), data.AsDateTime()); valida != data.AsDateTime())
        throw EnField(data, QString(nZovSDataIncorretaCfeTipoCotacao).arg(FormatDateTime("dd/mm/yyyy", valida)));
}

void TnZovDMCotacao::RecusarComCaixa(const char *mensagem)
{
    // Applies to the real-estate product alone, and looks for movements on the very date of the
    // quotation, not in the rest of its period.
    if (EhImobiliario() && TemCaixa(Campo("CODIGOMOEDA").AsInteger(), Campo("DATACOTACAO").AsDateTime()))
        throw EnField("CODIGOMOEDA", mensagem);
}

void TnZovDMCotacao::nClientDataSetBeforePost()
{
    TnDMClientDataSet::nClientDataSetBeforePost();
    // A new row has no earlier rate that movements could rest on, and a change of the sale value
    // alone does not bring the check. A CUB import that changes the rate of such a month is
    // refused here too, and ends with nothing written.
    if (const TField &compra = Campo("VALORCOTACAO"); nClientDataSet.State() == dsEdit && compra.NewValue() != compra.OldValue())
        RecusarComCaixa(nZovSTipoCotacaoJaExisteCaixaAlt);
}

void TnZovDMCotacao::nClientDataSetBeforeDelete()
{
    TnDMClientDataSet::nClientDataSetBeforeDelete();
    RecusarComCaixa(nZovSTipoCotacaoJaExisteCaixa);
}

void TnZovDMCotacao::nDataSetProviderAfterUpdateRecord(TnDelta &linha)
{
    TnDMClientDataSet::nDataSetProviderAfterUpdateRecord(linha);
    if (!EhImobiliario())
        nUtilCotacao_U::ControleCotacao().LimparChave();
}

// ---- the construction-cost index

void TnZovDMCotacao::BuscarCub()
{
    ExigirDireitoEm(*this, ndIncluir);
    const int64_t moeda = PegarIndiceMensal(CUB);
    if (moeda == 0)
        throw EnField("CODIGOMOEDA", "Não foi encontrado o cadastro de Moeda/Indexador com tipo '11 - CUB' com cotação Mensal.");
    const Variant opcoes = PegarValorCampo("OPCAOSISTEMA", "SITEVALORCUB, ATUALIZARCOTACAOCUB");
    // This fetcher only proves that the option names a usable site; AtualizarCub creates the one
    // that it reads from.
    if (!CriarBuscador(opcoes[0].AsInteger()))
        throw EnField("CODIGOMOEDA",
                      "Você deve informar um site para a busca dos dados CUB. Por favor, acesse o menu Configurações/Opções Gerais.");
    // Only the value 1 lets the import rewrite months already stored, and divergences can arise
    // only then.
    atualizarCotacaoExistente = VarToIntDef(opcoes[1]) == 1;
    divergencias.clear();
    nClientDataSet.CheckBrowseMode();

    // The key is taken after CheckBrowseMode, when no edit can change it any more.
    const Variant linha = VariantList{Campo("CODIGOMOEDA").Value(), Campo("DATACOTACAO").Value()};
    // The order matters: pending rows are dropped, then the registry is read again, and only after
    // that can the user's row be found in it.
    const auto voltar = [&] {
        nClientDataSet.CancelUpdates();
        AvisarCotacoesGravadas();
        nClientDataSet.Locate(ChavePrimaria(), linha);
    };
    bool comValores = false;
    try {
        comValores = AtualizarCub(moeda, opcoes[0].AsInteger());
    } catch (...) {
        // If the fifth month is refused, the four posted before it are still pending in the
        // dataset and have to be dropped before the error goes on.
        voltar();
        throw;
    }
    voltar();

    // comValores says that the site had values, not that a row was written. With rewriting off and
    // every month already stored, the success message still appears.
    if (!comValores)
        nShowMessage("Não foram identificados valores para atualizar.");
    else if (divergencias.isEmpty())
        nShowMessage("Atualização realizada com sucesso!");
    else
        nShowMessage("Atualização realizada com divergência de informações.\nVerifique abaixo as divergências:\n" + divergencias
                     + "\nOs valores foram importados e atualizados de acordo com\na tabela do Banco Central. Verifique se há necessidade\n"
                       "de recalcular impostos no período.");
}

bool TnZovDMCotacao::AtualizarCub(int64_t moeda, int64_t site)
{
    const auto progresso = CriarProgresso();
    progresso->MostrarTexto("Acessando dados do site: " + zIriTipos::DescricaoSiteDadosCub(zIriTipos::TnSiteDadosCUB(site)));
    // The site needs no check for null here, as BuscarCub has already created a fetcher for the
    // same number.
    const auto cotacoes = CriarBuscador(site)->Buscar();
    progresso->MostrarSimples();
    progresso->ConfigurarProgressoTotal(0, int(cotacoes.size()));

    // The posts pass the registry's rules, but wait to be written together.
    nClientDataSet.DisableControls();
    // Taking OnGravar out keeps each post from saving by itself. The guard puts it back on an
    // exception as well, and before voltar runs in the caller.
    const auto religar = qScopeGuard([this, gravar = std::exchange(nClientDataSet.OnGravar, nullptr)] {
        nClientDataSet.OnGravar = gravar;
        nClientDataSet.EnableControls();
    });
    // Locate can only find rows that are loaded; a stored month missing from the dataset would be
    // inserted a second time and clash with its key.
    nClientDataSet.FetchAll();
    FetchRegistros("t_t.CODIGOMOEDA = :MOEDA", {moeda}); // those of other stations, and those that a filter keeps out
    for (const auto &cotacao : cotacoes) {
        AtualizarValoresMoeda(moeda, cotacao.Data, cotacao.Valor);
        progresso->IncProgressoTotal("Atualizando valores do CUB ...");
    }
    // No error is tolerated: one refused row makes the whole import fail.
    if (nClientDataSet.ApplyUpdates(0) > 0)
        throw Exception("Não foi possível atualizar/Inserir os lançamentos: " + MsgReconcileError);
    return !cotacoes.empty();
}

void TnZovDMCotacao::AtualizarValoresMoeda(int64_t moeda, TDateTime data, double valor)
{
    const bool existe = nClientDataSet.Locate(ChavePrimaria(), VariantList{moeda, data});
    if (existe && !atualizarCotacaoExistente)
        return;
    TnEdicao edicao(nClientDataSet, existe ? TnEdicao::Atual : TnEdicao::Nova);
    TField &compra = Campo("VALORCOTACAO");
    if (!existe) {
        Campo("CODIGOMOEDA") = moeda;
        Campo("DATACOTACAO") = data;
    } else if (RoundValor(compra.AsFloat()) != RoundValor(valor)) {
        // Must come before the assignment below, while the field still holds the stored value.
        // Both sides are rounded first, so a smaller difference is written without being reported.
        InsereAdvertencia(data, compra.AsFloat(), valor);
    }
    compra = valor;
    edicao.Post();
}

void TnZovDMCotacao::InsereAdvertencia(TDateTime data, double gravado, double importado)
{
    // The heading is added with the first divergence only, because BuscarCub takes an empty text
    // to mean that there were none.
    if (divergencias.isEmpty())
        divergencias = "Data           Valor da Base   Valor Importado\n";
    divergencias +=
        FormatDateTime("dd/mm/yyyy", data) + Dinheiro(gravado).rightJustified(19) + Dinheiro(importado).rightJustified(25) + '\n';
}

N_CLASSE(TnZovDMCotacao);

}
