/*
 * Sets up a signed-in game with a wall clock and a server, by default an hour after the lantern
 * event has begun, and offers the steps that tests play: begin a run, pick up lanterns, end the
 * run, ask the server what it has counted. The steps act on the present run, which lives in the
 * save and in GenericEventRuntime, so they have to come in that order. Files, clock and server can
 * be handed in, so that a second night goes on where a first one stopped.
 */
using System.Globalization;
using Engine;
using OutGame.Backend;

/// <summary>A run while foes carry lanterns, with the real server.</summary>
sealed class LanternNight : IDisposable
{
    public const string Currency = "HalloweenEventCurrency";

    readonly OwnServer _server;
    readonly bool _isOwnServer;

    public LanternNight(
        bool begins = true,
        IFiles? files = null,
        OwnServer? server = null,
        WallClock? clock = null,
        string language = "en"
    )
    {
        Clock = clock ?? new(Begin.AddHours(1));
        _server = server ?? new OwnServer(Clock);
        // A server that was handed in belongs to the test, which may play another night on it, so
        // Dispose leaves it alone.
        _isOwnServer = server is null;
        Driver = GameDriver.Start(
            "ground",
            files: files,
            server: new LastingServer(_server),
            wallClock: Clock,
            language: language
        );
        Clock.Game = Driver.Game;
        Driver.SignIn();
        Save.InitializeFromLocal();
        if (begins)
            BeginRun();
    }

    /// <summary>When the lantern event of autumn 2026 begins.</summary>
    public static DateTimeOffset Begin =>
        DateTimeOffset.FromUnixTimeMilliseconds(
            GameDriver
                .SharedContent.All<ServerEvent>()
                .Single(static one => one.resourceId == "harvest_lanterns")
                .round.At(new DateTimeOffset(2026, 10, 1, 0, 0, 0, TimeSpan.Zero).ToUnixTimeMilliseconds())
                .From
        );

    public GameDriver Driver { get; }
    public WallClock Clock { get; }
    public SaveLoadDataManager Save => Driver.Find<SaveLoadDataManager>();
    public Item Lantern => Driver.Content.Get<Item>(Currency);
    public LootTable Table => DataManager.Instance.LootDB.GetLootTable(LootTableID.Monster_Common);

    /// <summary>The event as the server knows it.</summary>
    public GenericEventStatus? Told =>
        Driver
            .Ask(static ct => BackendClients.GenericEvent.GetActiveEventsAsync(ct, forceRefresh: true))
            .events.Find(static one => one.resourceId == "harvest_lanterns");

    /// <param name="counts">Foes drop lanterns in it.</param>
    public void BeginRun(string name = "run", GameModeType mode = GameModeType.Classic, bool counts = true)
    {
        // Where no lantern can count yet, as with a cut line or a full day, counts has to be
        // false, or the wait at the end would be in vain.
        Runs.Begin(Save, mode: mode);
        Save.ActiveRun.runId = name;
        Save.OpenRunSessionReportBufferIfNeeded("test");
        GenericEventRuntime.BeginCurrentRun();
        Driver.Run(0.5f);
        // The disk works beside the game.
        if (counts)
            Driver.StepUntil(() => GenericEventRuntime.HasActiveMonsterDrop(Table), maxSeconds: 20);
    }

    /// <returns>How many of them counted.</returns>
    public int PickUp(int from, int count) =>
        Enumerable
            .Range(from, count)
            .Count(number =>
                GenericEventRuntime.TryRecordPickup(Lantern, 1, 0, number.ToString(CultureInfo.InvariantCulture))
            );

    /// <summary>
    /// Ends the present run and steps the game until the settlement is done. Wait(1) gives work on
    /// other threads up to a real millisecond between steps, and throws if the settlement has
    /// failed.
    /// </summary>
    public void End(string result)
    {
        Task settled = GenericEventRuntime.SettleCurrentRunAsync(result);
        EmptyRun.ForgetIdentity(Save.ActiveRun);
        // All that was picked up has a write of its own, and steps don't wait for those.
        Driver.StepUntil(() => settled.Wait(1), maxSeconds: 60);
    }

    public void Dispose()
    {
        // The game goes first, because it still talks to the server.
        Driver.Dispose();
        if (_isOwnServer)
            _server.Dispose();
    }
}
