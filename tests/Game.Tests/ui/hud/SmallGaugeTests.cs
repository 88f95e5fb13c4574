/*
 * Checks small parts of the HUD: the row of energy icons, the badge of the action speed boost, the
 * number of the wave and the edges of a popup. The tests change the hero, the boost or the wave
 * and read the images and texts that follow. Those for boost and wave open the canvas of the HUD
 * first, since badge and counter are looked up right after it.
 */
using Engine;
using Xunit;

public sealed class SmallGaugeTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Energy_fills_one_icon_after_the_other()
    {
        Player hero = _driver.Put<Player>("warrior", 4, 4);
        // An icon stands for 10 energy: 25 fills two, lights the third at (25 - 20) / 10 = 0.5,
        // and leaves the fourth off.
        hero.AttributeSystem.SetBaseStat(StatType.Energy, 25);
        hero.AttributeSystem.ForceRecalculate();
        var row = new SceneObject("Energy");
        List<Image> icons = [.. Enumerable.Range(0, 4).Select(i => new SceneObject($"{i}", row).Add(new Image()))];
        row.Add(new EnergyBarUI { icons = icons }).Initialize(hero);
        _driver.Run(0.4f);
        Assert.Equal(
            [(true, 1), (true, 1), (true, 0.5f), (false, 1)],
            icons.Select(icon => (icon.Object.IsOn, icon.tint.A))
        );
        // The gauge still follows the hero after it was hidden for a while.
        row.IsOn = false;
        row.IsOn = true;
        // 35 reaches beyond the 30 of the first three icons, so the fourth must come on, and
        // without a step in between.
        hero.AttributeSystem.SetBaseStat(StatType.Energy, 35);
        hero.AttributeSystem.ForceRecalculate();
        Assert.True(icons[3].Object.IsOn);
    }

    [Fact]
    public void A_boost_bought_in_the_camp_runs_out_in_the_run()
    {
        Player hero = _driver.Put<Player>("warrior", 4, 4);
        _driver.Open<FixedCanvasManager>();
        BoostBadge badge = _driver.Find<BoostBadge>();
        // Kept to prove later that the boost changes the speed and that its end restores exactly
        // this value.
        float slow = hero.AttributeSystem.GetCalculateStat(StatType.AttackSpeed);
        Assert.True(ActionSpeedBoostManager.TryActivateBoost(ActionSpeedBoostManager.BoostUseType.Ad));
        // Refused while the first boost runs, and a refusal uses up nothing: the gem count below
        // is still 0/4.
        Assert.False(ActionSpeedBoostManager.TryActivateBoost(ActionSpeedBoostManager.BoostUseType.Gem));
        // Two seconds in the camp take nothing off the ten minutes; the time only runs down once
        // the state is InRun.
        _driver.Run(2);
        Assert.Equal(
            (true, "10:00", "1/2", "0/4"),
            (
                badge.actionSpeedBoostRoot.IsActive,
                badge.actionSpeedBoostTimerText.Value,
                ActionSpeedBoostManager.GetAdDailyUseCountText(),
                ActionSpeedBoostManager.GetGemDailyUseCountText()
            )
        );
        Assert.NotEqual(slow, hero.AttributeSystem.GetCalculateStat(StatType.AttackSpeed));
        _driver.Find<GameManager>().SetState(GameManager.GameState.InRun);
        // Whole steps are counted here, so exactly 60 seconds of the game pass and 10:00 becomes
        // 09:00.
        for (int i = 0; i < 60 * Clock.StepsPerSecond; i++)
            _driver.Game.Step();
        Assert.Equal("09:00", badge.actionSpeedBoostTimerText.Value);
        // With the 60 before, this makes 601 seconds, one more than the 600 of the boost.
        for (int i = 0; i < 541 * Clock.StepsPerSecond; i++)
            _driver.Game.Step();
        Assert.Equal(
            (false, slow),
            (badge.actionSpeedBoostRoot.IsActive, hero.AttributeSystem.GetCalculateStat(StatType.AttackSpeed))
        );
    }

    [Fact]
    public void The_number_of_a_wave_is_seen_while_it_runs()
    {
        _driver.Open<FixedCanvasManager>();
        Text number = _driver.Find<WaveModeCounterHud>().counterText;
        WaveModeManager waves = _driver.Find<WaveModeManager>();
        Assert.False(number.IsActive);
        waves.BeginMinorWave(3, 2);
        Assert.Equal((true, "3-2"), (number.IsActive, number.Value));
        // The wave is over once the manager waits, and the number must vanish in the same call.
        waves.SetState(WaveModeManager.WaveState.Waiting);
        Assert.False(number.IsActive);
    }

    [Fact]
    public void A_popup_over_the_HUD_lights_up_its_own_edges()
    {
        HealthSystem health = _driver.Put<Player>("warrior", 4, 4).HealthSystem;
        var popup = new SceneObject("Popup");
        Image edge = new SceneObject("HitEffect", popup).Add(new Image());
        // Added after its HitEffect child, because the image isn't handed to it.
        popup.Add(new PopupHudHitEffectSync());
        health.TakeDamage(Fighters.Hit(10));
        Assert.Equal(HudHitFlash.DamageRgb.WithAlpha(0.5f), edge.tint);
        health.Heal(5);
        Assert.Equal(HudHitFlash.HealRgb.WithAlpha(0.5f), edge.tint);
        _driver.Run(0.6f);
        Assert.Equal(0, edge.tint.A);
        // Closed in the middle of a flash, it is dark when it opens again.
        health.Heal(5);
        // Off and on again without time in between: the fading can't be what darkens the edge.
        popup.IsOn = false;
        popup.IsOn = true;
        Assert.Equal(0, edge.tint.A);
    }
}
