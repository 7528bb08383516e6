#pragma once
#include "nAoGravarTabela.h"
#include "nUtilCache_U.h"
#include <array>
#include <unordered_map>

// Caches whose getters are the columns of one row. The class is then a table of these, with what each answers without a row:
//
//     class TnUtilIPI : public TnGettersOpcao<int64_t, int64_t> {
//     public:
//         N_GETTER(int64_t, TipoLivro);
//         N_GETTER(int64_t, PeriodoApuracao, .Coluna = "PERIODOAPUIPI", .Padrao = 3);
//
//     private:
//         bool Posicionar() override { return Procurar(DataInicial, CodigoEmpresa, CodigoEstab); }
//     };
//
// Callers write ipi.TipoLivro(). No value is kept apart from its row, so none can stay behind from another company.
namespace nUtilGetters_U {

/// A column as a getter reads it.
struct TnColuna {
    const char *Coluna = nullptr; ///< unless it is named as the getter
    Variant Padrao;               ///< without a row
    int64_t SeVazio = 0;          ///< of a whole number whose column holds none
    bool Avalia = true;           ///< false: the getter answers from the row that the last question found
    TnFieldType Tipo = ftUnknown; ///< what the getter answers; it sets this itself
};

class TnGetters {
public:
    TnGetters() = default;
    TnGetters(const TnGetters &) = delete;
    virtual ~TnGetters() = default;

    /// One for each getter, in their order.
    const std::vector<TnColuna> &Colunas() const { return colunas; }

    /// T is bool (the column holds 1), int64_t, an enumeration, double, QString or TDateTime.
    template <class T> class TnGetter {
    public:
        TnGetter(TnGetters &dono, const char *nome, TnColuna coluna) : dono(dono), posicao(dono.Incluir(nome, std::move(coluna), Tipo())) {}

        T operator()() const
        {
            if (dono.colunas[posicao].Avalia)
                dono.Avaliar();
            return Ultimo();
        }
        /// As the last question left it.
        T Ultimo() const
        {
            const Variant valor = dono.Valor(posicao);
            if constexpr (std::is_same_v<T, bool>)
                return VarToIntDef(valor) == 1;
            else if constexpr (std::is_same_v<T, double>)
                return valor.AsFloat();
            else if constexpr (std::is_same_v<T, QString>)
                return valor.AsString();
            else if constexpr (std::is_same_v<T, TDateTime>)
                return valor.AsDateTime();
            else
                return T(VarToIntDef(valor, dono.temLinha ? dono.colunas[posicao].SeVazio : 0));
        }

    private:
        static constexpr TnFieldType Tipo()
        {
            return std::is_same_v<T, bool>     ? ftBoolean
                : std::is_same_v<T, double>    ? ftFloat
                : std::is_same_v<T, QString>   ? ftString
                : std::is_same_v<T, TDateTime> ? ftDate
                                               : ftLargeint;
        }
        TnGetters &dono;
        const size_t posicao;
    };

protected:
    /// Loads what the key asks for and moves to the row that answers; false when there is none.
    virtual bool Posicionar() = 0;
    /// The same, for the getters. After a failure they have no row.
    bool Avaliar()
    {
        temLinha = false;
        return temLinha = Posicionar();
    }
    /// Loads the rows that the getters read.
    template <class... Partes>
    void Carregar(nUtilCache_U::TnDadosChave<Partes...> &dados, bool forcar, const std::type_identity_t<Partes> &...chave)
    {
        const bool tinha = std::exchange(temLinha, false);
        if (dados.Carregar(chave..., forcar) || campos.size() != colunas.size())
            Ligar(dados);
        else
            temLinha = tinha;
    }

private:
    size_t Incluir(const char *nome, TnColuna coluna, TnFieldType tipo);
    void Ligar(const TnClientDataSet &dados);
    Variant Valor(size_t posicao) const { return temLinha ? campos[posicao]->AsVariant() : colunas[posicao].Padrao; }

    std::vector<TnColuna> colunas;
    std::vector<const TField *> campos;
    bool temLinha = false;
};

#define N_GETTER(tipo, nome, ...) \
    TnGetter<tipo> nome \
    { \
        *this, #nome, { __VA_ARGS__ } \
    }
/// A getter that also answers with "Get" before its name.
#define N_PROPRIEDADE(tipo, nome, ...) \
    tipo Get##nome() { return nome(); } \
    N_GETTER(tipo, nome, __VA_ARGS__)
/// The code and the variation under which a tax is due: CodigoImpostoDIFA and VariacaoImpostoDIFA.
#define N_IMPOSTO(imposto) \
    N_GETTER(int64_t, CodigoImposto##imposto); \
    N_GETTER(int64_t, VariacaoImposto##imposto)
/// The same where getters are spelt as their columns: CODIGOIMPOSTODIFA and VARIACAOIMPOSTODIFA.
#define N_IMPOSTO_MAIUSCULO(imposto) \
    N_GETTER(int64_t, CODIGOIMPOSTO##imposto); \
    N_GETTER(int64_t, VARIACAOIMPOSTO##imposto)

/// The accessor of a cache and the routine that releases it, for its source.
#define N_CONTROLE(classe, controle) \
    classe &controle() { return TnSingleton<classe>::GetInstance(); } \
    void controle##Destroy() { TnSingleton<classe>::ReleaseInstance(); }

inline constexpr const char *DaEmpresa = "CODIGOEMPRESA = :EMPRESA";
inline constexpr const char *DoEstab = "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB";

/// The latest row up to the date decides: an exit counts on its own day.
inline constexpr nUtilCache_U::TnRegraOpcao UltimaOpcao{.Saida = nUtilCache_U::TnRegraOpcao::NoDia,
                                                        .Unica = nUtilCache_U::TnRegraOpcao::Comum};

/// The getters read the dated option that is in force. The parts of the key are the parameters of the condition.
template <class... Partes> class TnGettersOpcao : public TnGetters {
public:
    /// The next question reads again, as it does after a registry of this program wrote to the table.
    void LimparChave() { opcoes.LimparChave(); }

protected:
    TnGettersOpcao(const nUtilCache_U::TnTabelaOpcao &tabela, const QString &condicao, nUtilCache_U::TnRegraOpcao regra = UltimaOpcao)
        : opcoes(tabela, condicao), regra(regra), aoGravar({tabela.Tabela}, [this] { LimparChave(); })
    {
        opcoes.CommandText = QString("select * from %1 where %2 order by %3").arg(tabela.Tabela, condicao, tabela.Data);
    }
    bool Procurar(TDateTime referencia, const Partes &...chave)
    {
        Carregar<Partes...>(opcoes, false, chave...);
        return opcoes.EmVigor(referencia, regra);
    }

    nUtilCache_U::TnOpcoes<TnMapa, Partes...> opcoes;

private:
    const nUtilCache_U::TnRegraOpcao regra;
    TnAoGravarTabela aoGravar;
};

/// The getters read an establishment's only row of a table, which is loaded as soon as the key is set. While a part of the key
/// is 0 nothing is read, and the values stay.
class TnGettersEstab : public TnGetters {
public:
    int64_t CodigoEmpresa() const { return codigoEmpresa; }
    int64_t CodigoEstab() const { return codigoEstab; }
    void SetCodigoEmpresa(int64_t codigo);
    void SetCodigoEstab(int64_t codigo);
    /// The next key that is set is read again.
    void LimparChave() { cdsDados.LimparChave(); }

protected:
    explicit TnGettersEstab(const QString &tabela) : cdsDados(QString("select * from %1 where %2").arg(tabela, DoEstab)) {}

private:
    bool Posicionar() override { return cdsDados.Active() && !cdsDados.IsEmpty(); }
    void VerificarCarregarDados();

    int64_t codigoEmpresa = 0, codigoEstab = 0;
    nUtilCache_U::TnDadosChave<int64_t, int64_t> cdsDados;
};

/// Values by several codes, for what an import asks once for each item.
struct TnHashCodigos {
    template <size_t N> size_t operator()(const std::array<int64_t, N> &codigos) const { return qHashBits(codigos.data(), sizeof codigos); }
};
template <size_t N, class T> using TnPorCodigos = std::unordered_map<std::array<int64_t, N>, T, TnHashCodigos>;

/// The value that a map has for the key, or nothing.
template <class Mapa> const typename Mapa::mapped_type *Achar(const Mapa &mapa, const typename Mapa::key_type &chave)
{
    const auto item = mapa.find(chave);
    return item == mapa.end() ? nullptr : &item->second;
}

}
