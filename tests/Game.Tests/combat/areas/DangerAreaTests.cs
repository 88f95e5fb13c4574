/*
 * Checks the red areas that warn of a blow on a cell: their corners, frame, filling and skull, and
 * the rim they give the hero. Most tests put fighters on a ground, show areas with a chosen time
 * until the blow, run the clock and look at what is drawn. Others let real foes attack, and follow
 * the warnings until the hero loses health. Several areas may lie on one cell, and much of what is
 * checked is which of them may be seen and in what order they are drawn.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class DangerAreaTests
{
    [Fact]
    public void Corners_close_in_on_the_hero_until_the_blow_and_never_cover_him()
    {
        using var driver = GameDriver.Start("ground");
        Player hero = driver.Put<Player>("warrior", 4, 4);
        Enemy below = driver.Put<Enemy>("patient-foe", 4, 3);
        // Two blows will fall on the hero's own cell, after 1 s and 2 s, and one beside him after
        // 2 s.
        DangerArea first = Warn(4, 1),
            next = Warn(4, 2),
            beside = Warn(5, 2);
        driver.Run(0.5f);
        // The size is 1 plus the part of the time that is left: 1 + 0.5 / 1 = 1.5. The other two
        // are hidden, one because an earlier blow is due on the same cell, the other because the
        // hero is not there.
        Assert.Equal((1.5f, 0, 0), (Size(first), Size(next), Size(beside)));
        Assert.InRange(first.closing.order, below.Renderer.order + 1, hero.Renderer.order - 1);
        driver.Run(0.49f);
        Assert.Equal((1, 1), (Size(first), first.closing.flash));
        driver.Run(0.41f);
        // After 1.4 s the first blow has fallen, and the second takes over with 1 + 0.6 / 2 = 1.3.
        Assert.Equal((0, 1.3f, 0), (Size(first), Size(next), Size(beside)));
        // The corners follow the hero to the other cell at once, at the size that its own time
        // gives: 1 + 0.4 / 2 = 1.2.
        hero.TeleportToGrid(driver[5, 4]);
        driver.Run(0.2f);
        Assert.Equal((0, 1.2f), (Size(next), Size(beside)));

        DangerArea Warn(int column, float seconds) => DangerArea.Show(driver[column, 4], seconds)!.Need<DangerArea>();
        // Hidden corners count as 0, so one number tells both whether they are shown and how large
        // they are.
        static float Size(DangerArea area) =>
            area.closing.Object.IsActive ? MathF.Round(area.closing.Object.LocalScale.X, 1) : 0;
    }

    /// <summary>The slime fills three cells beside each other, and his picture reaches two rows further up.</summary>
    [Fact]
    public void A_giant_hides_only_what_is_red_on_his_own_cells()
    {
        using var driver = GameDriver.Start("ground");
        driver.Put<Player>("warrior", 0, 0);
        Enemy giant = driver.Put<Enemy>("king-slime", 4, 4);
        // Rows 3 to 6 of the column in which the giant stands.
        DangerArea[] column = [.. Enumerable.Range(3, 4).Select(Warn)];
        driver.Run(0.1f);
        // Up to his own row the red is not drawn above him; in rows 5 and 6, which only his
        // picture reaches, it is.
        Assert.Equal([false, false, true, true], column.Select(red => red.frame.order > giant.Renderer.order));
        giant.HealthSystem.ForceKill();
        // Once he is dead the red must sink back. The areas last 9 s, so they are still there
        // throughout the wait.
        driver.StepUntil(() => column.All(static red => red.frame.order < 100), maxSeconds: 5);

        DangerArea Warn(int row) => DangerArea.Show(driver[4, row], fillSeconds: 9)!.Need<DangerArea>();
    }

    [Fact]
    public void It_lies_above_the_signs_of_an_elite()
    {
        using var driver = GameDriver.Start("ground");
        driver.Put<Enemy>("ghoul", 5, 4).BecomeElite(EliteVariantType.Warden);
        int[] signs =
        [
            .. driver.FindAll<Sprite>().Where(one => one.Object.Name is "Flames" or "Field").Select(one => one.order),
        ];
        // Without this count the last check would also pass if no sign were found at all.
        Assert.Equal(2, signs.Length);
        DangerArea red = DangerArea.Show(driver[4, 4], fillSeconds: 1)!.Need<DangerArea>();
        Assert.All(signs, order => Assert.True(order < red.frame.order));
    }

    [Fact]
    public void The_hero_has_a_red_rim_while_red_lies_on_his_cell_and_a_white_one_just_before_the_blow()
    {
        using var driver = GameDriver.Start("ground");
        Player hero = driver.Put<Player>("warrior", 4, 4);
        DangerArea.Show(driver[5, 4], fillSeconds: 3);
        // This area lasts 3 s, past the end of the test, and must never give the hero a rim, as it
        // lies beside him.
        driver.Run(0.1f);
        Assert.Null(Rim());
        DangerArea.Show(driver[4, 4], fillSeconds: 0.3f);
        driver.Run(0.1f);
        Assert.Equal(hero.dangerColor, Rim());
        // 0.2 s of 0.3 s have passed, and the rim has changed with about 0.1 s left until the
        // blow.
        driver.Run(0.1f);
        Assert.Equal(hero.blowColor, Rim());
        driver.Run(0.2f);
        Assert.Null(Rim());

        // A rim without width counts as none, whatever colour is still set.
        Color? Rim() => hero.Renderer is { outlineWidth: > 0, outlineColor: var color } ? color : null;
    }

    /// <summary>
    /// Both orders are tried, so that neither the area shown first nor the one shown last wins
    /// merely by its place.
    /// </summary>
    [Theory]
    [InlineData(0.5f, 1)]
    [InlineData(1, 0.5f)]
    public void Of_two_blows_on_a_cell_the_next_one_is_shown(float older, float newer)
    {
        using var driver = GameDriver.Start("ground");
        DangerArea first = Warn(older),
            second = Warn(newer);
        (DangerArea next, DangerArea last) = older < newer ? (first, second) : (second, first);
        driver.Run(0.1f);
        Assert.Equal((true, false), (IsSeen(next), IsSeen(last)));
        // After 0.6 s the blow due at 0.5 s has fallen, and the one due at 1 s must have become
        // visible.
        driver.Run(0.5f);
        Assert.True(IsSeen(last));

        DangerArea Warn(float seconds) => DangerArea.Show(driver[4, 4], seconds)!.Need<DangerArea>();
        static bool IsSeen(DangerArea area) => area.filling.IsOn && area.corners.IsOn;
    }

    /// <summary>A shadow strikes the same cell, and falls before its blow.</summary>
    [Theory]
    [InlineData("ghoul", 5)]
    [InlineData("wizard", 7)]
    [InlineData("red-wizard", 7)]
    [InlineData("monster-totem", 5)]
    [InlineData("spikes", 4)]
    public void A_cell_stays_red_for_whatever_else_will_land_there(string other, int column)
    {
        using var room = new TrapRoom();
        GameDriver driver = room.Driver;
        Player hero = room.Hero;
        Enemy shadow = driver.Put<Enemy>("shadow", 4, 5);
        if (other == "spikes")
            room.Put<TrapSpike>(other, column, 4);
        else
            driver.Put<Enemy>(other, column, 4);
        driver.StepUntil(
            () =>
            {
                // Heals the hero at each step, so that he outlives the blows that fall before two
                // warnings lie on his cell together.
                hero.HealthSystem.RestoreFullHealth();
                return driver.FindAll<DangerArea>().Count(area => area.Object.Position == new Vector2(4, 4)) > 1;
            },
            maxSeconds: 30
        );
        // The death of the shadow must not take the other's warning with it.
        shadow.HealthSystem.ForceKill();
        int health = hero.CurrentHp;
        while (hero.CurrentHp == health)
        {
            // Checked before each step, so the cell must be red right up to the step in which the
            // blow lands.
            Assert.True(Red.Endangers(driver[4, 4]));
            driver.Step();
        }
    }

    [Theory]
    [InlineData("ghoul", 5)]
    [InlineData("wizard", 7)]
    [InlineData("monster-totem", 5)]
    public void Only_a_cell_that_is_hit_in_a_moment_is_white(string foe, int column)
    {
        using var driver = GameDriver.Start("ground");
        Player hero = driver.Put<Player>("warrior", 4, 4);
        driver.Put<Enemy>(foe, column, 4).SetAIEnabled(true);
        int health = hero.CurrentHp;
        double darkUntil = 0;
        while (hero.CurrentHp == health)
        {
            // Keeps the last moment at which some warning on the hero's cell had not yet flashed.
            // From then until he loses health is the time for which the white was seen.
            if (driver.FindAll<DangerArea>().Any(IsDark))
                darkUntil = hero.Clock.Time;
            driver.Step();
        }
        Assert.InRange(hero.Clock.Time - darkUntil, 0.1, 0.25);

        static bool IsDark(DangerArea area) => area.Object.Position == new Vector2(4, 4) && area.filling.flash == 0;
    }

    [Fact]
    public void What_turns_red_beside_older_red_is_brighter_for_a_moment()
    {
        using var driver = GameDriver.Start("ground");
        // Both appear at the same moment, so neither has older red beside it and both stay dark.
        SceneObject?[] first = [Warn(2), Warn(3)];
        driver.Run(0.1f);
        Assert.All(first, one => Assert.Equal(0, BrightnessOf(one)));
        SceneObject? later = Warn(4);
        driver.Run(0.1f);
        Assert.All(first, one => Assert.Equal(0, BrightnessOf(one)));
        Assert.True(BrightnessOf(later) > 0);
        driver.Run(0.3f);
        Assert.Equal(0, BrightnessOf(later));

        SceneObject? Warn(int column) => DangerArea.Show(driver[column, 4], fillSeconds: 3);
        // A missing area gives null, which fails both kinds of check above instead of passing as
        // dark.
        static float? BrightnessOf(SceneObject? area) => area?.Need<DangerArea>().frame.flash;
    }

    [Theory]
    [InlineData(5, 0, true)]
    [InlineData(6, 0, false)]
    [InlineData(5, 0.2f, false)]
    public void A_skull_warns_of_a_blow_that_takes_a_fifth_of_all_health(int blows, float spared, bool isHeavy)
    {
        using var driver = GameDriver.Start("ground");
        AttributeSystem hero = driver.Put<Player>("warrior", 4, 4).AttributeSystem;
        Enemy foe = driver.Put<Enemy>("ghoul-tuto-elite", 4, 5);
        // Sets the health to a number of blows. One of 5 takes 20 % and is heavy, one of 6 about
        // 17 % and is not. With a fifth spared, one of 5 takes only 16 %.
        hero.SetBaseStat(StatType.Hp, blows * foe.AttackDamage);
        hero.SetMultiplicativeIncomingDamageReduction(this, spared);
        hero.ForceRecalculate();
        foe.SetAIEnabled(true);
        DangerArea? shown = null;
        driver.StepUntil(() => (shown = driver.Game.Tree.Root.GetInChildren<DangerArea>()) is not null, maxSeconds: 5);
        driver.Run(0.1f);
        Assert.Equal(isHeavy, shown?.skull.IsOn);
    }

    /// <summary>A lighter blow comes first, and the skull warns from the beginning.</summary>
    [Fact]
    public void The_skull_lies_on_the_hero_alone_and_on_no_face_below_him()
    {
        using var driver = GameDriver.Start("ground");
        driver.Put<Player>("warrior", 4, 4);
        DangerArea.Show(driver[4, 4], fillSeconds: 0.5f);
        // The heavy blow comes second on its cell, where its corners would have to wait for the
        // lighter one; its skull must not.
        DangerArea here = Warn(4),
            beside = Warn(5);
        driver.Run(0.1f);
        Assert.Equal((true, false), (here.skull.IsOn, beside.skull.IsOn));
        // The cell is centred on 4 and ends at 3.5, so the skull may not reach down into the cell
        // below.
        Assert.InRange(here.skull.GetInChildren<Sprite>().Bounds.Least.Y, 3.5f, 4);

        DangerArea Warn(int column) =>
            DangerArea.Show(driver[column, 4], fillSeconds: 1, isHeavy: true)!.Need<DangerArea>();
    }

    /// <summary>While time went slowly, a skull lay beside him, and corners lay over his face.</summary>
    [Fact]
    public void Nobody_warns_a_hero_who_has_fallen_until_he_gets_up()
    {
        using var driver = GameDriver.Start("ground");
        driver.Open<PopupCanvasManager>();
        Player hero = driver.Put<Player>("warrior", 4, 4);
        Warn(4);
        Warn(5);
        driver.Run(0.1f);
        Assert.Equal((true, true), (IsSeen(), hero.Renderer.outlineWidth > 0));
        hero.HealthSystem.TakeDamage(new() { DamageAmount = DamageInfo.Deadly });
        driver.Run(0.5f);
        // The areas still have most of their 9 s left, so they are hidden here and not over, and
        // can be seen again once he is back.
        Assert.Equal((false, false), (IsSeen(), hero.Renderer.outlineWidth > 0));
        hero.Resurrect(10, invulnerabilitySeconds: 0);
        driver.Run(0.1f);
        Assert.True(IsSeen());

        void Warn(int column) => DangerArea.Show(driver[column, 4], fillSeconds: 9, isHeavy: true);
        // Looks for an active sprite anywhere below an area, so it covers frame, corners and skull
        // alike.
        bool IsSeen() =>
            driver
                .FindAll<Sprite>()
                .Exists(static one => one.IsActive && one.Object.GetInParents<DangerArea>() is not null);
    }

    [Fact]
    public void A_skull_warns_also_of_what_a_blow_brings_about_later()
    {
        using var driver = GameDriver.Start("ground");
        Player hero = driver.Put<Player>("warrior", 4, 1);
        Enemy gorgon = driver.Put<Enemy>("gorgon", 4, 5);
        // Makes the gorgon strong enough that what follows from her attack counts as heavy for
        // this hero.
        gorgon.AttributeSystem.SetBaseStat(StatType.Attack, hero.MaxHp);
        gorgon.AttributeSystem.ForceRecalculate();
        var poison = driver.Content.Get<AttackData>("Attack_Gorgon_Map");
        gorgon.AttackSystem.GenerateAttackTrigger(poison, hero.ThisGrid!.vector3Pos, default);
        driver.Run(0.1f);
        Assert.True(Assert.Single(driver.FindAll<DangerArea>()).skull.IsOn);
    }
}
