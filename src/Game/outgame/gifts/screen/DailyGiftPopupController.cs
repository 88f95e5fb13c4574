using Engine;
using OutGame.Analytics;
using OutGame.Backend;
using OutGame.Boot;
using static DailyService;

/// <summary>
/// Opens the board for a season and takes today's gift. There are two ways to do that. Whoever presses its lantern sees
/// it burn before the board closes, and the reward is shown if the server has paid it by then. The gold button closes
/// the board at once, and the reward is shown as soon as the server has paid it. By the time it answers, the board may
/// show another season.
/// </summary>
public sealed partial class DailyGiftPopupController : Component
{
    const float LongestAnswerSeconds = 10,
        WheelAfterSeconds = 0.2f;

    ShownSeason? _season;

    /// <summary>
    /// How often the board was opened, by which a late answer finds out whether it is still the same time.
    /// </summary>
    int _opening;

    /// <summary>The player has opened the board himself, so it stays open even when there is nothing to take.</summary>
    bool _isReviewOnlyOpen;

    /// <summary>The season is being read, and the board opens afterwards.</summary>
    bool _isReading;

    /// <summary>The lantern whose reward is shown once it has burnt. Null until the server has paid it.</summary>
    DailyGiftSlot? _paid;

    public DailyGiftPopup Popup => Object.Need<DailyGiftPopup>();

    /// <summary>The season that the board shows. Empty until it is first opened.</summary>
    public string boundSeasonId => Season.Id;

    /// <summary>Whether the gold button has closed the board and its reward is still to be shown.</summary>
    public bool IsRewardAwaited { get; private set; }

    ShownSeason Season => _season ??= new(Popup);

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
    /// Opens the board for a player who asks for it. It stays open even when there is nothing to take.
    /// </summary>
    public async Task OpenForReview(string season = DailyAttendanceSeasonIds.Normal)
    {
        if (_isReading || Popup.IsOpen)
            return;
        _isReading = true;
        using var wait = new SlowWait(WheelAfterSeconds);
        try
        {
            DailyGiftStatus? status = await GetDailyGiftStatusAsync(season, forceRefresh: false)
                ?? PreloadSessionCache.Instance.DailyGifts?.Find(gift => gift.seasonId == season);
            if (!IsAlive)
                return;
            if (status is not null)
                Show(status, isReview: true);
            else
                Refusals.Tell();
        }
        finally
        {
            _isReading = false;
        }
    }

    /// <summary>Takes the gift and lights its lantern, after which the board closes.</summary>
    public void OnSlotClicked(int slotIndex)
    {
        if (slotIndex == Season.CurrentDay && Season.Today is { } slot)
            TakeByLantern(slot).Watch("taking today's gift");
    }

    /// <summary>Closes the board at once and takes the gift, if there is one.</summary>
    public void OnSkipButtonClicked()
    {
        Popup.Close();
        if (Season.Today is { } slot)
            TakeAtOnce(slot).Watch("taking today's gift");
    }

    internal void Promise(DailyGiftSlot? paid) => _paid = paid;

    /// <summary>Called by a lantern that has burnt for a moment.</summary>
    internal void CloseAfter(DailyGiftSlot slot)
    {
        Popup.Close();
        GoOn(slot == _paid ? slot : null);
    }

    protected override void Created()
    {
        Popup.skipButton.Authored += OnSkipButtonClicked;
        Popup.today.Authored += () => OnSlotClicked(Season.CurrentDay);
    }

    static bool ShouldAutoOpenForStatus(DailyGiftStatus status) =>
        Game.Own<TakenGifts>().AddTo(status).HasGift
        && !(status.ComesOnce && Enumerable.Range(0, status.DayCount).All(status.claimedIndices.Contains));

    bool Show(DailyGiftStatus status, bool isReview)
    {
        _opening++;
        _isReviewOnlyOpen = isReview;
        Popup.skipButton.isPressable = true;
        Popup.Seat(status.seasonId);
        Season.Begin(this);
        Season.Show(status);
        Save(status);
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

    async Task TakeByLantern(DailyGiftSlot slot)
    {
        int opening = _opening;
        Promise(null);
        Popup.skipButton.isPressable = false;
        slot.SetClaimedImmediately();
        slot.PlayRewardAnimation();
        Task<(GiftClaim.Result Result, ClaimDailyResponse Answer)?> claim = Claim(slot);
        Season.Refresh();
        if (await claim is not { } told)
            return;
        // If the board was opened again meanwhile, none of its lanterns is waiting for this answer.
        if (opening == _opening)
        {
            if (told.Result == GiftClaim.Result.Refused && slot.IsInMotion)
                slot.SetRewardGetAnimIdleVisible(false);
            if (told is { Result: GiftClaim.Result.Taken, Answer.deliveredToMail: false })
                Promise(slot);
        }
        await Settle(told.Answer);
    }

    async Task TakeAtOnce(DailyGiftSlot slot)
    {
        slot.SetCompleted();
        IsRewardAwaited = true;
        // When the player arrives in the camp, everything else waits for the answer, so he is shown that the game does.
        using var wait = new SlowWait(WheelAfterSeconds, isShown: !_isReviewOnlyOpen);
        try
        {
            if (await Claim(slot) is not { } told)
                return;
            IsRewardAwaited = told.Result == GiftClaim.Result.Taken;
            await Settle(told.Answer);
            if (IsRewardAwaited && IsAlive)
                GoOn(told.Answer.deliveredToMail ? null : slot);
        }
        finally
        {
            IsRewardAwaited = false;
        }
    }

    /// <summary>Claims today's gift, and tells the player if it doesn't come.</summary>
    /// <returns>Null without an answer in time. The queue goes on asking then.</returns>
    async Task<(GiftClaim.Result Result, ClaimDailyResponse Answer)?> Claim(DailyGiftSlot slot)
    {
        Task<(GiftClaim.Result Result, ClaimDailyResponse Answer)> asked = new GiftClaim(
            boundSeasonId,
            Season.CurrentDay,
            slot.rewardItemType
        ).Ask();
        await Task.WhenAny(asked, Task.Delay(TimeSpan.FromSeconds(LongestAnswerSeconds), Clock));
        if (!IsAlive)
            return null;
        if (!asked.IsCompleted || await asked is not { Result: not GiftClaim.Result.Unanswered } told)
        {
            SystemMessages.Refuse("gift.on_its_way");
            return null;
        }
        if (told.Result != GiftClaim.Result.Taken)
            SystemMessages.Refuse(GiftClaim.GetErrorMessageKey(told.Answer.reason));
        return told;
    }

    /// <summary>Shows how things stand after a claim, and closes the board if there is nothing more to take.</summary>
    async Task Settle(ClaimDailyResponse answer)
    {
        DailyGiftStatus? now = answer.statusAfterClaim
            ?? await GetDailyGiftStatusAsync(answer.seasonId, forceRefresh: true);
        if (!IsAlive)
            return;
        if (now is not null)
            Save(now);
        if (answer.seasonId != boundSeasonId)
            return;
        if (now is not null)
            Season.Show(now);
        else
            Season.Refresh();
        if (Popup.IsInMotion)
            return;
        Popup.skipButton.isPressable = true;
        if (!Season.HasGift && !_isReviewOnlyOpen)
            Popup.Close();
    }

    /// <summary>Shows the reward, and afterwards the next season if one has something to take.</summary>
    /// <param name="paid">Null if the reward lies in the mailbox, or wasn't paid yet.</param>
    static void GoOn(DailyGiftSlot? paid)
    {
        if (paid is not null)
            PopupCanvasManager.Instance.rewards.Show(paid.rewardItemType, paid.rewardAmount);
        GameManager.Instance.Arrival.Gifts.OpenRest();
    }

    static void Save(DailyGiftStatus status) =>
        SaveLoadDataManager.Instance.ApplyDailyGiftServerCache(
            status.seasonId,
            status.currentDay,
            status.lastClaimDate,
            [.. status.claimedIndices],
            save: true
        );
}
