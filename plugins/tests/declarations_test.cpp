#include "nBancoDeTeste.h"
#include "nConferencia.h"

namespace {

/// Classes that declarations name before anybody has written them.
QStringList Futuras()
{
    QFile arquivo(SUITE_FUTURAS);
    EXPECT_TRUE(arquivo.open(QIODevice::ReadOnly));
    return QString::fromUtf8(arquivo.readAll()).split('\n', Qt::SkipEmptyParts);
}

/// All plug-ins, or those that the variable SUITE_PLUGINS names: then the classes of the others aren't missed.
class Declaracoes : public BancoDeTeste {
protected:
    void SetUp() override
    {
        BancoDeTeste::SetUp();
        AbrirPacotes(("realtydict " + qEnvironmentVariable("SUITE_PLUGINS", SUITE_PLUGINS)).split(' ', Qt::SkipEmptyParts));
    }
    void Contar(const std::vector<TnFalhaDeclaracao> &falhas) const
    {
        for (const TnFalhaDeclaracao &falha : falhas)
            if (falha.Classe.isEmpty() || (todos && !futuras.contains(falha.Classe, Qt::CaseInsensitive)))
                ADD_FAILURE() << falha.Texto.toStdString();
    }
    const bool todos = !qEnvironmentVariableIsSet("SUITE_PLUGINS");
    const QStringList futuras = Futuras();
};

}

TEST_F(Declaracoes, OfEveryPlugInHoldTogether)
{
    Contar(ConferirDicionario());
    for (const auto &classe : nClassList())
        Contar(ConferirDeclaracao(*classe));
}

TEST_F(Declaracoes, AClassThatExistsIsNoLongerAwaited)
{
    for (const QString &classe : futuras)
        EXPECT_EQ(ProcurarClasse(classe), nullptr) << classe.toStdString() << " exists by now";
}
