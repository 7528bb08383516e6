#pragma once
#include <QString>
#include <optional>
#include <vector>

class TField;

/// What the program knows of the reminders that hang on menu entries (AVISO). Showing them is not its work.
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

    /// The dictionary entries that CODIGO1 and CODIGO2 stand for in the running module; empty for one that it doesn't use.
    static std::pair<QString, QString> PegarNomeCampos();
    /// Makes two fields look like those codes, the second within the first, and hides what isn't used.
    static void ConfigurarCodigos(TField &primeiro, TField &segundo);

private:
    std::optional<bool> ligado;
};
TnUtilAviso &UtilAviso();
