#pragma once
#include "nFrmMenu.h"
#include "nFrmSplash.h"
#include "nTeclado.h"
#include <QApplication>

/// Runs a desktop program: opens its database, which the first start creates, asks who works, shows the menu window, and
/// answers the exit code when that is closed. The program says what it is (Programa()) before.
///     int main(int argc, char **argv) { return ExecutarProjeto<TnMobSSplash, TnMobSMenu>(argc, argv, "…"); }
int ExecutarProjeto(int argc, char **argv, const QString &titulo, const std::function<std::unique_ptr<TnFrmSplashMirvane>()> &splash,
                    const std::function<std::unique_ptr<TnFrmMenuMirvane>()> &menu);
template <class Splash, class Menu> int ExecutarProjeto(int argc, char **argv, const QString &titulo)
{
    return ExecutarProjeto(argc, argv, titulo, [] { return std::make_unique<Splash>(); }, [] { return std::make_unique<Menu>(); });
}

/// The application object of every program with windows: its look and language, its dialogs. An exception that leaves an
/// event handler is shown, and the program goes on.
class TnAplicacao : public QApplication {
public:
    TnAplicacao(int &argc, char **argv);
    bool notify(QObject *receptor, QEvent *evento) override;

private:
    TnTeclado teclado;
    QString ultimaPintura; ///< a window that can't be painted says so once
};

/// Connects to the database that the settings name, [Banco] in the product's file. Without such a setting it is a file in
/// the user's own data folder; the first start creates it. Raises what is in the way; nothing existing is ever replaced.
void ConectarBancoDoPrograma();
