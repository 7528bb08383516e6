#include "nCopiarTabelas.h"
#include "nSQLTexto.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"

// ---- the plan

void TnCopiarTabelas::AddEntityByTable(const QString &tabela)
{
    const QString raiz = tabela.toUpper();
    const QStringList &chave = grafo.Chave(raiz);
    if (chave.isEmpty())
        throw Exception(QString("A tabela \"%1\" não tem chave primária.").arg(raiz));
    plano = {{raiz, {{raiz, chave, raiz, chave}}}};
    for (const QString &dependente : grafo.Dependentes(raiz))
        plano.push_back({dependente});
    for (const TnRelacao &relacao : grafo.Relacoes(raiz))
        ProcurarEntity(relacao.Tabela)->Relacoes.push_back(relacao);
}

TnCopiarTabelas::TnEntity *TnCopiarTabelas::ProcurarEntity(const QString &tabela)
{
    const auto achada = std::ranges::find(plano, tabela.toUpper(), &TnEntity::Tabela);
    return achada == plano.end() ? nullptr : &*achada;
}

void TnCopiarTabelas::DeleteEntity(const QString &tabela)
{
    if (!plano.empty())
        plano.erase(std::remove_if(plano.begin() + 1, plano.end(), [&](const TnEntity &e) { return e.Tabela == tabela.toUpper(); }),
                    plano.end());
}

QString TnCopiarTabelas::AsDisplayText() const
{
    QStringList nomes;
    for (const TnEntity &entity : plano)
        nomes << entity.Tabela;
    return nomes.join('\n');
}

// ---- which rows

void TnCopiarTabelas::SetarValorFiltro(const QString &coluna, const Variant &origem, const Variant &destino)
{
    filtros[coluna.toUpper()] = {origem, destino};
}

Variant TnCopiarTabelas::PegarValorFiltro(const QString &coluna) const
{
    const auto achado = filtros.find(coluna.toUpper());
    return achado == filtros.end() ? Variant() : achado->second.Destino;
}

void TnCopiarTabelas::ExigirFiltros() const
{
    if (plano.empty())
        throw Exception("Falta a tabela a ser processada.");
    for (const QString &coluna : grafo.Chave(plano.front().Tabela))
        if (PegarValorFiltro(coluna).IsNull() || filtros.at(coluna).Origem.IsNull())
            throw Exception(QString("Falta o valor de %1.").arg(coluna));
}

/// Its columns hold the filtered values themselves.
bool TnCopiarTabelas::Direta(const TnRelacao &relacao) const
{
    return relacao.Mestre == plano.front().Tabela
        && std::ranges::all_of(relacao.ColunasMestre, [&](const QString &coluna) { return filtros.contains(coluna); });
}

QString TnCopiarTabelas::Condicao(const TnRelacao &relacao) const
{
    // A table that refers to itself needs another name for the row above.
    const QString mestre = relacao.Mestre == relacao.Tabela ? "ACIMA" : relacao.Mestre;
    QStringList pares;
    for (qsizetype i = 0; i < relacao.Colunas.size(); ++i) {
        const QString &coluna = relacao.ColunasMestre[i];
        const QString valor = Direta(relacao) ? ValorParaSQL(filtros.at(coluna).Origem) : mestre + '.' + coluna;
        pares << QString("%1.%2 = %3").arg(relacao.Tabela, relacao.Colunas[i], valor);
    }
    if (Direta(relacao))
        return pares.join(" and ");
    const QString doMestre = DasPartes(relacao.Mestre);
    if (doMestre.isEmpty())
        return {};
    return QString("exists (select 1 from (select * from %1 where %2) %3 where %4)")
        .arg(relacao.Mestre, doMestre, mestre, pares.join(" and "));
}

QString TnCopiarTabelas::Condicao(const std::vector<TnRelacao> &relacoes) const
{
    QString alguma;
    for (const TnRelacao &relacao : relacoes)
        Add(alguma, TemDados("(", Condicao(relacao), ")"), " or ");
    return alguma;
}

QString TnCopiarTabelas::DasPartes(const QString &tabela) const
{
    std::vector<TnRelacao> partes;
    if (const auto entity = std::ranges::find(plano, tabela, &TnEntity::Tabela); entity != plano.end())
        std::ranges::copy_if(entity->Relacoes, std::back_inserter(partes), [](const TnRelacao &r) { return r.Tipo == TnRelacao::Parte; });
    return Condicao(partes);
}

void TnCopiarTabelas::Executar(bool soExcluir)
{
    ExigirFiltros();
    TnTransacao transacao(conexao);
    if (soExcluir)
        Excluir();
    else
        Mover();
    transacao.Commit();
}

// ---- deleting

void TnCopiarTabelas::Excluir()
{
    // The farthest links first: one may be found through a column that another one empties.
    for (const TnRelacao::TnTipo tipo : {TnRelacao::Vinculo, TnRelacao::Referencia})
        for (auto entity = plano.rbegin(); entity != plano.rend(); ++entity)
            for (auto relacao = entity->Relacoes.rbegin(); relacao != entity->Relacoes.rend(); ++relacao)
                if (relacao->Tipo == tipo)
                    Soltar(*relacao);
    ExcluirPartes();
    LimpaRegistro(plano.front().Tabela, DasPartes(plano.front().Tabela), {}, conexao);
}

/// Empties a link, and refuses for a reference that the database wouldn't.
void TnCopiarTabelas::Soltar(const TnRelacao &relacao)
{
    const QString condicao = Condicao(relacao);
    if (condicao.isEmpty())
        return;
    if (relacao.Tipo == TnRelacao::Vinculo) {
        UpDateValorCampo(relacao.Tabela, relacao.Colunas.last(), {}, condicao, {}, conexao);
        return;
    }
    const QString ficam = TemDados(" and case when ", DasPartes(relacao.Tabela), " then 0 else 1 end = 1");
    if (relacao.Restricao.isEmpty() && PegarTemRegistro(relacao.Tabela, condicao + ficam, {}, conexao))
        throw Exception(QString("A exclusão não é possível: %1 ainda se refere a %2.").arg(relacao.Tabela, relacao.Mestre));
}

/// One pass isn't always enough: tables may refer to each other, and triggers write to those that were emptied already.
void TnCopiarTabelas::ExcluirPartes()
{
    for (bool excluiu = true; std::exchange(excluiu, false);) {
        std::exception_ptr recusa;
        for (auto entity = plano.rbegin(); entity + 1 != plano.rend(); ++entity)
            try {
                if (const QString condicao = DasPartes(entity->Tabela); !condicao.isEmpty())
                    excluiu |= LimpaRegistro(entity->Tabela, condicao, {}, conexao) > 0;
            } catch (const EDatabaseError &erro) {
                if (erro.Erro != EDatabaseError::ChaveEstrangeira)
                    throw;
                if (!recusa)
                    recusa = std::current_exception();
            }
        if (recusa && !excluiu)
            std::rethrow_exception(recusa);
    }
}

// ---- moving. A row whose key changes is written anew, and goes after its details have followed; others change in place.

std::vector<TnRelacao> TnCopiarTabelas::Mudancas(const TnEntity &entity, bool naChave) const
{
    QStringList chaves = grafo.Chave(entity.Tabela);
    for (const TnRelacao &estrangeira : grafo.ChavesEstrangeiras(entity.Tabela))
        chaves << estrangeira.ColunasMestre;
    std::vector<TnRelacao> mudancas;
    for (const TnRelacao &relacao : entity.Relacoes) {
        bool muda = false, mudaChave = false;
        for (qsizetype i = 0; Direta(relacao) && i < relacao.Colunas.size(); ++i)
            if (const TnFiltro &filtro = filtros.at(relacao.ColunasMestre[i]); filtro.Origem != filtro.Destino) {
                muda = true;
                mudaChave |= chaves.contains(relacao.Colunas[i]);
            }
        if (muda && mudaChave == naChave)
            mudancas.push_back(relacao);
    }
    return mudancas;
}

QString TnCopiarTabelas::NovoValor(const TnEntity &entity, const QString &coluna) const
{
    QString casos;
    for (const TnRelacao &relacao : entity.Relacoes)
        if (const qsizetype i = relacao.Colunas.indexOf(coluna); i >= 0 && Direta(relacao))
            casos += QString(" when %1 then %2").arg(Condicao(relacao), ValorParaSQL(filtros.at(relacao.ColunasMestre[i]).Destino));
    return casos.isEmpty() ? coluna : QString("case%1 else %2 end").arg(casos, coluna);
}

void TnCopiarTabelas::Mover()
{
    for (const TnEntity &entity : plano) {
        QStringList valores, atribuicoes;
        for (const QString &coluna : grafo.Colunas(entity.Tabela)) {
            valores << NovoValor(entity, coluna);
            if (valores.last() != coluna)
                atribuicoes << coluna + " = " + valores.last();
        }
        const QString novas = Condicao(Mudancas(entity, true)), alteradas = Condicao(Mudancas(entity, false));
        if (!novas.isEmpty())
            conexao.ExecutarSQLDireto(QString("insert into %1 (%2) select %3 from %1 where %4")
                                          .arg(entity.Tabela, grafo.Colunas(entity.Tabela).join(", "), valores.join(", "), novas));
        if (!alteradas.isEmpty())
            conexao.ExecutarSQLDireto(
                QString("update %1 set %2 where (%3)%4")
                    .arg(entity.Tabela, atribuicoes.join(", "), alteradas, TemDados(" and case when ", novas, " then 0 else 1 end = 1")));
    }
    for (auto entity = plano.rbegin(); entity != plano.rend(); ++entity)
        if (const QString antigas = Condicao(Mudancas(*entity, true)); !antigas.isEmpty())
            LimpaRegistro(entity->Tabela, antigas, {}, conexao);
}

// ---- looking at the rows

QString TnCopiarTabelas::DisplayCount(bool todas) const
{
    ExigirFiltros();
    QStringList linhas;
    for (const TnEntity &entity : plano) {
        const QString condicao = DasPartes(entity.Tabela);
        if (const int64_t quantas = condicao.isEmpty() ? 0 : PegarQtdRegistro(entity.Tabela, condicao, {}, conexao); todas || quantas > 0)
            linhas << QString("%1: %2").arg(entity.Tabela).arg(quantas);
    }
    return linhas.join('\n');
}

void TnCopiarTabelas::ExportarDados(const QString &pasta) const
{
    ExigirFiltros();
    for (const TnEntity &entity : plano) {
        const QString condicao = DasPartes(entity.Tabela), colunas = grafo.Colunas(entity.Tabela).join(", ");
        if (condicao.isEmpty())
            continue;
        const auto linhas = ExecutarSQL(QString("select %1 from %2 where %3").arg(colunas, entity.Tabela, condicao), {}, conexao);
        QStringList texto{colunas};
        linhas->ForEach([&] {
            VariantList valores;
            for (int i = 0; i < linhas->FieldCount(); ++i)
                valores.push_back(linhas->Fields(i).AsVariant());
            texto << ValorParaSQL(valores);
        });
        if (!linhas->IsEmpty())
            GravarArquivo(texto.join('\n'), QString("%1/%2.txt").arg(pasta, entity.Tabela));
    }
}
