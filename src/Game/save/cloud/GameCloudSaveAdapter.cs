using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Brings what a player has done on his other devices into the save of this one. Each sign-in asks for it. What then
/// happens is one decision, <see cref="PullFacts.Decide"/>; here are the deeds. What is sent from here stands in
/// <see cref="SaveCopies"/>.
/// </summary>
public sealed class GameCloudSaveAdapter : Singleton<GameCloudSaveAdapter>, ICloudSave
{
    public const string ForceLocalFreshStartOncePrefsKey = "cheat_force_local_fresh_start_once",
        ForceCloudPullOnNextBootPrefsKey = "account_force_cloud_pull_on_next_boot";

    readonly CampExchange _exchange;
    readonly CampFollower _follower;
    PullAtBootResult _last = new();

    public GameCloudSaveAdapter()
    {
        _exchange = new(this);
        _follower = new(this);
    }

    /// <summary>Whom the last pull was for; empty before the first.</summary>
    public string LastPullFirebaseUid { get; private set; } = "";

    /// <summary>The last answer told the levels of the upgrades too.</summary>
    public bool LastPullHadAstraLevels { get; private set; }

    public bool IsPullCompleted { get; private set; }

    /// <summary>The save of another device is about to take the place of the one that is played.</summary>
    public bool IsExchanging => _exchange.IsUnderWay;

    bool IsPlayed => Game.Scenes.ActiveName == GameSceneBootstrapper.Scene;

    static KeyValueStore Settings => Game.Of<KeyValueStore>();

    /// <inheritdoc cref="ServerSnapshot.FetchAsync"/>
    public static Task<SaveSnapshotResponse?> TryFirebaseGetSnapshotResponseAsync() => ServerSnapshot.FetchAsync();

    /// <inheritdoc cref="ServerSnapshot.Apply"/>
    public static void ApplyFirebaseSnapshotServerFields(
        SaveSnapshotResponse? answer,
        bool applyHighestNormalStageCleared,
        string? reconcileOwnerUid
    ) => ServerSnapshot.Apply(answer, applyHighestNormalStageCleared, reconcileOwnerUid);

    /// <summary>The player wants an account that he has elsewhere, so what is here won't do.</summary>
    public static void RequestForceCloudPullOnNextBoot(string reason)
    {
        Settings.SetInt(ForceCloudPullOnNextBootPrefsKey, 1);
        Settings.Flush();
        AccountRestartCoordinator.ArmForceCloudPull();
        Log.Info($"[account][force-cloud-pull] armed for next boot. reason={reason}");
    }

    /// <summary>For those who build the game: the next sign-in begins with nothing, whatever the server has.</summary>
    public static void ForceLocalFreshStartOnNextPull()
    {
        Settings.SetInt(ForceLocalFreshStartOncePrefsKey, 1);
        Settings.Flush();
    }

    public PullAtBootResult BuildLastPullResult() => _last;

    /// <summary>Never fails: whoever signs in looks at <see cref="BuildLastPullResult"/>.</summary>
    public Task PullAtBootAsync(string uid, bool isNewAccount, bool preferCloudEvenIfNoRun) =>
        Pull(uid, isNewAccount, preferCloudEvenIfNoRun, isPlaying: false);

    /// <summary>The run that counted more than another device's save doesn't go on.</summary>
    public void TakeSkipped()
    {
        if (!_last.skippedByLocalActiveRun)
            return;
        SaveLoadDataManager.Instance.Local.serverCopy.seen = "";
        PullAgain();
    }

    /// <summary>Another device has played on meanwhile.</summary>
    public void PullAgain()
    {
        // Whoever has only just got his account has had nothing to fetch.
        if (AuthRuntimeContext.Uid is { Length: > 0 } uid && (IsPullCompleted || LastPullFirebaseUid.Length == 0))
            Pull(uid, isNewAccount: false, prefersCopy: false, isPlaying: true)
                .Watch("fetching the save of another device");
    }

    protected override void Created()
    {
        base.Created();
        if (!IsAlive)
            return;
        Game.Add<ICloudSave>(this);
        // After everybody who still saves something.
        Game.Application.Quitting += SendLast;
        Game.Application.FocusGained += TellWaiting;
        _follower.Begin();
        // Before that nobody takes the report of a run that ended with the game.
        ReleaseChannelContext.OnChannelChanged += TellWaiting;
    }

    protected override void Destroyed()
    {
        Game.Remove<ICloudSave>(this);
        Game.Application.Quitting -= SendLast;
        Game.Application.FocusGained -= TellWaiting;
        _follower.End();
        ReleaseChannelContext.OnChannelChanged -= TellWaiting;
        base.Destroyed();
    }

    static Task SendLast() => SaveLoadDataManager.Instance.Copies.Finish();

    /// <summary>The line may be back after a break.</summary>
    static void TellWaiting()
    {
        if (AuthRuntimeContext.Uid is not { Length: > 0 } uid)
            return;
        RunSessionReportDispatcher.DispatchPending(uid);
        DurableOutboundQueue.TryFlushAsync(uid).Watch("sending what waits for the server");
    }

    async Task Pull(string uid, bool isNewAccount, bool prefersCopy, bool isPlaying)
    {
        _last = new();
        IsPullCompleted = false;
        LastPullFirebaseUid = uid;
        LastPullHadAstraLevels = false;
        // It knows less than the answer that comes now.
        _exchange.ForgetAnswer();
        try
        {
            await Take(uid, isNewAccount, prefersCopy, isPlaying);
        }
        catch (Exception problem)
        {
            _last.error = $"{problem.GetType().Name}: {problem.Message}";
        }
        if (_last.error is { } error)
            Log.Warning($"[save] the other devices' save was not taken: {error}");
        IsPullCompleted = true;
    }

    async Task Take(string uid, bool isNewAccount, bool prefersCopy, bool isPlaying)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (TakeMark(ForceLocalFreshStartOncePrefsKey))
        {
            // Who plays already has begun with nothing.
            if (!IsPlayed)
            {
                save.ResetLocalToDefault(validate: true, writeToDisk: false);
                save.MarkInitialized();
            }
            save.Local.serverCopy.seen = SaveCopyMark.Any;
            save.StampLocalOwnerUid(uid, writeToDisk: true);
            return;
        }
        // Of a release in which it was enough by itself.
        TakeMark(ForceCloudPullOnNextBootPrefsKey);
        _last.forceCloudPull = AccountRestartCoordinator.IsForceCloudPullPending(uid);
        SaveSnapshotResponse? answer = await ServerSnapshot.FetchAsync();
        if (AuthRuntimeContext.Uid != uid)
            throw new OperationCanceledException("Somebody else plays by now.");
        _last.fetchSucceeded = answer is not null;
        _last.hasSnapshot = answer is { json.Length: > 0 };
        LastPullHadAstraLevels = answer is { serverFields.hasAstraLevels: true };
        var pulled = new PulledSave(save, uid, answer, _last, isPlaying);
        PullDecision decision = await pulled.Decide(isNewAccount, prefersCopy);
        // Who plays already is brought there under a cover.
        if (pulled.Replaces(decision) && IsPlayed)
        {
            _exchange.Begin(pulled, decision);
            return;
        }
        pulled.Carry(decision);
        // The server inside the game has no other device.
        if (pulled.OpensMore(decision) && IsPlayed && BackendEndpoints.IsElsewhere)
            _exchange.BeginAnew();
    }

    static bool TakeMark(string key)
    {
        if (Settings.GetInt(key) != 1)
            return false;
        Settings.Delete(key);
        Settings.Flush();
        return true;
    }
}
