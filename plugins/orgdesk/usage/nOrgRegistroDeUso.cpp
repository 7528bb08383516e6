// What is recorded of the work while it goes on: its time and its printed pages.
#include "nArquivosRelatorio.h"
#include "nDialogos.h"
#include "nGerenteTempo.h"
#include "nImpressao.h"
#include "nLogDebug.h"
#include "nOrgDPControlesTempoImpressao_U.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nOrgDPControlesTempoImpressao_U {
namespace {

// Used only through DoModulo, which asks the table each time, so their maps stay empty.
const TnAtribuicoes Atividades{"ATIVIDADEOBJETO", "CODIGOATIVIDADE"}, Formularios{"TIPOFORMULARIOOBJETO", "CODIGOTIPOFORM"};

/// Beside the user's transaction, which neither sees it nor takes it back.
void GravarAParte(const QString &contexto, const std::function<void(TnDMConexao &)> &gravar)
{
    try {
        TnDMConexao conexao;
        conexao.Conectar(nDMConexao.Config());
        // When gravar throws, Commit is not reached. The exception goes on to the caller with the
        // context put before its message.
        TnTransacao transacao(conexao);
        gravar(conexao);
        transacao.Commit();
    } catch (Exception &erro) {
        erro.SetMessage(contexto + "\r\n\r\n" + erro.Message());
        throw;
    }
}

/// Answers what went wrong; empty when the seconds are stored.
QString SomarTempo(TnDMConexao &conexao, const TnGerenteTempo::TnTempoUso &uso, int64_t segundos)
{
    constexpr int Tentativas = 6;
    // The order serves both statements below: the update's named parameters and the insert's
    // question marks follow the same sequence. Change it in all three places or in none.
    const VariantList valores{segundos, uso.Empresa, Date(), nDMConexao.CodigoUsuario, uso.Atividade};
    QString erroAlteracao, erroInsercao;
    const auto alterar = [&] {
        // Only a database error leads to another try, six in all, and the last message is kept. An
        // update that runs but finds no row answers false at once, and the insert follows.
        for (int vez = 0; vez < Tentativas; ++vez)
            try {
                return conexao.ExecutarSQLDireto(
                           "update TEMPOUSO set TEMPOUSO = TEMPOUSO + :TEMPOUSO where CODIGOEMPRESA = :CODIGOEMPRESA and DATAUSO = :DATAUSO "
                           "and CODIGOUSUARIO = :CODIGOUSUARIO and CODIGOATIVIDADE = :CODIGOATIVIDADE and ORIGEMDADO in (1,4)",
                           valores)
                    > 0;
            } catch (const EDatabaseError &erro) {
                erroAlteracao = erro.Message();
            }
        return false;
    };
    if (alterar())
        return {};
    try {
        conexao.ExecutarSQLDireto("insert into TEMPOUSO (TEMPOUSO, CODIGOEMPRESA, DATAUSO, CODIGOUSUARIO, CODIGOATIVIDADE, ORIGEMDADO) "
                                  "values (?, ?, ?, ?, ?, 1)",
                                  valores);
        return {};
    } catch (const EDatabaseError &erro) {
        erroInsercao = erro.Message();
    }
    if (alterar()) // another station has made the row
        return {};
    return QString("Código empresa: %1\r\nCódigo atividade: %2\r\n").arg(uso.Empresa).arg(uso.Atividade)
        + TemDados("Erro na alteração: ", erroAlteracao, "\r\n") + TemDados("Erro na inserção: ", erroInsercao, "\r\n");
}

// Judges by the names of port and printer, in lower case so that "FILE:" and "file:" are the same.
// A printer called "Meu PDF" is not paper, whatever its port.
bool NoPapel(const TnImpressao &impressao)
{
    const QString porta = impressao.Porta.toLower(), impressora = impressao.NomeImpressora.toLower();
    return porta != "file:" && porta != "xpsport:" && !porta.contains("pdf") && !impressora.contains("pdf")
        && !impressora.contains("document writer");
}

int64_t TipoDoFormulario(const TnRelatorio &relatorio, bool ehModoCaracter)
{
    // Later sources win over earlier ones: 1 to begin with, then the report's own type, then the
    // type assigned to its menu object. A report that says "3" with 5 assigned gives 5. Text that
    // is no number is looked up as a description, and raises when there is none.
    int64_t tipo = 1;
    if (!relatorio.TipoFormulario.isEmpty() && !TryStrToInt(relatorio.TipoFormulario, tipo))
        tipo = GetTipoRelatorio(relatorio.TipoFormulario);
    if (relatorio.Modulo)
        tipo = Formularios.DoModulo(*relatorio.Modulo).value_or(tipo);
    // Character mode changes only type 1, which becomes 2, even when that 1 was assigned; other
    // types stay.
    return ehModoCaracter && tipo == 1 ? 2 : tipo;
}

/// A module that answers with an activity of its own keeps that one.
int AtividadeDoRelatorio(TnDM *modulo)
{
    if (!modulo)
        return 0;
    // The activity is read back from the module below and not taken from the assignment, since the
    // module has the last word. Without an assignment it is given its own current value.
    modulo->SetAtividade(int(Atividades.DoModulo(*modulo).value_or(modulo->GetAtividade())));
    return modulo->GetAtividade();
}

constexpr const char *ProblemaNoLog = "Problema na gravação do log de impressão";

int64_t EmpresaDasPaginas(const QString &texto)
{
    int64_t empresa = 0;
    // An empty text means company 0 without any message; a text that is no number is reported and
    // also gives 0.
    if (texto.isEmpty() || TryStrToInt(texto, empresa))
        return empresa;
    nShowMessage(QString("%1\r\nCódigo da empresa \"%2\" inválido.\r\nO valor não é um numérico, será gravado com código de empresa \"0\".")
                     .arg(ProblemaNoLog, texto));
    return 0;
}

// The query has to give the code first and the description second: the window takes the code back
// out of the line by cutting at the separator.
QStringList Listar(const char *sql)
{
    QStringList linhas;
    for (const auto lidas = ExecutarSQL(sql); !lidas->Eof(); lidas->Next())
        linhas << lidas->Fields(0).AsString() + SeparadorChave + lidas->Fields(1).AsString();
    return linhas;
}

// Turns a lookup that found nothing into an error with the given text, so that a null does not
// pass on as a code.
int64_t Exigir(const Variant &codigo, const QString &falta)
{
    if (codigo.IsNull())
        throw Exception(falta);
    return codigo.AsInteger();
}

}

void GravarTempoUso(TnGerenteTempo &gerente)
{
    // Entries that round to zero are not stored and keep their milliseconds for a later call: 400
    // ms waits, while 1600 ms is stored as 2 seconds.
    const auto segundos = [&](int i) { return Round(double(gerente.GetTempos(i).Milissegundos) / 1000); };
    std::vector<int> contados;
    for (int i = 0; i < gerente.GetTempoCount(); ++i)
        if (segundos(i) > 0)
            contados.push_back(i);
    // With nothing to store, no second connection is opened.
    if (contados.empty())
        return;
    QString erros;
    // SomarTempo answers with a text where the database refuses an entry, so the other entries are
    // still tried. The texts are shown together once the connection is done with.
    GravarAParte("Atualizando Tempo de Uso.", [&](TnDMConexao &conexao) {
        for (const int i : contados)
            Add(erros, SomarTempo(conexao, gerente.GetTempos(i), segundos(i)), "\r\n");
    });
    for (const int i : contados) // only now: a rollback must not lose them
        gerente.GetTempos(i).Milissegundos = 0;
    if (!erros.isEmpty())
        nShowMessage("Problema na atualização do tempo de uso.\r\n" + erros);
}

void DoPegarAtividade(const TnDM &modulo, int64_t &atividade)
{
    try {
        // Without an assignment, or after an error, the caller keeps the activity that it passed
        // in.
        atividade = Atividades.DoModulo(modulo).value_or(atividade);
    } catch (const Exception &erro) {
        LogDebug(erro.Message()); // it is asked every second: a lost connection is for the person's own work to tell
    }
}

void npqDBXDataModelAfterPrint(const TnImpressao &impressao, bool ehModoCaracter)
{
    if (!NoPapel(impressao))
        return;
    const TnRelatorio &relatorio = impressao.Report;
    const TnDM *modulo = relatorio.Modulo;
    const QString descricao = (modulo && modulo->Action ? modulo->Action->Caption : relatorio.Titulo).left(50);
    // This name is part of what identifies a row, so a report without a name is told apart by its
    // description.
    const QString nome = (relatorio.Nome.isEmpty() ? descricao : ExtrairPart(relatorio.Nome).Nome.mid(3)).left(100);
    std::vector<std::pair<int64_t, int>> paginas;
    // Counts at least one page and multiplies by the copies: 3 pages in 2 copies give 6, and 0
    // pages in 2 copies give 2. The company is read here, before the connection opens, so that its
    // message does not hold a transaction while it waits for the user.
    for (const auto &[empresa, quantas] : impressao.ResumoPaginas)
        paginas.emplace_back(EmpresaDasPaginas(empresa), std::max(quantas, 1) * impressao.Quant);

    GravarAParte(ProblemaNoLog, [&](TnDMConexao &conexao) {
        // Looked up inside the call, so that an unknown form type is also reported with the
        // context; no row has been written by then.
        const int64_t tipo = TipoDoFormulario(relatorio, ehModoCaracter), atividade = AtividadeDoRelatorio(relatorio.Modulo);
        for (const auto &[empresa, quantas] : paginas) {
            // The order is that of the update below: two numbers to add, then the five values that
            // find the row. The insert takes the same seven and then description and activity,
            // which the update leaves as first stored.
            const VariantList soma{quantas, impressao.Quant, Date(), empresa, nDMConexao.CodigoUsuario, nome, tipo};
            VariantList linha = soma;
            linha.insert(linha.end(), {descricao, atividade});
            try {
                InsertRegistro("IMPRESSAORELAT",
                               "QTDEPAGINA, NUMEROVEZIMPRESSO, DATAIMPRESSAO, CODIGOEMPRESA, CODIGOUSUARIO, NOMERELAT, CODIGOTIPOFORM, "
                               "DESCRRELAT, CODIGOATIVIDADE",
                               linha, conexao);
            } catch (const EDatabaseError &erro) {
                // A key violation means that the row is already there, and the counts are added to
                // it. Another error leaves the function before the commit, so none of the
                // companies of this print is recorded.
                if (ErroBanco(erro) != neKeyViolation)
                    throw;
                conexao.ExecutarSQLDireto(
                    "update IMPRESSAORELAT set QTDEPAGINA = QTDEPAGINA + ?, NUMEROVEZIMPRESSO = NUMEROVEZIMPRESSO + ? where "
                    "DATAIMPRESSAO = ? and CODIGOEMPRESA = ? and CODIGOUSUARIO = ? and NOMERELAT = ? and CODIGOTIPOFORM = ?",
                    soma);
            }
        }
    });
}

QStringList npqDBXDataModelGetTipoRelatorio() { return Listar("select CODIGOTIPOFORM, DESCRTIPOFORM from TIPOFORMULARIO order by 2"); }
QStringList npqDBXDataModelGetAtividade() { return Listar("select CODIGOATIVIDADE, DESCRATIVIDADE from ATIVIDADE order by 2"); }

int64_t GetTipoRelatorio(const QString &ANome)
{
    // Expects the description alone, not a line of the list above with its code in front.
    return Exigir(PegarValorCampo("TIPOFORMULARIO", "CODIGOTIPOFORM", "DESCRTIPOFORM = :NOME", {ANome}),
                  "Tipo de formulário não encontrado: " + ANome);
}

int64_t GetAtividadeStr(const QString &ANome)
{
    return Exigir(PegarValorCampo("ATIVIDADE", "CODIGOATIVIDADE", "DESCRATIVIDADE = :NOME", {ANome}), "Atividade não encontrada: " + ANome);
}

}
