/*
 * Tests the archer's normal blow and the arrows that are shot while the attack is held. Most tests
 * get their hero from Ready, which places a foe in the line of fire and records each basic arrow
 * that hits him in _shots and _criticals. They then hold by StartCasting or the key, step until
 * enough arrows have hit, and let go. As xUnit makes a new instance for each case, both fields
 * start empty.
 */
using Engine;
using Xunit;

public sealed class PlayerArcherTests
{
    /// <summary>
    /// Game time of each hit by a basic arrow, in order, so that differences give the pace.
    /// </summary>
    readonly List<double> _shots = [];
    int _criticals;

    [Fact]
    public void Its_blow_pushes_a_cell_and_a_wall_holds()
    {
        using var ground = GameDriver.Start("ground").LayFloor(4, 3);
        PlayerArcher hero = ground.PutHero<PlayerArcher>("archer");
        Enemy foe = ground.PutTarget(2);
        hero.TeleportToGrid(ground[1, 1]);
        for (int blow = 0; blow < 2; blow++)
        {
            ground.Strike(hero);
            ground.Run(0.5f);
            // The first blow pushes him from 2 to 3, the last cell. The second, struck from 2,
            // finds no cell behind him, and he stays.
            Assert.Same(ground[3, 1], foe.ThisGrid);
            hero.TeleportToGrid(ground[2, 1]);
        }
    }

    [Theory]
    [InlineData(0, 0, 1)]
    [InlineData(1, 2, 1)]
    [InlineData(3, 2, 1.3f)]
    public void Arrows_rain_while_it_is_held_and_every_third_is_special(int level, int criticals, float speedUp)
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerArcher hero = Ready(ground, level);
        hero.StartCasting();
        // Seven hits include the third and the sixth, hence two criticals from level 1 on.
        ground.StepUntil(() => _shots.Count == 7, maxSeconds: 5);
        // The first arrows come at its usual pace, those after the third one quicker.
        float interval = hero.channelInterval / hero.AttackSpeed * speedUp;
        // AttackSpeed is read after the speed-up has begun, so interval multiplies it out again.
        // With a usual speed of 1 and a speedUp of 1.3, 1.3 is read, and dividing by it and
        // multiplying by 1.3 gives the usual pace.
        Assert.Equal(interval, _shots[1] - _shots[0], 0.02);
        Assert.Equal(interval / speedUp, _shots[6] - _shots[5], 0.02);
        Assert.Equal(criticals, _criticals);

        float pace = hero.AttackSpeed;
        hero.CancelCasting();
        Assert.Equal(pace / speedUp, hero.AttackSpeed, speedUp > 1 ? 0.05f : 0.001f);
        ground.Run(1);
        // One arrow may still have been on its way when the hold ended, so eight are allowed.
        Assert.True(_shots.Count <= 8, "it goes on shooting");
    }

    [Fact]
    public void Each_hold_counts_anew()
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerArcher hero = Ready(ground, 1);
        for (int hold = 0; hold < 3; hold++)
        {
            int before = _shots.Count;
            hero.StartCasting();
            // Two arrows a hold never reach a third. If the count went on from hold to hold, the
            // six would include criticals.
            ground.StepUntil(() => _shots.Count == before + 2, maxSeconds: 5);
            hero.CancelCasting();
            ground.Run(1);
        }
        Assert.Equal((6, 0), (_shots.Count, _criticals));
    }

    [Fact]
    public void A_step_cuts_a_shot_short()
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerArcher hero = Ready(ground, 0);
        ground.KeyDown(Key.D);
        ground.StepUntil(() => _shots.Count == 1, maxSeconds: 5);
        ground.KeyUp(Key.D);
        ground.Press(Key.W, 0.09f);
        ground.Run(0.02f);
        // Only 0.11 seconds have passed since the key was let go, and he must be stepping already.
        Assert.Equal(CharacterState.Moving, hero.CurrentState);
    }

    [Fact]
    public void At_the_end_each_hit_sends_one_more_arrow()
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerArcher hero = Ready(ground, 5);
        int more = 0;
        hero.AttackSystem.onAttackHit += (_, hit) => more += hit.AttackData == hero.breakThrough5Attack ? 1 : 0;
        hero.StartCasting();
        ground.StepUntil(() => _shots.Count == 2, maxSeconds: 5);
        hero.CancelCasting();
        ground.Run(1.5f);
        // The extra arrows are counted apart by their own attack. Were they also in _shots, the
        // two numbers could not be compared.
        Assert.Equal(_shots.Count, more);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(4)]
    public void Arrows_fly_as_far_as_its_card_says(int level)
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerArcher hero = ground.PutHero<PlayerArcher>("archer", level);
        // The card's second value is the reach in cells. The foe stands one cell beyond it first,
        // where nothing may hit, then exactly at it.
        int reach = int.Parse(hero.GetActiveDescription("{1}"), null);
        int hits = 0;
        hero.AttackSystem.onAttackHit += (_, _) => hits++;
        Enemy foe = ground.PutTarget(hero.ThisGrid!.x + reach + 1);
        Shoot();
        Assert.Equal(0, hits);
        foe.TeleportToGrid(ground[hero.ThisGrid.x + reach, hero.ThisGrid.y]);
        Shoot();
        Assert.NotEqual(0, hits);

        void Shoot()
        {
            hero.StartCasting();
            ground.Run(2);
            hero.CancelCasting();
            ground.Run(1);
        }
    }

    /// <summary>An archer whose arrows are counted by somebody that they hit.</summary>
    PlayerArcher Ready(GameDriver ground, int level)
    {
        PlayerArcher hero = ground.PutHero<PlayerArcher>("archer", level);
        hero.StrikeWithoutCriticals();
        ground.PutTarget(3);
        hero.AttackSystem.onAttackHit += (_, hit) =>
        {
            // Other attacks, such as the extra arrows of level 5, would spoil both the count and
            // the intervals.
            if (!hero.IsHoldChannelBasicAttack(hit.AttackData))
                return;
            _shots.Add(ground.Game.Clock.Time);
            _criticals += hit.IsCritical ? 1 : 0;
        };
        return hero;
    }
}
