#include "nZovContasAgrupadas.h"
#include "nUtilDB.h"
#include "nZovManutencao.h"

namespace nZovManutencao {
namespace {

constexpr const char *DaEmpresa = "CODIGOEMPRESA = :EMPRESA";

/// Standard chart, and the last account that it keeps for itself.
std::pair<int64_t, int64_t> PlanoPadrao(int64_t empresa)
{
    const Variant lido = PegarValorCampo("CFGEMPRESACTB C join CFGPLANOPADRAO P on P.CODIGOPADRAO = C.CODIGOPADRAO",
                                         "P.CODIGOPADRAO, P.CONTAFINAL", QString("C.") + DaEmpresa, {empresa});
    return {lido[0].AsInteger(), lido[1].AsInteger()};
}

}

TnContasAgrupadas::TnPlano::TnPlano(const TnGrafoTabelas &grafo, int64_t empresa) : DeTodos(ContasComOutroUso(grafo, empresa))
{
    Grupo = PegarValorCampo("CFGEMPRESAGEM G join CFGPLANOESPEC P on P.CODIGOEMPRESA = G.CODIGOEMPRESA", "P.CODIGOGRUPESSOA",
                            "G.USAGRUPESSOAPADRAO = '1' and G.CODIGOEMPRESA = :EMPRESA", {empresa})
                .AsInteger();
    const Variant faixas =
        PegarValorCampo("GRUPESSOA", "INTCONTACLIINI, INTCONTACLIFIM, INTCONTAFORINI, INTCONTAFORFIM", "CODIGOGRUPESSOA = :GRUPO", {Grupo});
    for (const size_t i : {0, 2})
        if (faixas[i].AsInteger() > 0)
            Faixas[faixas[i].AsInteger()] = faixas[i + 1].AsInteger();
    const auto contar = [this](int64_t conta) {
        if (ForaDasFaixas(conta) == conta)
            Ultima = std::max(Ultima, conta);
    };

    DasPessoas = GruposDasPessoas(empresa);
    ParaCadaLinha(QString("select CONTACTB, DESCRCONTA, CLASSIFCONTA, TIPOCONTA from PLANOESPEC where ") + DaEmpresa + " order by 1",
                  {empresa}, [&](TnSQLPreparado &lida) {
                      const int64_t conta = lida.Valor(0).AsInteger();
                      contar(conta);
                      NoPlano[conta] = Ler(lida.Valor(1).AsString(), lida.Valor(2).AsString(), lida.Valor(3).AsInteger());
                      if (NoPlano[conta].Sintetica)
                          Sinteticas.try_emplace(NoPlano[conta].Classificacao, conta);
                  });
    ParaCadaLinha(Grupo ? "select CODIGOPESSOA, CONTACTBCLI, CONTACTBFOR from GRUPESSOACONTACTB where CODIGOGRUPESSOA = :GRUPO"
                        : QString("select CODIGOPESSOA, CONTACTBCLI, CONTACTBFOR from PESSOACONTACTB where ") + DaEmpresa,
                  {Grupo ? Grupo : empresa}, [&](TnSQLPreparado &pessoa) {
                      for (const bool cliente : {true, false})
                          if (const int64_t conta = pessoa.Valor(cliente ? 1 : 2).AsInteger(); conta > 0) {
                              contar(conta);
                              if (!DeTodos.contains(conta))
                                  Donos[conta].insert(pessoa.Valor(0).AsInteger());
                              Contas[{pessoa.Valor(0).AsInteger(), cliente}] = conta;
                          }
                  });
}

auto TnContasAgrupadas::TnPlano::Ler(const QString &nome, const QString &classificacao, int64_t tipo) const -> TnConta
{
    const bool sintetica = tipo == 1;
    return {nome.trimmed(), classificacao, sintetica, !sintetica && NosGrupos(classificacao, DasPessoas)};
}

int64_t TnContasAgrupadas::TnPlano::Conta(int64_t pessoa, bool cliente) const
{
    const auto achada = Contas.find({pessoa, cliente});
    return achada == Contas.end() ? 0 : achada->second;
}

int64_t TnContasAgrupadas::TnPlano::ForaDasFaixas(int64_t conta) const
{
    const auto faixa = Faixas.upper_bound(conta);
    return faixa != Faixas.begin() && std::prev(faixa)->second >= conta ? std::prev(faixa)->second + 1 : conta;
}

TnContasAgrupadas::TnContasAgrupadas(const TnGrafoTabelas &grafo, int64_t codigoOrigem, int64_t codigoDestino)
    : empresa(codigoDestino), origem(grafo, codigoOrigem), destino(grafo, codigoDestino)
{
    const auto daqui = PlanoPadrao(codigoOrigem), de = PlanoPadrao(codigoDestino);
    if (daqui.first == de.first)
        doMesmoPadrao = de.second;
    proxima = std::max({origem.Ultima, destino.Ultima, de.second});
}

/// The account that all who have this one share at the destination; 0 if there is none.
int64_t TnContasAgrupadas::DaPessoa(int64_t conta) const
{
    const auto donos = origem.Donos.find(conta);
    if (donos == origem.Donos.end())
        return 0;
    std::set<int64_t> contas;
    for (const int64_t pessoa : donos->second) {
        int64_t sua = 0;
        for (const bool cliente : {true, false})
            if (sua == 0 && origem.Conta(pessoa, cliente) == conta)
                sua = destino.Conta(pessoa, cliente);
        contas.insert(sua);
    }
    return contas.size() == 1 && !destino.DeTodos.contains(*contas.begin()) ? *contas.begin() : 0;
}

/// The destination's account with this code isn't somebody else's.
bool TnContasAgrupadas::EhAMesma(int64_t conta, const TnPlano::TnConta &minha) const
{
    const auto donos = [conta](const TnPlano &plano) {
        const auto achados = plano.Donos.find(conta);
        return achados == plano.Donos.end() ? std::set<int64_t>() : achados->second;
    };
    const auto daqui = donos(origem), de = donos(destino);
    const auto outra = destino.NoPlano.find(conta);
    if (outra == destino.NoPlano.end())
        return daqui == de || de.empty();
    const TnPlano::TnConta &dela = outra->second;
    if (minha.Sintetica || dela.Sintetica) // nothing is posted to a title, and that of another group sums up something else
        return false;
    const bool mesmoNome = minha.Nome == dela.Nome || MesmoNome(minha.Nome, dela.Nome);
    if (daqui == de) // where nobody is entered as the owner of a customer's account, its name tells whose it is
        return !daqui.empty() || !(minha.DePessoa || dela.DePessoa) || conta <= doMesmoPadrao || mesmoNome;
    if (daqui.size() == 1 && de.size() == 1)
        return false;
    // Several persons may share an account such as "Clientes diversos".
    const bool comuns =
        daqui.size() > 1 && de.size() > 1 && std::ranges::any_of(daqui, [&de](int64_t pessoa) { return de.contains(pessoa); });
    return comuns || conta <= doMesmoPadrao || mesmoNome;
}

int64_t TnContasAgrupadas::NovaConta(const TnClientDataSet &linha)
{
    const int64_t conta = linha["CONTACTB"].AsInteger();
    const TnPlano::TnConta minha =
        origem.Ler(linha["DESCRCONTA"].AsString(), linha["CLASSIFCONTA"].AsString(), linha["TIPOCONTA"].AsInteger());
    int64_t &nova = novas[conta];
    if (minha.Sintetica) // two titles of one group would each show its whole total
        if (const auto titulo = destino.Sinteticas.find(minha.Classificacao); titulo != destino.Sinteticas.end())
            return nova = titulo->second;
    if (nova = DaPessoa(conta); nova != 0 && (destino.NoPlano.contains(nova) || usadas.insert(nova).second))
        return nova;
    const auto outra = destino.NoPlano.find(conta);
    const bool tem = outra != destino.NoPlano.end();
    if (EhAMesma(conta, minha) && (tem || usadas.insert(conta).second)) {
        if (tem && !origem.Donos.contains(conta) && conta > doMesmoPadrao && minha.Nome != outra->second.Nome
            && !MesmoNome(minha.Nome, outra->second.Nome))
            comOutroNome << QString("%1 %2 » %3").arg(conta).arg(minha.Nome, outra->second.Nome);
        return nova = conta;
    }
    for (int64_t vista = proxima++; vista != proxima;)
        proxima = destino.ForaDasFaixas(origem.ForaDasFaixas(vista = proxima));
    renumeradas << QString("%1 » %2").arg(conta).arg(proxima);
    return nova = proxima;
}

void TnContasAgrupadas::CompletarDoGrupo() const
{
    if (origem.Grupo == 0 || destino.Grupo != 0)
        return;
    for (const auto &[quem, conta] : origem.Contas) {
        const auto &[pessoa, cliente] = quem;
        const auto nova = novas.find(conta);
        if (nova == novas.end() || destino.Conta(pessoa, cliente) != 0)
            continue;
        const char *coluna = cliente ? "CONTACTBCLI" : "CONTACTBFOR";
        if (UpDateValorCampo("PESSOACONTACTB", coluna, nova->second, QString(DaEmpresa) + " and CODIGOPESSOA = :PESSOA", {empresa, pessoa})
            == 0)
            InsertRegistro("PESSOACONTACTB", QString("CODIGOEMPRESA, CODIGOPESSOA, ") + coluna, {empresa, pessoa, nova->second});
    }
}

void TnContasAgrupadas::CompletarPessoa(const TnClientDataSet &linha) const
{
    const int64_t pessoa = linha["CODIGOPESSOA"].AsInteger();
    for (const bool cliente : {true, false})
        if (const auto nova = novas.find(origem.Conta(pessoa, cliente)); nova != novas.end() && destino.Conta(pessoa, cliente) == 0)
            UpDateValorCampo("PESSOACONTACTB", cliente ? "CONTACTBCLI" : "CONTACTBFOR", nova->second,
                             QString(DaEmpresa) + " and CODIGOPESSOA = :PESSOA", {empresa, pessoa});
}

}
