#include "nClientDataSet.h"
#include "nCripto.h"
#include "nDMConexao.h"
#include "nExcecoes.h"
#include "nFiltro.h"
#include "nLeitorSQL.h"
#include "nPosicaoLida.h"
#include <QRegularExpression>
#include <QScopeGuard>
#include <QScopedValueRollback>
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
    return dataSet.Ler(coluna, celula);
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
    versaoFaixa = versaoPosicao = UINT64_MAX;
    calculoValido = false; // the next rows take the same numbers
    buscas.clear();
    dados->Esquecer();
    dados->Remotos.clear();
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
    PlanejarRemotos();
}

void TnClientDataSet::PlanejarRemotos()
{
    dados->ColunasRemotas.clear();
    for (const auto &campo : campos) {
        // Of a table that is named twice, the key may be that of another row.
        if (campo->DataType != ftBlob || campo->Tabela.isEmpty()
            || CommandText.count(QRegularExpression("\\b" + QRegularExpression::escape(campo->Tabela) + "\\b(?!\\.)",
                                                    QRegularExpression::CaseInsensitiveOption))
                != 1)
            continue;
        const QStringList nomes = Conexao->PegarChavePrimaria(campo->Tabela);
        TnDados::TnColunaRemota remota{
            QString("select \"%1\" from \"%2\" where \"%3\" = ?").arg(campo->Origem, campo->Tabela, nomes.join("\" = ? and \""))};
        for (const QString &nome : nomes)
            if (const auto parte =
                    std::ranges::find_if(campos, [&](const auto &c) { return c->Tabela == campo->Tabela && c->Origem == nome; });
                parte != campos.end())
                remota.Chave.push_back((*parte)->coluna);
        if (!nomes.isEmpty() && qsizetype(remota.Chave.size()) == nomes.size())
            dados->ColunasRemotas[campo->coluna] = std::move(remota);
    }
}

Variant TnClientDataSet::Ler(int coluna, const TnCelula &celula) const
{
    if (celula.Nula || !celula.Texto.Remoto())
        return dados->Colunas[size_t(coluna)].ParaVariant(celula);
    TnSQLPreparado leitura = Conexao->Preparar(dados->ColunasRemotas.at(coluna).Comando);
    leitura.Params(dados->Remotos.at(size_t(celula.Texto.Identificacao())).Chave).Abrir();
    return leitura.Buscar() ? leitura.Valor().AsBytes() : QByteArray();
}

std::vector<TField *> TnClientDataSet::CamposDaChave() const
{
    std::vector<TField *> chave;
    const QStringList nomes = KeyFields.isEmpty() && !campos.front()->Tabela.isEmpty() ? Conexao->PegarChavePrimaria(campos.front()->Tabela)
                                                                                       : KeyFields.split(u';', Qt::SkipEmptyParts);
    for (const QString &nome : nomes)
        if (TField *campo = FindField(nome))
            chave.push_back(campo);
    return chave;
}

void TnClientDataSet::LimparCampos()
{
    Close();
    FieldDefs.clear();
    porNome.clear();
    const auto antigos = std::exchange(campos, {});
    nomesOrdem.clear();
    RefazerMapas();
    // A grid lets go of its columns while they still exist, whether controls are disabled or not.
    for (TnObservadorDados *observador : std::vector(observadores))
        observador->DadosMudaram(*this);
    dados->Colunas.clear();
}

void TnClientDataSet::PrepararCampos()
{
    Exigir(!Active(), "O conjunto de dados já está aberto.");
    resultado = std::make_unique<TnSQLPreparado>(Conexao->Preparar(CommandText));
    CriarCampos();
    resultado.reset();
}

namespace {

/// Each long text is asked for by itself: a few rows are enough to begin with.
int Pacote(const TnClientDataSet &dados)
{
    constexpr int ComTextosLongos = 50;
    for (int i = 0; i < dados.FieldCount(); ++i)
        if (dados.Fields(i).DataType == ftMemo)
            return std::min(dados.PacketRecords, ComTextosLongos);
    return dados.PacketRecords;
}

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
            // The database would read every row to find that none fits.
            const bool soColunas = NuncaTemLinhas(CommandText);
            if (!soColunas)
                resultado->Params(Params).Abrir();
            CriarCampos();
            if (soColunas)
                resultado.reset();
            // Inside a transaction all rows come at once: its end would cut the result off.
            if (resultado)
                CarregarPacote(PacketRecords < 0 || Conexao->InTransaction() ? -1 : Pacote(*this));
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

/// Rows that were read already, by their keys.
class TnJaLidas {
public:
    std::vector<TField *> Chave;

    void Contar(const auto &valor) { ++quantas[Texto(valor)]; }
    bool Tem(const auto &valor) { return !quantas.empty() && quantas[Texto(valor)]-- > 0; }

private:
    QString Texto(const auto &valor) const
    {
        QString texto;
        for (const TField *campo : Chave)
            texto += valor(*campo).AsString() + QChar(0);
        return texto;
    }
    std::map<QString, int> quantas;
};

/// Whether a cell goes into the column as it comes.
bool MesmoFormato(const TnColunaBanco &de, const TnColunaMem &para)
{
    const auto inteiro = [](TnFieldType tipo) { return tipo >= ftSmallint && tipo <= ftLargeint; };
    return (para.Tipo() == de.Tipo && para.Escala() == de.Decimais) || (inteiro(para.Tipo()) && inteiro(de.Tipo));
}

}

bool TnClientDataSet::CarregarPacote(int limite)
{
    if (!resultado)
        return false;
    TnJaLidas presentes;
    if (!resultado->Vigente()) { // a new connection knows nothing of the result: it is read again, to its end
        presentes.Chave = CamposDaChave();
        std::erase_if(presentes.Chave, [&](const TField *campo) { return !std::ranges::count(destinos, campo->coluna); });
        resultado->Params(Params).Abrir();
        for (uint32_t outra = 0; outra < dados->Total(); ++outra)
            presentes.Contar([&](const TField &campo) { return Coluna(campo).Valor(outra); });
        limite = -1;
    }
    TnComando &comando = resultado->Comando();
    const auto &colunas = comando.Colunas();
    const auto &celulas = comando.Linha();
    std::vector<bool> direta(colunas.size()), cifrada(colunas.size());
    for (const auto &campo : campos)
        if (campo->Definicao.Criptografar)
            for (size_t i = 0; i < colunas.size(); ++i)
                cifrada[i] = cifrada[i] || destinos[i] == campo->coluna;
    for (size_t i = 0; i < colunas.size(); ++i)
        direta[i] = MesmoFormato(colunas[i], dados->Colunas[size_t(destinos[i])]);
    const auto binario = [&](size_t i) {
        const auto remota = dados->ColunasRemotas.find(destinos[i]);
        if (remota == dados->ColunasRemotas.end())
            return TnTextoCurto(comando.Valor(i).AsBytes());
        auto &remoto = dados->Remotos.emplace_back(TnDados::TnValorRemoto{celulas[i].Numero});
        for (const int parte : remota->second.Chave)
            remoto.Chave.push_back(comando.Valor(size_t(std::ranges::find(destinos, parte) - destinos.begin())));
        return TnTextoCurto::NoBanco(int64_t(dados->Remotos.size()) - 1);
    };
    int lidas = 0;
    for (; limite < 0 || lidas < limite; ++lidas) {
        if (!resultado->Buscar()) {
            resultado.reset();
            break;
        }
        if (presentes.Tem(
                [&](const TField &campo) { return comando.Valor(size_t(std::ranges::find(destinos, campo.coluna) - destinos.begin())); }))
            continue;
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
                destino.GravarTexto(nova, binario(i));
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
    const bool vieram = CarregarPacote(Pacote(*this));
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
    const std::vector<TField *> chave = CamposDaChave();
    VariantList valores;
    for (const TField *campo : chave)
        valores.push_back(campo->AsVariant());
    const int numero = RecNo();

    // The rows are read before the old ones go: after a failed refresh everything is still there.
    auto novo = std::make_unique<TnSQLPreparado>(Conexao->Preparar(CommandText));
    const bool soColunas = NuncaTemLinhas(CommandText);
    if (!soColunas)
        novo->Params(Params).Abrir();
    const bool eraFiltrado = filtrado;
    const auto inicio = faixaInicio, fim = faixaFim;
    const bool tinhaFaixa = comFaixa;
    Desligar();
    resultado = std::move(novo);
    CriarCampos();
    if (soColunas)
        resultado.reset();
    else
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
    AjustarFaixa();
    return faixaAte - faixaDe;
}

uint32_t TnClientDataSet::LinhaEm(size_t numero) const { return Lista()[faixaDe + numero]; }

void TnClientDataSet::AjustarFaixa() const
{
    if (versaoFaixa == VersaoLista())
        return;
    versaoFaixa = VersaoLista();
    faixaDe = comFaixa ? dados->Posicao(indice->Ordem, Lista(), faixaInicio, false) : 0;
    faixaAte = comFaixa ? std::max(faixaDe, dados->Posicao(indice->Ordem, Lista(), faixaFim, true)) : Lista().size();
}

size_t TnClientDataSet::PosicaoDe(uint32_t outra) const
{
    AjustarFaixa();
    const size_t numero = dados->Posicao(indice->Ordem, Lista(), outra);
    return numero < faixaDe || numero >= faixaAte || Lista()[numero] != outra ? SIZE_MAX : numero - faixaDe;
}

void TnClientDataSet::AjustarPosicao() const
{
    if (versaoPosicao == VersaoLista())
        return;
    versaoPosicao = VersaoLista();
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
        return campo.DataType == ftBlob ? Ler(campo.coluna, Coluna(campo).Celula(outra)) : Coluna(campo).Valor(outra);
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
    comVisao = false;
    if (!filtrado || !(filtro || OnFilterRecord))
        return;
    AjustarFaixa();
    std::vector<uint32_t> passam;
    for (size_t i = faixaDe, ate = faixaAte; i < ate; ++i)
        if (const uint32_t outra = indice->Linhas[i]; PassaNoFiltro(outra))
            passam.push_back(outra);
    visao.Atribuir(passam);
    comVisao = true;
    visaoInteira = !comFaixa;
    versaoFaixa = versaoPosicao = UINT64_MAX;
    ++versaoVisao;
}

void TnClientDataSet::MudarFaixa()
{
    // A handler may answer otherwise from one range to the next; a written condition doesn't.
    if (comVisao && visaoInteira && !OnFilterRecord && !temCalculados)
        versaoFaixa = versaoPosicao = UINT64_MAX;
    else
        RefazerVisao();
}

void TnClientDataSet::IncluirNaVisao(uint32_t primeira)
{
    if (!comVisao || !indice->Ordem.Partes.empty()) {
        RefazerVisao();
        return;
    }
    for (uint32_t nova = primeira; nova < dados->Total(); ++nova)
        if (PassaNoFiltro(nova))
            visao.Inserir(visao.size(), nova);
    ++versaoVisao;
    if (SemLinha() && !Editando() && !visao.empty())
        First(); // the filter had let nothing through so far
}

void TnClientDataSet::AntesDeMudar(uint32_t outra, const std::vector<std::pair<int, TnCelula>> *valores)
{
    if (!Active())
        return;
    ordemMuda = !valores || std::ranges::any_of(*valores, [&](const auto &valor) { return indice->Ordem.Usa(valor.first); });
    if (comVisao) {
        visaoAntes = dados->Posicao(indice->Ordem, visao, outra);
        if (visaoAntes == visao.size() || visao[visaoAntes] != outra)
            visaoAntes = SIZE_MAX;
    }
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
        const bool estava = visaoAntes != SIZE_MAX, esta = dados->Viva(outra) && (visaoInteira || NaFaixa(outra)) && PassaNoFiltro(outra);
        if (estava != esta || (esta && ordemMuda)) {
            if (estava)
                visao.Remover(visaoAntes);
            if (esta)
                visao.Inserir(dados->Posicao(indice->Ordem, visao, outra), outra);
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
    visao = {};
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

namespace {

thread_local std::pair<const TnClientDataSet *, int> lidaAgora;

}

int PosicaoLida(const TnClientDataSet &dados) { return lidaAgora.first == &dados ? lidaAgora.second : -1; }

void TnClientDataSet::NaPosicao(int numero, const std::function<void()> &leitura)
{
    if (numero < 0 || size_t(numero) >= Visiveis())
        return;
    const QScopedValueRollback marca(lidaAgora, {this, numero});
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
    if (!modificado) // also a new row that a handler of the post has begun: the caller is about to move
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
    // What waits in the database is fetched before its row gets another key.
    for (const auto &[coluna, remota] : dados->ColunasRemotas)
        if (TnColunaMem &binaria = dados->Colunas[size_t(coluna)]; !binaria.Nula(alterada) && binaria.Texto(alterada).Remoto()
            && std::ranges::any_of(valores,
                                   [&, &chave = remota.Chave](const auto &valor) { return std::ranges::count(chave, valor.first); }))
            binaria.GravarTexto(alterada, TnTextoCurto(Ler(coluna, binaria.Celula(alterada)).AsBytes()));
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
    resultado.reset();
    dados->Esquecer();
    dados->Remotos.clear();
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
    if (SemLinha()) // it came from an empty range
        Reposicionar(0);
    if (mestre)
        SeguirMestre();
    Avisar(&TnObservadorDados::DadosMudaram);
}

bool TnClientDataSet::FindKey(const VariantList &valores)
{
    Exigir(!indice->Ordem.Partes.empty(), "A pesquisa pela chave precisa de uma ordem.");
    CheckBrowseMode();
    const auto chave = Chave(CamposDaOrdem(), valores);
    AjustarFaixa();
    const size_t numero = std::max(faixaDe, dados->Posicao(indice->Ordem, Lista(), chave, false));
    return numero < faixaAte && dados->Comparar(indice->Ordem, Lista()[numero], chave) == 0 && GotoBookmark(Lista()[numero]);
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

const TnIndice *TnClientDataSet::IndiceDeBusca(const QString &nome, const TnOrdem &ordem)
{
    if (resultado || dados->Total() <= 50)
        return nullptr;
    const auto [item, primeira] = buscas.try_emplace(nome);
    if (!primeira && !item->second)
        item->second = dados->Indice(ordem);
    return item->second.get();
}

bool TnClientDataSet::Achar(const QString &nomes, const std::vector<TField *> &lista, const std::vector<TnCelula> &chave, int opcoes)
{
    if (opcoes == loExato || opcoes == loCaseInsensitive) {
        TnOrdem ordem;
        for (const TField *campo : lista)
            ordem.Partes.push_back({campo->coluna, false, opcoes == loCaseInsensitive});
        const auto &atual = indice->Ordem.Partes;
        if (!lista.empty() && atual.size() >= ordem.Partes.size() && std::equal(ordem.Partes.begin(), ordem.Partes.end(), atual.begin())) {
            AjustarFaixa();
            const size_t numero = std::max(faixaDe, dados->Posicao(indice->Ordem, Lista(), chave, false));
            return numero < faixaAte && dados->Comparar(indice->Ordem, Lista()[numero], chave) == 0 && GotoBookmark(Lista()[numero]);
        }
        // Of several equal rows the first in the visible order is meant: they stand in that order behind the key.
        ordem.Partes.insert(ordem.Partes.end(), atual.begin(), atual.end());
        const bool calculada =
            temCalculados && std::ranges::any_of(ordem.Partes, [&](const auto &p) { return campos[size_t(p.Coluna)]->Calculado; });
        if (const TnIndice *busca = calculada ? nullptr : IndiceDeBusca(nomes + QChar(opcoes) + nomesOrdem, ordem)) {
            std::vector<TnCelula> de = chave, ate = chave;
            if (comFaixa) {
                de.insert(de.end(), faixaInicio.begin(), faixaInicio.end());
                ate.insert(ate.end(), faixaFim.begin(), faixaFim.end());
            }
            const size_t fim = dados->Posicao(ordem, busca->Linhas, ate, true);
            for (size_t i = dados->Posicao(ordem, busca->Linhas, de, false); i < fim; ++i)
                if (PosicaoDe(busca->Linhas[i]) != SIZE_MAX)
                    return GotoBookmark(busca->Linhas[i]);
            return false;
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
    // Among all rows as they came, whatever the order, range and filter; nothing moves.
    FetchAll();
    const auto lista = ListaDeCampos(nomes);
    std::vector<TnCelula> chave;
    try {
        chave = Chave(lista, valores.Kind() == Variant::Lista ? valores.AsList() : VariantList{valores});
    } catch (const EConvertError &) {
        return {};
    }
    if (chave.size() != lista.size())
        throw Exception(QString("A pesquisa por \"%1\" pede um valor para cada campo.").arg(nomes));
    TnOrdem ordem;
    for (const TField *campo : lista)
        ordem.Partes.push_back({campo->coluna});
    const auto igual = [&](uint32_t outra) { return dados->Viva(outra) && dados->Comparar(ordem, outra, chave) == 0; };
    uint32_t achada = 0;
    if (const TnIndice *busca = std::ranges::any_of(lista, &TField::Calculado) ? nullptr : IndiceDeBusca(nomes, ordem)) {
        const size_t numero = dados->Posicao(ordem, busca->Linhas, chave, false);
        achada = numero < busca->Linhas.size() ? busca->Linhas[numero] : TnTabelaMem::Nenhuma;
    } else {
        while (achada < dados->Total() && !igual(achada))
            ++achada;
    }
    if (!igual(achada))
        return {};
    VariantList lidos;
    for (const TField *campo : ListaDeCampos(resultados))
        lidos.push_back(ValorDaLinha(achada, *campo));
    return lidos.size() == 1 ? lidos.front() : Variant(lidos);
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
    MudarFaixa();
    First();
    Avisar(&TnObservadorDados::DadosMudaram);
}

void TnClientDataSet::CancelRange()
{
    if (!comFaixa)
        return;
    CheckBrowseMode();
    comFaixa = false;
    MudarFaixa();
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
    const uint32_t anterior = Ultima[linha];
    Contar(linha, -1);
    Diario.push_back({linha, tipo, anterior ? Diario[anterior - 1].Nova : tipo == ukInsert, anterior, std::move(antes)});
    Ultima[linha] = uint32_t(Diario.size());
    Contar(linha, 1);
}

void TnClientDataSet::TnDados::Contar(uint32_t linha, int sinal)
{
    if (linha >= Ultima.size() || !Ultima[linha])
        return;
    Anotadas += sinal;
    if (Viva(linha) || !Diario[Ultima[linha] - 1].Nova)
        Pendentes += sinal;
}

void TnClientDataSet::TnDados::SetViva(uint32_t linha, bool viva)
{
    Contar(linha, -1);
    const auto contar = qScopeGuard([&] { Contar(linha, 1); }); // also when a filter's handler raises
    viva ? Restaurar(linha) : Excluir(linha);
}

void TnClientDataSet::TnDados::Esquecer(uint32_t linha)
{
    if (linha >= Ultima.size())
        return;
    Contar(linha, -1);
    for (uint32_t i = std::exchange(Ultima[linha], 0); i; i = Diario[i - 1].Anterior) {
        Diario[i - 1].Linha = Nenhuma;
        Diario[i - 1].Antes = {};
    }
    if (Anotadas == 0)
        Diario.clear();
}

void TnClientDataSet::TnDados::Esquecer()
{
    for (const TnAlteracao &alteracao : Diario)
        if (alteracao.Linha != Nenhuma)
            Ultima[alteracao.Linha] = 0;
    Diario.clear();
    Anotadas = Pendentes = 0;
}

TnClientDataSet::TnAlteracao TnClientDataSet::TnDados::RetirarUltima()
{
    const uint32_t linha = Diario.back().Linha;
    Contar(linha, -1);
    TnAlteracao ultima = std::move(Diario.back());
    Diario.pop_back();
    if (linha != Nenhuma)
        Ultima[linha] = ultima.Anterior;
    Contar(linha, 1);
    return ultima;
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
        if (primeira.Anterior || primeira.Linha == TnTabelaMem::Nenhuma)
            continue;
        const bool nova = primeira.Tipo == ukInsert, viva = dados->Viva(primeira.Linha);
        if (nova && !viva)
            continue; // came and went
        lista.push_back({primeira.Linha, nova ? ukInsert : viva ? ukModify : ukDelete});
    }
    return lista;
}

int TnClientDataSet::ChangeCount() const { return dados->Pendentes; }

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
    dados->Esquecer();
}

void TnClientDataSet::Desfazer(const TnAlteracao &alteracao)
{
    switch (alteracao.Tipo) {
    case ukInsert: dados->SetViva(alteracao.Linha, false); break;
    case ukModify: dados->Alterar(alteracao.Linha, alteracao.Antes); break;
    case ukDelete: dados->SetViva(alteracao.Linha, true); break;
    }
}

void TnClientDataSet::DesfazerUltima()
{
    if (const TnAlteracao ultima = dados->RetirarUltima(); ultima.Linha != TnTabelaMem::Nenhuma)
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
    for (uint32_t i = dados->Ultima[alterada]; i; i = dados->Diario[i - 1].Anterior)
        Desfazer(dados->Diario[i - 1]);
    dados->Esquecer(alterada);
    Avisar(&TnObservadorDados::DadosMudaram);
}
