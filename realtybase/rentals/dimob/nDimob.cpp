#include "nDimob.h"
#include "nProgresso.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nUtilInscr.h"
#include "nVenTipos.h"
#include <QScopeGuard>
#include <set>

using namespace nLocEntidadeRecibo;
using namespace zIriTipos;

namespace nDimob {

namespace {

const QString ColunasEndereco = "E.DSTIPOLOGRADORO, E.NOMELOGRADORO, E.NOMEBAIRRO, E.NOMEMUNICIPIO, E.COMPLEMENTO, E.CEP, "
                                "M.SIGLAESTADO UF, M.CODIGOFEDERAL";
const QString ColunasImovel = "I.NRENDERECO, I.COMPLEMENTO COMPLEMENTO2, TP.TIPOIMOVEL, " + ColunasEndereco;
const QString JuncoesImovel = " left join TPIMOVEL TP on TP.CODIGOTPIMOVEL = I.CODIGOTPIMOVEL "
                              "left join VENDERECO E on E.CODIGOENDERECO = I.CODIGOENDERECO "
                              "left join MUNICIPIO M on M.CODIGOMUNICIPIO = E.CODIGOMUNICIPIO ";

QString Digitos(const TField &inscricao) { return LimparStrToInteger(inscricao.AsString()); }
QString TipoImovel(const TnClientDataSet &linha) { return linha["TIPOIMOVEL"].AsInteger() == 4 ? "R" : "U"; }

/// The parts that the declaration wants without signs differ between rentals and the rest.
TEndereco LerEndereco(const TnClientDataSet &linha, bool deLocacao = false)
{
    QString texto;
    const auto parte = [&](const char *coluna, bool ajustar, const char *antes = "") {
        const QString valor = linha[coluna].AsString();
        Add(texto, TemDados(antes, ajustar ? TnDimob::AjustarTexto(valor) : Trim(valor)), " ");
    };
    parte("DSTIPOLOGRADORO", deLocacao);
    parte("NOMELOGRADORO", true);
    parte("NRENDERECO", deLocacao);
    parte("COMPLEMENTO", true);
    parte("COMPLEMENTO2", true);
    parte("NOMEBAIRRO", !deLocacao, "B. ");
    return {texto, linha["UF"].AsString(), linha["CEP"].AsString(), linha["NOMEMUNICIPIO"].AsString(), linha["CODIGOFEDERAL"].AsInteger()};
}

/// One row for each property and buyer of the year's sales.
std::unique_ptr<TnClientDataSet> LerVendas(const TnDimob &dimob, nVenTipos::TnTipoOperacaoImobiliario operacao, const QString &colunas,
                                           const QString &juncoes, const QString &ordem)
{
    return ExecutarSQL("select V.CODIGOVENDA, V.DATAVENDA, V.NUMEROCONTRATO, V.VALORTOTALVENDA, V.VALORTOTALCOMISSAO, VI.VALORVENDA, "
                       "VC.CODIGOPESSOAFIN COMPRADOR, VC.PARTICIPACAO PARTECOMPRADOR, C.NOME NOMECOMPRADOR, C.INSCFEDERAL INSCCOMPRADOR, "
                           + ColunasImovel + ", " + colunas + R"(
        from VENDA V
            join VENDAIMOVEL VI on VI.CODIGOESCRIT = V.CODIGOESCRIT and VI.CODIGOVENDA = V.CODIGOVENDA
            join IMOVEL I on I.CODIGOESCRIT = VI.CODIGOESCRIT and I.CODIGOIMOVEL = VI.CODIGOIMOVEL
            left join VENDACOMPRADOR VC on VC.CODIGOESCRIT = V.CODIGOESCRIT and VC.CODIGOVENDA = V.CODIGOVENDA
            left join PESSOAFINANCEIRO C on C.CODIGOPESSOAFIN = VC.CODIGOPESSOAFIN)"
                           + JuncoesImovel + juncoes + R"(
        where V.DATAVENDA between :DE and :ATE and V.CODIGOESCRIT = :ESCRIT and V.VALORTOTALVENDA > 0 and V.DATACANCELAMENTO is null
            and V.TIPOVENDA = 0 and V.TIPOOPERACAOIMOBILIARIO = :OPERACAO
        order by V.CODIGOVENDA, VI.CODIGOIMOVEL, )"
                           + ordem,
                       {EncodeDate(dimob.AnoCalendario, 1, 1), EncodeDate(dimob.AnoCalendario, 12, 31), dimob.CodigoEscrit, operacao});
}

QString NumeroContrato(const TnClientDataSet &venda)
{
    const QString numero = venda["NUMEROCONTRATO"].AsString();
    return Trim(numero).isEmpty() ? venda["CODIGOVENDA"].AsString() : numero;
}

const TTituloBaixa *PrimeiraBaixa(const TTitulo *titulo)
{
    return titulo && !titulo->TituloBaixas.empty() ? &titulo->TituloBaixas.front() : nullptr;
}
const TTituloBaixa *BaixaDoInquilino(const TRecibo &recibo)
{
    return PrimeiraBaixa(recibo.TituloInquilino ? &*recibo.TituloInquilino : nullptr);
}
const TTituloBaixa *BaixaDoRepasse(const TRecibo &recibo)
{
    return PrimeiraBaixa(recibo.Titulos.empty() ? nullptr : &recibo.Titulos.front());
}
double Encargos(const TTituloBaixa *baixa) { return baixa ? baixa->Taxas() - baixa->Desconto : 0; }
bool NoAno(const TTituloBaixa *baixa, int ano) { return baixa && baixa->DataPagamento && YearOf(baixa->DataPagamento) == ano; }

TTitulo LerTitulo(const TnClientDataSet &linha, const TRecibo &recibo, const char *colunaNominal)
{
    TTitulo titulo{.CodigoEscrit = recibo.Referencia.CodigoEscrit,
                   .CODIGOPESSOAFIN = linha["CODIGOPESSOAFIN"].AsInteger(),
                   .CodigoTitulo = linha["CODIGOTITULO"].AsInteger(),
                   .DataReferencia = linha["DATAREFERENCIA"].AsDateTime(),
                   .Recibo = &recibo};
    titulo.TituloBaixas.push_back({linha["DTPAGAMENTO"].AsDateTime(), linha[colunaNominal].AsFloat(), linha["VLRBONIFICADO"].AsFloat(),
                                   linha["VLRDESCONTO"].AsFloat(), linha["VLRJUROS"].AsFloat(), linha["VLRMULTA"].AsFloat()});
    for (const TReciboEvento &evento : recibo.Eventos)
        if (evento.CODIGOPESSOAFIN == titulo.CODIGOPESSOAFIN)
            titulo.Valor += evento.Operacao == opDebito ? -evento.ValorLancado : evento.ValorLancado;
    return titulo;
}

bool TemPartes(const TRecibo &recibo) { return !recibo.Referencia.Imovel->Proprietarios.empty() && recibo.PegarCodigoInquilino() != 0; }

/// The lines that count for a column of the declaration: all of them, or those of one person.
double Somar(const TRecibo &recibo, int TEvento::*fator, std::optional<int64_t> pessoa = {})
{
    double soma = 0;
    for (const TReciboEvento &linha : recibo.Eventos)
        if (!pessoa || linha.CODIGOPESSOAFIN == *pessoa)
            soma += linha.Evento.*fator * linha.ValorLancado;
    return soma;
}

/// What rounding adds the first owner gives back; what it loses the last one gets.
void Arredondar(std::vector<TRendimento> &rendimentos, double TRendimento::*valor)
{
    double sobra = 0;
    for (TRendimento &r : rendimentos) {
        sobra += RoundValor(r.*valor) - r.*valor;
        r.*valor = RoundValor(r.*valor);
    }
    if (rendimentos.empty())
        return;
    double &acerto = (sobra > 0 ? rendimentos.front() : rendimentos.back()).*valor;
    acerto = RoundValor(acerto - sobra, 6);
}

void Acumular(TRendimento &mes, const TRendimento &parte)
{
    mes.CodigoProprietario = parte.CodigoProprietario;
    for (double TRendimento::*valor : {&TRendimento::RendBruto, &TRendimento::ValorComisao, &TRendimento::ImpostoRetido})
        mes.*valor = RoundValor(mes.*valor + parte.*valor, 6);
}

}

// ---- one receipt

void TReciboDimob::CalcularRendimentos()
{
    Rendimentos.clear();
    for (const int64_t dono : Recibo.PegarCodigosProprietarios())
        Rendimentos.push_back({dono, {}, GetValorRendimentoAluguel(dono), GetValorRendComissao(dono), GetValorRendIRRF(dono)});
    Arredondar(Rendimentos, &TRendimento::RendBruto);
    Arredondar(Rendimentos, &TRendimento::ValorComisao);
}

const TRendimento *TReciboDimob::PegarRendimentos(int64_t proprietario) const
{
    const auto achado = std::ranges::find(Rendimentos, proprietario, &TRendimento::CodigoProprietario);
    return achado == Rendimentos.end() ? nullptr : &*achado;
}

TDateTime TReciboDimob::GetDataDeclaracao() const
{
    const TTituloBaixa *baixa = BaixaDoRepasse(Recibo);
    return baixa ? baixa->DataPagamento : TDateTime();
}

double TReciboDimob::GetValorRendimentoAluguel(int64_t proprietario) const
{
    return GetTotalEventosAluguel() * Recibo.PegarPercentualProprietario(proprietario)
        + Encargos(PrimeiraBaixa(Recibo.PegarTituloProprietario(proprietario)));
}

double TReciboDimob::GetValorRendComissao(int64_t proprietario) const
{
    return GetTotalEventosComissao() * Recibo.PegarPercentualProprietario(proprietario);
}

double TReciboDimob::GetValorRendIRRF(int64_t proprietario) const { return RoundValor(Somar(Recibo, &TEvento::DimobIRRF, proprietario)); }
double TReciboDimob::GetTotalEventosAluguel() const { return Somar(Recibo, &TEvento::DimobAluguel); }
double TReciboDimob::GetTotalEventosComissao() const { return Somar(Recibo, &TEvento::DimobComissao); }
double TReciboDimob::GetTotalEventosIRRF() const { return Somar(Recibo, &TEvento::DimobIRRF); }
double TReciboDimob::GetValorBonificacaoEvento() const { return Recibo.PegarValorEventoBonificacao(); }

double TReciboDimob::GetValorRendimentoAluguelInforme(int64_t proprietario) const
{
    return (GetTotalEventosAluguel() - GetValorBonificacaoEvento()) * Recibo.PegarPercentualProprietario(proprietario);
}

double TReciboDimob::GetValorRendComissaoInforme(int64_t proprietario) const
{
    return (GetTotalEventosComissao() + Encargos(BaixaDoInquilino(Recibo))) * Recibo.PegarPercentualProprietario(proprietario)
        - Encargos(PrimeiraBaixa(Recibo.PegarTituloProprietario(proprietario)));
}

// ---- a run

bool TnDimob::Rodar(bool informe)
{
    EhInforme = informe;
    ListaRendimentos.Clear();
    ListaVendaInterm.Clear();
    ListaVendaIncorp.Clear();
    fichas.clear();
    const auto fim = qScopeGuard([this] { Recibos.clear(); });
    CarregarDados();
    AcharRecibosEmParte();
    EhInforme ? GerarInforme() : Gerar();
    return !ListaRendimentos.empty() || !ListaVendaInterm.empty() || !ListaVendaIncorp.empty();
}

void TnDimob::CarregarDados()
{
    CarregarDeclarante();
    if (GerarLocacao)
        EhInforme ? CarregarRecibosInforme() : CarregarRecibos();
    if (GerarVendaIntermediacao)
        CarregarVendasInterm();
    if (GerarVendaIncorporacao)
        CarregarVendasIncorp();
}

void TnDimob::Comecar(int passos, const QString &texto) const
{
    if (Progresso)
        Progresso->ConfigurarProgressoTotal(0, passos, texto);
}

void TnDimob::Avancar() const
{
    if (Progresso)
        Progresso->IncProgressoTotal();
}

QString TnDimob::AjustarTexto(const QString &texto) { return LimparString(LimparStrToAlphaNumeric(LimparString(texto), {}, " ")); }

TPessoa TnDimob::DadosInquilino(int64_t codigoPessoa)
{
    const auto pessoa = ExecutarSQL(R"(
        select P.NOME, P.TIPOINSCFEDERAL, P.INSCFEDERAL, PE.SEQ, PE.NRENDERECO, PE.COMPLEMENTO, E.ENDERECO1, E.ENDERECO2
        from PESSOAFINANCEIRO P
            left join PESSOAENDERECO PE on PE.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN
            left join VENDERECO E on E.CODIGOENDERECO = PE.CODIGOENDERECO
        where P.CODIGOPESSOAFIN = :PESSOA order by PE.PADRAO desc, PE.SEQ)",
                                    {codigoPessoa});
    const auto texto = [&](const char *coluna) { return (*pessoa)[coluna].AsString(); };
    TPessoa dados{codigoPessoa, texto("NOME"), (*pessoa)["TIPOINSCFEDERAL"].AsInteger() == 4 ? "NDP" : texto("INSCFEDERAL")};
    if (!(*pessoa)["SEQ"].IsNull())
        dados.Endereco.EnderecoCompleto =
            QString("%1, nº %2 %3 %4").arg(texto("ENDERECO1"), texto("NRENDERECO"), texto("COMPLEMENTO"), texto("ENDERECO2"));
    return dados;
}

int64_t TnDimob::BuscaCFGInforme(int64_t codigoEscrit)
{
    return PegarValorCampo("EMPRESACONFIGURACAO", "CFGINFRENDIMENTOS", "CODIGOESCRIT = :ESCRIT", {codigoEscrit}).AsInteger();
}

void TnDimob::CarregarDeclarante()
{
    const auto escritorio = ExecutarSQL(
        "select P.NOME, P.INSCFEDERAL, PE.NRENDERECO, PE.COMPLEMENTO COMPLEMENTO2, R.TIPOINSCFEDERAL TIPORESP, R.INSCFEDERAL INSCRESP, "
        "C.CODIGOESCRIT CONFIGURADO, C.CODIGOEVENTOPROP, C.CODIGOEVENTOINQUI, C.CODIGOEVENTOBONIF, C.CODIGOEVENTOADMIN, C.CODIGOEVENTOIRRF, "
            + ColunasEndereco + R"(
        from ESCRITORIO O
            join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = O.CODIGOESCRIT
            left join PESSOAENDERECO PE on PE.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN
            left join VENDERECO E on E.CODIGOENDERECO = PE.CODIGOENDERECO
            left join MUNICIPIO M on M.CODIGOMUNICIPIO = E.CODIGOMUNICIPIO
            left join EMPRESACONFIGURACAO C on C.CODIGOESCRIT = O.CODIGOESCRIT
            left join PESSOAFINANCEIRO R on R.CODIGOPESSOAFIN = O.CODIGORESPPESSOAJURRFB
        where O.CODIGOESCRIT = :ESCRIT order by PE.PADRAO desc, PE.SEQ)",
        {CodigoEscrit});
    const TnClientDataSet &e = *escritorio;
    // An office that only sells has no rents to tell apart by their events.
    if (GerarLocacao && e["CONFIGURADO"].IsNull() && PegarTemRegistro("RECIBO", "CODIGOESCRIT = :ESCRIT", {CodigoEscrit}))
        throw EValidacaoDadosDimob(
            R"(Antes de prosseguir, você deve configurar os eventos padrões no menu Configurações \ Gerais da Empresa)");
    if (Trim(e["INSCRESP"].AsString()).isEmpty())
        throw EValidacaoDadosDimob("Contribuinte não possui responsável junto à RFB. Informe-o em Cadastros > Empresas.");
    if (e["TIPORESP"].AsInteger() != 1)
        throw EValidacaoDadosDimob("Responsável junto à RFB, associado ao contribuinte, não é pessoa física.");

    DadosIniciais = {
        {CodigoEscrit, AjustarTexto(e["NOME"].AsString()), LimparStrToInteger(e["INSCFEDERAL"].AsString(), "0"), LerEndereco(e)},
        {.InscFederal = RetornarCnpjLimpo(e["INSCRESP"].AsString())}};
    const auto evento = [&](const char *coluna) { return TEvento{.CodigoEvento = e[coluna].AsInteger()}; };
    eventos = std::make_shared<nLocObjValorImovel::TEmpresaConfiguracao>(
        nLocObjValorImovel::TEmpresaConfiguracao{evento("CODIGOEVENTOPROP"), evento("CODIGOEVENTOINQUI"), evento("CODIGOEVENTOBONIF"),
                                                 evento("CODIGOEVENTOADMIN"), evento("CODIGOEVENTOIRRF")});
}

// ---- sales

void TnDimob::CarregarVendasInterm()
{
    const auto vendas =
        LerVendas(*this, nVenTipos::oiIntermediacao, "VV.CODIGOPESSOAFIN VENDEDOR, VV.PARTICIPACAO PARTEVENDEDOR, D.NOME, D.INSCFEDERAL",
                  "left join VENDAVENDEDOR VV on VV.CODIGOESCRIT = V.CODIGOESCRIT and VV.CODIGOVENDA = V.CODIGOVENDA "
                  "left join PESSOAFINANCEIRO D on D.CODIGOPESSOAFIN = VV.CODIGOPESSOAFIN",
                  "VV.CODIGOPESSOAFIN, VC.CODIGOPESSOAFIN");
    Comecar(vendas->RecordCount(), "Carregando dados das vendas de intermediação...");
    for (const TnClientDataSet &v = *vendas; !v.Eof(); vendas->Next(), Avancar()) {
        const double valor = v["VALORVENDA"].AsFloat() * v["PARTECOMPRADOR"].AsFloat() / 100 * v["PARTEVENDEDOR"].AsFloat() / 100;
        ListaVendaInterm.Add({.InscFederalDecl = DadosIniciais.Locadora.InscFederal,
                              .SequencialVenda = std::ssize(ListaVendaInterm) + 1,
                              .CodigoVenda = v["CODIGOVENDA"].AsInteger(),
                              .DataVenda = v["DATAVENDA"].AsDateTime(),
                              .NumeroContrato = NumeroContrato(v),
                              .CodVendedor = v["VENDEDOR"].AsInteger(),
                              .NomeVendedor = v["NOME"].AsString(),
                              .CPFCNPJVendedor = Digitos(v["INSCFEDERAL"]),
                              .CodComprador = v["COMPRADOR"].AsInteger(),
                              .NomeComprador = v["NOMECOMPRADOR"].AsString(),
                              .CPFCNPJComprador = Digitos(v["INSCCOMPRADOR"]),
                              .ValorVenda = valor,
                              .ValorComissao = v["VALORTOTALCOMISSAO"].AsFloat() * valor / v["VALORTOTALVENDA"].AsFloat(),
                              .TipoImovel = TipoImovel(v),
                              .Endereco = LerEndereco(v)});
    }
}

void TnDimob::CarregarVendasIncorp()
{
    const auto vendas = LerVendas(*this, nVenTipos::oiIncorporacao, R"(
        (select sum(coalesce(B.VALORBAIXA, 0) + coalesce(B.VALORJURO, 0) + coalesce(B.VALORMULTA, 0)
                    + coalesce(B.VALORACRESCIMOCONTRATUAL, 0) - coalesce(B.VALORDESCONTO, 0))
         from VENDAPARCELARECEBERBAIXA B
         where B.CODIGOESCRIT = V.CODIGOESCRIT and B.CODIGOVENDA = V.CODIGOVENDA and B.DATABAIXA between :DE and :ATE) RECEBIDO)",
                                  {}, "VC.CODIGOPESSOAFIN");
    Comecar(vendas->RecordCount(), "Carregando dados das vendas de incorporação...");
    for (const TnClientDataSet &v = *vendas; !v.Eof(); vendas->Next(), Avancar()) {
        const double valor = v["VALORVENDA"].AsFloat() * v["PARTECOMPRADOR"].AsFloat() / 100;
        ListaVendaIncorp.Add({.ValorRecebido = v["RECEBIDO"].AsFloat() * valor / v["VALORTOTALVENDA"].AsFloat(),
                              .ValorVenda = valor,
                              .DataVenda = v["DATAVENDA"].AsDateTime(),
                              .CodigoVenda = v["CODIGOVENDA"].AsInteger(),
                              .SequencialVenda = std::ssize(ListaVendaIncorp) + 1,
                              .NumeroContrato = NumeroContrato(v),
                              .TipoImovel = TipoImovel(v),
                              .NomeComprador = v["NOMECOMPRADOR"].AsString(),
                              .InscFedComprador = Digitos(v["INSCCOMPRADOR"]),
                              .InscFedEmpresa = DadosIniciais.Locadora.InscFederal,
                              .Endereco = LerEndereco(v)});
    }
}

// ---- the receipts of the year

/// A receipt counts whole, so each of its sides belongs to one year: that in which the tenant first paid, and that in which an owner
/// was first paid. Owners who were paid later bring the charges of their titles along.
void TnDimob::LerRecibos()
{
    QString filtro = FiltroInclusion("R.CODIGOIMOVEL", CodigoImovel);
    VariantList valores{CodigoEscrit};
    QString de = R"(
            TITULOSBAIXA B
            left join RECIBOTITULOS RT on RT.CODIGOESCRIT = B.CODIGOESCRIT and RT.CODIGOTITULO = B.CODIGOTITULO)";
    if (!Trim(CodigoProprietario).isEmpty()) {
        de = R"(
            (select O.CODIGORECIBO from RECIBOTITULOS O where O.CODIGOESCRIT = :ESCRIT and O.TIPOPESSOA = 1 and O.CODIGOPESSOAFIN = :DONO
             union select L.CODIGORECIBO from RECIBOEVENTO L where L.CODIGOESCRIT = :ESCRIT and L.TIPOPESSOA = 1 and L.CODIGOPESSOAFIN = :DONO) D
            left join RECIBOTITULOS RT on RT.CODIGOESCRIT = :ESCRIT and RT.CODIGORECIBO = D.CODIGORECIBO
            left join TITULOSBAIXA B on B.CODIGOESCRIT = RT.CODIGOESCRIT and B.CODIGOTITULO = RT.CODIGOTITULO)";
        filtro +=
            " and (RT.TIPOPESSOA = 1 and RT.CODIGOPESSOAFIN = :DONO or exists (select 1 from RECIBOEVENTO L where "
            "L.CODIGOESCRIT = R.CODIGOESCRIT and L.CODIGORECIBO = R.CODIGORECIBO and L.TIPOPESSOA = 1 and L.CODIGOPESSOAFIN = :DONO))";
        valores.push_back(Variant(Trim(CodigoProprietario)).AsInteger());
    }
    valores.insert(valores.end(), {EncodeDate(AnoCalendario, 1, 1), EncodeDate(AnoCalendario, 12, 31), AnoCalendario});
    const auto baixas =
        ExecutarSQL(R"(
        select R.CODIGORECIBO, R.CODIGOCONTRATO, R.CODIGOIMOVEL, R.DTREFERENCIA, R.RESCISAO, RT.CODIGOTITULO, RT.CODIGOPESSOAFIN, RT.TIPOPESSOA,
            T.DATAREFERENCIA, B.DTPAGAMENTO, B.VLRPAGO, B.VLRBONIFICADO, B.VLRJUROS, B.VLRMULTA, B.VLRDESCONTO,
            Q.CODIGOPESSOAFIN INQUILINO, Q.NOME, Q.INSCFEDERAL,
            (select min(A.DTCONTRATOINI) from CONTRATOLOCACAO A
             where A.CODIGOESCRIT = R.CODIGOESCRIT and A.CODIGOCONTRATO = R.CODIGOCONTRATO) PRIMEIRADTASSINATURA, )"
                        + ColunasImovel + R"(
        from )" + de + R"(
            left join TITULOS T on T.CODIGOESCRIT = B.CODIGOESCRIT and T.CODIGOTITULO = B.CODIGOTITULO
            left join RECIBO R on R.CODIGOESCRIT = RT.CODIGOESCRIT and R.CODIGORECIBO = RT.CODIGORECIBO
            left join CONTRATO K on K.CODIGOESCRIT = R.CODIGOESCRIT and K.CODIGOCONTRATO = R.CODIGOCONTRATO
            left join PESSOAFINANCEIRO Q on Q.CODIGOPESSOAFIN = K.CODIGOPESSOAFIN
            left join IMOVEL I on I.CODIGOESCRIT = R.CODIGOESCRIT and I.CODIGOIMOVEL = R.CODIGOIMOVEL)"
                        + JuncoesImovel + R"(
        where B.CODIGOESCRIT = :ESCRIT and B.DTPAGAMENTO >= :DE and (B.DTPAGAMENTO <= :ATE or RT.TIPOPESSOA <> 2)
            and Q.CODIGOPESSOAFIN is not null and I.CODIGOIMOVEL is not null
            and extract(year from (select min(F.DTPAGAMENTO) from RECIBOTITULOS O
                     left join TITULOSBAIXA F on F.CODIGOESCRIT = O.CODIGOESCRIT and F.CODIGOTITULO = O.CODIGOTITULO
                 where O.CODIGOESCRIT = RT.CODIGOESCRIT and O.CODIGORECIBO = RT.CODIGORECIBO and O.TIPOPESSOA = RT.TIPOPESSOA)) = :ANO)"
                        + filtro + " order by R.CODIGORECIBO, extract(year from B.DTPAGAMENTO), RT.CODIGOTITULO, B.CODIGOTITULOBAIXA",
                    valores);
    Recibos.clear();
    Comecar(baixas->RecordCount(), "Carregando dados dos recibos...");
    std::vector<std::shared_ptr<TRecibo>> lidos;
    baixas->ForEach([&] {
        if (lidos.empty() || lidos.back()->CodigoRecibo != (*baixas)["CODIGORECIBO"].AsInteger())
            lidos.push_back(CriarRecibo(*baixas));
    });
    std::vector<TRecibo *> semEventos;
    for (const auto &recibo : lidos)
        semEventos.push_back(recibo.get());
    CarregarEventos(semEventos);
    std::ranges::copy_if(lidos, std::back_inserter(Recibos), [](const auto &recibo) { return TemPartes(*recibo); });

    auto proximo = lidos.begin();
    std::shared_ptr<TRecibo> recibo;
    int64_t titulo = 0;
    for (const TnClientDataSet &b = *baixas; !b.Eof(); baixas->Next(), Avancar()) {
        if (!recibo || recibo->CodigoRecibo != b["CODIGORECIBO"].AsInteger()) {
            recibo = *proximo++;
            titulo = 0;
        }
        if (std::exchange(titulo, b["CODIGOTITULO"].AsInteger()) == b["CODIGOTITULO"].AsInteger())
            continue;
        if (b["TIPOPESSOA"].AsInteger() == gpInquilino)
            recibo->TituloInquilino = LerTitulo(b, *recibo, "VLRPAGO");
        else
            recibo->Titulos.push_back(LerTitulo(b, *recibo, "VLRPAGO"));
    }
}

void TnDimob::AcharRecibosEmParte()
{
    std::set<int64_t> comResto;
    const auto lidos = ExecutarSQL(R"(
        select RT.CODIGORECIBO from TITULOS T
            left join RECIBOTITULOS RT on RT.CODIGOESCRIT = T.CODIGOESCRIT and RT.CODIGOTITULO = T.CODIGOTITULO
        where T.CODIGOESCRIT = :ESCRIT and T.SITUACAO in (:ABERTO, :PARCIAL) and RT.TIPOPESSOA = 2)",
                                   {CodigoEscrit, stAberto, stParcial});
    for (; !lidos->Eof(); lidos->Next())
        comResto.insert(lidos->Fields(0).AsInteger());
    RecibosEmParte.clear();
    for (const auto &recibo : Recibos)
        if (recibo->TituloInquilino && comResto.contains(recibo->CodigoRecibo))
            RecibosEmParte << QString::number(recibo->CodigoRecibo);
}

std::shared_ptr<TRecibo> TnDimob::CriarRecibo(const TnClientDataSet &b) const
{
    auto contrato = std::make_shared<nLocEntidadeContrato::TContrato>(b["INQUILINO"].AsInteger());
    contrato->CodigoEscrit = CodigoEscrit;
    contrato->CodigoContrato = b["CODIGOCONTRATO"].AsInteger();
    contrato->Inquilino = {contrato->CodigoInquilino, b["NOME"].AsString(), b["INSCFEDERAL"].AsString()};
    contrato->DataInicioContrato = b["PRIMEIRADTASSINATURA"].AsDateTime();
    if (eventos)
        contrato->ConfiguracaoEventos = eventos;

    auto imovel = std::make_shared<nLocEntidadeImovel::TImovel>(b["CODIGOIMOVEL"].AsInteger());
    const TEndereco endereco = LerEndereco(b, true);
    imovel->SetContrato(contrato);
    imovel->TipoImovel = TipoImovel(b);
    imovel->EnderecoCompleto = endereco.EnderecoCompleto;
    imovel->UF = endereco.UF;
    imovel->CEP = endereco.CEP;
    imovel->Municipio = endereco.Municipio;
    imovel->CodigoMunicipio = endereco.CodigoMunicipio;

    auto recibo = std::make_shared<TRecibo>(TReferencia{CodigoEscrit, imovel, b["DTREFERENCIA"].AsDateTime()},
                                            b["RESCISAO"].AsBoolean() ? dcSim : dcNao);
    recibo->CodigoRecibo = b["CODIGORECIBO"].AsInteger();
    return recibo;
}

/// Their lines, and the owners whom these name.
void TnDimob::CarregarEventos(std::span<TRecibo *const> recibos) const
{
    constexpr size_t Juntos = 100; // each line is compared with all of them
    for (; recibos.size() > Juntos; recibos = recibos.subspan(Juntos))
        CarregarEventos(recibos.first(Juntos));
    if (recibos.empty())
        return;
    std::map<int64_t, TRecibo *> porCodigo;
    QStringList codigos;
    for (TRecibo *recibo : recibos) {
        porCodigo[recibo->CodigoRecibo] = recibo;
        codigos << QString::number(recibo->CodigoRecibo);
    }
    const auto linhas = ExecutarSQL(QString(R"(
        select L.CODIGORECIBO, L.CODIGOPESSOAFIN, L.VLRLANC, L.TIPOPESSOA, V.CODIGOEVENTO, V.VLRALUGUEL, V.VLRCOMISSAO, V.VLRIRRF, P.NOME,
            P.INSCFEDERAL
        from RECIBOEVENTO L
            left join EVENTO V on V.CODIGOEVENTO = L.CODIGOEVENTO
            left join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = L.CODIGOPESSOAFIN
        where L.CODIGOESCRIT = :ESCRIT and L.CODIGORECIBO in (%1) order by L.CODIGORECIBO, L.SEQ)")
                                        .arg(codigos.join(u',')),
                                    {CodigoEscrit});
    for (const TnClientDataSet &l = *linhas; !l.Eof(); linhas->Next()) {
        TRecibo &recibo = *porCodigo.at(l["CODIGORECIBO"].AsInteger());
        auto &donos = recibo.Referencia.Imovel->Proprietarios;
        const int64_t pessoa = l["CODIGOPESSOAFIN"].AsInteger();
        const auto tipo = TTipoGrupoPessoa(l["TIPOPESSOA"].AsInteger());
        const TEvento evento{.CodigoEvento = l["CODIGOEVENTO"].AsInteger(),
                             .DimobAluguel = int(l["VLRALUGUEL"].AsInteger()),
                             .DimobComissao = int(l["VLRCOMISSAO"].AsInteger()),
                             .DimobIRRF = int(l["VLRIRRF"].AsInteger())};
        recibo.CriarReciboEvento(pessoa, evento, tipo).ValorLancado = l["VLRLANC"].AsFloat();
        if (tipo == gpProprietario && std::ranges::none_of(donos, [&](const auto &dono) { return dono.CodigoPessoaFin == pessoa; }))
            donos.emplace_back(pessoa, l["NOME"].AsString()).InscrFederal = l["INSCFEDERAL"].AsString();
    }
}

bool TnDimob::CarregarEventosNoRecibo(TRecibo &recibo) const
{
    CarregarEventos(std::array{&recibo});
    return TemPartes(recibo);
}

bool TnDimob::ExistemBaixasDeRecibo(const TRecibo &recibo) const
{
    return PegarTemRegistro("RECIBOTITULOS RT join TITULOSBAIXA B on B.CODIGOESCRIT = RT.CODIGOESCRIT and B.CODIGOTITULO = RT.CODIGOTITULO",
                            "RT.CODIGOESCRIT = :ESCRIT and RT.CODIGORECIBO = :RECIBO", {CodigoEscrit, recibo.CodigoRecibo});
}

void TnDimob::CarregarRecibos()
{
    LerRecibos();
    Comecar(1, "Excluindo recibos indesejados");
    std::erase_if(Recibos, [](const auto &recibo) { return recibo->Titulos.empty(); });
}

void TnDimob::CarregarRecibosInforme()
{
    LerRecibos();
    const bool peloRepasse = BuscaCFGInforme(CodigoEscrit) != 0;
    Comecar(int(Recibos.size()), "Analizando base de recibos");
    for (const auto &recibo : Recibos) {
        if (peloRepasse && !recibo->TituloInquilino)
            CarregarTituloInquilino(*recibo);
        Avancar();
    }
    std::erase_if(Recibos, [&](const auto &recibo) { return !EntraNoInforme(*recibo, peloRepasse); });
}

/// The tenant paid in another year.
void TnDimob::CarregarTituloInquilino(TRecibo &recibo) const
{
    const auto baixas = ExecutarSQL(R"(
        select T.CODIGOTITULO, T.CODIGOPESSOAFIN, T.DATAREFERENCIA, B.DTPAGAMENTO, B.VLRNOMINAL, B.VLRBONIFICADO, B.VLRJUROS, B.VLRMULTA, B.VLRDESCONTO
        from RECIBOTITULOS RT
            join TITULOS T on T.CODIGOESCRIT = RT.CODIGOESCRIT and T.CODIGOTITULO = RT.CODIGOTITULO
            join TITULOSBAIXA B on B.CODIGOESCRIT = T.CODIGOESCRIT and B.CODIGOTITULO = T.CODIGOTITULO
        where RT.CODIGOESCRIT = :ESCRIT and RT.CODIGORECIBO = :RECIBO and RT.TIPOPESSOA = 2 order by B.DTPAGAMENTO, T.CODIGOTITULO)",
                                    {CodigoEscrit, recibo.CodigoRecibo});
    if (!baixas->IsEmpty())
        recibo.TituloInquilino = LerTitulo(*baixas, recibo, "VLRNOMINAL");
}

bool TnDimob::EntraNoInforme(const TRecibo &recibo, bool peloRepasse) const
{
    const bool repassado = NoAno(BaixaDoRepasse(recibo), AnoCalendario), recebido = NoAno(BaixaDoInquilino(recibo), AnoCalendario);
    if (peloRepasse)
        return repassado;
    if (recebido) // also an old rent that was advanced to the owner: no other year has it
        return true;
    return repassado && (YearOf(recibo.Referencia.DataReferencia) >= AnoCalendario || !ExistemBaixasDeRecibo(recibo));
}

// ---- the sheets

void TnDimob::ParaCadaRendimento(const std::function<void(const TReciboDimob &, const TRendimento &)> &acao)
{
    const TnInclusao pedido(CodigoProprietario);
    Comecar(int(Recibos.size()), "Gerando Fichas Locação");
    for (const auto &recibo : Recibos) {
        TReciboDimob partes(*recibo);
        partes.CalcularRendimentos();
        for (const TRendimento &parte : partes.Rendimentos)
            if (pedido.Tem(parte.CodigoProprietario))
                acao(partes, parte);
        Avancar();
    }
}

void TnDimob::Gerar()
{
    ParaCadaRendimento([this](const TReciboDimob &recibo, const TRendimento &parte) {
        Acumular(PegarFichaLocacaoCorreta(recibo, parte.CodigoProprietario).getRentimento(TMeses(recibo.PegarMesDeclaracao() - 1)), parte);
    });
}

void TnDimob::GerarInforme()
{
    const bool peloRepasse = BuscaCFGInforme(CodigoEscrit) != 0;
    std::map<int64_t, TEndereco> enderecos;
    ParaCadaRendimento([&](const TReciboDimob &partes, const TRendimento &parte) {
        const TRecibo &recibo = partes.Recibo;
        TFichaRendimento &ficha = PegarFichaLocacaoInforme(partes, parte.CodigoProprietario);
        const TTituloBaixa *recebido = BaixaDoInquilino(recibo), *repassado = BaixaDoRepasse(recibo);
        if (!recebido)
            return;
        const nLocEntidadeContrato::TPessoa &doContrato = recibo.Contrato().Inquilino;
        const int64_t inquilino = peloRepasse ? doContrato.CodigoPessoaFin : recibo.TituloInquilino->CODIGOPESSOAFIN;
        if (!enderecos.contains(inquilino))
            enderecos[inquilino] = DadosInquilino(inquilino).Endereco;
        TRendimento &mes = ficha.getRentimento(TMeses(MonthOf((repassado ? repassado : recebido)->DataPagamento) - 1));
        mes.Inquilino = {inquilino, AjustarTexto(doContrato.Nome), doContrato.InscrFederal, enderecos[inquilino]};
        Acumular(mes, parte);
    });
}

TFichaRendimento &TnDimob::PegarFichaLocacaoCorreta(const TReciboDimob &recibo, int64_t proprietario)
{
    const nLocEntidadeContrato::TContrato &contrato = recibo.Recibo.Contrato();
    const auto [lugar, nova] = fichas.try_emplace({contrato.CodigoContrato, proprietario}, ListaRendimentos.size());
    if (!nova)
        return ListaRendimentos.at(lugar->second);

    const auto declarada = [](const nLocEntidadeContrato::TPessoa &p) {
        return TPessoa{p.CodigoPessoaFin, AjustarTexto(p.Nome), LimparStrToInteger(p.InscrFederal)};
    };
    const nLocEntidadeImovel::TImovel &i = *recibo.Recibo.Referencia.Imovel;
    const auto dono = std::ranges::find(i.Proprietarios, proprietario, &nLocEntidadeImovel::TProprietario::CodigoPessoaFin);
    return ListaRendimentos.Add(
        {{.Proprietario = dono != i.Proprietarios.end() ? declarada(*dono) : TPessoa{proprietario},
          .Inquilino = declarada(contrato.Inquilino),
          .NumeroContrato = contrato.CodigoContrato,
          .SequenciaLocacao = std::ssize(ListaRendimentos) + 1,
          .DataContrato = contrato.DataInicioContrato,
          .CodigoImovel = i.CodigoImovel,
          .Imovel = {{AjustarTexto(i.EnderecoCompleto), i.UF, i.CEP, i.Municipio, i.CodigoMunicipio}, i.TipoImovel}}});
}

TFichaRendimento &TnDimob::PegarFichaLocacaoInforme(const TReciboDimob &recibo, int64_t proprietario)
{
    TFichaRendimento &ficha = PegarFichaLocacaoCorreta(recibo, proprietario);
    ficha.DadosContrato.Inquilino.Codigo = 0; // each month names its own
    return ficha;
}

}
