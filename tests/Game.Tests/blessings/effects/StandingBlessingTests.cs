/*
 * Tries blessings that change with passing time, rooms, karma, the number of enemies, or simply by
 * being owned. Tests move the clock with Driver.Run or raise the event a blessing listens to, and
 * compare the stat after each step. The steps of a loop build on each other, so their order
 * matters. _flashes counts activations from the constructor on, and shows whether a blessing
 * announces itself too often.
 */
using Engine;
using Xunit;
using static BlessTag;

/// <summary>Blessings that follow time, the room or the run.</summary>
public sealed class StandingBlessingTests : IDisposable
{
    readonly BoardGame _game = new();
    int _flashes;

    public StandingBlessingTests() => Events.OnBlessingEffectActivated += _ => _flashes++;

    EventManager Events => _game.Driver.Manager<EventManager>();
    AttributeSystem Stats => _game.Hero.AttributeSystem!; // Every hero has it.

    public void Dispose() => _game.Dispose();

    [Fact]
    public void An_hourglass_runs_out_and_is_turned_in_each_room()
    {
        float usual = _game.Stat(StatType.Attack);
        _game.Give(new BrokenHourglassBuff(), (Power, 0.5f), (Time, 10));
        // Owning the hourglass isn't enough; it starts only when a room is entered.
        Assert.Equal(usual, _game.Stat(StatType.Attack));
        // The bonus shrinks evenly over the 10 seconds: after 5 half of 0.5 is left, after 10.1
        // nothing.
        foreach ((float wait, float bonus) in (ReadOnlySpan<(float, float)>)[(0, 0.5f), (5, 0.25f), (5.1f, 0)])
        {
            // Only the first step enters a room; the others let the same glass run on.
            if (wait == 0) Enter();
            _game.Driver.Run(wait);
            Assert.Equal(usual * (1 + bonus), _game.Stat(StatType.Attack), 0.51f);
        }
        Enter();
        Assert.Equal(usual * 1.5f, _game.Stat(StatType.Attack), 0.51f);
    }

    [Fact]
    public void Charging_comes_back_in_the_blessings_own_time()
    {
        float usual = _game.Stat(StatType.Attack);
        _game.Give(new ContinuousChargingBuff(), (Time, 8));
        // The clock shortens both: 5 of 8 seconds are 4.2 of 6.7.
        BlessInstance clock = _game.Give(new CosmicClockBuff());
        // The steps stand at 4, 5.2, 6.6, 6.9, 10.6 and 11 seconds. A round lasts 8 / 1.2 = 6.67
        // and is strong for its first 4.17, so 6.9 lies in the second round, whose strength ends
        // at 10.83.
        foreach ((float wait, bool isStronger) in (ReadOnlySpan<(float, bool)>)[(4, true), (1.2f, false), (1.4f, false), (0.3f, true), (3.7f, true), (0.4f, false)])
        {
            _game.Driver.Run(wait);
            Assert.Equal(isStronger ? usual * 1.3f : usual, _game.Stat(StatType.Attack), 0.51f);
        }
        // The test sets a time scale of its own beside the clock's. Removing the clock must take
        // away only the clock's share and leave exactly 2.
        BlessingTimeHelper.SetTimeScale(this, 2);
        _game.Owned.RemoveBlessing(clock.InstanceID);
        Assert.Equal(2, BlessingTimeHelper.GlobalTimeScale);
    }

    [Fact]
    public void Blinders_trade_sight_for_strength()
    {
        float usual = _game.Stat(StatType.Attack);
        BlessInstance blinders = _game.Give(new BlindersBuff(), (Power, 0.2f), (Scale, -0.4f));
        // The negative Scale is added to a full sight of 1, which leaves 0.6.
        Assert.Equal((usual * 1.2f, 0.6f), (_game.Stat(StatType.Attack), PlayerVisionModifiers.For(_game.Hero).Multiplier));
        _game.Owned.RemoveBlessing(blinders.InstanceID);
        Assert.Equal((usual, 1), (_game.Stat(StatType.Attack), PlayerVisionModifiers.For(_game.Hero).Multiplier));
    }

    [Fact]
    public void What_is_thrown_is_doubled_and_enlarged_beside_what_others_do()
    {
        // Stands for a chance that comes from elsewhere: the slingshot must add its 0.2 to it, and
        // take only that away again.
        Stats.ProjectileDuplicateChance = 0.1f;
        BlessInstance slingshot = _game.Give(new DoubleSlingshotBuff(), (Chance, 0.2f)), spray = _game.Give(new EnlargementSprayBuff(), (Scale, 0.2f));
        Assert.Equal((0.3f, 0.2f), (MathF.Round(Stats.ProjectileDuplicateChance, 3), Stats.ProjectileScaleBonus));
        // Somebody else writes the bonus while the spray is owned. Its removal must leave this 0.4
        // alone, and not put back an older value.
        Stats.ProjectileScaleBonus = 0.4f;
        _game.Owned.RemoveBlessing(slingshot.InstanceID);
        _game.Owned.RemoveBlessing(spray.InstanceID);
        Assert.Equal((0.1f, 0.4f), (MathF.Round(Stats.ProjectileDuplicateChance, 3), Stats.ProjectileScaleBonus));
    }

    [Fact]
    public void False_blood_follows_the_karma_and_tells_only_of_a_new_height()
    {
        float usual = _game.Stat(StatType.CriticalDamage);
        _game.Give(new FalseBloodBuff(), (Power, 0.05f));
        // The bonus follows the level up and down, but only 3, 4 and 5 are new heights. Falling to
        // 3 and climbing back to 4 adds no flash.
        foreach ((int level, int flashes) in (ReadOnlySpan<(int, int)>)[(3, 1), (4, 2), (3, 2), (4, 2), (5, 3), (0, 3)])
        {
            // Writing the level changes nothing by itself; the blessing hears of it through the
            // notice on the next line.
            _game.Save.Runtime.karmaLevelPoints = level;
            _game.Driver.Manager<KarmaManager>().NotifyKarmaChanged();
            Assert.Equal((usual + level * 0.05f, flashes), (_game.Stat(StatType.CriticalDamage), _flashes));
        }
    }

    [Fact]
    public void A_hunter_wakes_among_many_enemies()
    {
        float usual = _game.Stat(StatType.CriticalRate);
        _game.Give(new HuntersInstinctBuff(), (Scale, 3));
        // From three enemies on the bonus is 20, and five give no more. Going from 3 to 5 isn't a
        // new awakening, hence the single flash at the end.
        foreach ((int alive, int bonus) in (ReadOnlySpan<(int, int)>)[(2, 0), (3, 20), (5, 20), (2, 0)])
        {
            Events.OnEnemyCountChanged?.Invoke(alive);
            Assert.Equal(usual + bonus, _game.Stat(StatType.CriticalRate), 0.01f);
        }
        Assert.Equal(1, _flashes);
    }

    void Enter() => Events.OnRoomEnter?.Invoke(new(default, RoomType.CombatNoSecret, 9, 0, 0));
}
