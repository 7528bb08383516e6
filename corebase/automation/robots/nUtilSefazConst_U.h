#pragma once

/// Where the robot of a state's tax portal stands in a list of results.
struct TnControlePaginas {
    int Total = 0, Atual = 0;
};

enum TnStatusXML { tnsNovo, tnsAndamento, tnscancelado, tnsConcluido };
