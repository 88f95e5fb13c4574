using System.Collections;
using System.Globalization;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Sends the player's own scores to the boards. A score that hasn't risen is sent only every few minutes. The server
/// doesn't trust these numbers and counts the scores itself.
/// </summary>
sealed class RankedScores(LeaderboardService boards)
{
    static readonly TimeSpan _submitThrottle = TimeSpan.FromSeconds(300);

    /// <summary>By board: the score that was accepted last, and when.</summary>
    readonly Dictionary<string, (TimeSpan At, long Score)> _accepted = [];

    /// <summary>The daily sending that was begun last.</summary>
    Task<List<string>>? _ofToday;

    public void Forget() => _accepted.Clear();

    public async Task<bool> Submit(
        string category,
        int first,
        int second,
        string? text,
        bool isForced,
        CancellationToken ct
    )
    {
        // A higher first number counts more than any second one.
        const long FirstWeight = 100_000;
        long score = first * FirstWeight + second;
        if (
            !isForced
            && _accepted.TryGetValue(category, out (TimeSpan At, long Score) last)
            && Game.Current.Clock.SinceStart - last.At < _submitThrottle
            && score <= last.Score
        )
            return false;
        // The server knows the player's look itself.
        ServerAnswer<LeaderboardSubmitResponse> told = await BackendClient.Ask(
            boards.Client.SubmitAsync(
                new()
                {
                    category = category,
                    scorePrimary = first,
                    scoreSecondary = second,
                    scoreText = text ?? first.ToString(CultureInfo.InvariantCulture),
                    avatarId = "default",
                    frameId = "default",
                },
                ct
            )
        );
        if (told.Granted is not { } answer)
            return false;
        _accepted[category] = (Game.Current.Clock.SinceStart, score);
        if (answer.updated)
            boards.Invalidate(category);
        return true;
    }

    public Task<bool> SubmitCurrent(string category, bool isForced, CancellationToken ct)
    {
        KeepPower();
        return RankedBoard.Find(category)?.Own?.Invoke() is { } own
            ? Submit(category, own.First, own.Second, own.Text, isForced, ct)
            : Task.FromResult(false);
    }

    public async Task<List<string>> SubmitAll()
    {
        KeepPower();
        List<string> accepted = [];
        foreach (RankedBoard board in RankedBoard.All)
            // There is nothing to send to a board on which the player has no score.
            if (
                board.Own?.Invoke() is { First: >= 1 } own
                && await Submit(board.Category, own.First, own.Second, own.Text, isForced: false, default)
            )
                accepted.Add(board.Category);
        return accepted;
    }

    public IEnumerator Co_SubmitOnceADay()
    {
        if (!IsDue())
            yield break;
        yield return Wait.Until(static () => AuthRuntimeContext.Instance.HasSession);
        // Another arrival in the camp may have sent them meanwhile.
        if (!IsDue())
            yield break;
        Task<List<string>> sent = SubmitAll();
        _ofToday = sent;
        yield return Wait.Ended(sent);
        // If nothing could be sent, the next arrival in the camp tries again.
        if (!sent.IsCompletedSuccessfully || sent.Result.Count == 0)
            yield break;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.Local.lastLeaderboardSyncDate = DailyResetPolicy.DayKey();
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: false);

        bool IsDue() =>
            _ofToday is not { IsCompleted: false }
            && SaveLoadDataManager.Instance.Local.lastLeaderboardSyncDate != DailyResetPolicy.DayKey();
    }

    /// <summary>Stores the combat power, for times when no hero is in play.</summary>
    static void KeepPower()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        int power = RankedBoard.CombatPower;
        if (save.Local.lastRecordedCombatPower == power)
            return;
        save.Local.lastRecordedCombatPower = power;
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: false);
    }
}
