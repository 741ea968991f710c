#pragma once

#include "engine/app/Engine.h"
#include "engine/ui/Image.h"

#include <gtest/gtest.h>

/// A running engine with an overlay canvas of 1080 x 1920 on a window of half that size.
struct UiTest : testing::Test {
    eng::Engine engine{{}};
    eng::Canvas& canvas = eng::create("canvas").add<eng::Canvas>();

    void SetUp() override
    {
        eng::Camera::setWindowSize({540, 960});
        eng::Canvases::current().setScreen({});
    }
    void frame() { engine.advance(0.02); }
    void feed(eng::PointerEvent::Phase phase, eng::Vec2 position, int64_t id = 1)
    {
        eng::Input::current().feed({phase, id, position, {}, 0});
        frame();
    }
    void tap(eng::Vec2 position)
    {
        feed(eng::PointerEvent::Phase::Down, position);
        feed(eng::PointerEvent::Phase::Up, position);
    }
    /// A child at a distance from the parent's bottom left corner, in canvas units.
    template <class T> T& element(eng::Object& parent, const eng::Rect& place)
    {
        eng::Rectangle& rectangle = eng::createElement("element", parent);
        rectangle.setAnchors(eng::Vec2(0), eng::Vec2(0));
        rectangle.setOffsets({place.x, place.y}, {place.right(), place.top()});
        return rectangle.object().add<T>();
    }
};
