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
        for (int held = 0; held < 6; held++)
        {
            driver.KeyDown(Key.D);
            driver.Run(0.4f);
            int[] reached = [.. Enumerable.Range(hero.ThisGrid.x + 1, held < 5 ? cells : 0)];
            Assert.Equal(reached, Shown(driver).Select(static cell => cell.x).Order());
            driver.KeyUp(Key.D);
            driver.Run(1);
            Assert.Empty(Shown(driver));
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
    public void It_shows_each_cell_on_which_a_foe_is_struck(string name, float gathered = 0)
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.LayFloor(9, 9);
        Player hero = driver.Put<Player>(name, 4, 4);
        List<Enemy> foes = [];
        foreach (Grid cell in new CellSquare(hero.ThisGrid, 4))
            if (cell.IsFree)
                foes.Add(driver.PutTarget(cell.x, cell.y));
        driver.BeginFight([.. foes]);
        for (int soul = 0; hero is PlayerDudi dudi && soul < gathered; soul++)
            dudi.AddSoul();
        if (hero is PlayerE100)
            driver.Run(gathered);
        driver.KeyDown(Key.D);
        driver.Run(1.3f);
        HashSet<Vector2Int> shown = [.. Shown(driver)];
        Vector2Int[] stand = [.. foes.Select(static foe => foe.ThisGrid.pos)];
        driver.KeyUp(Key.D);
        driver.Run(1);
        Assert.Equal(shown, stand.Where((_, foe) => foes[foe].CurrentHp < Heroes.TargetHealth).ToHashSet());
    }

    static IEnumerable<Vector2Int> Shown(GameDriver driver) =>
        driver
            .FindAll<Sprite>()
            .Where(static one => one.Object.Name == "ReachCell")
            .Select(static one => new Vector2Int((int)one.Object.Position.X, (int)one.Object.Position.Y));
}
