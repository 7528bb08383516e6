#pragma once
#include "ImpGradeTributariaCaracteristica_U.h"
#include "ImpGradeTributariaExcecao_U.h"
#include "nBlockCommand.h"
#include "nMensagens.h"
#include <QSet>

namespace nControleQuarvelDados_U {

using ImpGradeTributaria_U::TGradeTributaria;
using ImpGradeTributariaCaracteristica_U::TGradeTributariaCaracteristica;
using ImpGradeTributariaExcecao_U::TGradeTributariaExcecao;

/// Gathers the rules that the tax-analysis service delivers and stores them, each over the row that it has already or as a new
/// one. Nothing here raises: what fails goes to the list of messages, and what was written before it stays.
class TnControleQuarvelDados {
public:
    int64_t CodigoEmpresa = 0, CodigoEstab = 0; ///< of the purges
    // For the closing message.
    TDateTime DataInicial, DataFinal;
    QString InscrFederalEstab;
    int QtdeItem = 0;
    TnListaMensagem *MsgTreeLista = nullptr;
    TnTreeNode *EmpItem = nullptr; ///< the company's node in it

    QString LoteEmpresa;    ///< kept for the caller
    bool Auditoria = false; ///< a main rule changes only the taxes whose rates it gives

    // Both forget the rules.
    void IniciarObjetos() { DestruirObjetos(); }
    void DestruirObjetos();
    /// Forgets the company, not the rules.
    void LimparDados();

    // Of two rules for the same thing the first one stays.
    void AddConfiguracaoGradeTrib(TGradeTributaria regra);
    void AddConfiguracaoGradeTribExcecao(TGradeTributariaExcecao regra);
    void AddConfiguracaoGradeTribCaracteristica(TGradeTributariaCaracteristica relacao);

    /// The main rules, many to a transaction, and the closing message.
    void InserirDadosRecebidos();
    // Each in a transaction of its own.
    void InserirDadosExcecao();
    void InserirDadosCaracteristica();
    /// In the last of these three.
    bool TemErro() const { return !falhas.isEmpty(); }

    /// The main rules that were last brought up to date before the second month before this date's.
    void ExcluirRegrasForaPeriodo(TDateTime dataPeriodo);
    void ExcluirRegrasExcecao(int64_t produto);
    /// An inclusion list; an empty one means all products of the company.
    void ExcluirRegraCaracteristica(const QString &produtos);

    // ---- the steps of the writes
    void GravarBancoGradeTributaria();
    void GravarBancoGradeTributariaExcecao();
    void InserirGradeTributaria(TBlockCommand &bloco, const TGradeTributaria &regra);
    void InserirGradeTributariaExcecao(TBlockCommand &bloco, const TGradeTributariaExcecao &regra) const;
    TnComandoSQL AddComandoInsertGradeTributaria(const TGradeTributaria &regra) const;
    /// Without a text when there is nothing to change.
    TnComandoSQL AddComandoUpdateGradeTributaria(const TGradeTributaria &regra) const;
    void GravarBanco(TBlockCommand &bloco);
    void ListarMsgProcessamento();

    static int ConverterClasseFiscal(const QString &classeFiscal) { return classeFiscal == "NC" ? 0 : 1; }
    /// That of "ICMS" or "PIS", or else the other one.
    static QString GetCaracteristica(const TGradeTributariaCaracteristica &relacao, const QString &tipo);

private:
    template <class T> struct TnRegras {
        std::vector<T> Itens; ///< as they came
        QSet<QString> Chaves;
    };
    void Tentar(const std::function<void()> &acao);
    void ContarFalhas();
    void Excluir(const char *tabela, const std::function<void()> &acao);

    TnRegras<TGradeTributaria> regras;
    TnRegras<TGradeTributariaExcecao> excecoes;
    TnRegras<TGradeTributariaCaracteristica> caracteristicas;
    QStringList falhas;
    int qtdeRegistrosInseridos = 0;
};

// Two that know nothing of each other.
TnControleQuarvelDados &ControleDadosJSON();
TnControleQuarvelDados &ControleDadosGrade();
void ControleDadosJSONDestroy();
void ControleDadosGradeDestroy();

}
