/*
 * Helpers for the processes that move, merge or delete a row with its dependents, and the base
 * class on which such a process is built. The free functions ask for confirmation, put together
 * SQL, decide whether names or accounts belong together, and correct rows in the connected
 * database. TnDPComTabelas drives a plan of tables: Planejar fills it once, Filtrar sets its keys
 * from the parameters before a run, and ExecutarTabelas runs it, warns of rows that gave way and
 * reports the tables as written.
 */
#include "nZovManutencao.h"
#include "nDialogos.h"
#include "nObservadorTabelas.h"
#include "nPrograma.h"
#include "nSQLTexto.h"
#include "nTextoComCodigo.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilInclusao.h"
#include "nUtilPessoa_U.h"
#include "nUtilProduto_U.h"

namespace nZovManutencao {

bool Confirma(const QString &pergunta) { return nMessageDlg(pergunta, mtConfirmation, {"Sim", "Não"}, 1) == 0; }

bool ConfirmaDuasVezes(TnDMPowerParam &processo, const QString &pergunta, const QString &aviso, const QString &verbo)
{
    // The second dialog has its buttons the other way round: acceptance is index 0 in the first
    // and index 1 in the second. A refusal at the first question ends it without the second.
    const bool sim = nMessageDlg(pergunta, mtConfirmation, {"Sim " + verbo + (verbo == "excluir" ? " " : ""), "Não " + verbo}, 1) == 0
        && nMessageDlg("**** Muita atenção ****\r\n" + aviso, mtWarning, {"Cancelar", "Confirmar"}) == 1;
    if (!sim)
        processo.Msg(ntMsgAviso, OperacaoCancelada);
    return sim;
}

bool ConfirmaExclusaoDe(TnDMPowerParam &processo, const QString &dados, const QString &dono)
{
    return ConfirmaDuasVezes(
        processo, QString("%1Você excluirá %2. Esta operação é irreversível. Confirma??").arg(TemDados("", dono, "\r\n\r\n"), dados),
        TemDados("", dono, "\r\n")
            + "Esta operação é irreversível. Se não houver realmente mais necessidade destes dados EM TODOS OS MÓDULOS. Confirme!!!");
}

QString RotuloEmpresa(const TnClientDataSet &empresa)
{
    return QString("%1  %2: ")
        .arg(PreencherEsquerda(QString::number(empresa["CODIGOEMPRESA"].AsInteger()), 4), empresa["NOMEEMPRESA"].AsString());
}

std::unique_ptr<TnClientDataSet> LerEmpresas(const QString &lista)
{
    return ExecutarSQL(QString("select CODIGOEMPRESA, NOMEEMPRESA from EMPRESA %1 order by CODIGOEMPRESA")
                           .arg(TemDados("where ", FilterInterval("CODIGOEMPRESA", lista))));
}

QString FiltroPessoas(const TnDMPowerParam &processo)
{
    const QString estado = Trim(processo.Param("pSiglaEstado").AsString());
    return "0 = 0" + FiltroInclusion("TIPOINSCR", processo.Param("pTipoPessoa").AsString())
        + (estado.isEmpty() ? "" : " and SIGLAESTADO = " + ValorParaSQL(estado));
}

bool TemInscricao(const QString &inscricao) { return !LimparStrToInteger(inscricao).remove('0').isEmpty(); }

int64_t LimparContasSemPlano(TnDMConexao &conexao)
{
    // One account in the chart of one company of the group is enough to keep the row, be it the
    // customer's or the supplier's, even when the other account is in no chart.
    return conexao.ExecutarSQLDireto("delete from GRUPESSOACONTACTB where not exists (select 1 from PLANOESPEC t join CFGPLANOESPEC cpe "
                                     "on GRUPESSOACONTACTB.CODIGOGRUPESSOA = cpe.CODIGOGRUPESSOA AND cpe.CODIGOEMPRESA = t.CODIGOEMPRESA "
                                     "where (t.CONTACTB = GRUPESSOACONTACTB.CONTACTBCLI or t.CONTACTB = GRUPESSOACONTACTB.CONTACTBFOR))");
}

void ContarDescartadas(TnDMPowerParam &processo, const std::map<QString, int64_t> &descartadas)
{
    for (const auto &[tabela, quantas] : descartadas)
        processo.Msg(ntMsgAviso,
                     QString("%1: %2 registro(s) da origem já existia(m) no destino; ficaram os do destino.").arg(tabela).arg(quantas));
}

bool MesmoNome(const QString &um, const QString &outro)
{
    // Decomposition splits an accent from its letter, and the filter then drops it along with
    // spaces and punctuation: "Água e Luz" and "AGUA/E LUZ" both become AGUAELUZ.
    const auto soLetras = [](const QString &nome) {
        QString letras;
        for (const QChar letra : nome.normalized(QString::NormalizationForm_D))
            if (letra.isLetterOrNumber())
                letras += letra.toUpper();
        return letras;
    };
    const QString letras = soLetras(um);
    // A name without letters or digits, such as "--", reduces to nothing, so it is compared as
    // written; an empty one matches none.
    return letras.isEmpty() ? !um.isEmpty() && um == outro.trimmed() : letras == soLetras(outro);
}

void NaoMisturarLinhas(TnCopiarTabelas &tabelas, const QString &tabela)
{
    // With a key of three columns the first two decide on a collision, whatever number the line
    // has. The table must be in the plan by now, and its last key column must be the line's
    // number.
    const QStringList &chave = tabelas.Grafo().Chave(tabela);
    tabelas.ProcurarEntity(tabela)->ChaveDeColisao = chave.first(chave.size() - 1);
}

void NaoMisturarRateios(TnCopiarTabelas &tabelas)
{
    for (const char *tabela : {"RATCENTROCUSTO", "ATIVDIFERENCPLESPECRATEIO"})
        NaoMisturarLinhas(tabelas, tabela);
}

QStringList GruposDasPessoas(int64_t empresa)
{
    constexpr const char *daEmpresa = "CODIGOEMPRESA = :EMPRESA";
    const Variant usuais = PegarValorCampo("CFGPLANOESPEC", "CLASSIFCLIENTE, CLASSIFFORNEC", daEmpresa, {empresa});
    QStringList grupos{usuais[0].AsString(), usuais[1].AsString()};
    ParaCadaLinha(QString("select CLASSIFCONTA from CFGPLANOESPECPESSOA where ") + daEmpresa, {empresa},
                  [&](TnSQLPreparado &especial) { grupos << especial.Valor(0).AsString(); });
    // An unset classification would otherwise count as a group, and NosGrupos would put accounts
    // without a classification in it.
    grupos.removeAll(QString());
    return grupos;
}

bool NosGrupos(const QString &classificacao, const QStringList &grupos)
{
    return std::ranges::any_of(grupos,
                               [&](const QString &grupo) { return classificacao == grupo || classificacao.startsWith(grupo + u'.'); });
}

std::set<int64_t> ContasComOutroUso(const TnGrafoTabelas &grafo, int64_t empresa)
{
    constexpr const char *daEmpresa = "CODIGOEMPRESA = :EMPRESA", *doBanco = "BANCOCONTA";
    static const QStringList lugares{doBanco,        "TABELACTBFISLCTOCTB", "TABELACTBCTRLCTOCTB", "TABLCTOCTBPROGESPECDET",
                                     "PATTABELACTB", "PATTABELACTBLCTO"};
    // Built from the graph of the first call and kept from then on; later calls use these
    // relations whatever graph they pass, so every graph must describe the same database
    // structure.
    static const std::vector<TnRelacao> relacoes = [&grafo] {
        std::vector<TnRelacao> delas = grafo.Referencias("PLANOESPEC");
        std::erase_if(delas, [](const TnRelacao &relacao) { return !lugares.contains(relacao.Tabela); });
        return delas;
    }();
    // A posting table may also name the supplier of its bills, whose account lies with those of the others.
    const QStringList dasPessoas = GruposDasPessoas(empresa);

    std::set<int64_t> contas;
    for (const TnRelacao &relacao : relacoes) {
        QStringList pares;
        for (qsizetype i = 0; i < relacao.Colunas.size(); ++i)
            pares << QString("P.%1 = T.%2").arg(relacao.ColunasMestre[i], relacao.Colunas[i]);
        ParaCadaLinha(QString("select distinct P.CONTACTB, P.CLASSIFCONTA from %1 T join PLANOESPEC P on %2 where P.%3")
                          .arg(relacao.Tabela, pares.join(" and "), daEmpresa),
                      {empresa}, [&](TnSQLPreparado &conta) {
                          // A bank's account counts wherever it is classified; one named by a
                          // posting table counts only outside the groups of customers and
                          // suppliers.
                          if (relacao.Tabela == doBanco || !NosGrupos(conta.Valor(1).AsString(), dasPessoas))
                              contas.insert(conta.Valor(0).AsInteger());
                      });
    }
    return contas;
}

void SeguirContasNoFinanceiro(int64_t empresa, const std::map<int64_t, int64_t> &trocas)
{
    // A row without an office doesn't tell its company, so it is changed only if the offices all
    // belong to this one.
    const QString soDela = "exists (select 1 from ESCRITORIO where CODIGOEMPRESA = :EMPRESA) and "
                           "not exists (select 1 from ESCRITORIO where CODIGOEMPRESA <> :EMPRESA)",
                  doEscritorio =
                      "exists (select 1 from ESCRITORIO E where E.CODIGOESCRIT = FPRCONTA.CODIGOESCRITORIO and E.CODIGOEMPRESA = :EMPRESA)";
    // By way of negative codes: one account may get the old code of another.
    for (const auto &[de, para] : trocas) {
        // With 10 -> 20 and 20 -> 30, the first turns 10 into -20, which the second no longer
        // finds as 20; written directly, both would end at 30.
        if (de == para)
            continue;
        // Without a code of its own, an account of the letting side means the one with the same code.
        UpDateValorCampo(
            "FPRCONTA", "CONTACTB", -para,
            QString(
                "(CONTACTB = :DE or coalesce(CONTACTB, 0) = 0 and CODIGOCONTA = :DE) and (%1 or coalesce(CODIGOESCRITORIO, 0) = 0 and %2)")
                .arg(doEscritorio, soDela),
            {de, empresa});
        UpDateValorCampo("PESSOAGRUPO", "CONTACTB", -para, "CONTACTB = :DE and " + soDela, {de, empresa});
    }
    // The flip back takes every negative code in the two tables, whichever company it is of, so
    // negative values must have no other use there.
    for (const char *tabela : {"FPRCONTA", "PESSOAGRUPO"})
        ExecutarSQLDireto(QString("update %1 set CONTACTB = -CONTACTB where CONTACTB < 0").arg(tabela));
}

void SomarInventario(const TnClientDataSet &linha)
{
    TFieldsWhere onde;
    for (const char *coluna : {"CODIGOEMPRESA", "CODIGOESTAB", "DATAINVENT", "CODIGOPRODUTO"})
        onde.Add(coluna, linha[coluna].AsVariant());
    const auto gravada = ExecutarSQL("select * from LCTOINV where " + onde.Condicao, onde.Valores);
    const auto valor = [](const TnClientDataSet &estoque) { return estoque["QTDEESTOQUE"].AsFloat() * estoque["PRECOUNIT"].AsFloat(); };
    // The price has to be worked out before the quantities are added, as valor reads the stored
    // row. With 10 at 2.00 stored and 30 at 4.00 added, the quantity is 40 and the price (20 +
    // 120) / 40 = 3.50. A sum of 0 leaves the stored price; rounding keeps a tiny floating-point
    // remainder from passing as a quantity.
    const double quantidade = RoundValor((*gravada)["QTDEESTOQUE"].AsFloat() + linha["QTDEESTOQUE"].AsFloat(), 4);
    gravada->Edit();
    if (quantidade != 0)
        (*gravada)["PRECOUNIT"] = (valor(*gravada) + valor(linha)) / quantidade;
    for (const char *coluna : {"QTDEESTOQUE", "VALORICMS", "VALORPIS", "VALORCOFINS", "VALORIR"})
        (*gravada)[coluna] = (*gravada)[coluna].AsFloat() + linha[coluna].AsFloat();
    gravada->Post();
    GravarCDS(*gravada, "LCTOINV", "CODIGOEMPRESA;CODIGOESTAB;DATAINVENT;CODIGOPRODUTO");
}

void PessoasMudaram()
{
    nUtilPessoa_U::ControlePessoa().LimparControle();
    for (const char *classe : {"TnZovDCPessoa", "TnZovDMPessoa"})
        AtualizarDM(classe);
}

void ProdutosMudaram()
{
    nUtilProduto_U::ControleProduto().LimparDados();
    for (const char *classe : {"TnZovDCProduto", "TnZovDMProduto"})
        AtualizarDM(classe);
}

void TnDPComTabelas::DataModuleCreate()
{
    TnDMPowerParam::DataModuleCreate();
    MsgTreeExibir = true;
    // Asking for the plan here already makes it, so Planejar must not depend on the values of
    // parameters, except inside hooks that run later.
    if (EhUsoInterno() && !ModoTeste())
        GravarArquivo(Tabelas().AsDisplayText(), PegarDirTemp() + ClassName() + ".txt");
}

void TnDPComTabelas::DepoisConfigurar(TnFormulario &form)
{
    TnDMPowerParam::DepoisConfigurar(form);
    if (EhUsoInterno())
        form.CriarToolButton("Exportar", "Exportar (EhUsoInterno)", "Ctrl+E", [this] { Exportar(); }, "arquivo");
}

TnCopiarTabelas &TnDPComTabelas::Tabelas()
{
    if (!copiarTabelas)
        Planejar(copiarTabelas.emplace());
    return *copiarTabelas;
}

TnCopiarTabelas &TnDPComTabelas::Filtradas()
{
    // The plan outlives a run, so what the previous one left is cleared before the current
    // parameters are set.
    Tabelas().Clear();
    Filtrar(Tabelas());
    return Tabelas();
}

void TnDPComTabelas::ExecutarTabelas(bool soExcluir, bool manterOrigem)
{
    Progresso().SetEhCircular(true);
    Filtradas().Executar(soExcluir, manterOrigem);
    ContarDescartadas(*this, Tabelas().Descartadas());
    for (const TnCopiarTabelas::TnEntity &entity : Tabelas().Entities())
        AvisarTabelaGravada(entity.Tabela);
    // Tables with texts that hold the code of a planned table are reported as written too, even
    // though they are not in the plan; the set reports each of them once.
    std::set<QString> comTextos;
    for (const TnTextoComCodigo &texto : TextosComCodigo())
        if (Tabelas().ProcurarEntity(texto.Mestre) && !Tabelas().ProcurarEntity(texto.Tabela) && comTextos.insert(texto.Tabela).second)
            AvisarTabelaGravada(texto.Tabela);
}

void TnDPComTabelas::Exportar()
{
    const QString pasta = SelecionarDiretorio("Exportar");
    if (pasta.isEmpty())
        return;
    GravarArquivo(Filtradas().DisplayCount(true), pasta + "/_Count.txt");
    Tabelas().ExportarDados(pasta);
}

}
