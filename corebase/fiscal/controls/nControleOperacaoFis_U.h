#pragma once
#include "nVariant.h"
#include "nEventosDoControle.h"
#include <QStringList>
#include <functional>
#include <memory>
#include <set>
#include <span>

class TField;
class TnClientDataSet;
namespace nControleConsulta_U {
class TnFrmListaAgrupada;
class TnRegistro;
}

namespace nControleOperacaoFis_U {

/// Gives the field of a fiscal operation a list of those that its form admits, and a search by description. It can do the same
/// for the field of the operation's item.
///
/// Set the field and the filters, call CriarControleOperacao in DepoisConfigurar, and ValidarOperacaoGrupo in ValidarDado. The
/// filters may change at any time.
class TnControleOperacaoFis {
public:
    TnControleOperacaoFis() = default;
    TnControleOperacaoFis(const TnControleOperacaoFis &) = delete;
    /// The ICMS options of SC, RS, PR and AL go with it, and are read again by whoever asks next.
    ~TnControleOperacaoFis();

    TField *CodigoOperacao = nullptr, *CodigoItem = nullptr;
    /// In their place, parameters of a process. What is typed into them is taken as it is.
    TField *FrameOperacaoFis = nullptr, *FrameCodigoItem = nullptr;
    void SetCodigoOperacao(TField &campo) { CodigoOperacao = &campo; }
    void SetCodigoItem(TField *campo) { CodigoItem = campo; }
    void CriarControleOperacao();

    // ---- what is admitted
    /// With any of these on, an operation must post at least one of them.
    bool LancaCFOP = false, LancaOperCompl = false, LancaOutraOper = false;
    bool FiltroEstadoAtivo = false; ///< its group must be of one of the states, or of none
    bool FiltrarOpcaoICMS = false;  ///< … and, with a single state, the chosen establishment's option must allow it
    bool FiltrarCFOPCompl = false;  ///< the list has only those of FiltroCFOPCompl: "567;1200;"
    QString FiltroCFOPCompl;

    /// Admitted whatever the flags and states say; without groups, only these are.
    void AddCodigoOperacao(const QString &codigo) { codigos.insert(VarToIntDef(codigo, -1)); }
    void AddListaOperacoes(std::span<const int64_t> lista) { codigos.insert(lista.begin(), lista.end()); }
    void LimparCodigoOperacao() { codigos.clear(); }
    void AddOperacaoGrupo(const QString &grupo) { grupos.insert(grupo); }
    void LimparOperacaoGrupo() { grupos.clear(); }
    void AddOperacaoEstado(const QString &estado) { estados.insert(estado); }
    void LimparOperacaoEstado() { estados.clear(); }
    /// Can't be chosen or typed any more; a row that has one already stays valid.
    void AddCodigoOperacaoExcecao(int64_t codigo) { excecoes.insert(codigo); }
    void AddLstCodigoOperacaoExcecao(std::span<const int64_t> lista) { excecoes.insert(lista.begin(), lista.end()); }
    void LimparExcecoes() { excecoes.clear(); }
    /// Replaces the one of an earlier call; -1 is none.
    void AddRange(int64_t de, int64_t ate) { faixa = {de, ate}; }
    void AddMultiploRange(int64_t de, int64_t ate) { faixas.push_back({de, ate}); }
    void LimparRange();

    // ---- checks
    /// Whether the field holds an admitted operation, or may stay empty. Ranges count here, exceptions don't.
    bool ValidarOperacaoGrupo() const;
    /// Whether an operation can be chosen or typed. Exceptions count here, ranges don't; any flag but "0" is on.
    bool ValidarOperacao(const QString &lancaCFOP, const QString &lancaOpeCompl, const QString &lancaOutraOpe, const QString &grupo,
                         const QString &codigo) const;
    bool ValidarOperacaoEstado(const QString &grupo) const;
    bool ValidarOperacaoOpcaoICMS(int64_t codigo) const;
    bool VerifTemRangeSetado() const { return faixa.Definida() || !faixas.empty(); }
    bool VerifOperacaoNoRange(int64_t codigo) const;
    /// It is a total in the statement of the Simples Nacional.
    static bool EhOperacaoTotalizadora(int64_t codigo);

    // ---- what the person does
    void nSpeedButtonImpostoClick();
    void nSpeedButtonItemClick();
    /// A number is checked and stored; any other text is looked for in the descriptions.
    void DoSetText(TField &campo, const QString &texto);
    /// The item can be keyed only where the operation has items.
    void ConfigurarFieldItem();

    // ---- the two lists: empty, and filled anew from the database
    using TnLista = nControleConsulta_U::TnFrmListaAgrupada;
    std::unique_ptr<TnLista> CriarCDS(const QString &procurado = {});
    void actRefresh(TnLista &frm, const QString &procurado = {}) { Listar(frm, true, procurado); }
    std::unique_ptr<TnLista> CriarCDSItem();
    void CarregarItens(TnLista &frm) const;
    void actRefreshItem(TnLista &frm) const { CarregarItens(frm); }

private:
    struct TnFaixa {
        int64_t De = -1, Ate = -1;
        bool Definida() const { return De != -1 && Ate != -1; }
        bool Tem(int64_t codigo) const { return codigo >= De && codigo <= Ate; }
    };
    TField *Operacao() const { return CodigoOperacao ? CodigoOperacao : FrameOperacaoFis; }
    TField *Item() const { return CodigoItem ? CodigoItem : FrameCodigoItem; }
    void ValidarConfigControleOperacao() const;
    void ConfigurarControleCodigoOperacao();
    void ConfigurarControleCodigoItem();
    bool Admite(bool cfop, bool complementar, bool outra, const QString &grupo, int64_t codigo) const;
    bool ValidarOperacao(const nControleConsulta_U::TnRegistro &operacao) const;
    bool ValidarGrupoECF() const { return grupos == std::set<QString>{"71"}; }
    void CarregarCdsECFOperacaoFis();
    std::vector<VariantList> LinhasDasOperacoes(bool reler, bool comECF, std::set<int64_t> &usados) const;
    void Listar(TnLista &frm, bool reler, const QString &procurado);
    void Procurar(TField &campo, const QString &texto);

    std::set<int64_t> codigos, excecoes;
    std::set<QString> grupos, estados;
    TnFaixa faixa;
    std::vector<TnFaixa> faixas;
    std::map<int64_t, QString> lancamentosECF; ///< the line of the ECF for each operation that has one
    std::function<void(TField &, const QString &)> setTextAnterior;
    const TnClientDataSet *seguido = nullptr; ///< whose scrolling the item follows
    TnEventosDoControle eventos;
};

}
