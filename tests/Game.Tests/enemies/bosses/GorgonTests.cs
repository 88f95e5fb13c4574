/*
 * Checks that the gorgon's attacks leave the hero a way out, and when her snakes, poison and
 * digging attack come at all. Most tests place her and an immortal hero on chosen cells and read
 * the red warnings with Red.LiesOn instead of waiting for damage. Some let her AI act; others
 * switch it off and call GenerateAttack, which brings the attack without the action around it, or
 * PerformAttackAction when the action itself matters.
 */
using Engine;
using Xunit;

public sealed class GorgonTests : BossGround
{
    [Theory]
    [InlineData(1, CampaignDifficulty.Normal, false)]
    [InlineData(1, CampaignDifficulty.Hard, true)]
    [InlineData(2, CampaignDifficulty.Normal, true)]
    public void Where_players_first_meet_her_she_has_no_snakes(int stage, CampaignDifficulty difficulty, bool hasSnakes)
    {
        SaveLoadDataManager save = Driver.Find<SaveLoadDataManager>();
        save.InitializeFromLocal();
        // The route and the progress must both name the stage before she is put down, because the
        // test looks at her attacks right after that.
        save.ActiveRun.campaignRoute = new()
        {
            chapterId = CampaignProgressService.Chapter1Id,
            difficulty = difficulty,
            stageIndex = stage,
        };
        save.Progress.currentStageIndex = stage;
        var gorgon = Put<EnemyGorgon>("gorgon", 4, 6);
        // An attack that she has not been given has no instance, so null stands for no snakes.
        Assert.Equal(hasSnakes, gorgon.AttackSystem.GetAttackInstance(gorgon.skill2Attack) is not null);
    }

    /// <summary>The poison leaves every second cell, and none of their neighbours.</summary>
    [Fact]
    public void She_strikes_nobody_who_can_not_leave_because_of_her_poison()
    {
        var gorgon = Put<EnemyGorgon>("gorgon", 4, 5);
        // As where players first meet her.
        gorgon.AttackSystem.UnRegisterAttack(AttackType.Action, gorgon.skill2Attack);
        Grid cell = Driver.PutImmortalHero(4, 3).ThisGrid;
        int poisons = 0;
        bool wasPoison = false;
        // Her AI is left on, so her attacks follow each other in whatever order she picks during
        // these 7200 steps.
        for (int step = 0; step < 60 * 120; step++)
        {
            Driver.Step();
            // Three neighbours of the hero's cell (4, 3) that are red at once are taken for the
            // poison.
            bool isPoison = Red.LiesOn(Driver[4, 2]) && Red.LiesOn(Driver[3, 3]) && Red.LiesOn(Driver[5, 3]);
            // Counts only the step at which the poison appears, not each step for which it lies
            // there.
            poisons += isPoison && !wasPoison ? 1 : 0;
            wasPoison = isPoison;
            Assert.False(isPoison && Red.LiesOn(cell));
        }
        // With fewer than three poisons the loop would have proved little.
        Assert.True(poisons > 2, $"{poisons}");
    }

    /// <summary>It would come a moment after she has begun.</summary>
    [Theory]
    [InlineData("gorgon-bite")]
    [InlineData("Attack_Gorgon_Skill")]
    public void Her_poison_waits_until_the_red_of_her_other_attacks_has_gone(string name)
    {
        var gorgon = Put<EnemyGorgon>("gorgon", 4, 4);
        Player hero = Driver.PutImmortalHero(4, 3);
        AttackData poison = gorgon.AttackSystem.initTimeBasedAttacks[0],
            attack = Driver.Content.Get<AttackData>(name);
        foreach (AttackData ready in new[] { poison, attack })
            gorgon.AttackSystem.GetAttackInstance(ready)!.LastAttackTime = -100; // She has had both from the start.
        // The poison becomes ready a moment after the other attack has begun, which is when the
        // two could overlap.
        gorgon.AttackSystem.KeepWaiting(poison, 0.1f);
        gorgon.aiMachine.SetWaitTimer(9);
        gorgon.LookAtCharacter(hero);
        Assert.True(gorgon.PerformAttackAction(attack));
        // The hero's own cell turns red first, from the attack under test. When the poison then
        // reddens the cells around him, his own must be clear again.
        Driver.StepUntil(() => Red.LiesOn(hero.ThisGrid), maxSeconds: 1);
        Driver.StepUntil(() => Red.LiesOn(Driver[4, 2]) && Red.LiesOn(Driver[3, 3]), maxSeconds: 4);
        Assert.False(Red.LiesOn(hero.ThisGrid));
    }

    /// <summary>Wide as she is, no way leads her to a cell beside him.</summary>
    [Fact]
    public void She_comes_near_enough_to_bite_whoever_stands_at_a_wall()
    {
        var gorgon = Put<EnemyGorgon>("gorgon", 5, 4);
        Grid cell = Driver.PutImmortalHero(0, 4).ThisGrid;
        AttackData bite = gorgon.attacks.Single(attack => attack.Name == "gorgon-bite");
        // This wait is the whole test: within 20 seconds her AI must bring her to a cell from
        // which the bite's range covers the hero's.
        Driver.StepUntil(() => AttackRange.Reaches(bite.attackRanges, gorgon.ThisGrid, cell), 20);
    }

    [Fact]
    public void After_her_death_her_snakes_are_not_announced()
    {
        var gorgon = Put<EnemyGorgon>("gorgon", 4, 6);
        Driver.PutImmortalHero(4, 1);
        gorgon.aiMachine.OnDisableAI();
        Driver.Run(11);
        List<string?> heard = Driver.Listen();
        Assert.True(gorgon.PerformAttackAction(gorgon.skill2Attack));
        // She has begun the skill but has not yet announced the snakes. The three seconds after
        // her death give a late announcement time to show up.
        Driver.Run(0.3f);
        gorgon.HealthSystem.ForceKill();
        Driver.Run(3);
        Assert.DoesNotContain("gorgon/snakeEyeReady", heard);
    }

    /// <summary>Each snake comes too soon for a second step.</summary>
    [Fact]
    public void At_a_wall_below_her_one_step_leads_out_of_the_way_of_each_snake()
    {
        var gorgon = Put<EnemyGorgon>("gorgon", 4, 1);
        gorgon.aiMachine.OnDisableAI();
        Driver.PutImmortalHero(4, 0);
        int snakes = 0;
        gorgon.AttackSystem.GenerateAttack(gorgon.skill2Attack, gorgon);
        for (int step = 0; step < 3 * 120; step++)
        {
            Driver.Step();
            snakes += Red.LiesOn(Driver[4, 0]) ? 1 : 0;
            // The cells to his left and right must not turn red at any step, so one step to either
            // side is enough.
            Assert.False(Red.LiesOn(Driver[3, 0]) || Red.LiesOn(Driver[5, 0]));
        }
        Assert.True(snakes > 0);
    }

    /// <summary>From under her only a way of four steps leads out of that corner.</summary>
    [Theory]
    [InlineData(1, false)]
    [InlineData(4, true)]
    public void Nothing_digs_itself_out_below_whoever_she_has_in_a_corner(int x, bool comes)
    {
        var gorgon = Put<EnemyGorgon>("gorgon", x, 1);
        gorgon.aiMachine.OnDisableAI();
        Driver.PutImmortalHero(x - 1, 0);
        // With x = 1 the hero stands in the corner (0, 0) and no red may appear. With x = 4 he
        // stands at (3, 0), and the same attack marks his cell at once.
        gorgon.AttackSystem.GenerateAttack(Driver.Content.Get<AttackData>("Attack_Gorgon_Skill"), gorgon);
        Assert.Equal(comes, Red.LiesOn(Driver[x - 1, 0]));
    }

    [Fact]
    public void Her_skills_spare_whoever_has_no_way_out_at_all()
    {
        var gorgon = Put<EnemyGorgon>("gorgon", 1, 1);
        gorgon.aiMachine.OnDisableAI();
        Driver.PutImmortalHero(0, 0);
        // Closes the bottom row beside him, while she stands over the corner from above.
        Driver.Put<GridFeature>("obstacle", 1, 0);
        foreach (string skill in new[] { "Attack_Gorgon_Skill", "Attack_Gorgon_Skill2" })
        {
            gorgon.AttackSystem.GenerateAttack(Driver.Content.Get<AttackData>(skill), gorgon);
            Assert.False(Red.LiesOn(Driver[0, 0]), skill);
        }
    }

    /// <summary>It rises at his feet and runs to the right, and only his skill still holds him there.</summary>
    [Theory]
    [InlineData(Key.A, false)]
    [InlineData(Key.D, true)]
    public void What_digs_itself_out_misses_whoever_flees_behind_it(Key key, bool isHit)
    {
        var gorgon = Put<EnemyGorgon>("gorgon", 4, 6);
        gorgon.aiMachine.OnDisableAI();
        Player hero = Driver.Put<Player>("warrior", 4, 2);
        hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        int health = hero.CurrentHp;
        gorgon.AttackSystem.GenerateAttack(Driver.Content.Get<AttackData>("Attack_Gorgon_Skill"), gorgon);
        Driver.Run(0.5f);
        // His own action holds him for 0.6 seconds, so the key is pressed while he cannot step
        // yet. Whether he is hit depends on the side to which he then leaves.
        hero.BeginAction(CharacterState.Attacking, 0.6f);
        Driver.Press(key, 0.09f);
        Driver.Run(1);
        Assert.Equal(isHit, hero.CurrentHp < health);
    }

    [Fact]
    public void Her_digging_attack_ends_at_a_pillar_and_so_does_its_warning()
    {
        var gorgon = Put<EnemyGorgon>("gorgon", 4, 6);
        gorgon.aiMachine.OnDisableAI();
        Driver.PutImmortalHero(1, 1);
        Driver.Put<GridFeature>("obstacle", 4, 1);
        ModuleExecutor? digger = null;
        gorgon.AttackSystem.OnModuleSpawned += (_, sent) => digger = sent;
        gorgon.AttackSystem.GenerateAttack(Driver.Content.Get<AttackData>("Attack_Gorgon_Skill"), gorgon);
        // The warning starts at the hero's column 1 and stops before the obstacle in column 4.
        Assert.Equal([1, 2, 3], Enumerable.Range(0, 8).Where(x => Red.LiesOn(Driver[x, 1])));
        Driver.StepUntil(() => digger is { IsActive: false }, 1.6f);
        // The digger itself must end between the last red cell and the pillar.
        Assert.InRange(digger!.Object.Position.X, 3, 4);
    }
}
