#pragma once
#include "nAoGravarTabela.h"
#include "nFieldMapper.h"
#include "nUtilitarios.h"
#include <optional>
#include <set>
#include <tuple>

// What the configuration caches are made of.
//
// A cache is an object of which the process has one. Callers set its key, which reads nothing, and ask its getters. Each of
// these first sees to it that the rows of the key are here; while the key stays the same, that costs no statement.
//
//     TnUtilLucroReal &ControleLucroReal() { return TnSingleton<TnUtilLucroReal>::GetInstance(); }
//     void ControleLucroRealDestroy() { TnSingleton<TnUtilLucroReal>::ReleaseInstance(); }
//
// A new cache says which columns it reads (a TnMapa) and what they mean, as nUtilLucroReal_U.h does. The rest is here; choose
// by how the table is asked:
//
//     TnDadosChave   what a company or establishment has set                            CFGEMPRESAFIS, CFGSEFPE
//     TnOpcoes       dated rows, asked with a date: the row in force then answers       OPCAOICMSPE, OPCAOIPI
//     TnUtilOpcao    dated rows whose callers first take the option's own date          OPCAOLUCROREAL
//     TnTabelaCtb    the accounting table under which a tax is posted                   TABELACTBFISIMPOSTO
//     TnRegistros    rows of a registry, found one by one, added, changed and written   MUNICIPIO, PRODUTO
class TnDMClientDataSet;

namespace nUtilCache_U {

/// The rows of one key. Its parts are the statement's parameters, in their order:
///
///     TnDadosChave<int64_t> cfg{"select * from CFGEMPRESAFIS where CODIGOEMPRESA = :EMPRESA"};
///     cfg.Carregar(empresa);
///     return cfg.PegarMapper<TMapCfgEmpresaFis>().DMED.AsBoolean();
///
/// Without a row every column reads 0, false or "".
template <class... Partes> class TnDadosChave : public TnClientDataSet {
public:
    explicit TnDadosChave(const QString &sql) { CommandText = sql; }

    /// Reads the rows unless those of this key are here, and answers whether it did. `forcar` reads in any case: pass
    /// ForcaRefresh, or EhCloud() where other users change the rows between two questions.
    bool Carregar(const Partes &...chave, bool forcar = false)
    {
        if (!forcar && carregada == std::tuple<Partes...>(chave...))
            return false;
        // Whatever fails from here on, the rows of the last key don't answer for this one.
        LimparChave();
        Close();
        Params = VariantList{chave...};
        Open();
        carregada.emplace(chave...);
        ++leituras;
        return true;
    }
    /// The next question reads again.
    void LimparChave() { carregada.reset(); }
    /// How often rows were read. What was made of them is out of date as soon as this changes.
    int Leituras() const { return leituras; }

private:
    std::optional<std::tuple<Partes...>> carregada;
    int leituras = 0;
    TnAoGravarTabela aoMudar{{}, [this] { LimparChave(); }};
};

// ---- dated options. A row counts from its date on: it adopts a regime (1 in its adoption column) or leaves it (0).

/// Where the tables differ in what they take for the option in force.
struct TnRegraOpcao {
    /// From when on an exit counts.
    enum TnSaida { DiaSeguinte, NoDia, Nunca } Saida = DiaSeguinte;
    /// The only row of a key is in force whatever its date and the one asked for: always, if it adopts, or not at all.
    enum TnUnica { Sempre, SeAdota, Comum } Unica = Sempre;
    /// Of several adoptions without an exit between them the first one is meant, not the last.
    bool Ingresso = false;
    bool operator==(const TnRegraOpcao &) const = default;
};

/// A table of dated options. Most are named after their regime: "IPI" is OPCAOIPI with DATAIPI and APURAIPI.
struct TnTabelaOpcao {
    TnTabelaOpcao(const char *regime);
    TnTabelaOpcao(const QString &tabela, const QString &data, const QString &apura) : Tabela(tabela), Data(data), Apura(apura) {}
    QString Select(const TnMapa &colunas, const QString &condicao) const;

    QString Tabela, Data;
    QString Apura; ///< empty: the table has no exits
};

/// Moves to the row in force at the date and answers whether there is one. The rows stand in the order of their dates.
bool ProcurarOpcao(TnClientDataSet &opcoes, const TnTabelaOpcao &tabela, TDateTime referencia, TnRegraOpcao regra = {});
/// Moves to the first adoption after the date, else to the last one up to it.
bool ProcurarAdesao(TnClientDataSet &opcoes, const TnTabelaOpcao &tabela, TDateTime dataInicial);
/// Moves to the last exit.
bool ProcurarSaida(TnClientDataSet &opcoes, const TnTabelaOpcao &tabela);
/// The date of a company's latest option up to a day, if it adopts the regime, else none. Where establishments have options of
/// their own, one that adopts is enough.
TDateTime UltimaAdesao(const TnTabelaOpcao &tabela, int64_t empresa, TDateTime ate = DataFinalAberta());

/// Dated options that are asked with a date:
///
///     TnOpcoes<TMapOpcao, int64_t, int> opcoes{"ICMSPE", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB"};
///
///     int TnUtilICMSPE::TipoApuracao()
///     {
///         opcoes.Carregar(CodigoEmpresa, CodigoEstab);
///         const TMapOpcao *opcao = opcoes.EmVigor(DataOpcao, {.Unica = TnRegraOpcao::Comum});
///         return opcao ? opcao->TIPOAPURACAO.AsInteger() : 0;
///     }
///
/// TMapOpcao names the columns, those of the date and the adoption among them.
template <class TMapOpcao, class... Partes> class TnOpcoes : public TnDadosChave<Partes...> {
public:
    TnOpcoes(const TnTabelaOpcao &tabela, const QString &condicao)
        : TnDadosChave<Partes...>(tabela.Select(TMapOpcao(), condicao)), tabela(tabela), mapa(this->template PegarMapper<TMapOpcao>())
    {
        this->AfterOpen = [this](TnClientDataSet &) { procurada.reset(); };
    }

    /// Nothing when no option is in force. Another date costs no statement.
    const TMapOpcao *EmVigor(TDateTime referencia, TnRegraOpcao regra = {})
    {
        const std::tuple pergunta(referencia, regra);
        if (procurada != pergunta || (achou && this->GetBookmark() != achada)) {
            achou = ProcurarOpcao(*this, tabela, referencia, regra);
            achada = this->GetBookmark();
            procurada = pergunta;
        }
        return achou ? &mapa : nullptr;
    }

private:
    const TnTabelaOpcao tabela;
    const TMapOpcao &mapa;
    std::optional<std::tuple<TDateTime, TnRegraOpcao>> procurada;
    bool achou = false;
    TnClientDataSet::TBookmark achada = 0;
};

/// A tax as an option has it: whether it is assessed and, only then, under which code and variation.
struct TnImposto {
    TnImposto() = default;
    TnImposto(const TnCampoMapa &apura, const TnCampoMapa &codigo, const TnCampoMapa &variacao)
    {
        if ((Apura = apura.AsBoolean())) {
            Codigo = codigo.AsInteger();
            Variacao = int(variacao.AsInteger());
        }
    }
    bool Apura = false;
    int64_t Codigo = 0, Variacao = 0;
};

/// The accounting table under which a tax is posted.
class TnTabelaCtb {
public:
    explicit TnTabelaCtb(const char *coluna = "CODIGOTABCTBFIS") : coluna(coluna) {}
    /// 0 when the tax has none. One that isn't assessed leaves the company's last answer as it is.
    /// The table is read again when the company or the tax changes, and when the options were read again (Leituras()).
    int Pegar(int64_t empresa, const TnImposto &imposto, int leitura);
    /// Forgets the last answer too.
    void Limpar();

private:
    const char *coluna;
    int64_t empresaAnterior = 0;
    int leituraAnterior = 0;
    TnDadosChave<int64_t, int, int> linha{"select CODIGOTABCTBFIS, CODIGOTABCTBFISADICIONAL from TABELACTBFISIMPOSTO "
                                          "where CODIGOEMPRESA = :EMPRESA and CODIGOIMPOSTO = :IMPOSTO and VARIACAOIMPOSTO = :VARIACAO"};
};

/// The options of a company that callers use in two steps: they take the date of the option in force, and ask the getters
/// with it.
///
///     auto &lucroReal = ControleLucroReal();
///     lucroReal.CodigoEmpresa = empresa;
///     lucroReal.DataFinal = fim;
///     if (const TDateTime opcao = lucroReal.ProcurarDataOpcao(data))
///         regime = lucroReal.RegimeApuracao(opcao);
///
/// Any other date finds no row, and the getters answer 0, false and "".
template <class TMapOpcao> class TnUtilOpcao {
public:
    int64_t CodigoEmpresa = 0;
    TDateTime DataInicial;
    TDateTime DataFinal;       ///< later options are not seen
    bool ForcaRefresh = false; ///< while it is set, every question reads again

    /// None when the company isn't in the regime at the date.
    TDateTime ProcurarDataOpcao(TDateTime referencia, TnRegraOpcao regra = {})
    {
        return CriarListaDataOpcao().EmVigor(referencia, regra) ? DataAtual() : TDateTime();
    }
    /// The first adoption within the period, else the last one before it.
    TDateTime PegarDataOpcaoInicial() { return ProcurarAdesao(CriarListaDataOpcao(), tabela, DataInicial) ? DataAtual() : TDateTime(); }
    /// The last exit up to the end of the period.
    TDateTime PegarDataOpcaoFinal() { return ProcurarSaida(CriarListaDataOpcao(), tabela) ? DataAtual() : TDateTime(); }

    void LimparDados()
    {
        CodigoEmpresa = 0;
        DataInicial = DataFinal = {};
        curDataOpcao.LimparChave();
        curOpcao.LimparChave();
    }

protected:
    explicit TnUtilOpcao(const TnTabelaOpcao &tabela)
        : tabela(tabela), curDataOpcao(tabela, QString("CODIGOEMPRESA = :EMPRESA and %1 <= :DATAFINAL").arg(tabela.Data)),
          curOpcao(tabela.Select(TMapOpcao(), QString("CODIGOEMPRESA = :EMPRESA and %1 = :DATAOPCAO").arg(tabela.Data)))
    {}

    /// The row of exactly that date.
    const TMapOpcao &Opcao(TDateTime opcao)
    {
        curOpcao.Carregar(CodigoEmpresa, opcao.Data(), ForcaRefresh);
        return mapa;
    }
    /// The company's rows up to DataFinal.
    TnOpcoes<TMapOpcao, int64_t, TDateTime> &CriarListaDataOpcao()
    {
        curDataOpcao.Carregar(CodigoEmpresa, DataFinal.Data(), ForcaRefresh);
        return curDataOpcao;
    }
    int TabelaCtb(TnTabelaCtb &tabelaCtb, const TnImposto &imposto)
    {
        return tabelaCtb.Pegar(CodigoEmpresa, imposto, curDataOpcao.Leituras() + curOpcao.Leituras());
    }
    /// Whether the latest option of a company, of whatever date, adopts the regime.
    bool ExisteOpcao(int64_t empresa) const { return !UltimaAdesao(tabela, empresa).Vazia(); }

private:
    TDateTime DataAtual() const { return curDataOpcao[tabela.Data].AsDateTime(); }
    const TnTabelaOpcao tabela;

protected:
    TnOpcoes<TMapOpcao, int64_t, TDateTime> curDataOpcao; ///< stands on the row that the last search found
    TnDadosChave<int64_t, TDateTime> curOpcao;

private:
    const TMapOpcao &mapa = curOpcao.template PegarMapper<TMapOpcao>();
    TnAoGravarTabela aoGravar{{tabela.Tabela}, [this] {
                                  curDataOpcao.LimparChave();
                                  curOpcao.LimparChave();
                              }};
};

/// Rows of a registry table, kept as they are asked for.
///
///     TnRegistros municipios{"MUNICIPIO"};
///     if (municipios.Encontrar("CODIGORAIS", {4209102}))
///         nome = municipios.Valor("NOMEMUNIC").AsString();
///
/// Rows that are appended or edited here are found like the others, and wait for Gravar().
class TnRegistros : public TnClientDataSet {
public:
    explicit TnRegistros(const QString &tabela);

    /// Moves to the first row that has the values in the fields (joined by ";"). What isn't here is fetched.
    bool Encontrar(const QString &campos, const VariantList &valores) { return Localizar(campos, valores) || Buscar(campos, valores); }
    /// The same among the rows that are here.
    bool Localizar(const QString &campos, const VariantList &valores, int opcoes = loExato)
    {
        EsquecerAntigos();
        return Achou = Locate(campos, valores, opcoes);
    }
    /// Fetches all rows with these values; without fields, the whole table.
    bool Buscar(const QString &campos = {}, const VariantList &valores = {});
    /// The same, unless it was done since Limpar().
    bool BuscarUmaVez(const QString &campos, const VariantList &valores);
    /// Whether each search goes to the database only once, also when it found nothing, until Limpar().
    bool LembrarBuscas = true;
    /// Whether the last search found its row, on which it stands. A search of another kind sets it itself.
    bool Achou = false;
    /// A column of that row; missing when there is none.
    Variant Valor(const QString &campo) const { return Achou ? FieldByName(campo).AsVariant() : Variant(); }

    // For whoever wrote such a row: the one here follows, and nothing is written. Inserir answers whether it was missing here,
    // the others whether it was here.
    bool InserirRegisro(const QString &campos, const VariantList &valores);
    bool AtualizarRegistro(const QString &campos, const VariantList &valores);
    bool ExcluirRegistro(const QString &campos, const VariantList &valores);

    /// Writes what was appended and edited, in one transaction, and answers how many rows. A changed row is found by its key
    /// alone. When one is refused nothing is written: the rows are as they were before the changes, and the refusal is
    /// raised; GravarCDS would leave them pending. OnReconcileError may correct a row first, and AfterUpdateRecord writes what
    /// belongs to it, such as the audit log.
    int Gravar();
    /// Forgets all rows, pending ones too.
    void Limpar();

private:
    bool Ler(const QString &campos, const VariantList &valores);

    void EsquecerAntigos();

    std::set<QString> buscas;
    int64_t gravouCom = -1; ///< the connection's count of rollbacks when rows were written inside the caller's transaction
    bool alterados = false; ///< by a registry of this program
    TnAoGravarTabela aoGravar;
};

/// The open consultation of a registry, by its class; nothing when it isn't open.
TnDMClientDataSet *ConsultaAberta(const QString &classe);

/// Missing, 0 or an empty text.
bool Vazio(const Variant &valor);

// ---- records: a row as callers hand it to a writer. The columns are listed once, each with its type and, after it, its
// first value:
//
//     #define N_PESSOA(COLUNA) COLUNA(QString, NOMEPESSOA) COLUNA(int, ORIGEMDADO, 3)
//     struct TPessoaRecord { N_RECORD(N_PESSOA) };
//
//     pessoa.ParaCada([&](const char *coluna, const auto &valor) { linha[coluna] = valor; });
#define N_RECORD(COLUNAS) \
    COLUNAS(N_RECORD_MEMBRO) \
    template <class Acao> void ParaCada(Acao acao) { COLUNAS(N_RECORD_ACAO) } \
    template <class Acao> void ParaCada(Acao acao) const { COLUNAS(N_RECORD_ACAO) }
#define N_RECORD_MEMBRO(tipo, nome, ...) tipo nome{__VA_ARGS__};
#define N_RECORD_ACAO(tipo, nome, ...) acao(#nome, nome);
/// The same columns in a TnMapa.
#define N_RECORD_CAMPO(tipo, nome, ...) N_CAMPO(nome);

}
