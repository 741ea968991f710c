/*
 * Lends pooled text objects to short messages and takes them back. AllocateCache loads all kinds
 * into the pool; ShowInUI waits for a load under way, takes an object, notes it in m_Used, plays
 * it and returns it. End and Clear may return it sooner, so m_Used is the record of what is still
 * out.
 */
#include "ui/flyovers/FlyOverManager.h"

#include "engine/render/Camera.h"
#include "engine/tasks/Join.h"
#include "engine/tasks/Time.h"
#include "engine/ui/Canvas.h"
#include "framework/IContext.h"
#include "ui/flyovers/FlyOverSetting.h"
#include "ui/screens/ScreenHolder.h"

namespace Corvane {

void FlyOverManager::Initialize(IContext& context)
{
    m_Kinds = context.Settings().Require<FlyOverSettingCollection>();
    m_Screens = context.Services().Require<ScreenHolder>();
    m_BehindUI = &Layer("Fly-overs behind the screens");
    m_BehindUI->setFirst();
    m_InFront = &Layer("Fly-overs");
    m_Pool = std::make_unique<Pool>();
    // After the pool and the kinds are set, since OnSceneryClose reaches both through EndHint.
    context.Service<ISceneryService>().RegisterStateListener(*this);
    m_Sceneries = &context.Service<ISceneryService>();
}

void FlyOverManager::DeInitialize()
{
    m_Sceneries->UnregisterStateListener(*this);
    Clear(Cache::Free);
}

/// The page's last word may stay: it tells why the tap has led away.
void FlyOverManager::OnSceneryClose(const ScenerySettingId&, const ScenerySettingId&)
{
    constexpr double LastWord = 1.5; // real seconds
    // A hint that came at 10.0 survives a change at 11.2 and ends with one at 11.5.
    if (eng::sinceStart() - m_HintCame >= LastWord)
        EndHint();
}

/// A canvas of its own: the screens' picture stays as it is while numbers move.
eng::Object& FlyOverManager::Layer(const char* name)
{
    eng::Rectangle& layer = eng::createElement(name, m_Screens->object());
    layer.stretch();
    layer.object().add<eng::Canvas>().setTakesPointers(false);
    return layer.object();
}

eng::Task<> FlyOverManager::AllocateCache()
{
    // One load serves all: callers that come while it runs skip this and wait for the same task.
    if (!m_CacheInitialized && !m_Filling.pending()) {
        std::vector<eng::Task<>> loads;
        for (const FlyOverSettingId& kind : m_Kinds->GetAllSettingIds())
            loads.push_back(Allocate(kind));
        m_Filling = eng::all(std::move(loads));
    }
    // Waits on a copy, as Clear may empty m_Filling meanwhile.
    co_await eng::Task<>(m_Filling);
    m_CacheInitialized = true;
}

eng::Task<> FlyOverManager::Allocate(FlyOverSettingId kind)
{
    const eng::Asset<FlyOverObject> made
        = co_await eng::load<FlyOverObject>(kind->m_ObjectAsset, eng::life(*this));
    m_Templates.push_back(made);
    m_Pool->Allocate(kind, *made, kind->m_CacheAllocationCount);
}

eng::Task<> FlyOverManager::ShowInUI(
    FlyOverSettingId kind, std::string text, eng::Vec3 worldPosition, FlyOverLook look)
{
    // Without a running camera there is no place on the screen, so nothing is shown and the task
    // is already over. A point that can't be turned into layer units goes to the middle.
    const std::span<eng::Camera* const> cameras = eng::Camera::running();
    if (cameras.empty())
        return eng::finished();
    const eng::Vec3 point = cameras.back()->worldToScreen(worldPosition);
    const auto& screen = eng::Rectangle::require(*m_InFront);
    return ShowInUI(kind, std::move(text), screen.toLocal(eng::Vec2(point)).value_or(eng::Vec2(0)), look);
}

eng::Task<> FlyOverManager::ShowInUI(
    FlyOverSettingId kind, std::string text, eng::Vec2 uiPosition, FlyOverLook look)
{
    const eng::CancelToken life = eng::life(*this);
    if (m_Filling.pending())
        co_await eng::Task<>(m_Filling);
    life.throwIfCancelled();
    const eng::Handle<FlyOverObject> shown(m_Pool->Get(kind));
    if (!shown)
        co_return;
    // An object from the pool may still have the parent, scale and place of an earlier text, so
    // all three are set each time.
    shown->object().setParent(
        shown->ShowBehindUI() ? m_BehindUI.get() : m_InFront.get(), eng::KeepPlace::Local);
    shown->object().setLocalScale(kind->InitialScale);
    eng::Rectangle::require(shown->object()).setPosition(uiPosition);
    // Noted before it plays, so that End can find it during the animation.
    m_Used.push_back({kind, shown});
    co_await shown->Play(text, look == FlyOverLook::Critical);
    // If End has returned the object meanwhile, the handle is empty and it must not go back a
    // second time.
    if (life.isCancelled() || !shown)
        co_return;
    std::erase_if(m_Used, [&](const Shown& used) { return used.Object == shown; });
    m_Pool->Return(kind, shown.get());
}

eng::Task<> FlyOverManager::ShowMessageInUI(std::string text, eng::Vec3 worldPosition)
{
    return ShowInUI(m_Kinds->InfoPopupUI, std::move(text), worldPosition, FlyOverLook::Normal);
}

void FlyOverManager::Hint(std::string text)
{
    EndHint(); // an earlier one would lie under it
    const eng::Rect screen = eng::Rectangle::require(*m_InFront).area();
    // Measured from the middle: an area from -960 with a height of 1920 gives 960 - 130 = 830.
    const eng::Vec2 place(0, screen.y + screen.height - m_HintsBelowTop);
    m_HintCame = eng::sinceStart();
    eng::detach(ShowInUI(m_Kinds->InfoPopupUI, std::move(text), place, FlyOverLook::Normal));
}

// Also ends texts from ShowMessageInUI, which are of the same kind.
void FlyOverManager::EndHint()
{
    End(m_Kinds->InfoPopupUI);
}

void FlyOverManager::End(const FlyOverSettingId& kind)
{
    std::erase_if(m_Used, [&](const Shown& used) {
        const bool ends = kind.IsEmpty() || used.Kind == kind;
        if (ends && used.Object)
            m_Pool->Return(used.Kind, used.Object.get()); // which stops it
        return ends;
    });
}

void FlyOverManager::Clear(Cache cache)
{
    // First, because it hands objects back to the pool that is cleared below. With Keep, pool and
    // templates stay, and the next AllocateCache has nothing to load.
    End({});
    if (cache == Cache::Keep)
        return;
    m_Pool->Clear();
    m_Templates.clear();
    m_Filling = {};
    m_CacheInitialized = false;
}

} // namespace Corvane
