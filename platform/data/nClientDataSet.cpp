#include "nClientDataSet.h"
#include "nCripto.h"
#include "nDMConexao.h"
#include "nExcecoes.h"
#include "nFiltro.h"
#include <bit>
#include <numeric>

// ---- fields

TField::TField(TnClientDataSet &dataSet, const QString &nome, TnFieldType tipo, int tamanho, int decimais)
    : FieldName(nome), DataType(tipo), Size(tamanho), DecimalCount(decimais), dataSet(dataSet)
{}

namespace {

/// Where a field's current value lies: in the edit buffer or in the table.
template <class DaCelula, class DaColuna, class T>
T LerCampo(const TnCelula *celula, const TnColunaMem &coluna, uint32_t linha, T vazio, DaCelula daCelula, DaColuna daColuna)
{
    if (celula)
        return celula->Nula ? vazio : daCelula(*celula);
    return linha == TnTabelaMem::Nenhuma || coluna.Nula(linha) ? vazio : daColuna();
}

}

bool TField::IsNull() const
{
    return LerCampo(
        dataSet.EmEdicao(coluna), dataSet.Coluna(*this), dataSet.linha, true, [](const TnCelula &) { return false; }, [] { return false; });
}

int64_t TField::AsInteger() const
{
    const TnColunaMem &valores = dataSet.Coluna(*this);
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
    if (!celula.Nula && celula.Texto.Remoto())
        return dataSet.Conexao->LerBlob(celula.Texto.Identificacao());
    return valores.ParaVariant(celula);
}

Variant TField::OldValue() const
{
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
    campo.coluna = int(dados->Colunas.size());
    dados->Colunas.emplace_back(tipo, decimais);
    porNome.emplace(nome.trimmed().toUpper(), &campo); // of equal names the first one answers
    return campo;
}

TField *TnClientDataSet::FindField(const QString &nome) const
{
    auto achado = porNome.find(nome);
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
    buscas.clear();
    dados->Diario.clear();
    dados->Ultima.clear();
    dados->Esvaziar();
}

void TnClientDataSet::CriarCampos()
{
    const auto &colunas = resultado->Comando().Colunas();
    // A field stays the same object from one opening to the next, for whoever holds it. Repeated names belong to
    // successive fields. Those that an earlier statement brought and this one doesn't, go.
    std::vector<TField *> doComando;
    std::vector<bool> usado(campos.size());
    const auto procurar = [&](const QString &nome) -> TField * {
        for (size_t i = 0; i < usado.size(); ++i)
            if (!usado[i] && !campos[i]->Calculado && !campos[i]->FieldName.trimmed().compare(nome, Qt::CaseInsensitive)) {
                usado[i] = true;
                return campos[i].get();
            }
        return nullptr;
    };
    for (const TnColunaBanco &coluna : colunas)
        doComando.push_back(procurar(coluna.Nome.trimmed()));
    bool mudou = false;
    for (size_t i = 0; i < usado.size(); ++i)
        if (!usado[i] && campos[i]->doResultado) {
            porNome.erase(campos[i]->FieldName.trimmed().toUpper());
            campos[i].reset();
            mudou = true;
        }
    if (mudou) {
        std::erase(campos, nullptr);
        dados->Colunas.clear();
        for (const auto &campo : campos) {
            campo->coluna = int(dados->Colunas.size());
            dados->Colunas.emplace_back(campo->DataType, campo->DecimalCount);
            porNome.emplace(campo->FieldName.trimmed().toUpper(), campo.get());
        }
    }
    destinos.clear();
    for (size_t i = 0; i < colunas.size(); ++i) {
        const TnColunaBanco &coluna = colunas[i];
        if (!doComando[i]) {
            doComando[i] = &NovoCampo(coluna.Nome, coluna.Tipo, coluna.Tamanho, coluna.Decimais);
            doComando[i]->doResultado = true;
        }
        doComando[i]->Tabela = coluna.Tabela;
        doComando[i]->Origem = coluna.Campo;
        destinos.push_back(doComando[i]->coluna);
    }
}

void TnClientDataSet::LimparCampos()
{
    Close();
    FieldDefs.clear();
    porNome.clear();
    campos.clear();
    dados->Colunas.clear();
    nomesOrdem.clear();
    RefazerMapas();
}

void TnClientDataSet::PrepararCampos()
{
    Exigir(!Active(), "O conjunto de dados já está aberto.");
    resultado = std::make_unique<TnSQLPreparado>(Conexao->Preparar(CommandText));
    CriarCampos();
    resultado.reset();
}

void TnClientDataSet::Open()
{
    if (Active())
        return;
    if (BeforeOpen)
        BeforeOpen(*this);
    if (CommandText.isEmpty()) {
        CreateDataSet();
    } else {
        resultado = std::make_unique<TnSQLPreparado>(Conexao->Preparar(CommandText));
        try {
            resultado->Params(Params).Abrir();
            CriarCampos();
            // Inside a transaction all rows come at once: its end would cut the result off.
            CarregarPacote(PacketRecords < 0 || Conexao->InTransaction() ? -1 : PacketRecords);
        } catch (...) {
            Desligar();
            throw;
        }
        Ligar();
    }
    First();
    if (AfterOpen)
        AfterOpen(*this);
    if (AfterScroll)
        AfterScroll(*this);
    Avisar(&TnObservadorDados::DadosMudaram);
}

namespace {

/// One text that can't be deciphered must not keep the others from being read.
QString Decifrado(const QString &texto)
{
    try {
        return DeCripto(texto);
    } catch (const Exception &) {
        return texto;
    }
}

}

bool TnClientDataSet::CarregarPacote(int limite)
{
    if (!resultado)
        return false;
    TnComando &comando = resultado->Comando();
    const auto &colunas = comando.Colunas();
    const auto &celulas = comando.Linha();
    std::vector<bool> direta(colunas.size()), cifrada(colunas.size());
    for (const auto &campo : campos)
        if (campo->Definicao.Criptografar)
            for (size_t i = 0; i < colunas.size(); ++i)
                cifrada[i] = cifrada[i] || destinos[i] == campo->coluna;
    for (size_t i = 0; i < colunas.size(); ++i) {
        const TnColunaMem &destino = dados->Colunas[size_t(destinos[i])];
        const auto inteiro = [](TnFieldType t) { return t >= ftSmallint && t <= ftLargeint; };
        direta[i] = (destino.Tipo() == colunas[i].Tipo && destino.Escala() == colunas[i].Decimais)
            || (inteiro(destino.Tipo()) && inteiro(colunas[i].Tipo));
    }
    int lidas = 0;
    for (; limite < 0 || lidas < limite; ++lidas) {
        if (!resultado->Buscar()) {
            resultado.reset();
            break;
        }
        const uint32_t nova = dados->CarregarLinha();
        for (size_t i = 0; i < colunas.size(); ++i) {
            const TnCelulaBanco &celula = celulas[i];
            if (celula.Nula)
                continue;
            TnColunaMem &destino = dados->Colunas[size_t(destinos[i])];
            if (cifrada[i])
                destino.Gravar(nova, TnColunaMem::Converter(destino.Tipo(), destino.Escala(), 0, Decifrado(comando.Valor(i).AsString())));
            else if (!direta[i])
                destino.Gravar(nova, TnColunaMem::Converter(destino.Tipo(), destino.Escala(), 0, comando.Valor(i)));
            else if (colunas[i].Tipo == ftBlob && !celula.Texto.data())
                destino.GravarTexto(nova, TnTextoCurto::NoBanco(celula.Numero));
            else if (destino.EhTexto())
                destino.GravarTexto(nova, TnTextoCurto(celula.Texto));
            else
                destino.GravarNumero(nova, celula.Numero);
        }
    }
    dados->IncluirCarregadas();
    return lidas > 0;
}

bool TnClientDataSet::GetNextPacket()
{
    const uint32_t primeira = dados->Total();
    const bool vieram = CarregarPacote(PacketRecords);
    if (vieram) {
        IncluirNaVisao(primeira);
        Avisar(&TnObservadorDados::DadosMudaram);
    }
    return vieram;
}

void TnClientDataSet::FetchAll()
{
    const uint32_t primeira = dados->Total();
    if (resultado && CarregarPacote(-1)) {
        IncluirNaVisao(primeira);
        Avisar(&TnObservadorDados::DadosMudaram);
    }
}

void TnClientDataSet::Close()
{
    if (!Active())
        return;
    if (Editando())
        Cancel();
    if (BeforeClose)
        BeforeClose(*this);
    if (dados->Cursores().size() > 1) {
        // Other cursors go on with the rows.
        dados->Desregistrar(this);
        auto proprios = std::make_shared<TnDados>();
        for (const TnColunaMem &coluna : dados->Colunas)
            proprios->Colunas.emplace_back(coluna.Tipo(), coluna.Escala());
        dados = std::move(proprios);
        dados->Registrar(this);
        indice = dados->Indice({});
        versaoFaixa = versaoPosicao = UINT64_MAX;
    }
    Desligar();
    if (AfterClose)
        AfterClose(*this);
    Avisar(&TnObservadorDados::DadosMudaram);
}

void TnClientDataSet::Refresh()
{
    Exigir(Active(), "O conjunto de dados está fechado.");
    CheckBrowseMode();
    if (CommandText.isEmpty())
        return;
    std::vector<TField *> chave;
    const QStringList nomes = KeyFields.isEmpty() && !campos.front()->Tabela.isEmpty() ? Conexao->PegarChavePrimaria(campos.front()->Tabela)
                                                                                       : KeyFields.split(u';', Qt::SkipEmptyParts);
    for (const QString &nome : nomes)
        if (TField *campo = FindField(nome))
            chave.push_back(campo);
    VariantList valores;
    for (const TField *campo : chave)
        valores.push_back(campo->AsVariant());
    const int numero = RecNo();

    // The rows are read before the old ones go: after a failed refresh everything is still there.
    auto novo = std::make_unique<TnSQLPreparado>(Conexao->Preparar(CommandText));
    novo->Params(Params).Abrir();
    const bool eraFiltrado = filtrado;
    const auto inicio = faixaInicio, fim = faixaFim;
    const bool tinhaFaixa = comFaixa;
    Desligar();
    resultado = std::move(novo);
    CriarCampos();
    CarregarPacote(PacketRecords < 0 || Conexao->InTransaction() ? -1 : std::max(PacketRecords, numero));
    Ligar();
    faixaInicio = inicio;
    faixaFim = fim;
    comFaixa = tinhaFaixa;
    filtrado = eraFiltrado;
    RefazerVisao();
    bool achou = false;
    if (!chave.empty() && numero > 0) {
        const auto celulas = Chave(chave, valores);
        for (size_t i = 0; i < Visiveis() && !achou; ++i) {
            const uint32_t outra = LinhaEm(i);
            achou = std::ranges::equal(
                chave, celulas, [&](const TField *campo, const TnCelula &celula) { return Coluna(*campo).Comparar(outra, celula) == 0; });
            if (achou)
                IrPara(outra);
        }
    }
    if (!achou)
        Reposicionar(size_t(std::max(numero, 1) - 1));
    Sincronizar();
    if (AfterRefresh)
        AfterRefresh(*this);
    if (AfterScroll)
        AfterScroll(*this);
    Avisar(&TnObservadorDados::DadosMudaram);
}

// ---- the visible rows

size_t TnClientDataSet::Visiveis() const
{
    if (comVisao)
        return visao.size();
    AjustarFaixa();
    return faixaAte - faixaDe;
}

uint32_t TnClientDataSet::LinhaEm(size_t numero) const { return comVisao ? visao[numero] : indice->Linhas[faixaDe + numero]; }

void TnClientDataSet::AjustarFaixa() const
{
    if (versaoFaixa == indice->Versao)
        return;
    versaoFaixa = indice->Versao;
    faixaDe = comFaixa ? dados->Posicao(*indice, faixaInicio, false) : 0;
    faixaAte = comFaixa ? std::max(faixaDe, dados->Posicao(*indice, faixaFim, true)) : indice->Linhas.size();
}

size_t TnClientDataSet::PosicaoDe(uint32_t outra) const
{
    if (!comVisao) {
        AjustarFaixa();
        const size_t numero = dados->Posicao(*indice, outra);
        return numero < faixaDe || numero >= faixaAte || indice->Linhas[numero] != outra ? SIZE_MAX : numero - faixaDe;
    }
    const auto numero = std::ranges::partition_point(visao, [&](uint32_t x) {
        const int ordem = dados->Comparar(indice->Ordem, x, outra);
        return ordem ? ordem < 0 : x < outra;
    });
    return numero != visao.end() && *numero == outra ? size_t(numero - visao.begin()) : SIZE_MAX;
}

void TnClientDataSet::AjustarPosicao() const
{
    const uint64_t versao = comVisao ? versaoVisao : indice->Versao;
    if (versaoPosicao == versao)
        return;
    versaoPosicao = versao;
    AjustarFaixa();
    if (linha != TnTabelaMem::Nenhuma)
        if (const size_t achada = PosicaoDe(linha); achada != SIZE_MAX)
            posicao = achada;
}

bool TnClientDataSet::NaFaixa(uint32_t outra) const
{
    return !comFaixa || (dados->Comparar(indice->Ordem, outra, faixaInicio) >= 0 && dados->Comparar(indice->Ordem, outra, faixaFim) <= 0);
}

Variant TnClientDataSet::ValorDaLinha(uint32_t outra, const TField &campo) const
{
    if (!campo.Calculado)
        return Coluna(campo).Valor(outra);
    return NaLinha(outra, [&] { return campo.AsVariant(); });
}

bool TnClientDataSet::PassaNoFiltro(uint32_t outra) const
{
    if (!filtrado)
        return true;
    if (filtro && !filtro->Aceita(outra))
        return false;
    return !OnFilterRecord || NaLinha(outra, [&] { return OnFilterRecord(const_cast<TnClientDataSet &>(*this)); });
}

void TnClientDataSet::RefazerVisao()
{
    versaoFaixa = versaoPosicao = UINT64_MAX;
    comVisao = filtrado && (filtro || OnFilterRecord);
    if (!comVisao)
        return;
    AjustarFaixa();
    visao.clear();
    for (size_t i = faixaDe; i < faixaAte; ++i)
        if (PassaNoFiltro(indice->Linhas[i]))
            visao.push_back(indice->Linhas[i]);
    ++versaoVisao;
}

void TnClientDataSet::IncluirNaVisao(uint32_t primeira)
{
    if (!comVisao || !indice->Ordem.Partes.empty()) {
        RefazerVisao();
        return;
    }
    for (uint32_t nova = primeira; nova < dados->Total(); ++nova)
        if (PassaNoFiltro(nova))
            visao.push_back(nova);
    ++versaoVisao;
    if (SemLinha() && !Editando() && !visao.empty())
        First(); // the filter had let nothing through so far
}

void TnClientDataSet::AntesDeMudar(uint32_t outra, const std::vector<std::pair<int, TnCelula>> *valores)
{
    if (!Active())
        return;
    ordemMuda = !valores || std::ranges::any_of(*valores, [&](const auto &valor) { return indice->Ordem.Usa(valor.first); });
    if (comVisao)
        visaoAntes = PosicaoDe(outra);
    if (outra == linha) {
        AjustarPosicao();
        posicaoAntes = posicao;
    }
}

void TnClientDataSet::DepoisDeMudar(uint32_t outra)
{
    if (!Active())
        return;
    if (comVisao) {
        const bool estava = visaoAntes != SIZE_MAX, esta = dados->Viva(outra) && NaFaixa(outra) && PassaNoFiltro(outra);
        if (estava != esta || (esta && ordemMuda)) {
            if (estava)
                visao.erase(visao.begin() + ptrdiff_t(visaoAntes));
            if (esta)
                visao.insert(std::ranges::partition_point(visao,
                                                          [&](uint32_t x) {
                                                              const int ordem = dados->Comparar(indice->Ordem, x, outra);
                                                              return ordem ? ordem < 0 : x < outra;
                                                          }),
                             outra);
            ++versaoVisao;
        }
    }
    if (linhaCalculada == outra)
        calculoValido = false;
    if (outra == linha && !(comVisao ? PosicaoDe(outra) != SIZE_MAX : dados->Viva(outra) && NaFaixa(outra)))
        Reposicionar(posicaoAntes); // the next row comes under the cursor
    else if (SemLinha() && !Editando())
        Reposicionar(0); // the first row of an empty view
}

void TnClientDataSet::DepoisDeEsvaziar()
{
    visao.clear();
    ++versaoVisao;
    linha = linhaEmEdicao = TnTabelaMem::Nenhuma;
    bof = eof = true;
    if (Editando())
        estado = dsBrowse;
    const auto ouvintes = observadores;
    for (TnObservadorDados *observador : ouvintes)
        observador->LinhasPerdidas(*this);
}

// ---- moving

void TnClientDataSet::IrPara(uint32_t destino, bool novoBof, bool novoEof)
{
    linha = destino;
    bof = novoBof;
    eof = novoEof;
    versaoPosicao = UINT64_MAX;
}

void TnClientDataSet::Reposicionar(size_t destino)
{
    const size_t total = Visiveis();
    if (total == 0) {
        IrPara(TnTabelaMem::Nenhuma, true, true);
        return;
    }
    posicao = std::min(destino, total - 1);
    linha = LinhaEm(posicao);
    bof = eof = false;
    versaoPosicao = comVisao ? versaoVisao : indice->Versao;
}

void TnClientDataSet::Sincronizar()
{
    for (TnClientDataSet *detalhe : detalhes)
        detalhe->SeguirMestre();
}

void TnClientDataSet::Avisar(void (TnObservadorDados::*aviso)(TnClientDataSet &))
{
    if (controlesDesligados > 0) {
        mudouSemControles = true;
        return;
    }
    const auto ouvintes = observadores; // one may leave while it is told
    for (TnObservadorDados *observador : ouvintes)
        (observador->*aviso)(*this);
}

/// The rows belong to other cursors too, and to whoever looks at those.
void TnClientDataSet::AvisarLinhas()
{
    if (dados->Cursores().size() == 1 && observadores.empty())
        return;
    const auto cursores = dados->Cursores();
    for (TnClientDataSet *cursor : cursores)
        if (cursor->Active())
            cursor->Avisar(&TnObservadorDados::DadosMudaram);
}

void TnClientDataSet::AvisarConfiguracao(TField &campo)
{
    const auto ouvintes = observadores;
    for (TnObservadorDados *observador : ouvintes)
        observador->CampoConfigurado(*this, campo);
}

void TnClientDataSet::EnableControls()
{
    if (controlesDesligados == 0 || --controlesDesligados > 0)
        return;
    if (std::exchange(mudouSemControles, false))
        Avisar(&TnObservadorDados::DadosMudaram);
}

void TnClientDataSet::First()
{
    Exigir(Active(), "O conjunto de dados está fechado.");
    CheckBrowseMode();
    if (BeforeScroll)
        BeforeScroll(*this);
    Reposicionar(0);
    bof = true;
    Sincronizar();
    if (AfterScroll)
        AfterScroll(*this);
    Avisar(&TnObservadorDados::RegistroMudou);
}

void TnClientDataSet::Last()
{
    Exigir(Active(), "O conjunto de dados está fechado.");
    CheckBrowseMode();
    FetchAll();
    if (BeforeScroll)
        BeforeScroll(*this);
    Reposicionar(SIZE_MAX);
    eof = true;
    Sincronizar();
    if (AfterScroll)
        AfterScroll(*this);
    Avisar(&TnObservadorDados::RegistroMudou);
}

void TnClientDataSet::Next() { MoveBy(1); }
void TnClientDataSet::Prior() { MoveBy(-1); }

int TnClientDataSet::MoveBy(int distancia)
{
    Exigir(Active(), "O conjunto de dados está fechado.");
    if (Editando())
        CheckBrowseMode();
    if (distancia == 0 || SemLinha())
        return 0;
    if (BeforeScroll)
        BeforeScroll(*this);
    AjustarPosicao();
    while (resultado && posicao + size_t(std::max(distancia, 0)) >= Visiveis() && GetNextPacket()) {
    }
    AjustarPosicao();
    const auto total = ptrdiff_t(Visiveis());
    const auto desejada = ptrdiff_t(posicao) + distancia;
    const auto nova = std::clamp<ptrdiff_t>(desejada, 0, total - 1);
    const int andou = int(nova - ptrdiff_t(posicao));
    posicao = size_t(nova);
    linha = LinhaEm(posicao);
    bof = desejada < 0;
    eof = desejada >= total;
    if (!detalhes.empty())
        Sincronizar();
    if (AfterScroll)
        AfterScroll(*this);
    if (!observadores.empty())
        Avisar(&TnObservadorDados::RegistroMudou);
    return andou;
}

int TnClientDataSet::RecordCount() const { return Active() ? int(Visiveis()) : 0; }

int TnClientDataSet::RecNo() const
{
    if (SemLinha())
        return 0;
    AjustarPosicao();
    return int(posicao) + 1;
}

void TnClientDataSet::SetRecNo(int numero) { MoveBy(numero - RecNo()); }

bool TnClientDataSet::BookmarkValid(TBookmark marca) const { return dados->Viva(marca) && PosicaoDe(marca) != SIZE_MAX; }

bool TnClientDataSet::GotoBookmark(TBookmark marca)
{
    CheckBrowseMode();
    if (!BookmarkValid(marca))
        return false;
    if (BeforeScroll)
        BeforeScroll(*this);
    IrPara(marca);
    Sincronizar();
    if (AfterScroll)
        AfterScroll(*this);
    Avisar(&TnObservadorDados::RegistroMudou);
    return true;
}

void TnClientDataSet::RestoreBookmark()
{
    if (marcas.empty())
        return;
    const TBookmark marca = marcas.back();
    marcas.pop_back();
    GotoBookmark(marca);
}

void TnClientDataSet::ForEach(const std::function<void()> &procedimento)
{
    const TBookmark marca = GetBookmark();
    for (First(); !Eof(); Next())
        procedimento();
    if (!GotoBookmark(marca))
        First();
}

void TnClientDataSet::NaPosicao(int numero, const std::function<void()> &leitura)
{
    if (numero < 0 || size_t(numero) >= Visiveis())
        return;
    NaLinha(LinhaEm(size_t(numero)), leitura);
}

void TnClientDataSet::EmTodas(const std::function<void()> &leitura) const
{
    for (uint32_t outra = 0; outra < dados->Total(); ++outra)
        if (dados->Viva(outra))
            NaLinha(outra, leitura);
}

// ---- editing

const TnCelula *TnClientDataSet::EmEdicao(int coluna) const
{
    if (temCalculados && !calculando && campos[size_t(coluna)]->Calculado)
        CalcularCampos();
    if (!Editando() || linha != linhaEmEdicao)
        return nullptr;
    return estado == dsInsert || alterado[size_t(coluna)] ? &rascunho[size_t(coluna)] : nullptr;
}

void TnClientDataSet::CalcularCampos() const
{
    if ((calculoValido && linhaCalculada == linha) || !Active() || !OnCalcFields || (SemLinha() && estado != dsInsert))
        return;
    calculando = calculoValido = true;
    linhaCalculada = linha;
    try {
        OnCalcFields(const_cast<TnClientDataSet &>(*this));
    } catch (...) {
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
        celula = TnColunaMem::Converter(campo.DataType, campo.DecimalCount, campo.Size, valor);
    } catch (const EConvertError &erro) {
        throw EnField(campo, erro.Message());
    }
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
    TnCelula antes = std::exchange(rascunho[coluna], std::move(celula));
    alterado[coluna] = true;
    calculoValido = false;
    try {
        if (campo.OnValidate)
            campo.OnValidate(campo);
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
    else
        Cancel();
}

void TnClientDataSet::Append()
{
    Exigir(Active(), "O conjunto de dados está fechado.");
    CheckBrowseMode();
    if (BeforeInsert)
        BeforeInsert(*this);
    if (BeforeScroll)
        BeforeScroll(*this);
    linhaAntesDeInserir = linha;
    linha = linhaEmEdicao = TnTabelaMem::Nenhuma;
    estado = dsInsert;
    rascunho.assign(dados->Colunas.size(), {});
    alterado.assign(dados->Colunas.size(), false);
    alterados.clear();
    calculoValido = false;
    try {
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
    modificado = false; // what a new row gets by itself is no change
}

void TnClientDataSet::AppendRecord(const VariantList &valores)
{
    Append();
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
    if (BeforePost)
        BeforePost(*this);
    Exigir(estado != dsEdit || dados->Viva(linhaEmEdicao), "O registro foi excluído.");
    for (const auto &campo : campos)
        if (campo->Required && campo->IsNull())
            throw EnField(*campo, QString("Informe o campo \"%1\".").arg(campo->Caption()));

    std::vector<std::pair<int, TnCelula>> valores;
    valores.reserve(alterados.size());
    for (const int coluna : alterados)
        valores.emplace_back(coluna, rascunho[size_t(coluna)]);
    const TDataSetState antes = estado;
    const uint32_t emEdicao = linhaEmEdicao;
    const size_t ponto = dados->Diario.size();
    Gravar(std::move(valores));
    if (OnGravar) {
        try {
            OnGravar(*this);
        } catch (...) {
            while (dados->Diario.size() > ponto)
                DesfazerUltima();
            estado = antes;
            linha = linhaEmEdicao = emEdicao;
            versaoPosicao = UINT64_MAX;
            modificado = true;
            throw;
        }
    }
    Sincronizar();
    if (AfterPost)
        AfterPost(*this);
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
        if (PosicaoDe(incluida) != SIZE_MAX)
            IrPara(incluida);
        else if (linhaAntesDeInserir != TnTabelaMem::Nenhuma && BookmarkValid(linhaAntesDeInserir))
            IrPara(linhaAntesDeInserir);
        else
            Reposicionar(0);
        return;
    }
    const uint32_t alterada = linhaEmEdicao;
    std::erase_if(valores, [&](const auto &valor) {
        return dados->Colunas[size_t(valor.first)].Comparar(alterada, valor.second) == 0 && !valor.second.Texto.Remoto();
    });
    if (valores.empty())
        return;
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
    dados->Excluir(excluida);
    if (OnGravar) {
        try {
            OnGravar(*this);
        } catch (...) {
            if (nLogChanges)
                DesfazerUltima();
            else
                dados->Restaurar(excluida);
            IrPara(excluida);
            throw;
        }
    }
    Sincronizar();
    if (AfterDelete)
        AfterDelete(*this);
    if (AfterScroll)
        AfterScroll(*this);
    AvisarLinhas();
}

void TnClientDataSet::EmptyDataSet()
{
    Exigir(Active(), "O conjunto de dados está fechado.");
    resultado.reset();
    dados->Diario.clear();
    dados->Ultima.clear();
    dados->Esvaziar();
    Sincronizar();
    Avisar(&TnObservadorDados::DadosMudaram);
}

// ---- order, search, range, filter

std::vector<TField *> TnClientDataSet::CamposDaOrdem() const
{
    std::vector<TField *> lista;
    for (const auto &parte : indice->Ordem.Partes)
        lista.push_back(std::ranges::find_if(campos, [&](const auto &campo) { return campo->coluna == parte.Coluna; })->get());
    return lista;
}

std::vector<TnCelula> TnClientDataSet::Chave(const std::vector<TField *> &lista, const VariantList &valores) const
{
    std::vector<TnCelula> chave;
    for (size_t i = 0; i < std::min(lista.size(), valores.size()); ++i)
        chave.push_back(TnColunaMem::Converter(lista[i]->DataType, lista[i]->DecimalCount, 0, valores[i]));
    return chave;
}

void TnClientDataSet::SetIndexFieldNames(const QString &nomes)
{
    nomesOrdem = nomes;
    if (!Active())
        return;
    if (Editando())
        CheckBrowseMode();
    if (!nomes.isEmpty())
        FetchAll();
    TnOrdem ordem;
    for (const QString &item : nomes.split(u';', Qt::SkipEmptyParts)) {
        QStringList palavras = item.trimmed().split(u' ', Qt::SkipEmptyParts);
        TnOrdem::Parte parte{};
        while (palavras.size() > 1) {
            const QString opcao = palavras.takeLast().toUpper();
            if (opcao == "DESC")
                parte.Decrescente = true;
            else if (opcao == "CI")
                parte.SemCaixa = true;
            else
                throw Exception(QString("A ordem \"%1\" não pode ser lida.").arg(nomes));
        }
        TField &campo = FieldByName(palavras.value(0));
        if (campo.Calculado) // every row needs its value before it can be placed
            for (uint32_t i = 0; i < dados->Total(); ++i)
                if (dados->Viva(i))
                    ValorDaLinha(i, campo);
        parte.Coluna = campo.coluna;
        ordem.Partes.push_back(parte);
    }
    indice = dados->Indice(ordem);
    comFaixa = false;
    if (filtrado)
        filtro = textoFiltro.isEmpty() ? nullptr : std::make_unique<TnFiltro>(*this, textoFiltro);
    RefazerVisao();
    if (mestre)
        SeguirMestre();
    Avisar(&TnObservadorDados::DadosMudaram);
}

bool TnClientDataSet::FindKey(const VariantList &valores)
{
    Exigir(!indice->Ordem.Partes.empty(), "A pesquisa pela chave precisa de uma ordem.");
    CheckBrowseMode();
    const auto chave = Chave(CamposDaOrdem(), valores);
    const auto naoAntes = [&](uint32_t outra) { return dados->Comparar(indice->Ordem, outra, chave) < 0; };
    uint32_t achada = TnTabelaMem::Nenhuma;
    if (comVisao) {
        if (const auto item = std::ranges::partition_point(visao, naoAntes); item != visao.end())
            achada = *item;
    } else {
        AjustarFaixa();
        if (const size_t numero = std::max(faixaDe, dados->Posicao(*indice, chave, false)); numero < faixaAte)
            achada = indice->Linhas[numero];
    }
    return achada != TnTabelaMem::Nenhuma && dados->Comparar(indice->Ordem, achada, chave) == 0 && GotoBookmark(achada);
}

void TnClientDataSet::FindNearest(const VariantList &valores)
{
    Exigir(!indice->Ordem.Partes.empty(), "A pesquisa pela chave precisa de uma ordem.");
    CheckBrowseMode();
    if (Visiveis() == 0)
        return;
    const auto chave = Chave(CamposDaOrdem(), valores);
    size_t inicio = 0, fim = Visiveis();
    while (inicio < fim) {
        const size_t meio = (inicio + fim) / 2;
        if (dados->Comparar(indice->Ordem, LinhaEm(meio), chave) < 0)
            inicio = meio + 1;
        else
            fim = meio;
    }
    GotoBookmark(LinhaEm(std::min(inicio, Visiveis() - 1)));
}

bool TnClientDataSet::Locate(const QString &nomes, const Variant &valores, int opcoes)
{
    Exigir(Active(), "O conjunto de dados está fechado.");
    CheckBrowseMode();
    const auto lista = ListaDeCampos(nomes);
    std::vector<TnCelula> chave;
    try {
        chave = Chave(lista, valores.Kind() == Variant::Lista ? valores.AsList() : VariantList{valores});
    } catch (const EConvertError &) {
        return false; // a column never holds what it can't hold
    }
    if (chave.size() != lista.size())
        throw Exception(QString("A pesquisa por \"%1\" pede um valor para cada campo.").arg(nomes));
    // Rows that are here stand before all those that are still to come, unless they are ordered.
    if (resultado && indice->Ordem.Partes.empty() && Achar(nomes, lista, chave, opcoes))
        return true;
    FetchAll();
    return Achar(nomes, lista, chave, opcoes);
}

bool TnClientDataSet::Achar(const QString &nomes, const std::vector<TField *> &lista, const std::vector<TnCelula> &chave, int opcoes)
{
    if (opcoes == loExato) {
        TnOrdem ordem;
        for (const TField *campo : lista)
            ordem.Partes.push_back({campo->coluna});
        const auto &atual = indice->Ordem.Partes;
        const TnIndice *busca = nullptr;
        if (atual.size() >= ordem.Partes.size() && std::equal(ordem.Partes.begin(), ordem.Partes.end(), atual.begin()))
            busca = indice.get();
        else if (!resultado && dados->Total() > 50 && std::ranges::none_of(lista, &TField::Calculado)) {
            const auto [item, primeira] = buscas.try_emplace(nomes);
            if (!primeira && !item->second)
                item->second = dados->Indice(ordem);
            busca = item->second.get();
        }
        if (busca) {
            // Of several equal rows the first in the visible order is meant.
            size_t melhor = SIZE_MAX;
            const size_t de = dados->Posicao(*busca, chave, false), ate = dados->Posicao(*busca, chave, true);
            for (size_t i = de; i < ate && melhor != 0; ++i) {
                melhor = std::min(melhor, PosicaoDe(busca->Linhas[i]));
                if (busca == indice.get() && melhor != SIZE_MAX)
                    break;
            }
            return melhor != SIZE_MAX && GotoBookmark(LinhaEm(melhor));
        }
    }
    const auto igual = [&](uint32_t outra) {
        for (size_t i = 0; i < lista.size(); ++i) {
            const TnColunaMem &coluna = Coluna(*lista[i]);
            if (lista[i]->Calculado)
                ValorDaLinha(outra, *lista[i]);
            const bool texto = coluna.EhTexto() && !coluna.Nula(outra) && !chave[i].Nula;
            if (!texto || opcoes == loExato) {
                if (coluna.Comparar(outra, chave[i]) != 0)
                    return false;
                continue;
            }
            QByteArrayView bytes = coluna.Texto(outra).Bytes();
            const QByteArrayView procurado = chave[i].Texto.Bytes();
            if (opcoes == loPartialKey
                    ? !bytes.startsWith(procurado)
                    : !(opcoes & loPartialKey ? ComecaSemCaixa(bytes, procurado) : CompararSemCaixa(bytes, procurado) == 0))
                return false;
        }
        return true;
    };
    for (size_t i = 0, total = Visiveis(); i < total; ++i)
        if (igual(LinhaEm(i)))
            return GotoBookmark(LinhaEm(i));
    return false;
}

Variant TnClientDataSet::Lookup(const QString &nomes, const Variant &valores, const QString &resultados)
{
    // The search moves nothing that anybody sees.
    TnClientDataSet copia;
    copia.CloneCursor(*this);
    if (!copia.Locate(nomes, valores))
        return {};
    VariantList lista;
    for (const TField *campo : copia.ListaDeCampos(resultados))
        lista.push_back(campo->AsVariant());
    return lista.size() == 1 ? lista.front() : Variant(lista);
}

void TnClientDataSet::SetRange(const VariantList &inicio, const VariantList &fim)
{
    Exigir(Active(), "O conjunto de dados está fechado.");
    Exigir(!indice->Ordem.Partes.empty(), "A faixa precisa de uma ordem.");
    CheckBrowseMode();
    const auto lista = CamposDaOrdem();
    faixaInicio = Chave(lista, inicio);
    faixaFim = Chave(lista, fim);
    comFaixa = true;
    RefazerVisao();
    First();
    Avisar(&TnObservadorDados::DadosMudaram);
}

void TnClientDataSet::CancelRange()
{
    if (!comFaixa)
        return;
    CheckBrowseMode();
    comFaixa = false;
    RefazerVisao();
    if (SemLinha())
        First();
    Avisar(&TnObservadorDados::DadosMudaram);
}

void TnClientDataSet::SetFilter(const QString &condicao)
{
    textoFiltro = condicao;
    if (filtrado)
        SetFiltered(true);
}

void TnClientDataSet::SetFiltered(bool ligado)
{
    if (!ligado && !filtrado)
        return;
    if (Active()) {
        CheckBrowseMode();
        if (ligado && !FiltroParcial)
            FetchAll();
        auto novo = ligado && !textoFiltro.trimmed().isEmpty() ? std::make_unique<TnFiltro>(*this, textoFiltro) : nullptr;
        filtro = std::move(novo);
    }
    filtrado = ligado;
    if (!Active())
        return;
    AjustarPosicao();
    const uint32_t antes = linha;
    RefazerVisao();
    if (antes == TnTabelaMem::Nenhuma || PosicaoDe(antes) == SIZE_MAX)
        First();
    Avisar(&TnObservadorDados::DadosMudaram);
}

Variant TnClientDataSet::Agregar(const QString &expressao)
{
    FetchAll();
    const qsizetype abre = expressao.indexOf(u'('), fecha = expressao.lastIndexOf(u')');
    const QString funcao = expressao.left(std::max<qsizetype>(abre, 0)).trimmed().toUpper();
    if (abre < 0 || fecha < abre || !QStringList{"SUM", "COUNT", "MIN", "MAX", "AVG"}.contains(funcao))
        throw Exception(QString("O total \"%1\" não pode ser lido.").arg(expressao));
    const QString nome = expressao.mid(abre + 1, fecha - abre - 1).trimmed();
    const size_t total = Visiveis();
    if (funcao == "COUNT" && nome == "*")
        return total;
    const TField &campo = FieldByName(nome);
    const TnColunaMem &coluna = Coluna(campo);
    // Decimals are added as whole numbers, so that a balance that should be 0 is 0.
    const bool exato = coluna.Tipo() <= ftFMTBcd;
    int64_t contados = 0, somaExata = 0;
    double soma = 0;
    Variant extremo;
    for (size_t i = 0; i < total; ++i) {
        const uint32_t outra = LinhaEm(i);
        if (campo.Calculado)
            ValorDaLinha(outra, campo);
        if (coluna.Nula(outra))
            continue;
        ++contados;
        if (funcao == "SUM" || funcao == "AVG") {
            if (exato)
                somaExata += coluna.Numero(outra);
            else
                soma += coluna.Valor(outra).AsFloat();
        } else if (funcao != "COUNT") {
            const Variant atual = coluna.Valor(outra);
            if (extremo.IsNull() || (CompareVariant(atual, extremo) < 0) == (funcao == "MIN"))
                extremo = atual;
        }
    }
    if (funcao == "COUNT")
        return contados;
    if (funcao == "MIN" || funcao == "MAX")
        return extremo;
    if (contados == 0)
        return {};
    TnCelula celula;
    celula.Nula = false;
    celula.Numero = somaExata;
    if (exato)
        soma = coluna.ParaVariant(celula).AsFloat();
    return funcao == "AVG" ? soma / double(contados) : soma;
}

// ---- several cursors

void TnClientDataSet::CloneCursor(TnClientDataSet &origem)
{
    Close();
    origem.FetchAll();
    dados->Desregistrar(this);
    dados = origem.dados;
    dados->Registrar(this);
    porNome.clear();
    campos.clear();
    for (const auto &campo : origem.campos) {
        campos.push_back(std::make_unique<TField>(*this, campo->FieldName, campo->DataType, campo->Size, campo->DecimalCount));
        TField &copia = *campos.back();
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
    CloneCursor(origem);
    auto proprios = std::make_shared<TnDados>();
    for (const TnColunaMem &coluna : dados->Colunas)
        proprios->Colunas.emplace_back(coluna.Tipo(), coluna.Escala());
    const TnClientDataSet &lida = soVisiveis ? origem : *this;
    for (size_t i = 0; i < lida.Visiveis(); ++i) {
        const uint32_t antiga = lida.LinhaEm(i), nova = proprios->CarregarLinha();
        for (size_t coluna = 0; coluna < dados->Colunas.size(); ++coluna)
            if (!dados->Colunas[coluna].Nula(antiga))
                proprios->Colunas[coluna].Gravar(nova, dados->Colunas[coluna].Celula(antiga));
    }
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
    mestre = nullptr;
    if (!novo) {
        CancelRange();
        return;
    }
    camposMestre = novo->ListaDeCampos(nomesMestre);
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
    SetRange(valores);
}

// ---- log of changes

void TnClientDataSet::TnDados::Anotar(uint32_t linha, TnUpdateKind tipo, std::vector<std::pair<int, TnCelula>> antes)
{
    if (linha >= Ultima.size())
        Ultima.resize(linha + 1);
    Diario.push_back({linha, tipo, Ultima[linha], std::move(antes)});
    Ultima[linha] = uint32_t(Diario.size());
}

void TnClientDataSet::TnDados::Renumerar()
{
    Ultima.clear();
    for (uint32_t i = 0; i < Diario.size(); ++i) {
        TnAlteracao &alteracao = Diario[i];
        if (alteracao.Linha >= Ultima.size())
            Ultima.resize(alteracao.Linha + 1);
        alteracao.Anterior = std::exchange(Ultima[alteracao.Linha], i + 1);
    }
}

TnCelula TnClientDataSet::Original(uint32_t outra, int coluna) const
{
    TnCelula celula = dados->Colunas[size_t(coluna)].Celula(outra);
    for (uint32_t i = outra < dados->Ultima.size() ? dados->Ultima[outra] : 0; i; i = dados->Diario[i - 1].Anterior)
        for (const auto &[alterada, antes] : dados->Diario[i - 1].Antes)
            if (alterada == coluna)
                celula = antes;
    return celula;
}

std::vector<TnClientDataSet::TnPendente> TnClientDataSet::Pendentes() const
{
    std::vector<TnPendente> lista;
    for (const TnAlteracao &primeira : dados->Diario) {
        if (primeira.Anterior)
            continue;
        const bool nova = primeira.Tipo == ukInsert, viva = dados->Viva(primeira.Linha);
        if (nova && !viva)
            continue; // came and went
        lista.push_back({primeira.Linha, nova ? ukInsert : viva ? ukModify : ukDelete});
    }
    return lista;
}

int TnClientDataSet::ChangeCount() const { return int(Pendentes().size()); }

bool TnClientDataSet::LinhaAlterada() const { return !SemLinha() && linha < dados->Ultima.size() && dados->Ultima[linha]; }

TnUpdateKind TnClientDataSet::UpdateKind() const
{
    if (!LinhaAlterada())
        return ukModify;
    uint32_t i = dados->Ultima[linha];
    while (dados->Diario[i - 1].Anterior)
        i = dados->Diario[i - 1].Anterior;
    return dados->Diario[i - 1].Tipo;
}

void TnClientDataSet::MergeChangeLog()
{
    CheckBrowseMode();
    dados->Diario.clear();
    dados->Ultima.clear();
}

void TnClientDataSet::Desfazer(const TnAlteracao &alteracao)
{
    switch (alteracao.Tipo) {
    case ukInsert: dados->Excluir(alteracao.Linha); break;
    case ukModify: dados->Alterar(alteracao.Linha, alteracao.Antes); break;
    case ukDelete: dados->Restaurar(alteracao.Linha); break;
    }
}

void TnClientDataSet::DesfazerUltima()
{
    const TnAlteracao ultima = std::move(dados->Diario.back());
    dados->Diario.pop_back();
    dados->Ultima[ultima.Linha] = ultima.Anterior;
    Desfazer(ultima);
}

size_t TnClientDataSet::SavePoint() const { return dados->Diario.size(); }

void TnClientDataSet::SetSavePoint(size_t ponto)
{
    if (Editando())
        Cancel();
    while (dados->Diario.size() > ponto)
        DesfazerUltima();
    if (SemLinha())
        Reposicionar(0);
    Sincronizar();
    Avisar(&TnObservadorDados::DadosMudaram);
}

void TnClientDataSet::CancelUpdates() { SetSavePoint(0); }

void TnClientDataSet::RevertRecord()
{
    if (Editando())
        Cancel();
    if (!LinhaAlterada())
        return;
    const uint32_t alterada = linha;
    for (size_t i = dados->Diario.size(); i-- > 0;)
        if (dados->Diario[i].Linha == alterada)
            Desfazer(dados->Diario[i]);
    std::erase_if(dados->Diario, [&](const TnAlteracao &a) { return a.Linha == alterada; });
    dados->Renumerar();
    Avisar(&TnObservadorDados::DadosMudaram);
}
