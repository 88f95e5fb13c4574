/*
 * Changes the life, shield and currency of a hero and reads what the HUD makes of it: the two
 * sliders with their text, the light at the edges and the alarm of low life. The constructor puts
 * a hero with 100 life into the scene and opens the canvas before it looks for the bar and the
 * feedback. The tests then change the health system and let time run where something fades, drains
 * or beats.
 */
using Engine;
using Xunit;

public sealed class LifeBarTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly Player _hero;
    readonly HealthSystem _health;
    readonly HealthShieldBarUI _bar;
    readonly HudFeedback _feedback;

    public LifeBarTests()
    {
        _hero = _driver.Put<Player>("warrior", 4, 4);
        _health = _hero.HealthSystem;
        _bar = _driver.Open<FixedCanvasManager>().Object.GetInChildren<HealthShieldBarUI>();
        _feedback = _driver.Find<HudFeedback>();
        SetMost(100);
        _health.SetCurrentHealth(100, 0);
        // Whatever the setup itself set off has faded by now, so the tests begin with dark edges
        // and a resting bar.
        _driver.Run(1);
    }

    float Edge => _feedback.hitEffectImage.tint.A;
    float Alarm => _feedback.hpAlertImage.tint.A;

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// The scale is the larger of most life and shield: 150 and 200 give 200, not a sum. In the
    /// text, thousands get one decimal, so 999,999 is rounded up to 1000.0K while 999 stays as it
    /// is.
    /// </summary>
    [Theory]
    [InlineData(150, 120, 200, "120/150 <sprite=icons/shield>200", 200)]
    [InlineData(150, 120, 0, "120/150", 150)]
    [InlineData(2000, 1500, 0, "1.5K/2.0K", 2000)]
    [InlineData(999_999, 999, 0, "999/1000.0K", 999_999)]
    public void Life_and_shield_share_one_scale(int most, int now, int shield, string text, float scale)
    {
        SetMost(most);
        _health.SetCurrentHealth(now, shield);
        Assert.Equal(text, _bar.hpText.Value);
        Assert.Equal(
            (scale, now, shield, shield > 0),
            (_bar.hpSlider.most, _bar.hpSlider.value, _bar.shieldSlider.value, _bar.shieldSlider.Object.IsOn)
        );
    }

    /// <summary>The heart lies over the beginning of the bar.</summary>
    [Theory]
    [InlineData(0, false)]
    [InlineData(1, true)]
    public void The_last_bit_of_life_is_seen_beside_the_heart(int now, bool isSeen)
    {
        SetMost(1000);
        _health.SetCurrentHealth(now, 0);
        _driver.Run(0.1f);
        Area life = _bar.hpSlider.Object.Need<Box>().AreaOnCanvas;
        // The right end of the filled part, on the canvas. A true share of 1 in 1000 would hardly
        // leave the left edge, so the bar has to draw more than that to come out from behind the
        // heart.
        float end = life.Least.X + _bar.hpSlider.fill.filled * life.Size.X;
        Assert.Equal(isSeen, end > _bar.hitAlert.Object.Need<Box>().AreaOnCanvas.Most.X);
    }

    [Fact]
    public void What_was_lost_drains_away_and_what_was_won_is_there_at_once()
    {
        _health.SetCurrentHealth(70, 0);
        // The front slider falls at once, and the one behind it still shows the old 100 until it
        // has drained.
        Assert.Equal((70, 100), (_bar.hpSlider.value, _bar.hpSubSlider.value));
        _driver.Run(0.25f);
        Assert.InRange(_bar.hpSubSlider.value, 71, 99);
        _driver.Run(0.3f);
        Assert.Equal(70, _bar.hpSubSlider.value);
        // The drained slider must rise together with life; if it stayed at 70 it would lie hidden
        // and the next loss would start from a wrong place.
        _health.Heal(20);
        Assert.Equal((90, 90), (_bar.hpSlider.value, _bar.hpSubSlider.value));
    }

    [Fact]
    public void Hits_and_gifts_light_up_the_edges_each_in_its_colour()
    {
        _health.AddShield(50);
        Assert.Equal(HudHitFlash.ShieldRecoverRgb.WithAlpha(0.5f), _feedback.hitEffectImage.tint);
        // The shield takes it all, and still it is felt.
        _health.TakeDamage(Fighters.Hit(10));
        // The light begins at 0.5 and has sunk to about 0.3 after 0.2 seconds.
        _driver.Run(0.2f);
        Assert.Equal(0.3f, Edge, 0.02f);
        Assert.InRange(_bar.hitAlert.tint.A, 0.1f, 1);
        _health.SetCurrentHealth(60, 0);
        _health.Heal(5);
        Assert.Equal(HudHitFlash.HealRgb.WithAlpha(0.5f), _feedback.hitEffectImage.tint);
        // The light must go out although the clock of the game is paused.
        _driver.Game.Clock.Pause(this);
        _driver.Run(0.6f);
        Assert.Equal(0, Edge);
    }

    /// <summary>In a run the player sees no food, and would wonder about the light.</summary>
    [Theory]
    [InlineData(true, 0.5f)]
    [InlineData(false, 0)]
    public void Of_all_that_the_purse_tells_only_more_food_lights_up_the_edges_of_the_camp(bool isInCamp, float light)
    {
        _driver.Find<FixedCanvasManager>().panels.Show(isInCamp);
        // The first refresh only tells the feedback how much there is, so it must not light
        // anything. The second one finds 10 more food.
        _driver.Find<UserCurrencyManager>().RefreshCurrencyUI();
        Assert.Equal(0, Edge);
        SaveLoadDataManager.Instance.Server.satiety += 10;
        _driver.Find<UserCurrencyManager>().RefreshCurrencyUI();
        Assert.Equal(light, Edge);
    }

    [Fact]
    public void Low_life_beats_like_a_heart_that_no_further_hit_disturbs()
    {
        // 21 of 100 is still quiet, and 20 starts the alarm.
        _health.SetCurrentHealth(21, 0);
        _driver.Run(0.5f);
        Assert.Equal(0, Alarm);
        _health.SetCurrentHealth(20, 0);
        _driver.Run(0.5f);
        // This hit falls in the middle of the rise. If it started the beat anew, the alarm would
        // not stand at 0.2 one second after the first hit, nor at 0 after two.
        _health.SetCurrentHealth(15, 0);
        _driver.Run(0.5f);
        Assert.Equal(0.2f, Alarm, 0.001f);
        _driver.Run(1);
        Assert.Equal(0, Alarm, 0.001f);
        Assert.Equal("Player_LowHp_Heartbeat", _driver.NewestSound);
        _driver.Run(1);
        // Death ends the alarm at once, without another step.
        _health.SetCurrentHealth(0, 0);
        Assert.Equal(0, Alarm);
    }

    void SetMost(int health)
    {
        // The base value alone isn't enough: the recalculation makes the new maximum count before
        // the next line sets or reads life.
        _hero.AttributeSystem.SetBaseStat(StatType.Hp, health);
        _hero.AttributeSystem.ForceRecalculate();
    }
}
