/*
 * Keeps rows in memory and gives a cursor over them with browse, insert and edit states. Several
 * cursors may share one TnDados, which holds the columns and the change journal. Reading a field
 * takes the edit buffer rascunho if the column was changed there and the table otherwise; writing
 * goes through GravarCampo() into that buffer. Post() moves the buffer into the table through
 * Gravar(), lets OnGravar save it and then tells the observers. Cursors linked by SetMaster()
 * follow their master through a range. Fields must be created while the dataset is closed.
 */
#include "nClientDataSet.h"
#include "nDMConexao.h"
#include "nExcecoes.h"
#include "nFiltro.h"
#include <QScopeGuard>

// ---- fields

TField::TField(TnClientDataSet &dataSet, const QString &nome, TnFieldType tipo, int tamanho, int decimais)
    : FieldName(nome), DataType(tipo), Size(tamanho), DecimalCount(decimais), dataSet(dataSet)
{}

namespace {

/// Where a field's current value lies: in the edit buffer or in the table.
template <class DaCelula, class DaColuna, class T>
T LerCampo(const TnCelula *celula, const TnColunaMem &coluna, uint32_t linha, T vazio, DaCelula daCelula, DaColuna daColuna)
{
    // A cell from the buffer decides alone, even when it is null, so a field cleared during
    // editing doesn't show its stored value. The readers are called just for values that exist.
    if (celula)
        return celula->Nula ? vazio : daCelula(*celula);
    return linha == TnTabelaMem::Nenhuma || coluna.Nula(linha) ? vazio : daColuna();
}

}

bool TField::IsNull() const
{
    // The fallback is true and both readers answer false, so whatever LerCampo() finds empty is
    // null.
    return LerCampo(
        dataSet.EmEdicao(coluna), dataSet.Coluna(*this), dataSet.linha, true, [](const TnCelula &) { return false; }, [] { return false; });
}

int64_t TField::AsInteger() const
{
    const TnColunaMem &valores = dataSet.Coluna(*this);
    // Relies on the order of TnFieldType: the types up to ftLargeint, and booleans, are read as
    // numbers directly; others go through a Variant.
    if (DataType > ftLargeint && DataType != ftBoolean)
        return AsVariant().AsInteger();
    return LerCampo(
        dataSet.EmEdicao(coluna), valores, dataSet.linha, int64_t(0), [](const TnCelula &c) { return c.Numero; },
        [&] { return valores.Numero(dataSet.linha); });
}

double TField::AsFloat() const
{
    const TnColunaMem &valores = dataSet.Coluna(*this);
    if (DataType > ftFloat)
        return AsVariant().AsFloat();
    return LerCampo(
        dataSet.EmEdicao(coluna), valores, dataSet.linha, 0.0, [&](const TnCelula &c) { return valores.ParaVariant(c).AsFloat(); },
        [&] { return valores.Real(dataSet.linha); });
}

bool TField::AsBoolean() const { return AsVariant().AsBoolean(); }

TDateTime TField::AsDateTime() const
{
    const TnColunaMem &valores = dataSet.Coluna(*this);
    if (DataType < ftDate || DataType > ftTimeStamp)
        return AsVariant().AsDateTime();
    return LerCampo(
        dataSet.EmEdicao(coluna), valores, dataSet.linha, TDateTime(), [](const TnCelula &c) { return TDateTime::DePartes(c.Numero); },
        [&] { return TDateTime::DePartes(valores.Numero(dataSet.linha)); });
}

QString TField::AsString() const
{
    const TnColunaMem &valores = dataSet.Coluna(*this);
    if (DataType != ftString && DataType != ftMemo)
        return AsVariant().AsString();
    return LerCampo(
        dataSet.EmEdicao(coluna), valores, dataSet.linha, QString(), [](const TnCelula &c) { return QString::fromUtf8(c.Texto.Bytes()); },
        [&] { return QString::fromUtf8(valores.Texto(dataSet.linha).Bytes()); });
}

QByteArray TField::AsBytes() const { return AsVariant().AsBytes(); }

Variant TField::AsVariant() const
{
    const TnColunaMem &valores = dataSet.Coluna(*this);
    TnCelula celula = LerCampo(
        dataSet.EmEdicao(coluna), valores, dataSet.linha, TnCelula(), [](const TnCelula &c) { return c; },
        [&] { return valores.Celula(dataSet.linha); });
    // Ler() makes the Variant; Gravar() uses it too, to fetch a value that still waits in the
    // database.
    return dataSet.Ler(coluna, celula);
}

Variant TField::OldValue() const
{
    // Reads past the edit buffer, so a key that is being changed still answers its earlier value.
    return dataSet.SemLinha() ? Variant() : dataSet.Coluna(*this).ParaVariant(dataSet.Original(dataSet.linha, coluna));
}

void TField::SetValue(const Variant &valor) { dataSet.GravarCampo(*this, valor); }

// ---- structure

TnClientDataSet::TnClientDataSet() : Conexao(&nDMConexao), dados(std::make_shared<TnDados>())
{
    indice = dados->Indice({});
    dados->Registrar(this);
}

TnClientDataSet::~TnClientDataSet()
{
    SetMaster(nullptr);
    // The pointer is cleared directly, because SetMaster(nullptr) would erase from this very list
    // during the loop.
    for (TnClientDataSet *detalhe : detalhes)
        detalhe->mestre = nullptr;
    dados->Desregistrar(this);
}

void TnClientDataSet::Exigir(bool condicao, const char *mensagem) const
{
    if (!condicao)
        throw Exception(Caption.isEmpty() ? QString::fromUtf8(mensagem) : QString("%1: %2").arg(Caption, QString::fromUtf8(mensagem)));
}

TField &TnClientDataSet::AddField(const QString &nome, TnFieldType tipo, int tamanho, int decimais)
{
    Exigir(!Active(), "Os campos só podem ser criados com o conjunto de dados fechado.");
    return NovoCampo(nome, tipo, tamanho, decimais);
}

TField &TnClientDataSet::NovoCampo(const QString &nome, TnFieldType tipo, int tamanho, int decimais)
{
    campos.push_back(std::make_unique<TField>(*this, nome, tipo, tamanho, decimais));
    TField &campo = *campos.back();
    // The field's index is the size before its column is added, which ties campos to Colunas.
    campo.coluna = int(dados->Colunas.size());
    dados->Colunas.emplace_back(tipo, decimais);
    porNome.emplace(nome.trimmed().toUpper(), &campo); // of equal names the first one answers
    return campo;
}

TField *TnClientDataSet::FindField(const QString &nome) const
{
    auto achado = porNome.find(nome);
    // The name as given is tried first, which spares the trimming and upper-casing when it already
    // has that form.
    if (achado == porNome.end())
        achado = porNome.find(nome.trimmed().toUpper());
    return achado == porNome.end() ? nullptr : achado->second;
}

TField &TnClientDataSet::FieldByName(const QString &nome) const
{
    if (TField *campo = FindField(nome))
        return *campo;
    throw Exception(QString("%1O campo \"%2\" não existe.").arg(Caption.isEmpty() ? QString() : Caption + ": ", nome));
}

std::vector<TField *> TnClientDataSet::ListaDeCampos(const QString &nomes) const
{
    std::vector<TField *> lista;
    for (const QString &nome : nomes.split(u';', Qt::SkipEmptyParts))
        lista.push_back(&FieldByName(nome));
    return lista;
}

void TnClientDataSet::RefazerMapas()
{
    for (const auto &[tipo, mapa] : mapas)
        mapa->Mapear(*this);
}

void TnClientDataSet::CreateDataSet()
{
    Close();
    // Fields added by hand take precedence over a definition of the same name.
    for (const TFieldDef &definicao : FieldDefs)
        if (!FindField(definicao.Name))
            AddField(definicao.Name, definicao.DataType, definicao.Size, definicao.Precision).Required = definicao.Required;
    Exigir(!campos.empty(), "O conjunto de dados não tem campos.");
    Ligar();
}

void TnClientDataSet::Ligar()
{
    RefazerMapas();
    estado = dsBrowse;
    rascunho.assign(dados->Colunas.size(), {});
    alterado.assign(dados->Colunas.size(), false);
    temCalculados = std::ranges::any_of(campos, [](const auto &campo) { return campo->Calculado; });
    SetIndexFieldNames(nomesOrdem);
}

void TnClientDataSet::Desligar()
{
    resultado.reset();
    estado = dsInactive;
    linha = TnTabelaMem::Nenhuma;
    bof = eof = true;
    filtro.reset();
    comVisao = false;
    versaoFaixa = versaoPosicao = UINT64_MAX;
    calculoValido = false; // the next rows take the same numbers
    buscas.clear();
    dados->Esquecer();
    dados->Remotos.clear();
    dados->Esvaziar();
}

void TnClientDataSet::LimparCampos()
{
    Close();
    FieldDefs.clear();
    porNome.clear();
    // The fields stay alive in this local until the function ends, so observers can still touch
    // them while they let go.
    const auto antigos = std::exchange(campos, {});
    nomesOrdem.clear();
    RefazerMapas();
    // A grid lets go of its columns while they still exist, whether controls are disabled or not.
    for (TnObservadorDados *observador : std::vector(observadores))
        observador->DadosMudaram(*this);
    dados->Colunas.clear();
}

// ---- editing

const TnCelula *TnClientDataSet::EmEdicao(int coluna) const
{
    // Calculated fields are worked out when one is read. The calculando test keeps the handler's
    // own readings from calling it again.
    if (temCalculados && !calculando && campos[size_t(coluna)]->Calculado)
        CalcularCampos();
    if (!Editando() || linha != linhaEmEdicao)
        return nullptr;
    // A new row has no stored values, so the buffer answers for all its columns. In an edited row
    // it answers for the changed ones, and a null pointer sends the reader to the table.
    return estado == dsInsert || alterado[size_t(coluna)] ? &rascunho[size_t(coluna)] : nullptr;
}

void TnClientDataSet::CalcularCampos() const
{
    // The result is kept for one row: it is used again until the cursor moves or calculoValido is
    // cleared.
    if ((calculoValido && linhaCalculada == linha) || !Active() || !OnCalcFields || (SemLinha() && estado != dsInsert))
        return;
    calculando = calculoValido = true;
    linhaCalculada = linha;
    try {
        OnCalcFields(const_cast<TnClientDataSet &>(*this));
    } catch (...) {
        // Cleared on failure, so the next reading tries again.
        calculando = calculoValido = false;
        throw;
    }
    calculando = false;
}

void TnClientDataSet::GravarCampo(TField &campo, const Variant &valor)
{
    const auto coluna = size_t(campo.coluna);
    TnCelula celula;
    try {
        // Conversion comes before any state is touched, so a value that doesn't fit leaves the
        // field as it was.
        celula = TnColunaMem::Converter(campo.DataType, campo.DecimalCount, campo.Size, valor);
    } catch (const EConvertError &erro) {
        throw EnField(campo, erro.Message());
    }
    // Writes from OnCalcFields skip the checks, the events and the list alterados. Outside an
    // edited row they go straight into the column, without a journal entry.
    if (campo.Calculado && calculando) {
        if (Editando() && linha == linhaEmEdicao) {
            rascunho[coluna] = std::move(celula);
            alterado[coluna] = true;
        } else if (!SemLinha()) {
            dados->Colunas[coluna].Gravar(linha, celula);
        }
        return;
    }
    Exigir(Editando(), "O registro não está em edição.");
    Exigir(linha == linhaEmEdicao, "Outro registro está em edição.");
    if (campo.ReadOnly)
        throw EnField(campo, QString("O campo \"%1\" não pode ser alterado.").arg(campo.Caption()));

    const bool jaAlterado = alterado[coluna], eraModificado = modificado;
    // The value is in place before OnValidate runs, so the handler sees the new one through the
    // field; antes is kept for the way back.
    TnCelula antes = std::exchange(rascunho[coluna], std::move(celula));
    alterado[coluna] = true;
    calculoValido = false;
    try {
        if (campo.OnValidate)
            campo.OnValidate(campo);
        // A column enters this list once per edit, however often it is written; Post() copies the
        // buffer by it.
        if (!jaAlterado)
            alterados.push_back(campo.coluna);
        modificado = true;
        if (campo.OnChange)
            campo.OnChange(campo);
    } catch (...) {
        // A handler that refuses the value finds the old one again, unless it left the row.
        if (Editando() && linha == linhaEmEdicao) {
            rascunho[coluna] = std::move(antes);
            if (!jaAlterado) {
                alterado[coluna] = false;
                std::erase(alterados, campo.coluna);
            }
            modificado = eraModificado;
            calculoValido = false;
        }
        throw;
    }
    if (controlesDesligados == 0 && !observadores.empty()) {
        // A copy, since an observer may add or remove observers while it is told.
        const auto ouvintes = observadores;
        for (TnObservadorDados *observador : ouvintes)
            observador->CampoMudou(*this, campo);
    }
}

bool TnClientDataSet::Modified() const { return Editando() && modificado; }

void TnClientDataSet::CheckBrowseMode()
{
    if (!Editando())
        return;
    if (modificado)
        Post();
    if (!modificado) // also a new row that a handler of the post has begun: the caller is about to move
        Cancel();
}

void TnClientDataSet::Append()
{
    Exigir(Active(), "O conjunto de dados está fechado.");
    // What was pending on the old row is posted or cancelled before the cursor leaves it.
    CheckBrowseMode();
    if (BeforeInsert)
        BeforeInsert(*this);
    if (BeforeScroll)
        BeforeScroll(*this);
    linhaAntesDeInserir = linha;
    // Both take the same value, so the test linha == linhaEmEdicao holds for the new row too.
    linha = linhaEmEdicao = TnTabelaMem::Nenhuma;
    estado = dsInsert;
    rascunho.assign(dados->Colunas.size(), {});
    alterado.assign(dados->Colunas.size(), false);
    alterados.clear();
    calculoValido = false;
    try {
        // The link fields are paired by position with the fields of the detail's order: with a
        // master key 7, the new row gets 7.
        if (mestre) // a new detail belongs to the master's current row
            for (size_t i = 0; i < camposMestre.size(); ++i)
                CamposDaOrdem().at(i)->SetValue(camposMestre[i]->AsVariant());
        if (OnNewRecord)
            OnNewRecord(*this);
    } catch (...) {
        estado = dsBrowse;
        linha = linhaAntesDeInserir;
        throw;
    }
    Sincronizar();
    if (AfterInsert)
        AfterInsert(*this);
    if (AfterScroll)
        AfterScroll(*this);
    Avisar(&TnObservadorDados::EstadoMudou);
    // The columns stay in alterados, so a Post() still writes them, while CheckBrowseMode() drops
    // a row that got nothing else.
    modificado = false; // what a new row gets by itself is no change
}

void TnClientDataSet::AppendRecord(const VariantList &valores)
{
    Append();
    // Nulls are skipped, so the row keeps what OnNewRecord gave it.
    for (size_t i = 0; i < valores.size(); ++i)
        if (!valores[i].IsNull())
            Fields(int(i)).SetValue(valores[i]);
    modificado = true;
    Post();
}

void TnClientDataSet::Edit()
{
    Exigir(Active(), "O conjunto de dados está fechado.");
    if (Editando())
        return;
    if (SemLinha()) { // editing an empty dataset means its first row
        Append();
        return;
    }
    if (BeforeEdit)
        BeforeEdit(*this);
    estado = dsEdit;
    linhaEmEdicao = linha;
    for (const int coluna : alterados)
        alterado[size_t(coluna)] = false;
    alterados.clear();
    // Calculated values set alterado without entering the list, so here the whole vector is
    // cleared.
    if (temCalculados)
        std::fill(alterado.begin(), alterado.end(), false);
    calculoValido = modificado = false;
    if (AfterEdit)
        AfterEdit(*this);
    if (!observadores.empty())
        Avisar(&TnObservadorDados::EstadoMudou);
}

void TnClientDataSet::Post()
{
    if (!Editando())
        return;
    if (BeforePost) {
        // A rule may ask the person something: meanwhile the row is neither written a second time nor given up unnoticed.
        thread_local std::vector<const TnClientDataSet *> conferidos;
        Exigir(!std::ranges::count(conferidos, this), "O registro já está sendo gravado.");
        conferidos.push_back(this);
        const auto fim = qScopeGuard([] { conferidos.pop_back(); });
        BeforePost(*this);
        // The handler may have posted or cancelled the row itself; then nothing is left to write.
        if (!Editando())
            Abort();
    }
    // Another cursor on the same data may have deleted the row since Edit().
    Exigir(estado != dsEdit || dados->Viva(linhaEmEdicao), "O registro foi excluído.");
    // Tested after BeforePost, which may still fill these fields.
    for (const auto &campo : campos)
        if (campo->Required && campo->IsNull())
            throw EnField(*campo, QString("Informe o campo \"%1\".").arg(campo->Caption()));

    std::vector<std::pair<int, TnCelula>> valores;
    valores.reserve(alterados.size());
    for (const int coluna : alterados)
        valores.emplace_back(coluna, rascunho[size_t(coluna)]);
    const TDataSetState antes = estado;
    const uint32_t emEdicao = linhaEmEdicao;
    // Journal entries past this mark are taken back if OnGravar refuses.
    const size_t ponto = dados->Diario.size();
    Gravar(std::move(valores));
    if (OnGravar) {
        try {
            OnGravar(*this);
        } catch (...) {
            while (dados->Diario.size() > ponto)
                DesfazerUltima();
            // The buffer still holds the typed values, so with the old state and row restored the
            // person can correct them and post again.
            estado = antes;
            linha = linhaEmEdicao = emEdicao;
            versaoPosicao = UINT64_MAX;
            modificado = true;
            throw;
        }
    }
    Sincronizar();
    try {
        if (AfterPost)
            AfterPost(*this);
    } catch (...) {
        AvisarLinhas(); // the row is written all the same, and forms must show it so
        throw;
    }
    AvisarLinhas();
}

void TnClientDataSet::Gravar(std::vector<std::pair<int, TnCelula>> valores)
{
    const bool nova = std::exchange(estado, dsBrowse) == dsInsert;
    modificado = false;
    calculoValido = false;
    if (nova) {
        const uint32_t incluida = dados->Incluir(std::move(valores));
        if (nLogChanges)
            dados->Anotar(incluida, ukInsert, {});
        // The new row may not be visible to this cursor. Then the cursor returns to the row it
        // came from or, if that is gone too, to the first position.
        if (PosicaoDe(incluida) != SIZE_MAX)
            IrPara(incluida);
        else if (linhaAntesDeInserir != TnTabelaMem::Nenhuma && BookmarkValid(linhaAntesDeInserir))
            IrPara(linhaAntesDeInserir);
        else
            Reposicionar(0);
        return;
    }
    const uint32_t alterada = linhaEmEdicao;
    // Values equal to the stored ones drop out, and if none remain there is no journal entry.
    // Remote texts stay in the list, whatever the comparison says.
    std::erase_if(valores, [&](const auto &valor) {
        return dados->Colunas[size_t(valor.first)].Comparar(alterada, valor.second) == 0 && !valor.second.Texto.Remoto();
    });
    if (valores.empty())
        return;
    // What waits in the database is fetched before its row gets another key.
    for (const auto &[coluna, remota] : dados->ColunasRemotas)
        if (TnColunaMem &binaria = dados->Colunas[size_t(coluna)]; !binaria.Nula(alterada) && binaria.Texto(alterada).Remoto()
            && std::ranges::any_of(valores,
                                   [&, &chave = remota.Chave](const auto &valor) { return std::ranges::count(chave, valor.first); }))
            binaria.GravarTexto(alterada, TnTextoCurto(Ler(coluna, binaria.Celula(alterada)).AsBytes()));
    // The old values are copied before Alterar() overwrites them, since the undo needs them.
    if (nLogChanges) {
        std::vector<std::pair<int, TnCelula>> antes;
        antes.reserve(valores.size());
        for (const auto &[coluna, celula] : valores)
            antes.emplace_back(coluna, dados->Colunas[size_t(coluna)].Celula(alterada));
        dados->Anotar(alterada, ukModify, std::move(antes));
    }
    dados->Alterar(alterada, valores);
}

void TnClientDataSet::Cancel()
{
    if (!Editando())
        return;
    if (BeforeCancel)
        BeforeCancel(*this);
    // An edited row needs no restoring, as its changes lived in the buffer alone. A new one sends
    // the cursor back to where it was.
    const bool nova = std::exchange(estado, dsBrowse) == dsInsert;
    modificado = calculoValido = false;
    if (nova) {
        if (linhaAntesDeInserir != TnTabelaMem::Nenhuma && BookmarkValid(linhaAntesDeInserir))
            IrPara(linhaAntesDeInserir);
        else
            Reposicionar(0);
        Sincronizar();
    }
    if (AfterCancel)
        AfterCancel(*this);
    if (nova && AfterScroll)
        AfterScroll(*this);
    Avisar(&TnObservadorDados::DadosMudaram);
}

void TnClientDataSet::Delete()
{
    Exigir(Active(), "O conjunto de dados está fechado.");
    if (estado == dsInsert) {
        Cancel();
        return;
    }
    Exigir(!SemLinha(), "Não há registro para excluir.");
    if (BeforeDelete)
        BeforeDelete(*this);
    estado = dsBrowse;
    const uint32_t excluida = linha;
    if (nLogChanges)
        dados->Anotar(excluida, ukDelete, {});
    // The row is just marked as dead and keeps its number, so a refusal by OnGravar can bring it
    // back: from the journal when changes are logged, else by the mark.
    dados->SetViva(excluida, false);
    if (OnGravar) {
        try {
            OnGravar(*this);
        } catch (...) {
            if (nLogChanges)
                DesfazerUltima();
            else
                dados->SetViva(excluida, true);
            IrPara(excluida);
            throw;
        }
    }
    Sincronizar();
    // Shared by both ways out, so the screen follows even when AfterDelete throws.
    const auto seguir = [this] {
        if (AfterScroll)
            AfterScroll(*this);
        AvisarLinhas();
    };
    try {
        if (AfterDelete)
            AfterDelete(*this);
    } catch (...) {
        seguir(); // the row is gone all the same
        throw;
    }
    seguir();
}

void TnClientDataSet::EmptyDataSet()
{
    Exigir(Active(), "O conjunto de dados está fechado.");
    // Rows vanish without delete events or journal entries; the structure stays.
    resultado.reset();
    dados->Esquecer();
    dados->Remotos.clear();
    dados->Esvaziar();
    Sincronizar();
    Avisar(&TnObservadorDados::DadosMudaram);
}

// ---- several cursors

void TnClientDataSet::CloneCursor(TnClientDataSet &origem)
{
    Close();
    // The open result belongs to origem, so its remaining rows are loaded before the data is
    // shared.
    origem.FetchAll();
    dados->Desregistrar(this);
    dados = origem.dados;
    dados->Registrar(this);
    porNome.clear();
    campos.clear();
    for (const auto &campo : origem.campos) {
        campos.push_back(std::make_unique<TField>(*this, campo->FieldName, campo->DataType, campo->Size, campo->DecimalCount));
        TField &copia = *campos.back();
        // The same index is right because both cursors use the same Colunas.
        copia.coluna = campo->coluna;
        copia.DisplayLabel = campo->DisplayLabel;
        copia.Calculado = campo->Calculado;
        copia.Tabela = campo->Tabela;
        copia.Origem = campo->Origem;
        porNome.emplace(copia.FieldName.trimmed().toUpper(), &copia);
    }
    Conexao = origem.Conexao;
    nLogChanges = origem.nLogChanges;
    TableName = origem.TableName;
    KeyFields = origem.KeyFields;
    indice = dados->Indice({});
    Ligar();
    First();
}

void TnClientDataSet::CopiarCursor(TnClientDataSet &origem, bool soVisiveis)
{
    // The clone supplies fields and structure; afterwards the shared data is exchanged for a copy
    // of its own, so later changes on either side stay apart.
    CloneCursor(origem);
    auto proprios = std::make_shared<TnDados>();
    for (const TnColunaMem &coluna : dados->Colunas)
        proprios->Colunas.emplace_back(coluna.Tipo(), coluna.Escala());
    // With soVisiveis the rows and their order are those that origem shows now; otherwise those of
    // the clone.
    const TnClientDataSet &lida = soVisiveis ? origem : *this;
    for (size_t i = 0; i < lida.Visiveis(); ++i) {
        const uint32_t antiga = lida.LinhaEm(i), nova = proprios->CarregarLinha();
        for (size_t coluna = 0; coluna < dados->Colunas.size(); ++coluna)
            if (!dados->Colunas[coluna].Nula(antiga))
                proprios->Colunas[coluna].Gravar(nova, dados->Colunas[coluna].Celula(antiga));
    }
    // Copied cells may still refer to values in the database, and these descriptions are needed to
    // fetch them.
    proprios->ColunasRemotas = dados->ColunasRemotas;
    proprios->Remotos = dados->Remotos;
    proprios->IncluirCarregadas();
    dados->Desregistrar(this);
    dados = std::move(proprios);
    dados->Registrar(this);
    nomesOrdem = origem.nomesOrdem;
    Ligar();
    First();
}

void TnClientDataSet::SetMaster(TnClientDataSet *novo, const QString &nomesMestre, const QString &nomesDetalhe)
{
    if (mestre)
        std::erase(mestre->detalhes, this);
    // Unlinked first, so an unknown field name, which makes ListaDeCampos() throw, leaves no
    // half-made link.
    mestre = nullptr;
    if (!novo) {
        CancelRange();
        return;
    }
    camposMestre = novo->ListaDeCampos(nomesMestre);
    // The detail must be sorted by the link fields, because SetRange() and Append() match values
    // to its order by position.
    SetIndexFieldNames(nomesDetalhe.isEmpty() ? nomesMestre : nomesDetalhe);
    mestre = novo;
    novo->detalhes.push_back(this);
    SeguirMestre();
}

void TnClientDataSet::SeguirMestre()
{
    if (!Active() || !mestre->Active())
        return;
    VariantList valores;
    for (const TField *campo : camposMestre)
        valores.push_back(campo->AsVariant());
    // The detail shows the rows whose order fields equal the master's values: a master with key 7
    // gives the range {7}.
    SetRange(valores);
}
