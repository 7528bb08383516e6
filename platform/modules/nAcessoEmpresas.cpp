#include "nAcessoEmpresas.h"
#include "nClientDataSet.h"
#include "nCripto.h"
#include "nDireitoUsuario.h"
#include "nExcecoes.h"
#include "nLeitorSQL.h"
#include "nLogDB.h"
#include "nPrograma.h"
#include "nSQLTexto.h"
#include "nSelecao.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include <QRegularExpression>
#include <chrono>
#include <span>

namespace {

/// What a field or parameter means by its name: "pCodigoEmpresaDestino", "pInclusionEmpresa". The company of a boleto's options is
/// another thing.
QRegularExpression NomesDe(const char *deQue, const char *lista)
{
    return QRegularExpression(QString("^P?(%1|(CODIGO|INCLUSION)%2S?((ORIG|DEST)[A-Z]*)?)$").arg(lista, deQue),
                              QRegularExpression::CaseInsensitiveOption);
}
bool EhNomeDeEmpresa(const QString &nome)
{
    static const QRegularExpression nomes = NomesDe("EMPRESA", "EMPRESAS|CODIGOEMP(ORIG|DEST)|CODIGO1"),
                                    naImobiliaria = NomesDe("EMPRESA", "EMPRESAS"); // there the others are an office
    return (PegarProduto() == 2 ? naImobiliaria : nomes).match(nome).hasMatch();
}
bool EhNomeDeEstab(const QString &nome)
{
    static const QRegularExpression nomes = NomesDe("ESTAB", "ESTABS|FILIAIS|CODIGOFILIAL(ORIG|DEST)[A-Z]*");
    return nomes.match(nome).hasMatch();
}

bool TemEntrada(const TField &campo, const char *entrada) { return !campo.Definicao.Dicionario.compare(entrada, Qt::CaseInsensitive); }
bool EhEmpresa(const TField &campo) { return TemEntrada(campo, "CODIGOEMPRESA") || EhNomeDeEmpresa(campo.FieldName); }
bool EhEstab(const TField &campo) { return TemEntrada(campo, "CODIGOESTAB") || EhNomeDeEstab(campo.FieldName); }

/// A list of codes, or the one code.
bool Cita(const TField &campo, int64_t codigo)
{
    if (campo.DataType < ftString)
        return campo.AsInteger() == codigo;
    return TnInclusao(campo.AsString()).Tem(codigo);
}

/// Whether a column has one of the codes, which are in order. Halving them takes a few comparisons for each row, where the engine would
/// go through the whole list; each cut lengthens the preparation.
QString UmDeles(const QString &coluna, std::span<const int64_t> codigos, int cortes = 5)
{
    constexpr size_t Poucos = 8;
    if (cortes > 0 && codigos.size() > Poucos) {
        const size_t meio = codigos.size() / 2;
        return QString("(%1 + 0 < %2 and %3 or %1 + 0 >= %2 and %4)")
            .arg(coluna, QString::number(codigos[meio]), UmDeles(coluna, codigos.first(meio), cortes - 1),
                 UmDeles(coluna, codigos.subspan(meio), cortes - 1));
    }
    QStringList lista;
    for (const int64_t codigo : codigos)
        lista << QString::number(codigo);
    return QuebrarFiltro(QString("%1 + 0 in (%2)").arg(coluna, lista.join(", ")));
}

/// What the log's entries say under some names.
class TnDitoNoLog {
public:
    TnDitoNoLog(TnDMConexao &log, bool (*ehDele)(const QString &nome))
    {
        // From one name to the next by the index: there are few of them and millions of values. "!" comes before all that continues a
        // name, and after its values.
        const auto todos = ExecutarSQL("execute block returns (NOME varchar(40)) as begin NOME = ''; while (NOME is not null) do begin "
                                       "NOME = (select min(NOMEPARAM) from LOGPARAMVALOR where NOMEPARAM > :NOME || '!'); suspend; end end",
                                       {}, log);
        todos->ForEach([&] {
            const QString nome = todos->Fields(0).AsString();
            if (!ehDele(nome))
                return;
            const auto lidos = ExecutarSQL("select CODIGOPARAM, VALORPARAM from LOGPARAMVALOR where NOMEPARAM = :NOME", {nome}, log);
            lidos->ForEach([&] { valores.emplace_back(lidos->Fields(0).AsInteger(), lidos->Fields(1).AsString()); });
        });
        std::ranges::sort(valores);
    }

    /// The condition that a column has the code of such a value; empty when there is none.
    QString Tem(const QString &coluna, const std::function<bool(const QString &valor)> &ehDisso) const
    {
        std::vector<int64_t> codigos;
        for (const auto &[codigo, valor] : valores)
            if (ehDisso(valor))
                codigos.push_back(codigo);
        if (codigos.empty())
            return {};
        // The key of an entry's values takes the first part, so that the others aren't read.
        return QString("%1 between %2 and %3 and %4")
            .arg(coluna, QString::number(codigos.front()), QString::number(codigos.back()), UmDeles(coluna, codigos));
    }

private:
    std::vector<std::pair<int64_t, QString>> valores; ///< by their code
};

/// The condition that an entry has none of these values. Its own are few, and found by its number.
QString SemValor(const QString &entrada, const QString &valores)
{
    return valores.isEmpty() ? "0 = 0" : QString("not exists (select 1 from LOGPARAM P where P.IDLOG = %1 and %2)").arg(entrada, valores);
}

/// Whether a value in the log, "7" or "1;3..5", names one of the codes. One that was cut off or can't be read may name any.
bool PodeCitar(const QString &valor, const std::function<bool(const TnInclusao &)> &cita)
{
    constexpr int Inteiro = 100; // longer ones are cut there
    try {
        return valor.size() >= Inteiro || (!valor.isEmpty() && cita(TnInclusao(valor)));
    } catch (const EConvertError &) {
        return true;
    }
}

}

TnAcessoEmpresas::TnAcessoEmpresas()
{
    if (DireitoUsuario().Administrador())
        return;
    const int64_t usuario = nDMConexao.CodigoUsuario;
    const Variant lidos = PegarValorCampo("USUARIO", "CODIGOUSUARIO, FILTROEMPRESA", "CODIGOUSUARIO = :USUARIO", {usuario});
    if (lidos[0].IsNull())
        throw Exception("Este usuário não existe mais. Entre de novo no sistema.");
    const QString guardado = lidos[1].AsString();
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

void TnAcessoEmpresas::ExigirTodas() const
{
    if (!livre && liberadas != todas)
        throw Exception("Isto alcança os dados de todas as empresas, e este usuário só trabalha com algumas delas.");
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

QString TnAcessoEmpresas::Condicao(const TnClientDataSet &dados, const QString &comando) const
{
    if (livre)
        return {};
    const auto coluna = [&](bool (*ehDela)(const TField &), int de) {
        for (int i = de; i < dados.FieldCount(); ++i)
            if (const TField &campo = dados.Fields(i); !campo.Calculado && ehDela(campo))
                return std::pair(PegarSqlCampoNomeCompl(campo.FieldName, comando), i);
        return std::pair(QString(), dados.FieldCount());
    };
    QStringList condicoes;
    QString estab = coluna(EhEstab, 0).first; // of the first company
    for (auto [empresa, i] = coluna(EhEmpresa, 0); !empresa.isEmpty(); std::tie(empresa, i) = coluna(EhEmpresa, i + 1))
        condicoes << Condicao(empresa, std::exchange(estab, {}));
    if (dados.FieldCount() > 0)
        condicoes << CondicaoDoLog(dados.Fields(0).Tabela, GetTableNameFromSQL(comando));
    condicoes.removeAll({});
    return condicoes.join(" and ");
}

QString TnAcessoEmpresas::CondicaoDoLog(const QString &tabela, const QString &apelido, TnDMConexao *banco) const
{
    // The values and the texts are there for the entries.
    static const std::map<QString, QString> DasEntradas = {{"LOGGERAL", {}},
                                                           {"LOGPARAM", {}},
                                                           {"LOGPARAMVALOR", "LOGPARAM L where L.CODIGOPARAM = %1.CODIGOPARAM"},
                                                           {"LOGDESCR", "LOGGERAL L where L.CODIGOLOGDESCR = %1.CODIGOLOGDESCR"}};
    const auto entradas = DasEntradas.find(tabela.toUpper());
    if (livre || entradas == DasEntradas.end())
        return {};
    const bool propria = entradas->second.isEmpty();
    const QString id = (propria ? apelido : "L") + ".IDLOG";
    TnDMConexao &log = banco ? *banco : TnLogDBGerente().ConexaoLog();
    const TnDitoNoLog empresas(log, EhNomeDeEmpresa), estabs(log, EhNomeDeEstab);
    // A company that was deleted belongs to nobody any more.
    const auto fechada = [&](const QString &valor) {
        if (int64_t codigo; TryStrToInt(valor, codigo))
            return codigo != 0 && !liberadas.contains(codigo);
        return PodeCitar(valor, [&](const TnInclusao &lista) {
            return std::ranges::any_of(todas, [&](const auto &empresa) { return Negada(empresa.first) && lista.Tem(empresa.first); });
        });
    };
    QStringList condicoes{SemValor(id, empresas.Tem("P.CODIGOPARAM", fechada))};
    for (const auto &[empresa, abertos] : liberadas)
        if (!Inteira(empresa)) {
            const QString dela = empresas.Tem("P.CODIGOPARAM", [&](const QString &valor) {
                return PodeCitar(valor, [&](const TnInclusao &lista) { return lista.Tem(empresa); });
            });
            const QString estabFechado = estabs.Tem("P.CODIGOPARAM", [&](const QString &valor) {
                return PodeCitar(valor, [&](const TnInclusao &lista) {
                    return std::ranges::any_of(todas.at(empresa),
                                               [&](int64_t estab) { return Negada(empresa, estab) && lista.Tem(estab); });
                });
            });
            condicoes << u'(' + SemValor(id, dela) + " or " + SemValor(id, estabFechado) + u')';
        }
    const QString condicao = condicoes.join(" and ");
    if (propria)
        return condicao;
    const QString existe = QString("exists (select 1 from %1 and %2)").arg(entradas->second.arg(apelido), condicao);
    // All entries with the value of a closed company are closed, and there may be very many: they needn't be gone through.
    const QString proprio =
        tabela.compare("LOGPARAMVALOR", Qt::CaseInsensitive) ? QString() : empresas.Tem(apelido + ".CODIGOPARAM", fechada);
    return proprio.isEmpty() ? existe : QString("not (%1) and %2").arg(proprio, existe);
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
