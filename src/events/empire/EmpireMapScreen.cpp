#include "castle/ICastleSkinService.h"
#include "castle/hub/CastleShowcase.h"
#include "castle/wall/CastleSkinSetting.h"
#include "core/Lifecycle.h"
#include "engine/base/RectOverlap.h"
#include "engine/tasks/Wait.h"
#include "engine/ui/Recorder.h"
#include "engine/ui/Tweens.h"
#include "events/IEventeryService.h"
#include "events/empire/EmpireEventBehaviour.h"
#include "events/empire/EmpireEventPointOfInterest.h"
#include "events/empire/EmpireEventsService.h"
#include "events/empire/EmpireLand.h"
#include "events/eventery/EventData.h"
#include "framework/commands/ICommandService.h"
#include "ui/dialogs/InfoScreenData.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/scrolling/ZoomableScrollRect.h"

namespace Corvane {

/// At the edge of the view, towards a place that lies beyond it. A tap leads there.
class EmpireArrowWidget final : public ScreenWidget {
    DESCRIBED(EmpireArrowWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Block>, m_Medal); // in the colour of the place's rarity
    FIELD(eng::Handle<eng::Object>, m_Pointer); // turns; at 0 degrees it shows to the right

public:
    void SetPlace(
        const EmpireEventPointOfInterest& place, const EmpireEventSetting& event, ZoomableScrollRect& map)
    {
        m_Place = &place;
        m_Map = &map;
        m_Medal->setHue(event.m_RaritySettingId->Hue);
        m_Button->SetListener({this, &EmpireArrowWidget::GoThere});
    }
    /// Towards its place, from the edge of where arrows may stand. Covers none of the signs.
    void Point(const eng::Rectangle& frame, const std::vector<eng::Rect>& signs)
    {
        const eng::Rect area = frame.area();
        const eng::Vec2 way = eng::Vec2(frame.object().toLocal(m_Place->object().position())) - area.centre();
        const eng::Vec2 half = area.size() / 2.f;
        const eng::Vec2 excess = glm::abs(way) / half;
        const int along = excess.x > excess.y ? 1 : 0; // the axis of the edge that it stands at
        eng::Rectangle::require(object()).setPosition(
            BesideSigns(way / std::max({excess.x, excess.y, 0.001f}), along, half[along], signs));
        m_Pointer->setLocalAngles({0, 0, glm::degrees(std::atan2(way.y, way.x))});
    }

private:
    /// The free place on the edge that is nearest; all is measured from the frame's centre.
    eng::Vec2 BesideSigns(eng::Vec2 place, int along, float reach, const std::vector<eng::Rect>& signs) const
    {
        const eng::Vec2 size = eng::Rectangle::require(object()).size();
        const auto isFree = [&](eng::Vec2 at) {
            const eng::Rect arrow{at.x - size.x / 2, at.y - size.y / 2, size.x, size.y};
            return std::ranges::none_of(signs, [&](const eng::Rect& sign) {
                const eng::Rect shared = eng::overlap(arrow, sign);
                return shared.width > 0.1f && shared.height > 0.1f;
            });
        };
        if (isFree(place))
            return place;
        eng::Vec2 nearest = place;
        float least = FLT_MAX;
        for (const eng::Rect& sign : signs)
            for (const float side : {-1.f, 1.f}) {
                eng::Vec2 at = place;
                at[along] = sign.centre()[along] + side * (sign.size()[along] + size[along]) / 2;
                const float distance = std::abs(at[along] - place[along]);
                if (std::abs(at[along]) > reach || distance >= least || !isFree(at))
                    continue;
                nearest = at;
                least = distance;
            }
        return nearest;
    }
    void GoThere()
    {
        constexpr double Seconds = 0.8;
        if (!m_Place || !m_Map)
            return;
        m_Map->stop();
        eng::tween::scroll(
            *m_Map, m_Map->positionCentredOn(eng::Rectangle::require(m_Place->object())), Seconds)
            .ease(eng::Ease::OutCubic)
            .on(eng::Clock::Real);
    }

    eng::Handle<const EmpireEventPointOfInterest> m_Place;
    eng::Handle<ZoomableScrollRect> m_Map;
};

/// The empire from above, to move and zoom: a sign stands at each place that needs help.
class EmpireMapScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(EmpireMapScreen, SimpleScreen)
    FIELD(eng::AssetRef<EmpireLand>, m_Land);
    FIELD(eng::Handle<ZoomableScrollRect>, m_Map);
    FIELD(eng::Handle<eng::Object>, m_Points);
    FIELD(eng::Handle<EmpireEventPointOfInterest>, m_Point); // the first child of the points
    FIELD(eng::Handle<eng::Rectangle>, m_ArrowFrame);
    FIELD(eng::Handle<EmpireArrowWidget>, m_Arrow); // the first child of the frame
    FIELD(eng::Handle<TextHandler>, m_Summary);
    FIELD(LocalizedTermId, m_SummaryText); // {0} places need help
    FIELD(LocalizedTermId, m_OneText); // only one of them
    FIELD(LocalizedTermId, m_PeaceText); // none
    FIELD(eng::Handle<GuiButton>, m_RulesButton);
    FIELD(LocalizedTermId, m_RulesText);

    struct Spot {
        EventeryEventSettingId Event;
        eng::Handle<EmpireLandPlace> Place; // goes with the land
        EmpireEventPointOfInterest* Sign;
        EmpireArrowWidget* Arrow;
    };
    std::vector<Spot> m_Spots;
    eng::Handle<EmpireLand> m_OpenLand;
    EventeryEventSettingId m_Wanted; // to look at first; may be none
    bool m_IsNew = false; // the player hasn't seen it since it was opened

    EmpireEventBehaviour* Running(const EventeryEventSettingId& event) const
    {
        return Service<IEventeryService>().GetBehaviour<EmpireEventBehaviour>(event);
    }

    void Initialize(IContext&) override
    {
        m_RulesButton->SetListener({this, &EmpireMapScreen::OnRules});
        m_Map->ResetZoom(); // from then on the player finds the map as they left it
    }
    void OnRules()
    {
        Service<ISceneryService>().Show(
            Settings<GameScenerySettingCollection>().InfoScreen, {InfoScreenData(m_RulesText)});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const auto* asked = dataDelivery.Get<EventData>();
        m_Wanted = asked ? asked->Event : EventeryEventSettingId();
        m_IsNew = true;
        if (!m_OpenLand)
            m_OpenLand = &eng::copy(*m_Land);
        return m_OpenLand->object().get<CastleShowcase>()->ShowCastle(
            Service<ICastleSkinService>().GetEquipped()->m_Template);
    }
    void OnShow(bool) override
    {
        m_OpenLand->SetDrawn(true);
        Follow(Service<IEventeryService>().Changed, {this, &EmpireMapScreen::Refresh});
        if (std::exchange(m_IsNew, false))
            LookAtPlace();
    }
    void OnHide(bool, bool) override { m_OpenLand->SetDrawn(false); }
    void OnCleanUp(bool) override
    {
        m_Spots.clear();
        if (m_OpenLand)
            eng::destroy(&m_OpenLand->object());
    }

    /// Between all that need help, or near to that, where most of them are seen whole, and the wanted one in
    /// any case. The map moves only if one isn't.
    void LookAtPlace()
    {
        std::vector<const eng::Rectangle*> signs;
        const eng::Rectangle* wanted = nullptr;
        for (const Spot& spot : m_Spots) {
            const EmpireEventBehaviour* event = Running(spot.Event);
            const bool isWanted = spot.Event == m_Wanted; // it may be still to come
            if (isWanted || (event && !event->IsEventFinished()))
                signs.push_back(&eng::Rectangle::require(spot.Sign->object()));
            if (isWanted)
                wanted = signs.back();
        }
        const auto isWhole = [&view = m_Map->viewport()](const eng::Rectangle* sign) {
            return std::ranges::all_of(sign->corners(), [&](const eng::Vec3& corner) {
                return view.area().contains(eng::Vec2(view.object().toLocal(corner)));
            });
        };
        if (std::ranges::all_of(signs, isWhole))
            return;
        std::vector<eng::Vec2> ends;
        eng::Vec2 middle(0);
        for (const eng::Rectangle* sign : signs) {
            ends.push_back(m_Map->positionCentredOn(*sign));
            middle += ends.back() / static_cast<float>(signs.size());
        }
        eng::Vec2 best = middle;
        std::ptrdiff_t most = -1;
        for (const float share : {0.f, 0.25f, 0.5f, 0.75f, 1.f})
            for (const eng::Vec2 end : ends)
                for (const float up : {0.f, share}) { // rather aside: south of them all lies the sea
                    const eng::Vec2 place = glm::mix(middle, end, eng::Vec2(share, up));
                    m_Map->setNormalisedPosition(place);
                    const auto whole = std::ranges::count_if(signs, isWhole);
                    if (whole <= most || (wanted && !isWhole(wanted)))
                        continue;
                    best = place;
                    most = whole;
                }
        m_Map->setNormalisedPosition(best);
    }

    // --- who needs help

    /// Those that run, those that were won since the last look, and those whose place waits for them; from
    /// south to north.
    std::vector<std::pair<EventeryEventSettingId, int>> FindPlaces() const
    {
        std::vector<std::pair<EventeryEventSettingId, int>> places;
        for (const EmpireEventBehaviour* event : Service<EmpireEventsService>().GetActiveEmpireEvents())
            if (!event->WasLeft() && m_OpenLand->GetPlace(event->GetPointId()))
                places.emplace_back(event->EventId(), event->GetPointId());
        const std::vector<SimpleEventPointOfInterest>& points
            = Settings<EmpireEventsCommonSetting>().PointsOfInterest;
        for (size_t i = 0; i < points.size(); ++i) {
            const EventeryEventSettingId& event = points[i].ReservedFor;
            const bool isFree = std::ranges::none_of(
                places, [&](const auto& place) { return place.second == static_cast<int>(i); });
            if (event.IsValid() && isFree && !Running(event)
                && !Service<IEventeryService>().IsCompleted(event)
                && !IsTrue(event->ActivateCondition.get(), Context())
                && m_OpenLand->GetPlace(static_cast<int>(i)))
                places.emplace_back(event, static_cast<int>(i));
        }
        // The ground above a sign opens its place, too, but never through another sign: those lie farther
        // north, and the last ones take the taps.
        std::ranges::sort(places, {}, [this](const auto& place) {
            return m_OpenLand->OnMap(m_OpenLand->GetPlace(place.second)->SignPlace()).y;
        });
        return places;
    }

    void Refresh()
    {
        for (const Spot& spot : m_Spots)
            if (spot.Place)
                spot.Place->SetCamp({});
        m_Spots.clear();
        const auto places = FindPlaces();
        const auto signs = PopulateChildWidgets(*m_Points, *m_Point, places.size(), Widgets(), Surplus::Hide);
        const auto arrows
            = PopulateChildWidgets(m_ArrowFrame->object(), *m_Arrow, places.size(), Widgets(), Surplus::Hide);
        int open = 0;
        for (size_t i = 0; i < places.size(); ++i) {
            const auto& [event, point] = places[i];
            m_Spots.push_back({event, m_OpenLand->GetPlace(point), signs[i], arrows[i]});
            open += ShowSpot(m_Spots.back());
        }
        m_Summary->SetText(open == 0 ? m_PeaceText.GetTranslation()
                : open == 1          ? m_OneText.GetTranslation()
                                     : m_SummaryText.GetTranslationFormatted(open));
    }

    /// Whether somebody there needs help.
    bool ShowSpot(const Spot& spot)
    {
        eng::Rectangle::require(spot.Sign->object()).setPosition(m_OpenLand->OnMap(spot.Place->SignPlace()));
        EmpireEventBehaviour* event = Running(spot.Event);
        spot.Place->CoverWithClouds(!event || event->IsUnseen());
        if (!event) {
            spot.Sign->ShowToCome(spot.Event);
            return false;
        }
        spot.Place->SetCamp(event->Setting().m_Camp);
        spot.Sign->Show(*event);
        spot.Arrow->SetPlace(*spot.Sign, event->Setting(), *m_Map);
        if (event->TakeLeave()) {
            spot.Sign->TakeLeave();
            spot.Place->BreakCamp();
            eng::detach(HoldCommands());
            Service<IFlyOverManager>().Hint(LocalizedTermId("EMPIRE_PLACE_SAVED")
                    .GetTranslationFormatted(event->Setting().m_EventName.GetTranslation()));
        }
        return !event->IsEventFinished();
    }

    /// The chest of the last fight comes after that.
    eng::Task<> HoldCommands() const
    {
        constexpr double UntilTheyAreGone = 3; // seconds
        const eng::Subscription noCommands = Service<ICommandService>().Block();
        co_await eng::delay(UntilTheyAreGone);
    }

    // --- while the player looks round

    /// As arrows see them: from the centre of their frame.
    std::vector<eng::Rect> SignsInView() const
    {
        std::vector<eng::Rect> signs;
        const eng::Mat4 toFrame = glm::inverse(m_ArrowFrame->object().worldMatrix());
        const eng::Vec2 centre = m_ArrowFrame->area().centre();
        for (const Spot& spot : m_Spots) {
            const auto& sign = eng::Rectangle::require(spot.Sign->object());
            if (!m_Map->isVisible(sign))
                continue;
            const eng::Rect area = eng::boundsOf(sign.area(), toFrame * sign.object().worldMatrix());
            signs.push_back({area.x - centre.x, area.y - centre.y, area.width, area.height});
        }
        return signs;
    }

    bool IsMiddleInView(const EmpireEventPointOfInterest& sign) const // less of it tells nothing
    {
        const eng::Rectangle& view = m_Map->viewport();
        return view.area().contains(eng::Vec2(view.object().toLocal(sign.object().position())));
    }

    void OnUpdate(float, bool isTopScreen) override
    {
        const std::vector<eng::Rect> signs = SignsInView();
        for (const Spot& spot : m_Spots) {
            const bool isInView = IsMiddleInView(*spot.Sign);
            EmpireEventBehaviour* event = Running(spot.Event);
            spot.Arrow->object().setActive(event && !isInView && !event->IsEventFinished());
            if (event && !isInView)
                spot.Arrow->Point(*m_ArrowFrame, signs);
            if (event && isInView && isTopScreen && event->IsUnseen()) {
                event->MarkAsSeen();
                spot.Place->PartClouds();
                spot.Sign->Pop();
            }
        }
    }
    void lateUpdate() override
    {
        if (m_OpenLand)
            m_OpenLand->Follow(*m_Map);
    }
};

} // namespace Corvane
