#pragma once
#include "nDMPowerParamGrid.h"
#include "nFrmPowerParam.h"
#include <span>

namespace nFrmRevisaoVenda_U {

struct TnColunaRevisao {
    enum TnJeito { Leitura = 0, Editavel = 1, Somada = 2, Oculta = 4 };

    const char *Nome;
    TnFieldType Tipo;
    const char *Titulo = ""; ///< a line break parts a group from the column under it
    int Jeito = Leitura;
    int Tamanho = 0;
    const char *Dicionario = nullptr;
    int Largura = 0; ///< characters of a text in sight; 0: by its length
};

/// Base of the forms in which a person reviews what a process of sales proposes. The form gives the process's grid its columns
/// and their rules; the process fills it with controls disabled. A person neither adds nor removes rows.
class TnFrmRevisaoVenda : public TnFrmPowerParam, private TnObservadorDados {
public:
    /// Rows whose column "marca" is set are green; those that are stored already (EhBanco) are blue and can't be changed.
    TnFrmRevisaoVenda(TnDM &modulo, const char *caption, std::span<const TnColunaRevisao> colunas, const char *marca = nullptr);
    ~TnFrmRevisaoVenda() override;

protected:
    double Valor(const char *campo) const { return linhas[campo].AsFloat(); }
    /// A person changes a stored row; it is not the process that writes.
    bool Digitando() const { return !linhas.ControlsDisabled() && linhas.State() == dsEdit; }
    /// Refuses a day before that of the sale.
    void ConferirVencimento(const char *campo);
    /// Lets the form itself change other rows, and returns to the current one.
    void AjustarOutras(const std::function<void()> &acao);
    /// The process has put its rows in.
    virtual void Preenchida() {}

    TnClientDataSet &linhas;

private:
    void DadosMudaram(TnClientDataSet &) override;
    void EstadoMudou(TnClientDataSet &) override { Totalizar(); }
    void Totalizar();

    std::vector<std::pair<QString, QString>> somas; ///< column, and its place in the line of totals
};

}
