/*
 * Builds the financial transaction for settled instalments, owners' transfers and commissions of
 * sales, and rebuilds it from the settlements that remain. ValidarTitulos looks for missing
 * accounts, and CriarMontagem hands out a builder whose steps fill one shared transaction. These
 * steps lean on each other: the origin takes the person set with the transaction, and the
 * destination takes its amount, history and side from the origin. For a rebuild, ComRestantes
 * loads the remaining settlements into a new list and passes it on in a second object that keeps
 * the old person.
 */
#include "nVenEntidadeIntegracao.h"
#include "nFprFuncoes_U.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nVenSFuncoes_U.h"

using namespace nFprEntidadeTransacao;
using namespace nFprIntegracaoTitulos;
using namespace nFprTipos;
using namespace nVenEntidadeTitulo;
using namespace nVenTipos;
using nFprEntidadeTitulo::TnTitulosFinanceiro;

namespace nVenEntidadeIntegracao {

namespace {

/// For each kind of titles, how the columns of FPRCFGVENDA end ("CONTAJURO" + "PARCCRED"), that of the complement, and the group in
/// which they stand.
struct TnColunasCfg {
    const char *Sufixo, *Complemento, *Grupo;
};
// The rows are picked by the numeric value of TnTipoParcela, so they must stand in the order of
// that enumeration. With the first row, "JURO" leads to CONTAJUROPARCCRED and HISTJUROPARCCRED.
constexpr TnColunasCfg ColunasCfg[] = {{"PARCCRED", "COMPLHISTRECEBPARCCRED", "Recebimento de Parcelas"},
                                       {"CRED", "COMPLHISTCRED", "Recebimento de Comissões"},
                                       {"REPDEB", "COMPLHISTPGTOREPDEB", "Pagamento de Repasses"},
                                       {"DEB", "COMPLHISTDEB", "Pagamento de Comissões"}};

// Decides the side of the origin: credit for these two kinds, debit for the others. A mirror
// transaction turns it round afterwards.
constexpr bool EhRecebimento(TnTipoParcela tipo) { return tipo == paSaldo || tipo == paComissaoRec; }
constexpr bool EhComissao(TnTipoParcela tipo) { return tipo == paComissaoRec || tipo == paComissaoPag; }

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
    // Where settlements are kept by person, the join must compare the person too, or one person's
    // settlement would also match the links of another with the same numbers.
    const TnTabelasVenda &t = TabelasDe(lista.TipoParcela);
    const auto baixas = ExecutarSQL(QString("select VB.* from %1 VC join %2 VB on VB.CODIGOESCRIT = VC.CODIGOESCRIT "
                                            "and VB.CODIGOVENDA = VC.CODIGOVENDA and VB.%3 = VC.%3 and VB.CODIGOBAIXA = VC.CODIGOBAIXA %4 "
                                            "where VC.CODIGOESCRIT = :ESCRIT and VC.CODIGOACERTO = :ACERTO "
                                            "order by VB.CODIGOVENDA, VB.%3, VB.CODIGOBAIXA")
                                        .arg(t.Links, t.Baixas, t.Codigo, t.PorPessoa ? "and VB.CODIGOPESSOAFIN = VC.CODIGOPESSOAFIN" : ""),
                                    {escritorio, transacao});
    const QString nome = PegarValorCampo("PESSOAFINANCEIRO", "NOME", "CODIGOPESSOAFIN = :PESSOA", {origem.CodigoPessoaFin}).AsString();
    // The settlement tables differ in their columns. One that is absent gives an empty Variant,
    // where using the null field would crash.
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
        // The account comes from the old origin, not from the settlement, so the rebuilt
        // transaction stays on the account it had.
        titulo.CodigoConta = origem.CodigoConta;
        titulo.CodigoPessoaFin = t.PorPessoa ? ler("CODIGOPESSOAFIN").AsInteger() : origem.CodigoPessoaFin;
        titulo.NomePessoa = nome;
        titulo.DataLcto = ler("DATABAIXA").AsDateTime();
        titulo.Nominal = ler("VALORBAIXA").AsFloat();
        titulo.Juro = ler("VALORJURO").AsFloat();
        titulo.Multa = ler("VALORMULTA").AsFloat();
        titulo.Desconto = ler("VALORDESCONTO").AsFloat();
        titulo.Tarifa = ler("VALORTARIFA").AsFloat();
        titulo.Acrescimo = ler("VALORACRESCIMOCONTRATUAL").AsFloat();
        titulo.VariacaoMoeda = ler("VALORVARIACAOMOEDA").AsFloat();
        titulo.Historico = ler("OBSERVBAIXA").AsString();
    });
}

}

class TnIntegracaoVenFpr::TnMontagemVenda : public TnMontagem {
public:
    // The configuration of the office is read once for each builder, and all accounts, histories
    // and complements come from that row.
    explicit TnMontagemVenda(TnIntegracaoVenFpr &dono)
        : TnMontagem(dono, olVendas), dono(dono), tipo(dono.ListaTitulos->TipoParcela), fator(dono.EhExtornoTransacao ? -1 : 1),
          cfg(ExecutarSQL("select * from FPRCFGVENDA where CODIGOESCRIT = :pCODIGOESCRIT", {dono.CodigoEscrit}))
    {}

private:
    int64_t Cfg(const QString &coluna) const { return (*cfg)[coluna].AsInteger(); }
    /// Saving refuses a line without its account, but knows only its amount.
    int64_t Conta(const QString &coluna, const char *nome) const
    {
        // A gap is noted and zero returned, so building goes on and one run can name several
        // missing accounts. A mirror transaction adds no message.
        const int64_t conta = Cfg(coluna);
        if (conta == 0 && !dono.EhExtornoTransacao)
            dono.ListaMensagens.push_back(
                {QString("Falta a conta %1 em Configurações > Financeiro das Vendas, no grupo %2.").arg(nome, ColunasCfg[tipo].Grupo)});
        return conta;
    }
    void CriarTransacao() override
    {
        const TnTitulosFinanceiro &primeiro = *titulos.front();
        // In a rebuild the person of the old origin wins over that of the first remaining title,
        // which may be somebody else where settlements are kept by person.
        transacao.CodigoPessoaFin = dono.pessoaDaOrigem != 0 ? dono.pessoaDaOrigem : primeiro.CodigoPessoaFin;
        transacao.TipoAcerto = taIntegracaoVenda;
        transacao.FinalidadeAcerto = EhRecebimento(tipo) ? faReceber : faPagar;
        transacao.EhVendaParcela = !EhComissao(tipo);
    }

    void CriarContaOrigem() override
    {
        const TnTitulosFinanceiro &primeiro = *titulos.front();
        // Multiplying by fator inverts the side only as long as ncCredito and ncDebito are
        // opposite numbers; the comparison below needs this too.
        const int natureza = fator * (EhRecebimento(tipo) ? ncCredito : ncDebito); // whatever the nature of the account
        // A commission received is posted to the configured account, the other kinds to the
        // account of the first title. A commission paid falls back on a configured one, read with
        // Cfg so that a gap adds no message here.
        int64_t conta = tipo == paComissaoRec ? Conta("CONTARECEBCRED", "da comissão") : primeiro.CodigoConta;
        if (tipo == paComissaoPag && conta == 0)
            conta = Cfg("CONTAPGTODEB");
        // The history follows the side, not only the kind: the mirror of an instalment received is
        // a debit and takes HISTPGTOREPDEB.
        const char *historico = natureza == ncCredito ? (EhComissao(tipo) ? "HISTRECEBCRED" : "HISTRECEBPARCCRED")
                                                      : (EhComissao(tipo) ? "HISTPGTODEB" : "HISTPGTOREPDEB");
        // The currency variation belongs to the principal: 1000 with a variation of 50 makes an
        // origin of 1050. The line gets the absolute value because natureza already carries the
        // direction.
        double valor = 0;
        for (const auto &titulo : titulos)
            valor += titulo->Nominal + DadosDeVenda(*titulo).VariacaoMoeda;

        TConta &origem = transacao.AddContaOrigem(Linha(conta, Cfg(historico), natureza, std::abs(valor)));
        origem.CodigoPessoaFin = transacao.CodigoPessoaFin;
        origem.Observacao = Complemento(primeiro);
        if (!EhComissao(tipo)) {
            origem.Multa = primeiro.Multa;
            origem.Juro = primeiro.Juro;
            origem.Desconto = primeiro.Desconto;
            origem.Tarifa = primeiro.Tarifa;
            origem.AcrescContrat = primeiro.Acrescimo;
        }
        // The links keep each title's own sale and person, which may differ from those on which
        // the transaction stands.
        if (!dono.EhExtornoTransacao)
            for (const auto &t : titulos)
                origem.TituloBaixa.push_back({dono.CodigoEscrit, t->Parcela, t->CodigoTituloBaixa, Venda(*t), t->CodigoPessoaFin});
    }

    // Titles of one list may come from several sales, as they do after CarregarRestantes. The
    // number in the list's header serves only those that carry none.
    int64_t Venda(const TnTitulosFinanceiro &t) const { return t.Cabecalho > 0 ? t.Cabecalho : dono.ListaTitulos->Cabecalho; }

    QString Complemento(const TnTitulosFinanceiro &titulo) const
    {
        QString texto = (*cfg)[ColunasCfg[tipo].Complemento].AsString();
        // Replaces the first occurrence only. A template without the marker stays as it is.
        const auto trocar = [&](const QString &marca, const QString &valor) {
            if (const qsizetype lugar = texto.indexOf(marca); lugar >= 0)
                texto.replace(lugar, marca.size(), valor);
        };
        if (!EhComissao(tipo))
            trocar("[COMPLIMOVEL]", ComplementosDosImoveis(dono.CodigoEscrit, Venda(titulo)));
        // [PROPRIETARIO] has two sources: for a transfer it is the person paid, for a commission
        // the owner named in the data of the sale, filled in below.
        trocar(EhRecebimento(tipo) ? "[PESSOAPAGAMENTO]" : tipo == paRepasse ? "[PROPRIETARIO]" : "[ANGARIADOR]", titulo.NomePessoa);
        if (EhComissao(tipo)) {
            trocar("[PROPRIETARIO]", DadosDeVenda(titulo).NomeProprietario);
            trocar("[ENDERECOIMOVEL]", DadosDeVenda(titulo).EnderecoImovel);
        }
        if (tipo == paComissaoPag)
            trocar("[OBSERVACAO]", titulo.Historico);
        // Cut after the replacements, since a short template can grow beyond the limit through the
        // names and addresses put into it.
        return Trim(texto.left(TamanhoComplemento));
    }

    void CriarContasOrigemCalc() override
    {
        using T = TnTitulosFinanceiro;
        // What is added to the principal stands on the side of the origin. Fees and discounts take
        // the opposite side, hence the minus sign in their calls.
        const int aMais = fator * (EhRecebimento(tipo) ? ncCredito : ncDebito);
        // The account is looked up only when there is something to post, so an office that never
        // charges a fine is not told that its account is missing. A sum of zero or less makes no
        // line.
        const auto lancar = [&](double T::*valor, const char *nome, const char *deQue, int natureza) {
            const QString colunas = QString(nome) + ColunasCfg[tipo].Sufixo;
            if (const double soma = Soma(valor); soma > 0)
                transacao.AddContaOrigemCalc(Linha(Conta("CONTA" + colunas, deQue), Cfg("HIST" + colunas), natureza, soma));
        };
        lancar(&T::Juro, "JURO", "dos juros", aMais);
        lancar(&T::Multa, "MULTA", "da multa", aMais);
        if (EhComissao(tipo))
            lancar(&T::Tarifa, "TARIFA", "da tarifa", -aMais);
        if (tipo == paSaldo)
            lancar(&T::Acrescimo, "ACRESCCONTR", "do acréscimo contratual", aMais);
        // The query for each discounted title comes last, after the cheap conditions. If any of
        // them fails, the discount goes to its own account, and a missing one is reported.
        if (Soma(&T::Desconto) == 0 || tipo != paSaldo || Cfg("CONTADESCONTOPARCCRED") != 0 || !DescontoEhDoIndice())
            return lancar(&T::Desconto, "DESCONTO", "do desconto", -aMais);
        // An office that grants no discounts has no account for them: a fallen index takes back what a risen one adds.
        const int64_t reajuste = Cfg("CONTAACRESCCONTRPARCCRED");
        // Without an adjustment account the origin's own is used. If 1000 is received less 50 for
        // a fallen index, this line puts 50 on the debit side, and the counter accounts get the
        // other 950.
        transacao.AddContaOrigemCalc(Linha(reajuste != 0 ? reajuste : transacao.Origem.front().CodigoConta, Cfg("HISTACRESCCONTRPARCCRED"),
                                           -aMais, Soma(&T::Desconto)));
    }

    /// Whether all discounts are those of instalments below what their notes once said.
    bool DescontoEhDoIndice() const
    {
        // Titles without a discount don't count. One discounted title whose adjustment isn't
        // negative is enough to make the answer no.
        return std::ranges::all_of(titulos, [this](const auto &t) {
            return t->Desconto == 0
                || PegarTemRegistro("VENDAPARCELARECEBER",
                                    "CODIGOESCRIT = ? and CODIGOVENDA = ? and CODIGOPARCELA = ? and VALORACRESCIMOCONTRATUAL < 0",
                                    {dono.CodigoEscrit, Venda(*t), t->Parcela});
        });
    }

    void CriarContaDestino() override
    {
        using T = TnTitulosFinanceiro;
        const TConta &origem = transacao.Origem.front();
        const std::vector<int64_t> &contas = dono.CodigoContaContraP;
        const auto modulo = [this](double T::*valor) { return std::abs(Soma(valor)); };
        // Absolute values are used because the origin's amount has no sign either: 1000 with a
        // fine of 20, interest of 10 and a discount of 50 gives 980. The fee is left out and gets
        // its own line below.
        const double total =
            RoundValor(origem.ValorConta + modulo(&T::Multa) + modulo(&T::Juro) + modulo(&T::Acrescimo) - modulo(&T::Desconto));
        // A discount equal to everything else gives zero and passes; only a larger one is refused.
        if (total < 0)
            throw Exception("O desconto é maior que o valor baixado.");
        Repartir(total, origem.CodigoHistCtb, origem.TipoMovimento == ncDebito ? ncCredito : ncDebito, origem.Observacao);
        // The counter accounts receive the full commission, then the last of them gives the fee
        // back: with 1000 and a fee of 10 it has a debit and a credit of 10, the latter matched by
        // the debit on the fee account. The list of counter accounts must not be empty.
        if (tipo == paComissaoRec && modulo(&T::Tarifa) > 0)
            transacao.AddContaDestino(Linha(contas.back(), Cfg("HISTTARIFACRED"), fator * ncCredito, modulo(&T::Tarifa)));
    }

    bool PedeCheques(TModalidadeConta modalidade) const override { return modalidade == mcChequePre || modalidade == mcCheque; }

    void AbrirCheques(const TConta &conta) override
    {
        const TnTitulosFinanceiro &titulo = *titulos.back();
        // Semicolons separate the fields of this text, so those inside the property codes become
        // commas. The title described is the last one.
        const QString informacao =
            Format("Código Venda; %d;Código Imóvel;%s;Tipo Processo;%s;Parcela;%d;Valor Total R$;%s",
                   {titulo.Cabecalho, QString(DadosDeVenda(titulo).CodigoImovel).replace(u';', u','),
                    DescricaoTipoProcessoParcela(TnTipoProcessoParcela(titulo.TipoProcesso)), titulo.Parcela, Dinheiro(conta.ValorConta)});
        nFprFuncoes_U::AbrirCheques(tcDestino, conta.DataOperacao, conta.DataOperacao, conta.TipoMovimento, titulo.CodigoPessoaFin,
                                    opValidar, informacao);
    }

    TnIntegracaoVenFpr &dono;
    const TnTipoParcela tipo;
    const int fator;
    const std::unique_ptr<TnClientDataSet> cfg;
};

// The builder keeps a reference to this object and must not outlive it.
std::unique_ptr<TnMontagem> TnIntegracaoVenFpr::CriarMontagem() { return std::make_unique<TnMontagemVenda>(*this); }

bool TnIntegracaoVenFpr::ValidarTitulos()
{
    if (!TnIntegracaoTitulos::ValidarTitulos())
        return false;
    const TnTipoParcela tipo = ListaTitulos->TipoParcela;
    // These cases do without an account on the title, because CriarContaOrigem can take one from
    // the configuration.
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
              R"(angariador(es) em: Cadastros \ Pessoas / Pessoas  ou a conta padrão para o pagamento em: Configurações / Financeiro das Vendas)"};
    // The list may already hold messages, so success is judged by whether it has grown. There is
    // one message for each title without an account, so a person with two such titles is named
    // twice.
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

bool TnIntegracaoVenFpr::AntesDeReverter()
{
    // Without a list the base class must answer false, since the rest of ValidarTitulos reads the
    // list.
    if (!ListaTitulos || EhComissao(ListaTitulos->TipoParcela))
        ValidarTitulos(); // only to tell
    // A reversal needs the list for its kind, which tells TemBaixas and ComRestantes the tables to
    // read.
    return ListaTitulos;
}

bool TnIntegracaoVenFpr::TemBaixas(int64_t transacao) const
{
    return PegarTemRegistro(TabelasDe(ListaTitulos->TipoParcela).Links, "CODIGOESCRIT = :ESCRIT and CODIGOACERTO = :ACERTO",
                            {CodigoEscrit, transacao});
}

void TnIntegracaoVenFpr::ComRestantes(const TTransacao &antiga, const std::function<void(TnIntegracaoTitulos &)> &refazer)
{
    TnVenListaTitulos restantes;
    // Must be set before loading, which chooses its tables by this kind.
    restantes.TipoParcela = ListaTitulos->TipoParcela;
    CarregarRestantes(restantes, CodigoEscrit, antiga.CodigoTransacao, antiga.Origem.front());
    TnIntegracaoVenFpr nova;
    // The new object points to a local list, so refazer has to finish with both before it returns.
    nova.ListaTitulos = &restantes;
    nova.pessoaDaOrigem = antiga.Origem.front().CodigoPessoaFin;
    refazer(nova);
}

}
