/*
 * Tries blessings that answer a blow, a fall, a step or a condition, with their real records in a
 * running game. The constructor fixes chance and listens to the hero's attack system, so that
 * carriers sent out gather in _sent and hits in _hits. A test puts foes on cells with Foe, adds
 * blessings with Give, lands blows with Strike, lets time run and counts the hits of the attack in
 * question. Give must come before the blow that is to be answered, and many answers need
 * Driver.Run before they arrive.
 */
using Engine;
using Xunit;

/// <summary>Blessings that answer a blow where it lands.</summary>
public sealed class BlowBlessingTests : IDisposable
{
    /// <summary>
    /// Blessings tell these two apart: one is a normal hit, the other carries the tag for wide
    /// attacks. Both have a damage rate of 0, so the life that foes lose comes from the blessings.
    /// </summary>
    static readonly AttackData _normal = new() { damageRate = 0, isNormalAttack = true }, _wide = new() { damageRate = 0, synergyTags = AttackSynergyTag.Area };

    readonly BoardGame _game = new();
    readonly List<ModuleExecutor> _sent = [];
    readonly List<DamageInfo> _hits = [];

    public BlowBlessingTests()
    {
        // Whatever may happen does, critical hits too.
        Driver.Game.Add<IChance>(new FixedChance(0));
        Attacks.OnModuleSpawned += (_, flight) => _sent.Add(flight);
        Attacks.onAttackHit += (_, hit) => _hits.Add(hit);
    }

    GameDriver Driver => _game.Driver;
    Player Hero => _game.Hero;
    AttackSystem Attacks => Hero.AttackSystem!; // Every hero has it.

    public void Dispose() => _game.Dispose();

    [Fact]
    public void All_of_them_together_come_to_rest()
    {
        // This takes the place of the fixed chance from the constructor, with which everything
        // would happen each time. The seed keeps the run repeatable.
        Driver.Game.Add<IChance>(new SeededChance(1));
        // Three rows of eight: foe 10, for example, stands at (2, 3).
        Enemy[] crowd = [.. Enumerable.Range(0, 24).Select(i => Foe(i % 8, i / 8 * 3))];
        // With so much life the crowd stays whole, so there are enough foes for answers to spread
        // to.
        foreach (Enemy foe in crowd) foe.AttributeSystem!.SetBaseStat(StatType.Hp, 1_000_000); // Every enemy has it.
        GiveAll();
        for (int i = 0; i < 20; i++)
        {
            Attacks.GenerateAttack(Hero.chargeAttack, Hero);
            Strike(crowd[i]);
            Driver.Run(0.1f);
        }
        // Makes sure that the blessings were busy. Otherwise the silence checked below would prove
        // nothing.
        Assert.True(_hits.Count > 500);
        // An illness wanders through the crowd for a while.
        Driver.Run(30);
        _hits.Clear();
        // A full second without any hit shows that the answers don't keep setting each other off.
        Driver.Run(1);
        Assert.Empty(_hits);
    }

    [Theory]
    [InlineData("foes")]
    [InlineData("hero")]
    [InlineData("blessings")]
    public void Whatever_vanishes_in_whatever_step_takes_it_all_along(string gone)
    {
        var chance = new SeededChance(1);
        Driver.Game.Add<IChance>(chance);
        for (int round = 0; round < 12; round++)
        {
            // Both are noted before foes and blessings arrive, and the end of the round has to
            // come back to them.
            int before = Driver.Game.Pool.Outstanding;
            (string, float)[] usual = Traces.Of(Hero);
            Enemy[] foes = [Foe(5, 4), Foe(6, 5), Foe(5, 3)];
            GiveAll();
            for (int i = chance.Next(1, 30); i > 0; i--)
            {
                if (i % 3 == 0) Attacks.GenerateAttack(Hero.chargeAttack, Hero);
                // A foe may have fallen in an earlier step, and the fallen aren't struck.
                if (foes[i % 3] is { IsDie: false } foe) Strike(foe);
                // Uneven waits in steps of 1/120 second make the end come at different moments of
                // the attacks under way.
                Driver.Run(chance.Next(1, 12) / 120f);
            }
            if (gone == "foes") PutAway();
            else if (gone == "hero") Hero.Object.IsOn = false;
            else _game.Owned.ClearAllArtifacts(clearDictionary: true);
            // One step has to be enough for marks and phantoms to go.
            Driver.Step();
            // Phantoms belong to the hero and may outlive the foes, so in that case zero is
            // compared with zero.
            Assert.Equal((0, 0), (Marks, gone == "foes" ? 0 : Phantoms.Count()));
            // From here on the round is tidied up in the same way whatever had vanished, so that
            // the next one starts alike.
            Hero.Object.IsOn = true;
            _game.Owned.ClearAllArtifacts(clearDictionary: true);
            PutAway();
            // Flights still under way need time to return to the pool. If one never does, the
            // count stays too high and the test fails.
            Driver.StepUntil(() => Driver.Game.Pool.Outstanding == before, 9);
            Assert.Equal(usual, Traces.Of(Hero));

            void PutAway()
            {
                // In the case of the foes this runs twice in a round, so those already returned or
                // fallen are passed over.
                foreach (Enemy foe in foes)
                    if (foe is { Object.IsActive: true, IsDie: false }) Pool.Return(foe.Object);
            }
        }
    }

    [Fact]
    public void Fire_and_lightning_stay_on_whom_a_normal_hit_meets()
    {
        Enemy foe = Foe(6, 4), other = Foe(7, 4);
        Give("ignition");
        Give("lightning-ring");
        // A wide blow that isn't a normal hit sets off neither of the two.
        Strike(other, _wide);
        Assert.Equal((false, false), (Has(other, StatusType.Burn), Has(other, StatusType.Shock)));
        Strike(foe);
        Assert.Equal((true, true), (Has(foe, StatusType.Burn), Has(foe, StatusType.Shock)));
    }

    /// <summary>
    /// The limit of 0.3 is itself included: at 30 % of its life the foe loses 3 more, at 31 %
    /// nothing. A blow with a rate of 0.15 is too weak to bring it about.
    /// </summary>
    [Theory]
    [InlineData(0.3f, 1, 3)]
    [InlineData(0.31f, 1, 0)]
    [InlineData(0.3f, 0.15f, 0)]
    public void The_weak_suffer_a_moment_longer(float life, float rate, int more)
    {
        // So high a value keeps critical hits away, which would upset the exact sums below.
        Driver.Game.Add<IChance>(new FixedChance(0.99));
        Enemy foe = Foe(6, 4);
        HealthSystem health = foe.HealthSystem!; // Every enemy has it.
        float left = MathF.Round(health.MaxHp * life);
        Give("deep-wound");
        Wound();
        Driver.Run(0.05f);
        // The blow has landed but the additional wound has not. It follows within the next tenth
        // of a second.
        Assert.Equal(left, health.CurrentHp);
        Driver.Run(0.1f);
        Assert.Equal(left - more, health.CurrentHp);

        // The next one in the same body was never hurt.
        Wound();
        // The wound is still pending when the foe goes back to the pool. It must not reach the
        // next foe, which gets the same object.
        Pool.Return(foe.Object);
        Assert.Same(foe, Foe(6, 4));
        Driver.Run(0.2f);
        Assert.Equal(health.MaxHp, health.CurrentHp);

        void Wound()
        {
            // A blow takes 20 at a rate of 1, so this much is added beforehand and the foe ends up
            // at exactly the share of life under test.
            health.SetCurrentHealth(left + MathF.Round(20 * rate), 0);
            Strike(foe, new() { damageRate = rate, isNormalAttack = true });
        }
    }

    [Theory]
    [InlineData("hand-axe", 2)]
    [InlineData("phantom-sword", 1)]
    public void An_axe_and_a_sword_follow_as_often_as_they_can(string name, float cooldown)
    {
        // Stands on the other side, to show that the answer goes where the hero looks.
        Foe(3, 4);
        Enemy ahead = Foe(5, 4);
        Hero.Direction = Direction.Right;
        Give(name);
        AttackData attack = Attack(name);
        // Time for a cooldown that may start with the blessing, so that the first blow finds it
        // ready.
        Driver.Run(cooldown);
        // Two blows at once bring one answer, and the next pair, a cooldown later, brings one
        // more.
        foreach (int times in (ReadOnlySpan<int>)[1, 2])
        {
            Strike(ahead);
            Strike(ahead);
            Driver.Run(cooldown);
            Assert.Equal(times, Count(attack));
        }
        Assert.All(_hits, hit => Assert.Same(ahead, hit.Target));
    }

    [Fact]
    public void Two_pieces_fly_on_to_both_sides_of_the_blow()
    {
        Give("fission-core");
        Strike(Foe(6, 4));
        // Both parts of each direction round from about 0.7071, so the pieces fly at 45 degrees,
        // one to either side.
        Assert.Equal([(0.71f, 0.71f), (0.71f, -0.71f)], _sent.Select(piece => (MathF.Round(piece.direction.X, 2), MathF.Round(piece.direction.Y, 2))));
    }

    [Fact]
    public void Critical_hits_are_answered_now_and_then_and_never_by_themselves()
    {
        Enemy struck = Foe(5, 4), behind = Foe(6, 4), beside = Foe(5, 6);
        Hero.Direction = Direction.Right;
        (AttackData call, AttackData nail) = (Attack("megaphone"), Attack("large-nail"));
        Give("megaphone");
        Strike(struck);
        // The second critical hit comes at once and gets no answer of its own.
        Strike(struck);
        Driver.Run(0.2f);
        Assert.Equal([behind], _hits.Where(hit => hit.AttackData == call).Select(hit => hit.Target));
        // Taken away so that the nail is tried alone.
        _game.Owned.ClearAllArtifacts(clearDictionary: true);

        Give("large-nail");
        Strike(struck);
        Strike(struck);
        Driver.Run(0.6f);
        Assert.Equal([struck, behind], _hits.Where(hit => hit.AttackData == nail).Select(hit => hit.Target));
        // The list was not cleared in between, so this is all that four critical blows and the
        // answers to them have sent out.
        Assert.Single(_sent);
        Assert.DoesNotContain(_hits, hit => hit.Target == beside);
    }

    [Fact]
    public void Whoever_falls_bursts_and_a_crowd_doesnt_burst_for_ever()
    {
        // A block of three by three from (5, 3) to (7, 5), whose middle is crowd[4].
        Enemy[] crowd = [.. Enumerable.Range(0, 9).Select(i => Foe(5 + i % 3, 3 + i / 3))];
        Give("big-bang");
        AttackData bang = Attack("big-bang");
        crowd[4].HealthSystem?.ForceKill();
        Driver.Run(0.09f);
        // After so short a time there is just the first burst, which meets the eight around it.
        Assert.Equal(8, Count(bang));
        Driver.Run(3);
        int after = Count(bang);
        // At least one neighbour has burst in its turn, but the chain has an end, as the unchanged
        // count a second later confirms.
        Assert.InRange(after, 9, 100);
        Driver.Run(1);
        Assert.Equal(after, Count(bang));
    }

    [Fact]
    public void A_cold_wave_freezes_all_but_bosses_and_hurts_nobody()
    {
        Enemy foe = Foe(5, 5), boss = Foe(2, 5, "king-slime");
        Give("blue-nova");
        // The step sets off the wave; no blow is needed.
        Hero.MoveSystem?.MoveTo(Driver[4, 5]);
        Driver.Run(0.5f);
        Assert.Equal((true, false), (Has(foe, StatusType.Freeze), Has(boss, StatusType.Freeze)));
        Assert.Equal((foe.HealthSystem!.MaxHp, boss.HealthSystem!.MaxHp), (foe.CurrentHp, boss.CurrentHp)); // Every enemy has it.
        // The wave did meet the boss, so it is spared the frost and not merely out of reach.
        Assert.Contains(_hits, hit => hit.Target == boss);
    }

    [Fact]
    public void What_burned_out_flares_up_unless_it_was_taken_away()
    {
        Enemy foe = Foe(6, 4);
        Give("ember");
        AttackData ember = Attack("ember");
        foe.ConditionHandler!.AddEffect(StatusType.Burn, 0, Hero, this); // As above.
        // Ends the burn before its time, which must not count as burning out.
        foe.ConditionHandler.ReleaseAllConditions();
        Driver.Run(0.2f);
        Assert.Equal(0, Count(ember));
        foe.ConditionHandler.AddEffect(StatusType.Burn, 0, Hero, this);
        // Longer than the burn lasts, so this time it ends by itself and flares up once.
        Driver.Run(3.3f);
        Assert.Equal(1, Count(ember));
    }

    [Fact]
    public void A_spear_falls_once_for_each_cell_of_a_wide_blow()
    {
        Enemy one = Foe(6, 4), other = Foe(7, 4);
        AttackData spear = Attack("longinus");
        Give("longinus");
        Strike(one, _wide);
        // This blow on the same cell adds no spear, while the one on the neighbouring cell does,
        // which makes two.
        Strike(one, _wide);
        Strike(other, _wide);
        Driver.Run(0.2f);
        Assert.Equal(2, Count(spear));
        // The cell was hit before, but a moment has passed, so it counts as a new blow.
        Strike(other, _wide);
        Driver.Run(0.2f);
        Assert.Equal(3, Count(spear));
    }

    void GiveAll()
    {
        // The list comes from the gallery's scene, so a blessing added there is covered by the
        // tests that use them all.
        foreach (Bless record in Driver.Content.Get<Template>("scene-blessings-blows").Get<BlessingGallery>()!.blessings) Give(record.Name, grade: 3); // It is there for them.
    }

    /// <summary>
    /// The grade is set before the blessing is added, and then all buffs are applied anew. Calls
    /// add up, so a test can combine blessings.
    /// </summary>
    BlessInstance Give(string name, int grade = 0)
    {
        var blessing = new BlessInstance(Driver.Content.Get<Bless>(name), -1);
        blessing.SetBaseGrade(grade);
        _game.Owned.AddBlessing(blessing);
        _game.Owned.ReapplyAllBuffs();
        return blessing;
    }

    static bool Has(Enemy foe, StatusType status) => foe.ConditionHandler?.HasStatus(status) == true;

    [Fact]
    public void A_spear_makes_all_pain_worse_but_not_its_own()
    {
        Enemy foe = Foe(6, 4);
        Give("demon-spear");
        Strike(foe);
        Strike(foe);
        // Two blows leave a single mark on the foe.
        Assert.Equal(1, Marks);
        // Of the 14 lost, 12 are the damage itself and 2 come from the spear. A damage of 2 brings
        // nothing on top.
        AssertPain(foe, 12 + 2, 12);
        AssertPain(foe, 2, 2);
        // By now the mark has run out, and 12 is just 12 again.
        Driver.Run(2);
        AssertPain(foe, 12, 12);
        Assert.Equal(0, Marks);

        // The next one in the same body has no spear.
        Strike(foe);
        Pool.Return(foe.Object);
        Assert.Same(foe, Foe(6, 4));
        AssertPain(foe, 12, 12);
        Assert.Equal(0, Marks);
    }

    /// <summary>
    /// The sixth hit sets the bomb off if it comes within about three seconds of the one before.
    /// After 3.1 seconds the count starts again, and the late hit leaves a fresh bomb.
    /// </summary>
    [Theory]
    [InlineData(6, 2.9f, 1, 0)]
    [InlineData(5, 2.9f, 0, 1)]
    [InlineData(6, 3.1f, 0, 1)]
    public void A_bomb_goes_off_after_enough_hits_without_a_long_pause(int hits, float pause, int bursts, int bombsLeft)
    {
        Enemy foe = Foe(6, 4);
        // The burst reaches this neighbour as well, so two hits are expected for each.
        Foe(7, 4);
        Give("impact-bomb");
        for (int i = 1; i <= hits; i++)
        {
            if (i == hits) Driver.Run(pause);
            Strike(foe);
        }
        Driver.Run(0.2f);
        // Its own hits set no other bomb ticking.
        Assert.Equal((bursts * 2, bombsLeft), (Count(Attack("impact-bomb")), Marks));
    }

    [Fact]
    public void Nobody_carries_a_bomb_of_a_hero_who_is_away()
    {
        Enemy foe = Foe(6, 4);
        Give("impact-bomb");
        Hero.Object.IsOn = false;
        Strike(foe);
        Assert.Equal(0, Marks);
    }

    [Fact]
    public void Kept_stacks_go_off_again_with_each_further_hit()
    {
        Enemy foe = Foe(6, 4);
        // Stacks are kept with certainty instead of being used up by the burst.
        Hero.AttributeSystem!.StackRetentionChance = 1; // As above.
        Give("impact-bomb");
        for (int i = 0; i < 8; i++) Strike(foe);
        Driver.Run(0.2f);
        // The sixth hit sets off the first burst, the seventh and eighth one each.
        Assert.Equal(3, Count(Attack("impact-bomb")));
        Pool.Return(foe.Object);
        Driver.Run(0.1f);
        Assert.Equal(0, Marks);
    }

    [Fact]
    public void What_ails_one_flies_to_others_and_wakes_a_mandrake()
    {
        Enemy ill = Foe(4, 6), near = Foe(4, 8);
        Give("contagion", grade: 3);
        Give("mandrake");
        // This burn has no hero behind it, so neither blessing may answer it.
        ill.ConditionHandler!.AddEffect(StatusType.Burn, 0, null, this); // As above.
        Driver.Run(1.5f);
        Assert.Empty(_hits);
        ill.ConditionHandler.AddEffect(StatusType.Burn, 0, Hero, this);
        Driver.Run(1.7f);
        Assert.True(Has(near, StatusType.Burn));
        Assert.Contains(_hits, hit => hit.AttackData == Attack("mandrake") && hit.Target == ill);
    }

    /// <summary>
    /// A cloud hits twice a second: 3 seconds make 6 hits and 7 seconds make 14.
    /// </summary>
    [Theory]
    [InlineData(0, 3, 1)]
    [InlineData(1, 4, 1)]
    [InlineData(2, 5, 2)]
    [InlineData(3, 7, 2)]
    public void Death_lingers_where_somebody_fell(int grade, float seconds, int reach)
    {
        Enemy fallen = Foe(5, 6), near = Foe(5 + reach, 6);
        // One cell beyond the reach. A hit on this foe would break the expected list, which holds
        // nobody but the near one.
        Foe(6 + reach, 6);
        Give("black-death", grade);
        fallen.HealthSystem?.ForceKill();
        // The additional second would show a cloud that stays too long.
        Driver.Run(seconds + 1);
        // There is a record for each of two clouds, and hits of both count, so the test needn't
        // know which grade brings which.
        AttackData[] clouds = [Attack("black-death"), Attack("great-black-death")];
        Assert.Equal(Enumerable.Repeat<GridEntity?>(near, (int)(seconds / 0.5f)), _hits.Where(hit => clouds.Contains(hit.AttackData)).Select(hit => hit.Target));
    }

    [Fact]
    public void A_felled_foe_flies_and_hits_all_on_its_way_once()
    {
        Enemy fallen = Foe(5, 4), near = Foe(6, 4), far = Foe(8, 4), boss = Foe(2, 5, "king-slime");
        Give("hecto-kick");
        AttackData kick = Attack("hecto-kick");
        // The boss falls as well, but no kick may come of it.
        boss.HealthSystem?.ForceKill();
        // With a single point of life, this foe falls to the kick itself.
        near.HealthSystem?.SetCurrentHealth(1, 0);
        Fell(fallen);
        Driver.Run(2);
        // Whom a kick fells isn't kicked again.
        Assert.Equal([near, far], _hits.Where(hit => hit.AttackData == kick).Select(hit => hit.Target));

        void Fell(Enemy foe)
        {
            foe.HealthSystem?.SetCurrentHealth(1, 0);
            Strike(foe, new() { damageRate = 1, isNormalAttack = true });
        }
    }

    [Theory]
    [InlineData(0, 1)]
    [InlineData(3, 2)]
    public void Phantoms_strike_on_and_the_oldest_makes_room(int grade, int most)
    {
        Enemy foe = Foe(5, 4);
        Give("illusion-bracelet", grade);
        // More blows than phantoms allowed, so older ones have to go.
        for (int i = 0; i < 4; i++) Strike(foe);
        Assert.Equal(most, Phantoms.Count());
        Driver.Run(1.9f);
        int strikes = Count(Attack("phantom-slash"));
        // One phantom at grade 0 strikes twice in this time. At grade 3 there are two, with five
        // strikes each.
        Assert.Equal(grade == 0 ? 2 : 2 * 5, strikes);
        // One that is gone for whatever reason is no longer waited for.
        Pool.Return(Phantoms.First().Object);
        Strike(foe);
        Driver.Run(2);
        Assert.Single(Phantoms);
        // Phantoms don't outlast a hero who is away, not even by a step.
        Hero.Object.IsOn = false;
        Driver.Step();
        Assert.Empty(Phantoms);
    }

    [Fact]
    public void Phantoms_also_strike_when_blessings_run_fast()
    {
        BlessingTimeHelper.GlobalTimeScale = 6;
        Give("illusion-bracelet", grade: 3);
        Strike(Foe(5, 4));
        Driver.Run(1);
        // At the usual speed a phantom of this grade makes 5 strikes in 1.9 seconds. At six times
        // the speed it makes 7 within one.
        Assert.Equal(7, Count(Attack("phantom-slash")));
    }

    [Fact]
    public void Rockets_fly_to_whoever_is_nearest()
    {
        Enemy ahead = Foe(7, 4), aslant = Foe(6, 6);
        Give("fireworks");
        Strike(ahead, _wide);
        Driver.Run(0.2f);
        // Both rockets go for the other foe, so having been struck gives no precedence.
        Assert.Equal([aslant.Object, aslant.Object], _sent.Select(rocket => rocket.targetTransform.Now));
    }

    [Fact]
    public void Lightning_springs_from_the_struck_to_others_or_not_at_all()
    {
        Enemy foe = Foe(5, 4);
        Give("lightning-sword");
        Strike(foe);
        // With nobody else around there is nowhere to spring to, so nothing is sent out.
        Assert.Empty(_sent);
        Enemy near = Foe(7, 4), next = Foe(8, 5);
        // Too far from the others for the lightning to reach, so it is missing from the expected
        // targets.
        Foe(8, 8);
        Strike(foe);
        // What the blow noted for the lightning must be cleared afterwards, or a later one might
        // start from it.
        Assert.Equal((null, -1), (Attacks.PendingLightningSwordPrimaryTarget, Attacks.PendingLightningSwordMaxChain));
        Driver.Run(1.5f);
        Assert.Equal([near, next], _hits.Where(hit => hit.AttackData == Attack("lightning-blade")).Select(hit => hit.Target));
    }

    [Fact]
    public void A_star_meets_the_struck_first_and_leaves_out_the_fallen()
    {
        Enemy foe = Foe(5, 4), near = Foe(6, 5), far = Foe(7, 6);
        Give("shuriken");
        Strike(foe);
        Driver.Run(1);
        // The star makes two hits, so the third foe is left out while the struck one still stands.
        Assert.Equal([foe, near], Star());
        _hits.Clear();
        foe.HealthSystem?.SetCurrentHealth(1, 0);
        // This blow fells the foe. The star then spends its two hits on the other ones.
        Strike(foe, new() { damageRate = 1, isNormalAttack = true });
        Driver.Run(1);
        Assert.Equal([near, far], Star());

        IEnumerable<GridEntity?> Star() => _hits.Where(hit => hit.AttackData == Attack("steel-star")).Select(hit => hit.Target);
    }

    [Theory]
    [InlineData("fireworks", "small-firecracker", 2, true)]
    [InlineData("lime-powder", "lime-powder", 1, false)]
    [InlineData("reverse-boomerang", "moon-boomerang", 2, true)]
    [InlineData("sawblade-trap", "sawblade-trap", 6, null)]
    public void What_is_sent_out_reaches_its_foe(string name, string attack, int hits, bool? answersWide)
    {
        Enemy foe = Foe(5, 4);
        Give(name);
        // First comes the kind of blow that must not be answered. Where the kind isn't given, the
        // wait shows that nothing happens without a blow.
        if (answersWide is { } wide) Strike(foe, wide ? _normal : _wide);
        Driver.Run(4);
        Assert.Equal(0, Count(Attack(attack)));
        Strike(foe, answersWide == true ? _wide : _normal);
        Driver.Run(4);
        Assert.Equal(hits, Count(Attack(attack)));
    }

    int Marks => In<FollowingMark>().Count();
    IEnumerable<IllusionPhantom> Phantoms => In<IllusionPhantom>();

    /// <summary>
    /// Searches the whole tree at each call, so the result is that of the moment and whatever has
    /// left the tree is gone from it.
    /// </summary>
    IEnumerable<T> In<T>() where T : Component
    {
        List<T> all = [];
        Driver.Game.Tree.Root.GetAllInChildren(all);
        return all;
    }

    /// <param name="taken">With all that follows.</param>
    void AssertPain(Enemy foe, int taken, int damage)
    {
        HealthSystem health = foe.HealthSystem!; // Every enemy has it.
        float before = health.CurrentHp;
        health.TakeDamage(new() { DamageAmount = damage });
        // What blessings add may come a little later, so the loss is measured after half a second.
        Driver.Run(0.5f);
        Assert.Equal(taken, before - health.CurrentHp);
    }

    int Count(AttackData attack) => _hits.Count(hit => hit.AttackData == attack);

    AttackData Attack(string name) => Driver.Content.Get<AttackData>(name);

    Enemy Foe(int x, int y, string kind = "sparring-foe") => Driver.Put<Enemy>(kind, x, y);

    /// <summary>
    /// Reports the hit straight to the attack system. Nothing has to fly or be in reach, so a foe
    /// on any cell can be struck, even while the hero is switched off.
    /// </summary>
    void Strike(Enemy foe, AttackData? attack = null) => Attacks.OnTargetHit(foe.HealthSystem, attack ?? _normal, default, default);
}
