using System.Globalization;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>Counts the shells that foes drop. How these fall, <see cref="ShellCoin"/> says.</summary>
public sealed partial class ShellCollectEventService
{
    /// <summary>The status while foes drop shells; null in the tutorial, and when the day's limit is reached.</summary>
    public StatusSnapshot? Dropping =>
        !TutorialManager.IsTutorialStage
        && CachedStatus is { IsRunning: true } status
        && status.DailyDropCount < status.DailyDropCap
            ? status
            : null;

    static int Unsettled => RunSessionReportBuffer.GetUnsettledEventShellDropTotal();

    public static string BuildMonsterDropIdempotencyKey(string lootObjectKey, long pickupSpawnSeq)
    {
        string source = string.IsNullOrWhiteSpace(lootObjectKey)
            ? string.Create(CultureInfo.InvariantCulture, $"seq:{pickupSpawnSeq}")
            : lootObjectKey;
        return "shellDrop:" + StableHash.Of(source).ToString("x", CultureInfo.InvariantCulture);
    }

    public bool IsMonsterDropActive() => Dropping is not null;

    /// <summary>Counts shells that a foe has dropped, in the run's report or else with the server at once.</summary>
    /// <returns>False when they don't count.</returns>
    public async Task<bool> GrantMonsterDropAsync(int amount, string idempotencyKey, CancellationToken ct)
    {
        if (amount < 1 || string.IsNullOrWhiteSpace(idempotencyKey) || Dropping is not { } status)
            return false;
        ct.ThrowIfCancellationRequested();
        int room = Math.Min(amount, status.DailyDropCap - status.DailyDropCount);
        if (BackendFeatureFlags.UseEventShellDropClientBuffer && BackendFeatureFlags.IsRunSessionReportReady)
        {
            SaveLoadDataManager.Instance.OpenRunSessionReportBufferIfNeeded("ShellDropGrant");
            if (RunSessionReportBuffer.HasAnyActive)
                return TryReport(room, idempotencyKey);
        }
        Change(room, room);
        ServerAnswer<EventShellGrantMonsterDropResponse> answer = await BackendClient.Ask(
            BackendClients.EventShell.GrantMonsterDropAsync(
                new() { idempotencyKey = idempotencyKey, amount = room },
                ct
            )
        );
        if (answer.Said is { } said && (said.ok || said.idempotent))
        {
            _status.Update(Map(said, mergesUnsettled: true));
            if (said.grantedAmount > 0)
                RunFinds.Note(ItemIDType.EventCoin, said.grantedAmount);
            return said.grantedAmount >= 1 || said.idempotent;
        }
        Change(-room, -room);
        return false;
    }

    /// <summary>Called when the server has counted the shells of a run. Those of a later run are added again.</summary>
    public void ApplySessionReportShellSettlement(int eventCoin, int shellDailyDropCount, int shellDailyDropCap)
    {
        if (CachedStatus is { } status)
        {
            if (shellDailyDropCap > 0)
                status.DailyDropCap = shellDailyDropCap;
            if (shellDailyDropCount > 0)
                status.DailyDropCount = Math.Min(shellDailyDropCount + Unsettled, Math.Max(1, status.DailyDropCap));
        }
        ApplyExternalEventCoinBalance(eventCoin >= 0 ? Balance(eventCoin) : Coins);
    }

    /// <summary>Called when the server refuses to count the shells of a run.</summary>
    public void TakeBack(int shells) => Change(-shells, -shells);

    bool TryReport(int amount, string idempotencyKey)
    {
        // When the run was begun on another machine, the shells from there are part of that machine's report.
        List<string> counted = SaveLoadDataManager.Instance.ActiveRun.countedDrops;
        if (counted.Contains(idempotencyKey))
            return false;
        // The game was killed later, and the run goes on from before. The player has them, and must see it in the end.
        bool isReported = RunSessionReportBuffer.HasShells(idempotencyKey);
        int accepted = isReported ? amount : RunSessionReportBuffer.AddEventShellDrop(amount, idempotencyKey);
        if (accepted < 1)
            return false;
        counted.Add(idempotencyKey);
        RunFinds.Note(ItemIDType.EventCoin, accepted);
        if (isReported)
            return false;
        Change(accepted, accepted);
        return true;
    }

    /// <summary>
    /// Sends the reports of runs, so that the server knows all shells before it is asked for their number.
    /// </summary>
    static async Task FlushReports(CancellationToken ct)
    {
        const double PatienceSeconds = 2.5,
            PauseSeconds = 0.15;
        if (AuthRuntimeContext.Uid is not { Length: > 0 } uid)
            return;
        RunSessionReportDispatcher.DispatchPending(uid);
        Clock clock = Game.Current.Clock;
        double end = clock.RealTime + PatienceSeconds;
        while (clock.RealTime < end)
        {
            // The shells of a run that can still be continued aren't sent yet, so nothing waits for them.
            if (!RunSessionReportBuffer.HasPendingShells(uid))
                return;
            await Task.Delay(TimeSpan.FromSeconds(PauseSeconds), clock, ct);
        }
        Log.Warning($"[ShellCollectEventService] unsettled shell flush timeout after={Unsettled}");
    }
}
