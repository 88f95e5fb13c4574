using System.Text.Json;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// A bot digs in the hidden mine. Between two blows it may leave, lose the line, or the power goes. Each time the floor
/// must lie there as it was left, each floor must have its stone, and in the end the server must have counted the same.
/// </summary>
static class MineDigs
{
    [Trial(
        "--mine-floors",
        "digs floors of the hidden mine, leaving, killed and cut off, and compares what was found with the server"
    )]
    public static int Run(int floors = 5, int seed = 1)
    {
        var (chance, wall, files) = (new Random(seed), new RestedClock(), new ForgetfulFiles());
        using var server = new OwnServer(wall);
        GameDriver driver = Start();
        var digger = new MineDigger(driver, chance);
        (int done, int wrong, int left, int killed, int cut, int blows) = (0, 0, 0, 0, 0, 0);
        double slowest = 0;
        digger.Enter();
        while (done < floors)
        {
            try
            {
                if (HiddenMineLocalState.StoneObtainedThisFloor)
                {
                    digger.GoDown();
                    done++;
                }
                else if (HiddenMineLocalState.GoldenPickaxe < 1)
                    Sleep();
                else
                {
                    slowest = Math.Max(slowest, digger.Dig());
                    blows++;
                }
                switch (chance.Next(60))
                {
                    case 0:
                        ComeBack(isKilled: false);
                        break;
                    case 1:
                        ComeBack(isKilled: true);
                        break;
                    case 2:
                        (driver.Server.IsCut, cut) = (!driver.Server.IsCut, cut + 1);
                        break;
                    case 3:
                        driver.Server.LostAnswers = 1;
                        break;
                }
            }
            catch (Exception problem) when (problem is TimeoutException or InvalidOperationException)
            {
                Wrong(problem.Message);
                Restart();
            }
            foreach (string error in driver.Log.Errors)
                Wrong(error);
            driver.Log.Errors.Clear();
            driver.Log.Warnings.Clear();
        }
        driver.Server.IsCut = false;
        string here = Owned(),
            there = "";
        // What was told to nobody yet is on its way.
        for (int i = 0; i < 60 && here != there; i++)
        {
            wall.Rest(TimeSpan.FromMinutes(1));
            driver.Run(5);
            (here, there) = (Owned(), OnServer());
        }
        if (here != there)
            Wrong($"here {here}, on the server {there}");
        driver.Dispose();
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    floors = done,
                    seed,
                    wrong,
                    blows,
                    left,
                    killed,
                    cut,
                    slowestBlowMs = Math.Round(slowest, 2),
                    owned = here,
                }
            )
        );
        return wrong == 0 ? 0 : 1;

        void Wrong(string what)
        {
            wrong++;
            Console.Error.WriteLine($"floor {done}: {what}");
        }

        void Sleep()
        {
            driver.Server.IsCut = false;
            // Meanwhile all becomes due that the line has lost.
            for (
                int hours = 0;
                hours < 11
                    || DurableOutboundQueue.HasPending(
                        AuthRuntimeContext.Instance.FirebaseUid,
                        QueueItemType.StoneHiddenMineSpendPickaxe
                    );
                hours++
            )
            {
                if (hours > 50)
                    throw new TimeoutException("the server never heard of all blows");
                wall.Rest(TimeSpan.FromHours(1));
                driver.Run(1);
            }
            Task read = HiddenMineLocalState.SyncFromServerAsync();
            driver.StepUntil(() => read.IsCompleted, 30);
            // A full bag would take no more.
            driver.Ask(static _ => StoneManager.Instance.DisassembleBatchAsync([0, 1, 2, 3, 4, 5]));
        }

        void ComeBack(bool isKilled)
        {
            // What was lit still bursts.
            driver.Run(2);
            string before = Layout();
            if (isKilled)
            {
                // The save is on its way to the disk.
                driver.FinishSaving();
                killed++;
                Restart();
            }
            else
            {
                left++;
                GameManager.Instance.RequestExitSpecialModeToCampImmediate();
                driver.StepUntil(IsHome, 60);
                digger.Enter();
            }
            if (Layout() != before)
                Wrong($"{(isKilled ? "killed" : "left")}: {before} became {Layout()}");
        }

        void Restart()
        {
            driver.Log.Errors.Clear();
            driver.Dispose();
            files.Restart(chance);
            driver = Start();
            digger = new(driver, chance);
            digger.Enter();
        }

        GameDriver Start()
        {
            GameDriver game = GameDriver.Start(
                "1.Game",
                seed: chance.Next(),
                files: files,
                server: new LastingServer(server),
                wallClock: wall
            );
            game.SignIn();
            // Whoever has never done that, and never played a run, is forgotten after a month.
            game.Ask(static ct =>
                BackendClients.Auth.AcceptTermsAsync(
                    new() { acceptedTermsVersion = "1", acceptedPrivacyVersion = "1" },
                    ct
                )
            );
            game.StepUntil(IsHome, 60);
            return game;
        }

        static bool IsHome() =>
            GameManager.Instance is { CurrentState: GameManager.GameState.Camp, onTransition: false };
        static string Layout() =>
            $"{HiddenMineLocalState.DisplayFloor} {HiddenMineLocalState.StoneObtainedThisFloor} "
            + $"{string.Join(' ', MineDigger.Field.Rocks.Select(static rock => $"{rock.Cell.x},{rock.Cell.y}:{(int)rock.SpecialContent}").Order())}";

        static string Owned() =>
            $"{HiddenMineLocalState.FloorProgress} floors, {HiddenMineLocalState.GoldenPickaxe} pickaxes, "
            + $"{SaveLoadDataManager.Instance.Server.grindstone} grindstone";

        string OnServer()
        {
            HiddenMineStateResponse mine = driver.Ask(BackendClients.Stone.HiddenMineGetStateAsync);
            long grindstone = driver
                .Ask(BackendClients.Wallet.GetBalancesAsync)
                .entries.Find(static entry => entry.currency == "Grindstone")
                .amount;
            return $"{mine.floorProgress} floors, {mine.goldenPickaxe} pickaxes, {grindstone} grindstone";
        }
    }
}
