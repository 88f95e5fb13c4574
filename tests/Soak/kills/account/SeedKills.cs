using OutGame.Backend;
using Server;

/// <summary>
/// A player spends star seeds over a bad line, and the power fails at random moments. Now and then his device believes
/// that he has more than he has, so that the server refuses. In the end both must count the same levels and seeds.
/// </summary>
sealed class SeedKills(int players, int kills, int seed)
{
    const int Seeds = 40_000_000,
        SeedsOnlyBelievedIn = 5_000_000;

    readonly Findings _wrong = new();
    Content _content;
    int _changes,
        _refused,
        _cuts;

    [Trial(
        "--seed-kills",
        "cuts the power while players spend star seeds over a bad line, and compares what device and server count"
    )]
    public static int Run(int players = 2, int kills = 5, int seed = 1) => new SeedKills(players, kills, seed).Try();

    int Try()
    {
        _content = ServerContent.Read();
        _content.Get<Economy>(Economy.ResourceName).newAccount["StarSeed"] = Seeds;
        for (int player = 0; player < players; player++)
            PlayOne(player);
        return _wrong.Tell(
            new
            {
                players,
                kills = players * kills,
                cuts = _cuts,
                changes = _changes,
                refused = _refused,
            }
        );
    }

    void PlayOne(int player)
    {
        var chance = new Random(seed * 1000 + player);
        var wall = new WallClock();
        using var server = new OwnServer(wall, _content);
        var device = new Device(chance, wall, server) { Hears = Hear };
        for (int life = 0; life <= kills; life++)
            device.Live("dim", life + 1, driver =>
            {
                device.Enter();
                driver.Find<AstraManager>().Initialize();
                device.Finish(driver.Find<UserCurrencyManager>().InitializeCurrency());
                if (life == kills)
                    Compare(driver, device, player);
                else
                    Spend(driver, device, chance);
            });
        _cuts += device.Cuts;
    }

    void Hear(string error, bool hasPower)
    {
        if (error.Contains("refuses", StringComparison.Ordinal))
            _refused++;
        else
            _wrong.Hear(error, hasPower);
    }

    void Spend(GameDriver driver, Device device, Random chance)
    {
        AstraManager astra = driver.Find<AstraManager>();
        astra.OnAstraChanged += () => _changes++;
        device.CutAt(chance.Next(50, 2500));
        Task<bool>? press = null;
        for (int steps = chance.Next(200, 5000); steps > 0 && device.HasPower; steps--)
        {
            if (press is null or { IsCompleted: true })
            {
                if (chance.Next(40) == 0)
                    BadLine.Trouble(driver.Server, chance, lost: 3, cut: 10);
                if (chance.Next(400) == 0)
                    driver.Find<SaveLoadDataManager>().Server.starSeed += SeedsOnlyBelievedIn;
                astra.AcknowledgeCurrentMilestoneGate();
                press = astra.TryUpgradeStatAsync(
                    astra.AttackLevel <= astra.HpLevel ? AstraStatType.Attack : AstraStatType.Hp
                );
            }
            device.Step();
        }
    }

    void Compare(GameDriver driver, Device device, int player)
    {
        device.Until(static () => ServerView.KnowsAll);
        device.Step(600);
        ServerAuthorityData own = driver.Find<SaveLoadDataManager>().Server;
        AstraGetStateResponse told = driver.Ask(FirebaseAstraBackendClient.Instance.GetStateAsync);
        (int, int, int) here = (own.astraAttackLevel, own.astraHpLevel, own.starSeed),
            there = (told.attackLevel, told.hpLevel, told.starSeedBalance);
        _wrong.Expect(here == there, $"player {player}: the device has {here}, and the server {there}");
    }
}
