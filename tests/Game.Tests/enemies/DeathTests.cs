/*
 * Fells enemies on an empty ground and checks what follows: the last blow, getting up again, the
 * flight of a kicked body, and what is left lying. The tests of loot share a path: LetShellsFall
 * switches loot on, then LeftBy makes enemies one by one, kills them, and writes down and clears
 * away what they leave. Its result is a text, so two series can be compared as a whole.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class DeathTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground");
    /// <summary>
    /// The cells where LeftBy found something, gathered over all its calls in one test.
    /// </summary>
    readonly HashSet<Grid> _lootCells = [];

    public void Dispose() => _ground.Dispose();

    [Theory]
    [InlineData(StatusType.None, true)]
    [InlineData(StatusType.Stun, false)]
    public void A_last_blow_comes_only_from_those_who_can_strike(StatusType suffers, bool strikes)
    {
        Player hero = _ground.Put<Player>("warrior", 3, 4);
        Enemy cake = _ground.Put<Enemy>("cup-cake", 4, 4);
        if (suffers != StatusType.None)
            cake.ConditionHandler.AddEffect(suffers, 0, hero, this);
        int health = hero.CurrentHp;
        cake.HealthSystem.TakeDamage(Fighters.Hit(1000));
        // Whoever can strike is dying but not yet dead. Whoever is stunned is dead at once.
        Assert.Equal((strikes, !strikes), (cake.IsDying, cake.IsDie));
        // Nothing stops it any more.
        cake.ConditionHandler.AddEffect(StatusType.Freeze, 0, hero, "ice");
        // Pushed to (6, 4) the enemy would be away from the hero at (3, 4), and its blow could
        // miss.
        cake.MoveSystem.PushMoveTo(_ground[6, 4]);
        _ground.Run(0.5f);
        Assert.Equal((strikes, health), (cake.IsDying, hero.CurrentHp));
        _ground.StepUntil(() => !cake.Object.IsActive, maxSeconds: 2);
        // The hero is hurt once the body is gone, not before, and the cell must be free again.
        Assert.Equal((strikes, false), (hero.CurrentHp < health, _ground[4, 4].HasMainObject()));
    }

    [Fact]
    public void A_last_blow_that_is_cut_short_still_ends_in_death()
    {
        Enemy cake = _ground.Put<Enemy>("cup-cake", 4, 4);
        cake.HealthSystem.TakeDamage(Fighters.Hit(1000));
        // Without the blow nothing else would end the dying, so cutting it short must lead
        // straight to death.
        cake.CancelCurrentAction();
        Assert.True(cake.IsDie);
        _ground.StepUntil(() => !cake.Object.IsActive, maxSeconds: 2);
    }

    /// <summary>The hero stays where he is, since whoever has felled his foe expects no blow from it.</summary>
    [Theory]
    [InlineData("ghoul", false)]
    [InlineData("ghoul", true)]
    [InlineData("port-cat", false)] // It has crouched for its pounce.
    public void Whoever_gets_up_again_must_warn_anew(string name, bool isElite)
    {
        Player hero = _ground.Put<Player>("warrior", 3, 4);
        hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        Enemy foe = _ground.Put<Enemy>(name, 4, 4);
        // Two ways to survive a deadly hit: the elite brings its own, the other enemy gets it from
        // an effect whose chance is 1.
        if (isElite)
            foe.BecomeElite(EliteVariantType.Immortal);
        else
            new KarmaNegativeNormalEnemyImmediateKillResistEffect
            {
                resistChance = 1,
                surviveDurationSeconds = 3,
                hpAfterResist = 1,
            }.Apply(hero);
        int health = hero.CurrentHp;
        _ground.StepUntil(IsMarked, maxSeconds: 3);
        // Half a second of the warning is used up. If it were carried over the fall, the next blow
        // would come too early.
        _ground.Run(0.5f);
        foe.HealthSystem.TakeDamage(Fighters.Hit(1_000_000));
        Assert.Equal((false, false), (foe.IsDie, IsMarked()));
        double fell = _ground.Game.Clock.Time;
        _ground.StepUntil(IsMarked, maxSeconds: 2);
        double warned = _ground.Game.Clock.Time;
        Assert.Equal(health, hero.CurrentHp);
        // The new warning must wait a whole attackDelay after the fall. The 0.01 allows for
        // rounding.
        Assert.InRange(warned - fell, foe.aiMachine.aiStats.attackDelay - 0.01, 2);
        _ground.StepUntil(() => hero.CurrentHp < health, maxSeconds: 2);
        // A full warning again, at least 0.65 s, between the mark and the blow.
        Assert.InRange(_ground.Game.Clock.Time - warned, 0.65, 2);

        bool IsMarked() => _ground.FindAll<DangerArea>().Count > 0;
    }

    [Fact]
    public void A_kicked_body_flies_on_and_hits_whom_it_meets()
    {
        Player hero = _ground.Put<Player>("warrior", 0, 4);
        Enemy kicked = _ground.Put<Enemy>("ghoul", 1, 4),
            met = _ground.PutTarget(4, 4),
            aside = _ground.PutTarget(4, 5);
        // Stands in the path, so the flight from (1, 4) ends one cell before it, at (6, 4).
        _ground.Put(new GridFeature(), 7, 4);
        AttackData kick = new() { damageRate = 1 };
        // The kick has to begin in this event, before the death is carried out, so it is
        // subscribed before the blow.
        EventManager.Instance.OnEnemyPreDeath += enemy => enemy.BeginHectoKickLaunch(hero, kick, 2, Direction.Right);
        kicked.HealthSystem.TakeDamage(Fighters.Hit(1000));
        _ground.Run(0.9f);
        Assert.Equal(new Vector2(6, 4), kicked.Object.Position);
        // The one at (4, 4) is in the row of the flight, the other one row beside it.
        Assert.Equal((true, false), (met.CurrentHp < met.MaxHp, aside.CurrentHp < aside.MaxHp));
        _ground.StepUntil(() => !kicked.Object.IsActive, maxSeconds: 3);
    }

    [Theory]
    [InlineData(true, false)]
    [InlineData(false, false)]
    [InlineData(true, true)]
    public void The_same_enemy_leaves_the_same_things(bool leavesLoot, bool isSummoned)
    {
        if (leavesLoot)
            LetShellsFall();
        Assert.Equal(Fall(), Fall());

        string Fall()
        {
            string left = LeftBy(30, number =>
            {
                Enemy ghoul = _ground.Put<Enemy>("ghoul", 4, 4);
                ghoul.isSummonedEnemy = isSummoned;
                // The key is what stays the same between the two series. The loot must follow from
                // it and not from chance.
                ghoul.SetLootObjectKey($"enemy {number}");
                return ghoul;
            });
            // Two empty texts would be equal too, so this makes sure that something fell when it
            // should.
            Assert.Equal(leavesLoot && !isSummoned, left.Length > 0);
            return left;
        }
    }

    [Fact]
    public void What_a_nameless_enemy_leaves_is_decided_where_it_began()
    {
        LetShellsFall();
        Assert.Equal(Fall(wanders: false), Fall(wanders: true));

        string Fall(bool wanders) => LeftBy(30, number =>
            {
                // Gives 30 enemies 30 different cells: number 0 begins at (1, 1), 8 at (2, 2), 29
                // at (2, 5). Without a key, this is what tells them apart.
                Enemy ghoul = _ground.Put<Enemy>("ghoul", 1 + number % 7, 1 + number / 7);
                if (wanders)
                {
                    // The ghoul hid in a room that was switched off until the hero came.
                    ghoul.Object.IsOn = false;
                    ghoul.Object.IsOn = true;
                    // Far from where it began. If the place of death decided, the two series would
                    // differ.
                    ghoul.TeleportToGrid(_ground[8, 8]);
                }
                return ghoul;
            });
    }

    /// <summary>The hero would leave the floor when he takes what lies there.</summary>
    [Fact]
    public void Nothing_is_left_in_a_way_out()
    {
        LetShellsFall();
        _ground.Put(new Portal(), 4, 4);
        Assert.True(_ground[4, 4].IsDoorway);
        Assert.NotEmpty(LeftBy(30, number =>
            {
                Enemy ghoul = _ground.Put<Enemy>("ghoul", 6, 4);
                ghoul.SetLootObjectKey($"{number}");
                // Moved into the doorway only after it was put on an ordinary cell, so that it
                // dies there.
                ghoul.Object.Position = new(4, 4);
                return ghoul;
            }));
        // All that falls must go to this one neighbour, and none of it into the portal.
        Assert.Equal([_ground[5, 4]], _lootCells);
        Assert.DoesNotContain(_ground[4, 4], FreeCells.Around(_ground[4, 5], 30));
    }

    /// <summary>Some fall only after the hero has: they burn, or had got up once more.</summary>
    [Fact]
    public void Who_falls_behind_the_result_leaves_nothing_that_it_has_not_counted()
    {
        LetShellsFall();
        // The result is on the screen before anyone falls, and loot is switched on, so an empty
        // list is owed to the result.
        TransitionCanvasManager.Instance.Results.Show(new RunResult(IsVictory: false, []), onConfirm: static () => { });
        Assert.Empty(LeftBy(30, _ => _ground.Put<Enemy>("ghoul", 4, 4)));
    }

    /// <summary>Fallen enemies leave shells while their event runs, and it always does.</summary>
    void LetShellsFall()
    {
        _ground.SignIn();
        // Signing in comes first, since the status belongs to a player. The answer is what
        // switches loot on, as the next line checks.
        _ground.Ask(static ct => ShellCollectEventService.Instance.GetStatusAsync(ct, forceRefresh: true));
        Assert.True(Enemy.EnableLootOnEnemyDeath);
    }

    string LeftBy(int count, Func<int, Enemy> make)
    {
        // A test may call this twice, and the second series stays in the same room.
        if (GameManager.Instance.CurrentRoom is null)
            _ground.EnterRoom();
        var found = new List<string>();
        for (int number = 0; number < count; number++)
        {
            Enemy ghoul = make(number);
            // Gives it the data of its kind, which decide what it leaves.
            ghoul.enemyData = ghoul.entry;
            ghoul.HealthSystem.ForceKill();
            // No step lies between the kill and this search: the loot is there at once.
            foreach (ItemEntity item in _ground.FindAll<ItemEntity>())
            {
                found.Add($"{number} {item.thisItemData}");
                Grid cell = GridRepository.Instance.GetGridAt(
                    RoomRngKeyUtility.ToGridPos(new(item.Object.Position, 0))
                );
                Assert.False(cell.IsDoorway);
                _lootCells.Add(cell);
                // Cleared away, or the next enemy would be credited with it as well.
                Pool.Return(item.Object);
            }
            // The next enemy may need the same cell, so the body has to be gone first.
            _ground.StepUntil(() => !ghoul.Object.IsActive, maxSeconds: 3);
        }
        return string.Join("\n", found);
    }
}
