#include "nTransferirRemotoEmpresa.h"
#include "nAcessoEmpresas.h"
#include "nBancoNovo.h"
#include "nCopiaExata.h"
#include "nCripto.h"
#include "nDateUtil.h"
#include "nGatilhos.h"
#include "nRegistrosEmUso.h"
#include "nSQLTexto.h"
#include "nTextoComCodigo.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nZovLGPD.h"
#include "nZovManutencao.h"
#include <QRegularExpression>

namespace {

/// Also where this installation keeps its log, which the new database must not write to.
bool EhSegredo(const TnColunaBanco &coluna)
{
    static const QRegularExpression nomes("SENHA|TOKEN|^(PELVOAUTH|CODIGOACESSO|LOG(BASE|HOST|DIR|USUARIO))$");
    return coluna.Tipo >= ftString && coluna.Tamanho != 1 && coluna.Nome.contains(nomes);
}

bool RepeteDadosPessoais(const QString &tabela)
{
    return InStrArray(tabela, {"LOGGERAL", "LOGPARAM", "LOGPARAMVALOR", "LOGDESCR", "HISTORICODADOPESSOAL", "BLOQUEIOLGPD"});
}

}

void TnTransferirRemotoEmpresa::CriarBase()
{
    relacoes = Grafo().Relacoes("EMPRESA");
    if (Tipo == TrocaDeEscritorio)
        for (const auto empresas = nZovManutencao::LerEmpresas(Empresas); !empresas->Eof(); empresas->Next())
            if (const VariantList empresa{empresas->Fields(0).AsInteger()};
                PegarTemRegistro("ARQUIVOMORTO", "CODIGOEMPRESA = :EMPRESA", empresa, GetConexao()))
                ExigirForaDoArquivoMorto(Grafo(), "PESSOA", empresa, GetConexao());

    config = GetConexao().Config();
    const QString pasta = config.Banco.left(config.Banco.lastIndexOf(QRegularExpression(R"([/\\])")) + 1);
    config.Banco = pasta + LimparStrToAlphaNumeric(NomeBase, "Separada" + FormatDateTime("yyyymmddhhnnss", Now())) + ".fdb";
    banco = CriarBancoDoSistema(config);
    nova.Conectar(config, banco);
}

QString TnTransferirRemotoEmpresa::HostNomeBase() const { return TemDados({}, config.Servidor, ":") + config.Banco; }

void TnTransferirRemotoEmpresa::Transferir()
{
    try {
        const TnEstadoGatilho gatilhos(GatilhosDosSaldos, false, nova); // the balances are copied too
        TnTransacao transacao(nova);
        CopiarTabelas();
        CopiarSequences();
        if (Tipo == TrocaDeEscritorio)
            LimparPessoas();
        DecifrarFiltros();
        if (DesabilitarUsuariosChatOnline)
            nova.ExecutarSQLDireto("update USUARIO set HABILITARCHATONLINE = '0'");
        transacao.Commit();
    } catch (const Exception &) {
        nova.Desconectar();
        banco.reset();
        AbrirBanco(config)->Apagar();
        throw;
    }
    nova.Desconectar();
    banco.reset();
}

/// One that may be empty for a while, which lets a row be written before its master; empty when the key has none.
QString TnTransferirRemotoEmpresa::ColunaOpcional(const TnRelacao &estrangeira)
{
    const QStringList chave = PegarFK(estrangeira.Tabela);
    const TnCopiaExata copia(estrangeira.Tabela, estrangeira.Colunas, GetConexao());
    const TnColunaBanco &ultima = copia.Colunas().back();
    return !chave.isEmpty() && !chave.contains(ultima.Nome) && ultima.AceitaNulo ? ultima.Nome : QString();
}

/// Masters before their details. Where tables refer to each other, or to themselves, columns are left for later.
QStringList TnTransferirRemotoEmpresa::Ordenar(std::vector<TnAdiada> &adiadas)
{
    std::map<QString, std::vector<TnRelacao>> faltam;
    for (const QString &tabela : Grafo().Tabelas()) {
        faltam[tabela];
        for (const TnRelacao &estrangeira : Grafo().ChavesEstrangeiras(tabela))
            faltam[estrangeira.Tabela].push_back(estrangeira);
    }
    QStringList ordem;
    for (bool adiar = false; !faltam.empty();) {
        const qsizetype antes = ordem.size();
        for (auto tabela = faltam.begin(); tabela != faltam.end() && !(adiar && ordem.size() > antes);) {
            std::erase_if(tabela->second, [&](const TnRelacao &r) { return !faltam.contains(r.Mestre); });
            const bool pronta = std::ranges::all_of(
                tabela->second, [&](const TnRelacao &r) { return r.Mestre == r.Tabela || (adiar && !ColunaOpcional(r).isEmpty()); });
            if (!pronta) {
                ++tabela;
                continue;
            }
            for (const TnRelacao &estrangeira : tabela->second)
                if (const QString coluna = ColunaOpcional(estrangeira); !coluna.isEmpty())
                    adiadas.push_back({tabela->first, coluna});
            ordem << tabela->first;
            tabela = faltam.erase(tabela);
        }
        if (std::exchange(adiar, ordem.size() == antes) && adiar)
            throw Exception(QString("A tabela %1 depende de si mesma e não pode ser copiada.").arg(faltam.begin()->first));
    }
    return ordem;
}

/// The condition on a table that belongs to companies; empty for another one. A row that ties two companies needs both.
QString TnTransferirRemotoEmpresa::DasEmpresas(const QString &tabela) const
{
    const auto escolhida = [&](const QString &coluna) {
        return Trim(Empresas).isEmpty() ? QString("0 = 0") : FilterInterval(tabela + '.' + coluna, Empresas);
    };
    if (tabela == "EMPRESA")
        return escolhida("CODIGOEMPRESA");
    if (tabela.startsWith("LOG") && !Trim(Empresas).isEmpty()) {
        QStringList filtro; // the log says in texts whose its entries are
        for (const auto empresas = nZovManutencao::LerEmpresas(Empresas); !empresas->Eof(); empresas->Next())
            filtro << "CodigoEmpresa = " + empresas->Fields(0).AsString();
        if (const QString doLog = TnAcessoEmpresas(filtro.join(" or ")).CondicaoDoLog(tabela, tabela, &GetConexao()); !doLog.isEmpty())
            return doLog;
    }
    for (const TnTextoComCodigo &texto : TextosComCodigo())
        if (texto.Tabela == tabela && texto.Parte && texto.Tem("CODIGOEMPRESA") && !Trim(Empresas).isEmpty())
            return QString("case when %1 then iif(%2, 1, 0) else 1 end = 1")
                .arg(texto.Condicao(), FilterInterval(texto.Valor("CODIGOEMPRESA"), Empresas));
    QString diretas, indiretas;
    for (const TnRelacao &relacao : relacoes) {
        if (relacao.Tabela != tabela || relacao.Tipo == TnRelacao::Vinculo)
            continue;
        if (const QString &coluna = relacao.Colunas.first(); relacao.Mestre == "EMPRESA") {
            Add(diretas, coluna == "CODIGOEMPRESA" ? escolhida(coluna) : QString("(%1 is null or %2)").arg(coluna, escolhida(coluna)),
                " and ");
            continue;
        }
        QStringList pares;
        for (qsizetype i = 0; i < relacao.Colunas.size(); ++i)
            pares << QString("%1.%2 = %3.%4").arg(tabela, relacao.Colunas[i], relacao.Mestre, relacao.ColunasMestre[i]);
        if (relacao.Tipo == TnRelacao::Parte)
            Add(indiretas,
                QString("exists (select 1 from %1 where %2 and %3)").arg(relacao.Mestre, pares.join(" and "), DasEmpresas(relacao.Mestre)),
                " and ");
    }
    return diretas.isEmpty() ? indiretas : diretas;
}

/// What the new database gets of a column.
QString TnTransferirRemotoEmpresa::Valor(const QString &tabela, const TnColunaBanco &coluna) const
{
    if (EhSegredo(coluna))
        return coluna.AceitaNulo ? "null" : "''";
    if (sensiveis.contains(tabela + '.' + coluna.Nome))
        return QString("case when %1 is not null then %2 end").arg(coluna.Nome, ValorParaSQL(ValorAnonimo(coluna)));
    for (const TnRelacao &relacao : relacoes) // a link to a company that stays behind
        if (relacao.Tabela == tabela && relacao.Tipo == TnRelacao::Vinculo && relacao.Colunas.last() == coluna.Nome
            && !Trim(Empresas).isEmpty())
            if (const qsizetype i = relacao.ColunasMestre.indexOf("CODIGOEMPRESA"); i >= 0)
                return QString("case when %1 then %2 end").arg(FilterInterval(relacao.Colunas[i], Empresas), coluna.Nome);
    return coluna.Nome;
}

TnCopiaExata TnTransferirRemotoEmpresa::Copia(const QString &tabela, const QStringList &colunas) const
{
    TnCopiaExata copia(tabela, colunas, GetConexao());
    for (qsizetype i = 0; i < colunas.size(); ++i)
        copia.Valores[i] = Valor(tabela, copia.Colunas()[size_t(i)]);
    return copia;
}

void TnTransferirRemotoEmpresa::CopiarTabelas()
{
    if (Tipo == Anonimizada)
        for (const auto campos = ExecutarSQL("select upper(NOMETABELA || '.' || NOMECAMPO) from CAMPODADOSENSIVEL", {}, GetConexao());
             !campos->Eof(); campos->Next())
            sensiveis << campos->Fields(0).AsString();
    std::vector<TnAdiada> adiadas;
    QStringList ordem = Ordenar(adiadas);
    const TnGrafoTabelas daNova(nova);
    ordem.removeIf([&](const QString &tabela) {
        return !daNova.Existe(tabela) || tabela == "CHAVESEGREDOS" || (Tipo == Anonimizada && RepeteDadosPessoais(tabela));
    });
    for (auto tabela = ordem.rbegin(); tabela != ordem.rend(); ++tabela) // the first rows of a new database
        nova.ExecutarSQLDireto("delete from " + *tabela);

    for (const QString &tabela : ordem) {
        if (Progresso)
            Progresso->SetTextoTotal(tabela);
        const QString condicao = DasEmpresas(tabela);
        if (!PegarTemRegistro(tabela, condicao, {}, GetConexao()))
            continue;
        const QStringList &colunas = daNova.Colunas(tabela);
        TnCopiaExata copia = Copia(tabela, colunas);
        for (const TnAdiada &adiada : adiadas)
            if (adiada.Tabela == tabela)
                copia.Valores[colunas.indexOf(adiada.Coluna)] = "null";
        TnInserirLinhas linhas = copia.Gravador(nova);
        copia.Ler(condicao, [&](const VariantList &linha) { linhas.Incluir(linha); });
        linhas.Concluir();
        if (condicao.isEmpty() && OnTabelaCompleta)
            OnTabelaCompleta(tabela);
    }
    for (const auto &[tabela, coluna] : adiadas)
        if (ordem.contains(tabela)) {
            const TnCopiaExata copia = Copia(tabela, QStringList{coluna} + PegarFK(tabela));
            TnSQLPreparado alterar = nova.Preparar(copia.Update());
            copia.Ler(coluna + " is not null" + TemDados(" and ", DasEmpresas(tabela)),
                      [&](const VariantList &linha) { alterar.Params(linha).Executar(); });
        }
}

void TnTransferirRemotoEmpresa::CopiarSequences()
{
    for (const auto nomes = ExecutarSQL("select trim(RDB$GENERATOR_NAME) from RDB$GENERATORS where RDB$SYSTEM_FLAG = 0", {}, nova);
         !nomes->Eof(); nomes->Next()) {
        const QString nome = nomes->Fields(0).AsString();
        const int64_t valor = PegarValorCampo("RDB$DATABASE", QString("gen_id(%1, 0)").arg(nome), {}, {}, GetConexao()).AsInteger();
        PegarValorCampo("RDB$DATABASE", QString("gen_id(%1, maxvalue(0, %2 - gen_id(%1, 0)))").arg(nome).arg(valor), {}, {}, nova);
    }
}

/// Their key stays behind. In clear they are read too, and the next change enciphers them with the new one.
void TnTransferirRemotoEmpresa::DecifrarFiltros()
{
    for (const auto usuarios = ExecutarSQL("select CODIGOUSUARIO, FILTROEMPRESA from USUARIO where FILTROEMPRESA <> ''", {}, nova);
         !usuarios->Eof(); usuarios->Next())
        try {
            const int64_t codigo = usuarios->Fields(0).AsInteger();
            UpDateValorCampo("USUARIO", "FILTROEMPRESA", DeCripto(usuarios->Fields(1).AsString(), 1, QString::number(codigo)),
                             "CODIGOUSUARIO = :USUARIO", {codigo}, nova);
        } catch (const EDatabaseError &) {
            throw;
        } catch (const Exception &) {
            // One that can't be read lets its user in nowhere, here as there.
        }
}

void TnTransferirRemotoEmpresa::LimparPessoas()
{
    nZovManutencao::LimparContasSemPlano(nova);
    const TnRegistrosEmUso usadas(TnGrafoTabelas(nova), "PESSOA", TnRegistrosEmUso::NaoContam, {}, nova);
    const auto pessoas = ExecutarSQL(
        "select CODIGOPESSOA from PESSOA P where not exists (select 1 from PESSOACONTACTB C where C.CODIGOPESSOA = P.CODIGOPESSOA) "
        "and not exists (select 1 from GRUPESSOACONTACTB G where G.CODIGOPESSOA = P.CODIGOPESSOA)",
        {}, nova);
    for (; !pessoas->Eof(); pessoas->Next())
        if (!usadas.Tem(*pessoas))
            LimpaRegistro("PESSOA", "CODIGOPESSOA = :PESSOA", {pessoas->Fields(0).AsVariant()}, nova);
}
