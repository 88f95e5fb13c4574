/*
 * Checks how a KarmaModeProfile picks grades and curses, and how long curses last. Most profiles
 * are built in memory with odd values such as NaN, zero or null. One test reads planted JSON to
 * see which mistakes are reported, and another goes through the shared content for curses that no
 * profile can bring.
 */
using System.Numerics;
using Xunit;

public sealed class KarmaModeProfileTests
{
    /// <summary>
    /// The weights 50, 35 and 15 add up to 100, so a draw of 0.49 lies below 50 and gives grade 1,
    /// while 0.5 and 0.85 lie on a border and give the higher grade. NaN and negative weights count
    /// as none.
    /// </summary>
    [Theory]
    [InlineData(50, 35, 15, 0.49, 1)]
    [InlineData(50, 35, 15, 0.5, 2)]
    [InlineData(50, 35, 15, 0.85, 3)]
    [InlineData(0, 0, 0, 0.75, 3)]
    [InlineData(float.NaN, -5, 1, 0, 3)]
    public void A_kind_of_run_decides_how_high_grades_are(float one, float two, float three, double draw, int grade) =>
        Assert.Equal(grade, new KarmaModeProfile { gradeWeights = new Vector3(one, two, three) }.RollGrade(() => draw));

    [Fact]
    public void A_negative_weight_and_a_curse_for_no_floor_are_mistakes()
    {
        const string Curse = "KarmaNegativeAttackReductionEffect";
        using var folder = new PlantedContent(typeof(KarmaModeProfile).Assembly);
        // In these raw strings only double braces are filled in; single ones belong to the JSON.
        // The fallback named three times is not reported as a mistake.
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
    public void Each_curse_comes_in_some_kind_of_run()
    {
        Content content = GameDriver.SharedContent;
        // A curse may come as a candidate or as a fallback, and a profile needn't have any
        // fallbacks.
        IEnumerable<KarmaNegativeEffect?> coming = content
            .All<KarmaModeProfile>()
            .SelectMany(static profile => profile.GetCandidates().Concat(profile.exhaustedFallbacks ?? []));
        Assert.Empty(content.All<KarmaNegativeEffect>().Except(coming).Select(static curse => curse?.Name));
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
                    // This curse is listed twice but must be a candidate only once, with the
                    // weight 2. Its duration of 0 is raised to 1.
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
        // The NaN weight counts as 0 and keeps "slow" from the candidates, yet its duration of 5
        // still holds. An id that isn't listed gets the fallback duration, 4.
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
        // 1 gives the first entry and 2 the second, which is null. Numbers outside are answered
        // like the nearest end: -1 like 1, and 9 like 2.
        Assert.Equal(
            (weak, weak, null, null),
            (profile.GetFallback(-1), profile.GetFallback(1), profile.GetFallback(2), profile.GetFallback(9))
        );
        // Without expiry the answer is 0, and the minimum of 1 floor no longer applies.
        profile.expiresAfterFloors = false;
        Assert.Equal(0, profile.GetDuration("weak"));
    }
}
