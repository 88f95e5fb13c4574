using System.Numerics;
using Xunit;

public sealed class KarmaCardTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground");

    static KarmaManager Karma => KarmaManager.Instance;
    static KarmaCardCatalog Catalog => Karma.cardCatalog;

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void Every_card_that_ends_takes_back_what_it_has_changed()
    {
        Player hero = _ground.Put<Player>("warrior", 3, 3);
        string before = Numbers(hero);
        foreach (KarmaCardEffect card in _ground.Content.All<KarmaCardEffect>())
        {
            KarmaCardEffect working = card is KarmaNegativeEffect curse ? curse.Copy() : card;
            working.Apply(hero);
            if (card.IncludeInTutorialKarmaOfferPool())
                Assert.True(before != Numbers(hero), $"{card} changes nothing.");
            working.CleanUp(hero);
            Assert.Equal((card, before), (card, Numbers(hero)));
            Assert.DoesNotContain("{", card.GetDescription());
        }
    }

    static string Numbers(Player hero) =>
        string.Join(" ", Enum.GetValues<StatType>().Select(stat => hero.AttributeSystem.GetCalculateStat(stat)))
        + $" {Karma.Enemies.Factors} {Karma.PlayerProjectileSpeedMultiplier} {BlessingTimeHelper.GlobalTimeScale}";

    /// <summary>Saves of every version find their cards.</summary>
    [Theory]
    [InlineData("KarmaPositiveAttackBoostEffect_G2", "KarmaPositiveAttackBoostEffect_G2")]
    [InlineData("karma_atkspdfixed_actionspdtoatk_g2", "KarmaPositiveFixedAttackSpeedConvertToAttackEffect_G2")]
    [InlineData("Karma_CosmicClock_G3", "KarmaPositiveCosmicClockEffect_G3")]
    [InlineData("Karma_CosmicClock_G4", null)]
    [InlineData("Karma_", null)]
    [InlineData("", null)]
    public void A_card_is_found_by_any_name_that_it_ever_had(string id, string? found) =>
        Assert.Equal(found, Karma.GetEffectById(id)?.Name);

    [Fact]
    public void A_retired_card_is_known_but_not_offered()
    {
        var old = new KarmaPositiveAttackBoostEffect { effectId = "old", bonusAttack = 5 };
        Catalog.retiredPositives.Add(old);
        Assert.Equal(
            (old, true, false),
            (Catalog.FindById("OLD"), Catalog.IsRetired(old), Catalog.GetAllPositives().Contains(old))
        );
    }

    [Theory]
    [InlineData("KarmaPositiveGrantGoldEffect_G1", "KarmaNegativeLoseGoldPercentEffect", false)]
    [InlineData("KarmaPositiveGrantGoldEffect_G1", "KarmaNegativeLoseKeyEffect_G1", true)]
    [InlineData("KarmaPositiveGrantGoldEffects", "KarmaNegativeLoseGoldEffect_G1", true)]
    [InlineData("Karma_GetKey_G1", "Karma_KeyDecrease G1", false)]
    [InlineData(" ", "", true)]
    public void Some_gains_never_stand_beside_some_prices(string gain, string price, bool isAllowed) =>
        Assert.Equal(isAllowed, KarmaCardPairingRules.IsPairAllowed(gain, price));

    [Theory]
    [InlineData(50, 35, 15, 0.49, 1)]
    [InlineData(50, 35, 15, 0.5, 2)]
    [InlineData(50, 35, 15, 0.85, 3)]
    [InlineData(0, 0, 0, 0.75, 3)]
    [InlineData(float.NaN, -5, 1, 0, 3)]
    public void A_kind_of_run_decides_how_high_grades_are(float one, float two, float three, double draw, int grade) =>
        Assert.Equal(grade, new KarmaModeProfile { gradeWeights = new Vector3(one, two, three) }.RollGrade(() => draw));

    [Fact]
    public void A_curse_with_less_than_no_weight_or_without_a_floor_is_a_mistake()
    {
        const string Curse = "KarmaNegativeAttackReductionEffect";
        using var folder = new PlantedContent(typeof(KarmaModeProfile).Assembly);
        Content content = folder
            .With(
                "karma/cards/curses.json",
                $$"""
                { "{{Curse}}_G1": { "kind": "{{Curse}}", "reductionAmount": 1,
                  "description": { "ko": "약하다", "en": "Weak" } } }
                """
            )
            .With(
                "karma/modes/hard.json",
                $$"""
                { "exhaustedFallbacks": ["{{Curse}}_G1", "{{Curse}}_G1", "{{Curse}}_G1"],
                  "negatives": [{ "effect": "{{Curse}}_G1", "weight": -1, "durationFloors": 0 }] }
                """
            )
            .Read();
        Assert.Equal(
            ["weight: expected weight >= 0, found -1", "durationFloors: expected durationFloors >= 1, found 0"],
            content.Mistakes.Select(static mistake => mistake.Text)
        );
    }

    [Fact]
    public void A_kind_of_run_decides_which_curses_come_and_for_how_long()
    {
        KarmaNegativeEffect weak = new KarmaNegativeAttackReductionEffect { effectId = "weak", reductionAmount = 5 },
            slow = new KarmaNegativeAttackSpeedReductionEffect { effectId = "slow", reductionRate = 0.1f };
        var profile = new KarmaModeProfile
        {
            negatives =
            [
                new()
                {
                    effect = weak,
                    weight = 2,
                    durationFloors = 0,
                },
                new() { effect = weak },
                new()
                {
                    effect = slow,
                    weight = float.NaN,
                    durationFloors = 5,
                },
            ],
            exhaustedFallbacks = [weak, null],
            fallbackDurationFloors = 4,
        };
        Assert.Equal([weak], profile.GetCandidates());
        Assert.Equal(
            (2, 0, 1, 5, 4),
            (
                profile.GetWeight(weak),
                profile.GetWeight(slow),
                profile.GetDuration("weak"),
                profile.GetDuration("slow"),
                profile.GetDuration("other")
            )
        );
        Assert.Equal(
            (weak, weak, null, null),
            (profile.GetFallback(-1), profile.GetFallback(1), profile.GetFallback(2), profile.GetFallback(9))
        );
        profile.expiresAfterFloors = false;
        Assert.Equal(0, profile.GetDuration("weak"));
    }
}
