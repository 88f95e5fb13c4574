using System.Reflection;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.IAP;
using static PassService;

/// <summary>
/// The server's newest answers about the passes of this account. They are kept unchanged. Callers get copies, to which
/// is added what the player has claimed or achieved since.
/// </summary>
sealed class PassReads : IForgetsAccount
{
    static readonly TimeSpan _lifetime = TimeSpan.FromMinutes(5);

    readonly ReadCache<List<BattlePassDetail>?> _list;

    /// <summary>Has an answer for each pass.</summary>
    readonly ReadCache<BattlePassDetail?> _details;

    /// <summary>
    /// The progression mode of each pass, by its id. It never changes, so it outlives everything else here.
    /// </summary>
    readonly Dictionary<string, string> _modes = new(StringComparer.OrdinalIgnoreCase);

    public PassReads()
    {
        _list = new(_lifetime) { TakeOver = list => list?.ForEach(Hear) };
        _details = new(_lifetime) { TakeOver = pass => Hear(pass!) }; // Null is never kept.
        IAPManager.BattlePassPurchaseSucceeded += OpenSpecialSide;
    }

    /// <summary>Raised with the id of a pass when the server has answered about it.</summary>
    public event Action<string>? Heard;

    /// <summary>How many pieces of equipment were drawn for each pass.</summary>
    public Dictionary<string, int> Draws { get; } = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>
    /// For a screen that tells the player itself what went wrong: it gets the exception. Null for an answer that can't
    /// be read.
    /// </summary>
    public async Task<List<BattlePassListEntry>?> ReadList(bool forceRefresh)
    {
        await CampaignProgressService.SynchronizeLegacyHnscIfNeededAsync();
        await _list.GetAsync(AskForList, forceRefresh, CancellationToken.None);
        return FindList();
    }

    /// <inheritdoc cref="ReadList"/>
    public async Task<BattlePassDetail?> ReadDetail(string passId, bool forceRefresh)
    {
        if (passId.Length == 0)
            return null;
        await CampaignProgressService.SynchronizeLegacyHnscIfNeededAsync();
        await _details.GetAsync(passId, Ask, forceRefresh, CancellationToken.None);
        return _details.Last(passId) is { } known ? Current(known) : null;

        async Task<BattlePassDetail?> Ask()
        {
            await SendWaiting();
            return await AskForDetail(passId);
        }
    }

    /// <summary>The passes of the last answer, however old it is.</summary>
    public List<BattlePassListEntry>? FindList() =>
        _list.Last() is not { } list ? null : [.. list.Where(IsShown).Select(static pass => EntryOf(Current(pass)))];

    /// <summary>
    /// What the last answer about a pass says, or else the list. Null if nothing is known of the pass.
    /// </summary>
    public BattlePassDetail? FindDetail(string passId)
    {
        BattlePassDetail? pass = _details.Last(passId) ?? _list.Last()?.Find(one => one.passId == passId);
        return pass is null ? null : Current(pass);
    }

    /// <summary>The progression mode of a pass. Null if nothing is known of the pass.</summary>
    public string? ModeOf(string passId) => _modes.GetValueOrDefault(passId);

    void IForgetsAccount.ForgetAccount() => ClearAccountScopedCache();

    public void Forget()
    {
        _list.Invalidate();
        _details.Invalidate();
    }

    /// <summary>The list tells of this pass, too.</summary>
    public void Forget(string passId)
    {
        _list.Invalidate();
        _details.Invalidate(passId);
    }

    /// <summary>Writes the list into the save, for others who read it there.</summary>
    public static void Keep(List<BattlePassListEntry> passes) =>
        SaveLoadDataManager.Instance.ApplyBattlePassServerCache(
            [.. passes.Select(As<BattlePassListEntrySave>)],
            save: true
        );

    /// <summary>
    /// Whether the rewards were already claimed on another device. This is asked before the claim that waits here is
    /// sent.
    /// </summary>
    public static async Task<bool> WereHad(string passId, int level) =>
        (await BackendClient.Ask(AskForDetail(passId))).Said is { } pass
        && pass.freeClaimedLevel >= level
        && (!pass.premiumPurchased || pass.premiumClaimedLevel >= level);

    /// <summary>The player has paid for it in the store.</summary>
    void OpenSpecialSide(string passId)
    {
        Forget(passId);
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (save.Server.battlePassList.Find(pass => pass.passId == passId) is not { } known)
            return;
        known.premiumPurchased = true;
        save.ApplyBattlePassServerCache(save.Server.battlePassList, save: true);
    }

    static bool IsShown(BattlePassDetail pass) => !PassTimes.IsOver(pass.endDate) && PassKind.Of(pass).IsKnown;

    /// <summary>Null for an answer that can't be read. The old one stays then.</summary>
    static async Task<List<BattlePassDetail>?> AskForList()
    {
        await SendWaiting();
        return PassAnswers.ReadList(
            await BackendClients.Pass.GetListRawAsync(
                new() { appVersion = Application.Version },
                CancellationToken.None
            )
        );
    }

    /// <inheritdoc cref="AskForList"/>
    static async Task<BattlePassDetail?> AskForDetail(string passId) =>
        PassAnswers.ReadDetail(
            await BackendClients.Pass.GetDetailRawAsync(
                new() { passId = passId, appVersion = Application.Version },
                CancellationToken.None
            ),
            passId
        );

    void Hear(BattlePassDetail pass)
    {
        _modes[pass.passId] = pass.progressionMode;
        if (pass.hasEquipmentDrawBaseline)
            ApplyEquipmentDrawPassProgressFromServer(pass.passId, pass.equipmentDrawBaseline, pass.equipmentDrawCount);
        Game.Own<TakenPassLevels>().Hear(pass);
        PassPointPurchases.Hear(pass);
        Heard.Tell(pass.passId, "pass");
    }

    /// <summary>Sends the waiting claims first, or the answer would lack them.</summary>
    static Task SendWaiting() => DurableOutboundQueue.FinishFlushAsync(AuthRuntimeContext.Uid);

    /// <summary>A copy of an answer, with what the player has achieved and claimed since.</summary>
    static BattlePassDetail Current(BattlePassDetail told)
    {
        BattlePassDetail pass = Game.Own<WireJson>().Copy(told);
        PassKind.Of(pass).Refresh(pass);
        Game.Own<TakenPassLevels>().PutOn(pass);
        return pass;
    }

    static BattlePassListEntry EntryOf(BattlePassDetail pass)
    {
        BattlePassListEntry entry = As<BattlePassListEntry>(pass);
        entry.remainingDays =
            pass.endDate.Length == 0 ? -1
            : PassTimes.Read(pass.endDate) is { } end ? PassTimes.Left(end).Days
            : 0;
        entry.reachedLevelForClaim = GetReachedPassLevel(pass);
        entry.hasClaimableReward = HasClaimablePassReward(pass);
        return entry;
    }

    /// <summary>Another record of the same pass. It gets all fields that have the same name there.</summary>
    static T As<T>(BattlePass pass)
        where T : new()
    {
        T other = new();
        foreach (FieldInfo field in typeof(T).GetFields())
            field.SetValue(other, pass.GetType().GetField(field.Name)?.GetValue(pass) ?? field.GetValue(other));
        return other;
    }
}
