#include "nDMClientDataSet.h"
#include "nAcessoEmpresas.h"
#include "nDetalhesVistos.h"
#include "nDicionario.h"
#include "nDireitoModulo.h"
#include "nLeitorSQL.h"
#include "nExcecoes.h"
#include "nLogDB.h"
#include "nMestre.h"
#include "nObservadorTabelas.h"
#include "nProximoCodigo.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nValidarPeriodos.h"

// ---- codes

namespace {

/// By what a field's codes are counted.
struct TnContagem {
    QString Codigo, Condicao;
    VariantList Valores;
};

/// Codes count within the other columns of the key, and begin when these are known.
std::optional<TnContagem> ContagemDe(const TField &campo, const QString &chave, const VariantList &valores)
{
    TnContagem contagem{.Codigo = campo.Origem};
    QStringList condicoes;
    const QStringList nomes = SepararNomes(chave);
    for (qsizetype i = 0; i < nomes.size(); ++i)
        if (nomes[i].compare(campo.FieldName, Qt::CaseInsensitive) != 0) {
            if (valores[size_t(i)].IsNull())
                return {};
            condicoes << QString("%1 = :%1").arg(nomes[i]);
            contagem.Valores.push_back(valores[size_t(i)]);
        }
    if (campo.DataType >= ftString) { // "9999-9/99" is a code, but has no next one
        condicoes << contagem.Codigo + " similar to '[0-9]+'";
        contagem.Codigo = QString("cast(%1 as bigint)").arg(contagem.Codigo);
    }
    contagem.Condicao = condicoes.join(" and ");
    return contagem;
}

/// The field whose codes stay with their records. The parts of a record count on from the last one that is left: an invoice's
/// instalments are 1, 2 and 3 again.
const TField *CodigoProprio(const TnDMClientDataSet &cadastro)
{
    static const QStringList donos{"CODIGOEMPRESA", "CODIGOESTAB", "CODIGOESCRIT", "CODIGOPESSOAFIN", "CODIGOPESSOA"};
    const QStringList chave = SepararNomes(cadastro.ChavePrimaria());
    const TField *campo = chave.isEmpty() ? nullptr : cadastro.nClientDataSet.FindField(chave.last());
    const bool proprio = campo && !campo->Tabela.isEmpty() && !campo->Definicao.CodigoOficial && cadastro.DMAutoIncrementarCheck(*campo)
        && cadastro.nClientDataSet.Conexao == &nDMConexao
        && std::all_of(chave.begin(), chave.end() - 1, [](const QString &nome) { return donos.contains(nome, Qt::CaseInsensitive); });
    return proprio ? campo : nullptr;
}

/// Whatever still names the deleted record must not find the next one in its place.
void AposentarCodigo(const TnDMClientDataSet &cadastro)
{
    const TField *campo = CodigoProprio(cadastro);
    const int64_t codigo = campo ? VarToIntDef(cadastro.ChaveGravada().back()) : 0; // "6821-8/99" is none
    if (const auto contagem = codigo > 0 ? ContagemDe(*campo, cadastro.ChavePrimaria(), cadastro.ChaveGravada()) : std::nullopt; contagem
        && codigo <= PegarProximoCodigo(campo->Tabela, contagem->Codigo, contagem->Condicao, contagem->Valores,
                                        cadastro.PegarAutoIncMaximo(*campo)))
        AposentarCodigo(campo->Tabela, contagem->Codigo, contagem->Condicao, contagem->Valores, codigo);
}

/// Remembers where the count stood when somebody types 700 for 7.
void AnotarSalto(TnDMClientDataSet &cadastro, const VariantList &chave)
{
    const TField *campo = CodigoProprio(cadastro);
    const int64_t codigo = campo ? VarToIntDef(chave.back()) : 0;
    const auto contagem = codigo > SaltoDeCodigo ? ContagemDe(*campo, cadastro.ChavePrimaria(), chave) : std::nullopt;
    if (!contagem)
        return;
    const int64_t proximo =
        PegarProximoCodigo(campo->Tabela, contagem->Codigo, contagem->Condicao, contagem->Valores, cadastro.PegarAutoIncMaximo(*campo));
    if (codigo > proximo + SaltoDeCodigo)
        cadastro.DepoisDeGravar([contagem, proximo, tabela = campo->Tabela] {
            AnotarSalto(tabela, contagem->Codigo, contagem->Condicao, contagem->Valores, proximo - 1);
        });
}

}

// ---- creation

/// A new row that has to name an establishment gets the chosen one, if it belongs to the chosen company.
static void PreencherFilial(const TnDMClientDataSet &cadastro)
{
    TField *filial = cadastro.nClientDataSet.FindField("CODIGOESTAB");
    const TField *empresa = cadastro.nClientDataSet.FindField("CODIGOEMPRESA");
    if (!filial || !filial->IsNull() || !filial->Required || !empresa || !(empresa->AsVariant() == Selecao().Param("CODIGOEMPRESA"))
        || cadastro.ChavePrimaria().trimmed().endsWith(filial->FieldName, Qt::CaseInsensitive)) // there it is the row's own code
        return;
    if (const Variant escolhida = Selecao().Param("CODIGOESTAB"); !escolhida.IsNull())
        *filial = escolhida;
}

void TnDMClientDataSet::Iniciar()
{
    const TnDeclaracao &d = Declaracao();
    TnClientDataSet &cds = nClientDataSet;
    cds.Caption = d.Caption;
    cds.CadCons = d.CadCons;
    cds.nLogChanges = d.nLogChanges || d.TipoObjeto == 1;
    cds.PodeAlterarChave = d.PodeAlterarChave;
    cds.PodeCriarIndexs = d.PodeCriarIndexs;
    cds.AutoInsert = d.AutoInsert;
    cds.PacketRecords = d.PacketRecords ? d.PacketRecords : 500;
    for (const auto &indice : d.Indexs)
        cds.Indexs.push_back({indice.Name, indice.Fields});
    cds.CommandText = d.CommandText;
    cds.Conexao = &ConexaoDe(d);
    if (!d.CommandText.isEmpty())
        cds.PrepararCampos();
    IniciarCampos();
    LigarEventos();
    LigarGravacao();
    if ((PegarTipoObjeto() == 2 || d.TipoForm == ntfCadGrid) && !d.CommandText.isEmpty())
        AddFieldLookup(cds); // lists show names, not codes alone
}

/// What was being typed there has gone with the master's row.
static void CancelarDetalhes(const TnDMClientDataSet &mestre)
{
    for (int i = 0; i < mestre.DetalheCount(); ++i) {
        CancelarDetalhes(*mestre.GetDetalhes(i));
        mestre.GetDetalhes(i)->nClientDataSet.Cancel();
    }
}

/// What every registry does comes first, then its own rules.
void TnDMClientDataSet::LigarEventos()
{
    TnClientDataSet &cds = nClientDataSet;
    cds.BeforeOpen = [this](auto &) { nClientDataSetBeforeOpen(); };
    cds.AfterOpen = [this](auto &) { nClientDataSetAfterOpen(); };
    cds.AfterClose = [this](auto &) {
        for (const auto &detalhe : detalhes)
            detalhe->nClientDataSet.Close();
        nClientDataSetAfterClose();
    };
    cds.BeforeInsert = [this](auto &) {
        ExigirDireito(ndIncluir);
        nClientDataSetBeforeInsert();
    };
    cds.OnNewRecord = [this](auto &) {
        PreencherNova();
        nClientDataSetNewRecord();
    };
    cds.AfterInsert = [this](auto &) {
        if (!Importacao())
            ConfigurarAutoValor(nullptr);
        nClientDataSetAfterInsert();
    };
    cds.BeforeEdit = [this](auto &) {
        ExigirDireito(ndAlterar);
        nClientDataSetBeforeEdit();
    };
    cds.BeforePost = [this](auto &) {
        depoisDeGravar.clear();
        ConferirLinha();
        nClientDataSetBeforePost();
    };
    cds.AfterPost = [this](auto &) {
        GuardarGravada();
        for (const auto &detalhe : detalhes)
            if (!detalhe->nClientDataSet.Active()) // they waited for the row to be written
                detalhe->AtualizaDmMaster();
        AvisarConsultas(false);
        nClientDataSetAfterPost();
        CorrerDepoisDeGravar();
    };
    cds.AfterCancel = [this](auto &) {
        RegistroMudou(nClientDataSet); // the rules hold for the old values again, or for another row
        nClientDataSetAfterCancel();
    };
    cds.BeforeDelete = [this](auto &) {
        depoisDeGravar.clear();
        ExigirDireito(ndExcluir);
        if (Form())
            ExigirDetalhesVistos(*this);
        nClientDataSetBeforeDelete();
        chaveGravada = ValoresDaChave();
    };
    cds.AfterDelete = [this](auto &) {
        CancelarDetalhes(*this);
        RegistroMudou(nClientDataSet);
        AvisarConsultas(true);
        AposentarCodigo(*this);
        nClientDataSetAfterDelete();
        CorrerDepoisDeGravar();
    };
    cds.BeforeScroll = [this](auto &) { LargarDetalhes(*this); };
    cds.AfterScroll = [this](auto &) {
        for (const auto &detalhe : detalhes)
            detalhe->AtualizaDmMaster();
        nClientDataSetAfterScroll();
    };
    cds.AfterRefresh = [this](auto &) {
        RegistroMudou(nClientDataSet);
        nClientDataSetAfterRefresh();
    };
    if (std::ranges::any_of(Declaracao().Fields, [&](const auto &f) { return nClientDataSet[f.Nome].Calculado; }))
        cds.OnCalcFields = [this](auto &) { nClientDataSetCalcFields(); };
}

void TnDMClientDataSet::CorrerDepoisDeGravar()
{
    for (const auto &acao : std::exchange(depoisDeGravar, {})) // one of them may store the next row
        acao();
}

/// How posted rows reach the database.
void TnDMClientDataSet::LigarGravacao()
{
    TnClientDataSet &cds = nClientDataSet;
    if (PegarTipoObjeto() == 1 && !Declaracao().CommandText.isEmpty()) {
        cds.OnGravar = [this](auto &) { Gravar(); };
        // A table that two products share has a key for each: this registry may not know the first.
        const TField *codigo = cds.FindField(SepararNomes(ChavePrimaria()).value(0));
        const QStringList chave = codigo && !codigo->Tabela.isEmpty() ? nDMConexao.PegarChavePrimaria(codigo->Tabela) : QStringList();
        if (std::ranges::any_of(chave, [&](const QString &nome) { return !cds.FindField(nome); }))
            cds.KeyFields = ChavePrimaria();
        // One without a key may hold several rows with the same code, such as the extensions of a telephone: all columns tell them apart.
        for (int i = 0; codigo && !codigo->Tabela.isEmpty() && chave.isEmpty() && i < cds.FieldCount(); ++i)
            if (const TField &campo = cds.Fields(i); campo.Tabela == codigo->Tabela && campo.DataType < ftMemo && !campo.Calculado)
                Add(cds.KeyFields, campo.FieldName, ";");
    }
    cds.BeforeUpdateRecord = [this](TnDelta &linha, bool &aplicado) { nDataSetProviderBeforeUpdateRecord(linha, aplicado); };
    cds.AfterUpdateRecord = [this](TnDelta &linha) {
        LogarRegistro({ClassName(), Caption(), PegarTipoObjeto()}, ChavePrimaria(), linha);
        nDataSetProviderAfterUpdateRecord(linha);
    };
    cds.OnReconcileError = [this](TnDelta &linha, const std::exception &erro) { return DoReconcileError(linha, erro); };
}

/// A new row has its defaults, and belongs to the chosen office or company and to its master row.
void TnDMClientDataSet::PreencherNova()
{
    numerados.clear();
    for (int i = 0; i < nClientDataSet.FieldCount(); ++i) {
        TField &campo = nClientDataSet.Fields(i);
        if (!campo.DefaultExpression.isEmpty())
            campo = TnExpressaoCampo(campo.DefaultExpression).Avaliar([&](const QString &nome) { return Escolha(nome); });
        else if (!campo.Calculado && campo.IsNull()
                 && (escolhas.contains(TnSelecao::Chave(campo.FieldName))
                     || SepararNomes(PegarVerificaSelecao()).contains(campo.FieldName, Qt::CaseInsensitive)))
            if (const Variant escolha = Escolha(campo.FieldName); !escolha.IsNull())
                campo = escolha;
    }
    PreencherFilial(*this);
    if (mestre)
        for (const QString &link : SepararNomes(camposLink))
            nClientDataSet[link] = mestre->Campo(link).AsVariant();
}

/// Completes and checks the row that is about to be written.
void TnDMClientDataSet::ConferirLinha()
{
    ExigirDireito(nClientDataSet.State() == dsInsert ? ndIncluir : ndAlterar); // the row may be older than the form
    ConfigurarAutoValor(nullptr);
    // A code that the person typed over the given one stays, and is refused where another row has it.
    std::erase_if(numerados, [](const auto &numerado) { return numerado.first->AsString() != QString::number(numerado.second); });
    // While the row was being typed, its code may have gone to another one.
    for (auto &[campo, codigo] : numerados)
        if (nClientDataSet.State() == dsInsert)
            if (const int64_t proximo = ProximoCodigo(*campo); proximo > codigo)
                *campo = codigo = proximo;
    if (nClientDataSet.State() == dsInsert && numerados.empty() && PodeConfigurarVisual())
        AnotarSalto(*this, ValoresDaChave());
    ConfigurarAutoRequerido(nullptr);
    if (PodeConfigurarVisual())
        TnAcessoEmpresas().Exigir(nClientDataSet, false);
    ValidarDado();
    if (!Importacao())
        ValidarPeriodos(nClientDataSet);
}

/// Its key, and the values that the next new row may copy.
void TnDMClientDataSet::GuardarGravada()
{
    chaveGravada = ValoresDaChave();
    valoresGravados.clear();
    for (int i = 0; i < nClientDataSet.FieldCount(); ++i)
        valoresGravados.push_back(nClientDataSet.Fields(i).Definicao.CopiarValor ? nClientDataSet.Fields(i).AsVariant() : Variant());
}

QString TnDMClientDataSet::ChavePrimaria() const { return Declaracao().ChavePrimaria; }

// ---- reading

namespace {

/// Of the rows that belong to companies, the user sees those of the companies that are open to him or her.
QString CondicaoDeAcesso(const TnDMClientDataSet &modulo)
{
    return TnAcessoEmpresas().Condicao(modulo.nClientDataSet, modulo.Declaracao().CommandText);
}

}

void TnDMClientDataSet::PrepararSQL()
{
    // The declared statement each time anew: conditions of an earlier opening must not pile up.
    nClientDataSet.CommandText = Declaracao().CommandText;
    nClientDataSet.Params.clear();
    QStringList condicoes;
    std::map<QString, Variant> valores;
    const auto igualar = [&](const QString &chave, const Variant &valor) {
        // A chosen period is two keys, each named after its column.
        const QString operador = chave.endsWith("_MAIORIGUAL") ? ">=" : chave.endsWith("_MENORIGUAL") ? "<=" : "=";
        const QString coluna = operador == "=" ? chave : chave.section('_', 0, -2);
        if (valores.contains(chave) || !nClientDataSet.FindField(coluna))
            return;
        // Registries widen a period by replacing its text, which has no blanks.
        condicoes << QString(operador == "=" ? "%1 %2 :%3" : "%1%2:%3")
                         .arg(PegarSqlCampoNomeCompl(coluna, Declaracao().CommandText), operador, chave);
        valores[chave] = valor;
    };
    if (mestre)
        for (const QString &link : SepararNomes(camposLink))
            igualar(link.toUpper(), mestre->Campo(link).AsVariant());
    for (const auto &[nome, valor] : escolhas)
        igualar(nome, valor);
    for (const QString &chave :
         SepararNomes(PegarVerificaSelecao() + u';' + VerificaSelecaoManual + u';' + (mestre ? QString() : PegarMasterVerificaSelecao())))
        if (Selecao().Tem(chave))
            igualar(chave.toUpper(), Selecao().Param(chave));
    if (!mestre && ChecarPerfCadNaoTrazNada())
        condicoes << "1 = 0";
    QString filtro = Filtrar;
    DoMontarFiltro(filtro);
    if (!filtro.isEmpty())
        condicoes << u'(' + filtro + u')';
    if (const QString acesso = CondicaoDeAcesso(*this); !acesso.isEmpty())
        condicoes << acesso;
    if (condicoes.isEmpty())
        return;
    nClientDataSet.CommandText = AcrescentarCondicao(nClientDataSet.CommandText, condicoes.join(" and "));
    for (const auto &[nome, valor] : valores)
        SetarParamSQL(nClientDataSet, nome, valor);
}

void TnDMClientDataSet::nClientDataSetOpen()
{
    if (nClientDataSet.Active())
        return;
    QStringList faltam = Selecao().Faltam(PegarVerificaSelecao());
    faltam.removeIf([&](const QString &nome) { return escolhas.contains(TnSelecao::Chave(nome)); });
    if (!faltam.isEmpty() && !mestre && !(Selecao().ShowSelecionar && Selecao().ShowSelecionar(faltam)))
        throw Exception(QString("%1: selecione antes %2.").arg(Caption(), faltam.join(", ")));
    if (!IgnorarPrepararSQL && !Declaracao().CommandText.isEmpty())
        PrepararSQL();
    nClientDataSet.Open();
    if (mestre && Form())
        ConfigurarCampo(nullptr);
}

void TnDMClientDataSet::Refresh()
{
    if (!nClientDataSet.Active())
        return;
    nClientDataSet.CheckBrowseMode();
    const VariantList chave = nClientDataSet.IsEmpty() ? VariantList() : ValoresDaChave(), antes = nClientDataSet.Params;
    LargarDetalhes(*this);
    LimparChaveConfig();
    if (!IgnorarPrepararSQL && !Declaracao().CommandText.isEmpty())
        PrepararSQL();
    nClientDataSet.Refresh();
    // Of a long list only the first rows are read again. One that was added or searched for stands far behind them, and the person who is
    // on it would go on with another.
    if (!chave.empty() && antes == nClientDataSet.Params && ValoresDaChave() != chave && nClientDataSet.GetNextPacket())
        FetchRegistros(CondicaoDaChave(ChavePrimaria()), chave);
}

/// Reads the rows that satisfy a condition, and brings them into the given cursor over the module's rows.
static void LerRegistros(const TnDMClientDataSet &modulo, const QString &condicao, const VariantList &valores, TnClientDataSet &destino)
{
    TnClientDataSet achados;
    achados.Conexao = modulo.nClientDataSet.Conexao;
    achados.CommandText = AcrescentarCondicao(modulo.Declaracao().CommandText, TemDados({}, CondicaoDeAcesso(modulo), " and ") + condicao);
    achados.Params = valores;
    achados.PrepararCampos();
    for (int i = 0; i < achados.FieldCount(); ++i)
        if (const TField *campo = modulo.nClientDataSet.FindField(achados.Fields(i).FieldName))
            achados.Fields(i).Definicao.Criptografar = campo->Definicao.Criptografar;
    achados.Open();
    if (destino.Active())
        MesclarCDS(achados, destino, modulo.ChavePrimaria());
}

void TnDMClientDataSet::FetchRegistros(const QString &condicao, const VariantList &valores)
{
    LerRegistros(*this, condicao, valores, nClientDataSet);
}

VariantList TnDMClientDataSet::ValoresDaChave() const
{
    VariantList valores;
    for (const QString &nome : SepararNomes(ChavePrimaria()))
        valores.push_back(nClientDataSet[nome].AsVariant());
    return valores;
}

QString TnDMClientDataSet::CondicaoDaChave(const QString &chave) const
{
    QStringList condicoes;
    for (const QString &nome : SepararNomes(chave))
        condicoes << QString("%1 = :%2").arg(PegarSqlCampoNomeCompl(nome, Declaracao().CommandText), nome);
    return condicoes.join(" and ");
}

bool TnDMClientDataSet::BuscarRegistro(const VariantList &chave)
{
    nClientDataSetOpen();
    if (!nClientDataSet.Locate(ChavePrimaria(), chave)) {
        if (Declaracao().CommandText.isEmpty())
            return false;
        FetchRegistros(CondicaoDaChave(ChavePrimaria()), chave);
    }
    return nClientDataSet.Locate(ChavePrimaria(), chave);
}

bool TnDMClientDataSet::BuscarGravado(const TnDMClientDataSet &cadastro)
{
    const QString chave = cadastro.ChavePrimaria();
    if (cadastro.ChaveGravada().empty())
        return false;
    FetchRegistros(CondicaoDaChave(chave), cadastro.ChaveGravada());
    return nClientDataSet.Locate(chave, cadastro.ChaveGravada());
}

void TnDMClientDataSet::SetEscolha(const QString &nome, const Variant &valor) { escolhas[TnSelecao::Chave(nome)] = valor; }

Variant TnDMClientDataSet::Escolha(const QString &nome) const
{
    const auto propria = escolhas.find(TnSelecao::Chave(nome));
    return propria == escolhas.end() ? Selecao().Param(nome) : propria->second;
}

bool TnDMClientDataSet::ChecarRegistroAtivo() const
{
    const TField *campo = nClientDataSet.FindField(PegarFieldAtivo());
    if (!campo || campo->IsNull())
        return true;
    return campo->DataType >= ftDate && campo->DataType <= ftTimeStamp ? campo->AsDateTime() >= Date() : !campo->AsBoolean();
}

void TnDMClientDataSet::AtualizarParametro(const QString &nome)
{
    if (SepararNomes(PegarVerificaSelecao()).contains(nome, Qt::CaseInsensitive)) {
        const bool nova = nClientDataSet.State() == dsInsert && !nClientDataSet.Modified();
        Refresh(); // it may store the row that was being typed
        if (nova && Form() && !mestre)
            nClientDataSet.Append(); // what is typed now would overwrite the row in its place
    }
    if (nome.startsWith("CodigoE", Qt::CaseInsensitive))
        valoresGravados.clear(); // they are another company's
}

TField *TnDMClientDataSet::GetnClientDataSetField(int posicao) const
{
    return posicao >= 0 && posicao < nClientDataSet.FieldCount() ? &nClientDataSet.Fields(posicao) : nullptr;
}

// ---- writing

void TnDMClientDataSet::RepetirValores()
{
    if (nClientDataSet.State() != dsInsert && !nClientDataSet.IsEmpty())
        return; // a stored row has its own
    nClientDataSet.Edit();
    // What is empty now: one value may bring another, such as a history its text.
    const bool intocada = !nClientDataSet.Modified();
    std::vector<bool> repetir;
    for (size_t i = 0; i < valoresGravados.size(); ++i)
        repetir.push_back(!valoresGravados[i].IsNull() && (intocada || nClientDataSet.Fields(int(i)).IsNull()));
    for (size_t i = 0; i < repetir.size(); ++i)
        if (TField &campo = nClientDataSet.Fields(int(i)); repetir[i] && PodeAlterarEnabled(campo))
            campo = valoresGravados[i];
}

int64_t TnDMClientDataSet::PegarAutoIncMaximo(const TField &campo) const
{
    int64_t maximo = campo.DataType == ftSmallint ? INT16_MAX : campo.DataType == ftInteger ? INT32_MAX : INT64_MAX;
    for (const int digitos : {campo.Definicao.MaxLength, campo.DataType == ftString ? campo.Size : 0})
        if (digitos > 0 && digitos < 19)
            maximo = std::min<int64_t>(maximo, QString(digitos, '9').toLongLong());
    if (campo.MaxValue.AsInteger() > 0)
        maximo = std::min(maximo, campo.MaxValue.AsInteger());
    return maximo == INT64_MAX ? 0 : maximo;
}

void TnDMClientDataSet::ConfigurarAutoValor(TField *mudou)
{
    TnDMCampos::ConfigurarAutoValor(mudou);
    if (nClientDataSet.State() != dsInsert)
        return;
    // A given code counts within the rest of the key: in another company it is another one.
    const auto vencido = [&](TField &campo) {
        const auto dado = numerados.find(&campo);
        return mudou && dado != numerados.end() && !numerados.contains(mudou) && campo.AsString() == QString::number(dado->second)
            && SepararNomes(ChavePrimaria()).contains(mudou->FieldName, Qt::CaseInsensitive);
    };
    for (int i = 0; i < nClientDataSet.FieldCount(); ++i)
        if (TField &campo = nClientDataSet.Fields(i);
            DMAutoIncrementarCheck(campo) && mudou != &campo && (campo.IsNull() || vencido(campo)))
            if (const int64_t codigo = ProximoCodigo(campo)) {
                campo = codigo;
                numerados[&campo] = codigo;
            }
}

int64_t TnDMClientDataSet::ProximoCodigo(const TField &campo) const
{
    const auto contagem = ContagemDe(campo, ChavePrimaria(), ValoresDaChave());
    return contagem ? PegarProximoCodigo(campo.Tabela, contagem->Codigo, contagem->Condicao, contagem->Valores, PegarAutoIncMaximo(campo))
                    : 0;
}

void TnDMClientDataSet::Gravar()
{
    recusa = nullptr;
    MsgReconcileError.clear();
    if (nClientDataSet.ApplyUpdates(0) == 0)
        return;
    if (recusa)
        std::rethrow_exception(recusa);
    throw Exception(MsgReconcileError.isEmpty() ? nClientDataSet.UltimoErro : MsgReconcileError);
}

TnReconcileAction TnDMClientDataSet::DoReconcileError(TnDelta &linha, const std::exception &erro)
{
    // A code that was given here and taken by another station in the meantime: the next one.
    if (linha.Kind == ukInsert && ErroBanco(erro) == neKeyViolation)
        for (const auto &[campo, codigo] : numerados) {
            const int64_t proximo = ProximoCodigo(*campo);
            if (proximo == linha.NewValue(campo->FieldName).AsInteger())
                continue; // nobody took it: the objection is another one
            linha.SetNewValue(campo->FieldName, proximo);
            return raCorrect;
        }
    recusa = std::current_exception();
    MsgReconcileError = MensagemDe(erro);
    const auto foiExcluido = [](const TnDMClientDataSet &cadastro) {
        const QString sql = cadastro.Declaracao().CommandText;
        return !sql.isEmpty()
            && ExecutarSQL(AcrescentarCondicao(sql, cadastro.CondicaoDaChave(cadastro.ChavePrimaria())), cadastro.ValoresDaChave(),
                           *cadastro.nClientDataSet.Conexao)
                   ->IsEmpty();
    };
    if (mestre && linha.Kind == ukInsert && ErroBanco(erro) == EDatabaseError::ChaveEstrangeira && foiExcluido(*mestre)) {
        MsgReconcileError = QString("O registro %1 de \"%2\" foi excluído em outra estação. Atualize os dados.")
                                .arg(mestre->ValoresDaChave().back().AsString(), mestre->Caption());
        recusa = std::make_exception_ptr(EDatabaseError(MsgReconcileError));
    }
    return raAbort;
}

// ---- details

TnDMClientDataSet *TnDMClientDataSet::CriarDetalhe(const QString &classe, const QString &links, const QString &caption)
{
    const TnClasse *procurada = ProcurarClasse(classe);
    if (!procurada)
        return nullptr;
    // Details outlive the form: the next one shows them again.
    auto detalhe = std::ranges::find_if(detalhes, [&](const auto &d) {
        return d->ClassName() == procurada->Nome && d->camposLink == links
            && !(Form() && std::ranges::count(Form()->Detalhes, d.get(), &TnDetalhe::Modulo));
    });
    if (detalhe == detalhes.end()) {
        detalhe = detalhes.insert(detalhe, ExigirDMNovo<TnDMClientDataSet>(classe));
        (*detalhe)->mestre = this;
        (*detalhe)->camposLink = links;
    }
    TnDMClientDataSet *novo = detalhe->get();
    if (Form() && UsuarioPode(*novo, ndLer))
        Form()->Detalhes.push_back({novo, caption.isEmpty() ? novo->Caption() : caption, links});
    if (nClientDataSet.Active())
        novo->AtualizaDmMaster();
    return novo;
}

void TnDMClientDataSet::AtualizaDmMaster()
{
    const QStringList links = SepararNomes(camposLink);
    const bool completo = mestre->nClientDataSet.State() != dsInsert
        && std::ranges::none_of(links, [&](const QString &link) { return mestre->Campo(link).IsNull(); });
    if (!completo) {
        // A master that isn't written yet has no details.
        nClientDataSet.Close();
        return;
    }
    if (nClientDataSet.Active())
        Refresh();
    else
        nClientDataSetOpen();
}

bool TnDMClientDataSet::EdVisibleDetalhe(const QString &classe, bool sim)
{
    if (!Form())
        return false;
    for (TnDetalhe &detalhe : Form()->Detalhes)
        if (const TnClasse *procurada = ProcurarClasse(classe); procurada && detalhe.Modulo->ClassName() == procurada->Nome) {
            if (std::exchange(detalhe.Visible, sim) != sim)
                Form()->Atualizar();
            return true;
        }
    return false;
}

// ---- the form

namespace {

/// Whose row it is: tables such as those of contacts name their person by a code.
QString CPFDoDono(const TField &dono, const Variant &codigo, const TnClientDataSet &linha)
{
    if (dono.Origem == "CODIGOPESSOAFIN" && dono.Tabela != "PESSOAFINANCEIRO")
        return PegarValorCampo("PESSOAFINANCEIRO", "INSCFEDERAL", "CODIGOPESSOAFIN = ?", {codigo}).AsString();
    if (const TField *empresa = linha.FindField("CODIGOEMPRESA"); empresa && dono.Origem == "CODIGOSOCIO" && dono.Tabela != "SOCIO")
        return PegarValorCampo("SOCIO", "INSCRFEDERAL", "CODIGOEMPRESA = ? and CODIGOSOCIO = ?", {empresa->AsVariant(), codigo}).AsString();
    return codigo.AsString();
}

/// The data of a person who had them blocked can be looked at, and aren't changed in a registry, nor what hangs on them.
void ExigirDesbloqueado(const TnDMClientDataSet &cadastro)
{
    const auto tabelas =
        ExecutarSQL("select NOMETABELA, CAMPOCPF from TABELADADOSENSIVEL where exists (select 1 from BLOQUEIOLGPD)"); // mostly none
    for (const TnDMClientDataSet *modulo = &cadastro; modulo && !tabelas->IsEmpty(); modulo = modulo->DmMaster())
        for (int i = 0; i < modulo->nClientDataSet.FieldCount(); ++i) {
            const TField &campo = modulo->nClientDataSet.Fields(i);
            if (tabelas->Locate("NOMETABELA;CAMPOCPF", VariantList{campo.Tabela, campo.Origem})
                && PegarTemRegistro("BLOQUEIOLGPD", "CPF in (cast(? as varchar(30)), cast(? as varchar(30)))", // it may be a CNPJ
                                    {CPFDoDono(campo, campo.AsVariant(), modulo->nClientDataSet),
                                     CPFDoDono(campo, campo.OldValue(), modulo->nClientDataSet)}))
                throw EnField(campo, "Os dados deste CPF estão bloqueados: podem ser consultados, mas não alterados.");
        }
}

}

void TnDMClientDataSet::ExigirDireito(TnDireito direito) const
{
    // Rights are the person's at the form; processes write through registries on their own account.
    if (!PodeConfigurarVisual() || PegarTipoObjeto() != 1)
        return;
    try {
        ExigirDireitoEm(*this, direito);
        if (direito != ndIncluir || nClientDataSet.State() == dsInsert) // else the row on the screen isn't the one that is meant
            ExigirDesbloqueado(*this);
    } catch (const Exception &recusada) {
        LogarRecusa({ClassName(), Caption(), PegarTipoObjeto()}, recusada.Message());
        throw;
    }
}

bool TnDMClientDataSet::ActionFormLigada(TnActBtnForm botao) const
{
    static const std::map<TnActBtnForm, TnDireito> direitos = {
        {nActFInserir, ndIncluir}, {nActFAlterar, ndAlterar}, {nActFExcluir, ndExcluir}};
    const auto direito = direitos.find(botao);
    return !botoesDesligados.contains(botao) && (direito == direitos.end() || UsuarioPode(*this, direito->second));
}

void TnDMClientDataSet::ConfigurarActionForm(std::initializer_list<TnActBtnForm> botoes, bool sim)
{
    for (const TnActBtnForm botao : botoes) {
        if (sim)
            botoesDesligados.erase(botao);
        else
            botoesDesligados.insert(botao);
    }
    if (Form())
        Form()->Atualizar();
}

void TnDMClientDataSet::HabilitaDesabilitaActions(const QString &acoes, bool sim)
{
    static const std::map<QString, TnActBtnForm> nomes = {
        {"ACTDATASETINSERT", nActFInserir},    {"ACTDATASETDELETE", nActFExcluir}, {"ACTCONSULTAR", nActFConsultar},
        {"ACTDATASETREFRESH", nActFAtualizar}, {"ACTDATASETEDIT", nActFAlterar},   {"ACTDATASETPOST", nActFGravar},
        {"ACTDATASETCANCEL", nActFCancelar},   {"ACTDATASETFIRST", nActFPrimeiro}, {"ACTDATASETPRIOR", nActFAnterior},
        {"ACTDATASETNEXT", nActFProximo},      {"ACTDATASETLAST", nActFUltimo}};
    for (const QString &acao : SepararNomes(acoes)) {
        if (const auto padrao = nomes.find(acao.toUpper()); padrao != nomes.end())
            ConfigurarActionForm({padrao->second}, sim);
        else if (TnAcaoForm *propria = Form() ? Form()->FindAction(acao) : nullptr)
            propria->SetEnabled(sim);
    }
}

bool TnDMClientDataSet::PodeAlterarEnabled(const TField &campo) const
{
    const bool daChave = SepararNomes(ChavePrimaria()).contains(campo.FieldName, Qt::CaseInsensitive);
    const bool doMestre = mestre && SepararNomes(camposLink).contains(campo.FieldName, Qt::CaseInsensitive);
    const bool linhaNova = nClientDataSet.State() == dsInsert || nClientDataSet.IsEmpty();
    if (!linhaNova && botoesDesligados.contains(nActFAlterar))
        return false;
    return TnDMCampos::PodeAlterarEnabled(campo) && !doMestre && (!daChave || nClientDataSet.PodeAlterarChave || linhaNova);
}

// ---- other open modules on the same table

/// Another list than the registry's own one has, of its rows, only those that it was asked for.
static bool Contem(TnDMClientDataSet &consulta, const TnDMClientDataSet &cadastro)
{
    if (consulta.PegarTipoObjeto() != 2 || ProcurarClasse(consulta.CadCons()) != ProcurarClasse(cadastro.ClassName())
        || consulta.ChavePrimaria().compare(cadastro.ChavePrimaria(), Qt::CaseInsensitive) != 0)
        return false;
    TnClientDataSet linhas; // a search may hide the row
    linhas.CloneCursor(consulta.nClientDataSet);
    return linhas.Locate(cadastro.ChavePrimaria(), cadastro.ChaveGravada());
}

void TnDMClientDataSet::AvisarConsultas(bool excluido)
{
    if (PegarTipoObjeto() != 1)
        return;
    if (nClientDataSet.FieldCount() > 0)
        AvisarTabelaGravada(nClientDataSet.TableName.isEmpty() ? nClientDataSet.Fields(0).Tabela : nClientDataSet.TableName);
    const TnClasse *consulta = ProcurarClasse(CadCons());
    ParaCadaDM([&](TnDM &modulo) {
        auto *aberta = dynamic_cast<TnDMClientDataSet *>(&modulo);
        if (!aberta || aberta == this || !aberta->nClientDataSet.Active())
            return;
        // A registry can be open twice: as a tab, and behind the code of another one. What is being typed in either stays, and so does
        // the row that it belongs to.
        const bool gemeo = aberta->ClassName() == ClassName() && aberta->Form() && !mestre && !aberta->mestre
            && !(excluido ? EmEdicao(*aberta) : aberta->nClientDataSet.Editando());
        if (!gemeo && !(consulta && aberta->ClassName() == consulta->Nome) && !Contem(*aberta, *this))
            return;
        if (excluido)
            aberta->SincroDeletar(*this);
        else
            aberta->SincroInserirOuAlterar(*this);
        aberta->DepoisSincronizar();
    });
}

/// Another cursor has changed the current row, or brought the next one here: rules and details follow.
static void AnunciarLinha(TnClientDataSet &dados)
{
    if (!dados.GotoBookmark(dados.GetBookmark()))
        dados.First();
}

void TnDMClientDataSet::SincroInserirOuAlterar(TnDMClientDataSet &origem) { SincroCopiarDados(origem); }

void TnDMClientDataSet::SincroCopiarDados(TnDMClientDataSet &origem)
{
    if (Declaracao().CommandText.isEmpty())
        return;
    // Read again rather than copied: the consultation also shows what belongs to other tables.
    const QString condicao = CondicaoDaChave(origem.ChavePrimaria());
    const TnClientDataSet::TBookmark antes = nClientDataSet.GetBookmark();
    if (PegarTipoObjeto() == 2) {
        FetchRegistros(condicao, origem.ChaveGravada());
        // A list goes to the row that was written in its own registry, not to one that somebody needed elsewhere.
        if (FindGlobalDataModule(origem.ClassName()) != &origem)
            nClientDataSet.GotoBookmark(antes);
        return;
    }
    TnClientDataSet linhas; // the window stays where it is
    linhas.CloneCursor(nClientDataSet);
    LerRegistros(*this, condicao, origem.ChaveGravada(), linhas);
    if ((nClientDataSet.GetBookmark() == linhas.GetBookmark() || !nClientDataSet.BookmarkValid(antes)) && !EmEdicao(*this))
        AnunciarLinha(nClientDataSet);
}

void TnDMClientDataSet::SincroDeletar(TnDMClientDataSet &origem)
{
    const TnClientDataSet::TBookmark antes = nClientDataSet.GetBookmark();
    TnClientDataSet todas;
    todas.CloneCursor(nClientDataSet);
    todas.nLogChanges = false;
    while (todas.Locate(origem.ChavePrimaria(), origem.ChaveGravada())) // its own key may part the row into several
        todas.Delete();
    if (nClientDataSet.GetBookmark() != antes)
        AnunciarLinha(nClientDataSet);
}
