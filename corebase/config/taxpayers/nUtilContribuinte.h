#pragma once
#include "nTipos.h"
#include <QStringList>
#include <map>
#include <set>
#include <unordered_map>

class TnFraProgresso;

// The lists of ICMS taxpayers that the states publish as text files.
namespace nUtilContribuinte {

enum TSituacao : uint8_t { sHabilitado = 0, sInabilitado = 1, sHabilitadoRestrições = 2 };

/// The tax regime, as the states' files call it.
enum TRegime : uint8_t {
    rDesconhecido = 0,
    rNormal = 1,
    rSimplesNacional = 2,
    rSimplesEstadual = 3,
    rPrestadorServico = 4,
    rSimFazComercio = 5,
    rSimFazIndustria = 6,
    rSimEI = 7,
    rSubstituto = 8,
    rNaoGeraCredito = 9,
    rGeraCredito = 10,
    rEPP = 11,
    rMicro = 12,
    rPequenoPorte = 13,
    rMicroempresa = 14,
    rCS = 15,
    rFONTE = 16,
    rOUTROS = 17,
    rEstimativaFiscal = 18,
    rRestaurantes = 19,
};

using TnTipoInscrFederals = std::set<TnTipoInscrFederal>;

/// Both numbers are in their masks.
struct TContibuinteAtivo {
    QString SiglaEstado;
    TnTipoInscrFederal TipoInscrFederal = nifCPF;
    QString InscrFederal, InscrEstad;
    TSituacao Situacao = sHabilitado;
    TRegime Regime = rDesconhecido;
};

/// The active taxpayers of one state, by their federal number in its mask.
class TUFContribuinteBase {
public:
    explicit TUFContribuinteBase(const QString &siglaEstado) : sigla(siglaEstado) {}

    const QString &SiglaEstado() const { return sigla; }
    int Count() const { return int(contribuintes.size()); }
    /// Nothing for a number that isn't there.
    const TContibuinteAtivo *TryGetValue(const QString &inscrFederal) const;
    auto begin() const { return contribuintes.begin(); }
    auto end() const { return contribuintes.end(); }
    /// The kinds of number that the state lists: of other kinds its files say nothing.
    const TnTipoInscrFederals &TipoInscrFederalValidas() const { return tipos; }

    /// In the state's mask, with the zeros on the left that it has room for: "0" gives "000.000.000".
    QString FormatarInscrEstad(const QString &inscricao) const;

    /// The names of its files: the state's code, the layout and ".txt".
    QStringList Arquivos() const;
    /// "SCfisica.txt encontrado;SCjuridica.txt não encontrado". Raises for a state that publishes none.
    QString Validar(const QString &pasta) const;
    /// Reads its files; of two lines with one number the later one counts. Raises for a missing file, and for a status or
    /// regime that the layout doesn't know.
    void Carregar(const QString &pasta, TnFraProgresso *progresso);

private:
    class TLeitor;
    void Incluir(TContibuinteAtivo contribuinte);

    QString sigla;
    mutable std::optional<QString> mascara;
    std::unordered_map<QString, TContibuinteAtivo> contribuintes;
    TnTipoInscrFederals tipos;
};

/// The files of all states in one folder. Each state is read when it is first asked for; one whose reading failed isn't kept.
class TGerenteContribuinte {
public:
    const QString &Diretorio() const { return diretorio; }
    void SetDiretorio(const QString &pasta);
    TnFraProgresso *Progresso = nullptr;

    static QStringList ListaUF();
    /// Those that publish files; the others have no taxpayers here.
    static QStringList ListaUFImplementados();
    QString ValidarArquivo(const QString &siglaEstado) const;

    TUFContribuinteBase &GetUFContribuintes(const QString &siglaEstado);
    bool EhAtivo(const QString &siglaEstado, const QString &inscrFederal)
    {
        return GetUFContribuintes(siglaEstado).TryGetValue(inscrFederal);
    }
    /// The next question reads the state again.
    void Remove(const QString &siglaEstado) { estados.erase(siglaEstado); }

private:
    QString diretorio;
    std::map<QString, TUFContribuinteBase> estados;
};

}
