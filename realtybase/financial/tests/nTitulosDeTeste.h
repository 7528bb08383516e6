/*
 * Gives the tests of titles a boleto configuration and helpers to store titles, receive or pay
 * them, and turn results into text. Documento stores the header but fills the list only in memory;
 * Lancar goes on to save that list, and Baixar then refers to a stored title by its header and
 * code. Linhas and Recusa reduce rows and refusals to strings that a test can compare.
 */
#pragma once
#include "../../../corebase/nfin/tests/nFinanceiroDeTeste.h"
#include "nFprEntidadeTitulo.h"

/// Office 1 issues boletos by configuration 1, whose last number was 41.
class Titulos : public Financeiro {
protected:
    static TDateTime Em(int dia, int mes, int ano = 2025) { return EncodeDate(ano, mes, dia); }

    void SetUp() override
    {
        Financeiro::SetUp();
        Executar("insert into EMPRESACFGBOLETO (CODIGOESCRIT, CODIGOEMPRESACFGBOLETO, CARTEIRA, CODIGOCONTABANC, NOSSONUMERO, "
                 "CONVENIOBANCO, ESPECIETITULO) values (1, 1, 17, 3, 41, '1234567', 1)");
    }

    /// A stored header, and its titles 1, 2 … in the list: entered on 2 January, due on the 10th of January, February …
    static void Documento(nFprEntidadeTitulo::TnListaTitulos &lista, nFprTipos::TTipoTitulo tipo, int cabecalho,
                          const std::vector<double> &valores, int pessoa = 7, int escritorio = 1)
    {
        // The word completes table and column names, such as FPRCONTAPAGARCAB and CODIGOPAGARCAB.
        const QString palavra = tipo == nFprTipos::ttPagar ? "PAGAR" : "RECEBER";
        InsertRegistro("FPRCONTA" + palavra + "CAB", "CODIGOESCRIT, CODIGO" + palavra + "CAB, CODIGOPESSOAFIN, DESCRTIPODOCCAB",
                       {escritorio, cabecalho, pessoa, "Fatura"});
        lista.Clear();
        lista.TipoDocumento = tipo;
        lista.CodigoEscrit = escritorio;
        lista.Cabecalho = cabecalho;
        lista.CodigoPessoaFin = pessoa;
        // The instalment number is also the month of the due date, so a list can take at most 12
        // amounts. It goes up in the line of the due date, after its other uses.
        for (int parcela = 1; const double valor : valores) {
            auto &titulo = lista.AddTitulo();
            titulo.CodigoEscrit = escritorio;
            titulo.Cabecalho = cabecalho;
            titulo.CodigoTitulo = titulo.Parcela = parcela;
            titulo.CodigoPessoaFin = pessoa;
            titulo.CodigoConta = tipo == nFprTipos::ttPagar ? Obra : Aluguel;
            titulo.DataLcto = Em(2, 1);
            titulo.DataVencto = Em(10, parcela++);
            titulo.Valor = titulo.Saldo = titulo.Nominal = valor;
        }
    }
    static void Lancar(nFprTipos::TTipoTitulo tipo, int cabecalho, const std::vector<double> &valores, int pessoa = 7, int escritorio = 1,
                       int configBoleto = 0)
    {
        nFprEntidadeTitulo::TnListaTitulos lista;
        Documento(lista, tipo, cabecalho, valores, pessoa, escritorio);
        lista.ConfigBoleto = configBoleto;
        lista.SalvarTitulos();
        // A failed ASSERT leaves only this helper; the calling test runs on.
        ASSERT_EQ(lista.Mensagem.toStdString(), "");
    }
    /// Receives so much of a title of office 1 or, below 0, pays it.
    void Baixar(int64_t cabecalho, int64_t titulo, double valor, TDateTime data = Em(10, 1)) const
    {
        nFprEntidadeTransacao::TTransacao transacao;
        Montar(transacao, valor > 0 ? Aluguel : Obra, valor);
        transacao.DataTransacao = data;
        // Ties the transaction to the title, so that the amount is written off from it. Both codes
        // are needed, since title codes repeat under different headers.
        transacao.Origem[0].Titulo = {.CodigoTitulo = QString::number(titulo), .CodigoCabecalho = QString::number(cabecalho)};
        transacao.Salvar();
        ASSERT_EQ(transacao.MensagemErro().toStdString(), "");
    }

    using Financeiro::Linhas;
    /// The same for columns of a dataset, joined by ";".
    static std::string Linhas(TnClientDataSet &dados, const QString &colunas)
    {
        QStringList linhas;
        dados.ForEach([&] {
            QStringList valores;
            for (const QString &coluna : colunas.split(u';')) {
                const Variant valor = dados[coluna].AsVariant();
                // Null becomes "-", so that it can't be mistaken for 0 or an empty text.
                valores << (valor.IsNull() ? "-" : valor.IsNumeric() ? NumeroParaTexto(valor.AsFloat()) : valor.AsString());
            }
            linhas << valores.join(u' ');
        });
        return linhas.join(u'|').toStdString();
    }
    /// The message without its details; empty when nothing was refused.
    static std::string Recusa(const std::function<void()> &acao)
    {
        // Only Exception is turned into text; anything else that is thrown passes on to the
        // caller. A message without the separator comes back whole.
        try {
            acao();
        } catch (const Exception &erro) {
            return erro.Message().section("\n\nDetalhes", 0, 0).toStdString();
        }
        return {};
    }
};
