#include "nLinkCampo.h"
#include "nDMClientDataSet.h"
#include "nDicionario.h"
#include "nExcecoes.h"
#include "nLeitorSQL.h"
#include "nLogDB.h"
#include "nNumeroProprio.h"
#include "nPosicaoLida.h"
#include "nSelecao.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QScopedValueRollback>
#include <QSet>
#include <bit>

namespace {

QString PrimeiraMostrada(const TField &codigo) { return codigo.Definicao.LinkLookupResultField.section(u';', 0, 0).trimmed(); }

/// The declared links of a class, on columns of its statement.
void ConfigurarLinks(TnClientDataSet &linha, const TnDeclaracao &declaracao)
{
    for (const auto &declarado : declaracao.Fields)
        if (TField *campo = linha.FindField(declarado.Nome))
            Dicionario().Configurar(*campo, declaracao, declarado.Propriedades);
}

/// The code whose description goes by this name.
TField *Descrito(const TnClientDataSet &linha, const QString &coluna)
{
    for (int i = 0; i < linha.FieldCount(); ++i)
        if (TField &codigo = linha.Fields(i);
            !codigo.Definicao.LinkLookupDataSetNome.isEmpty() && !PrimeiraMostrada(codigo).compare(coluna, Qt::CaseInsensitive))
            return &codigo;
    return nullptr;
}

/// The columns of a consultation's statement with their links, and no rows.
std::unique_ptr<TnClientDataSet> Estrutura(const TnClasse &classe)
{
    auto linha = std::make_unique<TnClientDataSet>();
    linha->CommandText = classe.Declaracao.CommandText;
    linha->PrepararCampos();
    ConfigurarLinks(*linha, classe.Declaracao);
    return linha;
}

}

// ---- rows that are read together

namespace {

QString Assinatura(const VariantList &chave)
{
    QStringList partes;
    for (const Variant &parte : chave)
        partes << parte.AsString();
    return partes.join(u'\n');
}

struct TnLidas;
/// Where the link that is being read finds its row, if it is among them.
thread_local TnLidas *adiantadas = nullptr;

/// The texts behind a column of codes. Over a network each statement takes its time: who wants one row of a list soon wants the next
/// ones too, and their linked rows are read together.
class TnTextosDoLink {
public:
    static constexpr size_t Tela = 50, Muitas = 250;
    explicit TnTextosDoLink(size_t primeiras = 1) : quantas(primeiras) {}

    /// Of a row that has several, each goes by a name.
    template <class Leitura> QString Pegar(const TField &codigo, const TnLinkCampo &link, const QString &qual, const Leitura &ler)
    {
        const QString linha = Assinatura(link.Chave()), chave = linha + qual;
        if (const auto conhecido = Conhecidos.constFind(chave); conhecido != Conhecidos.cend())
            return *conhecido;
        const QScopedValueRollback uso(adiantadas, Adiantar(codigo, link, linha, qual));
        const QString texto = ler();
        if (!texto.isNull() || !codigo.DataSet().Editando()) // a code that was just typed may be registered next
            Conhecidos.insert(chave, texto);
        return texto;
    }

    QHash<QString, QString> Conhecidos; ///< by key: long lists repeat their codes

private:
    TnLidas *Adiantar(const TField &codigo, const TnLinkCampo &link, const QString &linha, const QString &qual);
    std::list<TnLidas> lidas; ///< the last ones first
    size_t quantas;           ///< the more were read, the surer it is that somebody wants all of them
};

/// Rows of a consultation, and what stands behind their own codes.
struct TnLidas {
    explicit TnLidas(std::unique_ptr<TnClientDataSet> linhas) : Linhas(std::move(linhas)) {}
    /// Those of several keys, at most Muitas.
    TnLidas(const TnLinkCampo &link, const std::vector<VariantList> &chaves);

    TnTextosDoLink &AtrasDe(const QString &coluna) { return atras.try_emplace(coluna, TnTextosDoLink::Muitas).first->second; }

    std::unique_ptr<TnClientDataSet> Linhas;
    bool Configuradas = false;
    QString Consulta;
    QStringList Colunas;
    QHash<QString, int> Posicoes; ///< by key; 0 where there is no such row

private:
    std::map<QString, TnTextosDoLink> atras;
};

/// The condition on the rows of several keys, and its values.
QString CondicaoDasChaves(const QStringList &colunas, std::vector<VariantList> chaves, VariantList &valores)
{
    const auto parametro = [&](const Variant &valor) {
        valores.push_back(valor);
        return QChar(u'?');
    };
    // Most lists go through neighbouring codes of one company or office.
    const size_t ultima = size_t(colunas.size()) - 1;
    const bool deUma = std::ranges::all_of(chaves, [&](const VariantList &chave) {
        return chave[ultima].Kind() == Variant::Inteiro && std::equal(chave.begin(), chave.end() - 1, chaves[0].begin());
    });
    if (deUma) {
        const auto [de, ate] =
            std::ranges::minmax(chaves | std::views::transform([&](const VariantList &chave) { return chave[ultima].AsInteger(); }));
        if (ate - de < 2 * std::ssize(chaves)) {
            QStringList partes;
            for (size_t i = 0; i < ultima; ++i)
                partes << colunas[qsizetype(i)] + " = " + parametro(chaves[0][i]);
            return (partes << colunas.back() + " between " + parametro(de) + " and " + parametro(ate)).join(" and ");
        }
    }
    // Lists of all lengths share two statements, which are prepared once: the last key fills them up.
    chaves.resize(chaves.size() <= TnTextosDoLink::Tela ? TnTextosDoLink::Tela : TnTextosDoLink::Muitas, VariantList(chaves.back()));
    QStringList condicoes;
    for (const VariantList &chave : chaves) {
        QStringList partes;
        for (size_t i = 0; i < chave.size(); ++i)
            partes << (ultima > 0 ? colunas[qsizetype(i)] + " = " : QString()) + parametro(chave[i]);
        condicoes << partes.join(" and ");
    }
    return ultima > 0 ? condicoes.join(" or ") : colunas[0] + " in (" + condicoes.join(", ") + u')';
}

TnLidas::TnLidas(const TnLinkCampo &link, const std::vector<VariantList> &chaves) : Consulta(link.Consulta->Nome), Colunas(link.Colunas)
{
    const QString &sql = link.Consulta->Declaracao.CommandText;
    QStringList colunas;
    for (const QString &coluna : Colunas)
        colunas << PegarSqlCampoNomeCompl(coluna, sql);
    VariantList valores;
    const QString condicao = CondicaoDasChaves(colunas, chaves, valores);
    Linhas = ExecutarSQL(AcrescentarCondicao(sql, condicao), valores, ConexaoDe(link.Consulta->Declaracao));
    std::vector<const TField *> partes;
    for (const QString &coluna : Colunas)
        partes.push_back(Linhas->FindField(coluna));
    if (std::ranges::count(partes, nullptr) > 0)
        return; // a statement can search by a column that it doesn't show
    Linhas->ForEach([&] {
        VariantList chave;
        for (const TField *parte : partes)
            chave.push_back(parte->AsVariant());
        if (int &posicao = Posicoes[Assinatura(chave)]; posicao == 0)
            posicao = Linhas->RecNo();
    });
    // A text can have been found under another spelling.
    for (const VariantList &chave : chaves)
        if (std::ranges::all_of(chave, &Variant::IsNumeric))
            Posicoes[Assinatura(chave)]; // 0, unless it is there
}

TnLidas *TnTextosDoLink::Adiantar(const TField &codigo, const TnLinkCampo &link, const QString &linha, const QString &qual)
{
    if (!link.Consulta || link.Consulta->Declaracao.CommandText.isEmpty() || codigo.IsNull())
        return nullptr;
    TnClientDataSet &dados = codigo.DataSet();
    const int posicao = PosicaoLida(dados);
    if (posicao < 0 && dados.Editando())
        return nullptr; // a code that was just typed may be registered next
    if (const auto juntas = std::ranges::find_if(lidas, [&](const TnLidas &l) { return l.Posicoes.contains(linha); });
        juntas != lidas.end())
        return &*juntas;
    const size_t maximo = std::exchange(quantas, std::clamp(quantas * 2, Tela, Muitas));
    if (maximo < Tela && posicao < 0)
        return nullptr; // perhaps the only one
    std::map<QString, VariantList> chaves;
    const auto juntar = [&] {
        const VariantList outra = link.Chave();
        if (chaves.size() < std::max(maximo, Tela) && std::ranges::none_of(outra, &Variant::IsNull))
            if (const QString nome = Assinatura(outra); !Conhecidos.contains(nome + qual))
                chaves.emplace(nome, outra);
    };
    if (posicao >= 0) {
        for (int i = posicao; i < std::min(dados.RecordCount(), posicao + int(std::max(maximo, Tela))); ++i)
            dados.NaPosicao(i, juntar);
    } else { // all are gone through in the order in which they came
        const auto esta = dados.GetBookmark();
        for (const bool depois : {true, false})
            dados.EmTodas([&] { (dados.GetBookmark() >= esta) == depois ? juntar() : void(); });
    }
    std::vector<VariantList> lista;
    for (const auto &[nome, outra] : chaves)
        lista.push_back(outra);
    if (lista.size() < 2)
        return nullptr;
    constexpr size_t Guardadas = 4; // rows that were read together don't need theirs in the same order
    lidas.emplace_front(link, lista);
    if (lidas.size() > Guardadas)
        lidas.pop_back();
    return &lidas.front();
}

}

// ---- the linked row

class TnLinkCampo::TnLinha {
public:
    explicit TnLinha(const TnLinkCampo &link) : link(link)
    {
        if (!link.Consulta || link.campo.IsNull())
            return;
        const VariantList chave = link.Chave();
        const bool completa = std::ranges::none_of(chave, &Variant::IsNull);
        if (completa && (Adiantada(chave) ? lidas != nullptr : Abrir(link.Colunas, chave)))
            return;
        const qsizetype codigo = link.Codigo();
        if (!link.campo.Definicao.LinkLookupPreferencia || chave[size_t(codigo)].IsNull()
            || !Abrir({link.Colunas[codigo]}, {chave[size_t(codigo)]}))
            return;
        // The row counts as one of those that were preferred.
        dados->Edit();
        for (qsizetype i = 0; i < link.Colunas.size(); ++i)
            if (TField *parte = dados->FindField(link.Colunas[i]))
                *parte = chave[size_t(i)];
    }

    /// The current one of several that were read together.
    TnLinha(const TnLinkCampo &link, std::unique_ptr<TnClientDataSet> linhas) : link(link) { Usar(std::move(linhas)); }

    explicit operator bool() const { return dados; }

    Variant Valor(const QString &coluna) const
    {
        Posicionar();
        if (const TField *campo = dados->FindField(coluna))
            return campo->AsVariant();
        return Texto(coluna, {});
    }

    /// As people read it.
    QString Texto(const QString &coluna, const QString &formato) const
    {
        Posicionar();
        Configurar();
        if (const qsizetype ponto = coluna.indexOf(u'.'); ponto > 0) {
            const TField *codigo = dados->FindField(coluna.left(ponto));
            if (!codigo)
                Falta(coluna);
            const TnLinkCampo outro(*codigo);
            return Lembrar(*codigo, outro, coluna + u'\n' + formato, [&] {
                const TnLinha linha(outro);
                return linha ? linha.Texto(coluna.mid(ponto + 1), formato) : QString();
            });
        }
        const TField *campo = dados->FindField(coluna);
        if (!campo) {
            const TField *codigo = Descrito(*dados, coluna);
            if (!codigo)
                Falta(coluna);
            const TnLinkCampo outro(*codigo);
            return Lembrar(*codigo, outro, coluna, [&] { return outro.Texto(); });
        }
        if (Dicionario().Entrada(formato))
            return Dicionario().PegarNomeValores(formato, campo->AsVariant());
        if (!formato.isEmpty())
            return FormatFloat(formato, campo->AsFloat());
        // Where the consultation shows a bare number, the entry of the column's name may know what it means.
        const QString valor = campo->AsString(), nome = Dicionario().PegarNomeValores(coluna, valor);
        return (campo->Definicao.NomesValores.empty() && nome != valor ? nome : campo->Text()).trimmed();
    }

private:
    bool Abrir(const QStringList &colunas, const VariantList &valores)
    {
        const QString &sql = link.Consulta->Declaracao.CommandText;
        if (sql.isEmpty()) { // its rows are made by code
            modulo = CriarDMNovo<TnDMClientDataSet>(link.Consulta->Nome);
            if (!modulo)
                return false;
            modulo->nClientDataSetOpen();
            dados = modulo->nClientDataSet.Locate(colunas.join(u';'), valores.size() == 1 ? valores.front() : Variant(valores))
                ? &modulo->nClientDataSet
                : nullptr;
            return dados;
        }
        QStringList condicoes;
        for (const QString &coluna : colunas)
            condicoes << PegarSqlCampoNomeCompl(coluna, sql) + " = ?";
        Usar(ExecutarSQL(AcrescentarCondicao(sql, condicoes.join(" and ")), valores, ConexaoDe(link.Consulta->Declaracao)));
        dados = dados->IsEmpty() ? nullptr : dados;
        return dados;
    }
    void Usar(std::unique_ptr<TnClientDataSet> linhas)
    {
        proprias.emplace(std::move(linhas));
        lidas = &*proprias;
        dados = lidas->Linhas.get();
    }
    /// Whether it is known already if there is such a row.
    bool Adiantada(const VariantList &chave)
    {
        if (!adiantadas || adiantadas->Consulta != link.Consulta->Nome || adiantadas->Colunas != link.Colunas)
            return false;
        const auto achada = adiantadas->Posicoes.constFind(Assinatura(chave));
        if (achada == adiantadas->Posicoes.cend())
            return false;
        if ((posicao = *achada)) {
            lidas = adiantadas;
            dados = lidas->Linhas.get();
        }
        return true;
    }
    /// Other links may have read another of the rows meanwhile.
    void Posicionar() const
    {
        if (posicao)
            dados->SetRecNo(posicao);
    }
    template <class Leitura>
    QString Lembrar(const TField &codigo, const TnLinkCampo &outro, const QString &coluna, const Leitura &ler) const
    {
        return lidas ? lidas->AtrasDe(codigo.FieldName).Pegar(codigo, outro, u'\n' + coluna, ler) : ler();
    }
    void Configurar() const
    {
        if (lidas && !std::exchange(lidas->Configuradas, true))
            ConfigurarLinks(*dados, link.Consulta->Declaracao);
    }
    [[noreturn]] void Falta(const QString &coluna) const
    {
        throw Exception(
            QString("%1 não tem a coluna \"%2\", que o campo \"%3\" mostra.").arg(link.Consulta->Nome, coluna, link.campo.FieldName));
    }

    const TnLinkCampo &link;
    std::optional<TnLidas> proprias;
    TnDMPtr<TnDMClientDataSet> modulo;
    TnLidas *lidas = nullptr;
    TnClientDataSet *dados = nullptr;
    int posicao = 0; ///< among rows that others use too
};

// ---- the link

TnLinkCampo::TnLinkCampo(const TField &campo) : Consulta(ProcurarClasse(campo.Definicao.LinkLookupDataSetNome)), campo(campo)
{
    const TnFieldDefinicao &definicao = campo.Definicao;
    Campos = definicao.LinkKeyFields.isEmpty() ? QStringList{campo.FieldName} : SepararNomes(definicao.LinkKeyFields);
    Colunas = definicao.LinkLookupKeyFields.isEmpty() ? Campos : SepararNomes(definicao.LinkLookupKeyFields);
    Campos.resize(std::min(Campos.size(), Colunas.size()));
    Colunas.resize(Campos.size());
    // The code itself goes by its own name there, by that of its entry or, last of all, by a third one.
    const auto posicao = [&](const QString &nome) {
        return std::ranges::find(Campos, TnSelecao::Chave(nome), TnSelecao::Chave) - Campos.begin();
    };
    Propria = posicao(campo.FieldName);
    if (Propria == Campos.size())
        Propria = posicao(definicao.Dicionario);
    if (Propria == Campos.size())
        Propria = campo.DataType >= ftString && Campos.size() > 1 ? -1 : Campos.size() - 1;
}

Variant TnLinkCampo::Parte(qsizetype parte) const
{
    if (parte == Propria)
        return campo.AsVariant();
    if (Propria < 0) { // "7" is the code itself, "10_7" also says where
        const QString texto = campo.AsString(),
                      valor = texto.contains(u'_') ? texto.section(u'_', parte, parte)
            : parte == Codigo()                    ? texto
                                                   : QString();
        return valor.isEmpty() ? Variant() : Variant(valor);
    }
    const TField *outro = campo.DataSet().FindField(Campos[parte]);
    if (!outro)
        outro = campo.DataSet().FindField(u'p' + Campos[parte]);
    return outro ? outro->AsVariant() : Selecao().Param(Campos[parte]);
}

VariantList TnLinkCampo::Chave() const
{
    VariantList chave;
    for (qsizetype i = 0; i < Campos.size(); ++i)
        chave.push_back(Parte(i));
    return chave;
}

QString TnLinkCampo::Restricao() const
{
    const TnFieldDefinicao &definicao = campo.Definicao;
    QString condicao;
    for (qsizetype i = 0; i < Campos.size() && Propria >= 0 && !definicao.LinkLookupPreferencia; ++i)
        if (const Variant valor = i == Propria ? Variant() : Parte(i); !valor.IsNull())
            Add(condicao, ValorParaSQL(PegarSqlCampoNomeCompl(Colunas[i], Consulta->Declaracao.CommandText), "=", valor), " and ");
    if (definicao.OnFiltrarLink)
        definicao.OnFiltrarLink(campo, condicao);
    return condicao;
}

Variant TnLinkCampo::Ler(const QString &colunas) const
{
    const TnLinha linha(*this);
    if (!linha)
        return {};
    VariantList lidos;
    for (const QString &coluna : SepararNomes(colunas))
        lidos.push_back(linha.Valor(coluna));
    return lidos.empty() ? Variant(true) : lidos.size() == 1 ? lidos.front() : Variant(lidos);
}

namespace {

/// Fills the text of a link; tells of each piece whether its first value was there.
template <class Leitura> QString Preencher(QStringView modelo, qsizetype &i, const Leitura &ler, bool &tem)
{
    QString texto;
    bool primeira = true;
    tem = true;
    while (i < modelo.size()) {
        const QChar c = modelo[i++];
        if (c == u'[') {
            bool mostra;
            const QString parte = Preencher(modelo, i, ler, mostra);
            if (mostra)
                texto += parte;
        } else if (c == u']') {
            break;
        } else if (c == u'{') {
            const qsizetype fim = modelo.indexOf(u'}', i);
            const QString nome = modelo.mid(i, fim - i).toString(), valor = ler(nome.section(u':', 0, 0), nome.section(u':', 1));
            i = fim < 0 ? modelo.size() : fim + 1;
            if (std::exchange(primeira, false))
                tem = !valor.isEmpty();
            texto += valor;
        } else {
            texto += c;
        }
    }
    return texto;
}

}

QString TnLinkCampo::Texto() const
{
    const TnLinha linha(*this);
    return linha ? Texto(linha) : QString();
}

QString TnLinkCampo::Texto(const TnLinha &linha) const
{
    QString texto = "";
    const QString &modelo = campo.Definicao.LinkLookupTexto;
    if (modelo.isEmpty()) {
        for (const QString &coluna : SepararNomes(campo.Definicao.LinkLookupResultField))
            Add(texto, linha.Texto(coluna, {}), " | ");
        return texto.replace(u'\n', "; "); // it has one line
    }
    qsizetype inicio = 0;
    bool tem;
    texto += Preencher(
                 modelo, inicio, [&](const QString &coluna, const QString &formato) { return linha.Texto(coluna, formato); }, tem)
                 .trimmed();
    return texto;
}

bool TnLinkCampo::PodeLerTextos() const
{
    return Consulta && !Consulta->Declaracao.CommandText.isEmpty() && Campos.size() == 1 && campo.DataType <= ftLargeint;
}

QHash<QString, QString> TnLinkCampo::LerTextos(int64_t de, int64_t ate) const
{
    const QString &sql = Consulta->Declaracao.CommandText;
    auto lidas = ExecutarSQL(AcrescentarCondicao(sql, PegarSqlCampoNomeCompl(Colunas.front(), sql) + " between :DE and :ATE"), {de, ate},
                             ConexaoDe(Consulta->Declaracao));
    TnClientDataSet &linhas = *lidas;
    const TnLinha linha(*this, std::move(lidas));
    QHash<QString, QString> textos;
    if (const TField *codigo = linhas.FindField(Colunas.front())) // a statement can search by a column that it doesn't show
        linhas.ForEach([&] {
            if (QString &texto = textos[codigo->AsString()]; texto.isNull())
                texto = Texto(linha);
        });
    return textos;
}

QStringList TnLinkCampo::Mostradas() const
{
    QStringList colunas = SepararNomes(campo.Definicao.LinkLookupResultField);
    for (const QString &pedaco : campo.Definicao.LinkLookupTexto.split(u'{').mid(1))
        colunas << pedaco.section(u'}', 0, 0).section(u':', 0, 0);
    if (!campo.Definicao.LinkLookupPesquisa.isEmpty())
        colunas << campo.Definicao.LinkLookupPesquisa;
    return colunas;
}

bool TnLinkCampo::Tem(const QString &coluna) const
{
    if (!Consulta || Consulta->Declaracao.CommandText.isEmpty())
        return true; // nobody knows by now
    const auto linha = Estrutura(*Consulta);
    const qsizetype ponto = coluna.indexOf(u'.');
    const TField *codigo = linha->FindField(coluna.left(ponto));
    return ponto > 0 ? codigo && TnLinkCampo(*codigo).Tem(coluna.mid(ponto + 1)) : codigo || Descrito(*linha, coluna);
}

// ---- searches

namespace {

bool EhNumero(const TField &campo) { return campo.DataType >= ftSmallint && campo.DataType <= ftFloat; }

/// The condition on a consultation's rows that have the text in a column; empty when they can't have it.
QString CondicaoDoTexto(const TnClasse &classe, const QString &coluna, const QString &texto, bool inteiro)
{
    const QString &sql = classe.Declaracao.CommandText;
    if (sql.isEmpty())
        return {};
    const auto linha = Estrutura(classe);
    if (const TField *campo = linha->FindField(coluna)) {
        // A column that the statement computes, or calls otherwise, has no such name in a condition.
        const QString onde =
            campo->Origem.compare(coluna, Qt::CaseInsensitive) == 0 ? PegarSqlCampoNomeCompl(coluna, sql) : PegarSqlExpressao(coluna, sql);
        if (int64_t numero; EhNumero(*campo))
            return inteiro && TryStrToInt(texto, numero) ? ValorParaSQL(onde, "=", numero) : QString();
        return F_COLLATEBR(onde) + (inteiro ? QString(" = ") : " like ") + F_COLLATEBR(ValorParaSQL(inteiro ? texto : u'%' + texto + u'%'));
    }
    // The column describes a code: the text is looked for behind it, as if it had been typed there.
    const TField *codigo = Descrito(*linha, coluna);
    if (!codigo)
        return {};
    const TnLinkCampo link(*codigo);
    if (!link.Consulta)
        return {};
    QString outra = codigo->Definicao.LinkLookupPesquisa.isEmpty() ? coluna : codigo->Definicao.LinkLookupPesquisa, procurado = texto;
    if (codigo->Definicao.OnPesquisarLink)
        codigo->Definicao.OnPesquisarLink(outra, procurado);
    const QString condicao = CondicaoDoTexto(*link.Consulta, outra, procurado, inteiro);
    if (condicao.isEmpty())
        return {};
    QStringList chaves, iguais;
    for (qsizetype i = 0; i < link.Campos.size(); ++i) {
        if (codigo->Definicao.LinkLookupPreferencia && i != link.Propria)
            continue;
        chaves << QString("%1 as K%2").arg(PegarSqlCampoNomeCompl(link.Colunas[i], link.Consulta->Declaracao.CommandText)).arg(i);
        iguais << QString("L.K%2 = %1").arg(PegarSqlCampoNomeCompl(i == link.Propria ? codigo->FieldName : link.Campos[i], sql)).arg(i);
    }
    return QString("exists (select 1 from (%1) L where %2)")
        .arg(TrocarColunas(AcrescentarCondicao(link.Consulta->Declaracao.CommandText, condicao), chaves.join(", ")), iguais.join(" and "));
}

/// The column, if it is one of texts.
QString ColunaDoNome(const TnClasse &classe, const QString &coluna)
{
    if (classe.Declaracao.CommandText.isEmpty())
        return {};
    const auto linha = Estrutura(classe);
    const TField *campo = linha->FindField(coluna);
    return campo && campo->DataType == ftString && campo->Definicao.NomesValores.empty() ? coluna : QString();
}

/// What stands first among the columns in which a consultation is searched is what people call its rows by. An invoice has its number: its
/// key is the program's own.
bool TemNumeroProprio(const TnClasse &classe, const QString &coluna)
{
    return !coluna.isEmpty() && !classe.Declaracao.CamposPesquisa.section(u';', 0, 0).trimmed().compare(coluna, Qt::CaseInsensitive);
}

/// Whether the column holds numbers, whatever the field that refers to it does.
bool SoNumeros(const TnClasse &classe, const QString &coluna)
{
    if (classe.Declaracao.CommandText.isEmpty())
        return false;
    const auto linha = Estrutura(classe);
    const TField *campo = linha->FindField(coluna);
    return campo && EhNumero(*campo);
}

/// Further texts by which people look for the rows of a consultation.
QStringList OutrasPesquisadas(const TnClasse &classe, const QString &menosEsta)
{
    const QStringList declaradas = SepararNomes(QString(classe.Declaracao.CamposPesquisa).replace(u',', u';'));
    if (declaradas.isEmpty())
        return {};
    QStringList colunas;
    const auto linha = Estrutura(classe);
    for (const QString &nome : declaradas)
        if (const TField *campo = linha->FindField(nome);
            campo && campo->DataType == ftString && campo->Definicao.NomesValores.empty() && nome.compare(menosEsta, Qt::CaseInsensitive))
            colunas << nome;
    return colunas;
}

/// Up to two keys of the consultation's rows: one is the answer, two mean that the person has to choose.
std::vector<VariantList> PrimeirasChaves(const TnClasse &classe, const QStringList &colunas, const QString &condicao)
{
    TnSQLPreparado consulta = ConexaoDe(classe.Declaracao).Preparar(AcrescentarCondicao(classe.Declaracao.CommandText, condicao));
    const auto &descricao = consulta.Comando().Colunas();
    std::vector<VariantList> chaves;
    consulta.Params({}).Abrir();
    while (chaves.size() < 2 && consulta.Buscar()) {
        VariantList &chave = chaves.emplace_back();
        for (const QString &parte : colunas) {
            const auto qual =
                std::ranges::find_if(descricao, [&](const TnColunaBanco &c) { return !c.Nome.compare(parte, Qt::CaseInsensitive); });
            chave.push_back(qual == descricao.end() ? Variant() : consulta.Valor(size_t(qual - descricao.begin())));
        }
    }
    consulta.Fechar();
    return chaves;
}

}

TnLinkCampo::TnAchado TnLinkCampo::Buscar(const QString &texto) const
{
    const TnFieldDefinicao &definicao = campo.Definicao;
    QString coluna = definicao.LinkLookupPesquisa, procurado = texto;
    if (definicao.OnPesquisarLink)
        definicao.OnPesquisarLink(coluna, procurado);
    int64_t numero;
    // A field for several codes is a text, whatever a single code is.
    const bool ehNumero = TryStrToInt(texto, numero), temNumero = TemNumeroProprio(*Consulta, coluna);
    const bool podeSerCodigo = procurado == texto && !temNumero
        && (ehNumero || (campo.DataType >= ftString && !definicao.LinkLookupMultiSelecao && !SoNumeros(*Consulta, Colunas[Codigo()])));
    if (coluna.isEmpty() && !podeSerCodigo) // letters in the place of a number are the name that the link shows
        coluna = ColunaDoNome(*Consulta, PrimeiraMostrada(campo));
    if (!Tem(coluna)) { // the registry behind a code of this consultation has it, and will be asked for what was typed
        coluna = definicao.LinkLookupPesquisa;
        procurado = texto;
    }
    const QString &sql = Consulta->Declaracao.CommandText;
    if (coluna.isEmpty() || sql.isEmpty() || Propria < 0)
        return {podeSerCodigo};

    const QString partes = Restricao();
    const auto juntar = [](QString condicao, const QString &outra) {
        Add(condicao, outra, " and ");
        return condicao;
    };
    if (podeSerCodigo) {
        const QString codigo =
            ValorParaSQL(PegarSqlCampoNomeCompl(Colunas[Propria], sql), "=", campo.DataType >= ftString ? Variant(texto) : Variant(numero));
        if (!PrimeirasChaves(*Consulta, Colunas, juntar(codigo, definicao.LinkLookupPreferencia ? QString() : partes)).empty())
            return {true};
    }
    if (CondicaoDoTexto(*Consulta, coluna, procurado, true).isEmpty())
        return {podeSerCodigo};
    // An account also goes by its classification or nickname, as its consultation is searched. These were given to be typed: a whole one
    // comes before a name that is the same.
    const QStringList outras = procurado == texto ? OutrasPesquisadas(*Consulta, coluna) : QStringList();
    // Within a registration number, a mistyped code would find a stranger; within a name it may be meant, and the person chooses. So it
    // is with a part of a classification: "1.1.1" is in 2.1.1.1.05, too.
    const bool soNumero = podeSerCodigo && ehNumero, semLetras = std::ranges::none_of(procurado, [](QChar c) { return c.isLetter(); });
    // First what is the text, then what only contains it; first where the other parts of the key say, then elsewhere.
    for (const QString &onde : definicao.LinkLookupPreferencia && !partes.isEmpty() ? QStringList{partes, QString()} : QStringList{partes})
        for (const bool inteiro : {true, false})
            for (const QString &esta : inteiro ? outras + QStringList{coluna} : QStringList{coluna} + outras) {
                if (!inteiro && ((soNumero && esta != coluna) || (ehNumero && temNumero)))
                    continue;
                const QString tem = CondicaoDoTexto(*Consulta, esta, procurado, inteiro);
                if (tem.isEmpty())
                    continue;
                const QString condicao = juntar(tem, onde);
                const auto chaves = PrimeirasChaves(*Consulta, Colunas, condicao);
                if (chaves.size() == 1 && (inteiro || !semLetras))
                    return {false, chaves.front(), {}};
                if (!chaves.empty())
                    return {false, {}, condicao};
            }
    return {podeSerCodigo};
}

void MostrarNumeroProprio(TField &codigo)
{
    const TnLinkCampo link(codigo);
    if (codigo.OnGetText || !link.Consulta || link.Propria < 0 || !TemNumeroProprio(*link.Consulta, codigo.Definicao.LinkLookupPesquisa))
        return;
    codigo.OnGetText = [](TField &campo, QString &texto, bool) {
        if (const Variant numero = campo.IsNull() ? Variant() : TnLinkCampo(campo).Ler(campo.Definicao.LinkLookupPesquisa);
            !numero.IsNull())
            texto = numero.AsString().trimmed();
    };
}

// ---- datasets

TField &CampoLegivel(TField &codigo)
{
    const TnClientDataSet &dados = codigo.DataSet();
    for (int i = 0; i < dados.FieldCount(); ++i)
        if (dados.Fields(i).Descreve == &codigo)
            return dados.Fields(i);
    return codigo;
}

namespace {

/// A column with the descriptions of a code.
struct TnDescricao {
    TField *Codigo, *Texto;
    TnTextosDoLink Textos;
    std::optional<TnLinkCampo> Link; ///< for the keys alone: the class behind it may go while the list is open
    size_t Vistos = 0;

    void Esquecer()
    {
        Textos = TnTextosDoLink();
        Link.reset();
    }
    QString Pegar()
    {
        if (Codigo->Definicao.LinkLookupMultiSelecao && Codigo->DataType >= ftString)
            return PegarLista();
        if (!Link)
            Link.emplace(*Codigo);
        // The more were read, the more it pays to look whether one statement brings all others.
        if (const auto lidos = size_t(Textos.Conhecidos.size()); lidos >= 256 && std::has_single_bit(lidos) && Vistos != lidos) {
            Vistos = lidos;
            LerJuntos();
        }
        return Textos.Pegar(*Codigo, *Link, {}, [this] { return TnLinkCampo(*Codigo).Texto(); });
    }

private:
    /// Of a text such as "1;3", which names several rows.
    QString PegarLista()
    {
        QStringList textos;
        for (const QString &codigo : SepararNomes(Codigo->AsString())) {
            QString &texto = Textos.Conhecidos[codigo];
            if (texto.isNull() && !codigo.contains("..")) {
                TnClientDataSet um;
                TField &campo = um.AddField(Codigo->FieldName, Codigo->DataType);
                campo.Definicao = Codigo->Definicao;
                um.CreateDataSet();
                um.AppendRecord({codigo});
                try {
                    texto = TnLinkCampo(campo).Texto();
                } catch (const EConvertError &) { // letters, while the list is being typed
                }
            }
            textos << texto;
        }
        textos.removeAll(QString());
        return textos.join("; ");
    }
    /// Only where the list has most of the codes between its first and its last: rows that nobody needs take time too.
    /// It stands beside the rows that Adiantar() reads ahead on purpose: a list of 100,000 sorted by the text behind a code takes seven
    /// times as long without it, and almost three times with one mechanism for both.
    void LerJuntos()
    {
        const TnLinkCampo link(*Codigo);
        if (!link.PodeLerTextos())
            return;
        QSet<int64_t> codigos;
        Codigo->DataSet().EmTodas([&] { codigos.insert(Codigo->AsInteger()); });
        if (codigos.isEmpty())
            return;
        const auto [de, ate] = std::ranges::minmax(codigos);
        if (ate - de < 2 * codigos.size())
            Textos.Conhecidos.insert(link.LerTextos(de, ate));
    }
};

}

void AddFieldLookup(TnClientDataSet &dados)
{
    if (dados.Active()) {
        dados.Close();
        AddFieldLookup(dados);
        return dados.CreateDataSet();
    }
    std::vector<TnDescricao> descricoes;
    for (int i = 0, campos = dados.FieldCount(); i < campos; ++i) {
        TField &codigo = dados.Fields(i);
        const QString coluna = PrimeiraMostrada(codigo);
        const TnLinkCampo link(codigo);
        const TField *igual = dados.FindField(coluna);
        if (coluna.isEmpty() || !link.Consulta || (igual && !igual->Descreve) || &CampoLegivel(codigo) != &codigo)
            continue;
        TField &texto = dados.AddField(igual ? coluna + u'_' + codigo.FieldName : coluna, ftString); // a second person has a name too
        texto.Calculado = true;
        texto.Visible = codigo.Visible || codigo.Definicao.Styles == "semcodigo"; // the name alone says enough
        texto.Descreve = &codigo;
        // "Nome Proprietário": what it is called there, and whose it is here.
        for (const auto &declarado : link.Consulta->Declaracao.Fields)
            if (!declarado.Nome.compare(coluna, Qt::CaseInsensitive))
                for (const TnPropriedade &propriedade : declarado.Propriedades)
                    if (propriedade.Nome == "DisplayLabel")
                        texto.DisplayLabel = propriedade.Valor.AsString().section(u'/', 0, 0).trimmed() + u' ';
        const QString deQuem = codigo.Caption().trimmed(), dele = texto.DisplayLabel.trimmed();
        const bool igualAoCodigo = dele.isEmpty() || dele == deQuem;
        if (igualAoCodigo && codigo.Visible)
            texto.DisplayLabel = coluna.startsWith("NOME", Qt::CaseInsensitive) ? "Nome " : "Descrição ";
        if (!texto.DisplayLabel.trimmed().endsWith(deQuem))
            texto.DisplayLabel += deQuem; // but not "Nome Banco Banco"
        descricoes.push_back({&codigo, &texto, TnTextosDoLink(), {}});
    }
    if (descricoes.empty())
        return;
    const auto todas = std::make_shared<std::vector<TnDescricao>>(std::move(descricoes));
    const auto esquecer = [todas](TnClientDataSet &) {
        for (TnDescricao &descricao : *todas)
            descricao.Esquecer();
    };
    for (auto *evento : {&dados.BeforeOpen, &dados.AfterRefresh})
        *evento = [esquecer, antes = *evento](TnClientDataSet &cds) {
            esquecer(cds);
            if (antes)
                antes(cds);
        };
    dados.OnCalcFields = [todas, antes = dados.OnCalcFields](TnClientDataSet &cds) {
        if (antes)
            antes(cds);
        for (TnDescricao &descricao : *todas)
            *descricao.Texto = descricao.Pegar();
    };
}
