/*
 * Checks single bosses, each by the one behaviour that sets it apart: chains, crystals and
 * shadows, tentacles, healing sleep, thunder, slow fields, bombs, hands and ice. The constructor
 * enters a room, and Put both places an enemy and registers it there, because several behaviours
 * and checks depend on the room's list of spawned enemies. Most tests switch the boss's AI off,
 * start one attack by hand, and run the clock to moments just before and after the expected
 * effect. Immortal supplies a hero who survives whatever hits him.
 */
using Engine;
using Xunit;

/// <summary>What only one of the bosses does.</summary>
public sealed class PatternTests : IDisposable
{
    /// <summary>
    /// Names the ways in which the shark's sleep can end; one test runs through them all.
    /// </summary>
    public enum WakesBy
    {
        Blows,
        BlockedBlows,
        Rest,
        Death,
        Leaving,
    }

    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly RoomController _room;

    public PatternTests() => _room = _driver.EnterRoom();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void What_bosses_keep_for_their_second_half_comes_only_then()
    {
        int kept = 0;
        foreach (EnemyData kind in _driver.Content.All<EnemyData>())
        {
            if (
                _driver.Put<Enemy>(kind.prefab.Name, 4, 4) is EnemyBoss
                {
                    HealthSystem: var health,
                    AttackSystem: var attacks
                } boss
            )
                foreach (float part in (ReadOnlySpan<float>)[0.51f, 0.5f])
                {
                    // The share falls from 0.51 to 0.5, so the boss crosses the border from above,
                    // and half itself already counts as the second half.
                    health.SetCurrentHealth(health.MaxHp * part, 0);
                    _driver.Step();
                    foreach (AttackData attack in boss.secondHalfAttacks)
                        Assert.True(
                            attacks.IsExcludedFromPossibleAttack(attack) == part > 0.5f,
                            $"{kind}: {attack.Name} at {part}"
                        );
                    kept += boss.secondHalfAttacks.Length;
                }
            _driver.PutAwayEnemies();
        }
        // Guards against a run in which no boss had such attacks and nothing was compared.
        Assert.NotEqual(0, kept);
    }

    [Fact]
    public void Chains_come_five_times_but_not_after_the_gatekeepers_death()
    {
        var keeper = Put<EnemyGateKeeper>("gate-keeper", 4, 6);
        Player hero = Immortal(4, 1);
        // Each time many cells turn red at once, first those of the blow that begins it.
        List<double> fired = [];
        _driver.Game.Pool.Preparing += thing =>
        {
            double now = _driver.Game.Clock.Time;
            // The pool reports each warning singly. Those that come within 0.1 seconds of a noted
            // time belong to the same burst and are left out.
            if (thing.Get<DangerArea>() is not null && (fired.Count == 0 || now > fired[^1] + 0.1))
                fired.Add(now);
        };
        keeper.aiMachine.OnDisableAI();
        _driver.Run(11);
        Assert.True(keeper.PerformAttackAction(keeper.triggerAttack));
        _driver.Run(6);
        // One burst from the opening blow and five from the chains.
        Assert.Equal(6, fired.Count);
        for (int i = 2; i < fired.Count; i++)
            Assert.Equal(1, fired[i] - fired[i - 1], 2);
        _driver.Run(6);
        Assert.True(keeper.PerformAttackAction(keeper.triggerAttack));
        _driver.Run(2);
        // Two seconds into the second attack more chains are still to come. The count must not
        // grow after his death.
        int before = fired.Count;
        keeper.HealthSystem.ForceKill();
        _driver.Run(1.5f);
        Assert.Equal((before, false), (fired.Count, hero.IsDie));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Chains_are_heard_only_where_they_come(bool hasFoe)
    {
        var keeper = Put<EnemyGateKeeper>("gate-keeper", 4, 6);
        if (hasFoe)
            Immortal(4, 1);
        keeper.aiMachine.OnDisableAI();
        _driver.Run(11);
        // Listening begins only after the long wait, so sounds from before the attack do not
        // count.
        List<string?> heard = _driver.Listen();
        Assert.True(keeper.PerformAttackAction(keeper.triggerAttack));
        _driver.Run(6);
        Assert.Equal(hasFoe, heard.Contains("bosses/chains"));
    }

    [Fact]
    public void Chains_do_not_all_look_alike()
    {
        var seen = new HashSet<string>();
        for (int i = 0; i < 60; i++)
            seen.Add(
                Pool.Get(_driver.Content.Get<Template>("chain-burst"), default).GetInChildren<Animator>().State.name
            );
        // The look shows in the name of the animator's state, and sixty draws should bring up all
        // three.
        Assert.Equal(3, seen.Count);
    }

    [Fact]
    public void The_lich_calls_nobody_while_one_that_he_has_called_lives()
    {
        var lich = Put<EnemyLich>("lich", 4, 6);
        Immortal(4, 1);
        AttackInstance summon = lich.AttackSystem.GetAttackInstance(lich.summonAttack);
        Enemy waiting = Put<Enemy>("lich-digger", 1, 1),
            called = Put<Enemy>("lich-digger", 7, 1);
        _driver.Step();
        // Two living diggers do not hold him back as long as neither is marked as summoned.
        Assert.False(summon.SuppressFromPossibleAttack);
        called.isSummonedEnemy = true;
        _driver.Step();
        Assert.True(summon.SuppressFromPossibleAttack);
        called.HealthSystem.ForceKill();
        _driver.Step();
        // The other digger is still alive, so it is the death of the marked one that frees the
        // summoning.
        Assert.Equal((false, false), (summon.SuppressFromPossibleAttack, waiting.IsDie));
    }

    [Fact]
    public void Shadows_step_out_of_a_crystal_and_are_gone_after_one_blow()
    {
        var crystal = _driver.Put<Zeolite>("zeolite", 2, 4);
        Immortal(1, 4);
        _driver.Run(10.5f);
        // With no enemy in the room the crystal sends nobody, even after more than ten seconds
        // next to the hero.
        Assert.Empty(_room.SpawnedEnemies);
        // A registered enemy makes the difference: within the next ten seconds one shadow joins
        // it.
        Enemy guard = Put<Enemy>("flower", 7, 7);
        _driver.Run(10.1f);
        Enemy shadow = Assert.Single(_room.SpawnedEnemies, enemy => enemy != guard);
        // The shadow must not count towards clearing the room, or the fight could not end while
        // crystals go on sending them.
        Assert.Equal((true, false), (shadow is ZeoliteShadow { isSummonedEnemy: true }, shadow.CountTowardsClear));
        _driver.StepUntil(() => !shadow.Object.IsActive, maxSeconds: 7);
        Assert.Equal(BreakType.UnBreakable, crystal.FeatureBreakType);
    }

    [Fact]
    public void An_archbishop_who_begins_anew_takes_away_only_her_own_crystals()
    {
        // The offsets are set on the boss while she is being put down. From (4, 6) they lead to
        // the cells (1, 3) and (7, 3).
        EnemyArchbishop boss = _driver.Put<EnemyArchbishop>("archbishop", 4, 6, made =>
            made.zeoliteOffsets = [new(-3, -3), new(3, -3)]
        );
        _driver.Run(0.1f);
        Assert.Equal(2, _driver.FindAll<Zeolite>().Count);
        // Its body comes back from the pool, and belongs to nobody.
        _driver.FindAll<Zeolite>()[0].Despawn();
        // This crystal may get the body that has just gone back to the pool. If the boss still
        // held on to that body, she would take away a crystal that is not hers.
        var other = _driver.Put<Zeolite>("zeolite", 0, 0);
        Assert.True(boss.Initialize(_driver[4, 6]));
        _driver.Run(0.1f);
        // Her remaining crystal has been replaced by two new ones. Together with the foreign one
        // that makes three.
        Assert.Equal((_driver[0, 0], 3), (other.ThisGrid, _driver.FindAll<Zeolite>().Count));
    }

    [Fact]
    public void A_shadow_whose_blow_was_cut_short_does_not_stay()
    {
        Immortal(3, 4);
        Enemy shadow = Put<Enemy>("crystal-shadow", 4, 4);
        _driver.StepUntil(() => shadow.CurrentState == CharacterState.Attacking, maxSeconds: 5);
        // The blow is cancelled and the AI stopped, so no finished attack can make the shadow
        // leave. It must go by some other way within eight seconds.
        shadow.CancelCurrentAction();
        shadow.aiMachine.OnDisableAI();
        _driver.StepUntil(() => !shadow.Object.IsActive, maxSeconds: 8);
    }

    [Fact]
    public void A_tentacle_strikes_whoever_stands_in_its_column_and_nothing_is_left_of_its_attack()
    {
        var boss = Put<EnemyPotraken>("potraken", 4, 8);
        boss.aiMachine.OnDisableAI();
        Player hero = _driver.Put<Player>("warrior", 5, 4);
        hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        // Another enemy in the same column shows that the tentacle spares its own side.
        Enemy friend = Put<Enemy>("flower", 5, 2);
        // Taken after everybody has been placed and before the attack, so any difference at the
        // end comes from the attack itself.
        int outstanding = _driver.Game.Pool.Outstanding,
            health = hero.CurrentHp;
        boss.AttackSystem.GenerateAttack(
            boss.attacks.Single(attack => attack.behaviorModule is PotrakenAttackBehaviorModule),
            boss
        );
        // The blow must land between 0.1 seconds before and 0.2 seconds after the boss's
        // attackDelay.
        _driver.Run(boss.attackDelay - 0.1f);
        Assert.Equal(health, hero.CurrentHp);
        _driver.Run(0.3f);
        Assert.Equal((true, friend.Data.MaxHp), (hero.CurrentHp < health, friend.CurrentHp));
        _driver.Run(4);
        // Whatever the attack took from the pool has to be back there after four more seconds.
        Assert.Equal(outstanding, _driver.Game.Pool.Outstanding);
    }

    [Theory]
    [InlineData(PotrakenBehaviorModule.PotrakenAttackType.Column, "4")]
    [InlineData(PotrakenBehaviorModule.PotrakenAttackType.WidePillar, "2 3 5 6")]
    [InlineData(PotrakenBehaviorModule.PotrakenAttackType.SweepLeft, "2 3 4")]
    [InlineData(PotrakenBehaviorModule.PotrakenAttackType.SweepRight, "4 5 6")]
    public void An_attack_can_name_the_pattern_of_the_tentacles(
        PotrakenBehaviorModule.PotrakenAttackType pattern,
        string columns
    )
    {
        var boss = Put<EnemyPotraken>("potraken", 4, 8);
        boss.aiMachine.OnDisableAI();
        boss.AttackSystem.CreateModuleExecutor(
            new()
            {
                damageRate = 0,
                behaviorModule = new PotrakenBehaviorModule { attackType = pattern },
            },
            boss,
            null,
            default
        );
        _driver.Run(0.1f);
        Assert.Equal(
            columns,
            string.Join(' ', _driver.FindAll<DangerArea>().Select(area => area.Object.Position.X).Distinct().Order())
        );
        // The executor must be gone after 0.1 seconds, although its warnings still lie there.
        Assert.Null(_driver.Game.Scenes.Find<ModuleExecutor>());
    }

    /// <summary>
    /// The numbers fit a hero's column held within -2 to 2, with picks at most one away: 3 becomes
    /// 2 and allows 1 and 2, while -9 becomes -2 and allows -2 and -1.
    /// </summary>
    [Theory]
    [InlineData(3, new[] { 1, 2 })]
    [InlineData(0, new[] { -1, 0, 1 })]
    [InlineData(-9, new[] { -2, -1 })]
    public void The_safe_column_is_never_far(int hero, int[] columns)
    {
        // The pick is random, so one call would prove little.
        for (int i = 0; i < 30; i++)
            Assert.Contains(EnemyPotraken.PickRandomWidePillarExcludeNearPlayer(new(hero, -3)).x, columns);
    }

    [Theory]
    [InlineData(1, CampaignDifficulty.Normal, false)]
    [InlineData(1, CampaignDifficulty.Hard, true)]
    [InlineData(2, CampaignDifficulty.Normal, true)]
    public void Whoever_meets_the_gorgon_first_is_spared_her_snakes(
        int stage,
        CampaignDifficulty difficulty,
        bool hasSnakes
    )
    {
        SaveLoadDataManager save = _driver.Find<SaveLoadDataManager>();
        save.InitializeFromLocal();
        // Chapter, difficulty and stage are set before she appears. Only the first stage at normal
        // difficulty withholds the skill.
        save.ActiveRun.campaignRoute = new()
        {
            chapterId = CampaignProgressService.Chapter1Id,
            difficulty = difficulty,
            stageIndex = stage,
        };
        save.Progress.currentStageIndex = stage;
        var gorgon = Put<EnemyGorgon>("gorgon", 4, 6);
        Assert.Equal(hasSnakes, gorgon.AttackSystem.GetAttackInstance(gorgon.skill2Attack) is not null);
    }

    /// <summary>
    /// Ten blows wake it, also those that it blocks; else all that it may heal, its end, or that it is switched off.
    /// </summary>
    [Theory]
    [InlineData(WakesBy.Blows)]
    [InlineData(WakesBy.BlockedBlows)]
    [InlineData(WakesBy.Rest)]
    [InlineData(WakesBy.Death)]
    [InlineData(WakesBy.Leaving)]
    public void A_shark_sleeps_until_something_ends_it_and_its_mind_hears_of_that_once(WakesBy what)
    {
        var shark = Put<EnemyShadowShark>("shadow-shark", 4, 6);
        Immortal(4, 1);
        shark.aiMachine.OnDisableAI();
        HealthSystem health = shark.HealthSystem;
        // Half of its health is taken so that there is something to heal.
        health.SetCurrentHealth(health.MaxHp / 2, 0);
        int before = health.CurrentHp,
            ends = 0;
        _driver.Run(20);
        Assert.True(shark.IsSkill2Ready());
        Assert.True(shark.PerformAttackAction(shark.skill2Attack, onAttackComplete: () => ends++));
        Assert.False(shark.IsSkill2Ready());
        // By now it sleeps and has begun to heal, but the attack has not been reported as
        // complete.
        _driver.Run(3.2f);
        Assert.Equal((true, true, 0), (shark.IsSkill2Recovering, health.CurrentHp > before, ends));
        // Only the two kinds of blows do something in this loop; in the other cases it runs
        // through idly.
        for (int i = 0; i < shark.hitsToEndRecovery; i++)
        {
            if (what == WakesBy.Blows)
                health.TakeDamage(Fighters.Hit(1));
            if (what == WakesBy.BlockedBlows)
                health.NotifyBlocked(default);
        }
        if (what == WakesBy.Death)
            health.ForceKill();
        if (what == WakesBy.Leaving)
            shark.Object.IsOn = false;
        _driver.Run(what == WakesBy.Rest ? 10 : 0.1f);
        // The callback must have run exactly once, whichever way the sleep ended.
        Assert.Equal((false, 1), (shark.IsSkill2Recovering, ends));
        // Rest heals up to a share of the greatest health, rounded up: 101 health and a share of
        // 0.5 would give 51.
        if (what == WakesBy.Rest)
            Assert.Equal(before + (int)MathF.Ceiling(health.MaxHp * shark.healCapPercent), health.CurrentHp);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Thunder_is_heard_after_the_void_knights_stab_unless_he_has_left(bool leaves)
    {
        var knight = Put<EnemyVoidKnight>("void-knight", 4, 6);
        Immortal(4, 1);
        knight.aiMachine.OnDisableAI();
        _driver.Run(10);
        List<string?> heard = _driver.Listen();
        Assert.True(knight.PerformAttackAction(knight.attacks.Single(attack => attack.animName == "Skill")));
        _driver.StepUntil(() => heard.Contains("bosses/voidThunderReady"), maxSeconds: 5);
        // He leaves after the thunder has been announced and before it strikes, so the second
        // sound must stay out.
        if (leaves)
            knight.Object.IsOn = false;
        _driver.Run(3);
        Assert.Equal(!leaves, heard.Contains("bosses/voidThunderFire"));
        // Checks the order as well: the first three different void sounds are the raising, the
        // stab and the announcement.
        Assert.Equal(
            ["bosses/voidRaise", "bosses/voidStab", "bosses/voidThunderReady"],
            heard.Where(name => name?.Contains("/void") == true).Distinct().Take(3)
        );
    }

    [Fact]
    public void A_slow_field_holds_only_who_stands_in_it_and_ends()
    {
        Player hero = Immortal(4, 4);
        AttributeSystem stats = hero.AttributeSystem;
        float usual = stats.GetCalculateStat(StatType.MoveSpeed);
        // Two fields lie on the same cell, so leaving must undo the slowing of both, not just of
        // one.
        TimeSlowFieldZone[] fields =
        [
            .. Enumerable
                .Range(0, 2)
                .Select(_ => Pool.Get(_driver.Content.Get<Template>("slow-field"), default).Get<TimeSlowFieldZone>()),
        ];
        foreach (TimeSlowFieldZone field in fields)
            field.ActivateAt(_driver[4, 4]);
        Assert.True(stats.GetCalculateStat(StatType.MoveSpeed) < usual);
        // Somebody puts him elsewhere, and back.
        Assert.True(hero.PerformTeleportAction(_driver[8, 4]));
        _driver.Run(1.5f);
        // The speed must be exactly the old one, with no remainder left from adding and removing
        // the slowing.
        Assert.Equal(usual, stats.GetCalculateStat(StatType.MoveSpeed));
        Assert.True(hero.PerformTeleportAction(_driver[4, 4]));
        _driver.Run(0.1f);
        Assert.True(stats.GetCalculateStat(StatType.MoveSpeed) < usual);
        // He stays inside until the fields run out, which must free him as well as stepping out
        // does.
        _driver.Run(fields[0].seconds);
        Assert.Equal((usual, false), (stats.GetCalculateStat(StatType.MoveSpeed), fields[0].IsActive));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Bombs_keep_their_size_when_the_time_traveler_changes_and_go_with_him(bool falls)
    {
        var traveler = Put<EnemyTimeTraveler>("time-traveler", 4, 7);
        Player hero = _driver.Put<Player>("warrior", 4, 2);
        HealthSystem health = traveler.HealthSystem;
        traveler.aiMachine.OnDisableAI();
        int before = hero.CurrentHp;
        // A bomb of his first half reaches one cell far, and the hero stands outside. One laid later would reach him.
        traveler.InstallBomb(_driver[4, 4]);
        health.SetCurrentHealth(health.MaxHp / 2, 0);
        _driver.Run(1.5f);
        // Five warnings in all: the bomb's own cell and four around it.
        Assert.Equal(4, CountWarnings() - 1);
        traveler.InstallBomb(_driver[4, 4]);
        // The later bomb adds nine, and its reach includes the hero two cells below.
        Assert.Equal(4 + 9, CountWarnings() - 1);
        _driver.Run(0.6f);
        // The first bomb's time is up about here, and it has not grown to reach him.
        Assert.Equal(before, hero.CurrentHp);
        if (falls)
            health.ForceKill();
        _driver.Run(1.6f);
        // The second bomb strikes him only if the boss still lives. In both cases no warning may
        // remain.
        Assert.Equal((!falls, 0), (hero.CurrentHp < before, CountWarnings()));
        Assert.Null(_driver.Game.Tree.Root.Find("TimeBombLate"));
    }

    [Fact]
    public void A_time_traveler_who_falls_while_he_changes_falls_as_he_was()
    {
        var traveler = Put<EnemyTimeTraveler>("time-traveler", 4, 7);
        HealthSystem health = traveler.HealthSystem;
        traveler.aiMachine.OnDisableAI();
        Sprite seen = traveler.Object.GetInChildren<Sprite>();
        Picture before = seen.picture;
        health.SetCurrentHealth(health.MaxHp / 2, 0);
        // Death comes in the middle of the change, which must not go on to swap the picture
        // afterwards.
        _driver.Run(0.3f);
        health.ForceKill();
        // Looks every tenth of a second for two seconds, so even a short flash of the other
        // picture would be caught.
        for (int part = 0; part < 20; part++)
        {
            _driver.Run(0.1f);
            Assert.Same(before, seen.picture);
        }
    }

    [Fact]
    public void A_fallen_gorgon_announces_nothing_more()
    {
        var gorgon = Put<EnemyGorgon>("gorgon", 4, 6);
        Immortal(4, 1);
        gorgon.aiMachine.OnDisableAI();
        _driver.Run(11);
        List<string?> heard = _driver.Listen();
        Assert.True(gorgon.PerformAttackAction(gorgon.skill2Attack));
        // Early enough that the announcement is still to come when she dies.
        _driver.Run(0.3f);
        gorgon.HealthSystem.ForceKill();
        _driver.Run(3);
        Assert.DoesNotContain("gorgon/snakeEyeReady", heard);
    }

    [Fact]
    public void What_digs_up_ends_at_a_pillar_and_its_warning_does_too()
    {
        var gorgon = Put<EnemyGorgon>("gorgon", 4, 6);
        gorgon.aiMachine.OnDisableAI();
        Immortal(1, 1);
        _driver.Put<GridFeature>("obstacle", 4, 1);
        ModuleExecutor? digger = null;
        // Keeps hold of the executor that the attack sends out, so its last position can be read
        // once it is inactive.
        gorgon.AttackSystem.OnModuleSpawned += (_, sent) => digger = sent;
        gorgon.AttackSystem.GenerateAttack(_driver.Content.Get<AttackData>("Attack_Gorgon_Skill"), gorgon);
        // The red runs from the hero's column 1 to column 3, just before the pillar.
        Assert.Equal([1, 2, 3], Enumerable.Range(0, 8).Where(x => DangerArea.LiesOn(_driver[x, 1])));
        _driver.StepUntil(() => digger is { IsActive: false }, 1.6f);
        Assert.InRange(digger!.Object.Position.X, 3, 4);
    }

    [Fact]
    public void Only_without_hands_can_the_ancient_golem_be_hurt_and_half_dead_he_calls_new_ones_once()
    {
        var golem = Put<EnemyTheAncientGolem>("the-ancient-golem", 4, 6);
        Immortal(4, 1);
        HealthSystem health = golem.HealthSystem;
        _driver.Run(5);
        Assert.True(golem.IsShieldOn);
        health.TakeDamage(Fighters.Hit(50));
        Assert.Equal(health.MaxHp, health.CurrentHp);
        Enemy[] hands = Hands();
        // One hand is enough to keep the shield up, so they are killed one after the other with a
        // check in between.
        hands[0].HealthSystem.ForceKill();
        _driver.Run(0.1f);
        Assert.True(golem.IsShieldOn);
        hands[1].HealthSystem.ForceKill();
        _driver.Run(0.1f);
        Assert.False(golem.IsShieldOn);
        // Half rounded down plus one always leaves less than half: of 101 health 51 are taken and
        // 50 remain.
        health.TakeDamage(new() { DamageAmount = health.MaxHp / 2 + 1 });
        _driver.Run(3);
        // The call brings both hands back, and the shield with them.
        Assert.Equal((true, 2), (golem.IsShieldOn, Hands().Length));
        foreach (Enemy hand in Hands())
            hand.HealthSystem.ForceKill();
        _driver.Run(0.1f);
        // He calls nobody a second time.
        health.TakeDamage(new() { DamageAmount = health.MaxHp });
        _driver.Run(3);
        Assert.Equal((true, 0), (golem.IsDie, Hands().Length));

        // Searches the room anew on each call and leaves out the dead, so it shows the new pair
        // after the old one has fallen.
        Enemy[] Hands() =>
            [
                .. _room.SpawnedEnemies.Where(enemy =>
                    enemy is { enemyType: EnemyType.TheHandL or EnemyType.TheHandR, IsDie: false }
                ),
            ];
    }

    [Fact]
    public void The_giant_throws_the_hero_down_and_takes_a_step_over_the_ice()
    {
        var giant = Put<EnemyTheGiant>("the-giant", 4, 7);
        Player hero = Immortal(4, 6);
        var wall = _driver.Put<TheGiantIceWall>("ice-wall", 3, 6);
        giant.aiMachine.OnDisableAI();
        int ends = 0;
        _driver.Run(5);
        wall.TakeDamage(Fighters.Hit(1_000));
        Assert.Equal(giant.normalAttack, giant.attacks[^1]);
        // Even a hit of 1,000 leaves the wall on its cell, so only the giant's step can clear it.
        Assert.Equal(wall, _driver[3, 6].GridEntity);
        Assert.True(giant.PerformAttackAction(giant.normalAttack, onAttackComplete: () => ends++));
        _driver.Run(5);
        // One step down from row 7, with the attack reported as complete once.
        Assert.Equal((6, 1), (giant.ThisGrid?.y, ends));
        // The hero has been thrown from row 6 to the lowest row. The giant is wide enough to cover
        // (3, 6) too, where the wall stood.
        Assert.Equal((0, true), (hero.ThisGrid?.y, _driver[3, 6].GridEntity == giant));
    }

    /// <summary>
    /// Inactive warnings are left out, so the number falls as soon as a bomb's warnings are
    /// switched off.
    /// </summary>
    int CountWarnings() => _driver.FindAll<DangerArea>().Count(area => area.IsActive);

    T Put<T>(string kind, int x, int y)
        where T : Enemy
    {
        T enemy = _driver.Put<T>(kind, x, y);
        // Putting an enemy down does not enter it in the room's list, so it is registered here and
        // counts towards clearing the room.
        _room.RegisterSpawnedEnemy(enemy, countTowardsClear: true);
        return enemy;
    }

    Player Immortal(int x, int y)
    {
        Player hero = _driver.Put<Player>("warrior", x, y);
        hero.HealthSystem.SetCheatImmortal(true);
        return hero;
    }
}
