/*
 * Applies curses that act later, on a hit, a step, a fallen foe, a broken pot or a pickaxe used,
 * and sets off that event. The constructor puts the hero into a running room. Lay then applies a
 * curse to him, Foe and Beat supply enemies and their defeat, and the driver runs the clock up to
 * or past the moment that matters. Curses are applied directly and not through cards, so a test
 * that needs one to end calls CleanUp itself.
 */
using Engine;
using Xunit;
using static BlessTag;

/// <summary>Curses that wait for something to happen.</summary>
public sealed class StrikingCurseTests : IDisposable
{
    readonly RunRoom _room = new();
    readonly GameDriver _driver;
    readonly Player _hero;

    public StrikingCurseTests()
    {
        (_driver, _hero) = (_room.Driver, _room.Hero);
        GameManager.AllPlayers.Add(_hero);
        _room.Enter();
        _driver.Run(0.1f);
    }

    HealthSystem Health => _hero.HealthSystem;

    public void Dispose() => _room.Dispose();

    [Fact]
    public void A_beaten_foe_gets_up_once_and_falls_by_itself()
    {
        LetFoesGetUp();
        Enemy foe = Foe(),
            elite = Foe(7, 7);
        elite.BecomeElite(EliteVariantType.Giant);
        // The elite falls at once although the chance to resist is 1, since the curse lifts normal
        // foes only.
        Beat(elite);
        Beat(foe);
        Assert.Equal((true, false, 1, true), (elite.IsDie, foe.IsDie, foe.CurrentHp, foe.HealthSystem.IsImmortal));
        _driver.Run(1.9f);
        // After 1.9 of its 2 seconds the foe still can't be hurt, so this beating changes nothing.
        // The next 0.2 seconds pass the limit, and it falls without a blow.
        Beat(foe);
        Assert.False(foe.IsDie);
        _driver.Run(0.2f);
        Assert.True(foe.IsDie);
    }

    /// <summary>The foe that got up has left the room, and the pool has given its object to another one.</summary>
    [Fact]
    public void Its_end_never_strikes_the_next_one_in_the_same_body()
    {
        LetFoesGetUp();
        Enemy foe = Foe();
        Beat(foe);
        // The foe goes back to the pool while its 2 seconds still run, and the next Foe call gets
        // the same object. A timer that wasn't dropped would kill the newcomer.
        Pool.Return(foe.Object);
        Enemy next = Foe();
        Assert.Same(foe, next);
        // 2.5 seconds is well past the end that the first foe was due.
        _driver.Run(2.5f);
        Assert.Equal((false, next.MaxHp), (next.IsDie, next.CurrentHp));
        // The newcomer gets up as well, so the mark that a foe has used its one chance must not
        // outlive the foe in the pooled object.
        Beat(next);
        Assert.False(next.IsDie);
    }

    /// <param name="flees">The player presses in time, but a blow still holds the hero up.</param>
    [Theory]
    [InlineData(1, false, true)]
    [InlineData(2, false, false)]
    [InlineData(1, true, false)]
    [InlineData(1, false, false, true)]
    public void The_fallen_burst_unless_the_hero_has_gone_on(int away, bool isGone, bool isHit, bool flees = false)
    {
        LetFoesBurst();
        Enemy foe = Foe(_hero.ThisGrid.x, _hero.ThisGrid.y + away);
        Beat(foe);
        _driver.Run(1.9f);
        // A range of one tile around the foe covers 3 by 3 tiles, which makes 9 areas. They are
        // there before the burst, which comes after 2 seconds.
        Assert.Equal(9, Count<DangerArea>());
        // Another current room stands for a hero who has gone on. He is still one tile away from
        // the fallen foe, so only the change of room can spare him.
        if (isGone)
            _driver.Find<GameManager>().CurrentRoom = _driver.MakeRoom(RoomType.Blessing);
        Assert.Equal(Health.MaxHp, Health.CurrentHp);
        if (flees)
        {
            // The attack lasts 0.3 seconds, but the burst is 0.1 seconds away, so he can't have
            // finished it by then. His press towards the tile on the far side must count as
            // fleeing.
            _hero.BeginAction(CharacterState.Attacking, 0.3f);
            _hero.thisController.Use(_driver[_hero.ThisGrid.x, _hero.ThisGrid.y - 1]);
        }
        _driver.Run(0.2f);
        // A hit costs 15 percent of the highest health. The areas are gone afterwards whether he
        // was hit or not.
        Assert.Equal(
            (isHit ? Health.GetAmountFromMaxHpPercent(0.15f) : 0, 0),
            (Health.MaxHp - Health.CurrentHp, Count<DangerArea>())
        );
    }

    /// <summary>Red must mean that it hurts, or he would keep away from it for nothing.</summary>
    [Fact]
    public void Nothing_glows_for_a_hero_whom_bursts_spare()
    {
        LetFoesBurst();
        // With this blessing bursts don't hurt the hero, so the foe beside him must neither mark
        // tiles nor cost him health.
        _hero.currentPlayerBlesses.AddBlessing(new(_driver.Content.Get<Bless>("shadow-step"), -1));
        Beat(Foe(_hero.ThisGrid.x, _hero.ThisGrid.y + 1));
        _driver.Run(1.9f);
        Assert.Equal(0, Count<DangerArea>());
        _driver.Run(0.2f);
        Assert.Equal(Health.MaxHp, Health.CurrentHp);
    }

    /// <summary>Half of the highest health, which is rounded up, goes with each hit that isn't blocked.</summary>
    [Theory]
    [InlineData(0, false, 10 + 51)]
    [InlineData(20, false, 51)] // The shield takes the hit itself.
    [InlineData(0, true, 0)]
    public void Each_hit_takes_a_part_of_the_highest_health_too(int shield, bool isBlocked, int lost)
    {
        // An odd number shows the rounding: half of 101 is 50.5 and counts as 51. With the hit of
        // 10 that makes 61, and 51 when a shield of 20 takes the hit.
        const int Highest = 101;
        _hero.AttributeSystem.SetBaseStat(StatType.Hp, Highest);
        _hero.AttributeSystem.ForceRecalculate();
        Health.SetCurrentHealth(Highest, shield);
        Lay(new KarmaNegativeHitMaxHpLossEffect { fraction = 0.5f });
        // A second curse listens to the same hits with a chance of 0, and must add nothing.
        Lay(new KarmaNegativeHitChanceInstantDeathEffect { instantDeathChance = 0 });
        // A listener that returns true blocks the hit, and then the curse may not take its part
        // either.
        if (isBlocked)
            Health.OnBeforeDamageTaken += _ => true;
        Health.TakeDamage(Fighters.Hit(10));
        Assert.Equal(lost, Highest - Health.CurrentHp);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Any_hit_can_be_the_last(bool isBlocked)
    {
        Health.SetCurrentHealth(Health.MaxHp, 50);
        // A chance of 2 is above 1, so the blow kills for certain. The shield of 50 doesn't save
        // him and is gone too, but a blocked hit leaves both health and shield as they were.
        Lay(new KarmaNegativeHitChanceInstantDeathEffect { instantDeathChance = 2 });
        if (isBlocked)
            Health.OnBeforeDamageTaken += _ => true;
        Health.TakeDamage(Fighters.Hit(1));
        Assert.Equal((isBlocked ? Health.MaxHp : 0, isBlocked ? 50 : 0), (Health.CurrentHp, Health.CurrentShield));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Slime_lies_where_the_hero_was_and_never_twice(bool isAdditive)
    {
        Template pool = _driver.Content.Get<Template>("slime-pool");
        KarmaNegativeEffect[] curses =
        [
            .. Enumerable
                .Range(0, 2)
                .Select(_ =>
                    Lay(
                        new KarmaNegativeMoveSlimeTrapEffect
                        {
                            spawnChance = isAdditive ? 0.6f : 1,
                            additiveChance = isAdditive,
                            slimeTrapPrefab = pool,
                        }
                    )
                ),
        ];
        // Two additive chances of 0.6 make 1.2 and are held at 1. Curses that don't add up leave
        // the shared chance at 0 and roll for themselves.
        Assert.Equal(isAdditive ? 1 : 0, KarmaNegativeRuntimeState.For(_hero).SlimeSpawnChance);
        Grid from = _hero.ThisGrid;
        Step(Direction.Right);
        // Both curses are sure to act on this step, yet the tile that he left gets a single pool.
        Assert.IsType<SlimeTrap>(Assert.Single(from.GridCovers));
        foreach (KarmaNegativeEffect curse in curses)
            curse.CleanUp(_hero);
        // With both curses cleaned up, the same step must leave its tile bare. This shows that the
        // shared chance goes down again as well.
        from = _hero.ThisGrid;
        Step(Direction.Right);
        Assert.Empty(from.GridCovers);
    }

    [Fact]
    public void What_breaks_hides_a_bomb()
    {
        Lay(
            new KarmaNegativeObstacleJerrySpawnEffect
            {
                maxHpPercent = 8,
                jerryTrapPrefab = _driver.Content.Get<Template>("jerry"),
            }
        );
        // The first pot belongs to the room, while the second is put on the ground outside of it.
        // Only the first may leave a bomb.
        Pot pot = _room.Place<Pot>("pot", 7, 7),
            outside = _driver.Put<Pot>("pot", 8, 2);
        pot.BreakObstacle();
        outside.BreakObstacle();
        TrapJerry jerry = Assert.IsType<TrapJerry>(Assert.Single(_driver[7, 7].GridCovers.OfType<Trap>()));
        // The percent is given as a whole number, so 8 means 0.08 of the hero's highest health.
        Assert.Equal(Health.MaxHp * 0.08f, jerry.ComputeDamage(), 0.01f);
        Assert.Empty(_driver[8, 2].GridCovers.OfType<Trap>());
    }

    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(1, 1, 1)]
    [InlineData(3, 1, 1)]
    public void Whoever_pays_more_pickaxes_sees_why(int pickaxes, int left, int signs)
    {
        KarmaNegativeEffect curse = Lay(
            new KarmaNegativePickaxeDoubleCostEffect
            {
                extraCost = 1,
                sign = _driver.Content.Get<Picture>("icons/pickaxe"),
            }
        );
        _room.Save.Runtime.inventory.pickaxes = pickaxes;
        // With an extra cost of 1, one use costs 2. Of three pickaxes one is left; a single one
        // isn't enough, so it stays and the use fails. The sign shows in both cases, but not for a
        // hero with none, who couldn't have paid the usual price either.
        Assert.Equal(left < pickaxes, ItemManager.Instance.UsePickaxe(1));
        Assert.Equal((left, signs), (_room.Save.Runtime.inventory.pickaxes, Count<CurseSign>()));
        curse.CleanUp(_hero);
        // Without the curse one pickaxe is enough again, so the use succeeds wherever one was
        // left.
        Assert.Equal(left > 0, ItemManager.Instance.UsePickaxe(1));
    }

    [Fact]
    public void Blessings_hide_behind_the_first_picture_that_there_is()
    {
        Assert.False(KarmaNegativeRuntimeState.IsActive(_hero, KarmaNegativeFlag.HideUnplacedBlessings));
        // Asking for a flag must not add the state to a hero who has no curse.
        Assert.Null(_hero.Object.Get<KarmaNegativeRuntimeState>());
        KarmaNegativeEffect bare = Lay(new KarmaNegativeHideBlessingEffect());
        // A curse without a picture hides blessings all the same, but gives no replacement. The
        // second curse then supplies the first picture.
        Assert.Equal((true, null), (KarmaHiddenBlessingWorld.ShouldHide, KarmaHiddenBlessingVisual.ReplacementSprite));
        Picture sign = _driver.Content.Get<Picture>("icons/hidden");
        KarmaNegativeEffect seen = Lay(new KarmaNegativeHideBlessingEffect { hiddenBlessingSprite = sign });
        Assert.Equal(sign, KarmaHiddenBlessingVisual.ReplacementSprite);

        var board = new BlessInstance?[3, 3];
        (board[0, 0], board[1, 1]) = (new(BoardGame.Record(Power), -1), new(BoardGame.Record(Power), -1));
        // With nothing to hide the same array comes back, and no copy is made.
        Assert.Same(board, KarmaHiddenBlessingVisual.VisibleBoard(board));
        board[1, 1].HiddenUntilPlacement = true;
        Assert.Single(KarmaHiddenBlessingVisual.VisibleBoard(board).Cast<BlessInstance?>(), one => one is not null);
        // The hidden blessing is missing from the view only. If VisibleBoard emptied the board
        // that it was given, the player would lose the blessing.
        Assert.NotNull(board[1, 1]);
        foreach (KarmaNegativeEffect curse in (KarmaNegativeEffect[])[bare, seen])
            curse.CleanUp(_hero);
        // Blessings that were won before stay hidden until they are laid.
        Assert.Equal((false, sign), (KarmaHiddenBlessingWorld.ShouldHide, KarmaHiddenBlessingVisual.ReplacementSprite));
    }

    [Fact]
    public void A_blessing_on_the_floor_hides_as_long_as_the_curse_lasts()
    {
        Picture sign = _driver.Content.Get<Picture>("icons/hidden");
        KarmaNegativeEffect curse = Lay(new KarmaNegativeHideBlessingEffect { hiddenBlessingSprite = sign });
        Bless sword = _driver.Content.Get<Bless>("long-sword");
        ItemEntity lying = ItemEntity.Drop(sword, _room.Room, new(7, 7, 0), "");
        Assert.Equal(sign, lying.sprite.picture);
        curse.CleanUp(_hero);
        // The picture on the floor is checked after some time has run, not at the moment of the
        // clean-up.
        _driver.Run(0.1f);
        Assert.Equal(sword.itemIcon, lying.sprite.picture);
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)]
    public void Food_that_can_t_heal_doesn_t_look_as_if_it_did(bool isCursed, int crosses)
    {
        if (isCursed)
            Lay(new KarmaNegativeBlockHealingEffect());
        _driver.Content.Get<Item>("Carrot").OnPickup(_hero, 1, 1, "");
        // The cross is a pooled effect, so it is counted by its name among the objects that return
        // to the pool by themselves.
        Assert.Equal(crosses, _driver.FindAll<AutoReturnToPool>().Count(one => one.Object.Name == "Heal"));
    }

    /// <summary>
    /// Shortest and longest delay are both 2 seconds, so the burst comes at a known time and the
    /// tests can stop at 1.9.
    /// </summary>
    void LetFoesBurst() =>
        Lay(
            new KarmaNegativeCorpseExplosionEffect
            {
                maxHpPercent = 15,
                minDelaySeconds = 2,
                maxDelaySeconds = 2,
                explosionRangeTiles = 1,
                explosionEffectType = BlessEffectType.SuperNova,
            }
        );

    /// <summary>
    /// The chance of 1 takes luck out of the tests: a normal foe gets up for certain, with 1 health
    /// and for 2 seconds.
    /// </summary>
    void LetFoesGetUp() =>
        Lay(
            new KarmaNegativeNormalEnemyImmediateKillResistEffect
            {
                resistChance = 1,
                surviveDurationSeconds = 2,
                hpAfterResist = 1,
            }
        );

    KarmaNegativeEffect Lay(KarmaNegativeEffect curse)
    {
        curse.Apply(_hero);
        return curse;
    }

    Enemy Foe(int x = 6, int y = 6)
    {
        Enemy foe = Pool.Get(_driver.Content.Get<Template>("skeleton"), new(x, y)).Get<Enemy>();
        Assert.True(foe.Initialize(_driver[x, y]));
        return foe;
    }

    /// <summary>A skeleton's first hit misses.</summary>
    void Beat(Enemy foe)
    {
        for (int hit = 0; hit < 2; hit++)
            foe.HealthSystem.TakeDamage(Fighters.Hit(1_000_000, _hero));
    }

    void Step(Direction way)
    {
        // The step must be allowed, and half a second lets it end, so that ThisGrid is the new
        // tile when the next step starts.
        Assert.True(_hero.PerformMoveAction(GridRepository.Instance.GetGridInDirection(_hero.ThisGrid, way)));
        _driver.Run(0.5f);
    }

    int Count<T>()
        where T : Component => _driver.FindAll<T>().Count;
}
