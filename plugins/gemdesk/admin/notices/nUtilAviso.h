#pragma once
#include <QStringList>
#include <optional>
#include <vector>

class TField;

/// The reminders that hang on menu entries (AVISO).
class TnUtilAviso {
public:
    static constexpr const char *AoAbrir = "1", *Sempre = "5"; ///< the second one has no period

    /// As the general options say.
    bool Ligado() const;
    void SetLigado(bool sim) { ligado = sim; }

    /// When a class can show one: names and values.
    static std::vector<std::pair<QString, QString>> PontosDeAviso() { return {{"Ao abrir", AoAbrir}, {"Sempre", Sempre}}; }
    /// CODIGOMODULO of the running module's notices.
    static int64_t Modulo();

    /// Those of a class that hold today for the chosen office or company, while they are switched on.
    QStringList Lembretes(const QString &classe) const;

    /// The dictionary entries that CODIGO1 and CODIGO2 stand for in the running module; empty for one that it doesn't use.
    static std::pair<QString, QString> PegarNomeCampos();
    /// Makes two fields look like those codes, the second within the first, and hides what isn't used.
    static void ConfigurarCodigos(TField &primeiro, TField &segundo);

private:
    std::optional<bool> ligado;
};
TnUtilAviso &UtilAviso();
