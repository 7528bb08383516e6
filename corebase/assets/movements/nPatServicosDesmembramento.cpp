/*
 * Splits one asset into several new ones by quantity and deletes the source.
 * DesmembrarBemsAutomaticamente turns each line into a TnParte, and TnDesmembramento reads the
 * source's rows, checks the parts and writes them. The steps depend on their order: the
 * constructor must read before GravarAlteracoes deletes, and Validar must first complete the
 * allocations that the writing relies on. Amounts go through RatearPorQuantidade, so that the
 * parts together keep the source's total. The new codes go back into the lines before the commit.
 */
#include "nPatServicosDesmembramento.h"
#include "nInsertPat.h"
#include "nPatServicos.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nInsertPat;
using namespace nPatInterfaces;
using namespace nPatServicos;

namespace nPatServicosDesmembramento::TnPatServicosDesmembramento {
namespace {

// These values also index the arrays of three below, so they must stay 0 to 2, in the order in
// which DesmembrarBemsAutomaticamente fills Alocacao: account, cost centre, place. The account
// comes first in each loop over them.
constexpr TnTipoAlocacao Tipos[] = {ntaContaContabil, ntaCentroCusto, ntaLocalFisico};
using TnCursor = std::unique_ptr<TnClientDataSet>;

/// A line, and the asset that it becomes.
struct TnParte {
    // Quantity, allocations and description are filled by position from a braced list in
    // DesmembrarBemsAutomaticamente, so their order here matters. The fields after them are worked
    // out later.
    int64_t Quantidade;
    std::array<int64_t, 3> Alocacao; ///< by kind
    QString Descricao;
    // Stays 0 until CriarNovoBem has inserted the asset; the other rows of the part need it.
    int64_t Codigo = 0;
    // Valor is set just before the asset is inserted, EncargoAcumulado by CriarConfiguracoes.
    double Valor = 0, EncargoAcumulado = 0;
    // The account starts as true because Validar refuses a source without an account row; the
    // other two are set by CompletarAlocacao.
    std::array<bool, 3> Tem{true, false, false}; ///< the source has rows of its own for that allocation
};
using TnPartes = std::vector<TnParte>;

TnInsertPat &GravadorDeAlocacao(TnTipoAlocacao tipo)
{
    return tipo == ntaContaContabil ? InsertPatBemContaContabil()
        : tipo == ntaCentroCusto    ? InsertPatBemCentroCusto()
                                    : InsertPatBemLocalFisico();
}

TnInsertPat &GravadorDeEncargo(TnTipoAlocacao tipo)
{
    return tipo == ntaContaContabil ? InsertPatEncContaContabil()
        : tipo == ntaCentroCusto    ? InsertPatEncCentroCusto(nlV85)
                                    : InsertPatEncLocalFisico(nlV85);
}

/// The part's share of an amount, by its quantity among the parts that take part. The last of them takes what the others leave.
double RatearPorQuantidade(const TnPartes &partes, const TnParte &parte, double total,
                           const std::function<bool(const TnParte &)> &participa = {})
{
    // With 100.00 over three parts of quantity 1, rounded to cents, the first two get 33.33 each
    // and the last gets 100.00 - 66.66 = 33.34. Rounding all three alike would lose a cent.
    double quantidade = 0;
    const TnParte *ultima = nullptr;
    for (const TnParte &outra : partes)
        if (!participa || participa(outra)) {
            quantidade += double(outra.Quantidade);
            ultima = &outra;
        }
    const auto comum = [&](const TnParte &de) { return RoundValor(Dividir(total * double(de.Quantidade), quantidade)); };
    // Parts are told apart by address, because two lines may hold the same data. So parte must be
    // an element of partes, not a copy, and must itself take part.
    if (&parte != ultima)
        return comum(parte);
    // Takes off the rounded shares, exactly as the other parts get them, and not the unrounded
    // ones.
    double resta = total;
    for (const TnParte &outra : partes)
        if (&outra != ultima && (!participa || participa(outra)))
            resta -= comum(outra);
    return RoundValor(resta);
}

/// Begins a row with some columns of another one; all others are empty.
TnInsertPat &Copia(TnInsertPat &gravador, const TnClientDataSet &origem, std::initializer_list<const char *> colunas)
{
    // Clears what an earlier row may have left in the writer. A column that is neither listed by
    // the caller nor set afterwards is therefore stored empty, so a new column of the table has to
    // be added to the caller's list to survive a split.
    gravador.Limpar();
    gravador.ControlaChavePrimaria = true;
    for (const char *coluna : colunas)
        gravador[coluna] = origem[coluna].AsVariant();
    return gravador;
}

/// Holds all rows of the source, which is deleted before its parts are written.
class TnDesmembramento {
public:
    explicit TnDesmembramento(int64_t codigoBem);
    void Validar(TnPartes &partes) const;
    void GravarAlteracoes(TnPartes &partes);
    TDateTime DataValidaParaRecalculo() const;

private:
    TnCursor Ler(const QString &tabela, const QString &ordem, const char *colunas = "P.*") const;
    const TField &Bem(const char *coluna) const { return (*bem)[coluna]; }
    const TnClientDataSet &Referencia(const TnParte &parte, TnTipoAlocacao tipo) const;
    void CompletarAlocacao(TnParte &parte, TnTipoAlocacao tipo) const;
    // Shares among all parts. It needs the pointer partes, so it can't be used before
    // GravarAlteracoes has set it.
    double Proporcao(const TnParte &parte, const TField &total) const { return RatearPorQuantidade(*partes, parte, total.AsFloat()); }

    void CriarNovoBem(TnParte &parte, int64_t adicao);
    void CriarAlocacao(const TnParte &parte, TnTipoAlocacao tipo);
    void CriarConfiguracoes(TnParte &parte);
    void CriarCFGDacon(const TnParte &parte);
    void InserirCreditosDacon(const TnParte &parte);
    void InserirDocumentosFiscaisNoBem(const TnParte &parte);
    void DistribuirEncargos(const TnParte &parte, TnTipoAlocacao tipo);
    void InserirHistorico(const TnParte &parte);
    void DistribuirContabilizados() const;

    // Declared before the cursors because members are initialised in this order and Ler already
    // uses the code.
    const int64_t codigo;
    // Borrowed from the caller and null until GravarAlteracoes. The vector must not grow or be
    // reordered while it is in use, since RatearPorQuantidade compares the addresses of its
    // elements.
    const TnPartes *partes = nullptr;
    TnCursor bem, dacon, creditos, configuracoes, unidades, detalhes, documentos, historico;
    std::array<TnCursor, 3> alocacoes, encargos;
};

TnCursor TnDesmembramento::Ler(const QString &tabela, const QString &ordem, const char *colunas) const
{
    // Table, order and columns go into the text of the statement as they are, so they must be
    // names fixed in the code; the asset's code is bound as a parameter.
    return ExecutarSQL(QString("select %1 from %2 P where P.CODIGOBEM = :pCODIGOBEM order by %3").arg(colunas, tabela, ordem), {codigo});
}

// Produced units are joined through PATCFGBEM, because they are tied to a configuration and not
// directly to the asset.
TnDesmembramento::TnDesmembramento(int64_t codigoBem)
    : codigo(codigoBem), bem(Ler("PATBEM", "CODIGOBEM")), dacon(Ler("PATCFGDACON", "CODIGOBEM")),
      creditos(Ler("PATCREDITODACON", "PERIODO")), configuracoes(Ler("PATCFGBEM", "CODIGOCFGBEM")),
      unidades(ExecutarSQL("select U.* from PATCFGBEMUNIDADEPRODUZIDA U join PATCFGBEM C on C.CODIGOCFGBEM = U.CODIGOCFGBEM "
                           "where C.CODIGOBEM = :pCODIGOBEM order by U.DATACFG",
                           {codigo})),
      detalhes(Ler("PATBEMGRUPODETALHE", "CODIGODETALHE")), documentos(Ler("PATBEMDOCUMENTOFISCAL", "CODIGODOCUMENTOFISCAL")),
      historico(Ler("PATHISTORICOCONVERSAO", "CODIGOHISTORICOCONVERSAO"))
{
    for (const TnTipoAlocacao tipo : Tipos) {
        const QString nome = NomeDoTipo(tipo);
        alocacoes[tipo] = Ler("PATBEM" + nome, "CODIGOBEM" + nome);
        // Ordered by start date, so that the running sums in DistribuirEncargos grow in the order
        // of time.
        encargos[tipo] = Ler("PATENC" + nome, "DATAINICIAL, CODIGOENC" + nome);
    }
}

/// The source's allocation from which the part takes its establishment, its start and its share. Of the accounts it is the first.
const TnClientDataSet &TnDesmembramento::Referencia(const TnParte &parte, TnTipoAlocacao tipo) const
{
    // Returns the shared cursor itself, not a copy: the next call for the same kind may move it.
    // The result of Locate isn't looked at, so for cost centre and place it may be called only if
    // Tem is true for that kind.
    TnClientDataSet &linhas = *alocacoes[tipo];
    if (tipo != ntaContaContabil)
        linhas.Locate(CampoAlocacao(tipo), parte.Alocacao[tipo]);
    return linhas;
}

/// Cost centre and place stand beside the account; older ones have rows of their own. A line without one keeps the asset's.
void TnDesmembramento::CompletarAlocacao(TnParte &parte, TnTipoAlocacao tipo) const
{
    // Say the account row has cost centre 5. A line with 0 becomes 5; a line with 5 is fine even
    // without rows of its own; a line with 7 needs an allocation row for 7, or it is refused. If
    // both are 0 the part has no cost centre and Tem stays false.
    const int64_t daConta = (*alocacoes[ntaContaContabil])[CampoAlocacao(tipo)].AsInteger();
    int64_t &escolhida = parte.Alocacao[tipo];
    if (escolhida == 0)
        escolhida = daConta;
    parte.Tem[tipo] = escolhida != 0 && alocacoes[tipo]->Locate(CampoAlocacao(tipo), escolhida);
    if (!parte.Tem[tipo] && escolhida != daConta)
        throw Exception(QString("O bem %1 não está alocado no %2 %3!")
                            .arg(codigo)
                            .arg(tipo == ntaCentroCusto ? "centro de custo" : "local físico")
                            .arg(escolhida));
}

// Besides checking, it fills Alocacao and Tem of each part, so it has to run before
// GravarAlteracoes. The order of the checks matters too: the account row must be known to exist
// before its columns are read here and in CompletarAlocacao.
void TnDesmembramento::Validar(TnPartes &partes) const
{
    const auto exigir = [&](bool condicao, const char *motivo) {
        if (!condicao)
            throw Exception(QString("O bem %1 não pode ser desmembrado: %2!").arg(codigo).arg(motivo));
    };
    exigir(!bem->IsEmpty(), "ele não existe");
    exigir(!partes.empty(), "nenhum novo bem foi informado");
    exigir(!alocacoes[ntaContaContabil]->IsEmpty(), "ele não está alocado em nenhuma conta contábil");
    // These rows would go with the source, and its parts would be in use with all of its first value.
    exigir(!TnPatServicos::PossuiMovimentoAposData(codigo, {}), "ele possui baixas ou transferências");
    const int64_t conta = (*alocacoes[ntaContaContabil])["CONTACTB"].AsInteger();
    const bool contabilizado = PegarTemRegistro("PATTABELACTBLCTOCTB", "CODIGOBEM = :BEM", {codigo});
    exigir(!TnPatServicos::BemAglutinado(codigo) && !TnPatServicos::BemOriginadoAglutinacao(codigo), "ele faz parte de uma aglutinação");
    for (TnParte &parte : partes) {
        // Together with the demand for at least one part, this keeps the sum of quantities above
        // 0, by which the shares are divided.
        exigir(parte.Quantidade > 0, "a quantidade de um novo bem é 0");
        // DistribuirContabilizados copies the entries with their account. A part on another
        // account would end up with entries of an account that it was never on.
        exigir(!contabilizado || parte.Alocacao[ntaContaContabil] == conta,
               "ele está contabilizado na sua conta. Desmembre-o nela, e use depois \"Transferir Bem\"");
        for (const TnTipoAlocacao tipo : {ntaCentroCusto, ntaLocalFisico})
            CompletarAlocacao(parte, tipo);
    }
}

void TnDesmembramento::GravarAlteracoes(TnPartes &novas)
{
    // Must come before the first call of Proporcao.
    partes = &novas;
    // The first part takes over the source's number and the others count on from it: a source with
    // 0 split in three gives 0, 1 and 2, all under the same NUMEROBEM.
    int64_t adicao = Bem("ADICAO").AsInteger();
    // Read now, because the next statement empties the column by which these rows are found.
    const auto ciap = ExecutarSQL("select CODIGOEMPRESA, CODIGOESTAB, CHAVELCTOBEM from LCTOBEM where CODIGOBEM = :BEM", {codigo});
    UpDateValorCampo("LCTOBEM", "CODIGOBEM", {}, "CODIGOBEM = :BEM", {codigo}); // it would keep the asset from going
    // No row deleted means that the asset vanished after it was read; going on would create parts
    // of something that no longer exists.
    if (LimpaRegistro("PATBEM", "CODIGOBEM = :BEM", {codigo}) == 0)
        throw Exception(QString("O bem %1 foi excluído por outro usuário!").arg(codigo));
    for (TnParte &parte : novas) {
        // Set first, because both the asset and its allocations store it.
        parte.Valor = Proporcao(parte, Bem("VALOR"));
        // Must be the first insert of the part, as it yields the code for all others.
        // CriarConfiguracoes in turn has to come before DistribuirEncargos, which uses the
        // accumulated charge found there.
        CriarNovoBem(parte, adicao++);
        CriarConfiguracoes(parte);
        CriarCFGDacon(parte);
        InserirCreditosDacon(parte);
        InserirDocumentosFiscaisNoBem(parte);
        for (const TnTipoAlocacao tipo : Tipos)
            if (parte.Tem[tipo]) {
                CriarAlocacao(parte, tipo);
                DistribuirEncargos(parte, tipo);
            }
        InserirHistorico(parte);
    }
    // Waits until all parts have their codes.
    DistribuirContabilizados();
    // A row of LCTOBEM holds one asset code, so the first part takes them all. They are found by
    // their own key, since the old code is already gone from them.
    for (; !ciap->Eof(); ciap->Next())
        UpDateValorCampo("LCTOBEM", "CODIGOBEM", novas.front().Codigo,
                         "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and CHAVELCTOBEM = :CHAVE",
                         {ciap->Fields(0).AsVariant(), ciap->Fields(1).AsVariant(), ciap->Fields(2).AsVariant()});
}

void TnDesmembramento::CriarNovoBem(TnParte &parte, int64_t adicao)
{
    TnInsertPat &novo = Copia(InsertPatBem(), *bem,
                              {"CODIGOEMPRESA", "NUMEROBEM", "DATAAQUISICAO", "DATAINCORPORACAO", "TIPOPATRIMONIO", "DATAGARANTIA",
                               "NUMEROCHAPEIRA", "DATAFINALDEPRFISCAL", "DATAFINALDEPRSOCIETARIA", "SITUACAO", "DATASITUACAO",
                               "CHAVELCTOFISENT", "CODIGOGRUPO", "TIPOLANCAMENTOCONTABIL"});
    novo.Set({{"ADICAO", adicao}, {"QUANTIDADE", parte.Quantidade}, {"VALOR", parte.Valor}, {"DESCRISAO", parte.Descricao}}).ExecSQL();
    // The key is known only after the insert.
    parte.Codigo = novo["CODIGOBEM"].AsInteger();
    // Details are copied whole to each part, with VALOR unchanged and not shared out.
    detalhes->ForEach([&] {
        InsertRegistro("PATBEMGRUPODETALHE", "CODIGOBEM, CODIGODETALHE, VALOR",
                       {parte.Codigo, (*detalhes)["CODIGODETALHE"].AsVariant(), (*detalhes)["VALOR"].AsVariant()});
    });
}

void TnDesmembramento::CriarAlocacao(const TnParte &parte, TnTipoAlocacao tipo)
{
    // Establishment and start date come from the source's allocation, so the part counts as
    // allocated since then and not since the day of the split.
    TnInsertPat &nova = Copia(GravadorDeAlocacao(tipo), Referencia(parte, tipo), {"CODIGOESTAB", "DATAINICIAL"});
    nova[CampoAlocacao(tipo)] = parte.Alocacao[tipo];
    nova.Set({{"CODIGOBEM", parte.Codigo},
              {"CODIGOEMPRESA", Bem("CODIGOEMPRESA").AsVariant()},
              {"QUANTIDADE", parte.Quantidade},
              {"VALOR", parte.Valor}});
    // The account row also carries cost centre and place, even if the source has no separate rows
    // for them.
    if (tipo == ntaContaContabil)
        nova.Set({{"VALORSOCIETARIO", Proporcao(parte, Referencia(parte, tipo)["VALORSOCIETARIO"])},
                  {"CODIGOCENTROCUSTO", parte.Alocacao[ntaCentroCusto]},
                  {"CODIGOLOCALFISICO", parte.Alocacao[ntaLocalFisico]}});
    nova.ExecSQL();
}

void TnDesmembramento::CriarConfiguracoes(TnParte &parte)
{
    const TnClientDataSet &origem = *configuracoes;
    configuracoes->ForEach([&] {
        // Shared per configuration, so that the parts' accumulated charges add up to that of the
        // source's configuration.
        const double acumulado = Proporcao(parte, origem["ENCARGOACUMULADO"]);
        // What is produced in a month depreciates each part by its own value.
        TnInsertPat &nova = Copia(InsertPatCFGBem(), origem,
                                  {"DATAINICIAL", "DATAFINAL", "TIPODEPRECIACAO", "TIPOCONFIGURACAO", "PERCENTUALENCARGO", "VIDAUTIL",
                                   "PRODUCAOMENSALUNIDADES", "PRODUCAOTOTALUNIDADES", "CONTACTBENCARGO"});
        nova.Set({{"CODIGOEMPRESA", Bem("CODIGOEMPRESA").AsVariant()}, {"CODIGOBEM", parte.Codigo}, {"ENCARGOACUMULADO", acumulado}});
        // An empty amount stays empty instead of becoming a share of 0.
        for (const char *coluna : {"VALORSOCIETARIO", "VALORRESIDUAL"})
            nova[coluna] = origem[coluna].IsNull() ? Variant() : Variant(Proporcao(parte, origem[coluna]));
        nova.ExecSQL();
        // Units are copied whole, like the production totals above. If 100 of 1000 units are
        // produced, each part depreciates by a tenth: 30 for a part worth 300 and 70 for one worth
        // 700, together the 100 of a source worth 1000.
        unidades->ForEach([&] {
            if ((*unidades)["CODIGOCFGBEM"].AsInteger() == origem["CODIGOCFGBEM"].AsInteger())
                InsertRegistro("PATCFGBEMUNIDADEPRODUZIDA", "CODIGOCFGBEM, DATACFG, UNIDADESPRODUZIDAS",
                               {nova["CODIGOCFGBEM"], (*unidades)["DATACFG"].AsVariant(), (*unidades)["UNIDADESPRODUZIDAS"].AsVariant()});
        });
        // With several configurations the last one that isn't 0 counts, in the order of their
        // codes; a later 0 doesn't wipe it out.
        if (acumulado != 0)
            parte.EncargoAcumulado = acumulado;
    });
}

void TnDesmembramento::CriarCFGDacon(const TnParte &parte)
{
    // Without this configuration in the source the parts get none either. Otherwise the row on
    // which the cursor stands is copied, with the base shared out.
    if (dacon->IsEmpty())
        return;
    const TnClientDataSet &origem = *dacon;
    QString colunas = "CODIGOBEM, DATAINICIAL, DATAFINAL, BASECALCULO";
    VariantList valores{parte.Codigo, origem["DATAINICIAL"].AsVariant(), origem["DATAFINAL"].AsVariant(),
                        Proporcao(parte, origem["BASECALCULO"])};
    for (const char *coluna : {"TIPODACONCREDITO", "IDENTIFICACAOBEM", "ORIGEMBEM", "UTILIZACAOBEM", "CDSITUATRIBUTCOFINS",
                               "CDSITUATRIBUTPIS", "TIPOAPURACAO"}) {
        // Name and value are added in the same pass, so that both lists stay in step.
        Add(colunas, coluna, ", ");
        valores.push_back(origem[coluna].AsInteger());
    }
    InsertRegistro("PATCFGDACON", colunas, valores);
}

void TnDesmembramento::InserirCreditosDacon(const TnParte &parte)
{
    const TnClientDataSet &c = *creditos;
    // Each credit row is shared on its own, so the parts add up to the source in each instalment.
    // The establishment is that of the account allocation, not of the credit row.
    creditos->ForEach([&] {
        InsertRegistro(
            "PATCREDITODACON",
            "CODIGOBEM, CODIGOESTAB, PARCELA, PERIODO, QUOTAMENSAL, VALORPIS, VALORCOFINS, CDSITUATRIBUTPIS, CDSITUATRIBUTCOFINS",
            {parte.Codigo, Referencia(parte, ntaContaContabil)["CODIGOESTAB"].AsVariant(), c["PARCELA"].AsVariant(),
             c["PERIODO"].AsVariant(), Proporcao(parte, c["QUOTAMENSAL"]), Proporcao(parte, c["VALORPIS"]),
             Proporcao(parte, c["VALORCOFINS"]), c["CDSITUATRIBUTPIS"].AsVariant(), c["CDSITUATRIBUTCOFINS"].AsVariant()});
    });
}

void TnDesmembramento::InserirDocumentosFiscaisNoBem(const TnParte &parte)
{
    // Each part is linked to every document of the source; the link has no amount to share out.
    documentos->ForEach([&] {
        InsertRegistro("PATBEMDOCUMENTOFISCAL", "CODIGOBEM, CODIGODOCUMENTOFISCAL, TIPODOCUMENTO",
                       {parte.Codigo, (*documentos)["CODIGODOCUMENTOFISCAL"].AsVariant(), (*documentos)["TIPODOCUMENTO"].AsVariant()});
    });
}

void TnDesmembramento::DistribuirEncargos(const TnParte &parte, TnTipoAlocacao tipo)
{
    // Stays on its row during the loop below, which moves the cursor of the charges and not that
    // of the allocations.
    const TnClientDataSet &referencia = Referencia(parte, tipo);
    const QString coluna = CampoAlocacao(tipo);
    TnClientDataSet &encargo = *encargos[tipo];
    // The asset was on one account, whatever accounts its parts get.
    const auto participa = [&](const TnParte &outra) { return tipo == ntaContaContabil || outra.Alocacao[tipo] == parte.Alocacao[tipo]; };
    // Of the sum of each book so far: shares of single months would add up to some cents more or less than the part's value.
    std::map<std::pair<bool, int64_t>, double> somas;
    encargo.ForEach([&] {
        // For cost centre and place, a charge goes just to the parts allocated where it was made,
        // and those share it among themselves.
        if (tipo != ntaContaContabil && encargo[coluna].AsInteger() != parte.Alocacao[tipo])
            return;
        // Fiscal and other depreciation, and each type of configuration, are summed apart, because
        // rounding in one must not shift cents into another.
        double &soma = somas[{encargo["TIPODEPRECIACAO"].AsInteger() == ntdFiscal, encargo["TIPOCONFIGURACAO"].AsInteger()}];
        // The part gets the growth of its share of the running sum. With 10.00 a month and three
        // equal parts, the first one's share of the sum goes 3.33, 6.67, 10.00, so its charges are
        // 3.33, 3.34 and 3.33. Rounding each month alone would give it 9.99.
        const double antes = RatearPorQuantidade(*partes, parte, soma, participa);
        soma = RoundValor(soma + encargo["VALOR"].AsFloat());
        double valor = RoundValor(RatearPorQuantidade(*partes, parte, soma, participa) - antes);
        // The opening balance on a cost centre is set to the accumulated charge of the part's
        // configuration, so that both agree. The running sum has already taken the row in, so
        // later months still start from it.
        if (tipo == ntaCentroCusto && encargo["TIPOENCARGO"].AsInteger() == nteSaldoInicial)
            valor = parte.EncargoAcumulado;

        TnInsertPat &novo =
            Copia(GravadorDeEncargo(tipo), encargo, {"DATAINICIAL", "DATAFINAL", "TIPOENCARGO", "TIPODEPRECIACAO", "TIPOCONFIGURACAO"});
        novo[coluna] = parte.Alocacao[tipo];
        novo.Set({{"CODIGOBEM", parte.Codigo},
                  {"CODIGOEMPRESA", Bem("CODIGOEMPRESA").AsVariant()},
                  {"CODIGOESTAB", referencia["CODIGOESTAB"].AsVariant()},
                  {"VALOR", valor}});
        if (tipo == ntaContaContabil)
            novo.Set({{"CODIGOCENTROCUSTO", parte.Alocacao[ntaCentroCusto]}, {"CODIGOLOCALFISICO", parte.Alocacao[ntaLocalFisico]}});
        novo.ExecSQL();
    });
}

void TnDesmembramento::InserirHistorico(const TnParte &parte)
{
    const TnClientDataSet &h = *historico;
    // Copies one row, the first by its code, under a new number from the sequence.
    if (!h.IsEmpty())
        InsertRegistro("PATHISTORICOCONVERSAO",
                       "CODIGOHISTORICOCONVERSAO, CODIGOEMPRESA, CODIGOESTAB, CODIGOPATRIMONIOOBJCTB, CODIGOBEM, USUARIO, DATA",
                       {PegarProximaSequence("GEN_CODIGOHISTORICOCONVERSAO"), h["CODIGOEMPRESA"].AsVariant(), h["CODIGOESTAB"].AsVariant(),
                        h["CODIGOPATRIMONIOOBJCTB"].AsVariant(), parte.Codigo, h["USUARIO"].AsVariant(), h["DATA"].AsVariant()});
}

/// Each part is in the entries of the source, or it could be deleted from under them.
void TnDesmembramento::DistribuirContabilizados() const
{
    // Quantities 2 and 3 give factors of 0.4 and 0.6, so an entry of 100.00 becomes 40.00 and
    // 60.00. Here the factor is applied in the database, without the last part taking the rest.
    double total = 0;
    for (const TnParte &parte : *partes)
        total += double(parte.Quantidade);
    for (const TnParte &parte : *partes)
        ExecutarSQLDireto(
            "insert into PATTABELACTBLCTOCTB (CODIGOEMPRESA, CODIGOBEM, CONTACTB, SEQ, CHAVELCTOCTB, PERIODO, VALOR) "
            "select CODIGOEMPRESA, cast(? as bigint), CONTACTB, SEQ, CHAVELCTOCTB, PERIODO, VALOR * cast(? as double precision) "
            "from PATTABELACTBLCTOCTB where CODIGOBEM = ?",
            {parte.Codigo, double(parte.Quantidade) / total, codigo});
    // Deleted last, because the inserts above read these rows.
    LimpaRegistro("PATTABELACTBLCTOCTB", "CODIGOBEM = :BEM", {codigo});
}

/// The later one of the months posted here and in the old tables: nothing posted may be made again.
TDateTime TnDesmembramento::DataValidaParaRecalculo() const
{
    // Both values come from rows held in memory, so this still works after the source has been
    // deleted. The first table is asked for the establishment, the second for the whole company.
    const Variant empresa = Bem("CODIGOEMPRESA").AsVariant(), estab = (*alocacoes[ntaContaContabil])["CODIGOESTAB"].AsVariant();
    return std::max(PegarValorCampo("PATPERIODOCONTABILIZADO", "max(DATAFINAL)", "CODIGOEMPRESA = ? and CODIGOESTAB = ?", {empresa, estab})
                        .AsDateTime(),
                    PegarValorCampo("PERIODOAPURADOPAT", "max(DATAFINAL)", "CODIGOEMPRESA = ?", {empresa}).AsDateTime());
}

}

void DesmembrarBemsAutomaticamente(int64_t codigoBem, TnClientDataSet &linhas)
{
    // Settles a line that is still being edited before the loop moves through them.
    linhas.CheckBrowseMode();
    TnPartes partes;
    linhas.ForEach([&] {
        partes.push_back({linhas["Quantidade"].AsInteger(),
                          {linhas["ContaContabil"].AsInteger(), linhas["CentroCusto"].AsInteger(), linhas["LocalFisico"].AsInteger()},
                          linhas["Descrisao"].AsString()});
    });

    // Opened before the source is read, so that reading, checking and writing belong to one
    // transaction. An exception on the way skips the Commit at the end.
    TnTransacao transacao;
    TnDesmembramento desmembramento(codigoBem);
    desmembramento.Validar(partes);
    desmembramento.GravarAlteracoes(partes);
    const TDateTime contabilizado = desmembramento.DataValidaParaRecalculo().Data();
    // Parts and lines are matched by position alone, so the lines must keep the order of the first
    // loop, even while their new values are posted.
    auto parte = partes.begin();
    linhas.ForEach([&] {
        TnEdicao edicao(linhas);
        linhas["NovoCodigo"] = parte++->Codigo;
        linhas["DataUltimoEnc"] = contabilizado;
        edicao.Post();
    });
    transacao.Commit();
}

}
