/*
 * Checks which parts of a run survive a new room, a death and a restart. The disk outlives the
 * game: Reopen finishes one game, loads the next from the same disk and puts the save into the
 * runtime. Spawn then builds the manager, a floor of three cells and the hero by hand in the
 * current game, so it has to be called again after each Reopen.
 */
using Engine;
using Xunit;

/// <summary>What a hero keeps through rooms, deaths and a closed game.</summary>
public sealed class PlayerRunTests : IDisposable
{
    readonly ForgetfulFiles _disk = new();
    SavedGame _game;

    public PlayerRunTests()
    {
        _game = new SavedGame(_disk).Load();
        Runs.Begin(_game.Save);
    }

    /// <summary>
    /// It is looked up anew at each use, so after Reopen it belongs to the new game.
    /// </summary>
    SaveLoadDataManager.PlayerRuntime Kept => _game.Save.Runtime.player1;

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(true, 40, 40)]
    [InlineData(true, 0, 100)]
    [InlineData(false, 40, 100)]
    public void A_run_gives_back_the_health_that_it_kept(bool isInRun, int kept, int hp)
    {
        const int Shield = 15;
        // Kept health counts only in a run and only above zero; otherwise he starts with 100. The
        // shield is kept in all three cases.
        _game.Save.ActiveRun.runInProgress = isInRun;
        (Kept.hp, Kept.shield) = (kept, Shield);
        Player hero = Spawn();
        Assert.Equal((hp, Shield, true), (hero.CurrentHp, hero.CurrentShield, hero.RuntimeInitializationSucceeded));
        Assert.Equal((hp, Shield), (Kept.hp, Kept.shield));
        // The shield of 15 takes its part of the 25 first, so 10 are left for the health: 40
        // becomes 30, and the runtime follows at once.
        hero.HealthSystem.TakeDamage(Fighters.Hit(25));
        Assert.Equal((hp - 10, 0), (Kept.hp, Kept.shield));
    }

    [Fact]
    public void Another_room_changes_nothing()
    {
        Player hero = Spawn();
        hero.HealthSystem.TakeDamage(Fighters.Hit(30));
        // The shield comes after the hit, or it would soak up 12 of the 30 and leave more than 70.
        hero.HealthSystem.AddShield(12);
        hero.PlayerInitializeFromRuntime(GridRepository.Instance.GetGridAt(2, 0), preserveCombatVitals: true);
        hero.CompletePendingBingoHealthRestore();
        Assert.Equal((70, 12, new Vector2Int(2, 0)), (hero.CurrentHp, hero.CurrentShield, hero.ThisGrid.pos));
        Assert.False(GridRepository.Instance.GetGridAt(0, 0).HasMainObject());
    }

    [Fact]
    public void Closing_the_game_before_the_answer_brings_nobody_back()
    {
        Player hero = Spawn();
        Kill(hero);
        // No screen is here to ask on, so the run would end while the disk still works.
        hero.Object.IsOn = false;
        Reopen();
        hero = Spawn();
        // He comes back with no health but not finally dead, because the question whether to rise
        // is still open.
        Assert.Equal((0, false, true), (hero.CurrentHp, hero.IsDie, Kept.isDefeated));
        hero.Resurrect(20, 2);
        Assert.Equal((20, false), (hero.CurrentHp, Kept.isDefeated));

        Reopen();
        hero = Spawn();
        // The used revival was saved too, so the next death is final at once, unlike the first.
        Assert.Equal((20, false), (hero.CurrentHp, hero.ResurrectionAvailable));
        Kill(hero);
        Assert.True(hero.IsDie);
    }

    /// <summary>The question stops time, and with it whatever is saved a little later.</summary>
    [Theory]
    [InlineData(false, 0)]
    [InlineData(true, 20)]
    public void A_power_cut_undoes_neither_a_death_nor_the_one_way_back(bool hasRisen, int hp)
    {
        var saved = new TaskCompletionSource<int>();
        _game.Save.OnLocalSaved += kept =>
        {
            // Other saves may come in between, so only one with the expected pair counts: defeated
            // and not yet revived, or revived and no longer defeated. The clock is paused, so it
            // cannot depend on game time.
            if ((kept.activeRun.player.isDefeated, kept.activeRun.player.isReviveUsed) == (!hasRisen, hasRisen))
                saved.TrySetResult(kept.activeRun.player.currentHp);
        };
        Player hero = Spawn();
        _game.Game.Clock.Pause(this);
        Kill(hero);
        if (hasRisen)
            hero.Resurrect(20, 2);
        Assert.Equal(hp, _game.Await(saved.Task));
    }

    [Theory]
    [InlineData(GameModeType.Normal, false, false)]
    [InlineData(GameModeType.Normal, true, true)]
    [InlineData(GameModeType.Classic, false, true)]
    [InlineData(GameModeType.BorderBlockade, false, true)]
    public void Not_every_death_can_be_undone(GameModeType mode, bool isForced, bool isFinal)
    {
        // The mode is set before he is made. In the normal mode only a forced death is final; in
        // the other two an ordinary one is as well.
        _game.Save.Progress.gameMode = mode;
        Player hero = Spawn();
        if (isForced)
            hero.ForceKill();
        else
            Kill(hero);
        Assert.Equal((isFinal, isForced), (hero.IsDie, hero.IsForcedDeathInProgress));
    }

    static void Kill(Player hero) => hero.HealthSystem.TakeDamage(Fighters.Hit(1000));

    /// <summary>
    /// The old game must finish its saving before it is disposed of, since the new one reads from
    /// the same disk.
    /// </summary>
    void Reopen()
    {
        Assert.True(_game.Finish());
        _game.Dispose();
        _game = new SavedGame(_disk).Load();
        _game.Save.LoadSaveIntoRuntime();
    }

    Player Spawn()
    {
        new SceneObject("Game").Add(new GameManager()).SetState(GameManager.GameState.InRun);
        var cells = new GridRepository();
        _game.Game.Add(cells);
        _game.Game.Add(GameDriver.SharedContent);
        cells.Initialize(new Grid?[3, 1]);
        for (int x = 0; x < 3; x++)
            new SceneObject("Floor").Add(new Floor()).Initialize(cells.GetGridAt(x, 0));
        // He stays switched off until all his components are added and completed, so none of them
        // starts with a part missing. Only then is he placed on the first cell.
        var at = new SceneObject("Hero") { IsOn = false };
        at.Add(new HealthSystem { faction = Faction.Player });
        at.Add(new PlayerMove());
        Player hero = at.Add(new Player { data = Fighters.Body() });
        Bodies.Complete(at);
        at.IsOn = true;
        hero.PlayerInitializeFromRuntime(cells.GetGridAt(0, 0));
        return hero;
    }
}
