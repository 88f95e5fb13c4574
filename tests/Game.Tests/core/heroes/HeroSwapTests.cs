/*
 * Checks TryChangePlayer, which puts another hero in the place of the active one. The constructor
 * begins a run, spawns the hero on (3, 2) and gives him a blessing, a card and a filled cell on
 * the board, so Loadout reads (1, 1, 1) before a swap. The tests compare it afterwards to see what
 * a swap keeps and what a refused one leaves alone.
 */
using Engine;
using Xunit;

public sealed class HeroSwapTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start();
    readonly GameManager _game;
    readonly SaveLoadDataManager _save;

    public HeroSwapTests()
    {
        _game = _ground.Find<GameManager>();
        _save = _ground.Find<SaveLoadDataManager>();
        Runs.Begin(_save);
        _game.SpawnPlayerAt(new(0, new(3, 2, 0), ""), 0);
        // One blessing on the board shows in two numbers of Loadout: among the hero's own and as a
        // filled cell.
        _ground.Lay(4, new(_ground.Content.All<Bless>().First(), 1));
        _save.Runtime.acquiredKarmaCards.Add(new());
    }

    public void Dispose() => _ground.Dispose();

    (int Blessings, int Cards, int OnBoard) Loadout =>
        (
            _game.ActivePlayer.currentPlayerBlesses.MyArtifacts.Count,
            _save.Runtime.acquiredKarmaCards.Count,
            SavedBoards.Filled(_save.Runtime.bingo3x3)
        );

    /// <summary>
    /// The number kept is expected for all three parts of Loadout: the camp's preparations pass to
    /// the next hero, while a swap within a run clears them.
    /// </summary>
    [Theory]
    [InlineData(GameManager.GameState.Camp, 1)]
    [InlineData(GameManager.GameState.InRun, 0)]
    public void Another_hero_takes_the_place_with_full_health_and_what_the_camp_has_prepared(
        GameManager.GameState state,
        int kept
    )
    {
        _game.SetState(state);
        Player before = _game.ActivePlayer;
        before.Direction = Direction.Left;
        before.HealthSystem.TakeDamage(Fighters.Hit(30));
        // He is a warrior already, so asking for one is refused and changes nothing.
        Assert.False(_game.TryChangePlayer(PlayerType.Warrior, 0));
        Assert.True(_game.TryChangePlayer(PlayerType.Mage, -1));
        Player hero = _game.ActivePlayer;
        Assert.Equal(
            (PlayerType.Mage, Direction.Left, _ground[3, 2], (int)hero.MaxHp, false),
            (hero.playerType, hero.Direction, hero.ThisGrid, hero.CurrentHp, before.IsAlive)
        );
        Assert.Equal((kept, kept, kept), Loadout);
        Assert.Equal((PlayerType.Mage, 1), (_save.GetSavedPlayerType(), GameManager.AllPlayers.Count));
    }

    /// <summary>A newcomer who tries another hero in the camp is still on his way to the gate.</summary>
    [Fact]
    public void The_arrows_lead_the_next_hero_to_the_same_goals()
    {
        var goals = (_ground.Put<Enemy>("panic", 8, 2).Object, _ground.Put<Enemy>("panic", 3, 8).Object);
        _game.ActivePlayer.exitDirectionGuide.Goals = goals;
        Assert.True(_game.TryChangePlayer(PlayerType.Mage, -1));
        _ground.Run(0.1f);
        Assert.Equal(goals, _game.ActivePlayer.exitDirectionGuide.Goals);
    }

    [Theory]
    [InlineData(PlayerType.Total)]
    [InlineData((PlayerType)40)]
    [InlineData(PlayerType.Mage)]
    public void A_hero_who_cannot_come_takes_nothing_away(PlayerType wanted)
    {
        _game.SetState(GameManager.GameState.InRun);
        _game.ActivePlayer.HealthSystem.TakeDamage(Fighters.Hit(30));
        int hp = _game.ActivePlayer.CurrentHp;
        // For the mage, who could come otherwise, the handler takes the cell while his body is
        // being prepared. The warrior must then stand there again with the same health and
        // loadout.
        _ground.Game.Pool.Preparing += TakeCell;
        Assert.False(_game.TryChangePlayer(wanted, -1));
        Assert.Equal(
            (PlayerType.Warrior, hp, (1, 1, 1)),
            (_game.ActivePlayer.playerType, _game.ActivePlayer.CurrentHp, Loadout)
        );

        // Somebody is quicker than the new hero.
        void TakeCell(SceneObject body)
        {
            // Unhooks itself first, so a body that is prepared for the enemy cannot call it again.
            _ground.Game.Pool.Preparing -= TakeCell;
            _ground.Put<Enemy>("panic", 3, 2);
        }
    }

    [Fact]
    public void The_chosen_hero_begins_the_next_game()
    {
        var disk = new ForgetfulFiles();
        // The first pass finds an empty disk and begins with the warrior, then swaps and saves.
        // The second begins with Kaen, whom it can only know from that disk.
        foreach (PlayerType played in new[] { PlayerType.Warrior, PlayerType.Kaen })
        {
            using GameDriver driver = GameDriver.Start("stage", files: disk);
            driver.Run(1);
            Assert.Equal(played, driver.Find<Player>().playerType);
            GameManager.Instance.TryChangePlayer(PlayerType.Kaen, -1);
            driver.FinishSaving();
        }
    }
}
