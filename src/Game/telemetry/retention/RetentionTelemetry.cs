using Engine;
using OutGame.Auth;

namespace OutGame.Analytics;

/// <summary>
/// Writes down events which show why new players come back, and what keeps them from it. Call it wherever something
/// happens: it never throws, and an action or a wait may be null. Each parameter is one value of the event; most are
/// constants of the classes whose names begin with Rt.
/// </summary>
public static partial class RetentionTelemetry
{
    internal const string LogPrefix = "[RetentionTelemetry]";

    // For code outside of this game. Here nobody asks for these.

    public static int SentCount => State.Core?.SentCount ?? 0;
    public static bool IsOwnerBound => State.Core?.IsOwnerBound ?? false;

    /// <summary>The account is new enough that what it does is told.</summary>
    public static bool IsDetailWindowOpen => State.Core?.IsDetailWindowOpen ?? false;

    static AnalyticsJournal Journal => AnalyticsJournal.Instance;
    static RetentionState State => Journal.Retention;
    static RetentionTelemetryCore Core => State.Core ??= Make(Journal);

    // The program.

    public static void OnColdStart() => Guard(static () => Core.OnColdStart(RtSurface.Title), nameof(OnColdStart));

    public static void OnBackground() => Guard(static () => Core.OnBackground(), nameof(OnBackground));

    public static void OnForeground() =>
        Guard(
            static () =>
            {
                if (Core.OnForeground() && Core.IsOwnerBound)
                    SnapshotState();
            },
            nameof(OnForeground)
        );

    /// <summary>An ad or the browser is about to cover the game. That doesn't end the visit.</summary>
    public static void BeginExternalFlow() => Guard(static () => Core.BeginExternalFlow(), nameof(BeginExternalFlow));

    public static void EndExternalFlow() => Guard(static () => Core.EndExternalFlow(), nameof(EndExternalFlow));

    public static void ObserveServerClock(long serverUtcMs) =>
        Guard(() => Core.ObserveServerClock(serverUtcMs), nameof(ObserveServerClock));

    // The account.

    /// <summary>Called when a player is signed in. From now on, events are told of him.</summary>
    public static void NotifyOwnerCommitted(AuthResult? auth) =>
        Guard(
            () =>
            {
                if (
                    auth?.FirebaseUser is { UserId.Length: > 0 } user
                    && Core.BindOwner(user.UserId, user.Metadata?.Created.ToUnixTimeMilliseconds())
                )
                    State.ForgetOwner();
            },
            nameof(NotifyOwnerCommitted)
        );

    public static void NotifyOwnerCleared() =>
        Guard(
            static () =>
            {
                if (!Core.ClearOwner())
                    return;
                State.ForgetOwner();
                State.RunId = null;
            },
            nameof(NotifyOwnerCleared)
        );

    // What a player wants to do.

    /// <param name="action">One of <see cref="RtAction"/>.</param>
    /// <param name="targetId">What it is about: "hp", "ring", "equip_10".</param>
    public static RtOp? BeginAction(string action, string? targetId) =>
        Guard(() => Core.BeginAction(action, targetId, RunReading.CurrentId), nameof(BeginAction), fallback: null);

    /// <param name="phase">One of <see cref="RtActionPhase"/>; each is told once.</param>
    /// <param name="reason">One of <see cref="RtReason"/>, or null.</param>
    /// <param name="authority">One of <see cref="RtAuthority"/>.</param>
    public static void ReportAction(RtOp? op, string phase, string result, string? reason, string authority)
    {
        if (op is not null)
            Guard(
                () => Core.EmitAction(op, phase, result, reason, authority, runIdOverride: null),
                nameof(ReportAction)
            );
    }

    /// <summary>For code outside of this game. Here the price is reported together with the refusal.</summary>
    public static void ReportCost(
        RtOp? op,
        string? resourceId,
        long? required,
        long? available,
        string authority,
        long? nextResetAtMs,
        string? restriction,
        string phase
    )
    {
        if (op is not null)
            Guard(
                () => Core.EmitCost(op, resourceId, required, available, phase, authority, nextResetAtMs, restriction),
                nameof(ReportCost)
            );
    }

    /// <summary>The game has refused an action, since the player can't pay for it.</summary>
    public static void ReportShortage(RtOp? op, Price price) =>
        ReportLocalBlocked(op, RtReason.Insufficient, $"{price.Thing}", price.Amount, price.Owned);

    /// <summary>The game itself has refused an action. Also tells what was missing.</summary>
    /// <param name="restriction">One of <see cref="RtRestriction"/>, or null.</param>
    public static void ReportLocalBlocked(
        RtOp? op,
        string reason,
        string? resourceId = null,
        long? required = null,
        long? available = null,
        long? nextResetAtMs = null,
        string? restriction = null
    ) =>
        ReportRefusal(
            op,
            RtActionPhase.LocalBlocked,
            result: "blocked",
            reason,
            RtAuthority.ClientObserved,
            isCostKnown: !string.IsNullOrEmpty(resourceId) || !string.IsNullOrEmpty(restriction),
            refused =>
                Core.EmitCost(
                    refused,
                    resourceId,
                    required,
                    available,
                    RtActionPhase.LocalBlocked,
                    RtAuthority.ClientObserved,
                    nextResetAtMs,
                    restriction
                )
        );

    /// <param name="amountsAuthority">Who says how much there was: one of <see cref="RtAuthority"/>.</param>
    public static void ReportServerRejected(
        RtOp? op,
        string reason,
        string? resourceId = null,
        long? required = null,
        long? available = null,
        string amountsAuthority = RtAuthority.ServerSnapshot
    ) =>
        ReportRefusal(
            op,
            RtActionPhase.Rejected,
            result: "fail",
            reason,
            RtAuthority.ServerSnapshot,
            isCostKnown: !string.IsNullOrEmpty(resourceId) && (required ?? available) is not null,
            refused =>
                Core.EmitCost(
                    refused,
                    resourceId,
                    required,
                    available,
                    RtActionPhase.Rejected,
                    amountsAuthority,
                    nextResetAtMs: null,
                    restriction: null
                )
        );

    // Rewards, and parts of the game.

    /// <param name="source">One of <see cref="RtRewardSource"/>.</param>
    /// <param name="phase">One of <see cref="RtRewardPhase"/>.</param>
    /// <param name="claimableCount">How many rewards there are to take.</param>
    /// <param name="resourceId">What the reward has most of.</param>
    /// <param name="ownerUid">Whose reward it is; null for the account that plays.</param>
    public static void ReportReward(
        string source,
        string rewardId,
        string phase,
        long? claimableCount,
        string? resourceId,
        long? amount,
        long? nextResetAtMs,
        string authority,
        RtDedup dedup,
        string? ownerUid = null
    ) =>
        Guard(
            () =>
                Core.EmitReward(
                    opId: null,
                    source,
                    rewardId,
                    phase,
                    claimableCount,
                    resourceId,
                    amount,
                    nextResetAtMs,
                    authority,
                    dedup,
                    ownerUid
                ),
            nameof(ReportReward)
        );

    /// <param name="contentId">One of <see cref="RtContent"/>.</param>
    /// <param name="phase">One of <see cref="RtContentPhase"/>.</param>
    /// <param name="entryId">The stage, level or page of that part.</param>
    /// <param name="lockReason">One of <see cref="RtLockReason"/>, or null.</param>
    public static void ReportContent(
        string contentId,
        string phase,
        string? entryId = null,
        string? lockReason = null,
        long? required = null,
        long? current = null,
        long? nextAvailableAtMs = null,
        RtDedup dedup = RtDedup.None
    ) =>
        Guard(
            () =>
                Core.EmitContent(
                    contentId,
                    phase,
                    entryId,
                    lockReason,
                    required,
                    current,
                    nextAvailableAtMs,
                    shownMs: null,
                    dedup
                ),
            nameof(ReportContent)
        );

    /// <inheritdoc cref="ReportContent"/>
    public static void ReportContentLocked(
        string contentId,
        string lockReason,
        long? required,
        long? current,
        string? entryId
    ) =>
        ReportContent(
            contentId,
            RtContentPhase.Locked,
            entryId,
            lockReason,
            required,
            current,
            nextAvailableAtMs: null,
            RtDedup.Visit
        );

    static void ReportRefusal(
        RtOp? op,
        string phase,
        string result,
        string reason,
        string authority,
        bool isCostKnown,
        Action<RtOp> reportCost
    )
    {
        if (op is null)
            return;
        Guard(
            () =>
            {
                Core.EmitAction(op, phase, result, reason, authority, runIdOverride: null);
                if (isCostKnown)
                    reportCost(op);
            },
            nameof(ReportRefusal)
        );
    }

    static RetentionTelemetryCore Make(AnalyticsJournal journal) =>
        new(
            () => journal.Session.Id,
            static () => Game.Current.Clock.GetUtcNow().ToUnixTimeMilliseconds(),
            () => (long)journal.Now.TotalMilliseconds,
            static (name, parameters) => AnalyticsEventManager.Instance.LogEvent(name, parameters),
            new PersistentRetentionTelemetryStore(),
            Log.Warning
        );

    /// <summary>Whatever fails in here, the player never notices.</summary>
    static void Guard(Action tell, string what)
    {
        try
        {
            tell();
        }
        catch (Exception problem)
        {
            Warn(what, problem);
        }
    }

    static T Guard<T>(Func<T> tell, string what, T fallback)
    {
        try
        {
            return tell();
        }
        catch (Exception problem)
        {
            Warn(what, problem);
            return fallback;
        }
    }

    static void Warn(string what, Exception problem) =>
        Log.Warning($"{LogPrefix} {what} has failed: {problem.GetType().Name}: {problem.Message}");
}
