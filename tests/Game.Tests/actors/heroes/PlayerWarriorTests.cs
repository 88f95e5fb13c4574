/*
 * Plays the warrior on a floor of eight by three cells and checks his piercing dash, his parry,
 * the stats that breakthroughs add and the numbers in his texts. A test starts its own GameDriver,
 * lays the floor, puts the hero on the left of row 1 and lets time pass with Release, Press, Run
 * or Step before it looks at him. The level given to PutHero decides which breakthroughs he has.
 * For the dash, Lay turns a drawn row into foes, things and holes, one letter per column.
 */
using Engine;
using Xunit;

public sealed class PlayerWarriorTests
{
    /// <summary>
    /// e: enemy, E: one of 2 x 2 cells, p: pot, q: one that outlives a touch, P: one that outlives the dash, #: rock,
    /// blank: hole.
    /// </summary>
    [Theory]
    [InlineData("h.......", 7, 7)]
    [InlineData("heep.#..", 4, 4)]
    [InlineData("h.e. ...", 3, 3)]
    [InlineData("h..E....", 2, 2)]
    [InlineData("hee#....", 0, 0)]
    [InlineData("h..p#...", 3, 3)]
    [InlineData("h..q#...", 3, 3)]
    [InlineData("h.eP#...", 1, 3)]
    [InlineData("heP#....", 0, 2)]
    public void The_piercing_dash_ends_on_the_last_free_cell_and_tells_each_that_it_crossed(
        string row,
        int ends,
        int crossed
    )
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerWarrior hero = ground.PutHero<PlayerWarrior>("warrior", level: 3);
        // The hero stands already, so Lay leaves out column 0, where the row has its h.
        List<Enemy> foes = Lay(ground, row);
        var told = new List<int>();
        // The listener must be there before Release, or the first cells crossed would be missed.
        hero.MoveSystem.OnMoveEnd += (_, cell) => told.Add(cell.x);
        ground.Release(hero);
        Assert.Equal((ends, CharacterState.Idle), (hero.ThisGrid.x, hero.CurrentState));
        Assert.Equal(new(ends, 1), hero.Object.Position);
        // He may cross more cells than he keeps. In "h.eP#..." he is told of 1, 2 and 3, but the
        // pot on 3 outlives the dash and the foe holds 2, so he ends on 1. With crossed = 0 the
        // range is empty and nothing may be told.
        Assert.Equal(Enumerable.Range(1, crossed), told);
        // Among the eight cells of the row just the one he ends on may hold him, so each cell he
        // passed must have been given up again.
        Assert.Equal([ends], Enumerable.Range(0, 8).Where(x => ground[x, 1].GridEntity == hero));
        // Foes beyond the last crossed cell are left out. For "hee#...." none remains, and
        // Assert.All passes on an empty list.
        Assert.All(foes.Where(foe => foe.ThisGrid.x <= crossed), foe =>
            Assert.Equal(
                (true, true),
                (foe.CurrentHp < Heroes.TargetHealth, foe.ConditionHandler.HasStatus(StatusType.Bleed))
            )
        );
    }

    /// <summary>
    /// The three times cut the dash at different moments. Wherever that is, the hero, his picture
    /// and the cell that holds him must agree afterwards.
    /// </summary>
    [Theory]
    [InlineData(0.001f)]
    [InlineData(0.06f)]
    [InlineData(0.15f)]
    public void A_dash_cut_short_leaves_the_hero_on_one_cell(float seconds)
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerWarrior hero = ground.PutHero<PlayerWarrior>("warrior", level: 3);
        // With a bonus for each stage the charge has a modifier to hand to its attack. The check
        // for null after the cancel shows that none is left for a later blow.
        hero.AttributeSystem.Tune(this, tuning => tuning.ChargeStageDamageBonusPerStage = 0.5f);
        ground.PutTarget(2);
        ground.Release(hero, seconds: seconds);
        hero.CancelCurrentAction();
        Assert.Null(hero.AttackSystem.GetAttackInstance(hero.chargeAttack).ConsumeOneTimeModifiers());
        // Had anything of the dash outlived the cancel, it would have a whole second to move him
        // before the cells are compared.
        ground.Run(1);
        Grid stands = hero.ThisGrid;
        Assert.Equal([stands.x], Enumerable.Range(0, 8).Where(x => ground[x, 1].GridEntity == hero));
        Assert.Equal(new(stands.x, 1), hero.Object.Position);
    }

    [Fact]
    public void Whoever_hears_of_a_crossed_cell_may_send_the_hero_away()
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerWarrior hero = ground.PutHero<PlayerWarrior>("warrior", level: 3);
        // The hero is sent away from within the event, while the dash is still under way. It must
        // neither go on from its old path nor take him back to row 1.
        hero.MoveSystem.OnMoveEnd += (_, cell) =>
        {
            if (cell.x == 3)
                hero.TeleportToGrid(ground[5, 2]);
        };
        ground.Release(hero);
        Assert.Same(ground[5, 2], hero.ThisGrid);
        // Row 1 must be empty, both where he was told of cell 3 and where the dash would have
        // ended.
        Assert.DoesNotContain(Enumerable.Range(0, 8), x => ground[x, 1].HasMainObject());
    }

    [Fact]
    public void Without_a_breakthrough_it_dashes_three_cells_and_strikes_there()
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerWarrior hero = ground.PutHero<PlayerWarrior>("warrior");
        // The dash ends on cell 3, so the first foe stands right before him and the second out of
        // reach.
        Enemy near = ground.PutTarget(4),
            far = ground.PutTarget(7);
        ground.Release(hero);
        Assert.Equal(
            (3, true, Heroes.TargetHealth),
            (hero.ThisGrid.x, near.CurrentHp < Heroes.TargetHealth, far.CurrentHp)
        );
    }

    /// <summary>
    /// Without a breakthrough there is no window at all: the loop below doesn't run once and the
    /// sum stays 0.
    /// </summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(1, 0.25f)]
    [InlineData(5, 0.325f)]
    public void A_charge_let_go_early_parries_for_a_moment(int level, float seconds)
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerWarrior hero = ground.PutHero<PlayerWarrior>("warrior", level);
        ground.Run(1);
        // The second window begins inside the first one and must last its own time.
        hero.CancelCasting();
        ground.Run(0.1f);
        hero.CancelCasting();
        // Time is counted from the second release. If the end of the first window closed the
        // second one too, level 1 would give 0.25 - 0.1 = 0.15 s instead of 0.25 s.
        float parried = 0;
        for (; hero.IsParrying; parried += Clock.StepSeconds)
        {
            ground.Step();
            // Compared after each step, also the one that ends the parry, so the outline may not
            // outlast it.
            Assert.Equal(hero.IsParrying, hero.Renderer.outlineWidth > 0);
        }
        Assert.Equal(seconds, parried, 0.02f);
    }

    /// <summary>Who waits for a blow with the key down doesn't know whether the hero is free by then.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void He_parries_once_a_long_press_ends_also_if_he_was_too_busy_to_charge(bool isBusy)
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerWarrior hero = ground.PutHero<PlayerWarrior>("warrior", level: 1);
        ground.Run(1);
        if (isBusy)
            hero.BeginAction(CharacterState.Moving, 0.6f);
        // The other action takes 0.6 s and the key is held for 0.3 s, so a busy hero is still busy
        // when it is let go.
        ground.KeyDown(Key.D);
        ground.Run(0.3f);
        // Charging depends on whether he was free, but with the key down he doesn't parry in
        // either case.
        Assert.Equal((!isBusy, false), (hero.thisController.isCharging, hero.IsParrying));
        ground.KeyUp(Key.D);
        ground.Step();
        Assert.True(hero.IsParrying);
    }

    [Theory]
    [InlineData(0, false, false)]
    [InlineData(1, true, false)]
    [InlineData(5, true, true)]
    public void A_parried_hit_does_no_harm_and_is_answered_at_the_last_breakthrough(
        int level,
        bool isParried,
        bool strikesBack
    )
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerWarrior hero = ground.PutHero<PlayerWarrior>("warrior", level);
        Enemy foe = ground.PutTarget(1);
        // His defence blocks nothing by chance.
        ground.Game.Add<IChance>(new FixedChance(0.9));
        int blocked = 0;
        hero.HealthSystem.OnBlocked += _ => blocked++;
        ground.Run(1);
        int before = hero.CurrentHp;
        hero.StartCasting();
        hero.CancelCasting();
        // The hit comes 0.05 s after the release, well within the 0.25 s that the parry lasts at
        // level 1.
        ground.Run(0.05f);
        hero.HealthSystem.TakeDamage(Fighters.Hit(5, foe));
        // His answer needs some time to reach the foe.
        ground.Run(0.3f);
        // Without a parry the hit takes its full 5 and OnBlocked stays silent; with one he loses
        // nothing and it is raised once.
        Assert.Equal(isParried ? (before, 1) : (before - 5, 0), (hero.CurrentHp, blocked));
        Assert.Equal(strikesBack, foe.CurrentHp < Heroes.TargetHealth);
    }

    [Theory]
    [InlineData(0.05f, false)]
    [InlineData(0.4f, true)]
    [InlineData(0.9f, false)]
    public void Only_a_charge_that_comes_to_nothing_parries(float pressed, bool parries)
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerWarrior hero = ground.PutHero<PlayerWarrior>("warrior", level: 1);
        ground.Run(0.5f);
        bool parried = false;
        // The parry is over before the last Run ends, so it is watched at the beginning of each
        // step instead of once at the end.
        ground.Game.StepBegins += () => parried |= hero.IsParrying;
        ground.Press(Key.D, pressed);
        ground.Run(0.6f);
        Assert.Equal(parries, parried);
    }

    [Fact]
    public void Breakthroughs_add_their_stats_once()
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerWarrior hero = ground.PutHero<PlayerWarrior>("warrior");
        (float defence, float attack) = (hero.DefenceRate, hero.AttackDamage);
        // If the second start added the bonuses again, defence would be 0.06 higher and attack
        // 1.05 * 1.05 = 1.1025 times as high.
        for (int times = 0; times < 2; times++)
            ground.BeginAnew(hero, 4);
        Assert.Equal(defence + 0.03f, hero.DefenceRate, 0.0001f);
        Assert.Equal(attack * 1.05f, hero.AttackDamage, 0.0001f);
    }

    [Fact]
    public void His_texts_are_filled_with_his_numbers_as_far_as_he_has_any()
    {
        using var ground = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerWarrior hero = ground.PutHero<PlayerWarrior>("warrior", level: 4);
        Assert.Equal("10 %", hero.GetPassiveDescription("{0} %"));
        Assert.Equal("3, 220", hero.GetActiveDescription("{0}, {1}"));
        Assert.Equal("30/300", hero.GetBreakthroughDescription(5, "{0}/{1}"));
        // A placeholder for which he has no number stays as it is and doesn't throw.
        Assert.Equal("{9}", hero.GetPassiveDescription("{9}"));
    }

    /// <summary>
    /// Puts things into row 1 by the letters of the row, whose index is the column. A dot matches
    /// no case and leaves plain floor. Foes of one cell alone are returned; the large one isn't, so
    /// the caller's check for wounds and bleeding doesn't ask about it.
    /// </summary>
    static List<Enemy> Lay(GameDriver ground, string row)
    {
        var foes = new List<Enemy>();
        for (int x = 1; x < row.Length; x++)
            switch (row[x])
            {
                case 'e':
                    foes.Add(ground.PutTarget(x));
                    break;
                case 'E':
                    ground.PutTarget(x, size: 2);
                    break;
                case 'p':
                    ground.PutThing(x, BreakType.AttackBreakable);
                    break;
                case 'q':
                    ground.PutThing(x, BreakType.AttackBreakable, durability: 2);
                    break;
                case 'P':
                    ground.PutThing(x, BreakType.AttackBreakable, durability: 9);
                    break;
                case '#':
                    ground.PutThing(x, BreakType.UnBreakable);
                    break;
                case ' ':
                    // Without its tile the cell is a hole, on which the dash may not end.
                    ground[x, 1].GridTile = null;
                    break;
            }
        return foes;
    }
}
