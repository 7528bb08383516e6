/*
 * Writes an attendance and those linked to it by transfers as one plain text, a header and a
 * conversation for each. Executar settles the rights and the connection, checks that the reader
 * may see the number, and joins what Cabecalho and Conversa return. The header is driven by a
 * table of lines that yields both the query and its printing. The form only displays the text: it
 * hangs itself on AoLer and is told after each run. The RedMine buttons work with the typed number
 * and with the issue number that the header of the last run left in idRedMine.
 */
#include "nVKDDPLeituraAtendimento_U.h"
#include "nCatListas.h"
#include "nCripto.h"
#include "nDMPersonalizacao.h"
#include "nDireitoUsuario.h"
#include "nFrmOferecido.h"
#include "nFrmPowerParam.h"
#include "nPainelCampos.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nVKDIntegracoes.h"
#include "nVKDMensagens.h"
#include "nVKDSFuncoes_U.h"
#include <QPlainTextEdit>
#include <QSplitter>

using namespace nCatSfuncoes_U;
using namespace nVKDIntegracoes;
using namespace nVKDMensagens;
using namespace nVKDSFuncoes_U;

namespace nVKDDPLeituraAtendimento_U {
namespace {

TnDMConexao &GetConexao() { return NaCentral() ? nSQLConnectionNew() : nDMConexao; }

QString DescricaoStatus(const QString &letra)
{
    const QString descricao = GetDescricaoStatusAtendimento(letra);
    return descricao.isEmpty() ? "Desconhecido" : descricao;
}

// The letters aren't the initials of the names: E is Regular, S is Bom and B is Ótimo. An unknown
// or empty letter gives "Desconhecido".
QString DescricaoSatisfacao(const QString &letra)
{
    static const QHash<QString, QString> nomes{{"R", "Ruim"},  {"E", "Regular"},       {"S", "Bom"},        {"M", "Muito Bom"},
                                               {"B", "Ótimo"}, {"C", "Concluído Adm"}, {"T", "Transferido"}};
    return nomes.value(letra, "Desconhecido");
}

// Sempre appears in each header, NoPrimeiro just in that of the first attendance, and ComDireito
// where the user holds the right to see the satisfaction.
enum TnQuando { Sempre, NoPrimeiro, ComDireito };

/// A line of the header: the value of its first column, then those of the others that have one.
struct TnLinhaCabecalho {
    const char *Rotulo;
    TnQuando Quando;
    QStringList Colunas;
    // Receives the raw value of the first column, and its answer is added at the end of the line.
    QString (*Descricao)(const QString &) = nullptr;
};
// Named because Cabecalho looks these two columns up again, one to decipher it and one to keep it.
// They stand above the table since it copies them while it is being built.
const QString RazaoSocial = "C.RAZAOSOCIALCLIENTE", IdRedMine = "A.IDREDMINE";
// The order here is the order in the text. Columns of C, RC, S and UC come from joins that only
// the first attendance gets, so a line using them has to be NoPrimeiro; under another condition
// the query for a linked attendance would fail on an unknown alias.
const TnLinhaCabecalho Linhas[] = {
    {"Numero", Sempre, {"A.NUMEROATENDIMENTO"}},
    {"Data", Sempre, {"A.DATAHORASOLICITATENDIM"}},
    {"Usuario Cliente", NoPrimeiro, {"UC.CODIGOUSUARIO", "UC.NOMEUSUARIO", "UC.NOMEUSUARIOCOMPL"}},
    {"Cliente", NoPrimeiro, {"A.CODIGOCLIENTE", RazaoSocial}},
    {"Revenda Cliente", NoPrimeiro, {"C.CODIGOREVENDA", "RC.NOMEREVENDA"}},
    {"Atendente", Sempre, {"A.CODIGOUSUARIOATENDENTE", "UA.NOMEUSUARIO", "UA.NOMEUSUARIOCOMPL"}},
    {"Revenda Atendimento", Sempre, {"A.CODIGOREVENDA", "RA.NOMEREVENDA"}},
    {"Servico", NoPrimeiro, {"A.CODIGOSERVICOMODULO", "S.TIPOSERVICOMODULO", "S.CLASSIFSERVICOMODULO", "S.DESCRSERVICOMODULO"}},
    {"Tipo", NoPrimeiro, {"A.TIPOATENDIMENTO"}, GetDescricaoTipoAtendimento},
    {"#RedMine", NoPrimeiro, {IdRedMine}},
    {"Data RedMine", NoPrimeiro, {"A.DATAHORAREDMINE"}},
    {"Status", Sempre, {"A.STATUSATENDIMENTO"}, DescricaoStatus},
    {"Tranferido de", Sempre, {"A.NUMEROATENDIMENTOTRANSF"}},
    {"Satisfacao", ComDireito, {"A.SATISFACAOATENDIMENTO"}, DescricaoSatisfacao},
    {"Satisf Comentario", ComDireito, {"A.SATISFCOMENTATENDIMENTO"}},
};
// Left joins throughout, so an attendance without an attendant or reseller still yields its row.
const QString Tabelas = "ATENDIMENTO A left join PERREVENDA RA on RA.CODIGOREVENDA = A.CODIGOREVENDA "
                        "left join USUARIO UA on UA.CODIGOUSUARIO = A.CODIGOUSUARIOATENDENTE";
const QString TabelasDoPrimeiro = " left join CLIENTE C on C.CODIGOCLIENTE = A.CODIGOCLIENTE "
                                  "left join PERREVENDA RC on RC.CODIGOREVENDA = C.CODIGOREVENDA "
                                  "left join SERVICOMODULO S on S.CODIGOSERVICOMODULO = A.CODIGOSERVICOMODULO "
                                  "left join USUARIO UC on UC.CODIGOUSUARIO = A.CODIGOUSUARIOCLIENTE";

class TnVKDFPLeituraAtendimento : public TnFrmPowerParam {
public:
    // The cast holds as long as the form is offered for this module's class alone. The editor
    // starts with the module's present text, in case a run came before the form.
    explicit TnVKDFPLeituraAtendimento(TnDM &modulo) : TnFrmPowerParam(modulo), leitura(static_cast<TnVKDDPLeituraAtendimento &>(modulo))
    {
        auto *editor = new QPlainTextEdit(leitura.Texto);
        editor->setObjectName("SynEdit");
        editor->setReadOnly(true);
        editor->setTabChangesFocus(true);
        auto *divisao = findChild<QSplitter *>();
        divisao->addWidget(editor);
        // The editor, at index 1, takes the extra height when the window grows, while the
        // parameters start at about the height they need.
        divisao->setStretchFactor(1, 1);
        divisao->setSizes({Parametros().sizeHint().height() + 30, 2000});
        leitura.AoLer = [this, editor] { editor->setPlainText(leitura.Texto); };
    }
    // The callback holds pointers to this form and its editor; a module that outlives the form
    // must not call it any more.
    ~TnVKDFPLeituraAtendimento() override { leitura.AoLer = nullptr; }

private:
    TnVKDDPLeituraAtendimento &leitura;
};
const TnFrmOferecido<TnVKDFPLeituraAtendimento> oferta("TnVKDFPLeituraAtendimento");

}

void TnVKDDPLeituraAtendimento::DepoisConfigurar(TnFormulario &form)
{
    // The number is validated and read at each press, not when the button is made. The action is
    // copied into the inner lambda, as the button keeps it long after this method has returned.
    // Whether a button is enabled is settled once, here.
    const auto botao = [&](const QString &caption, const QString &tecla, std::function<void(int64_t)> acao) {
        const auto executar = [this, acao] {
            ValidarDado();
            acao(Param("pNUMATENDIMENTO").AsInteger());
        };
        form.CriarToolButton(caption, caption, tecla, executar).SetEnabled(TnVKDRedMine::Habilitado());
    };
    // The text is read anew after the page has been opened.
    botao("Sincronizar com RedMine", "Ctrl+R", [this](int64_t numero) {
        TnVKDRedMine::Enviar(numero);
        Executar();
    });
    // Takes the issue number of the last run; it is 0 before the first one, and
    // AtualizarPerfilCliente refuses that with a message.
    botao("Atualizar perfil cliente com RedMine", {}, [this](int64_t numero) { TnVKDRedMine::AtualizarPerfilCliente(numero, idRedMine); });
}

void TnVKDDPLeituraAtendimento::Executar()
{
    // The right arrives as text and has to be exactly "8"; any other value hides the satisfaction
    // lines and the search lines.
    comSatisfacao = DireitoUsuario().PegarDireito("dirSatisfAtend") == "8";
    // Cleared first, so that a run that ends in an exception doesn't leave the issue of an earlier
    // attendance behind.
    idRedMine = 0;
    TnDMConexao &conexao = GetConexao();
    const Variant numero = Param("pNUMATENDIMENTO").Campo.AsVariant();
    // At the central a customer's program may read just the attendances under its own customer
    // code. The message says "not found" for a foreign number too, so it doesn't tell whether that
    // number exists.
    if (NaCentral() && PegarModuloAtual() != npmnCat // an office reads its own
        && !PegarTemRegistro("ATENDIMENTO", "NUMEROATENDIMENTO = :NUMERO and CODIGOCLIENTE = :CLIENTE",
                             {numero, nDMPersonalizacao.GetPersoCodigo()}, conexao))
        throw EnParam("pNUMATENDIMENTO", QString("O atendimento %1 não foi encontrado entre os seus.").arg(numero.AsString()));
    QString texto;
    // The empty text marks the first round, which gets the complete header. Each round adds at
    // least the closing line breaks, so later ones get the short header even if the first
    // attendance had no row.
    for (const int64_t numero : PegarAtendimentoLigados(Param("pNUMATENDIMENTO").AsInteger(), conexao))
        texto += Cabecalho(conexao, numero, texto.isEmpty()) + Conversa(conexao, numero) + "\r\n\r\n";
    // Assigned at the end, so an exception on the way leaves the previous text whole.
    Texto = texto;
    if (AoLer)
        AoLer();
}

QString TnVKDDPLeituraAtendimento::Cabecalho(TnDMConexao &conexao, int64_t numero, bool completo)
{
    // Used for building the query and again for printing; both must pick the same lines, or a
    // column would be looked up that was never fetched.
    const auto mostrada = [&](const TnLinhaCabecalho &linha) {
        return linha.Quando == Sempre || (linha.Quando == NoPrimeiro ? completo : comSatisfacao);
    };
    QStringList colunas;
    for (const TnLinhaCabecalho &linha : Linhas)
        if (mostrada(linha))
            colunas << linha.Colunas;
    const Variant valores = PegarValorCampo(completo ? Tabelas + TabelasDoPrimeiro : Tabelas, colunas.join(", "),
                                            "A.NUMEROATENDIMENTO = :pNUMEROATENDIMENTO", {numero}, conexao);
    if (valores.IsNull())
        return {};
    // Finds a value by the position of its column in the query, so the table can be rearranged
    // freely. The company name is stored enciphered and is deciphered here.
    const auto valor = [&](const QString &coluna) {
        const QString texto = valores[size_t(colunas.indexOf(coluna))].AsString();
        return coluna == RazaoSocial ? DeCripto(texto) : texto;
    };
    // The column is fetched for the complete header alone. An empty value converts to 0, meaning
    // no issue yet.
    if (completo)
        idRedMine = valor(IdRedMine).toLongLong();

    QString cabecalho;
    for (const TnLinhaCabecalho &linha : Linhas) {
        if (!mostrada(linha))
            continue;
        const QString primeiro = valor(linha.Colunas.first());
        // The brackets matter: they make a QString out of the right side first, as two plain
        // character pointers can't be added.
        cabecalho += linha.Rotulo + (": " + primeiro);
        for (const QString &coluna : linha.Colunas.mid(1))
            cabecalho += TemDados(" - ", valor(coluna));
        // With the letter B the line reads "Satisfacao: B - Ótimo"; with no letter the description
        // is still added, as "Desconhecido".
        cabecalho += (linha.Descricao ? " - " + linha.Descricao(primeiro) : QString()) + "\r\n";
    }
    return cabecalho;
}

// Puts together messages that were stored in several items. Parts wait in pendentes, one entry per
// side, until Interpretar reports the end of the message: "Bom " followed by "dia" and the closing
// mark becomes one line.
QString TnVKDDPLeituraAtendimento::Conversa(TnDMConexao &conexao, int64_t numero) const
{
    QStringList linhas;
    const auto escrever = [&](const TnItemAtendimento &item, const QString &texto) {
        linhas << LinhaDoHistorico(item.Origem == Cliente ? "cli" : "new", item.DataHora, texto);
    };
    std::map<TnEstilo, TnItemAtendimento> pendentes; // the two sides may write at the same moment
    for (const TnItemAtendimento &item : PegarItens(conexao, numero)) {
        QString sozinho;
        TnItemAtendimento &pendente = pendentes[item.Origem];
        pendente.Origem = item.Origem;
        // Overwritten by each item, so a message left unfinished carries the time of the side's
        // last item.
        pendente.DataHora = item.DataHora;
        // A control item gets a text of its own, so that it can appear between the parts of a
        // message without being mixed into it.
        QString &acumulado = item.Texto.startsWith(Controle) ? sozinho : pendente.Texto;
        const int codigo = Interpretar(item.Texto, acumulado);
        if (codigo < 0)
            continue;
        // Search lines are left out without the right, but still cleared below like the rest.
        if (codigo != LinhaDePesquisa || comSatisfacao)
            escrever(item, acumulado);
        acumulado.clear();
    }
    // Messages whose closing mark never came are written at the end rather than lost.
    for (const auto &[origem, pendente] : pendentes)
        if (!pendente.Texto.isEmpty())
            escrever(pendente, pendente.Texto);
    return linhas.join("\r\n");
}

}
