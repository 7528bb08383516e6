#pragma once
#include "nVariant.h"
#include <map>
#include <memory>

/// The numbers are stored.
enum TnTipoCompromisso { etSimples = 0, etSerie = 1, etOcorrencia = 2, etRemovida = 3, etAlterada = 4 };

/// An appointment as a calendar holds it.
struct TnCompromisso {
    static constexpr int CorPadrao = 536870912; ///< other colours are blue, green and red: 255 is red

    int64_t ID = 0; ///< 0 until it is saved; an occurrence without a row of its own has that of its series
    TDateTime Start, Finish;
    QString Caption, Location;
    int State = 2, LabelColor = CorPadrao;
    std::map<QString, Variant> CustomFields; ///< further columns of its row, by their names in upper case
    QString Message;
    bool AllDay = false; ///< it ends at 23:59:59 of its last day
    Variant ResourceID;

    TnTipoCompromisso EventType = etSimples;
    QString RecurrenceInfo; ///< of a series
    int64_t ParentID = 0;   ///< the series of an occurrence
    int RecurrenceIndex = 0;

    std::shared_ptr<const TnCompromisso> Lido; ///< as it was read; copies share it, so that it is known what has changed

    Variant Custom(const QString &nome) const
    {
        const auto achado = CustomFields.find(nome);
        return achado == CustomFields.end() ? Variant() : achado->second;
    }
    bool EhOcorrencia() const { return ParentID != 0; }
    /// An occurrence stays the same when it gets a row of its own.
    bool MesmoQue(const TnCompromisso &outro) const
    {
        return EhOcorrencia() ? ParentID == outro.ParentID && RecurrenceIndex == outro.RecurrenceIndex : ID == outro.ID && !outro.ParentID;
    }
    /// It keeps its length.
    void MoverPara(TDateTime inicio)
    {
        Finish = TDateTime::DePartes(Finish.Partes() + inicio.Partes() - Start.Partes());
        Start = inicio;
    }
};
