#pragma once
#include "nDMConexao.h"

// How a conversation lies in ATENDIMENTOITEM. A message is its text and the mark, cut into rows. A control row is a single
// one: the control character, a letter and its argument.
namespace nVKDMensagens {

inline constexpr QChar Marca = u'.', Controle = u'\u00A0';
inline constexpr int LarguraLinha = 30;

/// Who speaks: the origin of a row, and the style of its line in the history.
enum TnEstilo { Sistema = 0, Cliente = 1, Suporte = 2 };

struct TnItemAtendimento {
    TnEstilo Origem = Cliente;
    int64_t Seq = 0;
    TDateTime DataHora;
    QString Texto;
};
/// All rows in the order in which they were written, or those of one side behind a number.
std::vector<TnItemAtendimento> PegarItens(TnDMConexao &conexao, int64_t atendimento, TnEstilo origem = Sistema, int64_t depoisDe = 0);

/// A person's text with the mark, such that none of its rows is taken for a control row.
QString MensagemDigitada(QString texto);
/// "Cliente (26/12 15:04): text"
QString LinhaDoHistorico(const QString &nome, TDateTime quando, const QString &texto);

using TnSaida = std::function<void(const QString &linha, int estilo)>;

/// How far the reading of an attendance has come, and what its control rows have said.
struct TnLeitorAtendimento {
    int64_t FNUMEROATENDIMENTO = 0;     ///< 0: none yet
    int64_t FSEQITEMATENDIMENTO = 0;    ///< the last row of the customer's side
    int64_t FSEQITEMATENDIMENTONew = 0; ///< the last row of the support's
    bool FFECHADO = false;              ///< concluded or left: only to be read
    bool FPegarInfos = false;           ///< the attendant has asked about the station
    QString FNomeDistribuidor = "Distribuidor", FNomeCliente = "Cliente";

    enum TnResultado { Normal, Pular, Parar };
    TnResultado InterpretarMensagem(const TnItemAtendimento &item, const TnSaida &saida);
    /// Joins rows into lines. Answers whether there was a message among them.
    bool Juntar(const std::vector<TnItemAtendimento> &itens, const TnSaida &saida);
    /// Everything, or only the customer's rows that are new.
    void LerItensAtendimento(TnDMConexao &conexao, bool soNovos, const TnSaida &saida);
    /// The same for the attendance in which this one has ended up.
    void LerAteOFim(TnDMConexao &conexao, bool soNovos, const TnSaida &saida);
};

inline constexpr int LinhaDePesquisa = 6;
/// Adds a row to a text that is to be read. Answers -1 while the message is unfinished, then 0, or LinhaDePesquisa for a row of
/// the customer's rating.
int Interpretar(const QString &linha, QString &acumulado);

}
