/*
 * Builds the small rental office on which the tests run, and turns results into short strings to
 * compare. SetUp creates the people, accounts, events and configuration; a test then adds
 * properties, contracts and fixed entries with the static helpers, and Gerar makes the receipts
 * for March 2025 from them. A property has to be there before its contract, which Alugar takes
 * care of. Gerar only returns the batch; storing its receipts is up to the caller.
 */
#pragma once
#include "nCadastrosDeTeste.h"
#include "nLinhasDeTeste.h"
#include "nLocDPGerarRecibo_U.h"
#include "nUtilDB.h"

/// Office 1 with its events, tenant 5, and the owners 7 and 8. Each event has an account for each side: 100 and 200 plus its code.
class Locacao : public BancoDeTeste {
protected:
    // The first nine are event codes and must keep the order of the list in SetUp, which numbers
    // its rows from 1. Caixa is an account, not an event.
    enum { Repasse = 1, Aluguel, Bonus, Taxa, Irrf, Rescisao, Condominio, Vago, Conserto, Caixa = 11 };
    const TDateTime Marco = Dia(1, 3);

    static TDateTime Dia(int dia, int mes, int ano = 2025) { return EncodeDate(ano, mes, dia); }

    void SetUp() override
    {
        BancoDeTeste::SetUp();
        CriarEscritorio(1, "Imobiliária Sol");
        CriarPessoa(5, "Ivo");
        CriarPessoa(7, "Ana");
        CriarPessoa(8, "Beto");
        // Name, and how it acts on tenant, owners and the base of the tax.
        const std::vector<VariantList> eventos{{"Repasse", 0, 1, 1},    {"Aluguel", 1, 0, 0}, {"Bonificação", -1, 0, 0},
                                               {"Taxa", 0, -1, 0},      {"IRRF", -1, -1, 0},  {"Rescisão", 1, 0, 0},
                                               {"Condomínio", 1, 1, 0}, {"Vago", 0, -1, 0},   {"Conserto", 0, -1, 0}};
        CriarConta(Caixa);
        // Each row is copied because its code and accounts are appended to it: Aluguel, the
        // second, becomes event 2 with the accounts 102 and 202.
        for (int codigo = 1; VariantList evento : eventos) {
            CriarConta(100 + codigo);
            CriarConta(200 + codigo);
            evento.insert(evento.end(), {codigo, 100 + codigo, 200 + codigo, 0});
            InsertRegistro("EVENTO",
                           "DSEVENTO, INQUILINO, PROPRIETARIO, IRRF, CODIGOEVENTO, CODIGOCONTAINQ, CODIGOCONTAPRO, TIPOCLASSIFICACAO",
                           evento);
            ++codigo;
        }
        Executar(
            "insert into EMPRESACONFIGURACAO (CODIGOESCRIT, CODIGOEVENTOPROP, CODIGOEVENTOINQUI, CODIGOEVENTOBONIF, CODIGOEVENTOADMIN, "
            "CODIGOEVENTOIRRF, CODIGOEVENTORESCCONT) values (1, 1, 2, 3, 4, 5, 6)");
    }

    static void CriarConta(int codigo)
    {
        InsertRegistro("FPRCONTA", "CODIGOCONTA, TIPOCONTA, CLASSIFCONTA", {codigo, 2, QString("1.%1").arg(codigo)});
    }

    /// The owners are 7, 8 … with these shares.
    static void Administrar(int imovel, const std::vector<double> &partes = {100}, int negociacao = 1)
    {
        CriarImovel(1, imovel, negociacao);
        // Shares go to people numbered from 7. SetUp creates 7 and 8, so a third share would name
        // person 9, whom the test has to create.
        for (int pessoa = 7; const double parte : partes)
            InsertRegistro("IMOVELPESSOA", "CODIGOESCRIT, CODIGOIMOVEL, CODIGOPESSOAFIN, TIPOVINCULO, PORCENTAGEM",
                           {1, imovel, pessoa++, 1, parte});
    }

    /// Due on the 10th, with the bonus up to the 5th, the fine of 10 % from the 11th and the transfer on the 15th.
    static void Contratar(int contrato, int imovel, double aluguel, TDateTime inicio = Dia(1, 1), TDateTime baixa = {})
    {
        // The tenant is person 5 in each contract made here. An end date also marks the contract
        // as written off; the default, an empty date, leaves it running.
        InsertRegistro("CONTRATO", "CODIGOESCRIT, CODIGOCONTRATO, CODIGOIMOVEL, CODIGOPESSOAFIN, BAIXADO, DTBAIXA",
                       {1, contrato, imovel, 5, baixa ? "1" : "0", baixa});
        InsertRegistro("CONTRATOCONFIGURACAO", "CODIGOESCRIT, CODIGOCONTRATO, DTVENCIMENTO, DTVENCBONIF, DTVENCMULTA, DTREPASSE",
                       {1, contrato, 10, 5, 11, 15});
        Aditar(contrato, 1, aluguel, inicio, Dia(31, 12));
    }
    static void Aditar(int contrato, int codigo, double aluguel, TDateTime inicio, TDateTime fim)
    {
        // Without a MATCHING clause Firebird matches on the primary key, so a row with the same
        // key is replaced rather than refused. Contratar uses the code 1 for the first term.
        Executar(
            "update or insert into CONTRATOLOCACAO (CODIGOESCRIT, CODIGOCONTRATO, CODIGOCONTRATOLOCACAO, DTVIGINI, DTVIGFIM, VLRALUGUEL, "
            "PERCMULTA) values (1, ?, ?, ?, ?, ?, 10)",
            {contrato, codigo, inicio, fim, aluguel});
    }
    /// The contract has the code of its property.
    static void Alugar(int imovel, double aluguel, const std::vector<double> &partes = {100}, TDateTime inicio = Dia(1, 1))
    {
        Administrar(imovel, partes);
        Contratar(imovel, imovel, aluguel, inicio);
    }
    // The amount is given without a sign, which comes from the event: an Irrf of 30 for the tenant
    // lowers the receipt by 30. The default month is spelled out because a static function can't
    // use the member Marco.
    static void Fixo(int imovel, int seq, int evento, double valor, bool inquilino, bool isolado = false, TDateTime mes = Dia(1, 3))
    {
        InsertRegistro("LCTOFIXO", "CODIGOESCRIT, CODIGOIMOVEL, SEQ, CODIGOEVENTO, VLREVENTO, LCTOINQUI, GERARRECIBOISOLADO, DTREFERENCIA",
                       {1, imovel, seq, evento, valor, int(inquilino), int(isolado), mes});
    }

    std::unique_ptr<nLocDPGerarRecibo_U::TnLocDPGerarRecibo> Gerar(bool previa = false, const QString &imoveis = {},
                                                                   const QString &exceto = {}) const
    {
        auto lote = std::make_unique<nLocDPGerarRecibo_U::TnLocDPGerarRecibo>(previa);
        lote->CodigoEscrit = 1;
        lote->Referencia = Marco;
        lote->CodigoImovel = imoveis;
        lote->CodigoImovelNaoGerar = exceto;
        lote->GerarRecibo();
        return lote;
    }

    /// "5:2 1000 Ref. à 20 dias|7:1 1000": person, event, signed amount and text of the lines that aren't 0.
    static std::string Linhas(const nLocEntidadeRecibo::TRecibo &recibo)
    {
        QStringList linhas;
        for (const auto &l : recibo.Eventos)
            if (l.ValorLancado != 0)
                linhas << QString("%1:%2 %3 %4")
                              .arg(l.CODIGOPESSOAFIN)
                              .arg(l.Evento.CodigoEvento)
                              .arg(NumeroParaTexto(l.ValorComSinal()), l.Observacao)
                              .trimmed();
        return linhas.join(u'|').toStdString();
    }
    static std::string Linhas(const QString &sql) { return LinhasDe(sql); }
    // Answers the message of the exception, or an empty string when the action went through.
    // Exceptions of other types aren't caught and fail the test.
    static std::string Recusa(const std::function<void()> &acao)
    {
        try {
            acao();
        } catch (const Exception &erro) {
            return erro.what();
        }
        return {};
    }
};
