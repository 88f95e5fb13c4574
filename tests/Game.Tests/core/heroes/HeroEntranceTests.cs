/*
 * Checks how GameManager puts a hero on the grid and takes him off it: SpawnPlayerAt for a new
 * one, RelocatePlayer for a move, HydrateAndPlace for a placing that may keep his health, and
 * RemovePlayer. Each test has a GameDriver of its own, whose cells are read as _ground[x, y]. The
 * hero's ThisGrid and the entity in the cell are two records of the same fact, so the tests look
 * at one or both of them after a move.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class HeroEntranceTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start();
    readonly GameManager _game;
    readonly SaveLoadDataManager _save;

    public HeroEntranceTests() => (_game, _save) = (_ground.Find<GameManager>(), _ground.Find<SaveLoadDataManager>());

    public void Dispose() => _ground.Dispose();

    /// <summary>
    /// Looks him up at every use. TakeOutOf spawns a second hero between its passes, and the
    /// actions handed to it must reach that one.
    /// </summary>
    Player Hero => _game.ActivePlayer ?? throw new InvalidOperationException("There is no hero.");

    [Fact]
    public void A_hero_who_takes_a_step_is_taken_out_of_it() =>
        TakeOutOf(() => Assert.True(Hero.PerformMoveAction(_ground[Hero.ThisGrid.x + 1, 1])));

    /// <summary>From the third breakthrough on the dash pierces whoever stands in its way.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void A_hero_who_dashes_is_taken_out_of_it(int breakthrough) =>
        TakeOutOf(
            () =>
            {
                Hero.StartCasting();
                Hero.PerformSkillActionFromCasting(Hero.GetChargeAttack(1), chargeSkillLevel: 1);
            },
            breakthrough
        );

    [Fact]
    public void A_hero_comes_as_near_as_he_can()
    {
        // Enemies stand on (3, 3), (4, 3) and (5, 3), so the wanted cell and its neighbours in the
        // row are taken. Of the free cells one step away, (4, 2) is the one that is chosen.
        for (int x = 3; x <= 5; x++)
            _ground.Put<Enemy>("panic", x, 3);
        Spawn(4, 3);
        Assert.Equal(new Vector2Int(4, 2), Hero.ThisGrid.pos);

        // No cell is free for three cells around.
        for (int x = 0; x < 9; x++)
        for (int y = 0; y < 7; y++)
            if (_ground[x, y].GridEntity is null)
                _ground.Put(new GridFeature { breakType = BreakType.UnBreakable, maxDurability = 1 }, x, y);
        // With no free cell in reach he keeps the one he has.
        _game.RelocatePlayer(Hero, At(4, 3));
        Assert.Equal(new Vector2Int(4, 2), Hero.ThisGrid.pos);
    }

    [Fact]
    public void A_hero_who_goes_on_keeps_the_health_that_he_has()
    {
        Runs.Begin(_save);
        Spawn(1, 1);
        // The blow and the shield set him apart from a fresh hero, so a reset by HydrateAndPlace
        // would be noticed.
        Hero.HealthSystem.TakeDamage(Fighters.Hit(30));
        Hero.HealthSystem.AddShield(12);
        int hp = Hero.CurrentHp;
        int shield = Hero.CurrentShield;
        _game.HydrateAndPlace(Hero, At(1, 1), preserveCombatVitals: true);
        Assert.Equal((hp, shield, _ground[1, 1]), (Hero.CurrentHp, Hero.CurrentShield, Hero.ThisGrid));
    }

    /// <summary>
    /// A skin that was won is worn, and one that was not gives way to skin 0. Skin 9 ends at 0
    /// although it is listed as won. A request of -1 takes the saved selection, which the test sets
    /// to 1.
    /// </summary>
    [Theory]
    [InlineData(1, "1", 1)]
    [InlineData(1, "", 0)]
    [InlineData(9, "9", 0)]
    [InlineData(-1, "1", 1)]
    public void A_hero_wears_only_what_he_has_won(int requested, string won, int worn)
    {
        _game.currentPlayerType = PlayerType.Mage;
        _save.Local.characterSkinSelections.Add(new() { type = PlayerType.Mage, selectedSkinIndex = 1 });
        // The old entry goes first, so that the list holds a single one for this hero. Each digit
        // of won becomes an index, so "9" gives [9] and "" an empty list.
        _save.Server.characterProgress.RemoveAll(hero => hero.type == PlayerType.Mage);
        _save.Server.characterProgress.Add(
            new()
            {
                type = PlayerType.Mage,
                isUnlocked = true,
                unlockedSkinIndices = [.. won.Select(skin => skin - '0')],
            }
        );
        _game.SpawnPlayerAt(At(1, 1), requested);
        Assert.Equal(
            DataManager.Instance.PlayerDB.GetPlayerByType(PlayerType.Mage).GetSkinPrefab(worn),
            Hero.Object.Get<PoolKeyHolder>().PrefabKey
        );
    }

    [Fact]
    public void A_hero_goes_although_a_listener_fails()
    {
        Spawn(1, 1);
        SceneObject body = Hero.Object;
        EventManager.Instance.OnPlayerDespawned += static _ => throw new InvalidOperationException("It fails.");
        _game.RemovePlayer(Hero);
        Assert.Equal((null, null, false), (_game.ActivePlayer, _ground[1, 1].GridEntity, body.IsAlive));
        _ground.Log.Errors.Clear();
    }

    /// <summary>The hero is moved elsewhere in the midst of what he has begun, and holds no cell on his way.</summary>
    void TakeOutOf(Action begin, int breakthrough = 0)
    {
        // The first pass moves the hero with RelocatePlayer, the second with HydrateAndPlace; each
        // begins with a new hero on (1, 1).
        foreach (bool isMadeAnew in new[] { false, true })
        {
            if (_game.ActivePlayer is { } last)
                _game.RemovePlayer(last);
            Spawn(1, 1);
            _ground.BeginAnew(Hero, breakthrough);
            begin();
            _ground.Run(0.1f);
            // He must have left his place already, or there would be no movement to take him out
            // of.
            Assert.NotEqual(new Vector2(1, 1), Hero.Object.Position);

            if (isMadeAnew)
                _game.HydrateAndPlace(Hero, At(6, 4), preserveCombatVitals: false);
            else
                _game.RelocatePlayer(Hero, At(6, 4));
            // Gives a movement that was not stopped the time to drag him back to its own goal.
            _ground.Run(1);
            Assert.Equal((_ground[6, 4], new Vector2(6, 4)), (Hero.ThisGrid, Hero.Object.Position));
            for (int x = 0; x < 6; x++)
                Assert.Equal((null, null), (_ground[x, 1].GridEntity, _ground[x, 1].ReservedBy));
        }
    }

    void Spawn(int x, int y) => _game.SpawnPlayerAt(At(x, y), 0);

    static CharacterSpawnData At(int x, int y) => new(0, new(x, y, 0), "");
}
