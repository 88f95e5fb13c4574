/*
 * Checks blessings that answer a blow with an attack of their own, such as blades, rockets,
 * phantoms or a wave. A test gives the hero a blessing and strikes either with the usual blow or
 * with _wide, since many blessings answer only one kind. Sent shows what was launched and where it
 * is aimed, while Hits and Count show what has arrived, which usually needs Driver.Run first. Both
 * lists go on growing during a test, so tests with several phases clear them or compare running
 * totals. The cells of the foes matter, because they decide who is met.
 */
using Engine;
using Xunit;

/// <summary>Blessings that send something after a blow.</summary>
public sealed class SentBlessingTests() : BlowFight(isLucky: true)
{
    /// <summary>An attack that strikes an area, without hurting.</summary>
    static readonly AttackData _wide = new() { damageRate = 0, synergyTags = AttackSynergyTag.Area };

    List<IllusionPhantom> Phantoms => All<IllusionPhantom>();

    [Theory]
    [InlineData("hand-axe", 2)]
    [InlineData("phantom-sword", 1)]
    public void An_axe_and_a_sword_follow_as_often_as_they_can(string name, float cooldown)
    {
        // This foe stands on the other side of the hero, who faces right, and would show up in
        // Hits if an answer went the wrong way.
        Foe(3, 4);
        Enemy ahead = Foe(5, 4);
        Hero.Direction = Direction.Right;
        Own(name);
        AttackData attack = Attack(name);
        Driver.Run(cooldown);
        // The numbers are running totals: each round strikes twice at once but may add only one
        // answer, since the second blow falls within the cooldown.
        foreach (int times in (ReadOnlySpan<int>)[1, 2])
        {
            Strike(ahead);
            Strike(ahead);
            Driver.Run(cooldown);
            Assert.Equal(times, Count(attack));
        }
        Assert.All(Hits, hit => Assert.Same(ahead, hit.Target));
    }

    [Fact]
    public void Two_pieces_fly_on_to_both_sides_of_the_blow()
    {
        Own("fission-core");
        Strike(Foe(6, 4));
        Assert.Equal(
            [(0.71f, 0.71f), (0.71f, -0.71f)],
            Sent.Select(piece => (MathF.Round(piece.direction.X, 2), MathF.Round(piece.direction.Y, 2)))
        );
    }

    /// <summary>A call meets whoever stands behind the struck foe, and a nail goes through both.</summary>
    [Theory]
    [InlineData("megaphone", false)]
    [InlineData("large-nail", true)]
    public void Two_critical_hits_in_one_moment_are_answered_once_and_the_answer_by_none(string name, bool isNail)
    {
        Enemy struck = Foe(5, 4),
            behind = Foe(6, 4),
            beside = Foe(5, 6);
        Hero.Direction = Direction.Right;
        AttackData answer = Attack(name);
        Own(name);
        // No time passes between the two blows, so the second must go unanswered. If the answer's
        // own hits were answered as well, the list of targets below would grow longer.
        Strike(struck);
        Strike(struck);
        Driver.Run(0.6f);
        Assert.Equal(
            isNail ? [struck, behind] : [behind],
            Hits.Where(hit => hit.AttackData == answer).Select(hit => hit.Target)
        );
        Assert.DoesNotContain(Hits, hit => hit.Target == beside);
        // The nail is a thing that flies, whereas the megaphone reaches its target without
        // launching anything.
        Assert.Equal(isNail ? 1 : 0, Sent.Count);
    }

    [Fact]
    public void A_cold_wave_freezes_all_but_bosses_and_hurts_nobody()
    {
        Enemy foe = Foe(5, 5),
            boss = Foe(2, 5, "king-slime");
        Own("blue-nova");
        Hero.MoveSystem.MoveTo(Driver[4, 5]);
        Driver.Run(0.5f);
        Assert.Equal((true, false), (IsFrozen(foe), IsFrozen(boss)));
        Assert.Equal((foe.HealthSystem.MaxHp, boss.HealthSystem.MaxHp), (foe.CurrentHp, boss.CurrentHp));
        // The wave did reach the boss, so he stays unfrozen because of what he is and not because
        // he stood too far away.
        Assert.Contains(Hits, hit => hit.Target == boss);

        static bool IsFrozen(Enemy foe) => foe.ConditionHandler.HasStatus(StatusType.Freeze);
    }

    [Fact]
    public void A_spear_falls_once_for_each_cell_of_a_wide_blow()
    {
        Enemy one = Foe(6, 4),
            other = Foe(7, 4);
        AttackData spear = Attack("longinus");
        Own("longinus");
        Strike(one, _wide);
        Strike(one, _wide);
        Strike(other, _wide);
        Driver.Run(0.2f);
        // Three blows in one moment fell on two cells, and the repeated cell counts once. The
        // later blow on the second cell brings another spear, so a cell is barred only for a short
        // time.
        Assert.Equal(2, Count(spear));
        Strike(other, _wide);
        Driver.Run(0.2f);
        Assert.Equal(3, Count(spear));
    }

    [Theory]
    [InlineData(0, 1)]
    [InlineData(3, 2)]
    public void Phantoms_strike_on_and_the_oldest_makes_room(int grade, int most)
    {
        CallPhantoms(grade);
        Assert.Equal(most, Phantoms.Count);
        Driver.Run(1.9f);
        int strikes = Count(Attack("phantom-slash"));
        // A phantom of grade 0 strikes twice in 1.9 seconds; at grade 3 there are two, each
        // striking five times.
        Assert.Equal(grade == 0 ? 2 : 2 * 5, strikes);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void A_phantom_that_has_vanished_early_keeps_no_place_from_the_next_one(int grade)
    {
        Enemy foe = CallPhantoms(grade);
        Driver.Run(1.9f);
        // Returning a phantom to the pool ends it before its time. If it still held its place, the
        // next blow could not bring a full replacement, and the count below would be off.
        Pool.Return(Phantoms[0].Object);
        Strike(foe);
        Driver.Run(2);
        Assert.Single(Phantoms);
        Hero.Object.IsOn = false;
        // One step after the hero is switched off, his phantoms must be gone too.
        Driver.Step();
        Assert.Empty(Phantoms);
    }

    [Fact]
    public void Phantoms_also_strike_when_blessings_run_fast()
    {
        BlessingTimeHelper.GlobalTimeScale = 6;
        Own("illusion-bracelet", grade: 3);
        Strike(Foe(5, 4));
        Driver.Run(1);
        // Only one blow is struck and only one second passes, yet the faster time must still yield
        // all seven strikes.
        Assert.Equal(7, Count(Attack("phantom-slash")));
    }

    [Fact]
    public void Rockets_fly_to_whoever_is_nearest()
    {
        Enemy ahead = Foe(7, 4),
            aslant = Foe(6, 6);
        Own("fireworks");
        Strike(ahead, _wide);
        Driver.Run(0.2f);
        // The blow struck the foe at 7,4, but both rockets must aim at the one at 6,6, so having
        // been struck gives no precedence.
        Assert.Equal([aslant.Object, aslant.Object], Sent.Select(rocket => rocket.targetTransform.Now));
    }

    [Fact]
    public void Rockets_cross_the_largest_room()
    {
        Driver.LayFloor(24, 1);
        Enemy far = Foe(20, 0);
        Own("fireworks");
        Strike(far, _wide);
        Driver.Run(0.2f);
        // There is no other foe on the long strip of floor, so a search that stopped short of cell
        // 20 would leave the rockets without this target.
        Assert.Equal([far.Object, far.Object], Sent.Select(rocket => rocket.targetTransform.Now));
    }

    [Theory]
    [InlineData("lightning-sword", "lightning-blade", "great-lightning-blade")]
    [InlineData("shuriken", "steel-star", "great-steel-star")]
    [InlineData("soul-tracker-cloak", "soul-tracker-cloak", "great-soul-tracker-cloak")]
    [InlineData("toy-soldier", "toy-soldier", "toy-soldier-4")]
    [InlineData("sawblade-trap", "sawblade-trap", "great-sawblade-trap")]
    public void What_is_sent_out_grows_with_its_blessing(string name, string small, string great)
    {
        Enemy foe = Foe(5, 4);
        // A second foe is needed because lightning springs only to others and would send nothing
        // if the struck one were alone.
        Foe(6, 5);
        BlessInstance blessing = Own(name);
        foreach ((int grade, string attack) in (ReadOnlySpan<(int, string)>)[(0, small), (3, great)])
        {
            blessing.SetBaseGrade(grade);
            // The new grade takes effect when the buffs are applied again. Sent is cleared
            // afterwards, so that nothing from the smaller grade is compared with the greater
            // attack.
            Board.Owned.ReapplyAllBuffs();
            Sent.Clear();
            for (int i = 0; i < 6; i++)
                Strike(foe);
            // Some of these blessings may answer blows and others the charging of a skill, so both
            // are provided before the check.
            Hero.thisController.AddChargeProgress(0.6f);
            Assert.All(Sent, sent => Assert.Same(Attack(attack), sent.Context.AttackData));
            Assert.NotEmpty(Sent);
            Driver.Run(1);
        }
    }

    [Fact]
    public void Lightning_springs_from_the_struck_to_others_or_not_at_all()
    {
        Enemy foe = Foe(5, 4);
        Own("lightning-sword");
        Strike(foe);
        Assert.Empty(Sent);
        Enemy near = Foe(7, 4),
            next = Foe(8, 5);
        Foe(8, 8);
        Strike(foe);
        // The target and chain length noted for the lightning are back at their empty values as
        // soon as the blow is done, so they can't leak into a later one.
        Assert.Equal((null, -1), (Attacks.PendingLightningSwordPrimaryTarget, Attacks.PendingLightningSwordMaxChain));
        Driver.Run(1.5f);
        Assert.Equal(
            [near, next],
            Hits.Where(hit => hit.AttackData == Attack("lightning-blade")).Select(hit => hit.Target)
        );
    }

    [Fact]
    public void A_star_meets_the_struck_first_and_leaves_out_the_fallen()
    {
        Enemy foe = Foe(5, 4),
            near = Foe(6, 5),
            far = Foe(7, 6);
        Own("shuriken");
        Strike(foe);
        Driver.Run(1);
        // A star meets two foes. While the struck one lives he is the first of them, and the one
        // at 7,6 is left out.
        Assert.Equal([foe, near], Star());
        Hits.Clear();
        // With one point of health left, this foe falls to the next blow. The star then skips him
        // and has a meeting to spare for the farthest foe. Hits had to be cleared because Star
        // reads the whole list.
        foe.HealthSystem.SetCurrentHealth(1, 0);
        Strike(foe, new() { damageRate = 1, isNormalAttack = true });
        Driver.Run(1);
        Assert.Equal([near, far], Star());

        IEnumerable<GridEntity?> Star() =>
            Hits.Where(hit => hit.AttackData == Attack("steel-star")).Select(hit => hit.Target);
    }

    /// <param name="answersWide">Whether it answers wide attacks or blows that touch; null for either.</param>
    [Theory]
    [InlineData("fireworks", "small-firecracker", 2, true)]
    [InlineData("lime-powder", "lime-powder", 1, false)]
    [InlineData("reverse-boomerang", "moon-boomerang", 2, true)]
    [InlineData("sawblade-trap", "sawblade-trap", 6, null)]
    public void What_is_sent_out_reaches_its_foe(string name, string attack, int hits, bool? answersWide)
    {
        Enemy foe = Foe(5, 4);
        Own(name);
        if (answersWide is { } wide)
            Strike(foe, wide ? Blow : _wide);
        Driver.Run(4);
        Assert.Equal(0, Count(Attack(attack)));
        Strike(foe, answersWide == true ? _wide : Blow);
        Driver.Run(4);
        Assert.Equal(hits, Count(Attack(attack)));
    }

    /// <returns>The foe that was struck four times.</returns>
    Enemy CallPhantoms(int grade)
    {
        Enemy foe = Foe(5, 4);
        Own("illusion-bracelet", grade);
        // Four blows without a pause are more than the one or two phantoms that the tested grades
        // allow, so the limit is put to the test.
        for (int i = 0; i < 4; i++)
            Strike(foe);
        return foe;
    }
}
