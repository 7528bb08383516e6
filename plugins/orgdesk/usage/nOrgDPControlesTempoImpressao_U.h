#pragma once
#include "nDMPowerParam.h"

class TnGerenteTempo;
struct TnImpressao;

namespace nOrgDPControlesTempoImpressao_U {

/// Its menu entries depend on the program and its settings, so that no declaration can have them.
void Registrar(TnPacote &pacote);

/// What is assigned to the objects of the menus in one table: activities, or form types.
struct TnAtribuicoes {
    const char *Tabela, *Coluna;
    using TnObjeto = std::pair<TnPerModulo, int64_t>;
    std::map<TnObjeto, int64_t> Gravadas;
    std::map<TnObjeto, std::optional<int64_t>> Mudadas; ///< nothing takes the assignment away

    std::optional<int64_t> Ler(const TnObjeto &objeto) const;
    /// As it is stored for a module of the running program.
    std::optional<int64_t> DoModulo(const TnDM &modulo) const;
    void Abrir();
    /// Rows that the database refuses are dropped, and told of together.
    void Gravar();
};

/// While one exists, the time of use and the printed pages are recorded, on a connection of their own. Its form assigns
/// activities and form types to the objects of the menus, and a run saves these.
class TnOrgDPControlesTempoImpressao : public TnDMPowerParam {
public:
    void DataModuleCreate() override;
    void DataModuleDestroy() override;
    void DepoisConfigurar(TnFormulario &form) override;
    void Executar() override;

    struct TnModulo {
        TnPerModulo Codigo;
        std::vector<TnAction> Acoes;
    };
    /// Those of all programs; nothing opens from them.
    static std::vector<TnModulo> CriarActions();
    static bool EhRelatorio(const TnAction &acao);
    TnAtribuicoes Atividades{"ATIVIDADEOBJETO", "CODIGOATIVIDADE"}, Formularios{"TIPOFORMULARIOOBJETO", "CODIGOTIPOFORM"};
};

void GravarTempoUso(TnGerenteTempo &gerente);
void DoPegarAtividade(const TnDM &modulo, int64_t &atividade);
void npqDBXDataModelAfterPrint(const TnImpressao &impressao, bool ehModoCaracter = false);

inline constexpr char SeparadorChave[] = " - ";
/// Lines of code, separator and description, in the order of the descriptions.
QStringList npqDBXDataModelGetTipoRelatorio();
QStringList npqDBXDataModelGetAtividade();
/// The code of a description; they raise where there is none.
int64_t GetTipoRelatorio(const QString &ANome);
int64_t GetAtividadeStr(const QString &ANome);

}
