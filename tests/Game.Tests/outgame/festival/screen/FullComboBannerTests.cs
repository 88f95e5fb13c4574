/*
 * Checks that the full combo banner looks at the whole run and not just at the foes struck: the
 * same single kill shows it or not, depending on an earlier blow.
 */
using Engine;
using Xunit;

public sealed class FullComboBannerTests
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_lost_blow_before_the_first_foe_costs_the_banner(bool losesOne)
    {
        using var driver = GameDriver.Start();
        MoonFesUI screen = driver.Content.Get<Template>("festival-play").Copy().Need<MoonFesUI>();
        MoonCollectRhythmRun run = Songs.Chart("8 Up").Run();
        // At 3.6 the foe is near but out of reach, so this breaks the combo without spoiling the
        // foe.
        if (losesOne)
            run.Attack(MoonCollectDirection.Up, 3.6);
        screen.fullCombo.TryShow(run);
        Assert.False(screen.fullCombo.banner.Object.IsOn);
        run.Attack(MoonCollectDirection.Up, 4);
        Assert.Equal(1, run.Kills);
        screen.fullCombo.TryShow(run);
        Assert.Equal(!losesOne, screen.fullCombo.banner.Object.IsOn);
    }
}
