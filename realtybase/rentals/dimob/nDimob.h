#pragma once
#include "nExcecoes.h"
#include "nLocEntidadeRecibo.h"
#include <array>
#include <deque>
#include <map>

class QWidget;
class TnClientDataSet;
class TnFraProgresso;

/// DIMOB, the yearly federal declaration of an office's rents and sales, and the owners' income statements. Only reads.
namespace nDimob {

class EValidacaoDadosDimob : public Exception {
public:
    using Exception::Exception;
};

struct TEndereco {
    QString EnderecoCompleto, UF, CEP, Municipio;
    int64_t CodigoMunicipio = 0; ///< of the federal revenue
};
struct TPessoa {
    int64_t Codigo = 0;
    QString Nome, InscFederal;
    TEndereco Endereco;
};
struct TDadosIniciais {
    TPessoa Locadora, RespLocadora;
};
struct TImovel {
    TEndereco Endereco;
    QString TipoImovel; ///< "U" urban, "R" rural
};
struct TDadosContrato {
    TPessoa Proprietario, Inquilino;
    int64_t NumeroContrato = 0, SequenciaLocacao = 0;
    TDateTime DataContrato;
    int64_t CodigoImovel = 0;
    TImovel Imovel;
};

enum TMeses : uint8_t { mJan, mFev, mMar, mAbr, mMai, mJun, mJul, mAgo, mSet, mOut, mNov, mDez };

struct TRendimento {
    int64_t CodigoProprietario = 0;
    TPessoa Inquilino; ///< in income statements only
    double RendBruto = 0, ValorComisao = 0, ImpostoRetido = 0;
};

/// The year of one owner in one contract.
struct TFichaRendimento {
    TDadosContrato DadosContrato;
    std::array<TRendimento, 12> Rendimentos;

    TRendimento &getRentimento(TMeses mes) { return Rendimentos[mes]; }
};

/// One property of an intermediated sale, from one seller to one buyer.
struct TDadosVendaInterm {
    QString InscFederalDecl;
    int64_t SequencialVenda = 0, CodigoVenda = 0;
    TDateTime DataVenda;
    QString NumeroContrato;
    int64_t CodVendedor = 0;
    QString NomeVendedor, CPFCNPJVendedor;
    int64_t CodComprador = 0;
    QString NomeComprador, CPFCNPJComprador;
    double ValorVenda = 0, ValorComissao = 0;
    QString TipoImovel;
    TEndereco Endereco;
};

/// One unit that the office sold as developer, to one buyer.
struct TDadosVendaIncorp {
    double ValorRecebido = 0, ValorVenda = 0;
    TDateTime DataVenda;
    int64_t CodigoVenda = 0, SequencialVenda = 0;
    QString NumeroContrato, TipoImovel, NomeComprador, InscFedComprador, InscFedEmpresa;
    TEndereco Endereco;
};

/// Sheets with a cursor for the writer of the file. References hold while others are added.
template <class T> class TFichas : public std::deque<T> {
public:
    T &Add(T ficha) { return this->emplace_back(std::move(ficha)); }
    void Clear() { *this = {}; }
    void Delete(int posicao) { this->erase(this->begin() + posicao); }
    T &GetItem(int posicao) { return this->at(size_t(posicao)); }
    void SetItem(int posicao, T ficha) { GetItem(posicao) = std::move(ficha); }
    int GetCountItems() const { return int(this->size()); }
    template <class Antes> void SortList(Antes antes) { std::stable_sort(this->begin(), this->end(), antes); }

    T &Current() { return GetItem(cursor); }
    /// False on the last one.
    bool Next() { return cursor + 1 < GetCountItems() && ++cursor; }
    void Rewind() { cursor = 0; }

private:
    int cursor = 0;
};
using TFichasRendimentos = TFichas<TFichaRendimento>;
using TFichasVendasInterm = TFichas<TDadosVendaInterm>;
using TFichasVendasIncorp = TFichas<TDadosVendaIncorp>;

/// What a receipt means for each of its owners. They share rent and commission as they share the transfer.
class TReciboDimob {
public:
    explicit TReciboDimob(nLocEntidadeRecibo::TRecibo &recibo) : Recibo(recibo) {}

    nLocEntidadeRecibo::TRecibo &Recibo;
    std::vector<TRendimento> Rendimentos;

    void CalcularRendimentos();
    void CalcularRendimentosInforme() { CalcularRendimentos(); }
    const TRendimento *PegarRendimentos(int64_t proprietario) const;
    /// When the first owner was paid; none when nobody was.
    TDateTime GetDataDeclaracao() const;
    int PegarMesDeclaracao() const { return MonthOf(GetDataDeclaracao()); }

    double GetValorRendimentoAluguel(int64_t proprietario) const;
    double GetValorRendComissao(int64_t proprietario) const;
    double GetValorRendIRRF(int64_t proprietario) const;
    double GetTotalEventosAluguel() const;
    double GetTotalEventosComissao() const;
    double GetTotalEventosIRRF() const;
    double GetValorBonificacaoEvento() const;
    /// Less the tenant's bonus.
    double GetValorRendimentoAluguelInforme(int64_t proprietario) const;
    /// With what the office kept of the charges for late payment.
    double GetValorRendComissaoInforme(int64_t proprietario) const;
};

/// Set office, year and what to collect; run Executar or ExecutarInforme; read the sheets.
class TnDimob {
public:
    int64_t CodigoEscrit = 0;
    int AnoCalendario = 0;
    bool GerarLocacao = false, GerarVendaIntermediacao = false, GerarVendaIncorporacao = false;
    QString CodigoImovel;       ///< inclusion list, for the rentals
    QString CodigoProprietario; ///< one owner, for the rentals
    bool EhInforme = false;
    TnFraProgresso *Progresso = nullptr;
    QWidget *ControlPrincipal = nullptr; ///< the caller's own

    TDadosIniciais DadosIniciais;
    TFichasRendimentos ListaRendimentos;
    TFichasVendasInterm ListaVendaInterm;
    TFichasVendasIncorp ListaVendaIncorp;
    nLocEntidadeRecibo::TListaRecibos Recibos; ///< while a run lasts
    QStringList RecibosEmParte;                ///< codes of those that count whole, though the tenant has paid only a part so far

    // Both answer whether there is any sheet, and raise EValidacaoDadosDimob for an office that can't declare.
    bool Executar() { return Rodar(false); }
    bool ExecutarInforme() { return Rodar(true); }

    /// Only letters and digits, with one blank between words.
    static QString AjustarTexto(const QString &texto);
    static TPessoa DadosInquilino(int64_t codigoPessoa);
    static std::map<int64_t, TPessoa> DadosInquilinos(const std::vector<int64_t> &codigos);
    /// Not 0: income statements go by the day on which the owner was paid, not the tenant's.
    static int64_t BuscaCFGInforme(int64_t codigoEscrit);

    // ---- the steps of a run
    void CarregarDados();
    void CarregarVendasInterm();
    void CarregarVendasIncorp();
    void CarregarRecibos();
    void CarregarRecibosInforme();
    /// Answers whether it has lines of both a tenant and an owner.
    bool CarregarEventosNoRecibo(nLocEntidadeRecibo::TRecibo &recibo) const;
    bool ExistemBaixasDeRecibo(const nLocEntidadeRecibo::TRecibo &recibo) const;
    void Gerar();
    void GerarInforme();
    /// The sheet of the receipt's contract and this owner, made when it is missing.
    TFichaRendimento &PegarFichaLocacaoCorreta(const TReciboDimob &recibo, int64_t proprietario);
    TFichaRendimento &PegarFichaLocacaoInforme(const TReciboDimob &recibo, int64_t proprietario);

private:
    bool Rodar(bool informe);
    void CarregarDeclarante();
    void LerRecibos(bool inquilinoDeOutroAno = false);
    std::vector<int64_t> PegarRecibosPagos() const;
    void CriarRecibos(const std::vector<int64_t> &codigos);
    std::map<int64_t, std::shared_ptr<nLocEntidadeContrato::TContrato>> LerContratos(const std::vector<int64_t> &codigos) const;
    std::map<int64_t, TImovel> LerImoveis(const std::vector<int64_t> &codigos) const;
    void CarregarEventos(const std::vector<nLocEntidadeRecibo::TRecibo *> &recibos) const;
    void CarregarTitulos(bool inquilinoDeOutroAno);
    void AcharRecibosEmParte();
    bool EntraNoInforme(const nLocEntidadeRecibo::TRecibo &recibo, bool peloRepasse) const;
    void ParaCadaRendimento(const std::function<void(const TReciboDimob &, const TRendimento &)> &acao);
    void Comecar(int passos, const QString &texto) const;
    void Avancar() const;

    std::shared_ptr<nLocObjValorImovel::TEmpresaConfiguracao> eventos;
    std::map<std::pair<int64_t, int64_t>, size_t> fichas; ///< by contract and owner
};

}
