#pragma once
#include "nClientDataSet.h"

namespace nSincronizaDadosVyk {

/// As the grids show a STATUSSINCVYK.
QString NomeDoStatus(int64_t status);

/// Sends the ticked rows of a grid to the portal, marks them there and in the database, and reports to ControleMensagem():
///     TnZovSincronizaDadosVykFilial::New()->DataSet(filiais).EnviaTolvena(false).Sincronizar();
class ISincronizaDadosVyk {
public:
    virtual ~ISincronizaDadosVyk() = default;
    ISincronizaDadosVyk &DataSet(TnClientDataSet &grade) { return linhas = &grade, *this; }
    ISincronizaDadosVyk &EnviaTolvena(bool sim) { return tolvena = sim, *this; }
    virtual void Sincronizar() = 0;

protected:
    void ParaCadaMarcada(const std::function<void()> &envio);
    void MostrarSincronizada();
    QString Texto(const char *coluna) const { return (*linhas)[coluna].AsString(); }

    TnClientDataSet *linhas = nullptr;
    bool tolvena = false;
};

class TnZovSincronizaDadosVykFilial : public ISincronizaDadosVyk {
public:
    static std::unique_ptr<ISincronizaDadosVyk> New() { return std::make_unique<TnZovSincronizaDadosVykFilial>(); }
    void Sincronizar() override;

private:
    void Enviar();
};

class TnZovSincronizaDadosVykFuncionario : public ISincronizaDadosVyk {
public:
    static std::unique_ptr<ISincronizaDadosVyk> New() { return std::make_unique<TnZovSincronizaDadosVykFuncionario>(); }
    void Sincronizar() override;

private:
    /// The kind of result, and what the portal said.
    std::pair<TnTipoMensagem, QString> Enviar() const;
    void Relatar(TnTipoMensagem tipo, const QString &mensagem) const;
};

}
