/*
 * Lets the user key the cheques that cover one line of a transaction and puts them into that line
 * in memory. Preparar fills the grid and hooks up the dataset's events; from then on NovaLinha
 * proposes values, ConferirLinha vets a row as it is posted and Totalizar shows what is missing.
 * actGravarExecute turns the rows into TnCheque objects, checks them against the rest of the
 * transaction and touches the line last, so a refusal leaves it as it was. The transaction and the
 * line are held by pointer and must outlive the form.
 */
#include "nFprDPTransacaoCheque_U.h"
#include "nCripto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "zIriTipos.h"

using namespace nFprEntidadeTransacao;
using namespace nFprTipos;

namespace nFprDPTransacaoCheque_U {

namespace {

// The check digit is left out, so two entries that differ in nothing else count as the same
// cheque.
bool MesmaFolha(const TnCheque &a, const TnCheque &b)
{
    return a.NumeroCheque == b.NumeroCheque && a.CodigoBanco == b.CodigoBanco && a.CodigoAgenciaBanc == b.CodigoAgenciaBanc
        && a.NrContaBanc == b.NrContaBanc;
}

}

void TnFprDPTransacaoCheque::Preparar(const TnPedido &novo, const QString &informacao)
{
    pedido = novo;
    // A copy, which ChequeDaLinha later indexes by POSICAO; it must keep its order while the grid
    // is in use.
    anteriores = pedido.Conta->Cheque;
    ActionGravar = true;
    nDBGrid.ReadOnly = false;
    nDBGrid.Ordenar = false;
    nDBGrid.AutoSizeField = "NOMINAL";
    nDBGrid.Nome = pedido.Proprios ? "Proprios" : "Terceiros";
    Informar(informacao);

    // Whatever the cache holds may be another office's, or older than another station's cheques.
    TListaCds &cadastros = TListaCds::GetInstance();
    cadastros.CarregarContaBanc(pedido.Transacao->CodigoEscrit);
    cadastros.ProcessarCdsContaBanc();
    if (pedido.Proprios) {
        cadastros.CarregarCheque(pedido.Transacao->CodigoEscrit);
        cadastros.ProcessarCdsCheque();
    }
    ConfigurarColunas();

    for (size_t i = 0; i < anteriores.size(); ++i) {
        const TnCheque &c = anteriores[i];
        // A code of 0 or less goes in as an empty Variant, so that the row has no code rather than
        // a code of 0.
        const auto codigo = [](int64_t valor) { return valor > 0 ? Variant(valor) : Variant(); };
        // The values go to the columns by position. The last is POSICAO, from 1 upwards, which
        // leaves 0 to stand for a row added in the grid.
        nClientDataSet.AppendRecord({c.NumeroCheque, c.Valor, codigo(c.CodigoContaBanco), codigo(c.CodigoBanco),
                                     codigo(c.CodigoAgenciaBanc), c.NrContaBanc, c.DgContaBanco, c.DataEmissao, c.DataPrevisao, c.Nominal,
                                     i + 1});
    }
    nClientDataSet.First();
    // The events are hooked up after the filling, so that the rows above neither get the defaults
    // of a new row nor count as changes.
    nClientDataSet.OnNewRecord = [this](TnClientDataSet &) { NovaLinha(); };
    nClientDataSet.BeforePost = [this](TnClientDataSet &) {
        try {
            ConferirLinha();
        } catch (const EnField &erro) { // the form itself looks for it among the parameters only
            if (Form())
                Form()->Focar(nClientDataSet[erro.Campo]);
            // Passed on after the focus is set, so that the row isn't posted.
            throw;
        }
    };
    nClientDataSet.AfterInsert = nClientDataSet.AfterEdit = [this](TnClientDataSet &) { SetTemAlteracao(true); };
    nClientDataSet.AfterPost = nClientDataSet.AfterDelete = [this](TnClientDataSet &) {
        SetTemAlteracao(true);
        Totalizar();
    };
}

void TnFprDPTransacaoCheque::Informar(const QString &informacao)
{
    // "A;B;C;D" makes pInformacao1 with label A and value B, then pInformacao2 with C and D. A
    // last label without a value gets an empty one, since QStringList::value doesn't fail past the
    // end.
    const QStringList partes = StrToStrArray(informacao, ";");
    for (qsizetype i = 0; i < partes.size(); i += 2) {
        const QString alias = QString("pInformacao%1").arg(i / 2 + 1);
        AddParam(alias, {{"DisplayLabel", Trim(partes[i])}, {"Size", 250}, {"DisplayWidth", 60}, {"Enabled", false}}) =
            Trim(partes.value(i + 1));
        Add(MostrarParams, alias, ";");
    }
}

void TnFprDPTransacaoCheque::ConfigurarColunas()
{
    const auto mostrar = [this](const char *nome, bool sim) {
        nClientDataSet[nome].Visible = nClientDataSet[nome].Definicao.Visible = sim;
    };
    // An own cheque shows just the account, from which ConferirLinha fills the four hidden
    // columns. For a received cheque these four are typed instead.
    mostrar("CODIGOCONTABANC", pedido.Proprios);
    for (const char *nome : {"CODIGOBANCO", "CODIGOAGENCIABANC", "NRCONTABANC", "DGCONTABANC"})
        mostrar(nome, !pedido.Proprios);

    TnClientDataSet &contas = TListaCds::GetInstance().cdsContaBanc;
    // Offers the accounts by a readable name and stores their code. Preparar must have loaded the
    // office's accounts before this.
    contas.ForEach([&] {
        QString nome = contas["NRCONTABANC"].AsString() + TemDados("-", contas["DGCONTABANC"].AsString());
        Add(nome, contas["DSCONTABANC"].AsString(), " ");
        nClientDataSet["CODIGOCONTABANC"].Definicao.NomesValores.emplace_back(nome, contas["CODIGOCONTABANC"].AsString());
    });
}

void TnFprDPTransacaoCheque::DepoisConfigurar(TnFormulario &form)
{
    TnDMPowerParamTab::DepoisConfigurar(form);
    form.Tamanho = {1000, 480};
    form.FindAction("ActionExecutar")->SetVisible(false);
    form.CriarToolButton(
        "Incluir", "Incluir um cheque", "Ins",
        [this] {
            nClientDataSet.Append();
            Form()->Focar(nClientDataSet["NUMEROCHEQUE"]);
        },
        "novo");
    CriarTab(pedido.Proprios ? "Cheques emitidos" : "Cheques recebidos");
    form.SetMensagemTotais("Ins inclui um cheque, F4 grava. Sem cheques, feche a janela.");
    totalCheques = form.CriarTotal("Cheques R$");
    totalFalta = form.CriarTotal("Falta R$");
    // Needs the two totals created above, and shows the cheques that Preparar had already put in
    // the grid.
    Totalizar();
}

// Rounded so that actGravarExecute can compare it with the rounded amount of the line by plain
// inequality.
double TnFprDPTransacaoCheque::Total() { return RoundValor(nClientDataSet.Agregar("SUM(VALOR)").AsFloat()); }

void TnFprDPTransacaoCheque::Totalizar()
{
    if (!Form() || !pedido.Conta)
        return;
    Form()->SetTotal(totalCheques, Dinheiro(Total()));
    // The line's amount counts without its sign. A line of 100 with cheques of 120 shows -20 as
    // missing.
    Form()->SetTotal(totalFalta, Dinheiro(std::abs(pedido.Conta->ValorConta) - Total()));
}

void TnFprDPTransacaoCheque::NovaLinha()
{
    const TnClientDataSet &linha = nClientDataSet;
    // Proposes the rest: on a line of 500 with a cheque of 300, the next one starts at 200. Once
    // the line is covered, the value is left for the user to type.
    if (const double falta = RoundValor(std::abs(pedido.Conta->ValorConta) - Total()); falta > 0)
        linha["VALOR"] = falta;
    linha["DATAEMISSAO"] = pedido.DataEmissao;
    linha["DATAPREVISAO"] = pedido.DataPrevisao;
    // An own cheque is made out to the person being paid, a received one to the office itself.
    const int64_t favorecido = pedido.Proprios ? pedido.CodigoPessoaFin : pedido.Transacao->CodigoEscrit;
    linha["NOMINAL"] = DeCripto(PegarValorCampo("PESSOAFINANCEIRO", "NOME", "CODIGOPESSOAFIN = :PESSOA", {favorecido}).AsString());
    if (!pedido.Proprios)
        return;
    TnClientDataSet &contas = TListaCds::GetInstance().cdsContaBanc;
    const Variant daConta = PegarValorCampo("FPRCONTA", "CODIGOCONTABANC", "CODIGOCONTA = :CONTA", {pedido.Conta->CodigoConta});
    // Tries the bank account of the line's ledger account, then the transaction's, then the
    // default one. The first hit leaves the cursor on its row, from which the code is taken. With
    // no hit the column stays empty, and ConferirLinha will ask for it.
    if (contas.FindKey({daConta}) || contas.FindKey({pedido.Transacao->CodigoContaBanc}) || contas.Locate("PADRAO", "1"))
        linha["CODIGOCONTABANC"] = contas["CODIGOCONTABANC"];
}

void TnFprDPTransacaoCheque::ConferirLinha()
{
    const TnClientDataSet &linha = nClientDataSet;
    // Own cheques need the account and received ones the bank. Blanks alone count as empty.
    for (const char *nome : {"NUMEROCHEQUE", pedido.Proprios ? "CODIGOCONTABANC" : "CODIGOBANCO", "DATAEMISSAO"})
        if (Trim(linha[nome].AsString()).isEmpty())
            throw EnField(linha[nome], QString("Informe o campo \"%1\" do cheque.").arg(linha[nome].Caption()));
    if (linha["VALOR"].AsFloat() <= 0)
        throw EnField(linha["VALOR"], "O valor do cheque deve ser maior que zero.");
    if (!pedido.Proprios)
        return;
    TnClientDataSet &contas = TListaCds::GetInstance().cdsContaBanc;
    if (!contas.FindKey({linha["CODIGOCONTABANC"].AsVariant()}))
        throw EnField(linha["CODIGOCONTABANC"], "A conta bancária não é do escritório.");
    // The hidden columns must be filled too, as MesmaFolha compares bank, branch and account
    // number.
    for (const char *nome : {"CODIGOBANCO", "CODIGOAGENCIABANC", "NRCONTABANC", "DGCONTABANC"})
        linha[nome] = contas[nome];
}

TnCheque TnFprDPTransacaoCheque::ChequeDaLinha()
{
    const TnClientDataSet &linha = nClientDataSet;
    const size_t posicao = size_t(linha["POSICAO"].AsInteger());
    // Starting from the earlier cheque keeps what the grid doesn't show, above all CodigoCheque,
    // by which GravarCheque knows a stored cheque. A row added here starts from an empty one.
    TnCheque cheque = posicao > 0 ? anteriores[posicao - 1] : TnCheque();
    cheque.HashConta = pedido.Conta->HashCode;
    cheque.CodigoEscrit = pedido.Transacao->CodigoEscrit;
    cheque.CodigoPessoaFin = pedido.CodigoPessoaFin;
    cheque.CodigoBanco = linha["CODIGOBANCO"].AsInteger();
    cheque.CodigoAgenciaBanc = linha["CODIGOAGENCIABANC"].AsInteger();
    cheque.NrContaBanc = Trim(linha["NRCONTABANC"].AsString());
    cheque.DgContaBanco = Trim(linha["DGCONTABANC"].AsString());
    cheque.CodigoContaBanco = linha["CODIGOCONTABANC"].AsInteger();
    cheque.NumeroCheque = Trim(linha["NUMEROCHEQUE"].AsString());
    cheque.DataEmissao = linha["DATAEMISSAO"].AsDateTime();
    cheque.DataPrevisao = linha["DATAPREVISAO"].AsDateTime();
    cheque.Nominal = linha["NOMINAL"].AsString();
    cheque.Valor = linha["VALOR"].AsFloat();
    cheque.TipoCheque = pedido.Proprios ? chProprio : chTerceiros;
    cheque.StatusCheque = cheque.StatusAtual = pedido.Proprios ? scEmitido : scRecebido;
    cheque.Historico = QString("Cheque %1 na data %2").arg(pedido.Proprios ? "Emitido" : "Recebido", linha["DATAEMISSAO"].AsString());
    cheque.TipoAcerto = pedido.Transacao->TipoAcerto;
    return cheque;
}

void TnFprDPTransacaoCheque::ConferirRepetidos(const std::vector<TnCheque> &cheques) const
{
    std::vector<TnCheque> vistos;
    // The line's own earlier cheques are left out, because the keyed ones replace them.
    for (const TConta *conta : pedido.Transacao->Contas())
        if (conta != pedido.Conta)
            vistos.insert(vistos.end(), conta->Cheque.begin(), conta->Cheque.end());
    TnClientDataSet &emitidos = TListaCds::GetInstance().cdsCheque;
    for (const TnCheque &cheque : cheques) {
        if (std::ranges::any_of(vistos, [&](const TnCheque &outro) { return MesmaFolha(cheque, outro); }))
            throw Exception(QString("O cheque %1 foi informado mais de uma vez.").arg(cheque.NumeroCheque));
        // A stored cheque would find itself, so just those without a code are looked up. The list
        // may be closed, as Tentar closes it after its work; GravarCheque asks the database again
        // when saving.
        if (pedido.Proprios && cheque.CodigoCheque == 0 && emitidos.Active()
            && emitidos.FindKey({cheque.CodigoContaBanco, cheque.NumeroCheque})
            && emitidos["SITUACAO"].AsInteger() != zIriTipos::scCancelado)
            throw Exception(QString("O cheque %1 desta conta já foi emitido.").arg(cheque.NumeroCheque));
        vistos.push_back(cheque);
    }
}

QString TnFprDPTransacaoCheque::PerguntaAoSair() const
{
    // Rows that were there at the start and have been deleted still call for the question, hence
    // the test of the earlier cheques.
    const bool vazio = nClientDataSet.IsEmpty() && !nClientDataSet.Modified() && anteriores.empty();
    return vazio || TnDMPowerParamTab::PerguntaAoSair().isEmpty()
        ? QString()
        : "Deseja gravar os cheques? Com \"Não\", o pagamento é gravado sem eles; \"Cancelar\" volta a esta janela.";
}

void TnFprDPTransacaoCheque::actGravarExecute()
{
    // Posts a row that is still being edited, which runs ConferirLinha on it; otherwise the last
    // typing could be missed.
    nClientDataSet.CheckBrowseMode();
    std::vector<TnCheque> cheques;
    nClientDataSet.ForEach([&] { cheques.push_back(ChequeDaLinha()); });
    ConferirRepetidos(cheques);

    TConta &conta = *pedido.Conta;
    // No cheques at all is accepted whatever the amount. Otherwise a differing sum is refused
    // under opValidar, while the other operations fit the line to the cheques.
    if (!cheques.empty() && Total() != RoundValor(std::abs(conta.ValorConta))) {
        if (pedido.Operacao == opValidar)
            throw Exception(QString("Os cheques somam R$ %1, mas o valor do lançamento é R$ %2.")
                                .arg(Dinheiro(Total()), Dinheiro(std::abs(conta.ValorConta))));
        // The shares shrink or grow with the line and must do so before its amount changes, as
        // they are divided by the old one. With a line of 200 and cheques of 150, shares of 120
        // and 80 become 90 and 60.
        for (TRateioCentroCusto &rateio : conta.CentroCusto)
            rateio.SetValor(RoundValor(Dividir(rateio.Valor * Total(), conta.ValorConta)));
        conta.SetValorConta(Total());
        conta.ValorTotal = conta.ValorConta;
    }
    conta.Cheque = std::move(cheques);
    SetTemAlteracao(false);
    if (Form())
        Form()->Fechar();
}

N_CLASSE(TnFprDPTransacaoCheque);

}
