/*
 * Plays out the tricks of single enemy kinds in a running game, such as splitting, blocking,
 * rising again, summoning and striking back. The constructor starts a driver and enters a room,
 * and xUnit builds the class anew for each test case, so these fields carry nothing over. Put sets
 * an enemy on (4, 4) and registers it with the room. A test then hurts or commands it directly,
 * lets game time pass through the driver, and looks at health, status, sounds or cells.
 */
using Engine;
using Xunit;

/// <summary>Foes with tricks of their own.</summary>
public sealed class KindTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly RoomController _room;

    public KindTests() => _room = _driver.EnterRoom();

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData("chef", EnemyType.MadChef, 9, 1)]
    [InlineData("port-cat", EnemyType.PortRat, 9, 3)]
    [InlineData("port-cat", EnemyType.PortRat, 2, 2)]
    [InlineData("slime", EnemyType.MiniSlime, 9, 2)]
    [InlineData("ice-slime", EnemyType.IceMiniSlime, 1, 1)]
    [InlineData("red-slime", EnemyType.RedMiniSlime, 0, 0)]
    [InlineData("golem", EnemyType.Golem, 9, 2)]
    public void What_comes_out_of_a_fallen_enemy_must_be_beaten_too(string kind, EnemyType others, int free, int come)
    {
        // Leaves the first few neighbours of (4, 4) open and blocks the others, in the order (3,
        // 4), (3, 3), (3, 5), (4, 3) and so on. The centre is ruled out before the count goes
        // down, so it uses up no place: 2 leaves (3, 4) and (3, 3) open, and 9 blocks nothing.
        for (int x = 3, left = free; x <= 5; x++)
            foreach (int y in (int[])[4, 3, 5])
                if ((x, y) != (4, 4) && left-- <= 0)
                    _driver.Put(new GridFeature(), x, y);
        Enemy fallen = Put(kind);
        fallen.HealthSystem.ForceKill();
        // A second kill in the same moment must not let out a second batch, which the exact count
        // below would show.
        fallen.HealthSystem.ForceKill();
        // The room has to count as unfinished straight after the death, even where nobody will
        // come; otherwise it could be cleared before the newcomers stand there.
        Assert.True(_room.HasLivingEnemies);
        _driver.Run(0.4f);
        Assert.Equal(
            come,
            _room.SpawnedEnemies.Count(enemy =>
                enemy.enemyType == others && !enemy.IsDie && enemy is { isSummonedEnemy: true, CountTowardsClear: true }
            )
        );
        Assert.Equal(come > 0, _room.HasLivingEnemies);
    }

    /// <summary>An enemy there would be walled in, and the room never clear.</summary>
    [Fact]
    public void Nobody_comes_out_behind_a_corner()
    {
        // Blocks six of the eight neighbours. The two left open, (3, 3) and (3, 5), touch (4, 4)
        // at a corner with both cells beside that corner blocked.
        foreach ((int x, int y) in (ReadOnlySpan<(int, int)>)[(3, 4), (4, 3), (5, 3), (5, 4), (5, 5), (4, 5)])
            _driver.Put(new GridFeature(), x, y);
        Put("slime").HealthSystem.ForceKill();
        _driver.Run(0.4f);
        Assert.False(_room.HasLivingEnemies);
    }

    [Theory]
    [InlineData("dark-knight")]
    [InlineData("golem")]
    [InlineData("skeleton")]
    public void The_first_hit_of_each_life_is_blocked(string kind)
    {
        Enemy enemy = Put(kind);
        for (int life = 0; life < 2; life++)
        {
            // A blow of a million leaves health full, and then a blow of 5 gets through, so the
            // block is spent by the first hit whatever its size.
            enemy.HealthSystem.TakeDamage(Fighters.Hit(1_000_000));
            Assert.Equal(enemy.Data.MaxHp, enemy.CurrentHp);
            enemy.HealthSystem.TakeDamage(Fighters.Hit(5));
            Assert.NotEqual(enemy.Data.MaxHp, enemy.CurrentHp);
            // Switching the object off and on and then initializing it on its cell starts another
            // life, in which the block has to be there again.
            enemy.Object.IsOn = false;
            enemy.Object.IsOn = true;
            Assert.True(enemy.Initialize(_driver[4, 4]));
        }
    }

    [Fact]
    public void A_bone_eater_rises_from_its_first_death()
    {
        Enemy eater = Put("bone-eater");
        int most = eater.CurrentHp;
        Assert.True(eater.ConditionHandler.HasStatus(StatusType.Burrow));
        eater.HealthSystem.TakeDamage(Fighters.Hit(1_000_000));
        Assert.False(eater.IsDie || eater.ConditionHandler.HasStatus(StatusType.Burrow));
        // It rises with half its health, rounded up: a maximum of 101 would give 51. From there it
        // has 5.1 seconds to reach the full amount.
        _driver.StepUntil(() => eater.CurrentHp == (most + 1) / 2, maxSeconds: 3);
        _driver.StepUntil(() => eater.CurrentHp == most, maxSeconds: 5.1f);
        // Nothing hits it from that moment on, though it needs a while to strike again.
        _driver.Step();
        Assert.Equal((true, false), (eater.ConditionHandler.HasStatus(StatusType.Burrow), eater.aiMachine.IsActiveAI));
        _driver.Run(2);
        Assert.True(eater.ConditionHandler.HasStatus(StatusType.Burrow) && eater.aiMachine.IsActiveAI);
        // The rise was used up by the first deadly blow, so this one kills although health is full
        // again.
        eater.HealthSystem.TakeDamage(Fighters.Hit(1_000_000));
        Assert.True(eater.IsDie);
    }

    /// <summary>Whoever hides in a room stands there before the hero comes, and sleeps with it until then.</summary>
    [Fact]
    public void An_enemy_that_was_switched_off_with_its_room_keeps_its_tricks()
    {
        // Both are woken without a call to Initialize, so what they set up at first has to survive
        // the switch alone.
        Enemy eater = SleepAndWake("bone-eater", 2),
            cake = SleepAndWake("cup-cake", 6);
        Assert.True(eater.ConditionHandler.HasStatus(StatusType.Burrow));
        eater.HealthSystem.TakeDamage(Fighters.Hit(1_000_000));
        cake.HealthSystem.TakeDamage(Fighters.Hit(1_000_000));
        Assert.Equal((false, true), (eater.IsDie, cake.IsDying));

        Enemy SleepAndWake(string kind, int x)
        {
            Enemy enemy = _driver.Put<Enemy>(kind, x, 4);
            enemy.Object.IsOn = false;
            _driver.Run(0.5f);
            enemy.Object.IsOn = true;
            return enemy;
        }
    }

    [Fact]
    public void A_bone_eater_breaks_out_of_the_ground_with_a_blow_of_its_own()
    {
        Player hero = _driver.Put<Player>("warrior", 4, 3);
        Enemy eater = Put("bone-eater");
        _driver.StepUntil(() => eater.CurrentState == CharacterState.Attacking, maxSeconds: 5);
        Assert.Equal(
            ("emerge", false),
            (eater.AttackSystem.currentActionAttack?.Name, eater.ConditionHandler.HasStatus(StatusType.Burrow))
        );
        Assert.False(hero.IsDie);
    }

    [Fact]
    public void A_maid_strikes_once_and_is_gone()
    {
        Enemy maid = Put("maid");
        AttackData burst = maid.attacks[0];
        bool isOver = false;
        maid.Direction = Direction.Down;
        // No hero is there yet and the attack returns false, but the end callback still has to
        // run, or a caller that waits for it would hang.
        Assert.False(maid.PerformAttackAction(burst, null, () => isOver = true));
        Assert.True(isOver);
        Player hero = _driver.Put<Player>("warrior", 4, 3);
        int health = hero.CurrentHp;
        _driver.StepUntil(() => maid.IsDie, maxSeconds: 6);
        _driver.Run(0.1f);
        Assert.Equal((true, false), (hero.CurrentHp <= health, maid.Object.IsActive));
    }

    [Fact]
    public void A_totem_summons_five_times_at_most()
    {
        var totem = (EnemyMonsterTotem)Put("monster-totem");
        // The sixth call must be refused. With the uses gone, the attack system must have no
        // instance of the summon attack any more.
        Assert.Equal(
            [true, true, true, true, true, false],
            Enumerable.Range(0, 6).Select(_ => totem.TryConsumeSummonUse())
        );
        Assert.Equal((0, null), (totem.RemainingSummonUses, totem.AttackSystem.GetAttackInstance(totem.summonAttack)));
    }

    /// <summary>Otherwise the room would only get fuller, whatever the hero does.</summary>
    [Fact]
    public void A_totem_calls_nobody_while_two_others_fight()
    {
        _driver.PutImmortalHero(1, 1);
        var totem = (EnemyMonsterTotem)Put("monster-totem");
        Enemy[] others = [.. new[] { 5, 7 }.Select(x => _driver.Put<Enemy>("ghoul", x, 7))];
        foreach (Enemy other in others)
        {
            _room.RegisterSpawnedEnemy(other, countTowardsClear: true);
            other.aiMachine.OnDisableAI();
        }
        _driver.Run(16);
        // Sixteen seconds pass with no use spent, but once one ghoul falls a use has to go within
        // three. That shows the totem was held back and not merely slow.
        Assert.Equal(totem.maxSummonUses, totem.RemainingSummonUses);
        others[0].HealthSystem.ForceKill();
        _driver.StepUntil(() => totem.RemainingSummonUses < totem.maxSummonUses, maxSeconds: 3);
    }

    [Fact]
    public void A_grave_digger_has_two_summoned_bodies_at_most()
    {
        var digger = _driver.Put<EnemyGraveDigger>("grave-digger", 1, 1);
        Enemy[] bones = [_driver.Put<Enemy>("dug-up", 7, 7), _driver.Put<Enemy>("dug-up", 7, 1)];
        foreach (Enemy one in bones)
            digger.RegisterSummon(one);
        Assert.False(digger.CanSummonMore());
        // No time runs between the death and the check, so a fallen body has to free its place at
        // once.
        bones[0].HealthSystem.ForceKill();
        Assert.True(digger.CanSummonMore());
    }

    [Fact]
    public void A_soul_collector_takes_one_form_at_a_time()
    {
        var collector = (EnemySoulCollector)Put("soul-collector");
        Enemy Ally(int x, int y)
        {
            Enemy ally = _driver.Put<Enemy>("ghoul", x, y);
            _room.RegisterSpawnedEnemy(ally, countTowardsClear: true);
            return ally;
        }
        Enemy[] allies = [Ally(3, 3), Ally(5, 5), Ally(3, 5), Ally(5, 3)];
        // Two deaths before any time runs count as one step, to form 1. The two later rounds, with
        // one death each, leave the index at 2 and one action attack to choose from.
        Kill(allies[0], allies[1]);
        Assert.Equal(1, collector.FormIndex);
        Kill(allies[2]);
        Kill(allies[3]);
        Assert.Equal((2, 1), (collector.FormIndex, collector.AttackSystem.GetAvailableActionAttacks().Count));

        void Kill(params Enemy[] falling)
        {
            foreach (Enemy ally in falling)
                ally.HealthSystem.ForceKill();
            _driver.Run(4);
        }
    }

    [Fact]
    public void A_rhino_beetle_strikes_back_at_once_but_not_at_each_blow()
    {
        int answers = 0;
        EnemyRhinoBeetle beetle = PutBeetle(() => answers++);
        // The hits come 0.3 seconds apart, and after the one answer the beetle has to let the
        // others go by.
        for (int hit = 0; hit < 3; hit++)
        {
            beetle.HealthSystem.TakeDamage(Fighters.Hit(5));
            _driver.Run(0.3f);
        }
        Assert.Equal(1, answers);
    }

    [Fact]
    public void A_rhino_beetle_that_was_interrupted_strikes_back_again_later()
    {
        int answers = 0;
        EnemyRhinoBeetle beetle = PutBeetle(() => answers++);
        beetle.HealthSystem.TakeDamage(Fighters.Hit(5));
        _driver.Run(0.1f);
        // Cutting the counter short must not block the next one, or the hit ten seconds later
        // would bring no answer and the count would stay at 1.
        beetle.CancelCurrentAction();
        beetle.aiMachine.OnDisableAI();
        _driver.Run(10);
        beetle.HealthSystem.TakeDamage(Fighters.Hit(5));
        _driver.Run(0.3f);
        Assert.Equal(2, answers);
    }

    [Fact]
    public void A_ghoul_that_teaches_sleeps_until_it_is_hurt_and_tells_the_lesson()
    {
        List<string> told = [];
        TutorialManager.Instance.OnTutorialSignal += told.Add;
        Enemy ghoul = Put("ghoul-tuto-attack"),
            giant = _driver.Put<Enemy>("ghoul-tuto-elite", 1, 1);
        _driver.Run(2);
        Assert.Equal(
            (false, true, EliteVariantType.Giant),
            (ghoul.aiMachine.IsActiveAI, giant.aiMachine.IsActiveAI, giant.EliteVariant)
        );
        // The blow of 99 leaves 5 health and wakes the AI at once, but no signal goes out in the
        // same moment. After the deadly blow both must have been told, in this order.
        ghoul.HealthSystem.TakeDamage(Fighters.Hit(99));
        Assert.Equal((5, true, 0), (ghoul.CurrentHp, ghoul.aiMachine.IsActiveAI, told.Count));
        _driver.Run(0.2f);
        ghoul.HealthSystem.TakeDamage(Fighters.Hit(200));
        Assert.Equal(["GhoulTutoAttackHit", "GhoulTutoAttackDead"], told);
    }

    [Fact]
    public void A_muddy_ghoul_leaves_slime_where_it_stood()
    {
        Enemy ghoul = Put("muddy-ghoul");
        ghoul.aiMachine.OnDisableAI();
        ghoul.Object.Get<MuddyGhoulMove>().trapRate = 1; // That is what makes it muddy.
        // From (4, 4) these moves leave column 4, then 5, then 4 again. The second time must not
        // lay another trap on top of the first, so both columns end with one.
        foreach (int x in (ReadOnlySpan<int>)[5, 4, 5])
        {
            Assert.True(ghoul.PerformMoveAction(_driver[x, 4]));
            _driver.Run(1);
        }
        Assert.Equal((1, 1, 0), (SlimeOn(4), SlimeOn(5), SlimeOn(6)));
        // Beside the hero it could hold him in the next blow.
        _driver.Put<Player>("warrior", 6, 3);
        // Going on to 7 leaves (6, 4), which lies beside the hero at (6, 3), so it must stay dry
        // even with a rate of 1.
        foreach (int x in (ReadOnlySpan<int>)[6, 7])
        {
            Assert.True(ghoul.PerformMoveAction(_driver[x, 4]));
            _driver.Run(1);
        }
        Assert.Equal(0, SlimeOn(6));

        int SlimeOn(int x) => _driver[x, 4].GridCovers.OfType<SlimeTrap>().Count();
    }

    [Fact]
    public void Ice_that_a_slime_leaves_melts()
    {
        Enemy slime = Put("ice-slime");
        slime.aiMachine.OnDisableAI();
        slime.Object.Get<MuddyGhoulMove>().trapRate = 1;
        Assert.True(slime.PerformMoveAction(_driver[5, 4]));
        _driver.Run(1);
        Assert.Single(_driver[4, 4].GridCovers.OfType<IceTrap>());
        _driver.Run(7);
        Assert.Empty(_driver[4, 4].GridCovers);
    }

    [Fact]
    public void A_dark_skeleton_gets_up_once_in_each_life()
    {
        Enemy bones = Put("dark-skeleton");
        for (int life = 0; life < 2; life++)
        {
            bones.HealthSystem.TakeDamage(Fighters.Hit(1_000_000));
            // Half is rounded down here: a maximum of 101 would leave 50.
            Assert.Equal((false, bones.MaxHp / 2), (bones.IsDie, bones.CurrentHp));
            bones.Object.IsOn = false;
            bones.Object.IsOn = true;
            Assert.True(bones.Initialize(_driver[4, 4]));
        }
        // The loop ended by starting a third life, so this blow uses up its rise, and the next
        // one, 1.1 seconds later, kills.
        bones.HealthSystem.TakeDamage(Fighters.Hit(1_000_000));
        _driver.Run(1.1f);
        bones.HealthSystem.TakeDamage(Fighters.Hit(1_000_000));
        Assert.True(bones.IsDie);
    }

    [Fact]
    public void A_beast_is_faster_once_it_is_badly_hurt()
    {
        Enemy beast = Put("white-night-beast");
        float calm = beast.MoveSpeed;
        beast.HealthSystem.TakeDamage(Fighters.Hit(5));
        Assert.Equal(calm, beast.MoveSpeed);
        // Sized to leave 5 health, which has to make the beast 1.3 to 1.5 times as fast: a speed
        // of 2 would become 2.6 to 3.
        beast.HealthSystem.TakeDamage(Fighters.Hit(beast.CurrentHp - 5));
        Assert.InRange(beast.MoveSpeed, calm * 1.3f, calm * 1.5f);
    }

    /// <summary>A hero would never be done with one who heals himself.</summary>
    [Fact]
    public void A_priest_heals_others_but_not_himself()
    {
        _driver.PutImmortalHero(4, 1);
        Enemy hurt = _driver.Put<Enemy>("golem", 6, 5);
        hurt.aiMachine.OnDisableAI();
        hurt.HealthSystem.SetCurrentHealth(10, 0);
        Enemy priest = Put("prist");
        // With 5 health against the golem's 10 he is the worse off in numbers, so a priest who
        // counted himself among the patients could pick himself first.
        priest.HealthSystem.SetCurrentHealth(5, 0);
        _driver.StepUntil(() => hurt.CurrentHp > 10, maxSeconds: 10);
        Assert.Equal(5, priest.CurrentHp);
    }

    /// <summary>Otherwise one step aside would be enough, and they would only take blows.</summary>
    [Theory]
    [InlineData("tomb-stone")]
    [InlineData("golem")]
    [InlineData("clock")]
    public void Whoever_steps_aside_from_a_quake_is_struck_there_next(string kind)
    {
        _driver.PutImmortalHero(4, 2);
        Put(kind);
        _driver.Press(Key.W);
        // The first blow must mark (4, 3) but not (5, 3), so that a step to the right leads out of
        // it. The next mark then has to follow him within two seconds.
        _driver.StepUntil(() => IsRed(4, 3) && !IsRed(5, 3), maxSeconds: 6);
        _driver.Press(Key.D);
        _driver.StepUntil(() => IsRed(5, 3) && !IsRed(4, 3), maxSeconds: 2);
    }

    [Theory]
    [InlineData("muddy-ghoul")]
    [InlineData("dark-knight")]
    public void Some_slow_enemies_charge_at_whoever_stays_away(string kind)
    {
        _driver.PutImmortalHero(4, 1);
        // No attack is ready in the first seconds of a game.
        _driver.Run(3);
        Enemy enemy = Put(kind);
        _driver.StepUntil(() => enemy.CurrentState == CharacterState.Dash, maxSeconds: 6);
    }

    [Theory]
    [InlineData("owl", "flyer/hoot", "flyer/talons")]
    [InlineData("mad-chef", "kitchen/furyReady", "kitchen/fury")]
    [InlineData("woo-dragon", "beast/skillCharge", "beast/skill")]
    [InlineData("the-hand-l", "golem/skillCharge", "ancient-golem/rocketFire")]
    public void Some_warn_and_strike_with_sounds_of_their_own(string kind, string warning, string strike)
    {
        _driver.PutImmortalHero(4, 1);
        List<string?> heard = _driver.Listen();
        Put(kind);
        _driver.StepUntil(() => heard.Contains(strike), maxSeconds: 20);
        // A warning that was not heard has the index -1 and falls below the range, and one that
        // comes after the first strike lies above it.
        Assert.InRange(heard.IndexOf(warning), 0, heard.IndexOf(strike) - 1);
    }

    [Theory]
    [InlineData(0, false, true)]
    [InlineData(0.5f, false, true)]
    [InlineData(0.5f, true, false)]
    public void An_owl_is_heard_when_its_claws_arrive(float delay, bool falls, bool isHeard)
    {
        Enemy owl = Put("owl");
        owl.aiMachine.OnDisableAI();
        var blow = new AttackData
        {
            damageRate = 1,
            useAnimation = true,
            animName = "Attack",
            animClip = "attack",
            colliderData = new()
            {
                colliderRange = 0.9f,
                isColliderHasDelay = true,
                colliderDelayTime = delay,
            },
        };
        owl.AttackSystem.RegisterAttack(AttackType.Action, blow);
        List<string?> heard = _driver.Listen();
        bool isStruck = false;
        Assert.True(owl.PerformAttackAction(blow, null, null, () => isStruck = true));
        // The last callback marks the strike, and the claws arrive after the collider delay. With
        // 0.5 the sound must be missing up to 0.45 seconds and be there by 0.55; an owl that falls
        // in between must stay silent.
        _driver.StepUntil(() => isStruck, maxSeconds: 2);
        Assert.DoesNotContain("flyer/talons", heard);
        if (falls)
            owl.HealthSystem.ForceKill();
        _driver.Run(delay - 0.05f);
        Assert.DoesNotContain("flyer/talons", heard);
        _driver.Run(0.1f);
        Assert.Equal(isHeard, heard.Contains("flyer/talons"));
    }

    EnemyRhinoBeetle PutBeetle(Action strikesBack)
    {
        _driver.Put<Player>("warrior", 4, 3);
        var beetle = (EnemyRhinoBeetle)Put("rhino-beetle");
        // The comparison with hitCounterAttack keeps the beetle's other attacks out of the count,
        // so those made during the 4.1 seconds of waiting do no harm.
        beetle.AttackSystem.onActionAttackPerformed += (attack, _) =>
        {
            if (attack == beetle.hitCounterAttack)
                strikesBack();
        };
        _driver.Run(4.1f);
        return beetle;
    }

    bool IsRed(int x, int y) => Red.LiesOn(_driver[x, y]);

    /// <summary>
    /// Registers the enemy as one that has to fall before the room is clear, which the checks of
    /// HasLivingEnemies build on. The cell is fixed, so further enemies are put elsewhere through
    /// the driver.
    /// </summary>
    Enemy Put(string kind)
    {
        Enemy enemy = _driver.Put<Enemy>(kind, 4, 4);
        _room.RegisterSpawnedEnemy(enemy, countTowardsClear: true);
        return enemy;
    }
}
