/*
 * Checks the numbers that fly up at hits, healing and shields: how a value is written, how its
 * view moves and how views are reused. Tests hand a request to Numbers, let the driver run and
 * look at the active views through Seen. A view that has finished or is switched off goes back to
 * a pool, so it drops out of Seen but is still found when inactive ones are included.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class DamageNumberTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    DamageNumberManager Numbers => _driver.Find<DamageNumberManager>();

    List<DamageNumberView> Seen => _driver.FindAll<DamageNumberView>();

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// Values up to 9999 are written in full. From 10,000 they are cut, not rounded, to tenths of a
    /// thousand, and from 10,000,000 to tenths of a million: 12,399 gives 12.3K, and 10,099 gives
    /// 10K because a zero tenth is left out. The sign of the value is dropped, even for
    /// int.MinValue, whose positive counterpart doesn't fit in an int. A plain zero shows nothing,
    /// but a symbol or shield makes it visible.
    /// </summary>
    [Theory]
    [InlineData(7, "7")]
    [InlineData(9999, "9999")]
    [InlineData(10_000, "10K")]
    [InlineData(10_099, "10K")]
    [InlineData(10_100, "10.1K")]
    [InlineData(12_399, "12.3K")]
    [InlineData(9_999_999, "9999.9K")]
    [InlineData(10_000_000, "10M")]
    [InlineData(12_345_678, "12.3M")]
    [InlineData(-305, "305")]
    [InlineData(int.MinValue, "2147.4M")]
    [InlineData(0, "")]
    [InlineData(0, "+0", DamageNumberSymbol.Plus)]
    [InlineData(8, "-8", DamageNumberSymbol.Minus)]
    [InlineData(0, "0<sprite=icons/shield>", DamageNumberSymbol.None, true)]
    public void Large_values_are_cut_short(
        int value,
        string shown,
        DamageNumberSymbol symbol = DamageNumberSymbol.None,
        bool shield = false
    )
    {
        Numbers.ShowNumber(new(default, value, DamageNumberStyle.Shield, symbol, shield));
        // A request that makes no view counts as an empty text.
        Assert.Equal(shown, Seen.SingleOrDefault()?.Value ?? "");
    }

    [Fact]
    public void A_number_pops_hops_and_fades()
    {
        Numbers.ShowNumber(new(new(2, 3, 0), 12, DamageNumberStyle.Normal, AdditionalYOffset: 0.4f));
        DamageNumberView view = Assert.Single(Seen);
        // The height is 3 + 0.4 from the request + 1.35 of the usual offset = 4.75; the scale
        // begins at 0.7.
        Assert.Equal((new Vector2(2, 4.75f), 0.7f), (view.Object.Position, view.Object.LocalScale.X));
        _driver.Run(0.12f);
        // At 0.12 s the number is at 1.3 times its scale: 0.7 * 1.3 = 0.91.
        Assert.Equal(0.91f, view.Object.LocalScale.X, 0.01f);
        _driver.Run(0.28f);
        Assert.Equal((0.7f, 1f), (view.Object.LocalScale.X, view.tint.A));
        // At 0.4 s it is back to its first scale, still opaque, and has risen by 1 to 1.3.
        Assert.InRange(view.Object.Position.Y, 5.75f, 6.05f);
        _driver.Run(0.35f);
        Assert.InRange(view.tint.A, 0.01f, 0.3f);
        // The sideways drift may go either way, so the range reaches 0.35 to both sides of 2.
        Assert.InRange(view.Object.Position.X, 1.65f, 2.35f);
        // This brings the total to 0.78 s, at which the view is gone.
        _driver.Run(0.03f);
        Assert.Empty(Seen);
    }

    [Fact]
    public void Each_hit_has_its_own_number_and_views_are_used_again()
    {
        // Six views lie ready before the first number is shown.
        Assert.Equal(6, CountAll());
        for (int round = 0; round < 3; round++)
        {
            for (int i = 1; i <= 20; i++)
                Numbers.ShowNumber(new(default, i, DamageNumberStyle.Critical));
            Assert.Equal(20, Seen.Count);
            // A number that is switched off goes back to the pool.
            Seen[0].Object.IsOn = false;
            Assert.Equal(19, Seen.Count);
            // Longer than the 0.78 s a number lives, so all views are back before the next round.
            _driver.Run(0.8f);
        }
        // The pool grew to the 20 of the first round and no further; later rounds used the same
        // views.
        Assert.Equal(20, CountAll());

        int CountAll() => _driver.FindAll<DamageNumberView>(alsoInactive: true).Count;
    }

    [Fact]
    public void Numbers_that_fly_as_the_room_is_left_go_back_to_the_pool_once()
    {
        for (int i = 1; i <= 20; i++)
            Numbers.ShowNumber(new(default, i, DamageNumberStyle.Normal));
        // The views are returned in the middle of their flight, which must leave none active and
        // no warning in the log.
        _driver.Game.Pool.ReturnAllIn(Numbers.Object);
        Assert.Empty(Seen);
        Assert.Empty(_driver.Log.Warnings);
    }

    /// <summary>Side by side they would read as one.</summary>
    [Fact]
    public void Of_two_numbers_that_come_together_the_later_one_begins_higher()
    {
        Numbers.ShowNumber(new(default, 1, DamageNumberStyle.Normal));
        Numbers.ShowNumber(new(new(0.5f, 0, 0), 2, DamageNumberStyle.Normal));
        float first = HeightOf("1");
        // Only 0.5 apart and at the same moment, the second number starts 0.3 to 0.5 higher.
        Assert.InRange(HeightOf("2") - first, 0.3f, 0.5f);
        _driver.Run(0.2f);
        Numbers.ShowNumber(new(default, 3, DamageNumberStyle.Normal));
        // After 0.2 s the first has risen out of the way, so a new one at the same spot starts at
        // the normal height.
        Assert.Equal(first, HeightOf("3"));

        float HeightOf(string number) => Seen.Single(view => view.Value == number).Object.Position.Y;
    }

    [Fact]
    public void A_number_moves_in_its_own_way_if_it_brings_a_whole_one()
    {
        Numbers.styleMotionOverrides.Add(new(DamageNumberStyle.Heal, new(0, 0.3f, 0, 1, 0, 0.1f)));
        // Settings with nothing but a pop duration are incomplete and give way to the style's
        // override, which ends within 0.32 s. The complete settings of the next request win over
        // it and last longer, up to 0.52 s.
        Numbers.ShowNumber(new(default, 1, DamageNumberStyle.Heal, MotionSettings: new() { PopDuration = 5 }));
        Numbers.ShowNumber(new(default, 2, DamageNumberStyle.Heal, MotionSettings: new(1, 0.5f, 0, 1, 0, 0.1f)));
        _driver.Run(0.32f);
        Assert.Equal("2", Assert.Single(Seen).Value);
        _driver.Run(0.2f);
        Assert.Empty(Seen);
    }

    [Fact]
    public void Blows_healing_and_shields_fly_up_from_the_hero()
    {
        HealthSystem health = _driver.Put<Player>("warrior", 4, 4).HealthSystem;
        health.TakeDamage(Fighters.Hit(30));
        health.Heal(5);
        health.AddShield(12);
        // Sorting by character code makes the check independent of the order of the views: '+'
        // comes before '-', and '1' before '5'.
        Assert.Equal(
            ["+12<sprite=icons/shield>", "+5", "-30"],
            Seen.Select(view => view.Value).Where(text => text[0] is '+' or '-').Order(StringComparer.Ordinal)
        );
    }
}
