using System.Text.Json;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Server;

/// <summary>
/// Somebody spends star seeds on a line that loses, delays and doubles, and the power goes at random moments. Now and then his device
/// believes in more than he has, so that the server refuses. In the end both must count the same levels and seeds.
/// </summary>
static class SeedKills
{
    const int Seeds = 40_000_000, Dream = 5_000_000;

    [Trial("--seed-kills", "cuts the power while players spend star seeds over a bad line, and compares what device and server count")]
    public static int Run(int players = 10, int kills = 25, int seed = 1)
    {
        Content content = ServerContent.Read();
        content.Get<Economy>(Economy.ResourceName).newAccount["StarSeed"] = Seeds;
        (int bought, int refused, int wrong, int cuts) = (0, 0, 0, 0);
        for (int player = 0; player < players; player++)
        {
            var (chance, wall, files) = (new Random(seed * 1000 + player), new RestedClock(), new ForgetfulFiles());
            using var server = new OwnServer(wall, content);
            for (int life = 0; life <= kills; life++)
            {
                GameDriver driver = GameDriver.Start("dim", seed: life + 1, files: files, server: new LastingServer(server), wallClock: wall);
                try
                {
                    driver.SignIn();
                    SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
                    save.InitializeFromLocal();
                    AstraManager astra = driver.Find<AstraManager>();
                    astra.Initialize();
                    Task begun = driver.Find<UserCurrencyManager>().InitializeCurrency();
                    Until(driver, wall, () => begun.IsCompleted);
                    if (life == kills)
                    {
                        Until(driver, wall, static () => DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Instance.FirebaseUid).Count == 0);
                        for (int steps = 0; steps < 600; steps++) Step(driver, wall);
                        AstraGetStateResponse told = driver.Ask(FirebaseAstraBackendClient.Instance.GetStateAsync);
                        (int, int, int) here = (save.Server.astraAttackLevel, save.Server.astraHpLevel, save.Server.starSeed), there = (told.attackLevel, told.hpLevel, told.starSeedBalance);
                        if (here == there) break;
                        wrong++;
                        Console.Error.WriteLine($"player {player}: the device has {here}, and the server {there}");
                        break;
                    }
                    astra.OnAstraChanged += () => bought++;
                    files.CallsLeft = chance.Next(50, 2500);
                    Task<bool>? press = null;
                    for (int steps = chance.Next(200, 5000); steps > 0 && files.CallsLeft > 0; steps--)
                    {
                        if (press is null or { IsCompleted: true })
                        {
                            if (chance.Next(40) == 0) Trouble(driver.Server, chance);
                            if (chance.Next(400) == 0) save.Server.starSeed += Dream;
                            astra.AcknowledgeCurrentMilestoneGate();
                            press = astra.TryUpgradeStatAsync(astra.AttackLevel <= astra.HpLevel ? AstraStatType.Attack : AstraStatType.Hp);
                        }
                        Step(driver, wall);
                    }
                    if (files.CallsLeft <= 0) cuts++;
                }
                catch (IOException) { cuts++; }
                finally
                {
                    refused += driver.Log.Errors.Count(static error => error.Contains("refuses", StringComparison.Ordinal));
                    driver.Log.Errors.Clear();
                    driver.Dispose();
                    files.Restart(chance);
                }
            }
        }
        Console.WriteLine(JsonSerializer.Serialize(new { players, kills = players * kills, cuts, changes = bought, refused, wrong }));
        return wrong == 0 ? 0 : 1;
    }

    static void Step(GameDriver driver, RestedClock wall)
    {
        driver.Step();
        wall.Rest(TimeSpan.FromSeconds(Clock.StepSeconds));
    }

    static void Until(GameDriver driver, RestedClock wall, Func<bool> happened)
    {
        for (int steps = 1200 * Clock.StepsPerSecond; !happened(); steps--)
        {
            if (steps == 0) throw new TimeoutException("Nothing more happens.");
            Step(driver, wall);
        }
    }

    static void Trouble(SteppedLine line, Random chance)
    {
        (line.IsDouble, line.DelaySeconds, line.LostAnswers, line.LostRequests) = (chance.Next(3) == 0, chance.Next(3) * 0.3, 0, 0);
        if (chance.Next(3) == 0) line.LostAnswers = 1;
        if (chance.Next(6) == 0) line.LostRequests = 1;
        line.IsCut = chance.Next(10) == 0;
    }
}
