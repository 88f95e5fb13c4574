using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The satiety, which is what runs cost (<see cref="RunPayments"/>). It grows back over time, and the server counts it.
/// </summary>
public sealed class SatietyPurse(UserCurrencyManager purse)
{
    public const string TooLittle = "ERR_INSUFFICIENT_SATIETY_LOCAL",
        NobodySignedIn = "ERR_AUTH_UID_EMPTY",
        NoRun = "ERR_RUN_SESSION_RECOVERY_PENDING";

    const string BarrierKey = "satiety";

    readonly KnownSatiety _known = new();

    /// <summary>
    /// The error code of the last payment if it wasn't possible, or of what the server has refused since then.
    /// </summary>
    public string? LastError { get; internal set; }

    public SatietyCountdown Countdown { get; } = new(purse);

    /// <summary>
    /// The maximum up to which satiety grows back. Food and paid refills can go beyond it.
    /// </summary>
    public int Most => Math.Max(purse.baseSatiety, IsMember ? purse.fullnessBonusSatiety : 0) + MoreByAstra;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static StaminaRules Rules => UserCurrencyManager.Rules.stamina;
    static int MoreByAstra => AstraManager.Instance.GetMaxSatietyBonus();
    static bool IsMember => ShopManager.Instance.Members.Has(Membership.Fullness);

    /// <summary>Whether the player certainly has too little, so that there is no need to ask the server.</summary>
    public bool IsKnownShortage(int cost) =>
        cost > 0 && Save.Server.satiety < cost && !Countdown.IsDue && _known.IsTrue;

    /// <summary>
    /// The key of what a player reads who has too little, where he isn't offered a meal instead. Null if it is enough.
    /// </summary>
    public static string? ShortageFor(int cost) => Save.Server.satiety < cost ? "UI_NotEnoughSatiety_Name" : null;

    /// <summary>Adds satiety at once, and tells the server later.</summary>
    /// <param name="key">If the server was asked to add it before, and didn't answer, the key of that request.</param>
    public bool TryAddAtOnce(int amount, string source, string? key = null)
    {
        if (amount < 1 || AuthRuntimeContext.Uid.Length == 0)
            return false;
        // Only refills go beyond the maximum. But if the satiety is already above it, nothing is taken away.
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

    public async Task<bool> Add(int amount, string source, bool showLoading) =>
        await Add(amount, source, PurseCalls.NewKey, showLoading) == true;

    /// <summary>Asks the server to add satiety. Null if it doesn't answer.</summary>
    /// <param name="secondsAgo">How long ago the player has wished for it.</param>
    public async Task<bool?> Add(int amount, string source, string key, bool showLoading, int secondsAgo = 0)
    {
        var request = new WalletAddSatietyRequest
        {
            amount = amount,
            source = source,
            idempotencyKey = key,
            secondsAgo = secondsAgo,
        };
        ServerAnswer<WalletSatietyResponse> answer = await BackendClient.Ask(
            BackendClients.Wallet.AddSatietyAsync(request, CancellationToken.None),
            showLoading
        );
        return answer.IsUnanswered ? null : TakeChange(answer.Said, answer.Asked);
    }

    public async Task<bool> Read(bool showLoading = false)
    {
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
                RewardSettlement.IsProtectedFromRead(BarrierKey, told.Asked)
                || UntoldChanges.Unanswered.Contains(UntoldChanges.Satiety)
            )
                return true;
            Write(answer, new(told.Asked, isRepeated: false, isChange: false));
            purse.Refills.Settle().Watch("a refill that was begun");
            isTold = answer.ok;
            return true;
        }
        finally
        {
            _known.EndRead(changes, isTold);
        }
    }

    /// <summary>Takes over what an answer tells about the satiety.</summary>
    /// <returns>Whether the server has granted what was asked for.</returns>
    public bool TakeChange(WalletSatietyResponse? answer, ReadTicket asked)
    {
        if (answer is null)
            return false;
        if (!answer.ok)
            LastError = answer.error;
        // The answer doesn't tell the satiety, or what it tells may be old. So it is read again.
        if (answer.maxSatiety < 1 || answer.idempotent || RewardSettlement.IsProtectedFromRead(BarrierKey, asked))
            Read().Watch("reading the satiety");
        else
        {
            RewardSettlement.MarkExact(BarrierKey);
            Write(answer, new(asked, isRepeated: false, isChange: true));
            _known.Tell(answer.ok);
        }
        return answer.ok;
    }

    /// <summary>Spends satiety on a run. A negative amount comes back from one.</summary>
    internal void Spend(int amount)
    {
        long spent = Save.Server.achievementLifetimeSatietySpent + (long)amount;
        Save.Server.achievementLifetimeSatietySpent = (int)Math.Clamp(spent, 0, int.MaxValue);
        ChangeAtOnce(Save.Server.satiety - amount);
    }

    void Write(WalletSatietyResponse answer, ToldBalances keys)
    {
        ServerAuthorityData server = Save.Server;
        purse.baseSatiety = Math.Max(1, WithoutAstra(answer.maxSatiety));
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
        purse.Keys.TakeWithSatiety(answer, keys);
    }

    /// <summary>
    /// The maximum without what Astra adds to it. Some servers leave her part out themselves, and tell exactly the
    /// player's basic value. The one of members must not count for others, who may reach it with her help.
    /// </summary>
    static int WithoutAstra(int told) =>
        told == (IsMember ? Rules.mostWithFullness : Rules.most) ? told : told - MoreByAstra;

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
