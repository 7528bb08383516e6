#include "nVisaoNavegador.h"
#include "nExcecoes.h"
#include <QCoreApplication>
#include <dlfcn.h>

QWidget *CriarVisaoNavegador(TnNavegador &navegador)
{
    // The browser ends a program that didn't prepare for it before its first window.
    if (!QCoreApplication::testAttribute(Qt::AA_ShareOpenGLContexts))
        throw Exception("Este programa não abre páginas da internet.");
    void *biblioteca = dlopen("libplatform_browser.so", RTLD_NOW | RTLD_NODELETE);
    const auto criar = biblioteca ? reinterpret_cast<QWidget *(*)(TnNavegador &)>(dlsym(biblioteca, "CriarPaginaWeb")) : nullptr;
    if (!criar)
        throw Exception(QString("O navegador do programa não pôde ser aberto: %1").arg(QString::fromLocal8Bit(dlerror())));
    return criar(navegador);
}
