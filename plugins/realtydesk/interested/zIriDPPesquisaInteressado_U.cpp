/*
 * Finds the open interests that one property meets. ValidarDado keeps the parameters in three
 * fields; Executar reads the property as one row and has MontarSQLInteressados build a statement
 * that gives each candidate a verdict, SERVE, and a count, ATENDIDOS. Streets are compared by
 * sound, which happens here on the rows that come back, and only then is it settled who is listed.
 * An exact search joins the criteria with "and", an approximate one with "or" and sorts by points.
 * A double click opens the interest in its registry.
 */
#include "zIriDPPesquisaInteressado_U.h"
#include "nDialogos.h"
#include "nPrograma.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "realtymenuDPGrade_U.h"
#include "zIriSFuncoes_U.h"

using namespace zIriTipos;

namespace zIriDPPesquisaInteressado_U {

// The names are those of the columns in LerImovel's select, so the two have to change together.
struct TMapperImovel : TnMapa {
    N_CAMPO(CodigoMunicipio);
    N_CAMPO(CodigoBairro);
    N_CAMPO(Endereco1);
    N_CAMPO(CodigoTpImovel);
    N_CAMPO(TipoConstrucao);
    N_CAMPO(EstadoDoImovel);
    N_CAMPO(TotalMConstruido);
    N_CAMPO(TotalMQuadrado);
    N_CAMPO(TotalMUtil);
    N_CAMPO(VlrLocacao);
    N_CAMPO(VlrVenda);
    N_CAMPO(CodigoTpInfraest);
    N_CAMPO(CodigoEmpreend);
    N_CAMPO(QuartosQtd);
    N_CAMPO(GaragemQtd);
    N_CAMPO(Negociacao);
};

namespace {

struct TMapperInteressado : TnMapa {
    N_CAMPO(CODIGOPESSOAFIN);
    N_CAMPO(Nome);
    N_CAMPO(CodigoInteressado);
    N_CAMPO(NomeLogradouro);
    N_CAMPO(TipoConstrucaoCH);
    N_CAMPO(TipoEstadoImovelCH);
    N_CAMPO(Atendidos); ///< the criteria that the statement has counted
    N_CAMPO(Serve);     ///< whether the property fits, but for its street
};

/// Of the development's infrastructure, the first item counts.
std::unique_ptr<TnClientDataSet> LerImovel(int64_t escritorio, int64_t imovel)
{
    const auto comodos = [](TTipoComodo tipo) {
        return "(select count(*) from IMOVELCOMODOS IC join COMODOS C on C.CODIGOCOMODOS = IC.CODIGOCOMODOS "
               "where IC.CODIGOESCRIT = IM.CODIGOESCRIT and IC.CODIGOIMOVEL = IM.CODIGOIMOVEL and C.TIPOSCOMODOS = "
            + THelperEnumStr(tipo) + ")";
    };
    // The left joins keep a property that has no address, areas or prices yet; those fields are
    // then null.
    return ExecutarSQL(
        "select ED.CODIGOMUNICIPIO, ED.CODIGOBAIRRO, ED.ENDERECO1, IM.CODIGOTPIMOVEL, IM.TIPOCONSTRUCAO, IM.ESTADODOIMOVEL, IM.NEGOCIACAO, "
        "IA.TOTALMCONSTRUIDO, IA.TOTALMQUADRADO, IA.TOTALMUTIL, IV.VLRLOCACAO, IV.VLRVENDA, IM.CODIGOEMPREEND, "
        "(select min(EI.CODIGOTPINFRAEST) from EMPREENDIMENTOINFRAESTRU EI where EI.CODIGOESCRIT = IM.CODIGOESCRIT "
        "and EI.CODIGOEMPREEND = IM.CODIGOEMPREEND) CODIGOTPINFRAEST, "
            + comodos(tcQuarto) + " QUARTOSQTD, " + comodos(tcGaragem)
            + " GARAGEMQTD from IMOVEL IM left join VENDERECO ED on ED.CODIGOENDERECO = IM.CODIGOENDERECO "
              "left join IMOVELAREA IA on IA.CODIGOESCRIT = IM.CODIGOESCRIT and IA.CODIGOIMOVEL = IM.CODIGOIMOVEL "
              "left join IMOVELVALORES IV on IV.CODIGOESCRIT = IM.CODIGOESCRIT and IV.CODIGOIMOVEL = IM.CODIGOIMOVEL "
              "where IM.CODIGOESCRIT = :ESCRIT and IM.CODIGOIMOVEL = :IMOVEL",
        {escritorio, imovel});
}

QString Igual(const char *coluna, const TnCampoMapa &codigo) { return ValorParaSQL(coluna, "=", codigo.AsInteger()); }

/// One look into a list for each interest: joined, the lists would multiply.
QString NaLista(const QString &tabela, const QString &condicao)
{
    return QString("exists (select 1 from %1 where L.CODIGOINTERESSADO = IT.CODIGOINTERESSADO and %2)").arg(tabela, condicao);
}

/// The whole condition is about what was wished for: without a wish, there is none to meet.
QString Desejo(const QString &tem, const QString &atende, bool aproximada)
{
    // Joined with "or", a criterion that is met for want of a wish would let every such interest
    // in, so the approximate search asks for the match alone.
    return aproximada ? atende : "(not " + tem + " or " + atende + ")";
}

/// One open end is enough; 0 is none.
QString Faixa(const char *faixa, std::initializer_list<const TnCampoMapa *> medidas, bool aproximada)
{
    QStringList atende;
    // For 3 rooms the upper end, if it is open, becomes 3 itself: a wish from 2 without an end
    // fits, one from 4 doesn't. A measure that the property lacks is left out.
    for (const TnCampoMapa *medida : medidas)
        if (medida->AsFloat() > 0)
            atende << QString("%2 between coalesce(IT.%1DE, 0) and coalesce(nullif(IT.%1ATE, 0), %2)")
                          .arg(faixa, ValorParaSQL(medida->AsFloat()));
    // From 0 to 5 gives 5, so there is a wish; 0 and 0, or nothing at all, gives 0.
    const QString tem = QString("coalesce(nullif(IT.%1DE, 0), IT.%1ATE, 0) <> 0").arg(faixa);
    // With no measure to compare, 1 = 0 leaves a wish unmet. The match asks for the wish as well,
    // or an empty range would count as met in the approximate search.
    return Desejo('(' + tem + ')', '(' + tem + " and (" + (atende.isEmpty() ? "1 = 0" : atende.join(" or ")) + "))", aproximada);
}

/// One of the streets that were wished for, as a part of the property's.
bool NaRua(const QString &ruas, const QString &somDaRua)
{
    // somDaRua has already been through CodiFonPT_BR, and each wished street is put through it
    // too, so that like is compared with like.
    return std::ranges::any_of(ruas.split(u';'), [&](const QString &rua) {
        const QString som = CodiFonPT_BR(Trim(rua));
        // An empty part, as after a closing semicolon, would be contained in any street.
        return !som.isEmpty() && somDaRua.contains(som, Qt::CaseInsensitive);
    });
}

/// Whether a list such as "2;3;1" has the code.
QString Contem(const QString &lista, const QString &codigo)
{
    // The semicolons at both ends keep 3 from being found in 13: ";13;" doesn't hold ";3;".
    return QString("(';' || %1 || ';' like %2)").arg(lista, ValorParaSQL("%;" + codigo + ";%"));
}

int CalcularPontos(const TMapperInteressado &interesse, const TMapperImovel &imovel, const QString &somDaRua)
{
    const auto quer = [](const TnCampoMapa &lista, const TnCampoMapa &valor) {
        return !Trim(lista.AsString()).isEmpty() && CheckInInclusion(valor.AsInteger(), lista.AsString());
    };
    // Each match takes one off, so the best come first when sorted upwards. With 4 counted by the
    // statement and a street and a construction type that match, it is 1000 - 4 - 1 - 1 = 994.
    // Street, construction and state are counted here because the statement leaves them out of
    // ATENDIDOS.
    return 1000 - int(interesse.Atendidos.AsInteger()) - NaRua(interesse.NomeLogradouro.AsString(), somDaRua)
        - quer(interesse.TipoConstrucaoCH, imovel.TipoConstrucao) - quer(interesse.TipoEstadoImovelCH, imovel.EstadoDoImovel);
}

}

void TnMobDPPesquisaInteressado::DepoisConfigurar(TnFormulario &form)
{
    TnDMPowerParamGrid::DepoisConfigurar(form);
    nDBGrid.OnDblClick = [this] { AbrirInteressado(); };
}

void TnMobDPPesquisaInteressado::ValidarDado()
{
    TnDMPowerParamGrid::ValidarDado();
    FCodigoEscrit = Param("pCodigoEscrit").AsInteger();
    FCodigoImovel = Param("pCodigoImovel").AsInteger();
    FPesquisaAproximada = Param("pPesquisaAproximada").AsBoolean();
    if (FCodigoImovel == 0)
        throw EnParam("pCodigoImovel", "Imóvel inválido.");
}

// The verdict is a column, not a condition: an approximate search also takes interests of which
// the street alone matches, and those have SERVE 0. The rows are restricted by the negotiation,
// where the property has one, by what FiltroInteressados adds and by the missing date of
// conclusion.
QString TnMobDPPesquisaInteressado::MontarSQLInteressados(const TMapperImovel &imovel) const
{
    const QString municipio = Igual("L.CODIGOMUNICIPIO", imovel.CodigoMunicipio), bairro = Igual("L.CODIGOBAIRRO", imovel.CodigoBairro);
    const QString nesteMunicipio = NaLista("INTERESSADOMUNICIPIO L", municipio);
    QStringList criterios = {nesteMunicipio}, pontuados = {nesteMunicipio}; // an exact fit needs the municipality
    for (const auto &[tabela, condicao] :
         {std::pair{"INTERESSADOTPIMOVEL L", Igual("L.CODIGOTPIMOVEL", imovel.CodigoTpImovel)},
          {"INTERESSADOINFRAESTRU L", Igual("L.CODIGOTPINFRAEST", imovel.CodigoTpInfraest)},
          {"INTERESSADOEMPREEND L",
           ValorParaSQL("L.CODIGOESCRIT", "=", FCodigoEscrit) + " and " + Igual("L.CODIGOEMPREEND", imovel.CodigoEmpreend)}}) {
        pontuados << NaLista(tabela, condicao);
        // back() is the condition just added, so the point has to be added first.
        criterios << Desejo(NaLista(tabela, "1 = 1"), pontuados.back(), FPesquisaAproximada);
    }

    // A district counts only under a listed municipality, and there alone; for a point it must be the property's.
    const QString nesteBairro = NaLista("INTERESSADOBAIRRO L", municipio + " and " + bairro);
    pontuados << nesteBairro;
    // An exact search looks only at districts listed for the property's municipality. Who lists
    // municipalities 10 and 20, and district 7 in 10 alone, takes a property in 20 in any
    // district, but in 10 only in district 7.
    criterios << (!FPesquisaAproximada
                      ? Desejo(NaLista("INTERESSADOBAIRRO L", municipio), nesteBairro, false)
                      : NaLista("INTERESSADOBAIRRO L join INTERESSADOMUNICIPIO M on M.CODIGOINTERESSADO = L.CODIGOINTERESSADO "
                                "and M.CODIGOMUNICIPIO = L.CODIGOMUNICIPIO",
                                "L.CODIGOBAIRRO + 0 = " + ValorParaSQL(imovel.CodigoBairro.AsInteger())));

    // A property without a construction type or state adds no criterion, so here a wish can't rule
    // it out, unlike a wish for a measure that it lacks.
    for (const auto &[coluna, valor] :
         {std::pair{"IT.TIPOCONSTRUCAOCH", &imovel.TipoConstrucao}, {"IT.TIPOESTADOIMOVELCH", &imovel.EstadoDoImovel}})
        if (!valor->AsString().isEmpty())
            criterios << Desejo(QString("(coalesce(%1, '') <> '')").arg(coluna),
                                QString("coalesce(%1, '') like ").arg(coluna) + ValorParaSQL(u'%' + valor->AsString() + u'%'),
                                FPesquisaAproximada);

    // Who wants to rent looks at the rent, who wants to buy at the price.
    const QString aluga = Contem("IT.TIPONEGOCIACAOCH", THelperEnumStr(tnLocacao));
    // In an exact search an interest that has rental among its kinds is measured by the rent
    // alone, even if it would also buy; approximately, the rent or the price will do.
    criterios << Faixa("QTDQUARTOS", {&imovel.QuartosQtd}, FPesquisaAproximada)
              << Faixa("QTDGARAGEM", {&imovel.GaragemQtd}, FPesquisaAproximada)
              << Faixa("AREA", {&imovel.TotalMUtil, &imovel.TotalMQuadrado, &imovel.TotalMConstruido}, FPesquisaAproximada)
              << (FPesquisaAproximada
                      ? Faixa("VALOR", {&imovel.VlrLocacao, &imovel.VlrVenda}, true)
                      : QString("(%1 and %2 or not %1 and %3)")
                            .arg(aluga, Faixa("VALOR", {&imovel.VlrLocacao}, false), Faixa("VALOR", {&imovel.VlrVenda}, false)));
    // Each measure can earn its own point, so the three areas up to three. Here the upper end has
    // to be set: 3 rooms earn nothing for a wish from 2 without an end.
    for (const auto &[faixa, medida] : {std::pair{"QTDQUARTOS", &imovel.QuartosQtd},
                                        {"QTDGARAGEM", &imovel.GaragemQtd},
                                        {"AREA", &imovel.TotalMUtil},
                                        {"AREA", &imovel.TotalMQuadrado},
                                        {"AREA", &imovel.TotalMConstruido},
                                        {"VALOR", &imovel.VlrLocacao},
                                        {"VALOR", &imovel.VlrVenda}})
        if (medida->AsFloat() > 0)
            pontuados << QString("%2 between coalesce(IT.%1DE, 0) and IT.%1ATE").arg(faixa, ValorParaSQL(medida->AsFloat()));

    // Two conditions A and B become "case when A then 1 else 0 end + case when B then 1 else 0
    // end"; one that turns out null counts as 0.
    const QString atendidos = "case when " + pontuados.join(" then 1 else 0 end + case when ") + " then 1 else 0 end";
    return "select IT.CODIGOPESSOAFIN, PS.NOME, IT.CODIGOINTERESSADO, IT.NOMELOGRADOURO, IT.TIPOCONSTRUCAOCH, IT.TIPOESTADOIMOVELCH, "
        + atendidos + " ATENDIDOS, case when " + criterios.join(FPesquisaAproximada ? " or " : " and ")
        + " then 1 else 0 end SERVE from INTERESSADO IT join PESSOAFINANCEIRO PS on PS.CODIGOPESSOAFIN = IT.CODIGOPESSOAFIN where "
        + (imovel.Negociacao.IsNull() ? QString() : Contem("IT.TIPONEGOCIACAOCH", imovel.Negociacao.AsString()) + " and ")
        + TemDados({}, zIriSFuncoes_U::FiltroInteressados("IT"), " and ") + "IT.DATACONCLUSAO is null order by IT.CODIGOINTERESSADO";
}

void TnMobDPPesquisaInteressado::Executar()
{
    TnDMPowerParamGrid::Executar();
    const TnSemControles semControles(nCds);
    nCds.EmptyDataSet();
    nCds.SetIndexFieldNames({});
    // The mapper is a view of this dataset, which must live as long as imovel is used.
    const auto doImovel = LerImovel(FCodigoEscrit, FCodigoImovel);
    const TMapperImovel &imovel = doImovel->PegarMapper<TMapperImovel>();
    const QString somDaRua = CodiFonPT_BR(Trim(imovel.Endereco1.AsString()));
    const auto candidatos = ExecutarSQL(MontarSQLInteressados(imovel));
    const TMapperInteressado &interesse = candidatos->PegarMapper<TMapperInteressado>();
    candidatos->ForEach([&] {
        const QString ruas = Trim(interesse.NomeLogradouro.AsString());
        const bool serve = interesse.Serve.AsInteger() > 0, naRua = NaRua(ruas, somDaRua);
        // Approximately, a matching street makes up for a failed verdict. Exactly, the verdict is
        // needed, and the street decides only if the interest names one and the property has one.
        if (FPesquisaAproximada ? !serve && !naRua : !serve || !(naRua || ruas.isEmpty() || somDaRua.isEmpty()))
            return;
        nCds.AppendRecord({FPesquisaAproximada ? CalcularPontos(interesse, imovel, somDaRua) : 1000, interesse.CODIGOPESSOAFIN.AsVariant(),
                           interesse.Nome.AsVariant(), interesse.CodigoInteressado.AsVariant()});
    });
    nCds.SetIndexFieldNames(FPesquisaAproximada ? "Pontos;CodigoPessoaFin" : "CodigoPessoaFin");
    nCds.First();
    if (nCds.IsEmpty())
        Msg(ntMsgInformacao,
            FPesquisaAproximada ? "Nenhum interesse em aberto pede algo que este imóvel tenha: o município, o tipo, o valor…"
                                : "Nenhum interesse em aberto combina em tudo com este imóvel. Sem município, um interesse só aparece na "
                                  "pesquisa aproximada.");
}

void TnMobDPPesquisaInteressado::AbrirInteressado() const
{
    if (nCds.IsEmpty())
        return;
    const auto interessados = ExigirDMNovo<TnDMPowerParam>("TnMobDPCadastroInteressado");
    interessados->NaoGravarIniParams = true; // or the person of the last time would come with it
    interessados->Param("pCodigoInteressado") = nCds["CodigoInteressado"].AsVariant();
    interessados->CriarForm().Maximizado = true;
    // Run before it is shown, so the form opens with the interest loaded.
    interessados->Executar();
    ShowModal(*interessados);
}

N_CLASSE(TnMobDPPesquisaInteressado);

}
