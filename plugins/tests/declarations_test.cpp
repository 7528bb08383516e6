#include "nBancoDeTeste.h"
#include "nConferencia.h"

namespace {

/// Classes that declarations name before anybody has written them. One that exists by now has to leave the list.
const QStringList Futuras = {"realtymenuDMBairro", "realtymenuDMENDERECO", "realtymenuDMLOGRADORO", "realtymenuDMTIPOLOGRADORO"};

class Declaracoes : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        for (const QString &pacote : QStringLiteral(SUITE_PLUGINS).split(u' '))
            AbrirPacote(pacote);
    }
    void TearDown() override
    {
        const QStringList abertos = PacotesAbertos();
        std::for_each(abertos.rbegin(), abertos.rend(), FecharPacote);
        BancoDeTeste::TearDown();
    }
    static void Contar(const std::vector<TnFalhaDeclaracao> &falhas)
    {
        for (const TnFalhaDeclaracao &falha : falhas)
            if (!Futuras.contains(falha.Classe, Qt::CaseInsensitive))
                ADD_FAILURE() << falha.Texto.toStdString();
    }
};

}

TEST_F(Declaracoes, OfEveryPlugInHoldTogether)
{
    for (const QString &classe : Futuras)
        EXPECT_EQ(ProcurarClasse(classe), nullptr) << classe.toStdString() << " exists by now";
    Contar(ConferirDicionario());
    for (const auto &classe : nClassList())
        Contar(ConferirDeclaracao(*classe));
}
