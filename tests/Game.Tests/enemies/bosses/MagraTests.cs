/*
 * Checks Magra's spines, breath, stones and claws on a floor of 7 by 14 cells. The constructor
 * puts her at (3, 10) with her AI off, so she attacks only through Use, which first makes the
 * attack ready. Most tests then run the clock to chosen moments and compare rows, because she
 * faces the hero along the column. AssertWalksAfter closes the breath tests by showing that the
 * hero can move again.
 */
using Engine;
using Xunit;

public sealed class MagraTests : IDisposable
{
    public enum End
    {
        None,
        Death,
        SwitchedOff,
        HeroLeaves,
    }

    readonly GameDriver _driver = GameDriver.Start("ground").LayFloor(7, 14);
    readonly EnemyMagra _magra;

    public MagraTests()
    {
        _driver.EnterRoom();
        _magra = _driver.Put<EnemyMagra>("magra", 3, 10);
        _magra.aiMachine.OnDisableAI();
    }

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData(true, 500, 1)]
    [InlineData(true, 0, 0)]
    [InlineData(false, 500, 0)]
    [InlineData(null, 500, 0)]
    public void A_spine_loses_one_by_a_normal_attack_and_nothing_by_all_else(bool? isNormal, int damage, int lost)
    {
        Enemy spine = _driver.Put<Enemy>("magra-spine", 3, 3);
        HealthSystem health = spine.HealthSystem;
        Assert.Equal(spine.data.maxHp, health.MaxHp);
        // The null case stands for damage that comes from no attack at all. Like a skill, it must
        // cost the spine nothing.
        health.TakeDamage(
            new()
            {
                DamageAmount = damage,
                AttackData = isNormal is { } normal ? new AttackData { damageRate = 1, isNormalAttack = normal } : null,
            }
        );
        Assert.Equal(lost, health.MaxHp - health.CurrentHp);
    }

    [Fact]
    public void Whoever_stands_where_spines_rise_is_pushed_down_and_she_steps_back_once()
    {
        Player hero = _driver.PutImmortalHero(3, 8);
        _driver.Put<Enemy>("magra-spine", 3, 7);
        int ends = 0;
        Assert.True(Use(_magra.skill3Attack, () => ends++));
        _driver.Run(4);
        // The hero ends in row 6 rather than 7, since a spine already stands on the cell just
        // below him. She moves from row 10 to 11.
        Assert.Equal((6, 11, 1), (hero.ThisGrid?.y, _magra.ThisGrid?.y, ends));
        Assert.All(Enumerable.Range(1, 5), x => Assert.IsType<EnemyMagraSpine>(_driver[x, 8].GridEntity));
        Assert.DoesNotContain(GameManager.Instance.CurrentRoom.SpawnedEnemies, spine =>
            spine.CountTowardsClear || !spine.isSummonedEnemy
        );
        // The world ends above her.
        Assert.True(Use(_magra.skill3Attack, () => ends++));
        _driver.Run(4);
        // Two more uses bring her only from row 11 to 12, yet each still completes, which makes
        // three ends.
        Assert.True(Use(_magra.skill3Attack, () => ends++));
        _driver.Run(4);
        Assert.Equal((12, 3), (_magra.ThisGrid?.y, ends));
    }

    [Theory]
    [InlineData(5, null, 8)]
    [InlineData(8, null, 8)]
    [InlineData(5, 6, 5)]
    [InlineData(5, 8, 7)]
    [InlineData(0, null, 6)]
    public void Her_breath_draws_the_hero_to_her_mouth_unless_a_spine_holds_him(int from, int? spine, int to)
    {
        // Row 8 is as near as the pull brings him. A spine in row 6 keeps him in row 5, one in row
        // 8 stops him in row 7, and from row 0 he gets six cells far.
        Player hero = _driver.PutImmortalHero(3, from);
        if (spine is { } row)
            _driver.Put<Enemy>("magra-spine", 3, row);
        Assert.True(Use(_magra.skill2Attack));
        _driver.Run(1.75f);
        // Nothing has happened after 1.75 seconds, he is stunned by 1.95, and he has arrived by
        // 2.55.
        Assert.Equal((from, false), (hero.ThisGrid?.y, hero.ConditionHandler.HasStatus(StatusType.Stun)));
        _driver.Run(0.2f);
        Assert.True(hero.ConditionHandler.HasStatus(StatusType.Stun));
        _driver.Run(0.6f);
        Assert.Equal(to, hero.ThisGrid?.y);
        AssertWalksAfter(hero, 1);
    }

    /// <summary>A step from where he stood would lead astray, and one that is pressed on the way would not.</summary>
    [Theory]
    [InlineData(1.65f, 3)]
    [InlineData(1.95f, 2)]
    public void Whoever_is_drawn_to_her_forgets_the_steps_that_he_was_to_take_before(float pressedAfter, int column)
    {
        Player hero = _driver.PutImmortalHero(3, 5);
        Assert.True(Use(_magra.skill2Attack));
        _driver.Run(1.6f);
        // Busy with an action, he cannot step at once, so the key press has to wait. Pressed at
        // 1.65 seconds it is dropped and he ends in column 3; pressed at 1.95, during the pull, it
        // is kept and takes him to column 2.
        hero.BeginAction(CharacterState.Attacking, 0.6f);
        _driver.Run(pressedAfter - 1.6f);
        _driver.Press(Key.A, 0.08f);
        _driver.Run(2);
        Assert.Equal(_driver[column, 8], hero.ThisGrid);
    }

    [Theory]
    [InlineData(0.5f, End.Death, 3)]
    [InlineData(1.95f, End.Death, null)]
    [InlineData(0.5f, End.SwitchedOff, 3)]
    [InlineData(1.95f, End.SwitchedOff, null)]
    [InlineData(0.5f, End.HeroLeaves, 1)]
    public void However_her_breath_ends_the_hero_is_free(float after, End what, int? row)
    {
        Player hero = _driver.PutImmortalHero(3, 3);
        Assert.True(Use(_magra.skill2Attack));
        _driver.Run(after);
        if (what == End.Death)
            _magra.HealthSystem.ForceKill();
        if (what == End.SwitchedOff)
            _magra.Object.IsOn = false;
        if (what == End.HeroLeaves)
        {
            // He is away until the breath is over and comes back in row 1, where nothing may pull
            // at him any more.
            hero.Object.IsOn = false;
            _driver.Run(3);
            hero.Object.IsOn = true;
            hero.TeleportToGrid(_driver[3, 1]);
        }
        _driver.Run(0.2f);
        // When the breath ends during the pull, the row is not foretold. It is read shortly
        // afterwards and must then stay the same for a second.
        int? reached = hero.ThisGrid?.y;
        _driver.Run(1);
        Assert.Equal(row ?? reached, hero.ThisGrid?.y);
        AssertWalksAfter(hero, 0.1f);
    }

    [Fact]
    public void Her_stones_break_on_her_own_spines()
    {
        Player hero = _driver.Put<Player>("warrior", 3, 4);
        hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        Enemy spine = _driver.Put<Enemy>("magra-spine", 3, 6);
        int before = hero.CurrentHp;
        Assert.True(Use(_magra.normalAttack));
        _driver.Run(3);
        // The spine stands between them and stops the stones, and loses no health by it.
        Assert.Equal((before, spine.data.maxHp), (hero.CurrentHp, spine.CurrentHp));
        // Its cell has to be given up before the body goes back to the pool, or the grid would
        // still show a spine there.
        spine.GridClear();
        Pool.Return(spine.Object);
        Assert.True(Use(_magra.normalAttack));
        _driver.Run(3);
        Assert.True(hero.CurrentHp < before);
    }

    /// <summary>In the last row that they reach, too.</summary>
    [Theory]
    [InlineData(8)]
    [InlineData(0)]
    public void Her_stones_hit_only_where_it_has_long_been_red(int row)
    {
        Player hero = _driver.Put<Player>("warrior", 3, row);
        hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        // The hero's cell must have been red for at least 0.55 seconds before the hit, both in the
        // row nearest to her and in the farthest.
        Assert.InRange(BossGround.SecondsOfRed(_driver, hero, _magra, _magra.normalAttack), 0.55, 3);
    }

    [Fact]
    public void One_step_leaves_each_of_her_two_blows()
    {
        _driver.PutImmortalHero(1, 10);
        Assert.True(Use(_magra.attacks.First(attack => attack.Name == "magra-claws")));
        var struck = new HashSet<Grid>();
        for (int blow = 0; blow < 2; blow++)
        {
            // Waits for a red cell that the first blow did not have, so warnings left from it are
            // not taken for the second.
            _driver.StepUntil(() => Reds().Any(cell => !struck.Contains(cell)), maxSeconds: 2);
            _driver.Run(0.2f);
            List<Grid> red = Reds();
            // From each red cell at least one neighbour must be walkable, empty and not red.
            Assert.All(red, cell =>
                Assert.Contains(GridQuery.GetCrossGrids(cell, 1), next =>
                    next.IsWalkable && next.GridEntity is null && !red.Contains(next)
                )
            );
            struck.UnionWith(red);
        }
        // Both blows together cover eleven different cells.
        Assert.Equal(11, struck.Count);

        List<Grid> Reds() =>
            [
                .. _driver
                    .FindAll<DangerArea>()
                    .Select(area => _driver[(int)area.Object.Position.X, (int)area.Object.Position.Y]),
            ];
    }

    bool Use(AttackData attack, Action? onComplete = null)
    {
        // A time far in the past makes the attack ready at once, so tests can use it repeatedly
        // without waiting.
        _magra.AttackSystem.GetAttackInstance(attack).LastAttackTime = -100;
        return _magra.PerformAttackAction(attack, onAttackComplete: onComplete);
    }

    void AssertWalksAfter(Player hero, float seconds)
    {
        _driver.Run(seconds);
        Grid? from = hero.ThisGrid;
        _driver.Press(Key.D);
        _driver.Run(0.6f);
        Assert.NotEqual(from, hero.ThisGrid);
    }
}
