/*
 * Plays whole fights between catalog enemies and a hero and checks their timing and places. Most
 * tests put both on a ground, step until the first red appears, which Dangers reads from the
 * DangerArea objects, and measure from there to the blow, which shows as lost health. Health must
 * therefore be noted before the wait for the blow. The time limits are part of the tests, and the
 * narrow ranges guard what a player has learnt to expect, so a change of an attack's timing shows
 * here first.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>Real enemies against a hero, from the first look to the blow.</summary>
public sealed class FightTests
{
    [Fact]
    public void An_enemy_comes_near_warns_and_strikes_the_cell_that_it_has_marked()
    {
        using var ground = GameDriver.Start("ground");
        Player hero = ground.Put<Player>("warrior", 1, 4);
        Enemy ghoul = ground.Put<Enemy>("ghoul", 6, 4);
        ground.StepUntil(() => Dangers(ground).Count > 0, maxSeconds: 6);
        // It walks from column 6 to the cell beside the hero and looks at him before it marks his
        // cell.
        Assert.Equal((ground[2, 4], Direction.Left), (ghoul.ThisGrid, ghoul.Direction));
        Assert.Equal([new(1, 4)], Dangers(ground));
        double seen = ground.Game.Clock.Time;
        int health = hero.CurrentHp;
        ground.StepUntil(() => hero.CurrentHp < health, maxSeconds: 1);
        // The time between the red and the blow, in which a player can react. Other tests below
        // build on these 0.83 to 0.88 s.
        Assert.InRange(ground.Game.Clock.Time - seen, 0.83, 0.88);
        Assert.Empty(Dangers(ground));
        // Others wait for their turn until then.
        Assert.Equal(0, ghoul.CurrentWindUpSeconds);
        // The next one comes when it has rested.
        ground.StepUntil(() => Dangers(ground).Count > 0, maxSeconds: 3);
        // Measured from the first red, not from the blow: less the 0.85 s or so of warning, it
        // rests for about a second.
        Assert.InRange(ground.Game.Clock.Time - seen, 1.87, 2);
    }

    [Fact]
    public void No_red_lies_behind_a_wall_that_stops_the_arrow()
    {
        using var ground = GameDriver.Start("ground");
        ground.Put<Player>("warrior", 4, 4);
        ground.Put<Wall>("breakable-wall", 2, 4);
        ground.Put<Enemy>("gateway-archor", 6, 4);
        ground.StepUntil(() => Dangers(ground).Count > 0, maxSeconds: 6);
        // The red runs from the archer outwards, passes through the hero and ends before the wall
        // in column 2. The order of the cells is compared too.
        Assert.Equal([new(5, 4), new(4, 4), new(3, 4)], Dangers(ground));
    }

    /// <summary>A hero who has stepped aside goes back and strikes once in that time.</summary>
    [Theory]
    [InlineData("ghoul")]
    [InlineData("cursed-book")]
    [InlineData("mini-slime")]
    [InlineData("dark-knight")]
    [InlineData("flower")]
    public void A_foe_pauses_after_its_blow(string name)
    {
        using var ground = GameDriver.Start("ground");
        Player hero = ground.Put<Player>("warrior", 3, 4);
        ground.Put<Enemy>(name, 4, 4);
        int health = hero.CurrentHp;
        ground.StepUntil(() => hero.CurrentHp < health, maxSeconds: 3);
        double struck = ground.Game.Clock.Time;
        ground.StepUntil(() => Dangers(ground).Count > 0, maxSeconds: 3);
        // From one blow to the next red. Less would leave no time to strike back, and more would
        // make the foe harmless.
        Assert.InRange(ground.Game.Clock.Time - struck, 0.97, 1.25);
    }

    /// <summary>That leaves time for a blow, so its coming and going is a rhythm that can be learnt.</summary>
    [Theory]
    [InlineData("bat")]
    [InlineData("vampire-bat")]
    public void A_bat_hovers_beside_the_hero_before_it_bites(string name)
    {
        using var ground = GameDriver.Start("ground");
        ground.Put<Player>("warrior", 1, 4);
        Enemy bat = ground.Put<Enemy>(name, 5, 4);
        // Two rounds, because a rhythm has to repeat.
        for (int bite = 0; bite < 2; bite++)
        {
            ground.StepUntil(() => bat.ThisGrid == ground[2, 4], maxSeconds: 6);
            double came = ground.Game.Clock.Time;
            ground.StepUntil(() => Dangers(ground).Count > 0, maxSeconds: 3);
            Assert.InRange(ground.Game.Clock.Time - came, 0.88, 1.3);
            // Waits until it has hopped back. Otherwise the next round would find the bat still on
            // 2, 4 and take that for a new arrival.
            ground.StepUntil(() => bat.ThisGrid == ground[3, 4], maxSeconds: 2);
        }
    }

    /// <summary>A player who sees him shoot has time for a blow.</summary>
    [Fact]
    public void A_wizard_stays_for_a_moment_after_his_shot()
    {
        using var ground = GameDriver.Start("ground");
        Player hero = ground.Put<Player>("warrior", 3, 4);
        Enemy wizard = ground.Put<Enemy>("wizard", 4, 4);
        int health = hero.CurrentHp;
        ground.StepUntil(() => hero.CurrentHp < health, maxSeconds: 6);
        // It stays for at least 0.8 s after the hit and must have left its cell a second later.
        ground.Run(0.8f);
        Assert.Equal(ground[4, 4], wizard.ThisGrid);
        ground.StepUntil(() => wizard.ThisGrid != ground[4, 4], maxSeconds: 1);
    }

    /// <summary>A hero who stands near cuts it short. Red that stayed would look like the next blow.</summary>
    [Fact]
    public void The_red_of_a_dash_ends_with_its_blow()
    {
        using var ground = GameDriver.Start("ground");
        Player hero = ground.Put<Player>("warrior", 1, 4);
        ground.Run(3);
        ground.Put<Enemy>("muddy-ghoul", 3, 4);
        int health = hero.CurrentHp;
        ground.StepUntil(() => hero.CurrentHp < health, maxSeconds: 4);
        // Checked in the very step in which the hero loses health, so the red must not outlast the
        // blow even briefly.
        Assert.Empty(Dangers(ground));
    }

    /// <summary>However quick it gets, its warning lasts long enough to step aside.</summary>
    [Theory]
    [InlineData(1.5f)]
    [InlineData(20f)]
    public void A_hasty_foe_can_still_be_seen_coming(float haste)
    {
        using var ground = GameDriver.Start("ground");
        Player hero = ground.Put<Player>("warrior", 3, 4);
        Enemy ghoul = ground.Put<Enemy>("ghoul", 4, 4);
        // The modifier adds a part to the usual speed, so haste - 1 is passed: 1.5 becomes +0.5
        // and 20 becomes +19.
        ghoul.AttributeSystem.AddModifier(
            StatType.AttackSpeed,
            new(haste - 1, ModifierType.Percent, this, StatModifierLayer.Run)
        );
        int health = hero.CurrentHp;
        ground.StepUntil(() => Dangers(ground).Count > 0, maxSeconds: 3);
        double seen = ground.Game.Clock.Time;
        ground.StepUntil(() => hero.CurrentHp < health, maxSeconds: 1);
        // Both speeds give the same time, so this is a lower limit and no longer a result of the
        // speed. The ghoul at its usual pace takes 0.83 s or more.
        Assert.InRange(ground.Game.Clock.Time - seen, 0.74, 0.78);
    }

    /// <summary>Whoever strikes another foe sees the red, ends his blow and steps aside.</summary>
    /// <param name="haste">By what part it attacks faster.</param>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void A_thrower_leaves_time_for_the_end_of_a_blow_also_when_it_is_hasty(float haste)
    {
        using var ground = GameDriver.Start("ground");
        Player hero = ground.Put<Player>("warrior", 3, 4);
        hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        Enemy wizard = ground.Put<Enemy>("red-wizard", 6, 4);
        // Here the number is the added part itself: 0 changes nothing and 1 doubles the speed.
        wizard.AttributeSystem.AddModifier(
            StatType.AttackSpeed,
            new(haste, ModifierType.Percent, this, StatModifierLayer.Run)
        );
        int health = hero.CurrentHp;
        // Stops at a hit as well, so that a blow without any warning fails in the next line and
        // isn't waited past.
        ground.StepUntil(() => Dangers(ground).Count > 0 || hero.CurrentHp < health, maxSeconds: 6);
        Assert.Equal([new(3, 4)], Dangers(ground));
        double seen = ground.Game.Clock.Time;
        ground.StepUntil(() => hero.CurrentHp < health, maxSeconds: 1);
        // The same range for both speeds: haste must not shorten the warning of a throw.
        Assert.InRange(ground.Game.Clock.Time - seen, 0.9, 0.95);
    }

    /// <summary>She throws 0.4 s after the first red.</summary>
    [Theory]
    [InlineData(0.35f, false)]
    [InlineData(0.45f, true)]
    public void Whoever_falls_leaves_only_what_flies_already_and_its_red(float fallsAfter, bool lands)
    {
        using var ground = GameDriver.Start("ground");
        Player hero = ground.Put<Player>("warrior", 3, 4);
        hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        Enemy wizard = ground.Put<Enemy>("red-wizard", 6, 4);
        ground.StepUntil(() => Dangers(ground).Count > 0, maxSeconds: 6);
        ground.Run(fallsAfter);
        int health = hero.CurrentHp;
        wizard.HealthSystem.ForceKill();
        ground.Run(0.4f);
        // 0.75 s or 0.85 s after the first red, which is still before the 0.9 s at which a throw
        // lands. So nobody is hurt yet, but the red of what flies must remain.
        Assert.Equal((lands ? 1 : 0, health), (Dangers(ground).Count, hero.CurrentHp));
        ground.Run(0.3f);
        // Now at least 1.05 s have passed, so whatever was thrown has landed and its red is gone.
        Assert.Equal((0, lands), (Dangers(ground).Count, hero.CurrentHp < health));
    }

    /// <summary>An ordinary player needs 0.4 s from the first red to his finger.</summary>
    [Theory]
    [InlineData("ghoul", 0.42f)]
    [InlineData("slime", 0.4f)]
    public void Whoever_steps_aside_is_not_hit(string foe, float thinkingSeconds)
    {
        using var ground = GameDriver.Start("ground");
        Player hero = ground.Put<Player>("warrior", 3, 4);
        ground.Put<Enemy>(foe, 4, 4);
        ground.StepUntil(() => Dangers(ground).Count > 0, maxSeconds: 3);
        ground.Run(thinkingSeconds);
        // W leads up from 3, 4 to 3, 5, out of the only marked cell.
        ground.Press(Key.W, 0.09f);
        int health = hero.CurrentHp;
        // Goes on past the moment of the blow, so that unchanged health means a miss and not
        // merely a blow still to come.
        ground.Run(0.6f);
        Assert.Equal((health, ground[3, 5]), (hero.CurrentHp, hero.ThisGrid));
    }

    /// <summary>
    /// With his back to the wall one step isn't enough, and he sees that only after it. In a corner he needs three.
    /// </summary>
    [Theory]
    [InlineData(3, 3, 1)]
    [InlineData(0, 1, 3)]
    public void A_broad_blow_leaves_time_for_all_steps_out_of_it(int x, int foeX, int end)
    {
        using var ground = GameDriver.Start("ground").LayFloor(7, 5);
        Player hero = ground.Put<Player>("warrior", x, 0);
        // Closes the way up, so that he must walk along the whole blow. With its mind off this
        // ghoul only stands there.
        if (x == 0)
            ground.Put<Enemy>("ghoul", 0, 1).aiMachine.OnDisableAI();
        ground.Put<Enemy>("skeleton", foeX, 1).Direction = Direction.Down;
        ground.StepUntil(() => Dangers(ground).Count > 0, maxSeconds: 3);
        Assert.Equal(3, Dangers(ground).Count);
        // Grants the player his time to react before the first key, so the steps have to fit into
        // what remains of the warning.
        ground.LetPlayerSee();
        int health = hero.CurrentHp;
        for (int steps = Math.Abs(end - x); steps > 0; steps--)
        {
            ground.Press(end < x ? Key.A : Key.D, 0.09f);
            ground.Run(0.2f);
        }
        ground.Run(0.2f);
        Assert.Equal((health, ground[end, 0]), (hero.CurrentHp, hero.ThisGrid));
    }

    /// <summary>Its player has already decided to go there, and would strike instead.</summary>
    [Fact]
    public void An_enemy_leaves_the_way_out_to_a_hero_who_stands_in_the_red()
    {
        using var ground = GameDriver.Start("ground");
        ground.Put<Player>("warrior", 1, 4);
        Enemy ghoul = ground.Put<Enemy>("ghoul", 3, 4);
        DangerArea.Show(ground[1, 4], 1.5f);
        // The red lasts 1.5 s. At 1.3 s the ghoul must still keep away from 2, 4, and only later
        // may it take that cell.
        ground.Run(1.3f);
        Assert.Equal(ground[3, 4], ghoul.ThisGrid);
        ground.StepUntil(() => ghoul.ThisGrid == ground[2, 4], maxSeconds: 3);
    }

    /// <summary>In a corner he has only two ways, and both foes want to stand there.</summary>
    [Fact]
    public void Enemies_never_shut_a_hero_in()
    {
        using var ground = GameDriver.Start("ground").LayFloor(4, 4);
        Player hero = ground.Put<Player>("warrior", 0, 0);
        // Each ghoul is one step away from one of the two cells beside the hero, so without a rule
        // both would be taken soon.
        ground.Put<Enemy>("ghoul", 0, 2);
        ground.Put<Enemy>("ghoul", 2, 0);
        int health = hero.CurrentHp;
        for (double end = ground.Game.Clock.Time + 4; ground.Game.Clock.Time < end; ground.Step())
            Assert.True(ground[0, 1].IsFree || ground[1, 0].IsFree);
        // Proves that a foe did come near and strike. Enemies that never came would pass the check
        // above as well.
        Assert.True(hero.CurrentHp < health);
    }

    /// <summary>They stand too far away to see each other.</summary>
    [Fact]
    public void The_last_enemy_of_a_room_comes_to_the_hero()
    {
        using var ground = GameDriver.Start("ground").LayFloor(13, 2);
        ground.Put<Player>("warrior", 0, 0);
        RoomController room = ground.EnterRoom();
        Enemy last = ground.Put<Enemy>("bat", 11, 0),
            fallen = ground.Put<Enemy>("bat", 12, 0);
        // Both are registered before one falls, so the room can tell that a single enemy is left.
        room.RegisterSpawnedEnemy(last, countTowardsClear: true);
        room.RegisterSpawnedEnemy(fallen, countTowardsClear: true);
        fallen.HealthSystem.ForceKill();
        // From column 11 to column 1 is ten cells, far more than it would cross if it waited to
        // see the hero.
        ground.StepUntil(() => last.ThisGrid == ground[1, 0], maxSeconds: 7);
    }

    /// <summary>Nobody wants to chase the last one through the whole room.</summary>
    [Theory]
    [InlineData("wizard", 2, true)]
    [InlineData("nun", 2, true)]
    [InlineData("wizard", 1, false)]
    [InlineData("nun", 1, false)]
    public void A_shy_foe_draws_back_after_its_blow_unless_it_is_the_last(string name, int foes, bool drawsBack)
    {
        // With a single row the foe can only come nearer or draw back, so the distance in columns
        // says everything.
        using var ground = GameDriver.Start("ground").LayFloor(9, 1);
        ground.Put<Player>("warrior", 2, 0);
        RoomController room = ground.EnterRoom();
        Enemy shy = ground.Put<Enemy>(name, 5, 0);
        room.RegisterSpawnedEnemy(shy, countTowardsClear: true);
        // The second foe only has to be there and counted, so that the shy one isn't the last.
        if (foes > 1)
            room.RegisterSpawnedEnemy(ground.Put<Enemy>("tomb-stone", 8, 0), countTowardsClear: true);
        ground.StepUntil(() => Dangers(ground).Count > 0, maxSeconds: 6);
        int before = Distance(),
            farthest = before;
        // Follows it for 2.5 s from its first red, which covers the blow and what it does
        // afterwards. The farthest distance is kept because it may have come back by the end.
        for (double end = ground.Game.Clock.Time + 2.5; ground.Game.Clock.Time < end; ground.Step())
            farthest = Math.Max(farthest, Distance());
        Assert.Equal(drawsBack, farthest > before);
        // Between two blows it comes near.
        Assert.Equal(drawsBack, Distance() > 1);

        // Counts from column 2, where the hero stands throughout.
        int Distance() => Math.Abs(shy.ThisGrid.x - 2);
    }

    /// <summary>Otherwise a long warning would look like slow motion.</summary>
    [Fact]
    public void It_draws_back_at_once_and_holds_that_until_it_strikes()
    {
        using var ground = GameDriver.Start("ground");
        Player hero = ground.Put<Player>("warrior", 3, 4);
        Enemy ghoul = ground.Put<Enemy>("ghoul", 4, 4);
        ground.StepUntil(() => Dangers(ground).Count > 0, maxSeconds: 3);
        // After 0.27 s the arm is drawn back, and 0.28 s later its clip must not have moved on at
        // all.
        ground.Run(0.27f);
        float drawn = ghoul.Animator.Progress;
        ground.Run(0.28f);
        Assert.Equal(drawn, ghoul.Animator.Progress);
        // The held picture lies early in the clip, so the rest of it is left for the blow.
        Assert.InRange(drawn, 0.2f, 0.4f);
        int health = hero.CurrentHp;
        // 0.55 s have passed since the red, so this limit allows the usual warning of up to 0.88 s
        // and hardly more.
        ground.StepUntil(() => hero.CurrentHp < health, maxSeconds: 0.35f);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void A_bat_hops_back_only_after_its_bite(float haste)
    {
        using var ground = GameDriver.Start("ground");
        Player hero = ground.Put<Player>("warrior", 1, 4);
        hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        Enemy bat = ground.Put<Enemy>("bat", 2, 4);
        bat.AttributeSystem.AddModifier(
            StatType.AttackSpeed,
            new(haste, ModifierType.Percent, this, StatModifierLayer.Run)
        );
        int health = hero.CurrentHp;
        ground.StepUntil(() => hero.CurrentHp < health, maxSeconds: 3);
        // In the step of the bite it must still be beside the hero. Hopping away earlier would
        // look as if it bit from afar, also at double speed.
        Assert.Equal(ground[2, 4], bat.ThisGrid);
        ground.StepUntil(() => bat.ThisGrid == ground[3, 4], maxSeconds: 0.4f);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_blow_that_was_stopped_never_lands(bool dies)
    {
        using var ground = GameDriver.Start("ground");
        Player hero = ground.Put<Player>("warrior", 3, 4);
        Enemy ghoul = ground.Put<Enemy>("ghoul", 4, 4);
        ground.StepUntil(() => Dangers(ground).Count > 0, maxSeconds: 3);
        if (dies)
            ghoul.HealthSystem.ForceKill();
        else
            ghoul.ConditionHandler.AddEffect(StatusType.Stun, 0, hero, this);
        // No step lies between the stop and this check, so death and stun must each remove the red
        // within the call.
        Assert.Empty(Dangers(ground));
        int health = hero.CurrentHp;
        ground.Run(0.6f);
        Assert.Equal(health, hero.CurrentHp);
    }

    [Theory]
    [InlineData(0.9f, 1)]
    [InlineData(2.8f, 9)]
    public void A_mark_that_follows_the_hero_shows_all_that_it_will_strike(float range, int cells)
    {
        using var ground = GameDriver.Start("ground");
        ground.Put<Player>("warrior", 3, 4);
        Enemy ghoul = ground.Put<Enemy>("ghoul", 6, 4);
        // The test starts the attack itself, so the ghoul must not add red of its own.
        ghoul.aiMachine.OnDisableAI();
        AttackData mark = new()
        {
            damageRate = 1,
            behaviorModule = new ChaseThenStrikeBehaviorModule { chaseDuration = 0.2f },
            colliderData = new() { colliderRange = range },
        };
        ghoul.AttackSystem.CreateModuleExecutor(mark, ghoul, null, default);
        // Longer than the 0.2 s for which the mark follows the hero.
        ground.Run(0.3f);
        // The reach decides how many cells are red: 0.9 marks only the hero's cell, 2.8 marks
        // nine, his own among them.
        Assert.Equal((cells, true), (Dangers(ground).Count, Dangers(ground).Contains(new(3, 4))));
    }

    [Fact]
    public void The_way_of_an_arrow_is_red_until_it_has_come()
    {
        using var ground = GameDriver.Start("ground");
        Player hero = ground.Put<Player>("warrior", 1, 4);
        ground.Put<Enemy>("gateway-archor", 7, 4);
        int health = hero.CurrentHp;
        ground.StepUntil(() => Red.LiesOn(ground[1, 4]), maxSeconds: 6);
        // Ends at whichever comes first, the hit or the end of the red. If the red went first, the
        // hero would be unhurt in the next line.
        ground.StepUntil(() => hero.CurrentHp < health || !Red.LiesOn(ground[1, 4]), maxSeconds: 2);
        Assert.True(hero.CurrentHp < health);
    }

    /// <summary>It flies from 2, 2 through 3, 3 and 4, 4, and touches bodies that stand beside these.</summary>
    [Theory]
    [InlineData(3, 3, true)]
    [InlineData(3, 2, false)]
    [InlineData(3, 4, false)]
    public void A_missile_hits_only_on_the_cells_of_its_way(int x, int y, bool isHit)
    {
        using var ground = GameDriver.Start("ground");
        Player hero = ground.Put<Player>("warrior", x, y);
        hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        Enemy ghoul = ground.Put<Enemy>("ghoul", 2, 2);
        ghoul.aiMachine.OnDisableAI();
        AttackData missile = new()
        {
            damageRate = 1,
            behaviorModule = new ProjectileBehaviorModule(),
            behaviorSpeed = 10,
            behaviorDuration = 0.5f,
            colliderData = new() { colliderShape = ColliderShapeType.Circle, colliderRange = 0.4f },
        };
        int health = hero.CurrentHp;
        ghoul.AttackSystem.CreateModuleExecutor(missile, ghoul, null, new(4, 4, 0), new(2, 2, 0));
        // The shot lasts 0.5 s, and at speed 10 it would cover 5, while 4, 4 is only about 2.8
        // away. So it has passed all the cells by now.
        ground.Run(0.6f);
        Assert.Equal(isHit, hero.CurrentHp < health);
    }

    /// <summary>The hero is drawn beside the row of cells on which he counts already.</summary>
    [Fact]
    public void A_fan_of_shots_flies_over_its_red_also_when_the_hero_comes_from_aside()
    {
        using var ground = GameDriver.Start("ground");
        Player hero = ground.Put<Player>("warrior", 3, 3);
        Enemy book = ground.Put<Enemy>("magic-book", 1, 4);
        book.aiMachine.OnDisableAI();
        // With the mind off nobody looks for a target, so the test names it.
        book.aiMachine.blackBoard.nearEenmyCharacter = hero;
        ground.StepUntil(() => book.AttackSystem.GetAvailableActionAttacks().Count > 0, maxSeconds: 4);
        // No time passes between this step and the attack. The hero counts on 3, 4 already but is
        // still drawn on 3, 3.
        hero.PerformMoveAction(ground[3, 4]);
        book.LookAtCharacter(hero);
        book.PerformAttackAction(book.attacks[0]);
        ground.StepUntil(() => ground.FindAll<ModuleExecutor>().Count > 0, maxSeconds: 2);
        // The middle shot must go straight along row 4. Aimed at the picture on 3, 3 it would lean
        // by about 27 degrees, and the whole fan would miss its red.
        Assert.Equal(
            [-25, 0, 25],
            ground.FindAll<ModuleExecutor>().Select(shot => MathF.Round(Angles.Of(shot.direction)))
        );
    }

    /// <summary>His body still sticks out of the cell that is struck, but he has left it.</summary>
    [Theory]
    [InlineData("ghoul", 6)]
    [InlineData("poison-frog", 6)]
    [InlineData("magic-book", 5)]
    public void Nobody_is_hit_whose_step_out_of_the_red_has_begun(string name, int row)
    {
        // The first fight, in which the hero stays, only finds out when the blow lands. The second
        // is the same fight, but he leaves 0.05 s before that moment.
        double hitAt = Fight(double.PositiveInfinity);
        Assert.InRange(hitAt, 0, 10);
        Assert.Equal(double.PositiveInfinity, Fight(hitAt - 0.05));

        // Gives the time of the hit, or infinity if there was none. Each call has a ground of its
        // own, and both fights must run alike, or the time from the first would say nothing about
        // the second.
        double Fight(double leavesAt)
        {
            using var ground = GameDriver.Start("ground");
            Player hero = ground.Put<Player>("warrior", 4, 4);
            ground.Put<Enemy>(name, 4, row);
            int health = hero.CurrentHp;
            Clock clock = ground.Game.Clock;
            while (hero.CurrentHp == health)
            {
                if (clock.Time >= leavesAt)
                    hero.PerformMoveAction(ground[3, 4]);
                // Gives up 0.2 s after he leaves, which is 0.15 s after the blow would have
                // landed, and after 10 s if he never leaves.
                if (clock.Time > Math.Min(leavesAt + 0.2, 10))
                    return double.PositiveInfinity;
                ground.Step();
            }
            return clock.Time;
        }
    }

    [Fact]
    public void Enemies_wait_for_the_heros_first_move()
    {
        using var ground = GameDriver.Start("ground");
        ground.Put<Player>("warrior", 1, 4);
        Enemy ghoul = ground.Put<Enemy>("ghoul", 6, 4);
        GameManager.Instance.SetRoomPhase(GameManager.RoomPhase.Entry);
        // Long enough for the ghoul to have set out, which it does within a second once the room
        // is active.
        ground.Run(3);
        Assert.Equal(ground[6, 4], ghoul.ThisGrid);
        GameManager.Instance.SetRoomPhase(GameManager.RoomPhase.Active);
        ground.StepUntil(() => ghoul.ThisGrid != ground[6, 4], maxSeconds: 1);
    }

    /// <summary>
    /// A list made at the time of the call, with one place for each red area, so it has to be asked
    /// for again after each step. A place equals the numbers of its cell.
    /// </summary>
    static List<Vector2> Dangers(GameDriver ground) =>
        [.. ground.FindAll<DangerArea>().Select(area => area.Object.Position)];
}
