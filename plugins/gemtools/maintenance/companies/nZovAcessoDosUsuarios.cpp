#include "nZovAcessoDosUsuarios.h"
#include "nAcessoEmpresas.h"
#include "nCripto.h"
#include "nUtilDB.h"
#include <QRegularExpression>

namespace nZovManutencao {
namespace {

using TnLugares = std::set<TnLugar>;

TnLugares Liberados(TnClientDataSet &lugares, const QString &filtro)
{
    lugares.SetFiltered(false);
    lugares.SetFilter(filtro);
    lugares.SetFiltered(true);
    TnLugares liberados;
    lugares.ForEach([&] { liberados.insert({lugares.Fields(0).AsInteger(), lugares["CODIGOESTAB"].AsInteger()}); });
    return liberados;
}

bool Abrange(const TnLugar &todo, const TnLugar &parte)
{
    return todo.Empresa == parte.Empresa && (todo.Estab == 0 || todo.Estab == parte.Estab);
}

/// Replaces the code where the filter says "COLUMN = code", "<> code" or "in (…, code)".
QString TrocarCodigo(QString filtro, const QString &coluna, int64_t de, int64_t para)
{
    const QRegularExpression codigo(QString(R"((\b%1\b\]?\s*(?:=|<>|(?:not\s+)?in\s*\((?:\s*\d+\s*,)*?)\s*)0*%2\b)").arg(coluna).arg(de),
                                    QRegularExpression::CaseInsensitiveOption);
    for (auto achado = codigo.match(filtro); achado.hasMatch(); achado = codigo.match(filtro))
        filtro.replace(achado.capturedEnd(1), achado.capturedEnd() - achado.capturedEnd(1), QString::number(para));
    return filtro;
}

/// The filter, with exceptions for the places that it lets through or keeps out by mistake.
QString ComExcecoes(QString filtro, const TnLugares &liberados, const TnLugares &devidos, const TnLugares &todos)
{
    std::map<std::pair<bool, int64_t>, QStringList> errados; // by whether they are due, and company
    for (const TnLugar &lugar : todos)
        if (liberados.contains(lugar) != devidos.contains(lugar))
            errados[{devidos.contains(lugar), lugar.Empresa}] << QString::number(lugar.Estab);
    for (const auto &[grupo, estabs] : errados) {
        const auto [devido, empresa] = grupo;
        const bool inteira = std::ranges::count(todos, empresa, &TnLugar::Empresa) == estabs.size();
        filtro = QString(devido ? "(%1) or (%2%3)" : "(%1) and not (%2%3)")
                     .arg(filtro, QString("CodigoEmpresa = %1").arg(empresa),
                          inteira ? QString() : QString(" and CodigoEstab in (%1)").arg(estabs.join(", ")));
    }
    return filtro;
}

}

TnAcessoDosUsuarios::TnAcessoDosUsuarios()
{
    const auto lidos =
        ExecutarSQL("select CODIGOUSUARIO, NOMEUSUARIO, FILTROEMPRESA from USUARIO where FILTROEMPRESA is not null order by 2");
    const auto lugares = lidos->IsEmpty() ? nullptr : TnAcessoEmpresas::Lugares();
    for (; !lidos->Eof(); lidos->Next())
        try {
            const int64_t codigo = lidos->Fields(0).AsInteger();
            if (const QString filtro = DeCripto(lidos->Fields(2).AsString(), 1, QString::number(codigo)).trimmed(); !filtro.isEmpty())
                usuarios.push_back({codigo, lidos->Fields(1).AsString(), filtro, Liberados(*lugares, filtro)});
        } catch (const Exception &) {
            // A filter that can't be read lets its user in nowhere, under any code.
        }
}

void TnAcessoDosUsuarios::Seguir(const TnLugar &origem, const TnLugar &destino) const
{
    if (usuarios.empty())
        return;
    const auto lugares = TnAcessoEmpresas::Lugares();
    const TnLugares todos = Liberados(*lugares, "0 = 0");
    for (const TnUsuario &usuario : usuarios) {
        TnLugares devidos;
        for (const TnLugar &lugar : usuario.Liberados)
            devidos.insert(Abrange(origem, lugar) ? TnLugar{destino.Empresa, origem.Estab ? destino.Estab : lugar.Estab} : lugar);
        QString filtro = origem.Estab ? TrocarCodigo(usuario.Filtro, "CodigoEstab", origem.Estab, destino.Estab)
                                      : TrocarCodigo(usuario.Filtro, "CodigoEmpresa", origem.Empresa, destino.Empresa);
        if (Liberados(*lugares, filtro) != devidos) // it names a range, or other companies' establishments with that code
            filtro = ComExcecoes(usuario.Filtro, Liberados(*lugares, usuario.Filtro), devidos, todos);
        if (filtro != usuario.Filtro)
            UpDateValorCampo("USUARIO", "FILTROEMPRESA", Cripto(filtro, 1, QString::number(usuario.Codigo)), "CODIGOUSUARIO = :USUARIO",
                             {usuario.Codigo});
    }
}

QStringList TnAcessoDosUsuarios::ComAcessoDiferente(const TnLugar &origem, const TnLugar &destino) const
{
    QStringList nomes;
    for (const TnUsuario &usuario : usuarios) {
        const auto alcanca = [&](const TnLugar &todo) {
            return std::ranges::any_of(usuario.Liberados, [&](const TnLugar &lugar) { return Abrange(todo, lugar); });
        };
        if (alcanca(origem) != alcanca(destino))
            nomes << usuario.Nome;
    }
    return nomes;
}

}
