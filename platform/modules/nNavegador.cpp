#include "nNavegador.h"
#include "nExcecoes.h"
#include <QUrl>

void TnNavegador::Abrir(const QString &pedido)
{
    if (const QString tipo = QUrl(pedido).scheme(); tipo != "http" && tipo != "https")
        throw Exception(QString("O endereço \"%1\" não é de uma página da internet.").arg(pedido));
    endereco = pedido;
    pagina.clear();
    if (visao)
        visao->Abrir(endereco);
}

void TnNavegador::Mostrar(const QString &texto)
{
    endereco.clear();
    pagina = texto;
    if (visao)
        visao->Mostrar(pagina);
}

void TnNavegador::ChamaJavaScript(const QString &script) const
{
    if (visao)
        visao->ChamaJavaScript(QString("try{%1}catch(e){external.Notificar(\"ERRO|\" + e.message);}").arg(script));
}

void TnNavegador::Imprimir() const
{
    if (visao)
        visao->Imprimir();
}

void TnNavegador::SetFocus() const
{
    if (visao)
        visao->SetFocus();
}

void TnNavegador::SetVisao(TnVisao *nova)
{
    visao = nova;
    if (visao && !endereco.isEmpty())
        visao->Abrir(endereco);
    else if (visao)
        visao->Mostrar(pagina);
}
