using System.Globalization;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>Gives each run its identity: its name, and the seeds from which its rooms, loot and cards follow.</summary>
public sealed class RunIdentity(SaveLoadDataManager save)
{
    ActiveRunData Run => save.ActiveRun;

    static long Ticks => Game.Current.Clock.GetUtcNow().UtcTicks;

    /// <summary>
    /// The account that plays, or else the one that the save belongs to; empty before the first sign-in.
    /// </summary>
    public string Owner => AuthRuntimeContext.Uid is { Length: > 0 } uid ? uid : save.Local.lastKnownFirebaseUid;

    /// <summary>
    /// Whether a run was prepared and never begun. The server may have taken its price, even if its answer was lost.
    /// </summary>
    public bool MayBePaid =>
        Run is { runInProgress: false, runId.Length: > 0 }
        && (Run.campaignRoute is { IsValid: true } || PaidRun.PriceOf(Run) > 0);

    /// <summary>Gives a normal run what it still lacks. False when nothing has changed.</summary>
    /// <param name="reason">Stands in the log.</param>
    public bool Ensure(int selectedCharacterType, string reason)
    {
        if (save.CurrentGameMode != GameModeType.Normal)
            return false;
        bool isNew = Run.runId.Length == 0;
        if (isNew)
        {
            // Earlier versions let the server name a run when it was paid. That name is still on its way.
            if (DurableOutboundQueue.HasPendingLegacyNormalRunStartForUid(Owner))
            {
                Log.Warning("[RunStart] The run waits for its name: an earlier version has paid for it.");
                return false;
            }
            Run.runId = CreateName();
            Run.runSeed = 0;
            Run.rngEventSeq = 0;
            Run.karmaRng = new();
            Run.karmaOfferSnapshots = [];
            Run.owedKarmaChoiceLevels = [];
            Run.runContentPolicy = null;
        }
        bool hasNewPolicy = PinPolicy("normal-run-session");
        bool hasNewSeeds = DrawSeeds(isNew, Math.Max(0, selectedCharacterType));
        if (!isNew && !hasNewPolicy && !hasNewSeeds)
            return false;
        save.Checkpoints.KeepSession("EnsureClientRunSession:" + reason);
        Log.Info(
            $"[RunStart] client run session prepared. reason={reason} "
                + $"runId={DurableOutboundQueue.UidSuffix(Run.runId)} runSeed={Run.runSeed} "
                + $"karmaRngIssued={Run.karmaRng.IsIssued}"
        );
        return true;
    }

    /// <summary>
    /// Prepares a run on a stage of the campaign. One that was prepared for the same stage is used again.
    /// </summary>
    public void Prepare(CampaignStageRoute route, int selectedCharacterType)
    {
        if (save.CurrentGameMode != GameModeType.Normal || !route.IsValid)
            throw new ArgumentException("A valid campaign entry and Normal run state are required.");
        if (Run.runInProgress)
            throw new InvalidOperationException("Cannot replace a campaign session while a run is in progress.");
        if (!route.IsSame(Run.campaignRoute))
            ForgetPrepared();
        Ensure(selectedCharacterType, "campaign_start");
        Run.campaignRoute = route.Copy();
        Run.normalStageIndex = route.stageIndex;
    }

    /// <summary>
    /// Makes room for a run on a stage of the list, which belongs to no chapter of the campaign. One that was prepared
    /// for the same stage and multiplier is used again.
    /// </summary>
    public void PrepareListed(int stageIndex, int multiplier)
    {
        if (Run.runInProgress)
            throw new InvalidOperationException("Cannot replace a session while a run is in progress.");
        if (Run.campaignRoute is null && Run.normalStageIndex == stageIndex && Run.runRewardMultiplier == multiplier)
            return;
        ForgetPrepared();
        Run.campaignRoute = null;
        Run.normalStageIndex = -1;
    }

    /// <summary>
    /// Prepares a run of a special mode. It belongs to no stage of the list and to no road through the campaign.
    /// </summary>
    public void PrepareSpecial(int multiplier)
    {
        ForgetPrepared();
        NameSpecial(save.Progress.selectedEventModeLevel);
        Run.runStartedAtTicks = Ticks;
        Run.normalStageIndex = -1;
        Run.runRewardMultiplier = multiplier;
        Run.campaignRoute = null;
    }

    /// <summary>
    /// Gives the run of a special mode a new name, by which all that it holds is drawn anew. This device keeps what
    /// belongs to the run under that name, and no server knows it.
    /// </summary>
    public void NameSpecial(int level)
    {
        Run.runId = string.Create(
            CultureInfo.InvariantCulture,
            $"run_special_{save.CurrentGameMode}_{level}_{Ticks:x}_{Guid.NewGuid():N}"
        );
        Run.runSeed = 0;
        Run.rngEventSeq = 0;
    }

    /// <summary>Gives up the prepared run, and gives the player back what he has paid for it.</summary>
    public void ForgetPrepared()
    {
        if (Run.runId.Length == 0)
            return;
        if (MayBePaid)
            UserCurrencyManager.Instance.Runs.GiveBack(floor: 0, next: 0);
        EmptyRun.ForgetSession(Run);
        save.Checkpoints.Forget();
    }

    /// <summary>Begins the prepared run, whose name and seeds stay as they are.</summary>
    public void Begin()
    {
        PinPolicy("BeginRun");
        KarmaManager.Instance.ClearDeferredKarmaCardChoiceQueueForHubEntry();
        Run.runInProgress = true;
        save.SetAutoCommitSuppressed(false);
        // An older run that still waits for an answer would stay in the file in place of this one.
        if (save.Continues.IsNormalWaiting)
            save.Continues.Forget();
        save.Local.runCount = Math.Max(0, save.Local.runCount) + 1;
        EmptyRun.ForgetCounts(Run);
        Run.adReviveUsed = false;
        BlessManager blessings = BlessManager.Instance;
        if (save.CurrentGameMode == GameModeType.Normal)
            blessings.Offers.RebuildRandomOfferStateFromRuntime();
        else
            blessings.Offers.Clear();
        save.Checkpoints.KeepSession("BeginRun");
        OpenReport("BeginRun");
        GenericEventRuntime.BeginCurrentRun();
        save.SaveAccountSoon();
    }

    /// <summary>Opens the report of the run. A run that is continued goes on in its own report.</summary>
    public void OpenReport(string reason)
    {
        if (!BackendFeatureFlags.IsRunSessionReportReady || Run is not { runInProgress: true, runId.Length: > 0 })
            return;
        if (Owner.Length > 0)
            RunSessionReportBuffer.BeginRun(Owner, Run.runId, Continues.Used(Run));
        else
            Log.Warning(
                $"[RunStart] OpenRunSessionReport skipped (no uid). reason={reason} "
                    + $"runId={DurableOutboundQueue.UidSuffix(Run.runId)}"
            );
    }

    /// <summary>Draws the seeds that the run lacks. False when it has all of them.</summary>
    bool DrawSeeds(bool isNew, int hero)
    {
        // An old run in progress without a seed goes on without one, or its rooms would change.
        bool lacksSeed = Run.runSeed < 1 && (isNew || !Run.runInProgress);
        if (lacksSeed)
            Run.runSeed = SeedOf($"{Run.runId}|runSeed|{Ticks:x}|{RandomPart()}");
        if (Run.runSeed < 1 || Run.karmaRng.IsIssued)
            return lacksSeed;
        Run.karmaRng = new()
        {
            seed = SeedOf($"{Run.runSeed}|karma|player:{hero}"),
            playerType = hero,
            catalogVersion = KarmaRngContract.CurrentCatalog,
            algorithmVersion = KarmaRngContract.CurrentAlgorithm,
        };
        return true;
    }

    /// <summary>Gives the run the policy of today. False when it has one already, which it keeps.</summary>
    bool PinPolicy(string reason)
    {
        if (RunContentPolicySnapshot.TryFromDto(Run.runContentPolicy, out _))
            return false;
        Run.runContentPolicy = RunContentPolicyRuntimeService.CloneCurrentDto();
        Log.Info($"[RunContentPolicy] pinned to run. reason={reason} revision={Run.runContentPolicy.revision}");
        return true;
    }

    static string CreateName() => string.Create(CultureInfo.InvariantCulture, $"run_client_{Ticks:x}_{RandomPart()}");

    /// <summary>The seed is never cut to a smaller number, since the server would take it for another run's.</summary>
    static long SeedOf(string text) => StableHash.Of(text, "runSeed");

    /// <summary>
    /// Drawn from the game's own chance, so that a demo or test with a seed finds the same rooms again.
    /// </summary>
    static string RandomPart()
    {
        IChance chance = Game.Of<IChance>();
        return string.Concat(
            Enumerable
                .Range(0, 4)
                .Select(_ => chance.Next(int.MinValue, int.MaxValue).ToString("x8", CultureInfo.InvariantCulture))
        );
    }
}
