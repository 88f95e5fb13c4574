/// <summary>
/// A player whose power fails at random moments, again and again. Each of his lives is a game on the same device, which
/// goes on with what the last one has left there. A trial says what he does until the power fails (<see cref="Play"/>),
/// what must be true when he comes back (<see cref="Compare"/>), and what it has counted (<see cref="Figures"/>). Where
/// one player after the other is tried, trials use a <see cref="Device"/> without this.
/// </summary>
abstract class PowerCuts(int kills, int seed)
{
    protected int Kills => kills;
    protected Random Chance { get; } = new(seed);
    protected WallClock Wall { get; } = new();
    protected Findings Wrong { get; } = new();
    protected OwnServer Server { get; private set; }
    protected Device Device { get; private set; }

    /// <summary>The number of this life, from 0.</summary>
    protected int Life { get; private set; }

    /// <summary>In the last life he only looks what is left.</summary>
    protected bool IsLast { get; private set; }

    /// <summary>Told at the end, with the kills and what was wrong.</summary>
    protected abstract object Figures { get; }

    /// <summary>Whether the trial may end after the last kill. Until then he gets more lives.</summary>
    protected virtual bool HasDoneEnough => true;

    /// <summary>Whether he compares at the start of this life, too, and not only in the last one.</summary>
    protected virtual bool IsCompared => false;

    /// <summary>An empty room. Through "1.Game" he comes into the camp.</summary>
    protected virtual string Scene => "ground";

    protected int Try()
    {
        Content content = SteadyContent.Read();
        Prepare(content);
        using OwnServer server = Server = new(Wall, content);
        Device = new Device(Chance, Wall, WayTo(server)) { Hears = Hear };
        for (; !IsLast; Life++)
        {
            // If lives go wrong, he may never do enough.
            IsLast = Life >= kills && (HasDoneEnough || Wrong.Count > 0);
            BetweenLives();
            try
            {
                Device.Live(Scene, Life + 1, Live);
            }
            catch (Exception problem)
            {
                Wrong.Add($"life {Life}: {(problem is TimeoutException ? problem.Message : problem)}");
            }
        }
        // If the power hardly ever fails in the middle of a game, the trial proves little.
        Wrong.Expect(Device.Cuts >= (kills + 3) / 6, $"the power went only {Device.Cuts} times in {kills} games");
        return Wrong.Tell(
            new
            {
                kills,
                seed,
                cuts = Device.Cuts,
            },
            Figures
        );
    }

    /// <summary>Does something until the power fails, which the trial decides by <see cref="Device.CutAt"/>.</summary>
    protected abstract void Play(GameDriver driver);

    /// <summary>Compares what device and server have with what he has done.</summary>
    protected abstract void Compare(GameDriver driver);

    /// <summary>What each life begins with.</summary>
    protected virtual void Begin(GameDriver driver) => Device.Enter();

    /// <summary>Called while no game is running, for instance to let time pass.</summary>
    protected virtual void BetweenLives() { }

    /// <summary>Called with each error that a game has logged. On a bad line many are expected.</summary>
    protected virtual void Hear(string error, bool hasPower) { }

    /// <summary>Changes what the server has, for instance how much a new account owns.</summary>
    protected virtual void Prepare(Content content) { }

    /// <summary>For trials that stand between the games and their server.</summary>
    protected virtual HttpMessageHandler WayTo(OwnServer server) => server;

    /// <summary>The prices and limits of the server, and those of the game, which has a copy of its own.</summary>
    protected static Economy[] EconomiesOf(Content content) =>
        [content.Get<Economy>(Economy.ResourceName), GameDriver.SharedContent.Get<Economy>(Economy.ResourceName)];

    void Live(GameDriver driver)
    {
        Begin(driver);
        if (IsLast || IsCompared)
            Compare(driver);
        if (!IsLast)
            Play(driver);
    }
}
