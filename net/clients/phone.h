#pragma once

#include "net/rpc/rpc.h"
#include "protocol/phone/phone.pb.h"

struct GClientPhone {
    static constexpr RpcService service{"phone.PhoneService", "Phone"};

    static constexpr Rpc<Phone::ListGoodsReq, Phone::ListGoodsRsp> ListGoods{service, "ListGoods"};
    static constexpr Rpc<Phone::OrderReq, Phone::OrderRsp> Order{service, "Order"};
    static constexpr Rpc<Phone::OpenFilmReq, Phone::OpenFilmRsp> OpenFilm{service, "OpenFilm"};
    static constexpr Rpc<Phone::EndFilmReq, Phone::EndFilmRsp> EndFilm{service, "EndFilm"};
    static constexpr Rpc<Phone::LogInReq, Phone::LogInRsp> LogIn{service, "LogIn"};
};
