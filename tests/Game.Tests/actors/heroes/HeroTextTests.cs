/*
 * Compares what a hero's texts say with what the game does. Texts come from the content as
 * templates with open places, and the hero fills them with his own numbers. The first two tests
 * need only the hero of the template, who was never put on a floor; the last one plays a real
 * charge and compares its damage with the percentages in the English text. Breakthroughs reach the
 * texts through the save, where Reach writes them.
 */
using System.Globalization;
using System.Text.RegularExpressions;
using Engine;
using Xunit;

/// <summary>Players choose a hero by what its texts promise.</summary>
public sealed partial class HeroTextTests
{
    public static TheoryData<PlayerType> All => EveryHeroTests.All;

    [Theory]
    [MemberData(nameof(All))]
    public void All_that_its_texts_leave_open_is_filled(PlayerType type)
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        string name = Heroes.TemplateOf(type);
        // Screens ask heroes who were never in play.
        Player hero = ground.Content.Get<Template>(name).Get<Player>();
        foreach (
            Func<TextRecord, string> language in new Func<TextRecord, string>[] { text => text.ko, text => text.en }
        )
        {
            List<string> texts =
            [
                hero.GetPassiveDescription(Text("passive")),
                hero.GetActiveDescription(Text("active")),
            ];
            for (int level = 1; level <= 5; level++)
                texts.Add(hero.GetBreakthroughDescription(level, Text($"breakthrough-{level}")));
            // A brace that is left is a place that the hero had no number for.
            Assert.All(texts, text => Assert.DoesNotContain('{', text));
            // A promise of nothing is a number that was forgotten.
            Assert.All(texts, text => Assert.DoesNotMatch(@"(?<![\d.])0(?![\d.])", text));

            string Text(string part) => language(ground.Content.Get<TextRecord>($"hero.{name}.{part}"));
        }
    }

    /// <summary>The lamp says so, too, but who looks at the skill would read the old number.</summary>
    [Theory]
    [InlineData(PlayerType.Silvia, 1, "0.8s", "0.3s")]
    [InlineData(PlayerType.Karon, 3, "for 20s", "for 30s")]
    public void Its_skill_tells_what_a_lamp_has_changed(PlayerType type, int level, string before, string after)
    {
        using var ground = GameDriver.Start("ground");
        string name = Heroes.TemplateOf(type);
        Player hero = ground.Content.Get<Template>(name).Get<Player>();
        string words = ground.Content.Get<TextRecord>($"hero.{name}.active").en;
        Assert.Contains(before, hero.GetActiveDescription(words), StringComparison.Ordinal);
        // Only the saved record changes. The same hero is asked again with the same words, so he
        // must look up his level at each call and not keep the first number.
        ground.Reach(type, level);
        Assert.Contains(after, hero.GetActiveDescription(words), StringComparison.Ordinal);
    }

    /// <summary>A full charge deals the damage that the text states, in percent of the attack.</summary>
    [Theory]
    [MemberData(nameof(All))]
    public void Its_skill_does_what_its_text_promises(PlayerType type)
    {
        const int Attack = 1000;
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        string name = Heroes.TemplateOf(type);
        Player hero = ground.PutHero<Player>(name);
        // Enough health that he outlives the blows and the charge.
        Enemy foe = ground.PutTarget(1, health: 100_000_000);
        ground.BeginFight(foe);
        hero.AttributeSystem.SetBaseStat(StatType.Attack, Attack);
        // A critical hit would deal another amount than the text states.
        hero.StrikeWithoutCriticals();
        // Each percentage becomes damage at an attack of 1000: 150% would be 1500. They are
        // rounded to whole numbers, since hits report whole damage.
        var promised = new List<int>();
        foreach (
            Match number in Percent()
                .Matches(hero.GetActiveDescription(ground.Content.Get<TextRecord>($"hero.{name}.active").en))
        )
            promised.Add(
                (int)MathF.Round(float.Parse(number.Groups[1].Value, CultureInfo.InvariantCulture) * Attack / 100)
            );
        // Some heroes must gather strength before their skill does anything.
        for (int blow = 0; blow < 3; blow++)
        {
            foe.TeleportToGrid(ground[1, 1]);
            ground.Strike(hero);
        }
        ground.Run(2);
        foe.TeleportToGrid(ground[1, 1]);
        var done = new HashSet<int>();
        // Listens only from here on, so the blows that gathered strength can't pass for the skill.
        hero.AttackSystem.onAttackHit += (_, hit) => done.Add(hit.DamageAmount);
        ground.Press(Key.D, 1);
        ground.Run(1);
        // One match is enough, because a text may also name percentages that are not the damage of
        // a hit.
        Assert.True(
            promised.Any(done.Contains),
            $"promised {string.Join(", ", promised)}, done {string.Join(", ", done)}"
        );
    }

    /// <summary>
    /// Takes digits and dots right before a percent sign; the first group is the number without the
    /// sign.
    /// </summary>
    [GeneratedRegex(@"([\d.]+)%")]
    private static partial Regex Percent();
}
