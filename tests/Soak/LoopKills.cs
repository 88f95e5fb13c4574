using System.Text.Json;
using Engine;
using OutGame.Auth;

/// <summary>
/// The power goes at random moments between the camp and the end of a run. After each restart the account must hold
/// what it held before, or that and the reward of this run, and the server must say the same. The hero that was chosen
/// plays on.
/// </summary>
static class LoopKills
{
    const int Reward = 500;

    [Trial(
        "--loop-kills",
        "cuts the power between the camp and the end of a run, and looks what the account still has"
    )]
    public static int Run(int kills = 20)
    {
        var (chance, wall, wrong) = (new Random(5), new WallClock(), new Findings());
        using var server = new OwnServer(wall);
        var device = new Device(chance, wall, server);
        (int runs, int rewards, int known) = (0, 0, 0);
        for (int kill = 0; kill <= kills; kill++)
        {
            wall.Now += TimeSpan.FromHours(5);
            device.Live("1.Game", kill + 1, driver =>
            {
                SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
                GameManager game = driver.Find<GameManager>();
                GuestEntry.SignInAsync().Watch("signing in");
                Until(() =>
                    game is { CurrentState: GameManager.GameState.Camp, onTransition: false }
                    && AuthRuntimeContext.Instance.FirebaseUid is { Length: > 0 }
                );
                // A run that was cut off is asked about first. Until then the disk keeps its hero.
                Until(() => save.Continues.InFile is null);
                int kept = save.Server.starSeed;
                Until(() =>
                {
                    wall.Now += TimeSpan.FromSeconds(5);
                    return Device.HasToldAll;
                });
                UserCurrencyManager purse = driver.Find<UserCurrencyManager>();
                driver.Ask(_ => purse.SyncBalancesAsync(silent: true));
                driver.Ask(_ => purse.RefreshSatietyFromCloudAsync(showLoading: false));
                int told = save.Server.starSeed;
                // The first start only makes the account.
                wrong.Expect(
                    kill == 0 || kept == told && (told == known || told == known + Reward),
                    $"kill {kill}: there were {known} star seeds, the save has {kept} and the server {told}"
                );
                PlayerType hero = save.GetSavedPlayerType();
                wrong.Expect(
                    hero == HeroOf(kill)
                        && !device
                            .Files.Names()
                            .Any(static name => name.Contains("deadletter", StringComparison.Ordinal)),
                    $"kill {kill}: {hero} plays, and the disk has {string.Join(", ", device.Files.Names())}"
                );
                if (told > known)
                    rewards++;
                known = told;
                if (kill == kills)
                    return;

                game.TryChangePlayer(HeroOf(kill + 1), -1);
                driver.FinishSaving();
                StageManager.Instance.SetSelectedGameMode(GameModeType.Normal, saveImmediately: false);
                StageManager.Instance.TrySetSelectedNormalRunStartStage(0, saveImmediately: false);
                device.CutAt(chance.Next(1, 200));
                game.OnStageClear();
                Until(() => game is { onTransition: false, CurrentState: GameManager.GameState.InRun });
                runs++;
                wall.Now += TimeSpan.FromMinutes(2);
                save.Progress.currentFloorInStage = 9;
                game.OnStageClear();
                // Some are killed while they read their result.
                driver.Run(chance.Next(1, 10));

                // A run that was torn away he gives up.
                void Until(Func<bool> happened) =>
                    device.Until(() =>
                    {
                        if (happened())
                            return true;
                        if (Popups.Get<ContinuePopup>() is { IsOpen: true, canvasGroup.isLocked: false })
                            driver.GiveUpOldRun();
                        return false;
                    });
            });
        }
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    kills,
                    runs,
                    rewards,
                    wrong = wrong.Count,
                }
            )
        );
        return wrong.Count == 0 ? 0 : 1;
    }

    /// <summary>Who plays after so many kills.</summary>
    static PlayerType HeroOf(int kills) => kills % 2 == 0 ? PlayerType.Warrior : PlayerType.Mage;
}
