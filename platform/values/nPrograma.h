#pragma once
#include "nTipos.h"
#include <QStringList>
#include <vector>

/// What the running program is. It says so when it starts; tests say what they need.
struct TnPrograma {
    QString Nome = "suite"; ///< names its settings files
    QString Versao;
    int Produto = 2; ///< 0 the enterprise product, 2 the real-estate product
    TnPerModulo Modulo = npmnMob;
    std::vector<TnPerModulo> OutrosModulos; ///< whose desks it opens too
    bool Cloud = false;                     ///< serves many offices without a desktop
    bool ExecutorJobs = false;              ///< runs scheduled jobs: nobody answers a question
    bool Http = false;                      ///< answers web requests
    bool ModoTeste = false;
};
TnPrograma &Programa();

inline int PegarProduto() { return Programa().Produto; }
inline TnPerModulo PegarModuloAtual() { return Programa().Modulo; }
/// Those whose desks the program opens, its own first: npmnMob is all of the real-estate business in one program.
std::vector<TnPerModulo> ModulosAtivos();
/// Asks whether a feature is here. PegarModuloAtual says under which module the program keeps its settings, notices and log.
bool ModuloAtivo(TnPerModulo modulo);
inline QString PegarVersaoProduto() { return Programa().Versao; }
inline bool EhCloud() { return Programa().Cloud; }
inline bool EhExecutorJobs() { return Programa().ExecutorJobs; }
inline bool EhHttp() { return Programa().Http; }
inline bool EhWebOrWebExe() { return Programa().Http; }
inline bool ModoTeste() { return Programa().ModoTeste; }
/// The calls that led here, one a line: for messages about a mistake in the program.
QString PegarStackAtual();

/// A version of up to four parts as a number that can be compared: "4.10.2" is above "4.9".
uint64_t VerStrToLongWord(const QString &versao);

// Folders exist and end with their separator.
/// For short-lived files; only this user can enter it.
QString PegarDirTemp();
/// The settings files of this user.
QString PegarDirInis();
/// Where the program lies. It can't be written to.
QString PegarDiretorioArqProg();

/// A settings file: lines "key=value" in sections, as people type them, in any letter case. What was written is stored
/// when the object goes, together with what others wrote meanwhile; comments stay.
class TnINI {
public:
    explicit TnINI(const QString &arquivo);
    ~TnINI();
    TnINI(const TnINI &) = delete;

    QString Ler(const QString &secao, const QString &chave, const QString &padrao = {}) const;
    bool Existe(const QString &secao, const QString &chave) const;
    void Gravar(const QString &secao, const QString &chave, const QString &valor);
    void Apagar(const QString &secao, const QString &chave);

private:
    struct TnMudanca {
        QString Secao, Chave;
        std::optional<QString> Valor;
    };
    void Mudar(TnMudanca mudanca);

    QString arquivo;
    QStringList linhas;
    std::vector<TnMudanca> mudancas;
};
/// The settings of the product, and those of the running module.
TnINI CriarINIProduto();
TnINI CriarINIModuloCfg();

/// Where an outside service answers, without a "/" at the end: section "Enderecos" of the product's settings, for example
/// "Mapas=https://maps.example.org".
QString EnderecoServico(const QString &nome, const QString &padrao = {});

/// Switches of the installation, in section "Config" of the product's settings: "nKofaLigado=1".
class TnConfig {
public:
    bool Ligado(const QString &nome, bool padrao = false) const;
};
inline constexpr TnConfig nConfig;
/// The installation of the suite's own maker: diagnostics, exports and central configuration.
inline bool EhUsoInterno() { return nConfig.Ligado("UsoInterno"); }
