#include "nUtilProduto_U.h"
#include "nDMClientDataSet.h"
#include "nDateUtil.h"
#include "nLogDB.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilEmpresa_U.h"
#include "nUtilProdutoAliqICMS_U.h"
#include <QRandomGenerator>
#include <QRegularExpression>
#include <QScopeGuard>

using namespace nUtilCache_U;
using namespace nUtilEmpresa_U;
using namespace nUtilProdutoAliqICMS_U;

namespace nUtilProduto_U {

namespace {

constexpr const char *PorReferencia = "CODIGOEMPRESA;REFERENPRODUTO", *PorCodigo = "CODIGOEMPRESA;CODIGOPRODUTO";

const TnLogObjeto Log{"ImportacaoProduto", "Importação - Produto"};

/// Columns that refer to something else: nothing is no value there.
constexpr std::string_view NulosSeVazios[] = {"DACONTIPORECEITA", "CODCOMB", "CODGEN",         "CODIGOCEST",     "CODIGONCMEXCPRB",
                                              "CONTACTB",         "CODLST",  "CODIGOPORTARIA", "CONTACTBEFDDES", "CONTACTBEFDREC"};

/// For a product that has no reference of its own: the registry shows it as one to be corrected.
QString ReferenciaProvisoria()
{
    return QString("*** ARRUMAR REF (%1%2) ***")
        .arg(FormatDateTime("yyyymmddhhnnss", Now()))
        .arg(QRandomGenerator::global()->bounded(999'999));
}

}

Variant TProdutoRecord::ValorCampo(const QString &coluna) const
{
    Variant achado = "";
    ParaCada([&](const char *nome, const auto &valor) {
        if (!coluna.compare(QString(nome), Qt::CaseInsensitive))
            achado = valor;
    });
    return achado;
}

TnUtilProduto &ControleProduto() { return TnSingleton<TnUtilProduto>::GetInstance(); }

TnUtilProduto::TnUtilProduto()
{
    produtos.LembrarBuscas = false; // registries and other stations add products at any time
    produtos.SetIndexFieldNames(PorCodigo);
    produtos.AfterUpdateRecord = [this](TnDelta &linha) {
        if (linha.Kind == ukModify) {
            ++alterados;
        } else {
            novos.push_back({linha.NewValue("CODIGOEMPRESA"), linha.NewValue("CODIGOPRODUTO")});
            auto &aliquotas = ControleProdutoAliqIcms();
            aliquotas.CodigoEmpresa = linha.NewValue("CODIGOEMPRESA").AsInteger();
            aliquotas.CodigoEstab = CodigoEstab;
            aliquotas.InserirAliquota(linha.NewValue("CODIGOPRODUTO").AsInteger(), linha.NewValue("ALIQICMS").AsFloat());
        }
        LogarRegistro(Log, PorCodigo, linha);
    };
    produtos.OnReconcileError = [](TnDelta &linha, const std::exception &erro) {
        if (linha.Kind != ukInsert)
            return raAbort;
        const auto *recusa = dynamic_cast<const EDatabaseError *>(&erro);
        if (recusa && recusa->Objeto == "IXREFERENPRODUTO") {
            linha.SetNewValue("REFERENPRODUTO", ReferenciaProvisoria());
            return raCorrect;
        }
        if (recusa && recusa->Objeto == "PKPRODUTO")
            throw Exception("Tentando gravar produto com um código já existente na base de dados! Código: "
                            + linha.NewValue("CODIGOPRODUTO").AsString());
        throw Exception("Ocorreu um problema ao gravar o produto! Mensagem original: " + MensagemDe(erro));
    };
}

void TnUtilProduto::SetCodigoEmpresa(int64_t codigo)
{
    if (codigo != codigoEmpresa) {
        codigoEmpresa = 0; // whatever fails from here on, the products of the last company don't answer for this one
        usaReferencia = false;
        const auto esquecer = qScopeGuard([this] {
            produtos.Limpar();
            proximoCodigo.Refresh();
        });
        Gravar();
    }
    const TCfgZov cfg = ControleEmpresa().CfgZov(codigo);
    if (!cfg.PossuiCFG) {
        codigoEmpresa = 0;
        throw Exception(QString("Não foi encontrada configuração no Gerenciador de Empresas para a Empresa %1").arg(codigo));
    }
    usaReferencia = cfg.UsaReferenciaProd;
    codigoEmpresa = codigo;
}

// ---- finding

bool TnUtilProduto::EncontrarProduto(const QString &pedida)
{
    const QString referencia = pedida.left(produtos["REFERENPRODUTO"].Size); // as it would be stored
    if (Trim(referencia).isEmpty())                                          // that of all products without one
        return produtos.Achou = false;
    int64_t codigo = 0;
    const bool numero = TryStrToInt(referencia, codigo) && codigo != -1, porCodigo = numero && !usaReferencia;
    const auto aqui = [&](const char *campos, const Variant &valor, bool novo) {
        return produtos.Localizar(campos, Chave(valor)) && (produtos.UpdateKind() == ukInsert) == novo;
    };
    for (const bool novo : {true, false})
        if (aqui(PorReferencia, referencia, novo))
            return true;
    // A code never hides another product's reference, which may still be in the database.
    const bool codigoAqui = porCodigo && produtos.Localizar(PorCodigo, Chave(codigo));
    if (codigoAqui ? produtos.BuscarUmaVez(PorReferencia, Chave(referencia)) : produtos.Buscar(PorReferencia, Chave(referencia)))
        return true;
    return numero && (porCodigo || PermiteBuscaPorCodigo) && produtos.Encontrar(PorCodigo, Chave(codigo));
}

bool TnUtilProduto::EncontrarProduto(int64_t codigo) { return produtos.Encontrar(PorCodigo, Chave(codigo)); }

bool TnUtilProduto::EncontrarProdutoPorExpressao(const QString &expressao)
{
    const QRegularExpression padrao(expressao, QRegularExpression::CaseInsensitiveOption | QRegularExpression::UseUnicodePropertiesOption);
    if (!padrao.isValid())
        throw Exception(QString("A expressão \"%1\" não pode ser lida.").arg(expressao));
    const bool achava = produtos.Achou;
    auto melhor = produtos.GetBookmark();
    produtos.BuscarUmaVez("CODIGOEMPRESA", {codigoEmpresa});
    int maximo = 0;
    bool melhorEhNovo = false;
    for (produtos.First(); !produtos.Eof(); produtos.Next()) {
        int vezes = 0;
        for (auto achados = padrao.globalMatch(mapa.DESCRPRODUTO.AsString()); achados.hasNext();)
            vezes += achados.next().capturedLength() > 0;
        // Of equal ones the newest, and those that wait to be written are the newest whatever their code.
        const bool novo = produtos.UpdateKind() == ukInsert;
        if (vezes > 0 && std::pair(vezes, novo) >= std::pair(maximo, melhorEhNovo)) {
            melhorEhNovo = novo;
            maximo = vezes;
            melhor = produtos.GetBookmark();
        }
    }
    produtos.Achou = produtos.GotoBookmark(melhor) && (maximo > 0 || achava);
    return maximo > 0;
}

const TMapProduto &TnUtilProduto::Produto() const
{
    static const TMapProduto nenhum;
    return produtos.Achou ? mapa : nenhum;
}

double TnUtilProduto::GetAliqICMS() const
{
    if (!produtos.Achou)
        return 0;
    auto &aliquotas = ControleProdutoAliqIcms();
    aliquotas.CodigoEmpresa = codigoEmpresa;
    aliquotas.CodigoEstab = CodigoEstab;
    aliquotas.CodigoProduto = mapa.CODIGOPRODUTO.AsInteger();
    return aliquotas.AliqICMS();
}

// ---- writing

void TnUtilProduto::SetarValoresPadroesRecord(TProdutoRecord &p)
{
    p = {.CSTENTRADA = p.CSTENTRADA, .CSTSAIDA = p.CSTSAIDA, .CSTCOFINSENTRADA = p.CSTCOFINSENTRADA, .CSTCOFINSSAIDA = p.CSTCOFINSSAIDA};
}

int64_t TnUtilProduto::InserirProduto(const TProdutoRecord &produto)
{
    if (codigoEmpresa == 0)
        throw Exception("TnUtilProduto: É preciso carregar a empresa antes de inserir!");
    if (EncontrarProduto(produto.REFERENPRODUTO))
        return mapa.CODIGOPRODUTO.AsInteger();
    TnEdicao edicao(produtos, TnEdicao::Nova);
    produto.ParaCada([&](const char *coluna, const Variant &valor) {
        const bool nulo = Vazio(valor) && std::ranges::find(NulosSeVazios, std::string_view(coluna)) != std::end(NulosSeVazios);
        produtos[coluna] = nulo ? Variant() : valor;
    });
    if (Trim(produto.REFERENPRODUTO).isEmpty())
        produtos["REFERENPRODUTO"] = ReferenciaProvisoria();
    proximoCodigo.Filtro = QString("CODIGOEMPRESA = %1").arg(codigoEmpresa);
    produtos["CODIGOEMPRESA"] = codigoEmpresa;
    produtos["CODIGOPRODUTO"] = proximoCodigo.GetProximoCodigo();
    edicao.Post();
    produtos.Achou = true;
    ++TotalRegistrosGravar;
    return proximoCodigo.Codigo();
}

bool TnUtilProduto::AlterarProduto(const TProdutoRecord &produto, const QStringList &colunas)
{
    if (colunas.isEmpty() || (Produto().REFERENPRODUTO.AsString() != produto.REFERENPRODUTO && !EncontrarProduto(produto.REFERENPRODUTO)))
        return false;
    QStringList valores;
    for (const QString &coluna : colunas)
        valores << produto.ValorCampo(coluna).AsString();
    return AlterarProduto(colunas, valores);
}

bool TnUtilProduto::AlterarProduto(const QStringList &colunas, const QStringList &valores)
{
    if (!produtos.Achou)
        return false;
    bool mudou = false;
    TnEdicao edicao(produtos);
    for (qsizetype i = 0; i < colunas.size(); ++i) {
        const QString valor = valores.value(i);
        if (valor.isEmpty() || valor == "0" || valor == produtos[colunas[i]].AsString())
            continue;
        produtos[colunas[i]] = valor;
        mudou = true;
    }
    if (mudou)
        edicao.Post();
    return mudou;
}

void TnUtilProduto::Gravar()
{
    if (produtos.ChangeCount() == 0)
        return;
    novos.clear();
    alterados = 0;
    try {
        produtos.Gravar();
    } catch (const std::exception &erro) {
        proximoCodigo.Refresh(); // somebody may have typed in some of its codes
        try {
            LogarRecusa(Log, MensagemDe(erro));
        } catch (const std::exception &) {
            // Where the log can't be written either, the refusal is what the caller has to know.
        }
        throw;
    }
    TotalRegistrosGravados += int(novos.size());
    TotalRegistrosAlterados = alterados;
    if (TnDMClientDataSet *consulta = ConsultaAberta("nZovDCProduto"))
        for (const VariantList &chave : novos)
            consulta->FetchRegistros("t_t.CODIGOEMPRESA = :EMPRESA and t_t.CODIGOPRODUTO = :PRODUTO", chave);
}

// ---- the registry

bool TnUtilProduto::InserirRegisro(const QString &referencia)
{
    return !referencia.isEmpty() && !produtos.IsEmpty() && produtos.InserirRegisro(PorReferencia, Chave(referencia)) && produtos.Achou;
}

bool TnUtilProduto::AtualizarRegistro(const QString &referencia)
{
    // The reference itself may be what changed.
    return !referencia.isEmpty() && !produtos.IsEmpty() && produtos.Encontrar(PorReferencia, Chave(referencia))
        && produtos.AtualizarRegistro(PorReferencia, Chave(referencia));
}

bool TnUtilProduto::ExcluirRegistro(const QString &referencia)
{
    return !referencia.isEmpty() && produtos.ExcluirRegistro(PorReferencia, Chave(referencia));
}

void TnUtilProduto::LimparDados()
{
    codigoEmpresa = TotalRegistrosGravar = TotalRegistrosGravados = TotalRegistrosAlterados = 0;
    usaReferencia = false;
    produtos.Limpar();
}

}
