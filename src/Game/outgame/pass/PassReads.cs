using Engine;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.IAP;
using static PassService;

/// <summary>
/// The server's last answers about the passes of this account. They are kept unchanged. Callers get copies, to which is
/// added what the player has claimed or achieved since. An answer is dropped when it may be too old: the list when its
/// number has changed meanwhile, a single pass when Astra has grown or a later question was answered first.
/// </summary>
sealed class PassReads : IForgetsAccount
{
    static readonly TimeSpan _lifetime = TimeSpan.FromMinutes(5);

    readonly Dictionary<string, (BattlePassDetail Pass, TimeSpan Until, int Question)> _details = [];
    readonly Dictionary<string, Task> _asked = [];

    /// <summary>
    /// The progression mode of each pass, by its id. It never changes, so it outlives everything else here.
    /// </summary>
    readonly Dictionary<string, string> _modes = new(StringComparer.OrdinalIgnoreCase);
    List<(BattlePassDetail Pass, string Thumbnail)>? _list;
    TimeSpan _listUntil;
    Task? _listAsked;

    /// <summary>The number of the last question about the list. Answers to earlier ones are too old.</summary>
    int _listNumber;

    /// <summary>Counts how often Astra has grown. Answers to earlier questions lack that.</summary>
    int _astraRevision;

    /// <summary>Counts the questions about single passes.</summary>
    int _questions;

    public PassReads() => IAPManager.BattlePassPurchaseSucceeded += OnBattlePassPurchasedInvalidateCaches;

    /// <summary>Raised with the id of a pass when the server has answered about it.</summary>
    public event Action<string>? Heard;

    /// <summary>How many pieces of equipment were drawn for each pass.</summary>
    public Dictionary<string, int> Draws { get; } = new(StringComparer.OrdinalIgnoreCase);

    static TimeSpan Now => Game.Current.Clock.SinceStart;

    public async Task<List<BattlePassListEntry>?> GetList(bool forceRefresh)
    {
        await CampaignProgressService.SynchronizeLegacyHnscIfNeededAsync();
        while (true)
        {
            if (!forceRefresh && _list is not null && Now < _listUntil)
                return FindList();
            await SendWaiting();
            if (_listAsked is not { IsCompleted: false })
                _listAsked = ReadList(++_listNumber);
            int number = _listNumber;
            forceRefresh = false;
            await _listAsked;
            // With another number, something has changed that the answer doesn't know of.
            if (number == _listNumber)
                return FindList();
        }
    }

    public async Task<BattlePassDetail?> GetDetail(string passId, bool forceRefresh)
    {
        if (passId.Length == 0)
            return null;
        await CampaignProgressService.SynchronizeLegacyHnscIfNeededAsync();
        while (true)
        {
            if (!forceRefresh && _details.TryGetValue(passId, out var known) && Now < known.Until)
                return Current(known.Pass);
            await SendWaiting();
            int astra = _astraRevision;
            Task? asked = _asked.GetValueOrDefault(passId);
            if (forceRefresh || asked is not { IsCompleted: false })
            {
                asked = ReadDetail(passId);
                _asked[passId] = asked;
            }
            forceRefresh = false;
            await asked;
            // The answer may not know the newest level of Astra yet.
            if (astra == _astraRevision)
                return _details.TryGetValue(passId, out known) ? Current(known.Pass) : null;
        }
    }

    /// <summary>The passes of the last answer, however old it is.</summary>
    public List<BattlePassListEntry>? FindList() =>
        _list is null
            ? null
            :
            [
                .. _list
                    .Where(static one => IsShown(one.Pass))
                    .Select(static one => EntryOf(Current(one.Pass), one.Thumbnail)),
            ];

    /// <summary>
    /// What the last answer about a pass says, or else the list. Null if nothing is known of the pass.
    /// </summary>
    public BattlePassDetail? FindDetail(string passId)
    {
        BattlePassDetail? pass = _details.TryGetValue(passId, out var known)
            ? known.Pass
            : _list?.Find(one => one.Pass.passId == passId).Pass;
        return pass is null ? null : Current(pass);
    }

    /// <summary>The progression mode of a pass. Null if nothing is known of the pass.</summary>
    public string? ModeOf(string passId) => _modes.GetValueOrDefault(passId);

    void IForgetsAccount.ForgetAccount() => ClearAccountScopedCache();

    public void ForgetList()
    {
        _list = null;
        _listAsked = null;
        _listNumber++;
    }

    public void ForgetDetail(string passId)
    {
        _details.Remove(passId);
        _asked.Remove(passId);
    }

    /// <summary>A request that is under way still brings its answer.</summary>
    public void ForgetDetails() => _details.Clear();

    public void ForgetForAstra()
    {
        _astraRevision++;
        _details.Clear();
        _asked.Clear();
    }

    /// <summary>
    /// Whether the rewards were already claimed on another device. This is asked before the claim that waits here is
    /// sent.
    /// </summary>
    public static async Task<bool> WereHad(string passId, int level) =>
        await AskForDetail(passId) is { } pass
        && pass.freeClaimedLevel >= level
        && (!pass.premiumPurchased || pass.premiumClaimedLevel >= level);

    static bool IsShown(BattlePassDetail pass)
    {
        if (PassTimes.IsOver(pass.endDate))
            return false;
        return !IsHiddenMineFloorPass(pass.progressionMode, pass.passId)
            || GetLocalHighestNormalStageCleared() >= HiddenMinePassUnlockStageIndex;
    }

    async Task ReadList(int number)
    {
        string? raw = (
            await BackendClient.Ask(
                FirebasePassBackendClient.Instance.GetListRawAsync(
                    new() { appVersion = Application.Version },
                    CancellationToken.None
                )
            )
        ).Said;
        if (number != _listNumber || PassAnswers.ReadList(raw) is not { } list)
            return;
        _list = list;
        _listUntil = Now + _lifetime;
        foreach ((BattlePassDetail pass, _) in list)
            Hear(pass);
    }

    /// <summary>Reads one pass. After an answer that can't be read, the old one stays.</summary>
    async Task ReadDetail(string passId)
    {
        int astra = _astraRevision;
        int question = ++_questions;
        if (await AskForDetail(passId) is not { } pass || astra != _astraRevision)
            return;
        // A later question may have been answered sooner.
        if (_details.TryGetValue(passId, out var known) && known.Question > question)
            return;
        _details[passId] = (pass, Now + _lifetime, question);
        Hear(pass);
    }

    /// <summary>Null without an answer that can be read.</summary>
    static async Task<BattlePassDetail?> AskForDetail(string passId) =>
        PassAnswers.ReadDetail(
            (
                await BackendClient.Ask(
                    FirebasePassBackendClient.Instance.GetDetailRawAsync(
                        new() { passId = passId, appVersion = Application.Version },
                        CancellationToken.None
                    )
                )
            ).Said,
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
        RefreshDerivedLevel(pass);
        Game.Own<TakenPassLevels>().PutOn(pass);
        return pass;
    }

    static BattlePassListEntry EntryOf(BattlePassDetail pass, string thumbnail) =>
        new()
        {
            passId = pass.passId,
            title = pass.title,
            titleStringId = pass.titleStringId,
            seasonStringId = pass.seasonStringId,
            campaignChapterId = pass.campaignChapterId,
            thumbnailKey = thumbnail,
            currentLevel = pass.currentLevel,
            maxLevel = pass.maxLevel,
            endDate = pass.endDate,
            remainingDays =
                pass.endDate.Length == 0 ? -1
                : PassTimes.Read(pass.endDate) is { } end ? PassTimes.Left(end).Days
                : 0,
            currentPassXp = pass.currentPassXp,
            premiumPurchased = pass.premiumPurchased,
            freeClaimedLevel = pass.freeClaimedLevel,
            premiumClaimedLevel = pass.premiumClaimedLevel,
            reachedLevelForClaim = GetReachedPassLevel(pass),
            hasClaimableReward = HasClaimablePassReward(pass),
            progressionMode = pass.progressionMode,
            iapProductId = pass.iapProductId,
            equipmentDrawBaseline = pass.equipmentDrawBaseline,
            equipmentDrawCount = pass.equipmentDrawCount,
            hasEquipmentDrawBaseline = pass.hasEquipmentDrawBaseline,
        };
}
