#include "game/FieldPreview.h"

#include "engine/data/Files.h"
#include "engine/objects/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/MainLight.h"
#include "engine/render/ModelRenderer.h"
#include "engine/tasks/Time.h"
#include "engine/ui/Block.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"

namespace Corvane {

namespace {

using namespace eng;

/// Walks down the field, again and again.
class PreviewWalker final : public Component {
    DESCRIBED(PreviewWalker, Component)
    float m_Time = 0;

    void update() override
    {
        auto& renderer = *get<ModelRenderer>();
        const ModelClip& clip = *renderer.model()->clip("walk");
        m_Time = std::fmod(m_Time + frameTime(), clip.seconds());
        clip.pose(m_Time, renderer.pose());
        Vec3 place = object().position();
        place.z = place.z < 4 ? 48 : place.z - 1.6f * frameTime();
        object().setPosition(place);
    }
};

class SpeedPanel final : public Component {
    DESCRIBED(SpeedPanel, Component)
    FIELD(Handle<Label>, m_Text);
    float m_Speed = 1;

public:
    void SetText(Label& text)
    {
        m_Text = &text;
        Show();
    }
    void Slower() { SetSpeed(m_Speed - 0.5f); }
    void Faster() { SetSpeed(m_Speed + 0.5f); }

private:
    void SetSpeed(float speed)
    {
        m_Speed = std::clamp(speed, 0.f, 5.f);
        Time::current().setScale(m_Speed);
        Show();
    }
    void Show() { m_Text->setText("Speed " + std::to_string(static_cast<int>(m_Speed * 100)) + "%"); }
};

void AddModel(const char* name, Vec3 place, float yaw, bool walks = false)
{
    Object& object = create(name);
    object.setPosition(place);
    object.setAngles({0, yaw, 0});
    const std::string file = "models/" + std::string(name) + ".json";
    object.add<ModelRenderer>().setModel(AssetRef<Model>(readModel(assetFiles().readText(file), file)));
    if (walks)
        object.add<PreviewWalker>();
}

template <class T> T& AddElement(Object& parent, Rect place)
{
    Rectangle& rectangle = createElement("Element", parent);
    rectangle.setAnchors(Vec2(0), Vec2(0));
    rectangle.setOffsets({place.x, place.y}, {place.right(), place.top()});
    return rectangle.object().add<T>();
}

Label& AddText(Object& parent, Rect place, const char* text, float size)
{
    auto& label = AddElement<Label>(parent, place);
    label.setFont(
        AssetRef<Font>(std::make_shared<Font>(assetFiles().readBytes("fonts/LeagueSpartan-Black.otf"))));
    label.setText(text);
    label.setSize(size);
    label.setInk(rgb(0x2A1A3E), 0.1f, 0.07f);
    return label;
}

void AddButton(SpeedPanel& panel, Rect place, const char* text, void (SpeedPanel::*click)())
{
    auto& block = AddElement<Block>(panel.object(), place);
    block.setHue("gold");
    AddText(block.object(), {0, 13, place.width, place.height - 13}, text, 44);
    block.object().add<Button>().clicked.add({&panel, click});
}

} // namespace

void ShowFieldPreview()
{
    Scenes::current().active().ambient = {0.66f, 0.635f, 0.84f, 1};
    Object& sun = create("Sun");
    sun.setForward({0.66f, -0.62f, 0.34f});
    sun.add<MainLight>();
    Object& eye = create("Camera");
    eye.setAngles({42, 0, 0});
    eye.setPosition(Vec3(0, 0, 20.6f) - eye.forward() * 150.f);
    auto& camera = eye.add<Camera>();
    camera.setSize(19);
    camera.setClearColour(rgb(0xA4C557));
    eye.add("ViewportCamera");

    for (const float x : {-9.f, -3.f, 3.f, 9.f})
        AddModel("wall", {x, 0, 0}, 0);
    AddModel("ballista", {0, 4.2f, -0.5f}, 0);
    for (const float x : {-6.f, -2.f, 2.f, 6.f}) {
        AddModel("enemy-grunt", {x, 0, 24 + x}, 180, true);
        AddModel("enemy-runner", {x + 1, 0, 38 - x}, 180, true);
    }

    Object& canvas = create("Canvas").add("ViewportCanvas").object();
    auto& sheet = AddElement<Block>(canvas, {60, 60, 960, 240});
    sheet.setHue("cream");
    auto& panel = sheet.object().add<SpeedPanel>();
    panel.SetText(AddText(sheet.object(), {280, 40, 400, 160}, "", 56));
    AddButton(panel, {40, 60, 220, 120}, "Slower", &SpeedPanel::Slower);
    AddButton(panel, {700, 60, 220, 120}, "Faster", &SpeedPanel::Faster);
}

} // namespace Corvane
