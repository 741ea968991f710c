/*
 * Tries one kind of projectile a test in a closed field and compares the damage that the dummies
 * have taken. Play does the work: it builds the edges, writes the template, makes a shot with 10
 * damage, spawns the dummies, shoots and lets time pass. Anything special, such as AtHits or a
 * shield for Dummy, has to be set before Play.
 */
#include "battle/ProjectileFixture.h"

namespace Corvane {
namespace {

/// A field that is closed 12 to both sides and 49 before the wall. The wall has health, which stands for all
/// attributes that let shots do more.
struct ShotKinds : ProjectileFixture {
    void Play(const std::string& visual, float speed, float size,
        std::initializer_list<ItemAttribute> figures, std::initializer_list<eng::Vec2> places, double seconds,
        std::optional<eng::Vec3> target = {})
    {
        // Edges are 2 thick, so a middle at 13 puts the inner face at 12, one at 50 puts it at 49
        // and one at -4 at -3.
        for (const float x : {-13.f, 13.f})
            AddEdge({x, 0, 25}, {2, 20, 60});
        for (const float z : {-4.f, 50.f})
            AddEdge({0, 0, z}, {40, 20, 2});
        Write("templates/Kind.xml", visual);
        auto& attack = AddShot(figures);
        attack.Visual = eng::AssetAddress("templates/Kind");
        attack.m_Attributes[4] = Of(ShotSize, static_cast<double>(size));
        if (AtHits)
            attack.HitSubAttack.AttackId = *AtHits;
        // The second number of a place is its z.
        for (const eng::Vec2 place : places)
            Dummies.push_back(&Spawn(Dummy, {place.x, 0, place.y}));
        Advance(0.1);
        Shoot(attack, speed, 0, target);
        Advance(seconds);
    }
    // Names the wall's health as the attribute that the field asks for. The blank in front lets it
    // follow the element's name directly.
    std::string Learnt(const char* field) const
    {
        return " " + std::string(field) + "=\"" + MaxHealth.GetGuid().toShortText() + "\"";
    }
    static std::string Beams(const std::string& kind, int count)
    {
        // References and objects grow side by side and are joined at the end, so b0 in the list
        // has its object b0 behind it.
        std::string text = "<object><" + kind + "><m_BeamEmitters>", beams;
        for (int i = 0; i < count; ++i) {
            const std::string id = "b" + std::to_string(i);
            text += "<b value=\"#" + id + "\"/>";
            beams += "<object id=\"" + id + "\"><BeamEmitter m_Model=\"#" + id
                + "\"/><ModelRenderer/></object>";
        }
        return text + "</m_BeamEmitters></" + kind + ">" + beams + "</object>";
    }
    const ProjectileAttackActionSetting* AtHits = nullptr; // an attack that each hit sets off
    // Goes behind an element that is still open, and closes it together with the outer object.
    const std::string OneBeam
        = R"( m_BeamEmitter="#beam"/><object id="beam"><BeamEmitter m_Model="#beam"/><ModelRenderer/></object></object>)";
};

using Damages = std::vector<int>;

TEST_F(ShotKinds, ABeamStrikesAllUpToTheEdgeInPulses)
{
    // Three pulses of 10 make 30, near and far alike; 3 to the side is beyond a beam of size 1.
    Play("<object><ProjectileBeam" + OneBeam, 40, 1, {Of(Hits, 3), Of(HitInterval, 0.2)},
        {{0, 5}, {0, 40}, {3, 20}}, 1);
    EXPECT_EQ(DamageOfEach(), (Damages{30, 30, 0}));
}

TEST_F(ShotKinds, AWallOfLightGrowsWider)
{
    // Nearly 7 wide is nearly 3.5 to each side, enough for x = 3 at 30 but not yet at 4. The 200
    // hits last for the 4 s played, yet whoever is met is struck once.
    Play("<object><ProjectileBeamWall m_HitRadiusSizeRatio=\"0.2\"/></object>", 10, 20,
        {Of(Hits, 200), Of(HitInterval, 0.02)}, {{3, 4}, {3, 30}, {0, 10}}, 4);
    EXPECT_EQ(DamageOfEach(), (Damages{0, 10, 10})) << "20 wide after 100 units: nearly 7 after 30";
}

TEST_F(ShotKinds, AWallOfLightBurstsWhereEachEnemyStands)
{
    Write("templates/Spark.xml", R"(<object><ProjectileAreaHits m_HitRadiusSizeRatio="1"/></object>)");
    auto& spark = AddAttack("Spark", 3);
    spark.m_Attributes.push_back(Of(Hits, 1));
    spark.Visual = eng::AssetAddress("templates/Spark");
    AtHits = &spark;
    // The second is 2.4 from the middle of the wall but 1.2 from the first, so it takes a spark at
    // the first one's place to get to it.
    Play("<object><ProjectileBeamWall m_HitRadiusSizeRatio=\"0.2\"/></object>", 10, 20,
        {Of(Hits, 3), Of(HitInterval, 1)}, {{1.2f, 10}, {2.4f, 10}}, 2);
    EXPECT_EQ(DamageOfEach(), (Damages{13, 3})) << "the wall is nearly 3 wide there, a spark reaches 1 far";
}

TEST_F(ShotKinds, ANetComesBackIfTheAttackerHasLearntThat)
{
    Play("<object><ProjectileReturningNet" + Learnt("m_ReturnEnableAttribute") + "/></object>", 10, 4,
        {Of(Hits, 3), Of(HitInterval, 0.5)}, {{0, 4}, {0, 14}}, 3);
    EXPECT_EQ(DamageOfEach(), (Damages{20, 0})) << "10 units out and back";
}

TEST_F(ShotKinds, AnAreaStrikesABox)
{
    // The box reaches 4 to each side and 3 forward, so z = 5 is outside.
    Play("<object><ProjectileDamageArea m_BoxSize=\"8 4 6\"/></object>", 0, 1,
        {Of(Hits, 2), Of(HitInterval, 0.5)}, {{3, 2}, {0, 5}}, 1);
    EXPECT_EQ(DamageOfEach(), (Damages{20, 0}));
}

TEST_F(ShotKinds, AnExplosionIsWeakerFarFromItsMiddle)
{
    // The radius is 8, so 2 is a quarter of the way and 9 is outside. 7.75 shows as 8.
    Play("<object><ProjectileExplosive m_HitRadiusSizeRatio=\"1\" "
         "m_EnableProgressiveDamage=\"true\"/></object>",
        0, 8, {}, {{0, 2}, {0, 9}}, 0.2);
    EXPECT_EQ(DamageOfEach(), (Damages{8, 0})) << "0.775 of 10, a quarter of the way to its edge";
}

TEST_F(ShotKinds, ABoulderFliesOverThoseHalfway)
{
    Play("<object><ProjectileBigStone/></object>", 10, 3, {}, {{0, 10}, {0, 20}, {0, 24}}, 2.5,
        eng::Vec3(0, 1, 20));
    EXPECT_EQ(DamageOfEach(), (Damages{0, 10, 0}));
}

TEST_F(ShotKinds, AGhostHuntsOneAfterTheOther)
{
    Play("<object><ProjectileGhost/></object>", 12, 3, {Of(Hits, 2), Of(HitInterval, 5)}, {{0, 8}, {5, 18}},
        5);
    EXPECT_EQ(DamageOfEach(), (Damages{10, 10}));
}

TEST_F(ShotKinds, ACrownedGhostCirclesItsLastVictim)
{
    // The one hit gives 10; the rest must come from circling.
    Play("<object><ProjectileSpectraGhost" + Learnt("m_OrbitEnableAttribute") + "/></object>", 20, 3,
        {Of(Hits, 1), Of(HitInterval, 5)}, {{0, 8}}, 4);
    EXPECT_GE(DamageOfEach().front(), 40) << "2 seconds, and it can touch again after half of one";
}

TEST_F(ShotKinds, TheHandOfTheClockStrikesTheWholeFieldOnce)
{
    Play("<object><ProjectileClockSweepBeam" + OneBeam, 0, 1, {}, {{-9, 2}, {0, 45}, {9, 30}}, 2.5);
    EXPECT_EQ(DamageOfEach(), (Damages{10, 10, 10}));
}

TEST_F(ShotKinds, TheGroundCracksTwice)
{
    Play("<object><ProjectileFaultLine" + Learnt("m_AftershockAttribute") + "/></object>", 0, 1, {},
        {{0, 3}, {0, 7}, {0, 12}, {3, 5}}, 2);
    EXPECT_EQ(DamageOfEach(), (Damages{20, 20, 0, 0}));
}

TEST_F(ShotKinds, LightningStrikesAroundOnePlaceOnce)
{
    Play("<object><ProjectileLightning m_HitRadiusSizeRatio=\"1\"/></object>", 0, 4, {}, {{0, 3}, {0, 7}}, 1);
    EXPECT_EQ(DamageOfEach(), (Damages{10, 0}));
}

TEST_F(ShotKinds, SparksStrikeAtMostSixteenTimes)
{
    // Even at one hit a frame, 40 would take 0.8 s, so the limit ends it at 16 x 10, not the time.
    Play("<object><ProjectileVuruduvArea m_HitRadiusSizeRatio=\"1\"/></object>", 0, 4,
        {Of(Hits, 40), Of(HitInterval, 0.01)}, {{0, 3}, {0, 7}}, 2);
    EXPECT_EQ(DamageOfEach(), (Damages{160, 0}));
}

TEST_F(ShotKinds, ALogIsAsWideAsItsSize)
{
    // Size 6 reaches 3 to each side: 2.8 is in, 5 is out.
    Play("<object><ProjectileLog m_HitRadiusSizeRatio=\"0.1\"/></object>", 15, 6, {},
        {{2.8f, 8}, {-2, 15}, {5, 8}}, 3);
    EXPECT_EQ(DamageOfEach(), (Damages{10, 10, 0}));
}

TEST_F(ShotKinds, TheChainOfABallStrikesToo)
{
    Play("<object><ProjectileRollingBall/></object>", 10, 2, {}, {{0, 5}}, 4);
    EXPECT_GE(DamageOfEach().front(), 30) << "once a second, as long as it rolls on";
}

TEST_F(ShotKinds, IronGlancesOffShields)
{
    ResourceSetup shield;
    shield.Rgi = Shield;
    shield.Attr = MaxShield;
    Dummy.AttributeData.Resources.push_back(shield);
    Dummy.AttributeData.Attributes.push_back(Of(MaxShield, 50));
    // No override sends the damage to the shield here, so the 10 show in the health. Piercing 5
    // would carry the shot on to the second dummy but for the shield.
    Play("<object><ProjectileMetal/></object>", 20, 1, {Of(Pierce, 5), Of(Bounce, 1)}, {{0, 5}, {0, 10}}, 3);
    EXPECT_EQ(DamageOfEach(), (Damages{10, 0})) << "the first one turns it back";
}

TEST_F(ShotKinds, AReflectedBeamSharesItsPowerOut)
{
    Play(Beams("ProjectileSegmentedBeam", 2), 0, 1, {Of(Hits, 1), Of(Pierce, 2), Of(Bounce, 1)},
        {{0, 5}, {0, 10}, {0, 20}, {0, 30}}, 1);
    EXPECT_EQ(DamageOfEach(), (Damages{15, 10, 5, 1}));
}

TEST_F(ShotKinds, ABarOfLightSweepsAThirdOfTheField)
{
    // A third of 49 is about 16, between 15 and 20.
    Play("<object><ProjectileSweepingBeam/></object>", 0, 1, {}, {{-9, 2}, {9, 15}, {0, 20}}, 1);
    EXPECT_EQ(DamageOfEach(), (Damages{10, 10, 0}));
}

TEST_F(ShotKinds, TornadosDragEnemiesAndStrikeThemInside)
{
    Play("<object><ProjectileTornado/></object>", 2, 4, {Of(Hits, 5), Of(HitInterval, 0.5)}, {{0, 3}, {3, 3}},
        2.5);
    EXPECT_GE(DamageOfEach().front(), 20);
    EXPECT_LT(Dummies[1]->GetPosition().x, 2.5f);
}

TEST_F(ShotKinds, AStandingWhirlHurtsNobody)
{
    // The five hits stay without effect; the whirl just pulls the dummy from x = 3 to below 1.
    Play("<object><ProjectileStaticTornado/></object>", 0, 4, {Of(Hits, 5), Of(HitInterval, 0.5)}, {{3, 2}},
        2.5);
    EXPECT_EQ(DamageOfEach(), Damages{0});
    EXPECT_LT(Dummies[0]->GetPosition().x, 1);
    EXPECT_GE(Dummies[0]->GetPosition().z, 0.99f) << "the wall, which would hide it, begins at 0";
}

} // namespace
} // namespace Corvane
