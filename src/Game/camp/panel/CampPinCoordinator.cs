/*
 * Keeps the dots of the camp's doors up to date while it is bound to the game's services. An event
 * of a service leads to RefreshLocal, which asks CampNews and writes the answer through the panel
 * into CampDots. Pass and post take another way: coroutines on the panel wait for an answer and
 * set the dot only if there is one. Both request methods bind first, and Unbind stops the
 * coroutines and detaches the handlers.
 */
using System.Collections;
using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Draws the red dots on the doors of the camp. Nothing of them is kept: each is worked out anew when something has
/// changed, and what only the server knows is asked for, one after the other.
/// </summary>
public sealed class CampPinCoordinator
{
    const float RemoteDelaySeconds = 0.35f,
        RemotePauseSeconds = 0.15f;

    readonly CampPanelController _owner;
    readonly PinSource[] _sources;
    /// <summary>
    /// Kept so that a second request can tell whether a read is still running, and so that Unbind
    /// can stop it.
    /// </summary>
    Routine? _remote,
        _pass,
        _post;
    /// <summary>
    /// The first asks a running pass read to go round again; the second limits the quest report to
    /// one until the next Unbind.
    /// </summary>
    bool _passPinRefreshPending,
        _wereQuestsTold;

    /// <summary>
    /// Each source pairs a way to find a service with the handlers to attach and detach. Whatever
    /// is added to one side must be removed on the other, or it would go on firing after Unbind.
    /// </summary>
    public CampPinCoordinator(CampPanelController owner)
    {
        _owner = owner;
        // One for each service, since any of them may come later than the others.
        _sources =
        [
            PinSource.Of(static () => EquipmentManager.Instance, ListenToEquipment, LeaveEquipment),
            PinSource.Of(
                static () => Save.NewStones,
                marks => marks.Changed += RefreshStones,
                marks => marks.Changed -= RefreshStones
            ),
            PinSource.Of(
                static () => Save.NewItems,
                marks => marks.Changed += RefreshThings,
                marks => marks.Changed -= RefreshThings
            ),
            PinSource.Of(static () => UserCurrencyManager.Instance, ListenToPurse, LeavePurse),
            PinSource.Of(
                static () => ItemManager.Instance,
                things => things.OnItemCountChanged += RefreshBoards,
                things => things.OnItemCountChanged -= RefreshBoards
            ),
            PinSource.Of(static () => DailyQuestManager.Instance, ListenToQuests, LeaveQuests),
            PinSource.Of(
                static () => AchievementManager.Instance,
                achievements => achievements.OnProgressChanged += RefreshQuests,
                achievements => achievements.OnProgressChanged -= RefreshQuests
            ),
            PinSource.Of(static () => ShopManager.Instance, ListenToShop, LeaveShop),
            PinSource.Of(
                static () => AstraManager.Instance,
                astra => astra.OnAstraChanged += RefreshAstra,
                astra => astra.OnAstraChanged -= RefreshAstra
            ),
            PinSource.Of(
                static () => Game.Own<HeroClaims>(),
                claims => claims.Changed += RefreshBook,
                claims => claims.Changed -= RefreshBook
            ),
        ];
    }

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    public void Bind()
    {
        foreach (PinSource source in _sources)
            source.Bind();
    }

    public void Unbind()
    {
        _remote?.Stop();
        _pass?.Stop();
        _post?.Stop();
        // A pending request must not outlive the read it was meant for, and after the next Bind
        // waiting quests may be reported again.
        _passPinRefreshPending = _wereQuestsTold = false;
        foreach (PinSource source in _sources)
            source.Unbind();
    }

    public void RequestRefreshAll()
    {
        Bind();
        // Walks the enum by its numeric values, so a target declared outside the span from Shop to
        // BorderBlockade would be left out. Pass and Post lie with the remote read below, as
        // RefreshLocal skips them.
        for (CampPinTarget target = CampPinTarget.Shop; target <= CampPinTarget.BorderBlockade; target++)
            RefreshLocal(target);
        if (_owner.IsActive && !IsRunning(_remote))
            _remote = _owner.Run(Co_RefreshRemote());
    }

    public void RequestRefresh(CampPinTarget target)
    {
        Bind();
        if (target == CampPinTarget.Pass)
            RefreshPass();
        else if (target == CampPinTarget.Post)
            RefreshPost();
        else
            RefreshLocal(target);
    }

    public void SetVisible(CampPinTarget target, bool visible) => _owner.SetPinVisible(target, visible);

    static bool IsRunning(Routine? routine) => routine is { HasEnded: false };

    void RefreshLocal(CampPinTarget target)
    {
        // CampNews has no case for these two and would answer false, which would put out a dot
        // that the server's answer has lit.
        if (target is CampPinTarget.Pass or CampPinTarget.Post)
            return;
        if (target == CampPinTarget.Pickup)
        {
            // Each board has a door of its own.
            PrizeBoardGuests.Refresh();
            return;
        }
        bool isWaiting = CampNews.IsWaiting(target);
        SetVisible(target, isWaiting);
        // Runs on each refresh until a report has gone out, since TellQuests may find nothing to
        // report.
        if (target == CampPinTarget.Quest && isWaiting && !_wereQuestsTold)
            TellQuests();
    }

    void TellQuests()
    {
        // Behind the same door are achievements.
        DailyQuestManager quests = DailyQuestManager.Instance;
        // Two claimable quests and a claimable milestone make 3, which is what gets reported. If
        // only an achievement lit the dot, the sum is 0 and the method leaves before the flag is
        // set, so that a quest finished later is still reported.
        if (quests.GetClaimableQuests().Count + (quests.CanClaimMilestone() ? 1 : 0) is not (> 0 and var waiting))
            return;
        _wereQuestsTold = true;
        RetentionTelemetry.ReportReward(
            RtRewardSource.DailyQuest,
            quests.CurrentDailyId,
            RtRewardPhase.Available,
            waiting,
            null,
            null,
            null,
            RtAuthority.ClientObserved,
            RtDedup.Visit
        );
    }

    void RefreshEquipment() => RefreshLocal(CampPinTarget.EquipmentInventory);

    void RefreshEquipment(int left) => RefreshEquipment();

    void RefreshStones() => RefreshLocal(CampPinTarget.StoneInventory);

    void RefreshThings() => RefreshLocal(CampPinTarget.CollectionInventory);

    void RefreshModes(int keys) => RefreshLocal(CampPinTarget.EventMode);

    void RefreshAstra(int seeds) => RefreshLocal(CampPinTarget.Astra);

    /// <summary>
    /// Refreshes the event modes as well, unlike the overload that takes a number. The delegate
    /// type of an event decides which overload is attached to it.
    /// </summary>
    void RefreshAstra()
    {
        RefreshLocal(CampPinTarget.Astra);
        RefreshLocal(CampPinTarget.EventMode);
    }

    void RefreshBoards() => RefreshLocal(CampPinTarget.Pickup);

    void RefreshBoards(ItemIDType thing, int count)
    {
        // Other items have no influence on the boards, so their changes are passed over.
        if (thing is ItemIDType.PickupCatalystStone or ItemIDType.CrystalStone)
            RefreshBoards();
    }

    void RefreshBook() => RefreshLocal(CampPinTarget.Dictionary);

    void RefreshQuests() => RefreshLocal(CampPinTarget.Quest);

    void RefreshQuests(string quest) => RefreshQuests();

    void RefreshQuests(int claimed) => RefreshQuests();

    void ListenToQuests(DailyQuestManager quests)
    {
        quests.OnQuestCompleted += RefreshQuests;
        quests.OnQuestClaimed += RefreshQuests;
        quests.OnMilestoneProgressChanged += RefreshQuests;
        quests.OnServerStateRefreshed += RefreshQuests;
    }

    /// <summary>
    /// Removal works without stored delegates, because two delegates made from the same method and
    /// object are equal.
    /// </summary>
    void LeaveQuests(DailyQuestManager quests)
    {
        quests.OnQuestCompleted -= RefreshQuests;
        quests.OnQuestClaimed -= RefreshQuests;
        quests.OnMilestoneProgressChanged -= RefreshQuests;
        quests.OnServerStateRefreshed -= RefreshQuests;
    }

    void ListenToEquipment(EquipmentManager equipment)
    {
        equipment.OnEquipmentChanged += RefreshEquipment;
        equipment.OnInventoryChanged += RefreshEquipment;
        equipment.OnEquipmentSlotLevelsChanged += RefreshEquipment;
    }

    void LeaveEquipment(EquipmentManager equipment)
    {
        equipment.OnEquipmentChanged -= RefreshEquipment;
        equipment.OnInventoryChanged -= RefreshEquipment;
        equipment.OnEquipmentSlotLevelsChanged -= RefreshEquipment;
    }

    void ListenToPurse(UserCurrencyManager purse)
    {
        purse.OnGrindstoneChanged += RefreshEquipment;
        purse.OnPhantasmStoneChanged += RefreshEquipment;
        purse.OnGoldenKeyChanged += RefreshModes;
        purse.OnRootKeyChanged += RefreshModes;
        purse.OnStarSeedChanged += RefreshAstra;
    }

    void LeavePurse(UserCurrencyManager purse)
    {
        purse.OnGrindstoneChanged -= RefreshEquipment;
        purse.OnPhantasmStoneChanged -= RefreshEquipment;
        purse.OnGoldenKeyChanged -= RefreshModes;
        purse.OnRootKeyChanged -= RefreshModes;
        purse.OnStarSeedChanged -= RefreshAstra;
    }

    /// <summary>
    /// Gems count for both doors in CampNews, so both are worked out together.
    /// </summary>
    void RefreshShop()
    {
        RefreshLocal(CampPinTarget.Shop);
        RefreshLocal(CampPinTarget.Membership);
    }

    void ListenToShop(ShopManager shop)
    {
        shop.Gems.Changed += RefreshShop;
        shop.Box.Changed += RefreshShop;
        shop.Tickets.Changed += RefreshShop;
        // Progress of the banners concerns the doors of the boards, not the dot of the shop.
        shop.Banners.ProgressChanged += RefreshBoards;
    }

    void LeaveShop(ShopManager shop)
    {
        shop.Gems.Changed -= RefreshShop;
        shop.Box.Changed -= RefreshShop;
        shop.Tickets.Changed -= RefreshShop;
        shop.Banners.ProgressChanged -= RefreshBoards;
    }

    /// <summary>
    /// Reads tickets, pass and post in turn, with pauses, rather than all at once. If a pass or
    /// post read is already running, this waits for that one instead of starting another.
    /// </summary>
    IEnumerator Co_RefreshRemote()
    {
        yield return Wait.RealSeconds(RemoteDelaySeconds);
        yield return ShopManager.Instance.Tickets.ReadOnce();
        RefreshPass();
        yield return _pass;
        yield return Wait.RealSeconds(RemotePauseSeconds);
        RefreshPost();
        yield return _post;
    }

    /// <summary>Asked again while it reads, it reads once more, and only the last answer is drawn.</summary>
    void RefreshPass()
    {
        // Any number of requests during one read set the same flag and so cost one more read, not
        // one each.
        if (IsRunning(_pass))
            _passPinRefreshPending = true;
        // Whoever has no door yet needn't ask.
        else if (_owner.IsActive && CampUnlocks.ShouldShowStage3ContentUnlockElement())
            _pass = _owner.Run(Co_RefreshPass());
    }

    IEnumerator Co_RefreshPass()
    {
        Task<bool?> asked;
        do
        {
            // Cleared before asking, so that a request arriving during the wait is still seen by
            // the loop's condition. Cleared after the wait, it would be lost.
            _passPinRefreshPending = false;
            asked = PassService.HasNewsAsync();
            yield return asked;
        } while (_passPinRefreshPending);
        // Only the task of the last round is looked at. If it failed or its result is null, the
        // dot keeps its state.
        if (asked is { IsCompletedSuccessfully: true, Result: { } hasNews })
            SetVisible(CampPinTarget.Pass, hasNews);
    }

    /// <summary>Asked again while it reads, it answers for both.</summary>
    void RefreshPost()
    {
        // Unlike the pass, a request during a read is dropped and leaves no mark, and no unlock is
        // checked.
        if (_owner.IsActive && !IsRunning(_post))
            _post = _owner.Run(Co_RefreshPost());
    }

    IEnumerator Co_RefreshPost()
    {
        Task<bool?> asked = HasLetters();
        yield return asked;
        // A failed or cancelled task is sorted out before Result is read, which would throw for
        // it. Null ends here too, without touching the dot.
        if (!asked.IsCompletedSuccessfully || asked.Result is not { } isWaiting)
            yield break;
        SetVisible(CampPinTarget.Post, isWaiting);
        // There is no flag as for the quests, so each read that finds letters makes this call.
        if (isWaiting)
            RetentionTelemetry.ReportReward(
                RtRewardSource.Mail,
                "inbox",
                RtRewardPhase.Available,
                null,
                null,
                null,
                null,
                RtAuthority.ServerSnapshot,
                RtDedup.Visit
            );
    }

    /// <summary>Null when nobody can say, and the dot stays as it was.</summary>
    static async Task<bool?> HasLetters()
    {
        // Without a user id neither request is made.
        if (AuthRuntimeContext.Instance.FirebaseUid is null)
            return null;
        var asked = new StartupBadgeSummaryRequest
        {
            topics = [.. FCMManager.BuildLogicalMailAudienceTopicSnapshot() ?? []],
            appVersion = Application.Version,
        };
        // The summary is enough when it is granted; otherwise the inbox itself is asked below.
        if (
            (
                await BackendClient.Ask(BackendClients.Startup.GetBadgeSummaryAsync(asked, CancellationToken.None))
            ).Granted is
            { } summary
        )
            return summary.mailHasClaimable;
        // One unclaimed mail among many is enough for true, and an empty inbox gives false. If
        // this isn't granted either, the result is null rather than false, so a failure doesn't
        // put out the dot.
        return (await BackendClient.Ask(MailService.GetInboxAsync(forceRefresh: false))).Granted?.Exists(static mail =>
            !mail.claimed
        );
    }
}
