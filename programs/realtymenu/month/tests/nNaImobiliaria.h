#pragma once
#include "nPessoaNoBalcao.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "realtymenuSMenu_U.h"
#include <set>

/// A person at the real-estate program, on a new database. Statements only look.
class NaImobiliaria : public PessoaNoBalcao<BancoDeTeste> {
protected:
    void SetUp() override
    {
        PessoaNoBalcao::SetUp();
        Selecao().LimparSelecao();
        Programa().Produto = 2;
        Programa().Modulo = npmnMob;
        AbrirPacotes({}); // what the menu opens is closed at the end
        realtymenuSMenu_U::TnMobSMenu menu;
        menu.FormCreate();
        menu.FormActivate();
    }

    /// Only fields that a person could change are filled in.
    static void Preencher(TnDMClientDataSet &cadastro, const TnValores &valores)
    {
        for (const auto &[nome, valor] : valores) {
            TField &campo = cadastro.Campo(nome);
            if (campo.AsVariant() == valor)
                continue;
            EXPECT_TRUE(campo.Definicao.Visible && cadastro.PodeAlterarEnabled(campo)) << qPrintable(cadastro.ClassName()) << '.' << nome;
            campo = valor;
        }
        cadastro.nClientDataSet.Post();
    }
    static void Incluir(TnDMClientDataSet &cadastro, const TnValores &valores)
    {
        cadastro.nClientDataSet.Append();
        Preencher(cadastro, valores);
    }
    static void Alterar(TnDMClientDataSet &cadastro, const TnValores &valores)
    {
        cadastro.nClientDataSet.Edit();
        Preencher(cadastro, valores);
    }
    TnDMClientDataSet &Novo(const QString &classe, const TnValores &valores)
    {
        auto &cadastro = Mostrar(classe);
        Incluir(cadastro, valores);
        return cadastro;
    }
    TnDMClientDataSet &Achar(const QString &classe, const QString &chave, int codigo)
    {
        auto &cadastro = Mostrar(classe);
        cadastro.nClientDataSet.Cancel();
        if (!cadastro.nClientDataSet.Locate(chave, codigo))
            throw Exception(QString("%1 has no row %2").arg(classe).arg(codigo));
        return cadastro;
    }
    void Excluir(const QString &classe, const QString &chave, std::initializer_list<int> codigos)
    {
        for (const int codigo : codigos)
            Achar(classe, chave, codigo).nClientDataSet.Delete();
    }
    static TnDMClientDataSet &Aba(TnDMClientDataSet &cadastro, const QString &classe)
    {
        for (int i = 0; i < cadastro.DetalheCount(); ++i)
            if (cadastro.GetDetalhes(i)->ClassName().compare(classe, Qt::CaseInsensitive) == 0)
                return *cadastro.GetDetalhes(i);
        throw Exception(cadastro.ClassName() + " has no tab " + classe);
    }
    /// Marks the first row, changes its cells and stores; answers what was said.
    std::string GravarPrimeira(TnDMPowerParamTab &processo, const TnValores &celulas = {})
    {
        Teclar(" ");
        processo.nClientDataSet.Edit();
        for (const auto &[coluna, valor] : celulas)
            processo.nClientDataSet[coluna] = valor;
        processo.nClientDataSet.Post();
        return Gravar();
    }
    std::string Gravar()
    {
        Tecla(Qt::Key_F4);
        return Dito();
    }
    /// Presses a key that asks before it acts.
    std::string Confirmar(Qt::Key tecla)
    {
        Dito();
        respostas->Fila = {"Sim"};
        Tecla(tecla);
        return Dito();
    }

    /// Runs a process that only shows, and answers columns of its grid.
    std::string Ver(const QString &classe, const TnValores &parametros, const QString &colunas)
    {
        auto &processo = Mostrar<TnDMPowerParamGrid>(classe);
        for (const auto &[nome, valor] : parametros)
            processo.Param(nome) = valor;
        Tecla(Qt::Key_F9);
        return Linhas(processo.nClientDataSet, colunas.split(u' ')).join(u'|').toStdString();
    }
    static std::string Linhas(const QString &sql) { return Linhas(*ExecutarSQL(sql)).join(u'|').toStdString(); }
    /// Each row as "1 10.5 -", with a dash for a missing value; of all columns unless some are named.
    static QStringList Linhas(TnClientDataSet &dados, QStringList colunas = {})
    {
        for (int i = 0, todas = colunas.isEmpty() ? dados.FieldCount() : 0; i < todas; ++i)
            colunas << dados.Fields(i).FieldName;
        QStringList linhas;
        dados.ForEach([&] {
            QStringList valores;
            for (const QString &coluna : colunas) {
                const Variant valor = dados[coluna].AsVariant();
                valores << (valor.IsNull()          ? "-"
                                : valor.IsNumeric() ? NumeroParaTexto(RoundValor(valor.AsFloat(), 6))
                                                    : valor.AsString().trimmed());
            }
            linhas << valores.join(u' ');
        });
        return linhas;
    }
    /// Every row of every table but logs and counters, each behind its table's name.
    static std::set<std::string> Conteudo()
    {
        // The last two are the dated history of a unit's status, and the numbers that receipts have had, so that none is given twice.
        static const QStringList fora{"LOGGERAL",      "LOGDESCR",  "LOGESTACAO",   "LOGOBJETO",         "LOGPARAM",
                                      "LOGPARAMVALOR", "NUMERADOR", "IMOVELSTATUS", "RECIBORECEBPARCELA"};
        static const QStringList tabelas =
            Linhas(*ExecutarSQL("select RDB$RELATION_NAME from RDB$RELATIONS where RDB$SYSTEM_FLAG = 0 and RDB$VIEW_BLR is null"));
        std::set<std::string> conteudo;
        for (const QString &tabela : tabelas)
            if (!fora.contains(tabela) && !Valor("select first 1 1 from " + tabela).IsNull())
                for (const QString &linha : Linhas(*ExecutarSQL("select * from " + tabela)))
                    conteudo.insert((tabela + ": " + linha).toStdString());
        return conteudo;
    }
    /// The rows that have come (+) and gone (-) since then.
    static std::string Rastro(const std::set<std::string> &antes)
    {
        const std::set<std::string> agora = Conteudo();
        std::string rastro;
        for (const auto &[sinal, estas, outras] : {std::tuple{"+ ", &agora, &antes}, {"- ", &antes, &agora}})
            for (const std::string &linha : *estas)
                if (!outras->contains(linha))
                    rastro += sinal + linha + '\n';
        return rastro;
    }
};
