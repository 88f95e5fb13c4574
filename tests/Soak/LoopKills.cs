using System.Text.Json;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The power goes at random moments between the camp and the end of a run. After each restart the account must hold what it held
/// before, or that and the reward of this run, and the server must say the same. The hero that was chosen plays on.
/// </summary>
static class LoopKills
{
    const int Reward = 500;

    [Trial("--loop-kills", "cuts the power between the camp and the end of a run, and looks what the account still has")]
    public static int Run(int kills)
    {
        var (chance, wall, files) = (new Random(5), new RestedClock(), new ForgetfulFiles());
        var server = new OwnServer(wall);
        (int runs, int rewards, int wrong, int known) = (0, 0, 0, 0);
        for (int kill = 0; kill <= kills; kill++)
        {
            wall.Rest(TimeSpan.FromHours(5));
            GameDriver driver = GameDriver.Start("1.Game", seed: kill + 1, files: files, server: new LastingServer(server), wallClock: wall);
            try
            {
                SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
                GameManager game = driver.Find<GameManager>();
                GuestEntry.SignInAsync().Watch("signing in");
                Until(() => game is { CurrentState: GameManager.GameState.Camp, onTransition: false } && AuthRuntimeContext.Instance.FirebaseUid is { Length: > 0 });
                // A run that was cut off is asked about first. Until then the disk keeps its hero.
                Until(() => save.Continues.InFile is null);
                int kept = save.Server.starSeed;
                Until(() => { wall.Rest(TimeSpan.FromSeconds(5)); return DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Instance.FirebaseUid).Count == 0; });
                UserCurrencyManager purse = driver.Find<UserCurrencyManager>();
                driver.Ask(_ => purse.SyncBalancesAsync(silent: true));
                driver.Ask(_ => purse.RefreshSatietyFromCloudAsync(showLoading: false));
                int told = save.Server.starSeed;
                // The first start only makes the account.
                if (kill > 0 && (kept != told || told != known && told != known + Reward))
                {
                    wrong++;
                    Console.Error.WriteLine($"kill {kill}: there were {known} star seeds, the save has {kept} and the server {told}");
                }
                PlayerType hero = save.GetSavedPlayerType();
                if (hero != HeroOf(kill) || files.Names().Any(name => name.Contains("deadletter", StringComparison.Ordinal)))
                {
                    wrong++;
                    Console.Error.WriteLine($"kill {kill}: {hero} plays, and the disk has {string.Join(", ", files.Names())}");
                }
                if (told > known) rewards++;
                known = told;
                if (kill == kills) break;

                game.TryChangePlayer(HeroOf(kill + 1), -1);
                driver.FinishSaving();
                StageManager.Instance!.SetSelectedGameMode(GameModeType.Normal, saveImmediately: false); // Part of every game.
                StageManager.Instance.TrySetSelectedNormalRunStartStage(0, saveImmediately: false);
                files.CallsLeft = chance.Next(1, 200);
                game.OnStageClear();
                Until(() => game is { onTransition: false, CurrentState: GameManager.GameState.InRun });
                runs++;
                wall.Rest(TimeSpan.FromMinutes(2));
                save.Progress.currentFloorInStage = 9;
                game.OnStageClear();
                // Some are killed while they read their result.
                driver.Run(chance.Next(1, 10));
            }
            catch (Exception problem) when (problem is not TimeoutException) { Console.Error.WriteLine($"kill {kill}: {problem.GetType().Name} {problem.Message}"); }
            finally
            {
                driver.Log.Errors.Clear();
                driver.Dispose();
                files.Restart(chance);
            }

            void Until(Func<bool> happened)
            {
                for (int steps = 120 * Clock.StepsPerSecond; !happened(); steps--)
                {
                    if (Popups.Get<ContinuePopup>() is { IsOpen: true, canvasGroup.isLocked: false, cancelButton: { } giveUp }) driver.Click(giveUp);
                    if (steps == 0) throw new TimeoutException($"kill {kill}: nothing more happens");
                    driver.Step();
                    wall.Rest(TimeSpan.FromSeconds(Clock.StepSeconds));
                }
            }
        }
        server.Dispose();
        Console.WriteLine(JsonSerializer.Serialize(new { kills, runs, rewards, wrong }));
        return wrong == 0 ? 0 : 1;
    }

    /// <summary>Who plays after so many kills.</summary>
    static PlayerType HeroOf(int kills) => kills % 2 == 0 ? PlayerType.Warrior : PlayerType.Mage;
}
