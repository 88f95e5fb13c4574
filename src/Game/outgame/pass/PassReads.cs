using Engine;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.IAP;
using static PassService;

/// <summary>
/// What the server last told of the passes of this account. It is kept as it came: what the player has taken or done
/// since is put on top of each copy, and ends with the first answer that knows of it.
/// </summary>
sealed class PassReads
{
    static readonly TimeSpan _lifetime = TimeSpan.FromMinutes(5);

    readonly Dictionary<string, (BattlePassDetail Pass, TimeSpan Until, int Question)> _details = [];
    readonly Dictionary<string, Task> _asked = [];

    /// <summary>What each pass counts, by its name. That never changes, so it outlives all else.</summary>
    readonly Dictionary<string, string> _modes = new(StringComparer.OrdinalIgnoreCase);
    List<(BattlePassDetail Pass, string Thumbnail)>? _list;
    TimeSpan _listUntil;
    Task? _listAsked;

    /// <summary>Answers to a question with another number come too late.</summary>
    int _listNumber;

    /// <summary>How often Astra has grown. A pass that was asked for before doesn't know it.</summary>
    int _astraRevision;

    /// <summary>How often a single pass was asked for.</summary>
    int _questions;

    public PassReads() => IAPManager.BattlePassPurchaseSucceeded += OnBattlePassPurchasedInvalidateCaches;

    /// <summary>The server has told how that pass stands.</summary>
    public event Action<string>? Heard;

    /// <summary>Pieces of equipment that were drawn for each pass.</summary>
    public Dictionary<string, int> Draws { get; } = new(StringComparer.OrdinalIgnoreCase);

    static TimeSpan Now => Game.Current.Clock.SinceStart;

    public async Task<List<BattlePassListEntry>?> GetList(bool forceRefresh)
    {
        await CampaignProgressService.SynchronizeLegacyHnscIfNeededAsync();
        while (true)
        {
            if (!forceRefresh && _list is not null && Now < _listUntil)
                return FindList();
            await TellAll();
            if (_listAsked is not { IsCompleted: false })
                _listAsked = ReadList(++_listNumber);
            int number = _listNumber;
            forceRefresh = false;
            await _listAsked;
            // With another number, something was done meanwhile that the answer doesn't know of.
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
                return See(known.Pass);
            await TellAll();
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
                return _details.TryGetValue(passId, out known) ? See(known.Pass) : null;
        }
    }

    /// <summary>The passes as they were told last, however long ago.</summary>
    public List<BattlePassListEntry>? FindList() =>
        _list is null
            ? null
            :
            [
                .. _list
                    .Where(static one => IsShown(one.Pass))
                    .Select(static one => EntryOf(See(one.Pass), one.Thumbnail)),
            ];

    /// <inheritdoc cref="FindList"/>
    public BattlePassDetail? FindDetail(string passId)
    {
        BattlePassDetail? pass = _details.TryGetValue(passId, out var known)
            ? known.Pass
            : _list?.Find(one => one.Pass.passId == passId).Pass;
        return pass is null ? null : See(pass);
    }

    /// <summary>What a pass counts. Null for a pass of which nothing is known.</summary>
    public string? ModeOf(string passId) => _modes.GetValueOrDefault(passId);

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

    /// <summary>A question that is under way still brings its answer.</summary>
    public void ForgetDetails() => _details.Clear();

    public void ForgetForAstra()
    {
        _astraRevision++;
        _details.Clear();
        _asked.Clear();
    }

    /// <summary>
    /// Whether the rewards were taken on another device. The server is asked before it hears of the claim that waits
    /// here.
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

    /// <summary>An answer that can't be read leaves what is known.</summary>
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

    /// <summary>Sends what waits in the queue, since the answer would lack it.</summary>
    static Task TellAll() => DurableOutboundQueue.FinishFlushAsync(AuthRuntimeContext.Uid);

    /// <summary>A copy of what was told, with what was done since.</summary>
    static BattlePassDetail See(BattlePassDetail told)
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
