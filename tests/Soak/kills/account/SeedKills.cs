/*
 * Raises two stats with star seeds, one press at a time, and compares levels and seeds of device
 * and server at the end. Play mixes in trouble on the line and false balances on the device, and
 * Hear sorts the refusals that follow from real errors. Unlike a ledger of payments, the check
 * rests only on both sides reaching the same state.
 */
using OutGame.Backend;

/// <summary>
/// A player spends star seeds over a bad line, and the power fails at random moments. Now and then his device believes
/// that he has more than he has, so that the server refuses. In the end both must count the same levels and seeds.
/// </summary>
sealed class SeedKills(int kills, int seed) : PowerCuts(kills, seed)
{
    const int Seeds = 40_000_000,
        SeedsOnlyBelievedIn = 5_000_000;

    int _changes,
        _refused;

    /// <summary>
    /// Each player has a seed of his own: seed 1 with two players gives 1000 and 1001. Max plays
    /// them all and returns the highest result, so one player's failure isn't hidden by another's
    /// success. With no players it throws.
    /// </summary>
    [Trial(
        "--seed-kills",
        "cuts the power while players spend star seeds over a bad line, and compares what device and server count"
    )]
    public static int Run(int players = 2, int kills = 5, int seed = 1) =>
        Enumerable.Range(0, players).Max(player => new SeedKills(kills, seed * 1000 + player).Try());

    protected override object Figures => new { changes = _changes, refused = _refused };

    protected override void Prepare(Content content) =>
        content.Get<Economy>(Economy.ResourceName).newAccount["StarSeed"] = Seeds;

    /// <summary>
    /// A refusal is expected here, because Play inflates the balance on purpose. It is recognised
    /// by the word "refuses" alone, so a change of that wording would turn refusals into errors.
    /// </summary>
    protected override void Hear(string error, bool hasPower)
    {
        if (error.Contains("refuses", StringComparison.Ordinal))
            _refused++;
        else
            Wrong.Hear(error, hasPower);
    }

    protected override void Begin(GameDriver driver)
    {
        base.Begin(driver);
        driver.Find<AstraManager>().Initialize();
        Device.Finish(driver.Find<UserCurrencyManager>().InitializeCurrency());
    }

    protected override void Play(GameDriver driver)
    {
        AstraManager astra = driver.Find<AstraManager>();
        astra.OnAstraChanged += () => _changes++;
        Device.CutAt(Chance.Next(50, 2500));
        Task<bool>? press = null;
        for (int steps = Chance.Next(200, 5000); steps > 0 && Device.HasPower; steps--)
        {
            // Nothing new is started while a press is unanswered. The false balance is therefore
            // only put in between two presses.
            if (press is null or { IsCompleted: true })
            {
                if (Chance.Next(40) == 0)
                    BadLine.Trouble(driver.Server, Chance, lost: 3, cut: 10);
                // Only the device's number grows; the server's stays as it is, so a later press
                // can ask for more than the player owns.
                if (Chance.Next(400) == 0)
                    driver.Find<SaveLoadDataManager>().Server.starSeed += SeedsOnlyBelievedIn;
                astra.AcknowledgeCurrentMilestoneGate();
                // The lower stat is raised, and Attack on a tie: 3 and 3 raises Attack, then 4 and
                // 3 raises Hp.
                press = astra.TryUpgradeStatAsync(
                    astra.AttackLevel <= astra.HpLevel ? AstraStatType.Attack : AstraStatType.Hp
                );
            }
            // Steps go on while a press waits, since its answer needs them to arrive.
            Device.Step();
        }
    }

    protected override void Compare(GameDriver driver)
    {
        // The last press may still be open after Play, and seeds believed in must have been set
        // right by now, so the device gets time before it is read.
        Device.Until(static () => ServerView.KnowsAll);
        Device.Step(600);
        ServerAuthorityData own = driver.Find<SaveLoadDataManager>().Server;
        AstraGetStateResponse told = driver.Ask(BackendClients.Astra.GetStateAsync);
        (int, int, int) here = (own.astraAttackLevel, own.astraHpLevel, own.starSeed),
            there = (told.attackLevel, told.hpLevel, told.starSeedBalance);
        Wrong.Expect(here == there, $"the device has {here}, and the server {there}");
    }
}
