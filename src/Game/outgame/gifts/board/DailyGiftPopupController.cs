using Engine;
using OutGame.Analytics;
using OutGame.Boot;
using static DailyService;

/// <summary>
/// Opens the board of one season and takes today's gift, for which there are two ways. A tap on the lantern
/// (<see cref="OnSlotClicked"/>) lights it, and then the board closes; the reward is shown if the server has paid it by
/// then. The gold button (<see cref="OnSkipButtonClicked"/>) closes the board at once, and the reward is shown as soon
/// as the server has paid it. On both ways the gift counts as taken from the tap on. The <see cref="ShownSeason"/>
/// keeps what the board shows.
/// </summary>
public sealed class DailyGiftPopupController : Component
{
    const float LongestAnswerSeconds = 10,
        WheelAfterSeconds = 0.2f;

    public string boundSeasonId = DailyAttendanceSeasonIds.Normal;

    ShownSeason? _season;

    /// <summary>
    /// How often the board was opened, by which a late answer finds out whether it is still the same time.
    /// </summary>
    int _opening;

    /// <summary>The claim that waits for the server; null while there is none.</summary>
    GiftClaim? _claim;

    /// <summary>The player has opened the board himself, so it stays open even when there is nothing to take.</summary>
    bool _isReviewOnlyOpen;

    /// <summary>The season is being read, and the board opens afterwards.</summary>
    bool _isReading;

    public DailyGiftPopup Popup => Object.Need<DailyGiftPopup>();
    public bool IsWelcomeAttendance => DailyAttendanceSeasonIds.IsDudiWelcome(boundSeasonId);

    /// <summary>Whether the gold button has closed the board and its reward is still to be shown.</summary>
    public bool IsRewardAwaited { get; private set; }

    ShownSeason Season => _season ??= new(Popup);

    /// <summary>Null also while the server is still being asked for an earlier one.</summary>
    DailyGiftSlot? GiftToTake => _claim is null ? Season.Today : null;

    /// <summary>Opens the board by itself, if there is something to take.</summary>
    /// <returns>Whether it is open now.</returns>
    public bool OpenFromPreloadedStatus(DailyGiftStatus status)
    {
        if (ShouldAutoOpenForStatus(status))
            return Show(status, isReview: false);
        Log.Info(
            $"[DailyGift] Skip preload auto-open season={status.seasonId} canClaim={status.canClaimToday} "
                + $"sessionClaimed={HasSessionClaimedToday(status.seasonId)}"
        );
        return false;
    }

    /// <summary>
    /// Opens Dudi's board by itself, if there is something to take. What the title has already read about it is used
    /// once.
    /// </summary>
    /// <returns>Whether it is open now.</returns>
    public async Task<bool> TryAutoOpenWelcomePopupAsync(bool allowServerFallback)
    {
        PreloadSessionCache loaded = PreloadSessionCache.Instance;
        DailyGiftStatus? status = loaded.DailyGiftDudiStatus;
        if (status?.seasonId == boundSeasonId)
            loaded.DailyGiftDudiStatus = null;
        else
            status = allowServerFallback ? await GetDailyGiftStatusAsync(boundSeasonId, forceRefresh: true) : null;
        return status is not null && IsAlive && OpenFromPreloadedStatus(status);
    }

    /// <summary>
    /// Opens the board for a player who asks for it. It stays open even when there is nothing to take.
    /// </summary>
    public async Task OpenForReview()
    {
        if (_isReading || Popup.IsOpen)
            return;
        _isReading = true;
        using var wait = new SlowWait(WheelAfterSeconds);
        try
        {
            DailyGiftStatus? status = await GetDailyGiftStatusAsync(boundSeasonId, forceRefresh: false);
            DailyGiftStatus? loaded = PreloadSessionCache.Instance.DailyGiftStatus;
            if (status is null && loaded?.seasonId == boundSeasonId)
                status = loaded;
            if (!IsAlive)
                return;
            if (status is not null)
                Show(status, isReview: true);
            else
                Say("UI_Auth_RequestFailed_Info");
        }
        finally
        {
            _isReading = false;
        }
    }

    /// <summary>Takes the gift and lights its lantern, after which the board closes.</summary>
    public void OnSlotClicked(int slotIndex)
    {
        if (slotIndex != Season.CurrentDay || GiftToTake is not { } slot)
            return;
        Season.MarkTaken();
        Popup.skipButton.isPressable = false;
        Popup.today.isPressable = false;
        slot.SetClaimedImmediately();
        // Keeps the slot from showing a reward, until the server has said that it was paid.
        slot.SetDeliveredToMail(true);
        slot.PlayRewardAnimation();
        Season.Tell(today: null, slotIndex + 1);
        Take(slot, slotIndex, isQuick: false).Watch("taking today's gift");
    }

    /// <summary>Closes the board at once and takes the gift, if there is one.</summary>
    public void OnSkipButtonClicked()
    {
        Popup.Close();
        if (GiftToTake is not { } slot)
            return;
        Season.MarkTaken();
        slot.SetCompleted();
        Take(slot, Season.CurrentDay, isQuick: true).Watch("taking today's gift");
    }

    /// <summary>Shows the reward, and afterwards Dudi's board if there is something to take.</summary>
    /// <param name="isElsewhere">
    /// Whether the reward isn't shown, because it lies in the mailbox or wasn't paid yet.
    /// </param>
    internal void ShowReward(DailyGiftSlot slot, bool isElsewhere)
    {
        if (!isElsewhere)
            PopupCanvasManager.Instance.rewards.Show(slot.rewardItemType, slot.rewardAmount);
        if (!IsWelcomeAttendance)
            GameManager.Instance.Arrival.Gifts.TryOpenDudiWelcomeAfterRewardPopupClosed(
                skipRewardPopupWait: isElsewhere
            );
    }

    protected override void Created()
    {
        Popup.skipButton.Authored += OnSkipButtonClicked;
        Popup.today.Authored += () => OnSlotClicked(Season.CurrentDay);
    }

    static void Say(string key) => PopupCanvasManager.Instance.ShowSystemMessageType2(key, SystemMessages.UsualSeconds);

    bool ShouldAutoOpenForStatus(DailyGiftStatus status) =>
        status.seasonId == boundSeasonId
        && CountWaitingClaim(status).HasGift
        && !(
            IsWelcomeAttendance
            && DailyAttendanceSeasonIds.IsDudiWelcomeComplete(status.DayCount, status.claimedIndices)
        );

    bool Show(DailyGiftStatus status, bool isReview)
    {
        _opening++;
        _isReviewOnlyOpen = isReview;
        Season.Begin(this);
        Popup.skipButton.isPressable = true;
        ApplyStatusAndSave(status);
        Popup.Open();
        if (!Popup.IsOpen || !Season.HasGift)
            return Popup.IsOpen;
        foreach (string phase in (string[])[RtRewardPhase.Available, RtRewardPhase.Viewed])
            RetentionTelemetry.ReportReward(
                RtRewardSource.Attendance,
                $"{status.seasonId}:{status.currentDay}",
                phase,
                claimableCount: 1,
                resourceId: null,
                amount: null,
                nextResetAtMs: null,
                RtAuthority.ServerSnapshot,
                RtDedup.Session
            );
        return true;
    }

    void ApplyStatusAndSave(DailyGiftStatus status)
    {
        SaveLoadDataManager.Instance.ApplyDailyGiftServerCache(
            status.seasonId,
            status.currentDay,
            status.lastClaimDate,
            [.. status.claimedIndices],
            save: true
        );
        Season.Show(status, _claim is not null);
    }

    /// <param name="isQuick">Whether the gold button was pressed, and not the lantern.</param>
    async Task Take(DailyGiftSlot slot, int day, bool isQuick)
    {
        GiftClaim claim = _claim = new(boundSeasonId, day, slot.rewardItemType);
        int opening = _opening;
        IsRewardAwaited = isQuick;
        // When the player arrives in the camp, everything else waits for the answer, so he is shown that the game does.
        using var wait = new SlowWait(WheelAfterSeconds, isShown: isQuick && !_isReviewOnlyOpen);
        try
        {
            Task<(GiftClaim.Result Result, ClaimDailyResponse Answer)> asked = claim.Ask();
            Task first = await Task.WhenAny(asked, Task.Delay(TimeSpan.FromSeconds(LongestAnswerSeconds), Clock));
            if (first != asked)
            {
                Log.Warning($"[DailyGift] no answer yet, the queue goes on asking: {boundSeasonId} {day}");
                if (IsAlive)
                    Say("gift.on_its_way");
                return;
            }
            (GiftClaim.Result result, ClaimDailyResponse answer) = await asked;
            _claim = null;
            IsRewardAwaited &= result == GiftClaim.Result.Taken;
            if (!IsAlive)
                return;
            if (result == GiftClaim.Result.Taken)
                // If the board was opened again meanwhile, its slot isn't waiting for this answer.
                await Receive(slot, day, answer, isQuick, isSameBoard: opening == _opening);
            else
                await TellWhy(slot, day, result, answer.reason);
        }
        finally
        {
            // Another claim may have begun since.
            if (_claim == claim)
                _claim = null;
            if (isQuick)
                IsRewardAwaited = false;
        }
    }

    async Task Receive(DailyGiftSlot slot, int day, ClaimDailyResponse answer, bool isQuick, bool isSameBoard)
    {
        if (!isQuick && isSameBoard)
            slot.SetDeliveredToMail(answer.deliveredToMail);
        await Settle(answer.statusAfterClaim, day, isRefused: false);
        if (isQuick)
            ShowReward(slot, answer.deliveredToMail);
    }

    async Task TellWhy(DailyGiftSlot slot, int day, GiftClaim.Result result, string reason)
    {
        if (result == GiftClaim.Result.Unanswered)
        {
            Say("gift.on_its_way");
            return;
        }
        bool isRefused = result == GiftClaim.Result.Refused;
        if (isRefused && slot.IsInMotion)
            slot.SetRewardGetAnimIdleVisible(false);
        Say(GiftClaim.GetErrorMessageKey(reason));
        await Settle(null, day, isRefused);
    }

    /// <summary>Shows how things stand after a claim, and closes the board if there is nothing more to take.</summary>
    /// <param name="status">The season after the claim; null to ask the server for it.</param>
    /// <param name="isRefused">Whether the gift can still be taken, if the server doesn't say.</param>
    async Task Settle(DailyGiftStatus? status, int day, bool isRefused)
    {
        status ??= await GetDailyGiftStatusAsync(boundSeasonId, forceRefresh: true);
        if (!IsAlive)
            return;
        if (status is not null)
            ApplyStatusAndSave(status);
        else
            Season.ShowOutcome(day, isRefused);
        if (Popup.IsInMotion)
            return;
        Popup.skipButton.isPressable = true;
        if (!Season.HasGift && !_isReviewOnlyOpen)
            Popup.Close();
    }
}
