#pragma once

/// Something of the phone that lies over the game. While there is one, the game believes to be in the background.
class Cover {
  public:
    Cover();
    ~Cover();
    Cover(const Cover&) = delete;
    Cover& operator=(const Cover&) = delete;
};
