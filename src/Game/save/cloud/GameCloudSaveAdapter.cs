using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>Brings what a player has done on his other devices into the save of this one.</summary>
/// <remarks>
/// This is the way of a save from one device to another:
/// <list type="number">
/// <item>
/// <see cref="SaveCopies"/> sends a copy to the server. The server refuses it if another device has sent one that
/// isn't part of it. Then the next steps come first. If the game is closing, or the camp keeps them waiting,
/// <see cref="SentCopies"/> does them for the server alone, by <see cref="PullDecision.JoinForServer"/>.
/// </item>
/// <item>
/// Each sign-in asks this class for the other device's copy, and so does <see cref="CampFollower"/> when the player
/// comes back to a camp that was left open.
/// </item>
/// <item>
/// <see cref="PullJudge"/> compares both saves, and <see cref="PullFacts.Decide"/> makes a <see cref="PullDecision"/>.
/// </item>
/// <item>
/// Mostly that is <see cref="MergeSaves"/>. If the old save is being played, <see cref="CampExchange"/> first waits for
/// the camp, and then begins the game anew.
/// </item>
/// </list>
/// </remarks>
public sealed partial class GameCloudSaveAdapter : Singleton<GameCloudSaveAdapter>, ICloudSave
{
    public const string ForceLocalFreshStartOncePrefsKey = "cheat_force_local_fresh_start_once",
        ForceCloudPullOnNextBootPrefsKey = "account_force_cloud_pull_on_next_boot";

    readonly CampExchange _exchange;
    readonly CampFollower _follower;
    PullAtBootResult _last = new();

    /// <summary>The last pull, which may still be under way.</summary>
    Task<PullAtBootResult> _pull = Task.FromResult(new PullAtBootResult());

    /// <summary>
    /// Whether the run here has kept another device's save away. The server sends that only once, so later pulls know
    /// nothing of it.
    /// </summary>
    bool _hasSkipped;

    public GameCloudSaveAdapter()
    {
        _exchange = new(this);
        _follower = new(this);
    }

    /// <summary>The player of the last pull; empty before the first one.</summary>
    public string LastPullFirebaseUid { get; private set; } = "";

    /// <summary>Whether the last answer also had the levels of the upgrades.</summary>
    public bool LastPullHadAstraLevels { get; private set; }

    public bool IsPullCompleted { get; private set; }

    /// <summary>Whether the save of another device is about to replace the one that is played.</summary>
    public bool IsExchanging => _exchange.IsUnderWay;

    /// <inheritdoc cref="CampExchange.IsKeptWaiting"/>
    public bool IsKeptWaiting => _exchange.IsKeptWaiting;

    bool IsPlayed => Game.Scenes.ActiveName == GameSceneBootstrapper.Scene;

    static KeyValueStore Settings => Game.Of<KeyValueStore>();

    /// <summary>
    /// Called when the player wants an account that he has elsewhere, in place of this device's save.
    /// </summary>
    public static void RequestForceCloudPullOnNextBoot(string reason)
    {
        Settings.SetInt(ForceCloudPullOnNextBootPrefsKey, 1);
        Settings.Flush();
        OpenChange.AwaitSave();
        Log.Info($"[account][force-cloud-pull] armed for next boot. reason={reason}");
    }

    /// <summary>For developers: the next sign-in begins with an empty save, whatever the server has.</summary>
    public static void ForceLocalFreshStartOnNextPull()
    {
        Settings.SetInt(ForceLocalFreshStartOncePrefsKey, 1);
        Settings.Flush();
    }

    public PullAtBootResult BuildLastPullResult() => _last;

    /// <summary>Never fails. The caller looks at <see cref="BuildLastPullResult"/>.</summary>
    /// <param name="isNewAccount">Changes nothing: the save here shows whether anybody has played.</param>
    public Task PullAtBootAsync(string uid, bool isNewAccount, bool preferCloudEvenIfNoRun) =>
        Pull(uid, preferCloudEvenIfNoRun);

    /// <summary>
    /// Called when it is known whether the player's old run goes on. If another device's save was skipped because of
    /// that run, it is fetched again.
    /// </summary>
    /// <returns>
    /// False if there is none. Otherwise the server also gets a copy from here, as soon as it takes one.
    /// </returns>
    public bool TakeSkipped()
    {
        if (!_hasSkipped)
            return false;
        _hasSkipped = false;
        FetchSkipped().Watch("fetching a save that was skipped");
        return true;
    }

    /// <summary>Fetches the save again when another device may have played on.</summary>
    public void PullAgain() => TryPullAgain().Watch("fetching the save of another device");

    /// <inheritdoc cref="PullAgain"/>
    /// <returns>
    /// False if the server gave no answer, or if the last pull is still under way: that may have asked too early.
    /// </returns>
    public async Task<bool> TryPullAgain()
    {
        // An account that was made in this session has had no pull yet.
        if (AuthRuntimeContext.Uid is not { Length: > 0 } uid || !IsPullCompleted && LastPullFirebaseUid.Length > 0)
            return false;
        return (await Pull(uid, prefersCopy: false)).fetchSucceeded;
    }

    protected override void Created()
    {
        base.Created();
        if (!IsAlive)
            return;
        Game.Add<ICloudSave>(this);
        // Added last, so that all others have saved before.
        Game.Application.Quitting += SendLast;
        Game.Application.FocusGained += TellWaiting;
        _follower.Begin();
        // Until the channel is known, no reports of runs are sent.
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

    async Task FetchSkipped()
    {
        AskAgain();
        if (!_pull.IsCompleted)
        {
            string uid = AuthRuntimeContext.Uid;
            // If it brings that save, it also decides what becomes of it.
            if ((await _pull).hasSnapshot || AuthRuntimeContext.Uid != uid)
                return;
            // It was sent before the mark was changed. So "nothing new" has changed that back.
            AskAgain();
        }
        await TryPullAgain();
        // Nothing else would tell the other device before the next floor. If the server refuses this copy, the other
        // save is fetched once more.
        if (!_last.hasSnapshot)
            SaveLoadDataManager.Instance.Copies.Want();
    }

    static void AskAgain()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.Local.serverCopy.AskAgain();
        // The end of the run was saved in this step. A copy of that save would replace the one that is still wanted.
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    static Task SendLast() => SaveLoadDataManager.Instance.Copies.Finish();

    /// <summary>Sends all that waits for the server, since the line may be back after a break.</summary>
    static void TellWaiting()
    {
        if (AuthRuntimeContext.Uid is not { Length: > 0 } uid)
            return;
        RunSessionReportDispatcher.DispatchPending(uid);
        DurableOutboundQueue.TryFlushAsync(uid).Watch("sending what waits for the server");
    }

    Task<PullAtBootResult> Pull(string uid, bool prefersCopy) => _pull = PullNow(uid, prefersCopy);

    async Task<PullAtBootResult> PullNow(string uid, bool prefersCopy)
    {
        var result = new PullAtBootResult();
        _last = result;
        IsPullCompleted = false;
        LastPullFirebaseUid = uid;
        LastPullHadAstraLevels = false;
        // The answer that comes now knows more than the last one.
        _exchange.ForgetAnswer();
        Exception? fault = null;
        try
        {
            await Take(result, uid, prefersCopy);
        }
        catch (Exception problem)
        {
            result.error = $"{problem.GetType().Name}: {problem.Message}";
            fault = problem is OperationCanceledException ? null : problem;
        }
        if (fault is not null)
            Log.Error("[save] the other devices' save was not taken", fault);
        else if (result.error is { } error)
            Log.Warning($"[save] the other devices' save was not taken: {error}");
        // A newer pull may have begun meanwhile, also for another player.
        IsPullCompleted |= result == _last;
        return result;
    }

    async Task Take(PullAtBootResult result, string uid, bool prefersCopy)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (TakeRequest(ForceLocalFreshStartOncePrefsKey))
        {
            BeginFresh(save, uid);
            return;
        }
        // This one decides nothing and is only put away: the coordinator also knows for which account it was made.
        TakeRequest(ForceCloudPullOnNextBootPrefsKey);
        result.forceCloudPull = OpenChange.AwaitsSaveOf(uid);
        SaveSnapshotResponse? answer = await ServerSnapshot.FetchAsync();
        if (AuthRuntimeContext.Uid != uid)
            throw new OperationCanceledException("Somebody else plays by now.");
        result.fetchSucceeded = answer is not null;
        result.hasSnapshot = answer is { json.Length: > 0 };
        LastPullHadAstraLevels = answer is { serverFields.hasAstraLevels: true };
        PulledSave pulled = await PullJudge.Hear(save, uid, answer, result.forceCloudPull, prefersCopy);
        pulled.TakeNumbers();
        result.wasAlien = pulled.IsStrangers;
        result.error = pulled.Problem;
        result.isUnreadable = pulled.Problem is not null;
        // While a game is played, the exchange waits for the camp and a cover.
        if (pulled.Replaces && IsPlayed)
        {
            _exchange.Begin(pulled);
            return;
        }
        switch (pulled.Carry())
        {
            case PullEnd.Established:
                result.appliedFullSnapshot = true;
                _hasSkipped = false;
                break;
            case PullEnd.Skipped:
                result.skippedByLocalActiveRun = true;
                _hasSkipped = true;
                break;
            case PullEnd.Refused:
                result.error = pulled.IsStrangers
                    ? "EMPTY_FORCE_CLOUD_PULL_SNAPSHOT"
                    : "EMPTY_FORCE_CLOUD_PULL_SNAPSHOT_SAME_OWNER";
                break;
            // The server inside the game has no other device.
            case PullEnd.KeptWithNews when IsPlayed && BackendEndpoints.IsElsewhere:
                _exchange.BeginAnew();
                break;
        }
    }

    /// <summary>Begins with an empty save, and lets the server take that in place of its copy.</summary>
    void BeginFresh(SaveLoadDataManager save, string uid)
    {
        // A game that is played already has begun with an empty save.
        if (!IsPlayed)
        {
            save.ResetLocalToDefault(validate: true, writeToDisk: false);
            save.MarkInitialized();
        }
        save.Local.serverCopy.IgnoreAll();
        save.StampLocalOwnerUid(uid, writeToDisk: true);
    }

    /// <summary>Whether a setting asks for something at this sign-in. It does so only once.</summary>
    static bool TakeRequest(string key)
    {
        if (Settings.GetInt(key) != 1)
            return false;
        Settings.Delete(key);
        Settings.Flush();
        return true;
    }
}
