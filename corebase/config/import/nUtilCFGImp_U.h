#pragma once
#include "nUtilGetters_U.h"
#include <QHash>

namespace nUtilCFGImp_U {

/// Where a kind of import keeps its sets.
struct TnTabelasImp {
    const char *Escolha; ///< the column of CFGESTABFIS that names an establishment's set
    const char *Prefixo; ///< of the tables …ICMS, …IPI and …OUTROS
    const char *Seq;     ///< their column with the set's number
    bool TemIPI = true;
    const char *Action = nullptr; ///< where a person makes the set; without one, a missing set gives defaults instead of an error
};

/// How a tax situation (CST) of ICMS is booked. One without a row has these values.
struct TnCstICMS {
    int64_t Entrada = 4, Saida = 4; ///< 4: as the file says
    QString EntradaST, SaidaST;
    int64_t OperacaoEstadual = 0, OperacaoInterEstadual = 0, OperacaoSTEntrada = 11400;
};
struct TnCstIPI {
    int64_t Entrada, Saida;
};

/// The set of settings by which an establishment imports one kind of document. Set the key, then ask: the whole set is read at
/// the first question. The getters of a descendant are the columns of its row "Outros".
class TnUtilCFGImp : public nUtilGetters_U::TnGetters {
public:
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
    /// The next question reads again.
    void Limpar() { carregada.reset(); }
    void LimparChaveConfig() { Limpar(); }

    // The items of Rio Grande do Sul's annexes.
    int64_t AnexoVA(TDateTime data, int64_t cfop, int64_t produto) const;
    int64_t AnexoVB(TDateTime data, int64_t cfop, int64_t produto) const;

protected:
    static constexpr int64_t Nenhum = -1;
    explicit TnUtilCFGImp(const TnTabelasImp &tabelas);

    /// The number of the establishment's set as the database has it now.
    int64_t LerSeq() const;
    /// The same, of the set that is loaded.
    int64_t Seq();
    /// A text that is no number has no row. Only the NF-e has kinds of taxation.
    const TnCstICMS &ICMS(const QString &cst, const QString &tipoTribut = {});
    const TnCstIPI *IPI(const QString &cst);
    /// A column of the row "Outros" that was loaded last; missing without one.
    Variant OutrosCarregado(const QString &coluna) const;

    /// The document's name in messages; it is asked for once at each load.
    virtual QString Documento() { return {}; }
    /// For further tables of the set.
    virtual void CarregarMais(int64_t /*seq*/) {}

private:
    bool Posicionar() override;
    void VerificarCarregarDados();
    void CarregarCSTs();
    QString Select(const char *sufixo) const;

    const TnTabelasImp tabelas;
    std::optional<std::pair<int64_t, int64_t>> carregada;
    int64_t seq = Nenhum;
    QHash<std::pair<int64_t, QString>, TnCstICMS> icms;
    std::unordered_map<int64_t, TnCstIPI> ipi;
    nUtilCache_U::TnDadosChave<int64_t, int64_t> outros;
    TnAoGravarTabela aoGravar{{"CFGESTABFIS", tabelas.Prefixo}, [this] { Limpar(); }};
};

/// What the imports of whole fiscal books share. Each has its own enumerations.
template <class TipoICMS, class TipoIPI> class TnUtilCFGImpLivro : public TnUtilCFGImp {
public:
    bool ExisteConfiguracao() { return Seq() != Nenhum; }
    bool ExisteConfiguracaoOutros() { return Avaliar(); }

    TipoICMS GetCstICMSEnt(const QString &cst) { return TipoICMS(ICMS(cst).Entrada); }
    TipoICMS GetCstICMSSai(const QString &cst) { return TipoICMS(ICMS(cst).Saida); }
    bool GetCstICMSEntSubTrib(const QString &cst) { return ICMS(cst).EntradaST == u"1"; }
    TipoIPI GetCstIPI(const QString &cst)
    {
        const TnCstIPI *linha = IPI(cst);
        return linha ? TipoIPI(linha->Entrada) : TipoIPI::TpIPIConfArquivo;
    }

    N_GETTER(int64_t, ExtNaturezaAvista);
    N_GETTER(int64_t, ExtNaturezaAprazo);
    N_GETTER(int64_t, ExtNaturezaOutras);
    N_GETTER(bool, DetalharProduto);
    N_GETTER(int64_t, CodigoGrupoProduto);
    N_GETTER(bool, STImpPgtoAntecipad, .Coluna = "STIMPPGTOANTECIPADO");

protected:
    using TnUtilCFGImp::TnUtilCFGImp;
};

}
