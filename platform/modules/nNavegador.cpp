/*
 * Keeps what a page was last asked to show, an address or an HTML text, and passes each request on
 * to the view when one is attached. Abrir and Mostrar each clear the other's value, so SetVisao
 * can tell from endereco which of the two to replay on a view that comes later. Scripts that
 * return values are wrapped so that their errors can be raised here, and page events come back
 * through Notificado, matched to their action by number.
 */
#include "nNavegador.h"
#include <QJsonArray>
#include <QJsonDocument>
#include <QUrl>

namespace {

const QString MarcaDeErro = "external.Erro", MarcaDeEvento = "external.Evento:";

QJsonValue ParaJson(const Variant &valor)
{
    switch (valor.Kind()) {
    case Variant::Nulo: return {};
    case Variant::Logico: return valor.AsBoolean();
    case Variant::Inteiro: return qint64(valor.AsInteger());
    case Variant::Real: return valor.AsFloat();
    case Variant::Lista: {
        QJsonArray itens;
        for (const Variant &item : valor.AsList())
            itens << ParaJson(item);
        return itens;
    }
    default: return valor.AsString();
    }
}

}

QString ValorParaJS(const Variant &valor)
{
    QJsonArray lista;
    lista << ParaJson(valor);
    // QJsonDocument takes only an array or an object at its top, so the value travels in a list of
    // one whose brackets are then cut off: ["a"] becomes "a".
    return QString::fromUtf8(QJsonDocument(lista).toJson(QJsonDocument::Compact).mid(1).chopped(1));
}

void TnNavegador::Abrir(const QString &pedido)
{
    // Checked before anything is stored, so a refused address leaves the present page as it was.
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

Variant TnNavegador::Avaliar(const QString &script) const
{
    if (!visao)
        return {};
    // The line break before the brace keeps a script that ends in a // comment from swallowing the
    // catch.
    const Variant valor =
        visao->Avaliar(QString("try{%1\n}catch(e){['%2', String(e?.message ?? e), String(e?.name ?? '')]}").arg(script, MarcaDeErro));
    if (valor.Kind() == Variant::Lista && valor[0].AsString() == MarcaDeErro)
        throw EScript(valor[1].AsString(), valor[2].AsString());
    return valor;
}

int TnNavegador::Ouvir(const QString &elemento, const QString &evento, std::function<void()> acao)
{
    const int numero = ++ultimoOuvinte;
    // When this script throws, EScript leaves the method before the action is stored.
    Avaliar(QString("(%1).addEventListener(%2, () => external.Notificar('%3%4'))")
                .arg(elemento, ValorParaJS(evento), MarcaDeEvento, QString::number(numero)));
    ouvintes[numero] = std::move(acao);
    return numero;
}

void TnNavegador::Notificado(const QString &texto) const
{
    // "external.Evento:7" runs action 7; a number that is no longer listened to is dropped
    // silently.
    if (!texto.startsWith(MarcaDeEvento)) {
        if (AoNotificar)
            AoNotificar(texto);
    } else if (const auto ouvinte = ouvintes.find(texto.mid(MarcaDeEvento.size()).toInt()); ouvinte != ouvintes.end()) {
        const std::function<void()> acao = ouvinte->second; // it may stop listening
        acao();
    }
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
