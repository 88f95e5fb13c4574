/*
 * Tests of how an enemy starts, changes and ends a life: the check of its content, its strength
 * under spawn and karma multipliers, its death, its reuse by the pool, its walk and the memory it
 * costs. Most tests start a GameDriver, put enemies on cells and step the game by hand, so time
 * passes only where a test lets it. An enemy needs a successful Initialize on a cell before its
 * values mean anything. The pool, the events and the karma multipliers are shared by the enemies
 * of a test, so the order of setting, refreshing and clearing them matters.
 */
using Engine;
using Xunit;

public sealed class EnemyTests
{
    /// <summary>It would strike from wherever it stands, and nobody would know why.</summary>
    [Theory]
    [InlineData("think", false)]
    [InlineData("watch", true)]
    public void Its_mind_must_know_how_its_attacks_move(string mind, bool isWrong)
    {
        // The content is written to a folder that lives only as long as the test, and Read
        // collects mistakes in the content instead of throwing. Both cases share the same files
        // and differ only in the state in which the mind starts.
        using var folder = new PlantedContent(typeof(Enemy).Assembly);
        Content content = folder
            .With("attacks/blink.json", """{ "damageRate": 1, "movementType": "TeleportThenAttack" }""")
            .With("enemies/rhythms/steady.json", "{}")
            .With(
                "enemies/minds/both.json",
                """
                { "think": { "transitions": [{ "trueState": "look" }] },
                  "look": { "transitions": [{ "trueState": "think", "decisions": [{ "decision":
                    { "kind": "CheckMovementTypeDecision", "requiredType": "TeleportThenAttack" } }] }] },
                  "watch": {} }
                """
            )
            .With(
                "enemies/ghost.xml",
                $"""
                <Object name="Ghost">
                  <StateMachine initialState="{mind}" aiStats="steady"/>
                  <Enemy attacks="blink"><data/></Enemy>
                </Object>
                """
            )
            .Read(new TemplateFormat());
        // From "think" the mind gets to "look", whose decision asks for TeleportThenAttack, so
        // nothing is reported. "watch" leads nowhere, and a decision in the same file that it
        // can't reach doesn't count. The 3 is the line of the Enemy element in the planted XML.
        // Only the text before the first comma is compared, so the rest of the message may change
        // freely.
        Assert.Equal(
            isWrong ? ["enemies/ghost.xml:3: blink: its movementType is TeleportThenAttack"] : [],
            content
                .Mistakes.Select(static mistake => $"{mistake}".Split(',')[0])
                .Where(static one => one.Contains("blink"))
        );
    }

    /// <summary>
    /// The plain enemy has 100 health and 100 attack. So 1.5 gives 150 and 2 gives 200, while zero,
    /// a negative number, NaN and infinity each count as 1.
    /// </summary>
    [Theory]
    [InlineData(1.5f, 2, 150, 200)]
    [InlineData(0, float.NaN, 100, 100)]
    [InlineData(-1, float.PositiveInfinity, 100, 100)]
    public void A_spawner_can_make_an_enemy_stronger_for_one_life(
        float healthMultiplier,
        float attackMultiplier,
        int health,
        int attack
    )
    {
        using var ground = GameDriver.Start("ground").LayFloor(5, 5);
        Enemy enemy = ground.PutEnemy(1, 1);
        // The enemy already stands on 1, 1. Starting it on 2, 2 must also free the old cell, which
        // is checked two lines below.
        Assert.True(enemy.InitializeWithSpawnMultipliers(ground[2, 2], healthMultiplier, attackMultiplier));
        Assert.Equal((health, attack), (enemy.CurrentHp, enemy.IntAttackDamage));
        Assert.Equal((enemy, null), (ground[2, 2].GridEntity, ground[1, 1].GridEntity));
        // A plain Initialize has to forget the multipliers, or a body from the pool would stay
        // strong in its next life.
        Assert.True(enemy.Initialize(ground[1, 1]));
        Assert.Equal((100, 100), (enemy.CurrentHp, enemy.IntAttackDamage));
    }

    [Fact]
    public void When_karma_changes_the_maximum_health_a_wounded_enemy_keeps_its_share()
    {
        using var ground = GameDriver.Start("ground").LayFloor(5, 5);
        // The multipliers are set before the enemies are put down, so these start scaled: 100
        // health becomes 200 and 100 attack becomes 150.
        KarmaManager karma = ground.Manager<KarmaManager>();
        (karma.EnemyHealthMultiplier, karma.EnemyAttackMultiplier) = (2, 1.5f);
        Enemy enemy = ground.PutEnemy(1, 1),
            spine = ground.PutEnemy(2, 2, enemy: new Spine { data = Fighters.Body() });
        // 200 - 50 = 150, and this share of 0.75 must survive the changes below.
        enemy.HealthSystem.TakeDamage(Fighters.Hit(50)); // Three quarters of its health are left.
        Assert.Equal((150, 200, 150), (enemy.CurrentHp, (int)enemy.MaxHp, enemy.IntAttackDamage));

        Change(health: 1.25f, attack: 1, attackSpeed: 1.5f, moveSpeed: 2);
        // 0.75 * 125 = 93.75, which becomes 94.
        const int ThreeQuartersOf125 = 94;
        Assert.Equal(
            (ThreeQuartersOf125, 125, 100, 2),
            (enemy.CurrentHp, (int)enemy.MaxHp, enemy.IntAttackDamage, enemy.MoveSpeed)
        );
        // The multiplier fell from 2 to 1.25, yet the maximum of a Spine doesn't follow.
        Assert.Equal((200, 200), (spine.CurrentHp, (int)spine.MaxHp));
        // 100 * 0.005 is only half a point, but a living enemy keeps at least 1 health and a
        // maximum of at least 1.
        Change(health: 0.005f, attack: 1, attackSpeed: 1, moveSpeed: 1);
        Assert.Equal((1, 1), (enemy.CurrentHp, (int)enemy.MaxHp));
        // The share must come from before the rounding. Taken from 1 of 1 it would be whole and
        // give 200 instead of 150. The speed is 1 again, so multipliers replace each other and
        // don't pile up.
        Change(health: 2, attack: 1, attackSpeed: 1, moveSpeed: 1);
        Assert.Equal((150, 200, 1), (enemy.CurrentHp, (int)enemy.MaxHp, enemy.MoveSpeed));

        // Writes the whole set first and refreshes both enemies afterwards, so that one refresh
        // sees all four new values.
        void Change(float health, float attack, float attackSpeed, float moveSpeed)
        {
            karma.EnemyHealthMultiplier = health;
            karma.EnemyAttackMultiplier = attack;
            karma.EnemyAttackSpeedMultiplier = attackSpeed;
            karma.EnemyMoveSpeedMultiplier = moveSpeed;
            enemy.RefreshKarmaScaling();
            spine.RefreshKarmaScaling();
        }
    }

    [Fact]
    public void Nothing_of_its_last_life_is_left_in_the_next()
    {
        using var ground = GameDriver.Start("ground").LayFloor(5, 5);
        using var folder = new PlantedContent(typeof(Enemy).Assembly);
        Template foe = folder
            .With("a/foe.xml", $"""<Object><Enemy><data maxHp="50"/></Enemy>{Bodies.PartsOfFoe}</Object>""")
            .Read(new TemplateFormat())
            .Get<Template>("foe");
        Enemy enemy = Pool.Get(foe, default).Get<Enemy>();
        Assert.True(enemy.Initialize(ground[1, 1]));
        // The charm lasts 9 s, but only 1.6 s pass until the last checks. If it is gone by then,
        // the new life has removed it and it hasn't simply run out.
        enemy.ConditionHandler.AddEffect(
            new()
            {
                behaviorType = EffectBehaviorType.ActiveAbility,
                statusTypeToApply = StatusType.Charm,
                duration = 9,
            },
            enemy,
            this,
            0
        );
        (enemy.isSummonedEnemy, enemy.CountTowardsClear) = (true, false);
        // Leaves a trace in the attempt counter, which must be 0 in the next life.
        enemy.PerformAttackAction(new AttackData { damageRate = 1 });
        Assert.Equal(1, enemy.AttackAttemptCount);
        enemy.HealthSystem.ForceKill();
        // Gives the dead body time to get back into the pool. Assert.Same below proves that the
        // second life really uses the same object, without which the rest would show nothing.
        ground.Run(0.5f);
        Assert.False(enemy.aiMachine.CanProcessAIFrame());
        Assert.Same(enemy, Pool.Get(foe, default).Get<Enemy>());
        Assert.True(enemy.Initialize(ground[1, 1]));
        ground.Run(1.1f);
        // The faction is kept in two places, for health and for attacks, and both must be back at
        // Enemy after the charm.
        Assert.Equal(
            (true, false, 50, Faction.Enemy, Faction.Enemy),
            (
                enemy.aiMachine.CanProcessAIFrame(),
                enemy.ConditionHandler.HasAnyStatus(),
                enemy.CurrentHp,
                enemy.HealthSystem.Faction,
                enemy.AttackSystem.Faction
            )
        );
        Assert.Equal(
            (false, true, 0, null),
            (enemy.isSummonedEnemy, enemy.CountTowardsClear, enemy.AttackAttemptCount, enemy.DieGrid)
        );
    }

    [Fact]
    public void Every_enemy_can_be_killed_and_comes_back_whole()
    {
        using GameDriver driver = GameDriver.Start();
        EventManager events = EventManager.Instance;
        Grid cell = driver[3, 3];
        // Counts the kinds that were tried, so that an empty catalog can't pass unnoticed.
        int foes = 0;
        foreach (
            Template template in driver.Content.All<Template>().Where(template => template.Get<Enemy>() is not null)
        )
        {
            var told = new List<string>();
            // Others may have left more bodies of this kind, and they would come first.
            driver.Game.Pool.Clear();
            SceneObject? body = null;
            // The two events are assigned anew for each kind, so they write into its own list.
            // Before death the enemy still stands on its cell; once it has died it no longer does.
            events.OnEnemyPreDeath = enemy => told.Add($"falls on {enemy.ThisGrid == cell}");
            events.OnEnemyDied = enemy => told.Add($"died on {enemy.ThisGrid == cell}");
            for (int life = 0; life < 2; life++)
            {
                SceneObject thing = Pool.Get(template, default);
                // In the first life there is nothing to compare. In the second the pool must hand
                // out the same body.
                Assert.True(body is null || body == thing, template.Name);
                body = thing;
                Enemy enemy = thing.Get<Enemy>();
                Assert.True(enemy.Initialize(cell));
                Assert.Equal(
                    (enemy.HealthSystem.MaxHp, false, true),
                    (enemy.CurrentHp, enemy.IsDie, enemy.Collider.IsActive)
                );
                driver.Fell(enemy);
                // The blow leaves an enemy in exactly one of two states: dying, when it still
                // holds its cell, or dead, when the cell is free already.
                enemy.HealthSystem.TakeDamage(Fighters.Hit(100_000));
                // Some enemies strike once more before they fall.
                Assert.NotEqual(enemy.IsDying, enemy.IsDie);
                Assert.Equal(enemy.IsDying, cell.HasMainObject());
                driver.StepUntil(() => !thing.IsActive, maxSeconds: 5);
                driver.PutAwayEnemies();
                // Nothing may be outstanding before the next life, or the pool would have to make
                // another body.
                driver.StepUntil(() => driver.Game.Pool.Outstanding == 0, maxSeconds: 5);
            }
            Assert.Equal(["falls on True", "died on False", "falls on True", "died on False"], told);
            foes++;
        }
        Assert.True(foes >= 4, $"only {foes}");
    }

    [Fact]
    public void A_walking_enemy_does_not_stand_still_between_two_steps()
    {
        using var ground = GameDriver.Start("ground");
        ground.Put<Player>("warrior", 0, 4);
        Enemy ghoul = ground.Put<Enemy>("ghoul", 6, 4);
        ground.StepUntil(() => ghoul.Animator.State.name == "Move", maxSeconds: 4);
        // Counts each change from walking to anything else. Move, Idle, Idle, Move is one rest,
        // however long it lasts.
        int rests = 0;
        // It watches from column 6 to column 4, which covers the seam between two steps and ends
        // well before the ghoul reaches the hero in column 0.
        for (bool wasWalking = true; ghoul.ThisGrid.x > 4; ground.Step())
        {
            bool isWalking = ghoul.Animator.State.name == "Move";
            if (wasWalking && !isWalking)
                rests++;
            wasWalking = isWalking;
        }
        Assert.Equal(0, rests);
    }

    [Fact]
    public void A_calm_room_of_enemies_allocates_nothing_and_a_wild_fight_little()
    {
        using var ground = GameDriver.Start("ground");
        Template[] kinds =
        [
            .. ground
                .Content.All<Template>()
                .Where(template => template.Get<Enemy>() is { } kind && kind.data.gridSize == new Vector2Int(1, 1)),
        ];
        // The kinds take turns, and the crowd fills rows of nine: number 39 stands on 3, 4. Larger
        // kinds were left out because each enemy has a single cell here.
        var crowd = new Enemy[40];
        for (int i = 0; i < crowd.Length; i++)
        {
            crowd[i] = Pool.Get(kinds[i % kinds.Length], default).Get<Enemy>();
            Assert.True(crowd[i].Initialize(ground[i % 9, i / 9]));
            // Leaves room for the 20 hits of 1 that each of them takes in Fight.
            crowd[i].AttributeSystem.SetBaseStat(StatType.Hp, 100_000);
            crowd[i].AttributeSystem.ForceRecalculate();
        }
        // In this phase enemies wait for the hero's first move.
        GameManager.Instance.SetRoomPhase(GameManager.RoomPhase.Entry);
        // These two seconds aren't measured, so that what is made only once at the start doesn't
        // count.
        ground.Run(2);
        Assert.Equal(0, Garbage.Of(() => ground.Run(2)));

        const int Pictures = 60,
            MostBytes = 4096;
        // The lower bound matters too: a fight that seems to allocate nothing would mean that the
        // measure is broken.
        Assert.InRange(Garbage.Of(Fight) / Pictures, 1, MostBytes);

        // Everybody is hit 20 times a second, which is seen and heard.
        void Fight()
        {
            // Two steps make one picture. With a hit on every sixth of the 120 steps, each enemy
            // is hit 20 times.
            for (int step = 0; step < Pictures * 2; step++)
            {
                if (step % 6 == 0)
                    foreach (Enemy enemy in crowd)
                        enemy.HealthSystem.TakeDamage(Fighters.Hit(1));
                ground.Step();
            }
        }
    }

    /// <summary>
    /// Opts out of the karma scaling of the maximum health, as the karma test needs one enemy that
    /// does.
    /// </summary>
    sealed class Spine : Enemy
    {
        protected override bool UseKarmaMaxHpScaling => false;
    }
}
