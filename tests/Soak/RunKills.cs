using System.Text.Json;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Server;

/// <summary>
/// A game in which heroes fall on the fourth floor, one run after the other, and that is killed at any moment. The next start must
/// find the account as it was, and each of those runs paid once.
/// </summary>
static class RunKills
{
    static readonly IReadOnlyList<PlayerType> _heroes = [PlayerType.Warrior, PlayerType.Mage, PlayerType.Kaen, PlayerType.Karon, PlayerType.Tsubaki];

    const int Players = 4, Floor = 3, SeedsOfARun = 150, RunsEach = 2;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance!; // Part of every game.
    static GameManager Manager => GameManager.Instance!; // As above.

    public static async Task<int> Run(int kills)
    {
        Content content = ServerContent.Read();
        Economy economy = content.Get<Economy>(Economy.ResourceName);
        (economy.stamina.most, economy.fastestFloorSeconds, economy.firstHeroes) = (1_000_000, 0.001f, [.. _heroes]);
        await using GameServer server = await GameServer.Start(new() { Content = content });
        Books[] books = await Task.WhenAll(Enumerable.Range(0, Players).Select(player => Task.Run(() => Live(server.Address, player, kills / Players))));
        bool isRight = books.All(one => one is { Lost: 0, Wrong: 0, SetAside: 0 } && one.OnDevice == one.Runs * SeedsOfARun && one.OnServer == one.OnDevice);
        Console.WriteLine(JsonSerializer.Serialize(new { kills = kills / Players * Players, runs = books.Sum(one => one.Runs), isRight, books }));
        return isRight ? 0 : 1;
    }

    static Books Live(Uri server, int player, int kills)
    {
        string folder = Directory.CreateTempSubdirectory("soak-runs-").FullName;
        (int runs, int lost, int wrong) = (0, 0, 0);
        for (int kill = 0; kill < kills; kill++)
        {
            int finished = QueueKills.LiveOnce("--fall", folder, server, runs + RunsEach, seed: kill * Players + player);
            using Game game = Kills.Start(folder, out SaveLoadDataManager save);
            int found = save.Server.deathCount;
            if (found < Math.Max(runs, finished)) lost++;
            // The next hero is chosen a moment before the run ends.
            PlayerType hero = save.GetSavedPlayerType();
            if (save.Server.starSeed != found * SeedsOfARun || hero != HeroAfter(found) && hero != HeroAfter(found + 1)) wrong++;
            runs = found;
        }
        using GameDriver driver = Start(folder, server, player);
        for (int seconds = 0; seconds < 600 && DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Instance.FirebaseUid).Count > 0; seconds++) driver.Run(1);
        int onDevice = Save.Server.starSeed;
        driver.Ask(_ => UserCurrencyManager.Instance!.SyncBalancesAsync(silent: true)); // Part of every game.
        int setAside = Directory.GetFiles(folder, "*.broken-*").Length + Directory.GetFiles(folder, "*deadletter*").Length;
        int onServer = Save.Server.starSeed;
        Directory.Delete(folder, recursive: true);
        driver.Log.Errors.Clear();
        return new(runs, lost, wrong, setAside, onDevice, onServer);
    }

    /// <summary>Tells how many runs are on the disk, each time when it knows.</summary>
    public static int FallUntilKilled(string folder, Uri server, int seed)
    {
        using GameDriver driver = Start(folder, server, seed);
        while (true)
        {
            driver.Log.Errors.Clear();
            Manager.OnStageClear();
            driver.StepUntil(() => Manager is { CurrentState: GameManager.GameState.InRun, onTransition: false } && Manager.CurrentRoomPhase != GameManager.RoomPhase.None, 20);
            Save.Progress.currentFloorInStage = Floor;
            Save.ApplySelectedPlayerType(HeroAfter(Save.Server.deathCount + 1));
            Manager.ActivePlayer?.ForceKill();
            driver.StepUntil(() => GoesHome(driver), 30);
            driver.FinishSaving();
            Console.WriteLine(Save.Server.deathCount);
        }
    }

    static bool GoesHome(GameDriver driver)
    {
        if (driver.Find<TransitionCanvasManager>() is { resultPanel.defeatConfirmButton: { Object.IsActive: true, isPressable: true } goOn }) driver.Click(goOn);
        return Manager is { CurrentState: GameManager.GameState.Camp, onTransition: false } && !driver.Find<TransitionCanvasManager>().IsCovered;
    }

    static GameDriver Start(string folder, Uri server, int seed)
    {
        GameDriver driver = GameDriver.Start("1.Game", seed: seed, files: new FolderFiles(folder), server: new SocketsHttpHandler(), wallClock: TimeProvider.System);
        BackendEndpoints.SetRuntimeOverride($"{server}");
        Task entry = GuestEntry.SignInAsync();
        driver.StepUntil(() => entry.IsCompleted && Manager is { CurrentRoom: not null, onTransition: false }, 60);
        driver.Ask(_ => driver.Find<UserCurrencyManager>().RefreshSatietyFromCloudAsync(showLoading: false));
        return driver;
    }

    /// <summary>Another one plays after each run.</summary>
    static PlayerType HeroAfter(int runs) => _heroes[runs % _heroes.Count];

    sealed record Books(int Runs, int Lost, int Wrong, int SetAside, int OnDevice, int OnServer);
}
