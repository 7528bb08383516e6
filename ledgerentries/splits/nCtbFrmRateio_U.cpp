// The grid of an entry's splits, with the entry above it and the totals below.
#include "nCtbDMRateio_U.h"
#include "nFrmCadGrid.h"
#include <QLabel>
#include <QVBoxLayout>

using namespace nCtbDMRateio_U;

namespace {

class TnCtbFrmRateio final : public TnFrmCadGrid {
public:
    // The cast is unchecked, so this form may only be created for a module derived from
    // TnCtbDMRateio.
    explicit TnCtbFrmRateio(TnDM &modulo) : TnFrmCadGrid(modulo), painel(static_cast<TnCtbDMRateio &>(modulo))
    {
        // Leaving here means the labels are never created and the panel never observes, so Mostrar
        // can't run without them.
        if (painel.Rateio.Lado().ChaveLctoCtb == 0)
            return;
        Corpo()->insertWidget(0, painel.Lancamento = new QLabel);
        Corpo()->addWidget(painel.Totais = new QLabel, 0, Qt::AlignRight);
        painel.Mostrar();
        // Observation starts last, because a change draws straight into both labels.
        painel.Rateio.npqPowerParam.Dados().Observar(&painel);
    }
    // The parameters belong to the module, so the panel must be taken off their observers before
    // it is destroyed with the form.
    ~TnCtbFrmRateio() override { painel.Rateio.npqPowerParam.Dados().DeixarDeObservar(&painel); }

private:
    struct TnPainel : ::TnObservadorDados {
        explicit TnPainel(TnCtbDMRateio &rateio) : Rateio(rateio) {}
        void CampoMudou(TnClientDataSet &, TField &) override { Mostrar(); }

        void Mostrar() const
        {
            const auto item = [this](const char *nome, bool vermelho = false) {
                const TField &campo = Rateio.npqPowerParam.Campo(nome);
                return QString("%1: <b%2>%3</b> &nbsp;&nbsp;&nbsp; ")
                    .arg(campo.Caption(), vermelho ? " style='color:#c00000'" : "", campo.AsString());
            };
            Lancamento->setText(item("pChaveLctoCtb") + item("pDataLctoCtb") + item("pContaCtb"));
            // The remainder turns red on either sign, for too little and for too much.
            Totais->setText(item("pValorLctoGer") + item("pDiferenca", Rateio.Restante() != 0) + item("pValorLctoCtb"));
        }

        TnCtbDMRateio &Rateio;
        QLabel *Lancamento = nullptr, *Totais = nullptr;
    } painel;
};

// The constant exists for its initialiser, which registers the form under the name that
// GetFormClass answers.
[[maybe_unused]] const bool registrado = (RegistrarFrm("TnCtbFrmRateio", FabricaFrm<TnCtbFrmRateio>()), true);

}
