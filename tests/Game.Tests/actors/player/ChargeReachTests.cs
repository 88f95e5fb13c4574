/*
 * Checks the cells that light up while a hero charges, to show how far he reaches. The tests hold
 * a key, read the lit cells through Shown, let go and in some cases compare them with the foes
 * that were really hurt. Besides the reach itself they cover when the cells are shown: for a hero
 * not yet known, or for a foe too far away, but not in the camp or on walls.
 */
using Engine;
using Xunit;

public sealed class ChargeReachTests
{
    /// <summary>An archer, who shoots as long as he holds, shows it too.</summary>
    [Theory]
    [InlineData("warrior", 4)]
    [InlineData("warrior", 9, 3)]
    [InlineData("archer", 3)]
    [InlineData("archer", 4, 4)]
    public void A_new_hero_shows_how_far_he_reaches_until_he_is_known(string name, int cells, int level = 0)
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.LayFloor(12, 12);
        Player hero = driver.Put<Player>(name, 2, 4);
        driver.Reach(hero.playerType, level);
        // Five charges make a hero known. At the sixth the expected range has no cells, so nothing
        // may light up.
        for (int held = 0; held < 6; held++)
        {
            driver.KeyDown(Key.D);
            driver.Run(0.4f);
            // The cells must follow each other without a gap, beginning right beside him.
            int[] reached = [.. Enumerable.Range(hero.ThisGrid.x + 1, held < 5 ? cells : 0)];
            Assert.Equal(reached, Shown(driver).Select(static cell => cell.x).Order());
            driver.KeyUp(Key.D);
            driver.Run(1);
            Assert.Empty(Shown(driver));
        }
    }

    /// <summary>However well the player knows her, he couldn't see otherwise why nobody is hit.</summary>
    [Theory]
    [InlineData(7, true)]
    [InlineData(4, false)]
    public void Whoever_shoots_at_a_foe_too_far_away_is_shown_it(int cells, bool isShown)
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.LayFloor(12, 12);
        Player hero = driver.Put<Player>("silvia", 2, 4);
        // With five charges stored she counts as known, so cells can light up just because the foe
        // is out of reach.
        Game.Of<KeyValueStore>().SetInt($"charges_of_{hero.playerType}", 5);
        driver.PutTarget(2 + cells, 4);
        driver.KeyDown(Key.D);
        driver.Run(0.4f);
        Assert.Equal(isShown, Shown(driver).Any());
    }

    [Fact]
    public void No_cells_lie_in_the_camp_or_on_walls()
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.LayFloor(12, 12);
        driver.Put<Player>("warrior", 2, 4);
        var wall = new SceneObject("Wall").Add<RoomWall>();
        wall.Initialize(driver[4, 4]);
        // The wall at column 4 takes its own cell out, but the reach goes on behind it.
        Assert.Equal([new(3, 4), new(5, 4), new(6, 4)], Held().OrderBy(static cell => cell.x));
        GameManager.Instance.SetState(GameManager.GameState.Camp);
        Assert.Empty(Held());

        // Presses the key once and copies the cells while it is down. The wait afterwards lets the
        // charge end, so the next call starts afresh.
        Vector2Int[] Held()
        {
            driver.KeyDown(Key.D);
            driver.Run(0.4f);
            Vector2Int[] shown = [.. Shown(driver)];
            driver.KeyUp(Key.D);
            driver.Run(1);
            return shown;
        }
    }

    /// <summary>These strike all around them, some of them wider once they have gathered strength.</summary>
    [Theory]
    [InlineData("dwarf")]
    [InlineData("kaen")]
    [InlineData("tsubaki")]
    [InlineData("dudi", 1)]
    [InlineData("dudi", 4)]
    [InlineData("e100", 10.1f)]
    [InlineData("kaen", 0, 2.6f)]
    [InlineData("tsubaki", 0, 2.6f)]
    public void It_shows_each_cell_on_which_a_foe_is_struck(string name, float gathered = 0, float seconds = 1.3f)
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.LayFloor(9, 9);
        Player hero = driver.Put<Player>(name, 4, 4);
        List<Enemy> foes = [];
        // Four cells each way from (4, 4) cover the whole floor of nine by nine. The hero's own
        // cell isn't free and gets no foe.
        foreach (Grid cell in new CellSquare(hero.ThisGrid, 4))
            if (cell.IsFree)
                foes.Add(driver.PutTarget(cell.x, cell.y));
        driver.BeginFight([.. foes]);
        // The pattern in the condition ends the loop at once for any other hero; PlayerDudi gets
        // one soul per round.
        for (int soul = 0; hero is PlayerDudi dudi && soul < gathered; soul++)
            dudi.AddSoul();
        // For this hero the gathered number is a time that has to pass, here 10.1 s, and not a
        // count.
        if (hero is PlayerE100)
            driver.Run(gathered);
        driver.KeyDown(Key.D);
        driver.Run(seconds);
        HashSet<Vector2Int> shown = [.. Shown(driver)];
        // Places are noted before the blow, as it may push a foe away. They keep the order of
        // foes, so the index below finds the foe that stood there.
        Vector2Int[] stand = [.. foes.Select(static foe => foe.ThisGrid.pos)];
        driver.KeyUp(Key.D);
        driver.Run(1);
        // Both sets must be equal: a lit cell whose foe is unhurt fails as much as a foe hurt on a
        // dark cell.
        Assert.Equal(shown, stand.Where((_, foe) => foes[foe].CurrentHp < Heroes.TargetHealth).ToHashSet());
    }

    /// <summary>From the first breakthrough on two more of her fireballs fly aslant.</summary>
    [Theory]
    [InlineData(0, 3, 3, false)]
    [InlineData(1, 3, 3, true)]
    [InlineData(1, -5, 4, true)]
    [InlineData(1, 1, 3, false)]
    public void It_shows_where_a_mage_strikes(int level, int aside, int ahead, bool isStruck)
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.LayFloor(13, 9);
        driver.Reach(PlayerType.Mage, level);
        Player hero = driver.Put<Player>("mage", 6, 1);
        // She stands at (6, 1) and strikes upwards. The foe at (9, 4) is missed at level 0 and
        // struck at level 1, while the one at (7, 4) stands between the paths.
        Enemy foe = driver.PutTarget(6 + aside, 1 + ahead);
        driver.KeyDown(Key.W);
        driver.Run(1);
        // The same answer is expected of the lit cells now and of the foe's health after the
        // release, so what is shown can't differ from what is struck.
        Assert.Equal(isStruck, Shown(driver).Contains(foe.ThisGrid.pos));
        driver.KeyUp(Key.W);
        driver.Run(1);
        Assert.Equal(isStruck, foe.CurrentHp < Heroes.TargetHealth);
    }

    /// <summary>Her cells are those of fireballs, which don't fly any more after the second stage.</summary>
    [Fact]
    public void Meteors_strike_behind_a_mage_too_and_show_no_cells()
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.LayFloor(13, 9);
        driver.Reach(PlayerType.Mage, 5);
        Player hero = driver.Put<Player>("mage", 6, 4);
        // She aims upwards, and the foe stands two rows behind her.
        Enemy foe = driver.PutTarget(6, 2);
        driver.KeyDown(Key.W);
        driver.Run(1);
        // After 1 s fireballs are due: cells are lit and the foe is out of reach. After 2.5 s it
        // is the other way round.
        Assert.Equal((true, false), (Shown(driver).Any(), hero.ReachesFoe));
        driver.Run(1.5f);
        Assert.Equal((false, true), (Shown(driver).Any(), hero.ReachesFoe));
        driver.KeyUp(Key.W);
        driver.Run(1.5f);
        Assert.True(foe.CurrentHp < Heroes.TargetHealth);
    }

    /// <summary>
    /// The search runs anew each time the result is read. Whoever needs the cells after the key is
    /// up must copy them before.
    /// </summary>
    static IEnumerable<Vector2Int> Shown(GameDriver driver) =>
        driver
            .FindAll<Sprite>()
            .Where(static one => one.Object.Name == "ReachCell")
            .Select(static one => new Vector2Int((int)one.Object.Position.X, (int)one.Object.Position.Y));
}
