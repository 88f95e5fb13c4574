using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// What runs cost. The server lets it grow back; here it is spent at once, so that a run begins at the press.
/// </summary>
public sealed class SatietyPurse(UserCurrencyManager purse)
{
    public const string TooLittle = "ERR_INSUFFICIENT_SATIETY_LOCAL",
        NobodySignedIn = "ERR_AUTH_UID_EMPTY",
        NoRun = "ERR_RUN_SESSION_RECOVERY_PENDING";

    const string BarrierKey = "satiety";

    readonly PaidRun _run = new();
    readonly KnownSatiety _known = new();
    int _toldMost;

    /// <summary>Why the last spend has failed, as the server names it.</summary>
    public string? LastError { get; private set; }

    /// <summary>The next payment that waits for the server is for a special mode, and opens no run.</summary>
    public bool IsNextForSpecialMode { get; set; }

    public SatietyCountdown Countdown { get; } = new(purse);

    /// <summary>
    /// The maximum up to which satiety grows. Food fills beyond it, and so does a refill that was paid for.
    /// </summary>
    public int Most
    {
        get
        {
            int astra = AstraManager.Instance.GetMaxSatietyBonus();
            return Math.Max(
                (ShopManager.Instance.IsFullnessActive ? purse.fullnessBonusSatiety : purse.baseSatiety) + astra,
                WithAstra(_toldMost, astra)
            );
        }
    }

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static StaminaRules Rules => UserCurrencyManager.Rules.stamina;

    /// <summary>Whether a run can be refused without asking the server, which would refuse it, too.</summary>
    public bool IsKnownShortage(int cost) =>
        cost > 0 && Save.Server.satiety < cost && !Countdown.IsDue && _known.IsTrue;

    /// <summary>
    /// Pays for a run that may begin at once. False, and nothing has changed, when <see cref="LastError"/> says why.
    /// </summary>
    public bool TrySpendAtOnce(
        int amount,
        int hero,
        string reason,
        bool isSpecialMode,
        int rewardMultiplier,
        float rewardScale
    )
    {
        if (amount < 0)
            return false;
        string uid = AuthRuntimeContext.Uid;
        LastError =
            Save.Server.satiety < amount ? TooLittle
            : uid.Length == 0 ? NobodySignedIn
            : null;
        // The satiety may have grown since the server last told it.
        if (LastError == TooLittle)
            Read(showLoading: false).Watch("reading the satiety");
        if (LastError is not null)
            return false;
        if (!_run.TryPrepare(hero, isSpecialMode, "local_first:" + reason))
        {
            LastError = NoRun;
            DurableOutboundQueue.TryFlushAsync(uid).Watch("telling the server");
            return false;
        }
        Save.Server.achievementLifetimeSatietySpent = (int)
            Math.Min(int.MaxValue, Save.Server.achievementLifetimeSatietySpent + (long)amount);
        ChangeAtOnce(Save.Server.satiety - amount);
        string key = PurseCalls.KeyOf($"spendSatietyLocal:{reason}");
        DurableOutboundQueue.Leave(
            QueueItemType.WalletSpendSatiety,
            isSpecialMode ? key : RouteInKey.Add(Save.ActiveRun.campaignRoute, key),
            new DurableOutboundQueue.WalletSpendSatietyPayload
            {
                clientRunSessionVersion = 1,
                amount = amount,
                selectedCharacterType = hero,
                suppressRunIdAssignment = isSpecialMode,
                normalStageIndex = _run.StageIndex,
                clientRunId = _run.Id,
                clientRunSeed = _run.Seed,
                clientKarmaRngSeed = _run.KarmaSeed,
                rewardMultiplier = Math.Max(1, rewardMultiplier),
                rewardScale = Math.Clamp(rewardScale, StarSeedReward.LeastScale, 1),
            }
        );
        return true;
    }

    /// <param name="key">The key under which the server was asked for the same before, if it was.</param>
    public bool TryAddAtOnce(int amount, string source, string? key = null)
    {
        if (amount < 1 || AuthRuntimeContext.Uid.Length == 0)
            return false;
        // Only refills go beyond the maximum. What lies above it already stays.
        int most = SatietyRefills.IsRefill(source) ? int.MaxValue : Math.Max(Most, Save.Server.satiety);
        ChangeAtOnce((int)Math.Min(most, (long)Save.Server.satiety + amount));
        DurableOutboundQueue.Leave(
            QueueItemType.WalletAddSatiety,
            key ?? PurseCalls.KeyOf($"addSatietyLocal:{source}"),
            new DurableOutboundQueue.WalletAddSatietyPayload { amount = amount, source = source },
            wasSent: key is not null
        );
        return true;
    }

    /// <summary>
    /// Gives back the satiety of a run that can't be played on. The server ends the run and does the same.
    /// </summary>
    public void GiveBack(int floor, int next)
    {
        if (Save.Identity.Owner is not { Length: > 0 } owner)
            return;
        int paid = PaidRun.PriceOf(Save.ActiveRun);
        ChangeAtOnce(Save.Server.satiety + paid);
        Save.Server.achievementLifetimeSatietySpent = Math.Max(0, Save.Server.achievementLifetimeSatietySpent - paid);
        DurableOutboundQueue.Leave(
            QueueItemType.WalletAddSatiety,
            RunRefund.KeyOf(Save.ActiveRun.runId, floor, next),
            new DurableOutboundQueue.WalletAddSatietyPayload { amount = paid, source = RunRefund.Source },
            owner
        );
    }

    /// <summary>Pays for a run that begins only when the server has answered.</summary>
    public async Task<bool> Spend(int amount, int hero, bool showLoading)
    {
        if (amount < 0)
            return false;
        bool isSpecialMode = IsNextForSpecialMode;
        IsNextForSpecialMode = false;
        LastError = Save.Server.satiety < amount ? TooLittle : null;
        if (LastError is not null)
            return false;
        if (!_run.TryPrepare(hero, isSpecialMode, "server_wait"))
        {
            LastError = NoRun;
            DurableOutboundQueue.TryFlushAsync(AuthRuntimeContext.Uid).Watch("telling the server");
            return false;
        }
        var request = new WalletSpendSatietyRequest
        {
            amount = amount,
            selectedCharacterType = hero,
            suppressRunIdAssignment = isSpecialMode,
            normalStageIndex = _run.StageIndex,
            clientRunId = _run.Id,
            clientRunSeed = _run.Seed,
            clientKarmaRngSeed = _run.KarmaSeed,
        };
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        ServerAnswer<WalletSatietyResponse> answer = await BackendClient.Pay(
            request,
            BackendClients.Wallet.SpendSatietyAsync,
            showLoading,
            $"satiety:{amount}:{_run.Id}"
        );
        return Take(answer.Said, asked, opensRun: !isSpecialMode, isOfServer: false);
    }

    public async Task<bool> Add(int amount, string source, bool showLoading) =>
        await Add(amount, source, PurseCalls.NewKey, showLoading) == true;

    /// <summary>Asks the server to add satiety. Null without an answer.</summary>
    public async Task<bool?> Add(int amount, string source, string key, bool showLoading)
    {
        var request = new WalletAddSatietyRequest
        {
            amount = amount,
            source = source,
            idempotencyKey = key,
        };
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        ServerAnswer<WalletSatietyResponse> answer = await BackendClient.Ask(
            BackendClients.Wallet.AddSatietyAsync(request, CancellationToken.None),
            showLoading
        );
        return answer.IsUnanswered ? null : Take(answer.Said, asked, opensRun: false, isOfServer: false);
    }

    public async Task<bool> Read(bool showLoading)
    {
        RewardSettlement.ReadTicket ticket = RewardSettlement.CaptureReadTicket();
        int changes = _known.BeginRead();
        bool isTold = false;
        try
        {
            ServerAnswer<WalletSatietyResponse> told = await BackendClient.Ask(
                BackendClients.Wallet.GetSatietyAsync(CancellationToken.None),
                showLoading
            );
            if (told.Said is not { maxSatiety: > 0 } answer)
                return false;
            if (
                RewardSettlement.IsProtectedFromRead(BarrierKey, ticket)
                || UntoldChanges.Unanswered.Contains(UntoldChanges.Satiety)
            )
                return true;
            Write(answer);
            purse.Refills.Settle().Watch("a refill that was begun");
            isTold = answer.ok;
            return true;
        }
        finally
        {
            _known.EndRead(changes, isTold);
        }
    }

    /// <param name="opensRun">The answer tells of the run that was paid for.</param>
    /// <param name="isOfServer">The server has named that run, as it did for older releases.</param>
    public bool Take(WalletSatietyResponse? answer, RewardSettlement.ReadTicket asked, bool opensRun, bool isOfServer)
    {
        if (answer is null)
            return false;
        if (!answer.ok)
            LastError = answer.error;
        // A refusal that says nothing but its reason reads as if there were none, a repeated answer tells of the time
        // of the first, and another one may have overtaken it.
        if (answer.maxSatiety < 1 || answer.idempotent || RewardSettlement.IsProtectedFromRead(BarrierKey, asked))
            Read(showLoading: false).Watch("reading the satiety");
        else
        {
            RewardSettlement.MarkExact(BarrierKey);
            Write(answer);
            _known.Tell(answer.ok);
        }
        if (answer.ok && opensRun)
            _run.Confirm(answer, isOfServer);
        return answer.ok;
    }

    void Write(WalletSatietyResponse answer)
    {
        ServerAuthorityData server = Save.Server;
        int astra = AstraManager.Instance.GetMaxSatietyBonus();
        _toldMost = answer.maxSatiety;
        purse.baseSatiety = Math.Max(1, WithAstra(_toldMost, astra) - astra);
        server.lastSaveTimeTicks = answer.lastSaveTimeTicks;
        purse.Refills.Take(answer);
        server.achievementLifetimeSatietySpent = Math.Max(0, answer.achievementLifetimeSatietySpent);
        server.satiety = UntoldChanges.AddTo(answer.satiety, UntoldChanges.Satiety);
        Countdown.Begin(
            server.satiety >= Most ? 0
            : answer.satietyRegenTimer > 0 ? answer.satietyRegenTimer
            : purse.SatietyRegenSeconds
        );
        Tell();
        if (!KeyPurse.IsOnlyAnError(answer.error, answer.goldenKey, answer.dimensionKey, answer.rootKey))
            purse.Keys.TakeExact(answer.goldenKey, answer.dimensionKey, answer.rootKey);
    }

    /// <summary>The server tells a plain maximum without what Astra adds to it, and any other one with it.</summary>
    static int WithAstra(int told, int astra) =>
        told == Rules.most || told == Rules.mostWithFullness ? told + astra : told;

    void ChangeAtOnce(int points)
    {
        ServerAuthorityData server = Save.Server;
        bool wasFull = server.satiety >= Most;
        server.satiety = points;
        Countdown.Follow(wasFull);
        purse.UpdateLastSaveTime();
        _known.Change();
        Tell();
    }

    void Tell()
    {
        Save.SaveAccountSoon();
        purse.RefreshCurrencyUI();
    }
}
