#include "nVenEntidadeIntegracao.h"
#include "nFprFuncoes_U.h"
#include "nFprRateioAutomatico.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nVenSFuncoes_U.h"
#include <QScopeGuard>
#include <set>
#include <span>

using namespace nFprEntidadeTransacao;
using namespace nFprTipos;
using namespace nVenEntidadeTitulo;
using namespace nVenTipos;
using nFprEntidadeTitulo::TnTitulosFinanceiro;

namespace nVenEntidadeIntegracao {

namespace {

using TnTitulos = std::span<const std::shared_ptr<TnTitulosFinanceiro>>;

/// For each kind of titles, how the columns of FPRCFGVENDA end ("CONTAJURO" + "PARCCRED"), and that of the complement.
struct TnColunasCfg {
    const char *Sufixo, *Complemento;
};
constexpr TnColunasCfg ColunasCfg[] = {
    {"PARCCRED", "COMPLHISTRECEBPARCCRED"}, {"CRED", "COMPLHISTCRED"}, {"REPDEB", "COMPLHISTPGTOREPDEB"}, {"DEB", "COMPLHISTDEB"}};

constexpr bool EhRecebimento(TnTipoParcela tipo) { return tipo == paSaldo || tipo == paComissaoRec; }
constexpr bool EhComissao(TnTipoParcela tipo) { return tipo == paComissaoRec || tipo == paComissaoPag; }

template <class Acao> auto Passo(const char *falha, Acao acao)
{
    try {
        return acao();
    } catch (const EAbort &) {
        throw;
    } catch (const std::exception &erro) {
        throw Exception(QString(falha) + u' ' + MensagemDe(erro));
    }
}

QString ComplementosDosImoveis(int64_t escritorio, int64_t venda)
{
    const auto imoveis = ExecutarSQL("select IM.COMPLEMENTO from VENDAIMOVEL VI "
                                     "join IMOVEL IM on IM.CODIGOESCRIT = VI.CODIGOESCRIT and IM.CODIGOIMOVEL = VI.CODIGOIMOVEL "
                                     "where VI.CODIGOESCRIT = :pCODIGOESCRIT and VI.CODIGOVENDA = :pCODIGOVENDA order by VI.CODIGOIMOVEL",
                                     {escritorio, venda});
    QString texto;
    imoveis->ForEach([&] { Add(texto, imoveis->Fields(0).AsString(), "; "); });
    return texto;
}

/// One title for each settlement that the transaction still has.
void CarregarRestantes(TnVenListaTitulos &lista, int64_t escritorio, int64_t transacao, const TConta &origem)
{
    const TnTabelasVenda &t = TabelasDe(lista.TipoParcela);
    const auto baixas = ExecutarSQL(QString("select VB.* from %1 VC join %2 VB on VB.CODIGOESCRIT = VC.CODIGOESCRIT "
                                            "and VB.CODIGOVENDA = VC.CODIGOVENDA and VB.%3 = VC.%3 and VB.CODIGOBAIXA = VC.CODIGOBAIXA %4 "
                                            "where VC.CODIGOESCRIT = :ESCRIT and VC.CODIGOACERTO = :ACERTO "
                                            "order by VB.CODIGOVENDA, VB.%3, VB.CODIGOBAIXA")
                                        .arg(t.Links, t.Baixas, t.Codigo, t.PorPessoa ? "and VB.CODIGOPESSOAFIN = VC.CODIGOPESSOAFIN" : ""),
                                    {escritorio, transacao});
    const QString nome = PegarValorCampo("PESSOAFINANCEIRO", "NOME", "CODIGOPESSOAFIN = :PESSOA", {origem.CodigoPessoaFin}).AsString();
    const auto ler = [&](const char *coluna) {
        const TField *campo = baixas->FindField(coluna);
        return campo ? campo->AsVariant() : Variant();
    };
    baixas->ForEach([&] {
        TnTitulosVendas &titulo = lista.AddTituloVenda();
        titulo.CodigoEscrit = escritorio;
        titulo.Cabecalho = ler("CODIGOVENDA").AsInteger();
        titulo.Parcela = int(ler(t.Codigo).AsInteger());
        titulo.CodigoTituloBaixa = ler("CODIGOBAIXA").AsInteger();
        titulo.CodigoConta = origem.CodigoConta;
        titulo.CodigoPessoaFin = t.PorPessoa ? ler("CODIGOPESSOAFIN").AsInteger() : origem.CodigoPessoaFin;
        titulo.NomePessoa = nome;
        titulo.DataLcto = ler("DATABAIXA").AsDateTime();
        titulo.Nominal = ler("VALORBAIXA").AsFloat();
        titulo.Juro = ler("VALORJURO").AsFloat();
        titulo.Multa = ler("VALORMULTA").AsFloat();
        titulo.Desconto = ler("VALORDESCONTO").AsFloat();
        titulo.Acrescimo = ler("VALORACRESCIMOCONTRATUAL").AsFloat();
        titulo.VariacaoMoeda = ler("VALORVARIACAOMOEDA").AsFloat();
        titulo.Historico = ler("OBSERVBAIXA").AsString();
    });
}

}

/// Makes the lines of the transactions of one run.
class TnIntegracaoVenFpr::TnMontagem {
public:
    explicit TnMontagem(TnIntegracaoVenFpr &dono)
        : dono(dono), tipo(dono.ListaTitulos->TipoParcela), fator(dono.EhExtornoTransacao ? -1 : 1),
          cfg(ExecutarSQL("select CV.*, CO.NATURSALDO NATURCRED from FPRCFGVENDA CV "
                          "left join FPRCONTA CO on CO.CODIGOCONTA = CV.CONTARECEBCRED where CV.CODIGOESCRIT = :pCODIGOESCRIT",
                          {dono.CodigoEscrit}))
    {}

    TTransacao &Montar(TnTitulos doDia)
    {
        titulos = doDia;
        Passo("Erro ao tentar criar transação!", [this] { CriarTransacao(); });
        Passo("Erro ao tentar cadastrar conta origem!", [this] { CriarContaOrigem(); });
        Passo("Erro ao tentar cadastrar conta calculada!", [this] { CriarContasOrigemCalc(); });
        CriarContaDestino();
        return transacao;
    }

private:
    int64_t Cfg(const QString &coluna) const { return (*cfg)[coluna].AsInteger(); }
    double Soma(double TnTitulosFinanceiro::*valor) const
    {
        double soma = 0;
        for (const auto &titulo : titulos)
            soma += (*titulo).*valor;
        return RoundValor(soma);
    }

    TConta Linha(int64_t conta, int64_t historico, int natureza, double valor) const
    {
        TConta linha{.CodigoEscrit = dono.CodigoEscrit,
                     .DataOperacao = transacao.DataTransacao,
                     .CodigoHistCtb = historico,
                     .TipoMovimento = natureza,
                     .OrigemLcto = olVendas};
        linha.SetCodigoConta(conta);
        linha.ValorConta = linha.ValorOriginal = linha.ValorTotal = RoundValor(std::abs(valor));
        rateio.Ratear(linha);
        return linha;
    }

    void CriarTransacao()
    {
        const TnTitulosFinanceiro &primeiro = *titulos.front();
        transacao.Clear();
        transacao.CodigoEscrit = dono.CodigoEscrit;
        transacao.DataTransacao = primeiro.DataLcto;
        transacao.CodigoPessoaFin = dono.pessoaDaOrigem != 0 ? dono.pessoaDaOrigem : primeiro.CodigoPessoaFin;
        transacao.TipoAcerto = taIntegracaoVenda;
        transacao.FinalidadeAcerto = EhRecebimento(tipo) ? faReceber : faPagar;
        transacao.CodigoTransacaoRecriar = dono.CodigoTransacaoRecriar;
        transacao.EhVendaParcela = !EhComissao(tipo);
    }

    void CriarContaOrigem()
    {
        const TnTitulosFinanceiro &primeiro = *titulos.front();
        const int natureza = fator * (tipo == paComissaoRec ? int(Cfg("NATURCRED")) : tipo == paSaldo ? ncCredito : ncDebito);
        int64_t conta = tipo == paComissaoRec ? Cfg("CONTARECEBCRED") : primeiro.CodigoConta;
        if (tipo == paComissaoPag && conta == 0)
            conta = Cfg("CONTAPGTODEB");
        const char *historico = natureza == ncCredito ? (EhComissao(tipo) ? "HISTRECEBCRED" : "HISTRECEBPARCCRED")
                                                      : (EhComissao(tipo) ? "HISTPGTODEB" : "HISTPGTOREPDEB");
        double valor = 0;
        for (const auto &titulo : titulos)
            valor += titulo->Nominal + DadosDeVenda(*titulo).VariacaoMoeda;

        TConta &origem = transacao.AddContaOrigem(Linha(conta, Cfg(historico), natureza, valor));
        origem.CodigoPessoaFin = transacao.CodigoPessoaFin;
        origem.Observacao = Complemento(primeiro);
        if (!EhComissao(tipo)) {
            origem.Multa = primeiro.Multa;
            origem.Juro = primeiro.Juro;
            origem.Desconto = primeiro.Desconto;
            origem.Tarifa = primeiro.Tarifa;
            origem.AcrescContrat = primeiro.Acrescimo;
        }
        if (!dono.EhExtornoTransacao)
            for (const auto &t : titulos)
                origem.TituloBaixa.push_back({dono.CodigoEscrit, t->Parcela, t->CodigoTituloBaixa, Venda(*t), t->CodigoPessoaFin});
    }

    int64_t Venda(const TnTitulosFinanceiro &t) const { return t.Cabecalho > 0 ? t.Cabecalho : dono.ListaTitulos->Cabecalho; }

    QString Complemento(const TnTitulosFinanceiro &titulo) const
    {
        QString texto = (*cfg)[ColunasCfg[tipo].Complemento].AsString();
        const auto trocar = [&](const QString &marca, const QString &valor) {
            if (const qsizetype lugar = texto.indexOf(marca); lugar >= 0)
                texto.replace(lugar, marca.size(), valor);
        };
        if (!EhComissao(tipo))
            trocar("[COMPLIMOVEL]", ComplementosDosImoveis(dono.CodigoEscrit, Venda(titulo)));
        trocar(EhRecebimento(tipo) ? "[PESSOAPAGAMENTO]" : tipo == paRepasse ? "[PROPRIETARIO]" : "[ANGARIADOR]", titulo.NomePessoa);
        if (EhComissao(tipo)) {
            trocar("[PROPRIETARIO]", DadosDeVenda(titulo).NomeProprietario);
            trocar("[ENDERECOIMOVEL]", DadosDeVenda(titulo).EnderecoImovel);
        }
        if (tipo == paComissaoPag)
            trocar("[OBSERVACAO]", titulo.Historico);
        return Trim(texto.left(TamanhoComplemento));
    }

    void CriarContasOrigemCalc()
    {
        using T = TnTitulosFinanceiro;
        const int aMais = fator * (EhRecebimento(tipo) ? ncCredito : ncDebito);
        const auto lancar = [&](double T::*valor, const char *nome, int natureza) {
            const QString colunas = QString(nome) + ColunasCfg[tipo].Sufixo;
            if (const double soma = Soma(valor); soma > 0)
                transacao.AddContaOrigemCalc(Linha(Cfg("CONTA" + colunas), Cfg("HIST" + colunas), natureza, soma));
        };
        lancar(&T::Juro, "JURO", aMais);
        lancar(&T::Multa, "MULTA", aMais);
        if (EhComissao(tipo))
            lancar(&T::Tarifa, "TARIFA", -aMais);
        if (tipo == paSaldo)
            lancar(&T::Acrescimo, "ACRESCCONTR", aMais);
        lancar(&T::Desconto, "DESCONTO", -aMais);
    }

    void CriarContaDestino()
    {
        using T = TnTitulosFinanceiro;
        const TConta &origem = transacao.Origem.front();
        const std::vector<int64_t> &contas = dono.CodigoContaContraP;
        const auto modulo = [this](double T::*valor) { return std::abs(Soma(valor)); };
        double resto = RoundValor(origem.ValorConta + modulo(&T::Multa) + modulo(&T::Juro) + modulo(&T::Acrescimo) - modulo(&T::Desconto));
        if (resto < 0)
            throw Exception("O desconto é maior que o valor baixado.");
        transacao.TotalOrigem = resto;
        const double parte = RoundValor(resto / double(contas.size()));
        for (const int64_t &conta : contas) {
            TConta &destino =
                transacao.AddContaDestino(Linha(conta, origem.CodigoHistCtb, origem.TipoMovimento == ncDebito ? ncCredito : ncDebito,
                                                &conta == &contas.back() ? resto : parte));
            destino.ModoLcto = mlTitulo;
            destino.OrigemCaixa = oxDestino;
            destino.Observacao = origem.Observacao;
            resto -= parte;
            dono.LancarCheques(destino, *titulos.back());
        }
        if (tipo == paComissaoRec && modulo(&T::Tarifa) > 0)
            transacao.AddContaDestino(Linha(contas.back(), Cfg("HISTTARIFACRED"), fator * ncCredito, Soma(&T::Tarifa)));
    }

    TnIntegracaoVenFpr &dono;
    const TnTipoParcela tipo;
    const int fator;
    const std::unique_ptr<TnClientDataSet> cfg;
    const nFprRateioAutomatico::TnRateioAutomatico rateio;
    TTransacao &transacao = TTransacao::GetInstance(); ///< the window of cheques works on this one
    TnTitulos titulos;
};

bool TnIntegracaoVenFpr::ValidarIntegracao()
{
    if (!ValidarContas())
        return false;
    if (CodigoContaContraP.empty())
        ListaMensagens.push_back({"Informe ao menos uma conta de contrapartida para a integração com o financeiro!"});
    return !CodigoContaContraP.empty();
}

bool TnIntegracaoVenFpr::ValidarContas()
{
    if (!ListaTitulos || ListaTitulos->ListaTitulos.empty()) {
        ListaMensagens.push_back({"Lista de parcelas para integração não foi criada ou está vazia"});
        return false;
    }
    const TnTipoParcela tipo = ListaTitulos->TipoParcela;
    if (tipo == paComissaoRec || (tipo == paComissaoPag && nVenSFuncoes_U::PegarContaPgtoDeb(CodigoEscrit) != 0))
        return true;

    struct TnTextos {
        const char *Pessoa, *Remedio;
    };
    const TnTextos textos = tipo == paSaldo
        ? TnTextos{"Cliente %1, não possui uma conta do plano vinculada!", R"(cliente(s)  em: Cadastros \ Pessoas / Pessoas )"}
        : tipo == paRepasse
        ? TnTextos{"Proprietário%1, não possui uma conta do plano vinculada!", R"(proprietário(s)  em: Cadastros \ Pessoas / Pessoas )"}
        : TnTextos{
              "Angariador %1, não possui uma conta do plano vínculada!",
              R"(angariador(es) em: Cadastros \ Pessoas / Pessoas  ou a conta padrão para o pagamento em: Configurações / Gerais do Financeiro)"};
    const size_t antes = ListaMensagens.size();
    for (const auto &t : ListaTitulos->ListaTitulos)
        if (t->CodigoConta == 0)
            ListaMensagens.push_back(
                {QString(textos.Pessoa).arg(QString::number(t->CodigoPessoaFin) + TemDados(" - ", Trim(t->NomePessoa)))});
    if (ListaMensagens.size() == antes)
        return true;
    ListaMensagens.push_back({QString("Para prosseguir configure a conta do(s) ") + textos.Remedio});
    return false;
}

void TnIntegracaoVenFpr::Tentar(const std::function<void()> &acao)
{
    ListaMensagens.clear();
    OperacaoSucesso = false;
    try {
        acao();
    } catch (const EAbort &) {
        throw;
    } catch (const std::exception &erro) {
        ListaMensagens.push_back({MensagemDe(erro)});
        throw Exception("Erro ao tentar gerar integração com o financeiro!");
    }
}

void TnIntegracaoVenFpr::ParaCadaTransacao(const std::function<void(TTransacao &)> &acao)
{
    TnMontagem montagem = Passo("Erro ao tentar carregar configurações!", [this] { return TnMontagem(*this); });
    const auto &titulos = ListaTitulos->ListaTitulos;
    for (auto de = titulos.begin(); de != titulos.end();) {
        const auto ate = std::find_if(de, titulos.end(), [&](const auto &t) { return t->DataLcto != (*de)->DataLcto; });
        acao(montagem.Montar({de, ate}));
        de = ate;
    }
}

void TnIntegracaoVenFpr::PedirCheques()
{
    chequesPedidos.clear();
    Tentar([this] {
        if (!ValidarIntegracao())
            return;
        decltype(chequesPedidos) digitados;
        ParaCadaTransacao([&](TTransacao &transacao) {
            for (size_t i = 0; i < CodigoContaContraP.size(); ++i)
                digitados.push_back(transacao.Destino[i].Cheque);
        });
        chequesPedidos = std::move(digitados);
        OperacaoSucesso = true;
    });
}

int64_t TnIntegracaoVenFpr::GerarIntegracao()
{
    int64_t ultima = 0;
    Tentar([&] {
        if (!ValidarIntegracao())
            return;
        ParaCadaTransacao([&](TTransacao &transacao) {
            transacao.Salvar();
            if (!transacao.OperacaoSucesso)
                throw Exception(transacao.MensagemErro());
            ultima = transacao.CodigoTransacao;
            ListaMensagens.insert(ListaMensagens.end(), transacao.ListaMensagens.begin(), transacao.ListaMensagens.end());
            ListaMensagens.push_back(
                {QString("Integração com o financeiro gerada com sucesso. Transação Nº %1").arg(ultima), ntMsgConfirmacao});
        });
        OperacaoSucesso = true;
    });
    return ultima;
}

void TnIntegracaoVenFpr::LancarCheques(TConta &conta, const TnTitulosFinanceiro &titulo)
{
    if (CodigoTransacaoRecriar > 0) {
        for (const nLocEntidadePagamento::TCheque &cheque : ListaCheque)
            if (cheque.ContaPlano == conta.CodigoConta)
                conta.Cheque.push_back({.CodigoCheque = cheque.CodigoCheque,
                                        .Valor = cheque.Valor,
                                        .StatusCheque = cheque.StatusCheque,
                                        .Historico = cheque.Historico});
        return;
    }
    if (!chequesPedidos.empty()) {
        conta.Cheque = std::move(chequesPedidos.front());
        return chequesPedidos.pop_front();
    }
    if (conta.ModalidadeConta != mcChequePre && conta.ModalidadeConta != mcCheque)
        return;
    TListaCds &cadastros = TListaCds::GetInstance();
    cadastros.CarregarCheque(CodigoEscrit);
    cadastros.ProcessarCdsCheque();
    cadastros.CarregarContaBanc(CodigoEscrit);
    cadastros.ProcessarCdsContaBanc();
    TTransacao::GetInstance().DestinoCurrent = &conta;
    const QString informacao = Format("Código Venda; %d;Código Imóvel;%s;Tipo Processo;%s;Parcela;%d;Valor Total R$;%s",
                                      {titulo.Cabecalho, QString(DadosDeVenda(titulo).CodigoImovel).replace(u';', u','),
                                       DescricaoTipoProcessoParcela(TnTipoProcessoParcela(titulo.TipoProcesso)), titulo.Parcela,
                                       FormatFloat("#,##0.00", conta.ValorConta)});
    nFprFuncoes_U::AbrirCheques(tcDestino, conta.DataOperacao, conta.DataOperacao, conta.TipoMovimento, titulo.CodigoPessoaFin, opValidar,
                                informacao);
}

// ---- reversal

void TnIntegracaoVenFpr::ReverterIntegracao()
{
    Tentar([this] {
        if (!ListaTitulos || EhComissao(ListaTitulos->TipoParcela))
            ValidarContas(); // only to tell
        if (!ListaTitulos)
            return;
        bool todas = true;
        std::set<int64_t> vistas{0};
        for (const auto &titulo : ListaTitulos->ListaTitulos)
            if (vistas.insert(titulo->CodigoTransacao).second)
                todas &= ReverterTransacao(titulo->CodigoTransacao);
        OperacaoSucesso = todas;
    });
}

bool TnIntegracaoVenFpr::ReverterTransacao(int64_t codigo)
{
    if (PegarTemRegistro(TabelasDe(ListaTitulos->TipoParcela).Links, "CODIGOESCRIT = :ESCRIT and CODIGOACERTO = :ACERTO",
                         {CodigoEscrit, codigo})) {
        const bool feito = Passo("Erro ao tentar editar transação. Erro:", [&] { return EditarTransacao(codigo); });
        const QString texto = feito ? "A Transação Nº %1 foi alterada com sucesso!" : "Erro ao tentar alterar a transação Nº %1";
        ListaMensagens.push_back({texto.arg(codigo), feito ? ntMsgConfirmacao : ntMsgExclusao});
        return feito;
    }
    const bool feito = Passo("Erro ao tentar remover transação!", [&] { return RemoverTransacao(codigo, true); });
    const QString texto =
        feito ? "A Transação Nº %1 foi removida com o cancelamento dos cheques selecionados!" : "Erro ao tentar remover a transação Nº %1";
    ListaMensagens.push_back({texto.arg(codigo), ntMsgExclusao});
    return feito;
}

bool TnIntegracaoVenFpr::RemoverTransacao(int64_t codigo, bool comCheques)
{
    TTransacao transacao;
    transacao.CodigoEscrit = CodigoEscrit;
    transacao.CodigoTransacao = codigo;
    transacao.RemoverCheques = comCheques;
    transacao.Deletar();
    if (!transacao.OperacaoSucesso)
        ListaMensagens.push_back({transacao.MensagemErro()});
    return transacao.OperacaoSucesso;
}

bool TnIntegracaoVenFpr::EditarTransacao(int64_t codigo)
{
    TnTransacao banco;
    TTransacao antiga;
    antiga.CodigoEscrit = CodigoEscrit;
    antiga.CodigoTransacao = codigo;
    if (!antiga.Carregar() || antiga.Origem.empty())
        return false;
    TnVenListaTitulos restantes;
    restantes.TipoParcela = ListaTitulos->TipoParcela;
    CarregarRestantes(restantes, CodigoEscrit, codigo, antiga.Origem.front());

    TnIntegracaoVenFpr nova;
    nova.CodigoEscrit = CodigoEscrit;
    nova.CodigoTransacaoRecriar = codigo;
    nova.ListaTitulos = &restantes;
    nova.pessoaDaOrigem = antiga.Origem.front().CodigoPessoaFin;
    for (const TConta &destino : antiga.Destino) {
        if (!InIntArray(destino.CodigoConta, nova.CodigoContaContraP)) // a bank's fee is a second line on its account
            nova.CodigoContaContraP.push_back(destino.CodigoConta);
        for (const TnCheque &c : destino.Cheque)
            nova.ListaCheque.push_back({.CodigoEscrit = CodigoEscrit,
                                        .CodigoBanco = c.CodigoBanco,
                                        .CodigoAgenciaBancaria = c.CodigoAgenciaBanc,
                                        .CodigoPessoaFin = c.CodigoPessoaFin,
                                        .CodigoContaBanc = c.CodigoContaBanco,
                                        .CodigoCheque = c.CodigoCheque,
                                        .DataEmissao = c.DataEmissao,
                                        .Nominal = c.Nominal,
                                        .NumeroCheque = c.NumeroCheque,
                                        .Valor = c.Valor,
                                        .NrContaBanc = c.NrContaBanc,
                                        .DGContaBanc = c.DgContaBanco,
                                        .StatusCheque = c.StatusCheque,
                                        .ContaPlano = destino.CodigoConta,
                                        .Historico = c.Historico});
    }
    if (!RemoverTransacao(codigo, false))
        return false;

    const auto contar = qScopeGuard([&] {
        std::ranges::copy_if(nova.ListaMensagens, std::back_inserter(ListaMensagens),
                             [](const TMensagem &m) { return m.Tipo != ntMsgConfirmacao; });
    });
    if (nova.GerarIntegracao() < 1)
        return false;
    banco.Commit();
    return true;
}

}
