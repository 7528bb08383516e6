#include "nLocDPGerarRecibo_U.h"
#include "nProgresso.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include <cfloat>
#include <set>

using namespace nLocEntidadeRecibo;
using namespace nLocEntidadesRepInf;
using namespace nLocServicoRecibo;
using namespace zIriTipos;

namespace nLocDPGerarRecibo_U {

namespace {

constexpr char DoEscritorio[] = "CODIGOESCRIT = :ESCRIT";

nLocObjValor::TIrrf CriarTabelaIrrf()
{
    const auto faixas = ExecutarSQL("select I.VALORIGNORADO, F.VALORINICIAL, F.VALORFINAL, F.ALIQUOTA, F.DESCONTO from IRRF I "
                                    "join IRRFFAIXA F on F.CODIGOIRRF = I.CODIGOIRRF "
                                    "where I.CODIGOIRRF = (select max(CODIGOIRRF) from IRRF) order by F.VALORINICIAL");
    const TnClientDataSet &f = *faixas;
    nLocObjValor::TIrrf tabela{.ValorIgnorado = f["VALORIGNORADO"].AsFloat()};
    faixas->ForEach([&] {
        // The highest bracket of the official tables has no end.
        tabela.FaixaValores.push_back({f["VALORINICIAL"].AsFloat(), VarToFloatDef(f["VALORFINAL"].AsVariant(), DBL_MAX),
                                       f["ALIQUOTA"].AsFloat(), f["DESCONTO"].AsFloat()});
    });
    return tabela;
}

/// The properties that have a receipt for the month. Termination receipts don't count, nor those of the given numbers.
std::set<int64_t> ImoveisComRecibo(int64_t codigoEscrit, TDateTime mes, const std::set<int64_t> &exceto = {})
{
    TnSQLPreparado recibos = nDMConexao.Preparar(
        "select CODIGOIMOVEL, CODIGORECIBO from RECIBO where CODIGOESCRIT = :ESCRIT and DTREFERENCIA = :MES and RESCISAO = 0");
    std::set<int64_t> imoveis;
    for (recibos.Params({codigoEscrit, mes}).Abrir(); recibos.Buscar();)
        if (!exceto.contains(recibos.Valor(1).AsInteger()))
            imoveis.insert(recibos.Valor(0).AsInteger());
    return imoveis;
}

void TravarEscritorio(int64_t codigoEscrit)
{
    ExecutarSQL(QString("select CODIGOESCRIT from EMPRESACONFIGURACAO where %1 with lock").arg(DoEscritorio), {codigoEscrit});
}

/// It isn't written off and has begun, but its period is over or was never entered.
bool SemVigencia(const nLocEntidadeContrato::TContrato &contrato, TDateTime mes)
{
    const auto futuro = [&](const auto &aditamento) { return aditamento.DataVigInicial > mes; };
    const bool porComecar = !contrato.Aditamentos.empty() && std::ranges::all_of(contrato.Aditamentos, futuro);
    return !contrato.DadosBaixa.Data && !porComecar && !contrato.BuscaAditivo(mes);
}

bool SemEventos(const TImovel &imovel)
{
    return !imovel.Contratos.empty() && imovel.Contratos.front()->ConfiguracaoEventos->EventoAluguel.CodigoEvento == 0;
}

}

TnLocDPGerarRecibo::TnLocDPGerarRecibo(bool previa) : Previa(previa), irrf(CriarTabelaIrrf()) {}

void TnLocDPGerarRecibo::CarregarImoveis()
{
    const std::set<int64_t> prontos = Previa ? std::set<int64_t>() : ImoveisComRecibo(CodigoEscrit, Referencia);
    const int mesDoVago = int(PegarValorCampo("EMPRESACONFIGURACAO", "DATAVCTOIMOVEL", DoEscritorio, {CodigoEscrit}).AsInteger());
    TnSQLPreparado escolhidos =
        nDMConexao.Preparar("select IM.CODIGOIMOVEL from IMOVEL IM where IM.CODIGOESCRIT = :ESCRIT and IM.NEGOCIACAO in (:LOCACAO, :AMBAS) "
                            "and coalesce(IM.BAIXADO, '0') = '0'"
                            + FilterInterval("IM.CODIGOIMOVEL", CodigoImovel, true)
                            + TemDados(" AND NOT ", FilterInterval("IM.CODIGOIMOVEL", CodigoImovelNaoGerar)) + " order by IM.CODIGOIMOVEL");

    const auto repositorio = TFabricaRepCds::CriarImovelRep();
    TListaImoveis lista;
    for (escolhidos.Params({CodigoEscrit, tnLocacao, tnVendaLocacao}).Abrir(); escolhidos.Buscar();)
        if (const int64_t codigo = escolhidos.Valor().AsInteger(); !prontos.contains(codigo)) {
            TImovel &imovel = *lista.emplace_back(repositorio->Criar(codigo, CodigoEscrit));
            imovel.Vencimento = imovel.Repasse = mesDoVago;
        }
    repositorio->Carregar(lista);
    imoveis = std::move(lista);
}

void TnLocDPGerarRecibo::GerarRecibo()
{
    const auto progresso = CriarProgresso();
    progresso->MostrarTexto("Carregando Recibo");
    if (imoveis.empty())
        CarregarImoveis();
    if (std::ranges::any_of(imoveis, [](const auto &imovel) { return SemEventos(*imovel); }))
        Avisos << "Os aluguéis não foram lançados: falta na configuração da empresa algum dos eventos de repasse, aluguel, bonificação, "
                  "taxa de administração, IRRF e rescisão.";

    progresso->ConfigurarProgressoTotal(0, int(imoveis.size()), "Gerando Recibo");
    for (const auto &imovel : imoveis) {
        for (const auto &contrato : imovel->Contratos)
            if (SemVigencia(*contrato, Referencia))
                Avisos << QString("O contrato %1 não tem vigência neste mês: o aluguel não foi lançado.").arg(contrato->CodigoContrato);
        if (imovel->Proprietarios.empty())
            Avisos << QString("O imóvel %1 não tem proprietário: nada foi lançado para ele.").arg(imovel->CodigoImovel);
        else {
            Aceitar(TBuildRecibo::Gerar(TReferencia{CodigoEscrit, imovel, Referencia}), false);
            Aceitar(TBuildReciboIsolado::Gerar({CodigoEscrit, imovel, Referencia}), true);
        }
        progresso->IncProgressoTotal();
    }
}

void TnLocDPGerarRecibo::Aceitar(std::shared_ptr<TRecibo> recibo, bool isolado)
{
    Avisos << recibo->Avisos;
    if (recibo->Eventos.empty())
        return;
    irrf.Calcular(*recibo);
    if (ConvertObjToCds)
        ConvertObjToCds(*recibo);
    Recibos.push_back(recibo);
    const TImovel &imovel = *recibo->Referencia.Imovel;
    for (const auto &proprietario : imovel.Proprietarios)
        if (TTitulo titulo = TTitulo::GerarTitulo(imovel, *recibo, proprietario); !isolado || titulo.Valor > 0)
            recibo->Titulos.push_back(std::move(titulo));
}

void TnLocDPGerarRecibo::GravarRecibo(const TListaRecibos &recibos)
{
    if (Previa)
        throw Exception("Esta operação não pode ser realizada quando for previa");
    TnTransacao transacao;
    RecusarRepetidos(recibos);
    TFabricaRepCds::CriarReciboRep()->Save(recibos);
    transacao.Commit();
}

/// A review may take hours, and nobody should get the same bill twice.
void TnLocDPGerarRecibo::RecusarRepetidos(const TListaRecibos &recibos) const
{
    TravarEscritorio(CodigoEscrit);
    std::set<int64_t> proprios;
    for (const auto &recibo : Recibos)
        proprios.insert(recibo->CodigoRecibo);
    const std::set<int64_t> prontos = ImoveisComRecibo(CodigoEscrit, Referencia, proprios);
    for (const auto &recibo : recibos)
        if (const int64_t imovel = recibo->Referencia.Imovel->CodigoImovel; recibo->CodigoRecibo != 0 || prontos.contains(imovel))
            throw Exception(QString("O imóvel %1 já tem o recibo deste mês. Gere os recibos de novo.").arg(imovel));
}

TnLocDPGerarRecibo::TnExclusao TnLocDPGerarRecibo::ExcluirGravados() const
{
    constexpr char DoRecibo[] = "CODIGOESCRIT = :ESCRIT and CODIGORECIBO = :RECIBO";
    TnTransacao transacao;
    TravarEscritorio(CodigoEscrit);
    const auto recibos = ExecutarSQL(
        "select CODIGORECIBO, CODIGOIMOVEL, NUMERONOTASERV from RECIBO where CODIGOESCRIT = :ESCRIT and DTREFERENCIA = :MES and RESCISAO = 0"
            + FilterInterval("CODIGOIMOVEL", CodigoImovel, true)
            + TemDados(" AND NOT ", FilterInterval("CODIGOIMOVEL", CodigoImovelNaoGerar)),
        {CodigoEscrit, Referencia});
    TnExclusao exclusao;
    for (const TnClientDataSet &r = *recibos; !r.Eof(); recibos->Next()) {
        const VariantList chave{CodigoEscrit, r["CODIGORECIBO"].Value()};
        const auto titulos = ExecutarSQL("select T.CODIGOTITULO, T.SITUACAO from RECIBOTITULOS L "
                                         "left join TITULOS T on T.CODIGOESCRIT = L.CODIGOESCRIT and T.CODIGOTITULO = L.CODIGOTITULO "
                                         "where L.CODIGOESCRIT = :ESCRIT and L.CODIGORECIBO = :RECIBO",
                                         chave);
        if (!r["NUMERONOTASERV"].IsNull() || titulos->Agregar("MAX(SITUACAO)").AsInteger() != stAberto) {
            ++exclusao.Mantidos;
            continue;
        }
        titulos->ForEach([&] {
            LimpaRegistro("TITULOS", "CODIGOESCRIT = :ESCRIT and CODIGOTITULO = :TITULO", {CodigoEscrit, titulos->Fields(0).Value()});
        });
        UpDateValorCampo("LCTOFIXO", "CODIGORECIBO", Variant(), QString(DoRecibo) + " and CODIGOIMOVEL = :IMOVEL",
                         {CodigoEscrit, r["CODIGORECIBO"].Value(), r["CODIGOIMOVEL"].Value()});
        LimpaRegistro("RECIBO", DoRecibo, chave);
        ++exclusao.Excluidos;
    }
    transacao.Commit();
    return exclusao;
}

void TnLocDPGerarRecibo::LimparRecibos()
{
    Recibos.clear();
    Avisos.clear();
    imoveis.clear();
}

}
