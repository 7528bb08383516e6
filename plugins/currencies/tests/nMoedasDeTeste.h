#pragma once
#include "nCadastrosDeTeste.h"
#include "nDMClientDataSet.h"
#include "nDMPowerParamGrid.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nPessoaNoForm.h"
#include "nPrograma.h"
#include "nProjeto.h"
#include "nServidorDeTeste.h"
#include "nTransacao.h"
#include "nUtilDB.h"
#include <gmock/gmock.h>

/// One of the two products, and a server that answers for the central bank and the builders' union.
struct MoedasDeTeste : PessoaNoForm {
    static void SetUpTestSuite()
    {
        static QTemporaryDir pastas;
        qputenv("XDG_CONFIG_HOME", pastas.path().toUtf8());
    }
    void TearDown() override
    {
        form.reset();
        FixarRelogio({});
        PessoaNoForm::TearDown();
    }
    void Abrir(int produto)
    {
        Programa().Produto = produto;
        prefixo = produto ? "FPR" : "";
        AbrirPacotes({"realtydict", "currencies"});
        FixarRelogio(EncodeDate(2024, 12, 20));
        TnINI ini = CriarINIProduto();
        for (const char *servico : {"CambioBCB", "DadosAbertosBCB", "CUBJoinville"})
            ini.Gravar("Enderecos", servico, site.Endereco());
    }

    void Moeda(int codigo, int tipoCotacao, int tipo = 1, const Variant &bcb = {}, int casas = 2) const
    {
        InsertRegistro(prefixo + "MOEDA", "CODIGOMOEDA, NOMEMOEDA, TIPOCOTACAO, TIPOMOEDA, CODIGOBCB, NUMERODECIMAL",
                       {codigo, "Índice", tipoCotacao, tipo, bcb, casas});
    }
    void Cotacao(int moeda, TDateTime data, double compra, const Variant &venda = {}) const
    {
        InsertRegistro(prefixo + "COTACAO", "CODIGOMOEDA, DATACOTACAO, VALORCOTACAO, VALORCOTACAOVENDA", {moeda, data, compra, venda});
    }
    /// A cash movement on an account in that currency.
    static void Caixa(int moeda, TDateTime dia)
    {
        CriarEscritorio();
        InsertRegistro("FPRCONTA", "CODIGOCONTA, CODIGOMOEDA", {900 + moeda, moeda});
        InsertRegistro("FPRCAIXA", "CODIGOESCRIT, CODIGOCAIXA, CODIGOCONTA, DATACAIXA", {1, moeda, 900 + moeda, dia});
    }
    /// "01/02 5.1 5.2; …"
    std::string Cotacoes(int moeda) const
    {
        QStringList linhas;
        for (const auto c = ExecutarSQL("select * from " + prefixo + "COTACAO where CODIGOMOEDA = :M order by DATACOTACAO", {moeda});
             !c->Eof(); c->Next()) {
            linhas << FormatDateTime("dd/mm ", (*c)["DATACOTACAO"].AsDateTime()) + NumeroParaTexto((*c)["VALORCOTACAO"].AsFloat());
            if (const TField &venda = (*c)["VALORCOTACAOVENDA"]; !venda.IsNull())
                linhas.back() += ' ' + NumeroParaTexto(venda.AsFloat());
        }
        return linhas.join("; ").toStdString();
    }

    static TnDMClientDataSet &Cadastro(const char *classe)
    {
        auto &cadastro = dynamic_cast<TnDMClientDataSet &>(ExigirDM(classe));
        cadastro.nClientDataSetOpen();
        return cadastro;
    }
    /// The refusal; empty when the row was written.
    static std::string Gravar(TnClientDataSet &dados, const std::vector<std::pair<const char *, Variant>> &valores,
                              TnEdicao::TnLinha linha = TnEdicao::Nova)
    {
        try {
            TnEdicao edicao(dados, linha);
            for (const auto &[campo, valor] : valores)
                dados[campo] = valor;
            edicao.Post();
        } catch (const EnField &erro) {
            return (erro.Campo + ": " + erro.Message()).toStdString();
        }
        return {};
    }
    /// The union's page of 2024, from January on.
    void PaginaCub(const QStringList &valores)
    {
        const QStringList meses{"Janeiro", "Fevereiro", "Março"};
        QString pagina = "<h2 class=\"title_verde\">CUB SC 2006 | Ano 2024</h2>";
        for (qsizetype i = 0; i < valores.size(); ++i)
            pagina += QString("<td>%1</td><td>%2</td>").arg(meses[i], valores[i]);
        site.Respostas = {{200, pagina.toUtf8()}};
    }
    std::string Dito() const { return respostas.Perguntas.isEmpty() ? "" : respostas.Perguntas.back().toStdString(); }

    char nome[6] = "teste", *argumentos[2] = {nome, nullptr};
    int quantos = 1;
    TnAplicacao programa{quantos, argumentos};
    TnServidorDeTeste site{TnServidorDeTeste::Https};
    TnRespostas respostas;
    QString prefixo;
    std::unique_ptr<TnFrmVisual> form;
};
