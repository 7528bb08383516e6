#pragma once
#include "zIriTipos.h"
#include <QByteArray>
#include <list>
#include <set>
#include <vector>

class TnClientDataSet;
class TnDMPowerParam;

/// The floor plans of a development, and where its units are marked on them.
namespace nIncEntidadeEmpreendimentoPlanta {

struct TnPlantaMarcacao;

struct TnEmpreendimentoPlanta {
    int64_t CODIGOESCRIT = 0, CODIGOEMPREEND = 0;
    QString NOMEEMPRE;
    int64_t CODIGOPLANTA = 0;
    QByteArray FOTOGRANDE;
    QString COMENTARIO;
    std::vector<TnPlantaMarcacao *> Marcacoes;
};

struct TnImovel {
    int64_t CODIGOIMOVEL = 0;
    QString NRENDERECO, DESCRESTRUTURA, DSTPIMOVEL;
    zIriTipos::TImovelStatus STATUSESTRUTURA = zIriTipos::tisVenda;
    int TIPOTERRENO = 0;
    double TOTALMCONSTRUIDO = 0, TOTALMQUADRADO = 0, TOTALMUTIL = 0;
    QString DSTIPOLOGRADORO, NOMELOGRADORO, CEP, COMPLEMENTOEND, COMPLEMENTOIMOVEL, NOMEBAIRRO, NOMEMUNIC, SIGLAESTADO;
    int64_t QTDEMARCACOESPLANTAS = 0; ///< stored when it was loaded
    std::vector<TnPlantaMarcacao *> Marcacoes;
    double FRENTE = 0, FUNDO = 0, LADODIREITO = 0, LADOESQUERDO = 0; ///< not loaded

    QString MontarDescrImovelHint() const;
    QString MontarDescrImovel() const;
};

/// A further base of the control that shows a marking.
struct TnImageMarcador {
    TnPlantaMarcacao *FMarcacao = nullptr;
};

struct TnPlantaMarcacao {
    TnEmpreendimentoPlanta *Planta = nullptr;
    int64_t CODIGOMARCACAO = 0;
    TnImovel *Imovel = nullptr;
    int64_t VALORX = 0, VALORY = 0;
    TnImageMarcador *MarcadorFisico = nullptr;
};

struct TnEstatisticaStatus {
    double Valor = 0; ///< count of units
    QString Descricao;
    int Cor = 0; ///< 255 is red
};

class TnDadosPlantasEmpreendimento {
public:
    TnDadosPlantasEmpreendimento() = default;
    TnDadosPlantasEmpreendimento(const TnDadosPlantasEmpreendimento &) = delete;

    int64_t CodigoEscrit = 0, CodigoEmpreend = 0;
    TnDMPowerParam *Processo = nullptr; ///< shows the progress

    std::list<TnEmpreendimentoPlanta> Plantas;
    std::list<TnImovel> Imoveis; ///< those with a status and a whole address
    std::list<TnPlantaMarcacao> Marcacoes;
    std::vector<TnEstatisticaStatus> EstatisticaStatusArray;

    /// Starts from empty lists.
    void Carregar();
    /// Replaces the stored markings, but for those whose plan or unit wasn't loaded.
    void PersistirBanco();

    /// Nothing when the plan or the unit isn't loaded.
    TnPlantaMarcacao *AdicionarMarcacao(int64_t planta, int64_t imovel, int64_t x, int64_t y);
    void RemoverMarcacao(TnPlantaMarcacao *marcacao);

private:
    template <class Leitura> void Ler(const char *andamento, const QString &sql, Leitura leitura);
    void CarregarPlantas();
    void CarregarImoveis();
    void CarregarMarcacoes();
    void CarregarEstatistica();

    std::set<std::pair<int64_t, int64_t>> ignoradas; ///< plan and marking
};

}
