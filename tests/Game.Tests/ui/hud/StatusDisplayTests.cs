/*
 * Shows heroes with known values on the status panel and reads its texts. The constructor lets the
 * results screen run for a moment and then takes its panel, which the tests fill through
 * Initialize or through the events of the EventManager. They cover how numbers are rounded, which
 * hero is shown after a change, and what happens when the panel is switched off and on or the
 * language changes.
 */
using Engine;
using Xunit;

public sealed class StatusDisplayTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("results");
    readonly StatusDisplayUI _panel;

    public StatusDisplayTests()
    {
        _driver.Run(0.6f);
        _panel = _driver.Find<StatusDisplayUI>();
    }

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// The units differ: defence and critical damage are factors, so 1.0625 becomes 106.2%, but the
    /// critical rate already is a percentage, so 12.34 becomes 12.3%. Halves go to the even number:
    /// 25.5 to 26 and 24.5 to 24.
    /// </summary>
    [Theory]
    [InlineData(12345, 0.255f, 12.34f, 1.5f, "12.3K", "26%", "12.3%", "150%")]
    [InlineData(7, 0.245f, 100, 1.0625f, "7", "24%", "100%", "106.2%")]
    public void Numbers_are_read_as_percent(
        int attack,
        float defence,
        float criticalRate,
        float criticalDamage,
        params string[] expected
    )
    {
        _panel.Initialize(Hero(attack, defence, criticalRate, criticalDamage));
        Assert.Equal(
            expected,
            new[]
            {
                _panel.attackText,
                _panel.defenceRateText,
                _panel.criticalRateText,
                _panel.criticalDamageRateText,
            }.Select(text => text.Value)
        );
        // Hero sets no action speed, so this is the plain value.
        Assert.Equal("100%", _panel.actionSpeedText.Value);
    }

    [Fact]
    public void A_change_is_seen_beside_the_value_and_another_hero_is_there_at_once()
    {
        Player hero = Hero(100, 0, 0, 1);
        _panel.Initialize(hero);
        hero.AttributeSystem.AddModifier(StatType.Attack, new(20, ModifierType.Const, this, StatModifierLayer.Run));
        hero.AttributeSystem.ForceRecalculate();
        Assert.Contains("+20", _panel.attackText.Value);
        EventManager events = _driver.Find<EventManager>();
        Player next = Hero(300, 0, 0, 1);
        // The spawned hero replaces the shown one, and its text carries no trace of the +20.
        events.OnPlayerSpawned?.Invoke(next);
        Assert.Equal("300", _panel.attackText.Value);
        // This hero goes without any event, and another one plays.
        next.Object.Destroy();
        // The panel still holds a destroyed hero. At the next recalculation it has to turn to one
        // that plays.
        GameManager.AllPlayers.Add(Hero(500, 0, 0, 1));
        events.OnStatsRecalculated?.Invoke();
        Assert.Equal("500", _panel.attackText.Value);
        // Switching off must remove as many handlers as switching on adds. One left behind would
        // make this list longer.
        int before = events.OnStatsRecalculated.GetInvocationList().Length;
        _panel.Object.IsOn = false;
        _panel.Object.IsOn = true;
        Assert.Equal(before, events.OnStatsRecalculated.GetInvocationList().Length);
    }

    [Fact]
    public void Another_language_writes_its_percents_at_once()
    {
        _panel.Initialize(Hero(100, 0, 0, 1));
        Game.Of<Texts>().Language = "fr-FR";
        // Without this, a language that writes the same sign would let the next check pass even if
        // the panel never changed.
        Assert.NotEqual("%", Texts.Percent);
        Assert.Equal($"100{Texts.Percent}", _panel.actionSpeedText.Value);
    }

    /// <summary>
    /// Attack comes from the data that Initialize takes over; the other three are written as base
    /// values after it.
    /// </summary>
    Player Hero(int attack, float defence, float criticalRate, float criticalDamage)
    {
        Player hero = _driver.Make(
            new Player
            {
                data = new() { maxHp = 100, attackDamage = attack },
            }
        );
        AttributeSystem stats = hero.AttributeSystem;
        stats.Initialize(hero);
        stats.SetBaseStat(StatType.DefenceRate, defence);
        stats.SetBaseStat(StatType.CriticalRate, criticalRate);
        stats.SetBaseStat(StatType.CriticalDamage, criticalDamage);
        return hero;
    }
}
