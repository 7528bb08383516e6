/*
 * Reads the stored items of an attendance and turns them into history lines. An item is either a
 * part of a message, which ends with Marca, or a command, which starts with Controle followed by a
 * letter. TnLeitorAtendimento serves a running chat: it remembers the last number read of each
 * side and follows transfers. Interpretar serves readers of a whole record and keeps no state of
 * its own.
 */
#include "nVKDMensagens.h"
#include "nDateUtil.h"
#include "nVKDSFuncoes_U.h"
#include <set>

namespace nVKDMensagens {

// Sistema as origin asks for both sides in order of time, and depoisDe is then ignored. Any other
// origin gives that side's items numbered above depoisDe.
std::vector<TnItemAtendimento> PegarItens(TnDMConexao &conexao, int64_t atendimento, TnEstilo origem, int64_t depoisDe)
{
    const QString todos = "select ORIGEMITEMATENDIMENTO, SEQITEMATENDIMENTO, DATAHORAMENSAGEM, TEXTOMENSAGEM from ATENDIMENTOITEM "
                          "where NUMEROATENDIMENTO = :pNUMEROATENDIMENTO ";
    const bool umLado = origem != Sistema;
    TnSQLPreparado consulta =
        conexao.Preparar(todos
                         + (umLado ? "and ORIGEMITEMATENDIMENTO = :pORIGEM and SEQITEMATENDIMENTO > :pSEQ order by SEQITEMATENDIMENTO"
                                   : "order by DATAHORAMENSAGEM, SEQITEMATENDIMENTO, ORIGEMITEMATENDIMENTO"));
    // The values are bound by position and must match the condition chosen above: three for one
    // side, one for both.
    consulta.Params(umLado ? VariantList{atendimento, origem, depoisDe} : VariantList{atendimento}).Abrir();
    std::vector<TnItemAtendimento> itens;
    while (consulta.Buscar())
        itens.push_back({consulta.Valor(0).AsString() == "1" ? Cliente : Suporte, consulta.Valor(1).AsInteger(),
                         consulta.Valor(2).AsDateTime(), consulta.Valor(3).AsString()});
    return itens;
}

QString MensagemDigitada(QString texto)
{
    // Blanks out Controle wherever a piece of LarguraLinha characters would begin, position 0
    // included, since an item that starts with it is read as a command. Elsewhere in the text it
    // may stay.
    for (qsizetype i = 0; i < texto.size(); i += LarguraLinha)
        if (texto[i] == Controle)
            texto[i] = u' ';
    return texto + Marca;
}

QString LinhaDoHistorico(const QString &nome, TDateTime quando, const QString &texto)
{
    // In these format letters mm is the month and nn the minutes.
    return nome + " (" + FormatDateTime("dd/mm hh:nn", quando) + "): " + texto;
}

TnLeitorAtendimento::TnResultado TnLeitorAtendimento::InterpretarMensagem(const TnItemAtendimento &item, const TnSaida &saida)
{
    // Normal leaves the item to the caller as message text, Pular means it was dealt with here,
    // and Parar that the attendance was closed or transferred.
    if (!item.Texto.startsWith(Controle))
        return Normal;
    const QString letra = item.Texto.mid(1, 1), argumento = item.Texto.mid(2);
    int64_t destino = 0;
    if (letra == "C") {
        FFECHADO = true;
        // "T345" moves the reader on to attendance 345. "T0" or a T without a number fails this
        // test, matches no letter below and is skipped.
        saida(LinhaDoHistorico({}, item.DataHora, "*******   concluído  *******"), Sistema);
    } else if (letra == "T" && TryStrToInt(argumento.trimmed(), destino) && destino > 0) {
        FNUMEROATENDIMENTO = destino;
        saida(QString("Transferido para Atendimento: %1").arg(destino), Sistema);
    } else {
        if (letra == "E")
            saida(
                LinhaDoHistorico(item.Origem == Cliente ? FNomeCliente : FNomeDistribuidor, item.DataHora, "Arquivo: file://" + argumento),
                item.Origem);
        if (letra == "I") {
            FPegarInfos = true;
            saida(LinhaDoHistorico({}, item.DataHora, "Informações sobre o estação enviada."), Sistema);
        }
        // Affects the support messages written from here on, not earlier ones.
        if (letra == "U")
            FNomeDistribuidor = argumento;
        return Pular;
    }
    // The numbers count within one attendance, so those of the old one must not hide the first
    // items of the next.
    FSEQITEMATENDIMENTO = FSEQITEMATENDIMENTONew = 0;
    return Parar;
}

// Joins the parts of each side's messages and writes them out. The result tells whether a real
// message was among the items; commands alone give false.
bool TnLeitorAtendimento::Juntar(const std::vector<TnItemAtendimento> &itens, const TnSaida &saida)
{
    bool contando = true, falou = false;
    std::map<TnEstilo, TnItemAtendimento> pendentes; // the two sides may write at the same moment
    const auto escrever = [&](TnItemAtendimento &mensagem) {
        const QString &nome = mensagem.Origem == Cliente ? FNomeCliente : FNomeDistribuidor;
        // The exchange empties the waiting text, so the side's next message starts afresh and the
        // last loop doesn't write this one twice.
        saida(LinhaDoHistorico(nome, mensagem.DataHora, std::exchange(mensagem.Texto, {})), mensagem.Origem);
        falou = true;
    };
    for (const TnItemAtendimento &item : itens) {
        const TnResultado resultado = InterpretarMensagem(item, saida);
        // From the closing or transferring item on, the counters stay at the 0 just set. Otherwise
        // that item's own number, say 6, would make the reader skip items 1 to 6 of the new
        // attendance.
        contando = contando && resultado != Parar;
        // By its own number, not by counting: a writer that had to try again leaves gaps.
        if (int64_t &ultimo = item.Origem == Cliente ? FSEQITEMATENDIMENTO : FSEQITEMATENDIMENTONew; contando)
            ultimo = std::max(ultimo, item.Seq);
        if (resultado != Normal)
            continue;
        TnItemAtendimento &mensagem = pendentes[item.Origem];
        // The right side is built from the old text before it is assigned, so earlier parts are
        // kept while number and time become those of the latest part.
        mensagem = {item.Origem, item.Seq, item.DataHora, mensagem.Texto + item.Texto};
        if (item.Texto.endsWith(Marca)) {
            mensagem.Texto.chop(1);
            escrever(mensagem);
        }
    }
    // A message still without its Marca at the end of the items is written as it stands.
    for (auto &[origem, mensagem] : pendentes)
        if (!mensagem.Texto.isEmpty())
            escrever(mensagem);
    return falou;
}

void TnLeitorAtendimento::LerItensAtendimento(TnDMConexao &conexao, bool soNovos, const TnSaida &saida)
{
    // New items are sought on the customer's side alone; a complete reading takes both sides and
    // counts again from 0.
    const auto itens = PegarItens(conexao, FNUMEROATENDIMENTO, soNovos ? Cliente : Sistema, FSEQITEMATENDIMENTO);
    if (!soNovos)
        FSEQITEMATENDIMENTO = FSEQITEMATENDIMENTONew = 0;
    const bool pedido = FPegarInfos; // an old request isn't answered again
    Juntar(itens, saida);
    FPegarInfos = pedido;
}

void TnLeitorAtendimento::LerAteOFim(TnDMConexao &conexao, bool soNovos, const TnSaida &saida)
{
    const int64_t ultimo = nVKDSFuncoes_U::PegarAtendimentoFinal(FNUMEROATENDIMENTO, conexao);
    // The remembered numbers hold just for the attendance they came from, so they are dropped if
    // the chain of transfers ends elsewhere.
    if (std::exchange(FNUMEROATENDIMENTO, ultimo) != ultimo)
        FSEQITEMATENDIMENTO = FSEQITEMATENDIMENTONew = 0;
    // Reading may itself move the reader to another attendance. From 10 with a transfer to 12 it
    // reads 10, then 12, and stops when 12 can't be inserted again; transfers in a circle end the
    // same way.
    for (std::set<int64_t> lidos; lidos.insert(FNUMEROATENDIMENTO).second;)
        LerItensAtendimento(conexao, soNovos, saida);
}

// Adds the readable form of an item to acumulado. It returns -1 while more parts of a message must
// follow, LinhaDePesquisa for the letter S and 0 for anything complete.
int Interpretar(const QString &linha, QString &acumulado)
{
    const QString semMarca = linha.endsWith(Marca) ? linha.chopped(1) : linha;
    if (!linha.startsWith(Controle)) {
        acumulado += semMarca;
        return linha.endsWith(Marca) ? 0 : -1;
    }
    static const QHash<QString, QString> avisos{{"C", "Concluído pelo suporte"},
                                                {"E", "Arquivo: file://"},
                                                {"F", "Concluído pelo cliente"},
                                                {"I", "Informações da estação solicitadas"},
                                                {"S", ""},
                                                {"T", "Transferido para Atendimento: "},
                                                {"U", "Atendente: "}};
    const QString letra = linha.mid(1, 1);
    acumulado += avisos.value(letra, letra) + (letra == "S" ? semMarca : linha).mid(2);
    return letra == "S" ? LinhaDePesquisa : 0;
}

}
