/*
 * Checks the hero "shinobi": the steel of every third blow, the three shurikens of a charge, the
 * shadow marks that call a great shuriken, and the first death that he survives. Begin fixes
 * chance at 0.9, and Mark lowers it to 0.1 for one release to make sure of a mark. MarksOn counts
 * the marks on the whole ground, so the tests on their removal also notice one that has lost its
 * foe or its hero.
 */
using Engine;
using Xunit;

public sealed class PlayerShinobiTests
{
    [Fact]
    public void Every_third_blow_throws_steel_once_however_many_it_hits()
    {
        using GameDriver ground = Begin(out PlayerShinobi hero);
        Enemy near = ground.PutTarget(1),
            behind = ground.PutTarget(2);
        // A plain blow reaches only the near foe, so a loss behind it tells of thrown steel. Six
        // blows give two throws, at the third and the sixth.
        Assert.Equal(
            [false, false, true, false, false, true],
            Enumerable.Range(0, 6).Select(_ => behind.LossDuring(() => Blow(ground, hero)) > 0)
        );
        Assert.True(near.CurrentHp < behind.CurrentHp);
        // So it is in the next stage of a run.
        ground.BeginAnew(hero, level: 0, goesOn: true);
        // Any three blows in a row hold one throw, so the sum is above zero whatever count the new
        // stage begins with.
        Assert.True(Enumerable.Range(0, 3).Sum(_ => behind.LossDuring(() => Blow(ground, hero))) > 0);
    }

    [Fact]
    public void A_charge_throws_three_shurikens_in_one_direction_and_each_has_its_bonuses()
    {
        using GameDriver ground = Begin(out PlayerShinobi hero);
        // A bonus of 1 for the one stage doubles the damage, hence the factor 2 below. All three
        // shurikens must have it, not just the first.
        hero.AttributeSystem.Tune(this, tuning => tuning.ChargeStageDamageBonusPerStage = 1);
        Enemy right = ground.PutTarget(4),
            above = ground.PutTarget(0, 2);
        var hits = new List<int>();
        right.HealthSystem.OnDamaged += hit => hits.Add(hit.DamageAmount);
        ground.Release(hero, seconds: 0.25f);
        // He turns while the throw is under way. The later shurikens must keep the first
        // direction, so the foe on the right takes three hits and the one above none.
        hero.Direction = Direction.Up;
        ground.Run(0.6f);
        int each = 2 * (int)MathF.Round(hero.AttackDamage * hero.chargeAttack.damageRate);
        Assert.Equal([each, each, each], hits);
        Assert.Equal(Heroes.TargetHealth, above.CurrentHp);
    }

    /// <summary>
    /// From the first breakthrough on its hit is always critical. At last it comes back, and hits again with half of
    /// its strength.
    /// </summary>
    [Theory]
    [InlineData(0, 1)]
    [InlineData(1, 1.8f)]
    [InlineData(5, 1.8f + 1.8f / 2)]
    public void A_shadow_mark_calls_a_great_shuriken_after_a_while(int level, float hits)
    {
        using GameDriver ground = Begin(out PlayerShinobi hero, level);
        Enemy foe = ground.PutTarget(3);
        Mark(ground, hero);
        // Measured only after Mark has returned, so the hits that set the mark are left out and
        // the great shuriken alone counts.
        int lost = foe.LossDuring(() =>
        {
            ground.Run(1.2f);
            Assert.Equal(1, MarksOn(ground));
            ground.Run(2);
        });
        Assert.Equal(0, MarksOn(ground));
        // A critical hit does 1.8 times the damage. At level 5 the way back adds half of that: 1.8
        // + 0.9 = 2.7.
        Assert.Equal(hits * hero.AttackDamage * hero.shadowFinisherAttack.damageRate, lost, 2f);
    }

    [Fact]
    public void Ten_hits_of_his_skill_scatter_marks_around_him()
    {
        using GameDriver ground = Begin(out PlayerShinobi hero, level: 3);
        Enemy foe = ground.PutTarget(1);
        int most = 0;
        // Looks at every step and keeps the highest count, since marks come and go between the
        // checks.
        ground.Game.StepBegins += () => most = Math.Max(most, MarksOn(ground));
        // Three charges of three shurikens make nine hits, one short of the ten. The fourth charge
        // brings the tenth, and then at least ten marks must be there at once.
        for (int charge = 0; charge < 3; charge++)
            ground.Release(hero, seconds: 0.8f);
        Assert.InRange(most, 0, 1);
        ground.Release(hero, seconds: 0.8f);
        Assert.InRange(most, 10, 11);
        ground.Run(6);
        Assert.Equal(0, MarksOn(ground));
        Assert.True(foe.CurrentHp < Heroes.TargetHealth);
    }

    [Fact]
    public void His_first_death_in_a_run_does_not_count()
    {
        using GameDriver ground = Begin(out PlayerShinobi hero);
        var deadly = new DamageInfo { DamageAmount = 9999 };
        hero.HealthSystem.TakeDamage(deadly);
        Assert.Equal((false, 1), (hero.IsDie, hero.CurrentHp));
        // While he gets up he must not obey: the key leaves him in column 0, and the same key
        // moves him to column 1 later.
        ground.Press(Key.D, 0.05f);
        ground.Run(0.3f);
        Assert.Equal(0, hero.ThisGrid.x);
        // A second deadly hit during this time must take nothing. He ends with a fifth of his full
        // health, rounded up: 101 would give 21.
        hero.HealthSystem.TakeDamage(deadly);
        ground.Run(1.5f);
        Assert.Equal((int)MathF.Ceiling(hero.MaxHp * 0.2f), hero.CurrentHp);
        ground.Press(Key.D, 0.05f);
        ground.Run(0.5f);
        Assert.Equal(1, hero.ThisGrid.x);
        ground.Run(3);
        // The rescue has been used up in this run, so the same damage now kills him.
        hero.HealthSystem.TakeDamage(deadly);
        Assert.Equal(0, hero.CurrentHp);
    }

    /// <summary>He has 1 health while he gets up, and a run that is continued later must not begin with that.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Closing_the_game_while_he_gets_up_takes_no_health(bool isQuit)
    {
        using GameDriver ground = Begin(out PlayerShinobi hero);
        // Marks a run as open, so that there is one to continue after the closing.
        SaveLoadDataManager.Instance.ActiveRun.runInProgress = true;
        hero.HealthSystem.TakeDamage(new DamageInfo { DamageAmount = 9999 });
        Assert.Equal(1, hero.CurrentHp);
        // Without this it was a power cut.
        if (isQuit)
            RunKeeper.CopyVitals(hero);
        // Stands for continuing the saved run. By either way he must come back with the fifth that
        // getting up would have given him, not with the 1 he had.
        ground.BeginAnew(hero, level: 0);
        Assert.Equal((int)MathF.Ceiling(hero.MaxHp * 0.2f), hero.CurrentHp);
    }

    [Theory]
    [InlineData(End.Death)]
    [InlineData(End.SwitchedOff)]
    public void No_mark_outlasts_him(End end)
    {
        using GameDriver ground = Begin(out PlayerShinobi hero);
        ground.PutTarget(3);
        Mark(ground, hero);
        hero.Finish(end);
        HasNoMark(ground);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void No_mark_outlasts_its_foe_or_goes_into_the_next_room(bool hasFallen)
    {
        using GameDriver ground = Begin(out PlayerShinobi hero);
        Enemy foe = ground.PutTarget(3);
        Mark(ground, hero);
        if (hasFallen)
            foe.HealthSystem.ForceKill();
        else
            ground.EnterRoom();
        HasNoMark(ground);
    }

    static GameDriver Begin(out PlayerShinobi hero, int level = 0)
    {
        GameDriver ground = GameDriver.Start("ground").LayFloor(8, 3);
        hero = ground.PutHero<PlayerShinobi>("shinobi", level);
        ground.Game.Add<IChance>(new FixedChance(0.9));
        return ground;
    }

    static void HasNoMark(GameDriver ground)
    {
        // Gives the removal time to take effect, yet is far shorter than the 1.2 seconds that a
        // mark is known to last. One that ends by itself cannot pass for one that was cleared
        // away.
        ground.Run(0.1f);
        Assert.Equal(0, MarksOn(ground));
    }

    static int MarksOn(GameDriver ground) => ground.FindAll<ShinobiShadowMarkController>().Count;

    static void Blow(GameDriver ground, Player hero)
    {
        ground.Strike(hero);
        // The thrown steel needs this time to arrive; without it a loss would fall into the next
        // blow's measurement.
        ground.Run(0.3f);
    }

    /// <summary>Each shuriken marks anew, and those that fly to the marks before leave the last one alone.</summary>
    static void Mark(GameDriver ground, PlayerShinobi hero)
    {
        ground.Game.Add<IChance>(new FixedChance(0.1));
        ground.Release(hero, seconds: 1.6f);
        // Set back so that later hits leave no further marks.
        ground.Game.Add<IChance>(new FixedChance(0.9));
        // The callers rely on exactly one mark, so a failure here shows that the setting up went
        // wrong and not what they test.
        Assert.Equal(1, MarksOn(ground));
    }
}
