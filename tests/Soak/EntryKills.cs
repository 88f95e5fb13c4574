using System.Text.Json;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Somebody taps his way into special modes over a bad line, and the power goes between the tap and the first room. At the next
/// start each payment must have come back, once.
/// </summary>
static class EntryKills
{
    const float LongestSecondsToRoom = 7;

    static readonly IReadOnlyList<GameModeType> _modes = [GameModeType.GoldenGhoul, GameModeType.Stardust];

    [Trial("--entry-kills", "taps its way into special modes, cuts the power before the first room, and counts the keys")]
    public static int Run(int kills = 250, int seed = 1)
    {
        var (chance, wall, files) = (new Random(seed), new RestedClock(), new ForgetfulFiles());
        using var server = new OwnServer(wall);
        (int wrong, int paid, int inRun) = (0, 0, 0);
        for (int i = 0; i < kills; i++)
        {
            // The next day has new keys.
            wall.Rest(wall.GetUtcNow().Date.AddDays(1).AddHours(3) - wall.GetUtcNow().UtcDateTime);
            GameModeType mode = _modes[chance.Next(_modes.Count)];
            string before;
            using (GameDriver driver = Start())
            {
                before = Keys(driver);
                DoubleEntryConfirmPopupUI way = Open(driver, mode, stake: chance.Next(3));
                Disturb(driver);
                driver.Click(way.confirmButton);
                bool closesMeanwhile = chance.Next(4) == 0;
                for (double latest = driver.Game.Clock.RealTime + chance.NextDouble() * LongestSecondsToRoom; driver.Game.Clock.RealTime < latest;)
                {
                    driver.Step();
                    if (!closesMeanwhile || !way.IsOpen) continue;
                    way.Close();
                    closesMeanwhile = false;
                }
                if (EventAttemptPendingStore.Current is { serverCharged: true }) paid++;
                if (driver.Find<GameManager>().CurrentState == GameManager.GameState.InRun) inRun++;
                driver.Log.Errors.Clear();
            }
            files.Restart(chance);
            using (GameDriver driver = Start())
            {
                string after = Keys(driver);
                if (after != before || EventAttemptPendingStore.Current is not null)
                {
                    wrong++;
                    Console.Error.WriteLine($"kill {i}, {mode}: {before} became {after}, open={EventAttemptPendingStore.Current?.attemptId}");
                }
                wrong += driver.Log.Errors.Count;
                foreach (string error in driver.Log.Errors) Console.Error.WriteLine($"kill {i}: {error}");
                driver.Log.Errors.Clear();
            }
            files.Restart(chance);
        }
        Console.WriteLine(JsonSerializer.Serialize(new { kills, seed, paid, inRun, wrong }));
        return wrong == 0 ? 0 : 1;

        GameDriver Start()
        {
            const int AllStages = 20, Astra = 2 * AstraLevels.ForGift;
            GameDriver game = GameDriver.Start("1.Game", seed: chance.Next(), files: files, server: new LastingServer(server), wallClock: wall);
            game.SignIn();
            Task opened = server.MarkDeveloper(AuthRuntimeContext.Instance.FirebaseUid!), settled = EventAttemptPendingStore.RetryAbandonedV2RefundsAsync(); // Signed in by now.
            game.StepUntil(() => opened.IsCompleted && settled.IsCompleted && game.Find<GameManager>() is { CurrentState: GameManager.GameState.Camp, onTransition: false }, 60);
            game.Ask(_ => game.Find<UserCurrencyManager>().RefreshKeysFromCloudAsync(showLoading: false));
            ServerAuthorityData known = game.Find<SaveLoadDataManager>().Server;
            (known.highestNormalStageCleared, known.astraAttackLevel) = (AllStages, Astra);
            game.Find<ShopManager>().ApplyMembershipCache(long.MaxValue, null, long.MaxValue, null);
            return game;
        }

        static string Keys(GameDriver game) => game.Ask(BackendClients.Wallet.GetKeysAsync) is var keys ? $"{keys.goldenKey} {keys.dimensionKey} {keys.rootKey}" : "";

        static DoubleEntryConfirmPopupUI Open(GameDriver game, GameModeType mode, int stake)
        {
            PopupCanvasManager hub = game.Find<PopupCanvasManager>();
            hub.CloseTutorialContentsOpenPopup();
            DoubleEntryConfirmPopupUI way = Popups.Get<DoubleEntryConfirmPopupUI>();
            way.Open(mode);
            game.Run(0.6f);
            for (; stake > 0; stake--) game.Click(way.stake.more);
            return way;
        }

        void Disturb(GameDriver game)
        {
            switch (chance.Next(6))
            {
                case 0: game.Server.LostAnswers = 1; break;
                case 1: game.Server.LostRequests = 1; break;
                case 2: game.Server.IsDouble = true; break;
                case 3: game.Server.DelaySeconds = chance.NextDouble() * 3; break;
            }
        }
    }
}
