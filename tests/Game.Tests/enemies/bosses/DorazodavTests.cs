/*
 * Follows a boss who, at half of her life, hides behind a hedge of roses, calls chasers and comes
 * out again after five hits. BeginToHide wounds her until her AI goes off, which marks the start
 * of the hiding, and WaitForRoses goes on until the hedge is closed. Nobody can be hurt and the
 * hero can't walk while she goes into hiding, so the tests use AssertHeroIsFree to see that this
 * hold has ended. Her chasers are read from the room's list of enemies.
 */
using Engine;
using Xunit;

public sealed class DorazodavTests : IDisposable
{
    /// <summary>How many roses close the hedge behind which she hides.</summary>
    const int HedgeRoses = 12;

    static readonly Vector2Int _start = new(6, 7);

    readonly GameDriver _driver = GameDriver.Start("ground").LayFloor(13, 13);
    readonly RoomController _room;
    readonly EnemyDorazodav _boss;
    readonly Player _hero;

    public DorazodavTests()
    {
        _room = _driver.EnterRoom();
        _boss = _driver.Put<EnemyDorazodav>("dorazodav", _start.x, _start.y);
        _room.RegisterSpawnedEnemy(_boss, countTowardsClear: true);
        _room.EnemySpawnDatas.Add(new((int)EnemyType.Dorazodav, _driver[_start.x, _start.y].vector3Pos, null));
        _hero = _driver.Put<Player>("warrior", 6, 2);
        // Strike deals just 3, which defence might otherwise swallow.
        _hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        _driver.Run(1.5f);
        _boss.HealthSystem.ReleaseImmortal();
    }

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// A wall without a cell no longer blocks anybody and is not counted.
    /// </summary>
    int Roses =>
        _driver.FindAll<GridFeature>().Count(thing => thing.Object.Name == "RoseWall" && thing.ThisGrid is not null);

    Enemy[] Chasers =>
        [
            .. _room.SpawnedEnemies.Where(enemy =>
                enemy is { enemyType: EnemyType.Chaser, IsDie: false, IsActive: true }
            ),
        ];

    [Fact]
    public void While_she_goes_into_hiding_nobody_is_hurt_and_the_hero_stands_still()
    {
        BeginToHide();
        (int Hero, int Boss) before = (_hero.CurrentHp, _boss.CurrentHp);
        Strike(_boss);
        Strike(_hero);
        Assert.Equal(before, (_hero.CurrentHp, _boss.CurrentHp));
        _driver.Press(Key.W);
        Assert.Equal(CharacterState.Idle, _hero.CurrentState);
    }

    [Fact]
    public void Behind_her_roses_she_heals_and_calls_chasers_and_the_hero_stands_far_away()
    {
        BeginToHide();
        int health = _boss.CurrentHp;
        WaitForRoses();
        // She has moved from (6, 7) to (6, 6), and the hero stands five columns from her, in
        // column 1 or 11.
        Assert.Equal((_driver[6, 6], 5), (_boss.ThisGrid, Math.Abs(_hero.ThisGrid.x - 6)));
        Assert.Equal(4, Chasers.Length);
        Assert.True(_boss.CurrentHp > health);
        AssertHeroIsFree();
    }

    [Fact]
    public void Five_hits_bring_her_out_for_a_blow_and_she_never_hides_again()
    {
        BeginToHide();
        WaitForRoses();
        for (int hits = 0; hits < 5; hits++)
        {
            // Checked before each hit, so the hedge must stay whole through the first four and
            // fall with the fifth.
            Assert.Equal(HedgeRoses, Roses);
            _boss.HealthSystem.NotifyBlocked(Fighters.Hit(1)); // Blocked ones count too.
        }
        // The roses go at once, but her AI stays off until she has struck back.
        Assert.Equal((0, false), (Roses, _boss.aiMachine.IsActiveAI));
        _driver.StepUntil(() => _boss.CurrentState == CharacterState.Attacking, maxSeconds: 1.2f);
        _driver.StepUntil(() => _boss.aiMachine.IsActiveAI, maxSeconds: 3);
        // The new wound would be a reason to hide, and in the next 3 s no rose may rise.
        _boss.HealthSystem.SetCurrentHealth(100, 0);
        _driver.Run(3);
        Assert.Equal(0, Roses);
    }

    [Fact]
    public void Chasers_come_one_after_the_other_and_fall_with_her()
    {
        for (int x = 0; x < 13; x++)
            _room.RegisterGridTile(_driver[x, 11].GridTile);
        _boss.chaserSummonInterval = 1;
        _driver.Run(2.7f);
        // One call a second makes two or three in 2.7 s, and the range leaves room for one more.
        Assert.InRange(Chasers.Length, 2, 4);
        _boss.HealthSystem.ForceKill();
        Assert.Empty(Chasers);
        // Two more intervals pass, in which a call still waiting would show itself.
        _driver.Run(2);
        Assert.Empty(Chasers);
        Assert.False(_room.HasLivingEnemies);
    }

    [Fact]
    public void Without_an_interval_nobody_is_called()
    {
        _boss.chaserSummonInterval = 0;
        _driver.Run(2);
        Assert.Empty(Chasers);
    }

    [Theory]
    [InlineData(0.6f)] // While she goes into hiding.
    [InlineData(1.7f)]
    [InlineData(3)] // Behind her roses.
    [InlineData(3, 5)] // Before she strikes back.
    public void Whenever_she_leaves_or_falls_the_hero_is_free_and_her_roses_are_gone(float seconds, int hits = 0)
    {
        BeginToHide();
        _driver.Run(seconds);
        for (; hits > 0; hits--)
            _boss.HealthSystem.NotifyBlocked(Fighters.Hit(1));
        // No time passes between this and the checks: switching her off must itself free the hero
        // and clear the hedge.
        _boss.Object.IsOn = false;
        AssertHeroIsFree();
        Assert.Equal(0, Roses);
        _boss.Object.IsOn = true;
        // Switched on again with full life she can hide once more, on which the second round below
        // relies.
        _boss.HealthSystem.RestoreFullHealth();
        _driver.Run(0.1f);
        Assert.True(_boss.aiMachine.IsActiveAI);

        BeginToHide();
        _driver.Run(seconds);
        _boss.HealthSystem.ForceKill();
        AssertHeroIsFree();
        Assert.Equal(0, Roses);
        // The enemies whom she had called before she was switched off live on.
        _room.KillAllEnemies();
        _driver.Run(1);
        Assert.False(_room.HasLivingEnemies);
    }

    void BeginToHide()
    {
        // Just below half, where the hiding begins. It may take her a moment, hence up to 4 s.
        _boss.HealthSystem.SetCurrentHealth(_boss.HealthSystem.MaxHp * 0.499f, 0);
        _driver.StepUntil(() => _boss.aiMachine is { IsActiveAI: false }, maxSeconds: 4);
    }

    void WaitForRoses()
    {
        // Counts from the moment her AI went off, so it fits directly after BeginToHide.
        _driver.Run(2.1f);
        Assert.Equal(HedgeRoses, Roses);
    }

    /// <summary>
    /// Changes what it checks: the hero loses some life and ends in another cell. Two opposite ways
    /// are tried, because one of them may be blocked where he stands.
    /// </summary>
    void AssertHeroIsFree()
    {
        int before = _hero.CurrentHp;
        Strike(_hero);
        Assert.True(_hero.CurrentHp < before);
        Grid? from = _hero.ThisGrid;
        foreach (Key way in (ReadOnlySpan<Key>)[Key.W, Key.S])
        {
            _driver.Press(way);
            _driver.Run(0.5f);
            if (_hero.ThisGrid != from)
                return;
        }
        Assert.Fail("The hero can't walk.");
    }

    static void Strike(Character target) => target.HealthSystem.TakeDamage(Fighters.Hit(3));
}
