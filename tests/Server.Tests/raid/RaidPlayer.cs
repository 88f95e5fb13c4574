/*
 * Gives tests of the raid a fresh account and short methods for the requests they send. xUnit
 * creates an instance for each test, awaits InitializeAsync before it and DisposeAsync after it,
 * so the account and its clock belong to one test alone. A fight is a Begin followed by an End
 * with the same attempt id, and Win does both with time passing between them.
 */
using Server;
using Xunit;

/// <summary>An account in the first season of the raid, and what its device asks there.</summary>
public abstract class RaidPlayer : IAsyncLifetime
{
    protected const string FirstSeason = "borderBlockade_2026_s1";

    /// <summary>
    /// Null until InitializeAsync has run, so the constructor of a derived class cannot use it yet.
    /// </summary>
    private protected OneAccount Account { get; private set; } = null;

    public async ValueTask InitializeAsync()
    {
        Account = await OneAccount.Start();
        // The first season began two days ago.
        Account.Clock.AdjustTime(new(2026, 12, 20, 3, 0, 0, TimeSpan.Zero));
    }

    public async ValueTask DisposeAsync()
    {
        await Account.DisposeAsync();
        GC.SuppressFinalize(this);
    }

    /// <summary>
    /// The test chooses the key, so it can repeat a request with the same one or make a new request
    /// with another.
    /// </summary>
    protected Task<BorderBlockadeClaimParticipationBonusResponse> TakeBonus(string key) =>
        Account.Ask<BorderBlockadeClaimParticipationBonusResponse>(
            "gameBorderBlockadeClaimParticipationBonus",
            new BorderBlockadeClaimParticipationBonusRequest { eventId = FirstSeason, idempotencyKey = key }
        );

    /// <summary>Wins a fight with the best score that there can be.</summary>
    protected async Task<BorderBlockadeSubmitRunResponse> Win(
        string attempt,
        BorderBlockadeDifficulty difficulty = BorderBlockadeDifficulty.Easy,
        string eventId = FirstSeason
    )
    {
        await Begin($"{difficulty}", attempt, eventId: eventId);
        // The minutes pass on the account's clock, between the two requests. The log sent by End
        // still says 0, because no seconds are given.
        Account.WaitMinutes(2);
        long health = Health(difficulty);
        return await End(attempt, "clear", health, health * 2);
    }

    /// <summary>
    /// The first raid in the content sets the health, also when Win is given another event id.
    /// First throws if there is none.
    /// </summary>
    protected static long Health(BorderBlockadeDifficulty difficulty) =>
        OneAccount.Content.All<RaidConfig>().First().HealthAt(difficulty);

    protected async Task<BorderBlockadeSeasonStatus> Season() => (await Overview()).seasons[0];

    protected Task<BorderBlockadeGetActiveEventsResponse> Overview() =>
        Account.Ask<BorderBlockadeGetActiveEventsResponse>(
            "gameBorderBlockadeGetActiveEvents",
            new BorderBlockadeGetActiveEventsRequest()
        );

    /// <summary>
    /// The difficulty is text and not the enum, so a test can also send one that does not exist.
    /// The key follows from the attempt, so the same attempt begun twice sends the same key.
    /// </summary>
    protected Task<BorderBlockadeBeginRunResponse> Begin(
        string difficulty,
        string attempt,
        PlayerType first = PlayerType.Warrior,
        PlayerType? second = null,
        string eventId = FirstSeason
    ) =>
        Account.Ask<BorderBlockadeBeginRunResponse>(
            "gameBorderBlockadeBeginRun",
            new BorderBlockadeBeginRunRequest
            {
                eventId = eventId,
                difficulty = difficulty,
                attemptId = attempt,
                idempotencyKey = "bb:begin:" + attempt,
                party = second is { } other ? [(int)first, (int)other] : [(int)first],
            }
        );

    /// <summary>
    /// The damage is also sent as the boss's full health. The seconds go into the log, where 1.5
    /// becomes 1500 milliseconds, while clearMs goes into the score, so the two times can differ.
    /// Passing a key lets a test submit the same attempt under another one.
    /// </summary>
    protected Task<BorderBlockadeSubmitRunResponse> End(
        string attempt,
        string result,
        long damage,
        long score,
        double seconds = 0,
        int look = 0,
        string? key = null,
        int clearMs = 0
    ) =>
        Account.Ask<BorderBlockadeSubmitRunResponse>(
            "gameBorderBlockadeSubmitRun",
            new BorderBlockadeSubmitRunRequest
            {
                attemptId = attempt,
                result = result,
                idempotencyKey = key ?? "bb:submit:" + attempt,
                score = new()
                {
                    finalScore = score,
                    clearTimeMilliseconds = clearMs,
                    damageDealt = damage,
                    bossMaxHp = damage,
                },
                combatLog = new()
                {
                    wallElapsedMilliseconds = (long)(seconds * 1000),
                    party = [new() { characterType = (int)PlayerType.Warrior, skinIndex = look }],
                },
            }
        );
}
