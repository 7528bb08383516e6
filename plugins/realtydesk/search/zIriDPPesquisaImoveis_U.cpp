/*
 * Turns the search criteria into property cards and ties the broker's actions to them. ValidarDado
 * checks the ranges and has LerCriterios copy the parameters into the criteria members, so it must
 * run before Executar. Executar queries the properties and passes each row to a TnCartoes, which
 * appends a card to nCds unless the property is rented and those weren't asked for. An approximate
 * search then orders the cards by points. The buttons act on the current card, and check
 * nosCartoes first, which the form keeps up to date through SetNosCartoes.
 */
#include "zIriDPPesquisaImoveis_U.h"
#include "nDMClientDataSet.h"
#include "nMestre.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "realtymenuAgendar_U.h"
#include "realtymenuDPGrade_U.h"
#include "zIriSFuncoes_U.h"

using namespace realtymenuDPGrade_U;
using namespace zIriSFuncoes_U;
using namespace zIriTipos;

namespace zIriDPPesquisaImoveis_U {
namespace {

struct TnMapperImovel : TnMapa {
    N_CAMPO(CodigoEscrit);
    N_CAMPO(CodigoImovel);
    N_CAMPO(Ref);
    N_CAMPO(DsTpimovel);
    N_CAMPO(CodigoTPImovel);
    N_CAMPO(TipoConstrucao);
    N_CAMPO(EstadoDoImovel);
    N_CAMPO(CodigoEmpreend);
    N_CAMPO(NomeEmpre);
    N_CAMPO(NomeBairro);
    N_CAMPO(CidadeUf);
    N_CAMPO(VlrVenda);
    N_CAMPO(VlrLocacao);
    N_CAMPO(TotalMConstruido);
    N_CAMPO(TotalMQuadrado);
    N_CAMPO(TotalMUtil);
    N_CAMPO(Foto);
    N_CAMPO(CodigoMunicipio);
    N_CAMPO(CodigoBairro);
    N_CAMPO(Endereco1);
    N_CAMPO(NaoLocado);
    N_CAMPO(Baixado);
    N_CAMPO(IptuQuadra);
    N_CAMPO(IptuLote);
};

// The owner of the room isn't among these fields: DesteImovel reads its two codes by column name,
// as it does for the observations.
struct TnMapperComodos : TnMapa {
    N_CAMPO(Quantia);
    N_CAMPO(TiposComodos_);
};

struct TnMapperCartao : TnMapa {
    N_CAMPO(CodigoEscrit);
    N_CAMPO(CodigoImovel);
    N_CAMPO(DescrImovel);
    N_CAMPO(Empreendimento);
    N_CAMPO(Localizacao);
    N_CAMPO(ValorVenda);
    N_CAMPO(ValorLocacao);
    N_CAMPO(Descricao);
    N_CAMPO(Foto);
    N_CAMPO(Pontos);
};

// One table for the three places that treat the limits alike: the layout of the form, the check on
// leaving a field and the check before a run. Nome goes into the error message.
constexpr struct {
    const char *De, *Ate, *Nome;
} Faixas[] = {{"pQuartosDe", "pQuartosAte", "Quartos"},
              {"pGaragemDe", "pGaragemAte", "Garagens"},
              {"pAreaDe", "pAreaAte", "Área"},
              {"pValorDe", "pValorAte", "Valor"}};

/// For the score, either bound is enough.
bool Perto(double valor, double de, double ate) { return (de > 0 && valor >= de) || (ate > 0 && valor <= ate); }

}

/// Makes the cards of one run.
class TnMobDPPesquisaImoveis::TnCartoes {
public:
    TnCartoes(TnMobDPPesquisaImoveis &pesquisa, TnClientDataSet &imoveis)
        : pesquisa(pesquisa), imovel(imoveis.PegarMapper<TnMapperImovel>()), comodos(ExecutarSQL(pesquisa.SelectComodos()))
    {
        // With no kind chosen there is no query: observacoes stays null, and Observacao() gives an
        // empty text.
        if (const QString tipos = Trim(pesquisa.Param("pTpObservacao").AsString()); !tipos.isEmpty())
            observacoes = ExecutarSQL(pesquisa.SelectObservacoes(tipos));
        const std::pair<const TnCampoMapa &, const QString &> criterios[] = {{imovel.CodigoMunicipio, pesquisa.FCodigoMunicipio},
                                                                             {imovel.CodigoBairro, pesquisa.FCodigoBairro},
                                                                             {imovel.CodigoTPImovel, pesquisa.FTipoImovel},
                                                                             {imovel.TipoConstrucao, pesquisa.FTipoConstrucao},
                                                                             {imovel.EstadoDoImovel, pesquisa.FEstadoimovel},
                                                                             {imovel.CodigoEmpreend, pesquisa.FCodigoEmpreend},
                                                                             {imovel.Ref, pesquisa.FReferenciaImovel}};
        // Lists without a code are dropped, so a blank criterion changes no score. The address of
        // the field tells which one is the reference, compared as text; the others are numbers.
        // listas keeps that address, not a copy, so that CalcularPontos() reads the value of the
        // current property.
        for (const auto &[campo, lista] : criterios)
            if (const TnInclusao codigos(lista, &campo == &imovel.Ref ? ntiTexto : ntiNumero); !codigos.Vazia())
                listas.emplace_back(&campo, codigos);
    }

    void AdicionarImovel()
    {
        // Tested before Append(), so no empty card is left behind. The rooms and observations of a
        // dropped property need no care: the next DesteImovel() passes over them, as their codes
        // are lower.
        if (!mostraLocados && !imovel.NaoLocado.AsBoolean())
            return;
        pesquisa.nCds.Append();
        cartao.CodigoEscrit = imovel.CodigoEscrit;
        cartao.CodigoImovel = imovel.CodigoImovel;
        cartao.DescrImovel = Titulo();
        cartao.ValorVenda = imovel.VlrVenda.AsFloat();
        cartao.ValorLocacao = imovel.VlrLocacao.AsFloat();
        cartao.Localizacao = imovel.NomeBairro.AsString() + " - " + imovel.CidadeUf.AsString();
        cartao.Foto = imovel.Foto;
        if (!imovel.CodigoEmpreend.IsNull())
            cartao.Empreendimento = imovel.CodigoEmpreend.AsString() + " - " + imovel.NomeEmpre.AsString();
        // Must come before CalcularPontos(): it calls Comodos(), which counts the bedrooms and
        // garages that the score compares. The other way round, a card would be scored with the
        // counts of the one before.
        cartao.Descricao = Descricao();
        cartao.Pontos = CalcularPontos();
        pesquisa.nCds.Post();
    }

private:
    QString Titulo() const
    {
        QString titulo = imovel.CodigoImovel.AsString() + " - " + imovel.DsTpimovel.AsString();
        if (!imovel.TipoConstrucao.IsNull())
            titulo += "  | Construção: " + DescricaoTipoConstrucaoImovel(TTipoConstrucao(imovel.TipoConstrucao.AsInteger()));
        if (!imovel.EstadoDoImovel.IsNull())
            titulo += "  | Estado: " + DescricaoEstadoDoImovel(TTipoEstadoImovel(imovel.EstadoDoImovel.AsInteger()));
        if (!imovel.Ref.IsNull())
            titulo += "  | Ref.: " + imovel.Ref.AsString();
        return titulo;
    }

    QString Descricao()
    {
        static const QString linha = "\n", paragrafo = "\n\n";
        QString texto = Comodos();
        Add(texto, Areas(), linha);
        // Baixado is tested first: with both Baixado and NaoLocado set, the property doesn't show
        // as Disponível.
        Add(texto,
            imovel.Baixado.AsBoolean()         ? "Status: Baixado"
                : imovel.NaoLocado.AsBoolean() ? "Status:  Disponível"
                                               : "Status:  Locado",
            paragrafo);
        Add(texto, TemDados("Quadra: ", imovel.IptuQuadra.AsString(), " ") + TemDados("Lote: ", imovel.IptuLote.AsString(), " "), linha);
        Add(texto, Observacao(), linha);
        return texto;
    }

    /// Rooms and observations come in the order of the properties: one walk serves all cards.
    template <class Acao> void DesteImovel(TnClientDataSet &linhas, const Acao &acao) const
    {
        const std::pair deste(imovel.CodigoEscrit.AsInteger(), imovel.CodigoImovel.AsInteger());
        // Goes on from where the card before stopped and doesn't turn back, so properties and rows
        // must both ascend by office, then code. For property (1, 20) and rows (1, 10), (1, 20),
        // (1, 20), (1, 30), the first row is passed over, acao runs twice, and the walk stops at
        // the fourth, which waits for its own card.
        for (; !linhas.Eof(); linhas.Next()) {
            const std::pair dono(linhas["CODIGOESCRIT"].AsInteger(), linhas["CODIGOIMOVEL"].AsInteger());
            if (dono > deste)
                break;
            if (dono == deste)
                acao();
        }
    }

    QString Comodos()
    {
        QStringList itens;
        // Cleared for each card, or a property without rooms would keep the counts of the one
        // before.
        FQtdQuartos = FQtdGaragens = 0;
        DesteImovel(*comodos, [&] {
            const QString tipo = comodo.TiposComodos_.AsString();
            itens << comodo.Quantia.AsString() + u' ' + tipo;
            // The names must equal the text of the query to the letter, or the room is listed but
            // its count stays 0. Rows of 3 "Quarto(s)" and 2 "Garagem(ns)" give "3 Quarto(s); 2
            // Garagem(ns)" and the counts 3 and 2.
            if (tipo == "Quarto(s)")
                FQtdQuartos = comodo.Quantia.AsFloat();
            else if (tipo == "Garagem(ns)")
                FQtdGaragens = comodo.Quantia.AsFloat();
        });
        return itens.join("; ");
    }

    // A null area is left out, while an area of 0 is still shown; with all three null the text is
    // empty.
    QString Areas() const
    {
        static const QString mascara = "#,##0.0000";
        QStringList areas;
        for (const auto &[nome, area] : {std::pair{"Área Construída M²", &imovel.TotalMConstruido},
                                         {"Área Útil M²", &imovel.TotalMUtil},
                                         {"Área M²", &imovel.TotalMQuadrado}})
            if (!area->IsNull())
                areas << nome + FormatFloat(mascara, area->AsFloat());
        return areas.join(u' ');
    }

    /// The newest one of the chosen kinds.
    QString Observacao()
    {
        static const QStringList tipos = {"(Aviso): ", "(Alerta): ", "(Negociação): "};
        QString texto;
        if (observacoes)
            DesteImovel(*observacoes, [&] {
                // Assigns instead of adding, so the last row of the property stands, and the order
                // of the query decides which one that is. A kind outside 0 to 2 gets no label, as
                // value() gives an empty string there.
                texto = "Observação " + tipos.value((*observacoes)["TIPOOBSERVACAO"].AsInteger()) + (*observacoes)["OBS"].AsString();
            });
        return texto;
    }

    /// 100, less one for each criterion that the property meets.
    int CalcularPontos() const
    {
        const TnCondicoesPesquisa &pede = pesquisa;
        int pontos = 100;
        // An exact search ranks nothing, so its cards all have 100.
        if (!pede.FPesquisaAproximada)
            return pontos;
        // Each bool counts as 0 or 1. If just city and district are asked for, a property that
        // meets both has 98 and one that meets the city alone has 99, so the first is placed ahead
        // by the ascending index of Executar().
        for (const auto &[campo, lista] : listas)
            pontos -= campo == &imovel.Ref || lista.Tem(campo->AsVariant()); // only properties of that reference are here
        const auto area = [&](const TnCampoMapa &medida) { return Perto(medida.AsFloat(), pede.FAreaDe, pede.FAreaAte); };
        // The test for empty is needed because contains() is true for an empty string, which would
        // count as met by every property.
        pontos -= !pede.FLogradouro.isEmpty() && LimparString(imovel.Endereco1.AsString()).contains(pede.FLogradouro, Qt::CaseInsensitive);
        pontos -= Perto(imovel.VlrLocacao.AsFloat(), pede.FValorDe, pede.FValorAte);
        // The three areas are one criterion: it counts once, however many of them fit.
        pontos -= area(imovel.TotalMConstruido) || area(imovel.TotalMQuadrado) || area(imovel.TotalMUtil);
        pontos -= Perto(FQtdQuartos, double(pede.FQuartosDe), double(pede.FQuartosAte));
        pontos -= Perto(FQtdGaragens, double(pede.FGaragensDe), double(pede.FGaragensAte));
        return pontos;
    }

    TnMobDPPesquisaImoveis &pesquisa;
    const TnMapperImovel &imovel;
    // Members are set up in the order of declaration: comodo is taken from comodos, so it has to
    // stay below it, and pesquisa above those that read from it.
    const std::unique_ptr<TnClientDataSet> comodos;
    const TnMapperComodos &comodo = comodos->PegarMapper<TnMapperComodos>();
    TnMapperCartao &cartao = pesquisa.nCds.PegarMapper<TnMapperCartao>();
    const bool mostraLocados = pesquisa.Param("pMostraLocados").AsBoolean();
    std::unique_ptr<TnClientDataSet> observacoes;
    std::vector<std::pair<const TnCampoMapa *, TnInclusao>> listas;
    double FQtdQuartos = 0, FQtdGaragens = 0;
};

// ---- the form

void TnMobDPPesquisaImoveis::DataModuleCreate()
{
    TnDMPowerParamTab::DataModuleCreate();
    MsgExibir = true;
}

void TnMobDPPesquisaImoveis::AntesConfigurar(TnFormulario &form)
{
    TnDMPowerParamTab::AntesConfigurar(form);
    for (const auto &[param, lista] : {std::pair{"pTpNegociacao", PegarListaTipoNegociacao()},
                                       {"pTpConstrucao", PegarListaTipoConstrucao()},
                                       {"pTPEstadoImovel", PegarListaEstadoDoImovel()},
                                       {"pTpObservacao", PegarListaTipoObservacao()}}) {
        // The list is one text with an item per line; skipping empty parts keeps a closing line
        // break from becoming a blank choice.
        const QStringList itens = lista.split("\r\n", Qt::SkipEmptyParts);
        AplicarPropriedade(Campo(param), {"NomesValores", VariantList(itens.begin(), itens.end())});
    }
}

void TnMobDPPesquisaImoveis::DepoisConfigurar(TnFormulario &form)
{
    TnDMPowerParamTab::DepoisConfigurar(form);
    // Comes before SetNosCartoes(), which uses the map button created here as soon as there is a
    // form.
    CriarBotoes(form);
    Campo("pCodigoMunicipio").OnSetText = DOSetTextCodigoMunicipioND;
    Campo("pCodigoBairro").OnSetText = DOSetTextCodigoBairroND;
    Campo("pCodigoTpImovel").OnSetText = DOSetTextCodigoTPImovelND;
    Campo("pCodigoTPInfraEst").OnSetText = DOSetTextCodigoTPInfraEstND;
    Campo("pCodigoEmpreend").OnSetText = DOSetTextCodigoEmpreendND;
    // The offices are read when the filter runs, not when it is set, so a later change of office
    // still counts.
    PegarDefinicao("pCodigoEmpreend").OnFiltrarLink = [this](const TField &, QString &condicao) {
        condicao = FilterInterval("t_t.CODIGOESCRIT", Param("pCodigoEscrit").AsString()); // there may be several offices
    };
    for (const auto &faixa : Faixas)
        form.AlinharFrame(faixa.Ate, faixa.De);
    abaImoveis = &CriarTab("Imóveis");
    nCds.EmptyDataSet();
    SetNosCartoes(false);
    // The module may be absent; the search then opens without that form.
    if (TnDM *agenda = CriarDM("TnOrgDMAgendaUsuario"))
        agenda->CriarForm();
}

void TnMobDPPesquisaImoveis::CriarBotoes(TnFormulario &form)
{
    // Wraps an action so that it gets office and code of the card that is current when the button
    // is pressed, and is refused while the criteria are in front or there are no cards. noCartao
    // holds acao by value, since it runs after this function has returned.
    const auto criar = [&](const QString &caption, const char *tecla, const char *icone, std::function<void(int64_t, int64_t)> acao) {
        const auto noCartao = [this, acao] {
            if (!nosCartoes || nCds.IsEmpty())
                throw Exception("Selecione um imóvel antes!");
            std::apply(acao, Cartao());
        };
        return &form.CriarToolButton(caption, caption, tecla, noCartao, icone);
    };
    LiberarCtrlEnter(form);
    criar("Agendar Visita", "Ctrl+A", "calendario", [this](int64_t escritorio, int64_t imovel) {
        realtymenuAgendar_U::AgendarVisita(*this, escritorio, imovel, nCds["DescrImovel"].AsString(), nCds["Localizacao"].AsString());
    });
    criar("Pegar Chave", "Ctrl+L", "proximo", MovimentoChaveSaida);
    criar("Cadastro Imóvel", "Ctrl+Enter", "alterar", [this](int64_t escritorio, int64_t imovel) { AbrirCadastro(escritorio, imovel); });
    // The double click takes over the action of this button, and with it the check for a selected
    // card.
    nDBGrid.OnDblClick = criar("Dados Imóvel", "F6", "arquivo", [this](int64_t escritorio, int64_t imovel) {
                             AbrirDadosImovel(escritorio, imovel, gpInteressado, Param("pCodigoPessoaFin").AsInteger());
                         })->OnExecute;
    if (ModuloAtivo(npmnLoc) || ModuloAtivo(npmnVen))
        criar("Buscar Interessados", "Ctrl+F", "buscar", PesquisarInteressado);
    FToolButtonGoogleMaps = criar("Mostrar localização do imóvel no Google Maps", "F8", "abrir",
                                  [](int64_t escritorio, int64_t imovel) { MostrarImovelGoogleMaps(escritorio, imovel); });
}

// Without a form just the flag is set, as there is no button to switch.
void TnMobDPPesquisaImoveis::SetNosCartoes(bool sim)
{
    nosCartoes = sim;
    if (Form())
        FToolButtonGoogleMaps->SetEnabled(sim && !nCds.IsEmpty());
}

void TnMobDPPesquisaImoveis::AbrirCadastro(int64_t escritorio, int64_t imovel) const
{
    // A module of another type raises std::bad_cast here. If GravarAntesDeMostrar() returns false,
    // the registry stays on its present record and isn't shown.
    auto &cadastro = dynamic_cast<TnDMClientDataSet &>(ExigirDM("TnMobDMIMOVEL", ClassName()));
    if (!GravarAntesDeMostrar(cadastro))
        return;
    cadastro.BuscarRegistro({escritorio, imovel});
    ShowForm(cadastro);
}

// ---- the run

void TnMobDPPesquisaImoveis::npqPowerParamParamExit(TnpqParamItem param)
{
    // An empty limit is accepted and means none; a filled one must be at least 1, so 0 and 0.5 are
    // both refused.
    for (const auto &faixa : Faixas)
        if ((Trata(&param.Campo, faixa.De) || Trata(&param.Campo, faixa.Ate)) && !param.Campo.IsNull() && param.AsFloat() < 1)
            throw EnParam(param.Campo, "Valor Inválido");
}

void TnMobDPPesquisaImoveis::ValidarDado()
{
    TnDMPowerParamTab::ValidarDado();
    // Compared only when there is an upper limit: from 3 with no end passes, and so does 3 to 3,
    // but 3 to 2 is refused.
    for (const auto &faixa : Faixas)
        if (const double ate = Param(faixa.Ate).AsFloat(); ate > 0 && Param(faixa.De).AsFloat() > ate)
            throw EnParam(faixa.De, QString("'%1 de' não pode ser maior que '%1 até'").arg(faixa.Nome));
    // Comes last, so a refused range leaves the criteria of the run before untouched.
    LerCriterios();
}

// Also finds out whether there is something to approximate. Office, negotiation, block and lot
// don't touch algum: if they alone are filled in, the tick for an approximate search has no
// effect, and the cards come unranked with 100 points.
void TnMobDPPesquisaImoveis::LerCriterios()
{
    const auto texto = [this](const char *alias) { return Trim(Param(alias).AsString()); };
    FTipoNegociacao = texto("pTpNegociacao");
    FCodigoEscrit = texto("pCodigoEscrit");
    FQuadra = texto("pQuadra");
    FLote = texto("pLote");
    FMostraBaixados = Param("pMostraBaixados").AsBoolean();

    bool algum = false;
    for (const auto &[lista, alias] : {std::pair{&FCodigoMunicipio, "pCodigoMunicipio"},
                                       {&FCodigoBairro, "pCodigoBairro"},
                                       {&FLogradouro, "pLogradouro"},
                                       {&FCodigoEmpreend, "pCodigoEmpreend"},
                                       {&FTipoImovel, "pCodigoTpImovel"},
                                       {&FTipoConstrucao, "pTpConstrucao"},
                                       {&FEstadoimovel, "pTPEstadoImovel"},
                                       {&FTPInfraEstru, "pCodigoTPInfraEst"},
                                       {&FReferenciaImovel, "pReferenciaImovel"}}) {
        *lista = texto(alias);
        algum |= !lista->isEmpty();
    }
    // Notes that a limit was given and hands the parameter on, so the caller picks integer or
    // decimal.
    const auto limite = [&](const char *alias) {
        algum |= Param(alias).AsFloat() != 0;
        return Param(alias);
    };
    FQuartosDe = limite("pQuartosDe").AsInteger();
    FQuartosAte = limite("pQuartosAte").AsInteger();
    FGaragensDe = limite("pGaragemDe").AsInteger();
    FGaragensAte = limite("pGaragemAte").AsInteger();
    FAreaDe = limite("pAreaDe").AsFloat();
    FAreaAte = limite("pAreaAte").AsFloat();
    FValorDe = limite("pValorDe").AsFloat();
    FValorAte = limite("pValorAte").AsFloat();
    FPesquisaAproximada = algum && Param("pPesquisaAproximada").AsBoolean();
}

void TnMobDPPesquisaImoveis::Executar()
{
    TnDMPowerParamTab::Executar();
    {
        const TnSemControles semControles(nCds);
        nCds.EmptyDataSet();
        // The index of an earlier approximate run would otherwise order this one too; without it
        // the cards keep the order of the query.
        nCds.SetIndexFieldNames({});
        const auto imoveis = ExecutarSQL(SelectImoveis());
        // One TnCartoes serves the whole run, since its walks through rooms and observations go on
        // from card to card. If no property was found it isn't made, which spares its queries.
        if (!imoveis->IsEmpty())
            for (TnCartoes cartoes(*this, *imoveis); !imoveis->Eof(); imoveis->Next())
                cartoes.AdicionarImovel();
        // Ascending, so the fewest points come first; equal points are settled by office and code.
        if (FPesquisaAproximada)
            nCds.SetIndexFieldNames("Pontos;CodigoEscrit;CodigoImovel");
        nCds.First();
        ConfigurarColunas();
    }
    if (nCds.IsEmpty())
        Msg(ntMsgInformacao, "Nenhum Imóvel Encontrado!");
    if (Form())
        abaImoveis->Visible = !nCds.IsEmpty(); // else the person stays with the criteria, and sees the message
    SetNosCartoes(!nCds.IsEmpty());
}

void TnMobDPPesquisaImoveis::ConfigurarColunas()
{
    nCds["ValorVenda"].Visible = BuscaTPVenda() || BuscaAmbos();
    nCds["ValorLocacao"].Visible = BuscaTPLoc() || BuscaAmbos();
}

N_CLASSE(TnMobDPPesquisaImoveis);

}
