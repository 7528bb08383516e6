#include "nAcessoEmpresas.h"
#include "nClientDataSet.h"
#include "nCripto.h"
#include "nDireitoUsuario.h"
#include "nExcecoes.h"
#include "nPrograma.h"
#include "nSelecao.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include <QRegularExpression>
#include <chrono>

namespace {

/// What a field or parameter means by its name or entry: "pCodigoEmpresaDestino", "pInclusionEmpresa". The company of a boleto's
/// options is another thing.
bool EhCodigo(const TField &campo, const char *deQue, const char *lista)
{
    const QRegularExpression nomes(QString("^P?(%1|(CODIGO|INCLUSION)%2S?((ORIG|DEST)[A-Z]*)?)$").arg(lista, deQue),
                                   QRegularExpression::CaseInsensitiveOption);
    return !campo.Definicao.Dicionario.compare(QString("CODIGO%1").arg(deQue), Qt::CaseInsensitive)
        || nomes.match(campo.FieldName).hasMatch();
}
bool EhEmpresa(const TField &campo)
{
    return EhCodigo(campo, "EMPRESA", PegarProduto() == 2 ? "EMPRESAS" : "EMPRESAS|CODIGOEMP(ORIG|DEST)"); // there it is an office
}
bool EhEstab(const TField &campo) { return EhCodigo(campo, "ESTAB", "ESTABS|FILIAIS|CODIGOFILIAL(ORIG|DEST)[A-Z]*"); }

/// A list of codes, or the one code.
bool Cita(const TField &campo, int64_t codigo)
{
    if (campo.DataType < ftString)
        return campo.AsInteger() == codigo;
    return TnInclusao(campo.AsString()).Tem(codigo);
}

}

TnAcessoEmpresas::TnAcessoEmpresas()
{
    if (DireitoUsuario().Administrador())
        return;
    const int64_t usuario = nDMConexao.CodigoUsuario;
    const QString guardado = PegarValorCampo("USUARIO", "FILTROEMPRESA", "CODIGOUSUARIO = :USUARIO", {usuario}).AsString();
    if (guardado.isEmpty())
        return;
    // A window reads many lists at once; a new establishment can wait for the next one.
    struct TnLido {
        QStringList Chave;
        std::chrono::steady_clock::time_point Quando;
        std::optional<TnAcessoEmpresas> Acesso;
    };
    static thread_local TnLido lido;
    const QStringList chave{nDMConexao.Config().Servidor, nDMConexao.Config().Banco, QString::number(usuario), guardado};
    const auto agora = std::chrono::steady_clock::now();
    if (!lido.Acesso || lido.Chave != chave || agora - lido.Quando > std::chrono::seconds(2))
        try {
            lido = {chave, agora, TnAcessoEmpresas(DeCripto(guardado, 1, QString::number(usuario)))};
        } catch (const Exception &erro) {
            throw Exception("O filtro de acesso deste usuário não pode ser aplicado: " + erro.Message());
        }
    *this = *lido.Acesso;
}

TnAcessoEmpresas::TnAcessoEmpresas(const QString &filtro) { Ler(filtro); }

std::unique_ptr<TnClientDataSet> TnAcessoEmpresas::Lugares()
{
    // A company that has no establishment yet can be worked on too.
    return ExecutarSQL("select M.CODIGOEMPRESA, M.NOMEEMPRESA, E.* from EMPRESA M left join ESTAB E on E.CODIGOEMPRESA = M.CODIGOEMPRESA");
}

void TnAcessoEmpresas::Ler(const QString &filtro)
{
    livre = filtro.trimmed().isEmpty();
    if (livre)
        return;
    const auto linhas = Lugares();
    const auto juntar = [&](TnLugares &lugares) {
        linhas->ForEach([&] { lugares[linhas->Fields(0).AsInteger()].insert((*linhas)["CODIGOESTAB"].AsInteger()); });
    };
    juntar(todas);
    linhas->SetFilter(filtro.trimmed());
    linhas->SetFiltered(true);
    juntar(liberadas);
}

bool TnAcessoEmpresas::Negada(int64_t empresa) const { return !livre && todas.contains(empresa) && !liberadas.contains(empresa); }

bool TnAcessoEmpresas::Negada(int64_t empresa, int64_t estab) const
{
    const auto tem = [&](const TnLugares &lugares) {
        const auto lugar = lugares.find(empresa);
        return lugar != lugares.end() && lugar->second.contains(estab);
    };
    return !livre && tem(todas) && !tem(liberadas);
}

bool TnAcessoEmpresas::Inteira(int64_t empresa) const { return liberadas.at(empresa) == todas.at(empresa); }

QString TnAcessoEmpresas::Condicao(const QString &colunaEmpresa, const QString &colunaEstab) const
{
    if (livre)
        return {};
    QStringList inteiras, partes{QString("%1 is null or %1 = 0").arg(colunaEmpresa)};
    for (const auto &[empresa, estabs] : liberadas) {
        if (colunaEstab.isEmpty() || Inteira(empresa)) {
            inteiras << QString::number(empresa);
            continue;
        }
        QStringList codigos;
        for (const int64_t estab : estabs)
            codigos << QString::number(estab);
        partes << QString("(%1 = %2 and (%3 is null or %3 in (%4)))").arg(colunaEmpresa).arg(empresa).arg(colunaEstab, codigos.join(", "));
    }
    if (!inteiras.isEmpty())
        partes << QuebrarFiltro(QString("%1 in (%2)").arg(colunaEmpresa, inteiras.join(", ")));
    return u'(' + partes.join(" or ") + u')';
}

void TnAcessoEmpresas::Exigir(TnClientDataSet &dados, bool completar) const
{
    if (livre)
        return;
    TnLugares negadas;
    VariantList abertas;
    for (const auto &[empresa, estabs] : todas)
        if (liberadas.contains(empresa))
            abertas.push_back(empresa);
        else
            negadas[empresa];
    Variant primeira = Selecao().Param("CodigoEmpresa"); // the one that establishments belong to
    bool nomeada = false;
    for (int i = 0; i < dados.FieldCount(); ++i)
        if (TField &campo = dados.Fields(i); !campo.Calculado && EhEmpresa(campo)) {
            Exigir(campo, negadas, abertas, completar);
            if (!std::exchange(nomeada, true))
                primeira = campo.AsVariant();
        }
    const int64_t empresa = VarToIntDef(primeira);
    if (!liberadas.contains(empresa) || Inteira(empresa))
        return;
    TnLugares negados;
    VariantList abertos;
    for (const int64_t estab : todas.at(empresa))
        if (liberadas.at(empresa).contains(estab))
            abertos.push_back(estab);
        else
            negados[estab];
    for (int i = 0; i < dados.FieldCount(); ++i)
        if (TField &campo = dados.Fields(i); !campo.Calculado && EhEstab(campo))
            Exigir(campo, negados, abertos, completar);
}

void TnAcessoEmpresas::Exigir(TField &campo, const TnLugares &negados, const VariantList &abertos, bool completar) const
{
    const bool vazio = campo.IsNull() || campo.AsString().trimmed().isEmpty() || (campo.DataType < ftString && !campo.AsInteger());
    if (!vazio) {
        for (const auto &[codigo, resto] : negados)
            if (Cita(campo, codigo))
                throw EnField(campo, QString("%1 %2 não está liberada para este usuário.").arg(campo.Caption()).arg(codigo));
        return;
    }
    if (!completar || negados.empty() || campo.Required)
        return;
    if (campo.DataType >= ftString)
        campo = MontarInclusao(abertos);
    else if (abertos.size() == 1)
        campo = abertos.front();
    else if (campo.Definicao.Visible && campo.Definicao.Enabled)
        throw EnField(campo, QString("Informe o campo \"%1\": este usuário não trabalha com todas as empresas.").arg(campo.Caption()));
}
