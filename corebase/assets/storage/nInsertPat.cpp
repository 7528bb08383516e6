/*
 * Stores rows of fixed assets, their configurations, allocations, charges and movements through
 * writers that hold one row of values each. A table of columns tells a writer its insert
 * statement, which columns the older layout lacks and how an empty value is stored. The caller
 * sets columns by name; ExecSQL then draws the key, applies the rules and runs the statement. The
 * writers handed out by reference sit in one shared struct, so values and flags stay in them from
 * one caller to the next. Allocations and charges are inserted, changed or deleted by their
 * Status.
 */
#include "nInsertPat.h"
#include "nInserirLinhas.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"

using namespace nPatInterfaces;

namespace nInsertPat {
namespace {

using TnColunas = std::vector<TnInsertPat::TnColuna>;
using enum TnInsertPat::TnColuna::TnRegra;
// Stands as the third member of a column in the tables below; the constructor drops such columns
// when the layout is nlV85.
constexpr bool SoAtual = true;

// A date that is none becomes null in every column.

TnColunas ColunasDoBem()
{
    // The key has to stay first, because ExecSQL and GetNomeCampoChave take the front column. The
    // others are found by name, so their order is free.
    return {{"CODIGOBEM"},
            {"CODIGOEMPRESA"},
            {"NUMEROBEM"},
            {"ADICAO"},
            {"DATAAQUISICAO"},
            {"TIPOPATRIMONIO"},
            {"DATAINCORPORACAO", OuAquisicao},
            {"QUANTIDADE"},
            {"VALOR"},
            {"CHAVELCTOFISENT", ZeroNulo},
            {"NUMEROCHAPEIRA", TextoVazioNulo},
            {"DATAGARANTIA", ZeroNulo},
            {"DESCRISAO"},
            {"CODIGOGRUPO", ZeroNulo},
            {"SITUACAO", NuloZero},
            {"DATASITUACAO", ZeroNulo},
            {"DATAFINALDEPRFISCAL", ZeroNulo},
            {"DATAFINALDEPRSOCIETARIA", ZeroNulo},
            {"TIPOLANCAMENTOCONTABIL"},
            {"BEMAGLUTINADO", NuloZero}};
}

// Fifteen columns in the current layout and thirteen in nlV85, where CODIGOEMPRESA and
// CONTACTBENCARGO drop out. Setting either of those on the older writer raises.
TnColunas ColunasDaConfiguracao()
{
    return {{"CODIGOCFGBEM"},
            {"CODIGOEMPRESA", ComoEsta, SoAtual},
            {"CODIGOBEM"},
            {"TIPODEPRECIACAO"},
            {"VALORSOCIETARIO"},
            {"VALORRESIDUAL"},
            {"VIDAUTIL"},
            {"DATAINICIAL", ZeroNulo},
            {"DATAFINAL", ZeroNulo},
            {"PERCENTUALENCARGO"},
            {"PRODUCAOMENSALUNIDADES"},
            {"PRODUCAOTOTALUNIDADES"},
            {"ENCARGOACUMULADO", ZeroNulo},
            {"CONTACTBENCARGO", ZeroNulo, SoAtual},
            {"TIPOCONFIGURACAO"}};
}

// Written with SemChave, so CODIGOBEM, although first, is no drawn key: the caller sets it to the
// asset that the credit belongs to.
TnColunas ColunasDoCredito()
{
    return {{"CODIGOBEM"},
            {"TIPODACONCREDITO"},
            {"DATAINICIAL", ZeroNulo},
            {"DATAFINAL", ZeroNulo},
            {"BASECALCULO", ZeroNulo},
            {"IDENTIFICACAOBEM"},
            {"ORIGEMBEM"},
            {"UTILIZACAOBEM"},
            {"CDSITUATRIBUTCOFINS", ZeroNulo},
            {"CDSITUATRIBUTPIS", ZeroNulo},
            {"TIPOAPURACAO"}};
}

/// The kind's own column between the others. An account has cost centre and place beside it.
TnColunas ComDestino(TnColunas antes, TnTipoAlocacao tipo, const TnColunas &depois)
{
    // The list arrives by value and grows in place. For the allocations of an account this gives 5
    // columns, CONTACTB, 2 more and then 4, twelve in all, or ten in nlV85.
    antes.push_back({CampoAlocacao(tipo)});
    if (tipo == ntaContaContabil)
        antes.insert(antes.end(), {{"CODIGOCENTROCUSTO", ZeroNulo, SoAtual}, {"CODIGOLOCALFISICO", ZeroNulo, SoAtual}});
    antes.insert(antes.end(), depois.begin(), depois.end());
    return antes;
}

// There is no DATAFINAL among these columns. The end of an allocation is written by
// UpdateAlocacao.
TnColunas ColunasDaAlocacao(TnTipoAlocacao tipo)
{
    return ComDestino({{"CODIGOBEM" + NomeDoTipo(tipo)}, {"CODIGOORIGEM", ZeroNulo}, {"CODIGOEMPRESA"}, {"CODIGOBEM"}, {"CODIGOESTAB"}},
                      tipo, {{"DATAINICIAL"}, {"QUANTIDADE"}, {"VALOR"}, {"VALORSOCIETARIO"}});
}

TnColunas ColunasDaTransferencia(TnTipoAlocacao tipo)
{
    // The second column bears the name of the allocation's key, and InserirTransferencia relies on
    // that when it sets it through GetNomeCampoChave().
    return ComDestino({{"CODIGOTRANSFBEM" + NomeDoTipo(tipo)}, {"CODIGOBEM" + NomeDoTipo(tipo)}}, tipo,
                      {{"DATATRANSF"}, {"QUANTIDADE"}, {"VALOR"}, {"CODIGOCONTROLETRANSF"}, {"CODIGOEMPRESA"}});
}

// Here the order does matter: Linha supplies bare values in exactly this sequence, so a column
// added or moved here must be added or moved there too.
TnColunas ColunasDoEncargo(TnTipoAlocacao tipo)
{
    TnColunas colunas{{"CODIGOENC" + NomeDoTipo(tipo)}, {"CODIGOBEM"}, {"CODIGOEMPRESA"}, {"CODIGOESTAB"}, {CampoAlocacao(tipo)}};
    // The kind's own column is already in the list, and a second mention would name it twice in
    // the insert. An account gets both others, a cost centre only the place.
    for (const TnTipoAlocacao outro : {ntaCentroCusto, ntaLocalFisico})
        if (outro != tipo)
            colunas.push_back({CampoAlocacao(outro), ComoEsta, SoAtual});
    colunas.insert(colunas.end(), {{"DATAINICIAL"}, {"DATAFINAL"}, {"VALOR"}, {"TIPOENCARGO"}, {"TIPODEPRECIACAO"}, {"TIPOCONFIGURACAO"}});
    return colunas;
}

struct TnGravadores {
    TnInsertPat Bem{"PATBEM", TnInsertPat::Sequence, ColunasDoBem()};
    // Arrays in this struct are indexed by TnLayout, so the nlAtual writer has to stand before the
    // nlV85 one.
    TnInsertPat Configuracao[2]{{"PATCFGBEM", TnInsertPat::Sequence, ColunasDaConfiguracao(), nlAtual},
                                {"PATCFGBEM", TnInsertPat::Sequence, ColunasDaConfiguracao(), nlV85}};
    TnInsertPat Credito{"PATCFGDACON", TnInsertPat::SemChave, ColunasDoCredito()};
    // SempreProximoCodigo draws a key even when ControlaChavePrimaria is off, so a code set by the
    // caller is overwritten.
    TnInsertPat Aglutinacao{"PATAGLUTINACAO",
                            TnInsertPat::SempreProximoCodigo,
                            {{"CODIGOAGLUTINACAO"}, {"CODIGOBEM"}, {"CODIGOBEMAGLUTINADO"}, {"DATAAGLUTINACAO"}}};
    TnInsertPatAlocacao Conta[2]{{ntaContaContabil, nlAtual}, {ntaContaContabil, nlV85}};
    TnInsertPatAlocacao Centro{ntaCentroCusto, nlAtual}, Local{ntaLocalFisico, nlAtual};
    TnInsertPatEnc EncConta[2]{{ntaContaContabil, nlAtual}, {ntaContaContabil, nlV85}};
    TnInsertPatEnc EncCentro[2]{{ntaCentroCusto, nlAtual}, {ntaCentroCusto, nlV85}};
    TnInsertPatEnc EncLocal[2]{{ntaLocalFisico, nlAtual}, {ntaLocalFisico, nlV85}};
};
TnGravadores &Gravadores() { return TnSingleton<TnGravadores>::GetInstance(); }

bool Zero(const Variant &valor)
{
    // Dates are tested as dates. For the rest the default of 1 keeps a text that is no number,
    // such as "ABC", from passing for zero, while an empty text is caught by the last test.
    return valor.Kind() == Variant::Data ? !valor.AsDateTime() : VarToFloatDef(valor, 1) == 0 || valor.AsString().isEmpty();
}

void SetDestino(TnInsertPat &linha, TnTipoAlocacao tipo, int64_t codigo, int64_t centro, int64_t local)
{
    // Tem asks whether this writer's layout has the two columns; in nlV85 they are gone and
    // setting them would raise.
    if (tipo == ntaContaContabil && linha.Tem("CODIGOCENTROCUSTO"))
        linha.Set({{"CODIGOCENTROCUSTO", centro}, {"CODIGOLOCALFISICO", local}});
    linha[CampoAlocacao(tipo)] = codigo;
}

/// With its invoice, which the next movement would inherit together with the number.
void ExcluirControle(int64_t controle)
{
    // Both tables know the operation by the same number, so one condition serves both. The invoice
    // goes first, while its control still exists.
    for (const char *tabela : {"PATBEMDOCUMENTOFISCAL", "PATCONTROLEOPERACAO"})
        LimpaRegistro(tabela, "CODIGOCONTROLEOPERACAO = :CONTROLE", {controle});
}

/// All of a charge but its key and value.
auto Lugar(const TEncargo &e)
{
    // Serves GravarLista as the key of a map. A std::array has one type for all its elements,
    // hence the dates as Partes(), and it compares element by element. A field left out here would
    // let charges that differ in it share a row.
    return std::array{e.DataInicial.Partes(), e.DataFinal.Partes(), e.TipoDepreciacao, e.TipoConfiguracao, e.TipoEncargo, e.CodigoAlocacao,
                      e.CodigoCentroCusto,    e.CodigoLocalFisico,  e.CodigoEstab,     e.CodigoEmpresa,    e.CodigoBem};
}

}

// The kind's value is the index, so the names must follow the order of the enumeration. For
// ntaCentroCusto the allocation table becomes PATBEMCENTROCUSTO and its key CODIGOBEMCENTROCUSTO.
QString NomeDoTipo(TnTipoAlocacao tipo) { return std::array{"CONTACONTABIL", "CENTROCUSTO", "LOCALFISICO"}[tipo]; }
QString CampoAlocacao(TnTipoAlocacao tipo) { return std::array{"CONTACTB", "CODIGOCENTROCUSTO", "CODIGOLOCALFISICO"}[tipo]; }

// The reference leads to the shared row itself. Turning ControlaChavePrimaria off through it lasts
// until somebody turns it on again.
TnInsertPat &InsertPatBem() { return Gravadores().Bem; }
TnInsertPat &InsertPatCFGBem(TnLayout layout) { return Gravadores().Configuracao[layout]; }
TnInsertPat &InsertPatCFGDACON() { return Gravadores().Credito; }
TnInsertPat &InsertPatAglutinacao() { return Gravadores().Aglutinacao; }
TnInsertPatAlocacao &InsertPatBemContaContabil(TnLayout layout) { return Gravadores().Conta[layout]; }
TnInsertPatAlocacao &InsertPatBemCentroCusto() { return Gravadores().Centro; }
TnInsertPatAlocacao &InsertPatBemLocalFisico() { return Gravadores().Local; }
TnInsertPatEnc &InsertPatEncContaContabil(TnLayout layout) { return Gravadores().EncConta[layout]; }
TnInsertPatEnc &InsertPatEncCentroCusto(TnLayout layout) { return Gravadores().EncCentro[layout]; }
TnInsertPatEnc &InsertPatEncLocalFisico(TnLayout layout) { return Gravadores().EncLocal[layout]; }

// A column is found by either name but written under Nome: setting DATABAIXA fills DATAOPERACAO.
TnInsertPatControleBaixa::TnInsertPatControleBaixa()
    : TnInsertPat(
          "PATCONTROLEOPERACAO", ProximoCodigo,
          {{.Nome = "CODIGOCONTROLEOPERACAO", .Propriedade = "CODIGOCONTROLEBAIXA"}, {.Nome = "DATAOPERACAO", .Propriedade = "DATABAIXA"}})
{}

TnInsertPat InsertPatBaixa(TnTipoAlocacao tipo)
{
    // Answers a new writer by value, with values of its own. Its second column is named like the
    // allocation's key, as InserirBaixa expects.
    const QString nome = NomeDoTipo(tipo);
    return {"PATBAIXABEM" + nome,
            TnInsertPat::SempreProximoCodigo,
            {{"CODIGOBAIXABEM" + nome},
             {"CODIGOBEM" + nome},
             {"DATABAIXA"},
             {"QUANTIDADE"},
             {"VALOR"},
             {"TIPOBAIXA"},
             {"SUMARIABAIXA"},
             {"CODIGOCONTROLEBAIXA"}}};
}

// ---- one row

TnInsertPat::TnInsertPat(QString nome, TnChave origemDaChave, std::vector<TnColuna> todas, TnLayout layout)
    : tabela(std::move(nome)), chave(origemDaChave), colunas(std::move(todas))
{
    // Must come before the next two steps: the statement and the row of values are both made from
    // the columns that remain, and have to agree in number.
    std::erase_if(colunas, [&](const TnColuna &coluna) { return coluna.SoAtual && layout == nlV85; });
    sql = PegarSQLInsert();
    Limpar();
}

QString TnInsertPat::SQLInsert(const QString &valorDaChave) const
{
    QStringList nomes;
    for (const TnColuna &coluna : colunas)
        nomes << coluna.Nome;
    // The key's value is put in as text and each further column adds one mark. With "?" the four
    // columns of PATAGLUTINACAO end in values (?, ?, ?, ?).
    return QString("insert into %1 (%2) values (%3%4)")
        .arg(tabela, nomes.join(", "), valorDaChave, QString(", ?").repeated(nomes.size() - 1));
}

size_t TnInsertPat::Posicao(const QString &nome) const
{
    // Only the name asked for is put in capitals, so the tables of columns must be written in
    // capitals. A name that isn't found gives colunas.size(), which Tem and operator[] test for.
    const QString procurado = nome.toUpper();
    const auto achada = std::ranges::find_if(colunas, [&](const TnColuna &c) { return c.Nome == procurado || c.Propriedade == procurado; });
    return size_t(achada - colunas.begin());
}

Variant &TnInsertPat::operator[](const QString &coluna)
{
    const size_t posicao = Posicao(coluna);
    if (posicao == colunas.size())
        throw Exception(QString("A coluna %1 não é gravada em %2.").arg(coluna, tabela));
    return valores[posicao];
}

TnInsertPat &TnInsertPat::Set(std::initializer_list<std::pair<const char *, Variant>> novos)
{
    // An unknown column raises in the middle of the list, and the pairs before it are then already
    // set.
    for (const auto &[coluna, valor] : novos)
        (*this)[coluna] = valor;
    return *this;
}

// The :: reaches the global function; without it the member of the same name would hide it.
int64_t TnInsertPat::PegarProximoCodigo() const { return ::PegarProximoCodigo(tabela, GetNomeCampoChave()); }

int64_t TnInsertPat::ExecSQL()
{
    // SempreProximoCodigo draws whatever the flag says, Sequence and ProximoCodigo only while it
    // is on, SemChave not at all. When nothing is drawn, the first value stays as the caller set
    // it.
    if (chave == SempreProximoCodigo || (ControlaChavePrimaria && chave != SemChave))
        valores.front() = chave == Sequence ? PegarProximaSequence(GetNomeSequenceChave()) : PegarProximoCodigo();
    // The rules change the values in place, so that the caller afterwards reads what was stored.
    for (size_t i = 0; i < colunas.size(); ++i) {
        Variant &valor = valores[i];
        switch (colunas[i].Regra) {
        case ComoEsta: break;
        case ZeroNulo: valor = Zero(valor) ? Variant() : valor; break;
        case TextoVazioNulo: valor = Trim(valor.AsString()).isEmpty() || valor.AsString() == "0" ? Variant() : valor; break;
        case NuloZero: valor = valor.AsInteger(); break;
        // Works only in a table that also has DATAAQUISICAO, since operator[] raises otherwise.
        case OuAquisicao: valor = Zero(valor) ? (*this)["DATAAQUISICAO"] : valor; break;
        }
    }
    return ExecutarSQLDireto(sql, valores);
}

// ---- allocations

TnInsertPatAlocacao::TnInsertPatAlocacao(TnTipoAlocacao tipo, TnLayout layout)
    : TnInsertPat("PATBEM" + NomeDoTipo(tipo), Sequence, ColunasDaAlocacao(tipo), layout), tipo(tipo), baixas(InsertPatBaixa(tipo)),
      transferencias("PATTRANSFBEM" + NomeDoTipo(tipo), SempreProximoCodigo, ColunasDaTransferencia(tipo), layout)
{}

int64_t TnInsertPatAlocacao::InserirAlocacao(const TAlocacao &alocacao)
{
    // A state other than these two and ntsNovo writes nothing. Updates and deletions answer 0,
    // because only inserted rows are counted.
    if (alocacao.Status == ntsAlterado)
        UpdateAlocacao(alocacao);
    else if (alocacao.Status == ntsBaixado)
        DeleteAlocacao(alocacao);
    if (alocacao.Status != ntsNovo)
        return 0;
    // Together with SetDestino this sets every column but the key, so nothing of the row before is
    // carried over.
    Set({{"CODIGOEMPRESA", alocacao.CodigoEmpresa},
         {"CODIGOORIGEM", alocacao.CodigoOrigem},
         {"CODIGOESTAB", alocacao.CodigoEstab},
         {"CODIGOBEM", alocacao.Codigobem},
         {"DATAINICIAL", alocacao.DataInicial},
         {"VALOR", alocacao.Valor},
         {"VALORSOCIETARIO", alocacao.ValorSocietario},
         {"QUANTIDADE", alocacao.Quantidade}});
    SetDestino(*this, tipo, alocacao.CodigoAlocacao, alocacao.CodigoCentroCusto, alocacao.CodigoLocalFisico);
    return ExecSQL();
}

int64_t TnInsertPatAlocacao::InserirAlocacao(const TAlocaoList &alocacoes)
{
    int64_t inseridas = 0;
    for (const IAlocacao &alocacao : alocacoes)
        inseridas += InserirAlocacao(*alocacao);
    return inseridas;
}

void TnInsertPatAlocacao::UpdateAlocacao(const TAlocacao &alocacao)
{
    // A statement of its own, which leaves the writer's prepared row alone. Account, cost centre,
    // place and VALORSOCIETARIO aren't touched.
    ExecutarSQLDireto(
        QString("update %1 set CODIGOORIGEM = ?, DATAINICIAL = ?, DATAFINAL = ?, QUANTIDADE = ?, VALOR = ? where %2 = ?")
            .arg(tabela, GetNomeCampoChave()),
        {alocacao.CodigoOrigem, alocacao.DataInicial, alocacao.DataFinal, alocacao.Quantidade, alocacao.Valor, alocacao.IDAlocacao});
    // Movements are looked at only here, so a new write-off or transfer is stored only if its
    // allocation is marked ntsAlterado. One in any other state is left as it is.
    if (const IBaixa &baixa = alocacao.Baixa; baixa && baixa->Status == ntsNovo)
        InserirBaixa(*baixa);
    else if (baixa && baixa->Status == ntsBaixado)
        DeletarBaixa(*baixa);
    if (const ITransferencia &transferencia = alocacao.Transferencia; transferencia && transferencia->Status == ntsNovo)
        InserirTransferencia(*transferencia);
    else if (transferencia && transferencia->Status == ntsBaixado)
        DeletarTransferencia(*transferencia);
}

void TnInsertPatAlocacao::DeleteAlocacao(const TAlocacao &alocacao)
{
    LimpaRegistro(tabela, GetNomeCampoChave() + " = ?", {alocacao.IDAlocacao});
}

void TnInsertPatAlocacao::InserirBaixa(const TBaixa &baixa)
{
    // Links the write-off to its allocation. The write-off's own key is drawn in ExecSQL, so the
    // one in the object isn't used.
    baixas[GetNomeCampoChave()] = baixa.IDAlocacao;
    baixas.Set({{"DATABAIXA", baixa.Data},
                {"QUANTIDADE", baixa.Quantidade},
                {"VALOR", baixa.Valor},
                {"TIPOBAIXA", baixa.Tipo},
                {"SUMARIABAIXA", baixa.Sumaria},
                {"CODIGOCONTROLEBAIXA", baixa.CodigoControle}});
    baixas.ExecSQL();
}

void TnInsertPatAlocacao::InserirTransferencia(const TTransferencia &transferencia)
{
    transferencias[GetNomeCampoChave()] = transferencia.IDAlocacao;
    transferencias.Set({{"DATATRANSF", transferencia.Data},
                        {"QUANTIDADE", transferencia.Quantidade},
                        {"VALOR", transferencia.Valor},
                        {"CODIGOCONTROLETRANSF", transferencia.CodigoControle},
                        {"CODIGOEMPRESA", transferencia.CodigoEmpresa}});
    // The target is set on the transfer's writer, whose own columns decide whether cost centre and
    // place go with the account.
    SetDestino(transferencias, tipo, transferencia.CodigoAlocacaoTransf, transferencia.CodigoCentroCusto, transferencia.CodigoLocalFisico);
    transferencias.ExecSQL();
}

// Only the number of the control counts here; the movement's own key plays no part.
void TnInsertPatAlocacao::DeletarBaixa(const TBaixa &baixa) { ExcluirControle(baixa.CodigoControle); }
void TnInsertPatAlocacao::DeletarTransferencia(const TTransferencia &transferencia) { ExcluirControle(transferencia.CodigoControle); }

// ---- charges

TnInsertPatEnc::TnInsertPatEnc(TnTipoAlocacao tipo, TnLayout layout)
    : TnInsertPat("PATENC" + NomeDoTipo(tipo), Sequence, ColunasDoEncargo(tipo), layout), tipo(tipo), layout(layout)
{}

QString TnInsertPatEnc::GetNomeCampoAlocacao() const { return CampoAlocacao(tipo); }

/// The columns after the key.
VariantList TnInsertPatEnc::Linha(const TEncargo &encargo) const
{
    // Must match ColunasDoEncargo without its key. In the current layout an account gives 12
    // values and a cost centre or place 11; in nlV85 each gives 10. The kind's own code goes in as
    // CodigoAlocacao, so it is skipped below.
    VariantList linha;
    linha.reserve(colunas.size());
    linha.insert(linha.end(), {encargo.CodigoBem, encargo.CodigoEmpresa, encargo.CodigoEstab, encargo.CodigoAlocacao});
    if (layout == nlAtual && tipo != ntaCentroCusto)
        linha.push_back(encargo.CodigoCentroCusto);
    if (layout == nlAtual && tipo != ntaLocalFisico)
        linha.push_back(encargo.CodigoLocalFisico);
    linha.insert(
        linha.end(),
        {encargo.DataInicial, encargo.DataFinal, encargo.Valor, encargo.TipoEncargo, encargo.TipoDepreciacao, encargo.TipoConfiguracao});
    return linha;
}

void TnInsertPatEnc::GravarValor(int64_t codigo, double valor)
{
    ExecutarSQLDireto(QString("update %1 set VALOR = ? where %2 = ?").arg(tabela, GetNomeCampoChave()), {valor, codigo});
}

void TnInsertPatEnc::DeleteEncargo(const TEncargo &encargo)
{
    // A charge with key 0 was never stored, so there is no row to delete.
    if (encargo.IDEncargo != 0)
        LimpaRegistro(tabela, GetNomeCampoChave() + " = ?", {encargo.IDEncargo});
}

int64_t TnInsertPatEnc::InserirEncargo(const TEncargo &encargo)
{
    // Of a changed charge only the value is stored; new dates or accounts in the object don't
    // reach the table.
    if (encargo.Status == ntsAlterado)
        GravarValor(encargo.IDEncargo, encargo.Valor);
    else if (encargo.Status == ntsBaixado)
        DeleteEncargo(encargo);
    if (encargo.Status != ntsNovo)
        return 0;
    // Fills everything behind the key, which ExecSQL then draws.
    std::ranges::copy(Linha(encargo), valores.begin() + 1);
    return ExecSQL();
}

int64_t TnInsertPatEnc::InserirEncargo(const TEncargoList &encargos)
{
    try {
        // If anything raises, Commit isn't reached, and the error goes on with its prefix.
        TnTransacao transacao;
        GravarLista(encargos);
        transacao.Commit();
    } catch (const std::exception &erro) {
        throw Exception("Erro ao gravar os encargos! " + MensagemDe(erro));
    }
    return 0;
}

// A regeneration removes years of charges and makes most of them again as they were.
void TnInsertPatEnc::GravarLista(const TEncargoList &encargos)
{
    // Holds the stored charges that are to go, by place. With January, February and March removed
    // at 100 each, and January at 100, February at 120 and April at 50 new, January costs no
    // statement, February an update, April an insert and March a deletion. It is filled in a pass
    // of its own, since a removed charge may stand behind its replacement.
    std::multimap<decltype(Lugar({})), const TEncargo *> removidos;
    for (const IEncargo &encargo : encargos)
        if (encargo->Status == ntsBaixado && encargo->IDEncargo != 0)
            removidos.emplace(Lugar(*encargo), encargo.get());

    QStringList nomes;
    for (const TnColuna &coluna : colunas)
        nomes << coluna.Nome;
    TnInserirLinhas novos(tabela, nomes.mid(1));
    // The database draws the key for each row as it is inserted, so ControlaChavePrimaria has no
    // effect on this path.
    novos.Fixar(nomes.first(), "next value for " + GetNomeSequenceChave());
    for (const IEncargo &encargo : encargos) {
        if (encargo->Status == ntsAlterado)
            GravarValor(encargo->IDEncargo, encargo->Valor);
        if (encargo->Status != ntsNovo)
            continue;
        // extract takes the match out of the map, so each old row is reused once even if several
        // charges share a place. One marked Ajustado is updated even when the values are equal.
        if (const auto antigo = removidos.extract(Lugar(*encargo)); !antigo)
            novos.Incluir(Linha(*encargo));
        else if (antigo.mapped()->Valor != encargo->Valor || antigo.mapped()->Ajustado)
            GravarValor(antigo.mapped()->IDEncargo, encargo->Valor);
    }
    novos.Concluir();
    // What is still in the map found no replacement.
    for (const auto &[lugar, encargo] : removidos)
        DeleteEncargo(*encargo);
}

}
