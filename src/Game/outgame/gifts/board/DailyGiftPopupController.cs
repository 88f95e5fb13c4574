using Engine;
using OutGame.Analytics;
using OutGame.Boot;
using static DailyService;

/// <summary>
/// Opens the board for a season and takes today's gift, for which there are two ways. A tap on the lantern
/// (<see cref="OnSlotClicked"/>) lights it, and then the board closes; the reward is shown if the server has paid it by
/// then. The gold button (<see cref="OnSkipButtonClicked"/>) closes the board at once, and the reward is shown as soon
/// as the server has paid it. On both ways the gift counts as taken from the tap on. The <see cref="ShownSeason"/>
/// keeps what the board shows. When the server answers, that may be another season already.
/// </summary>
public sealed partial class DailyGiftPopupController : Component
{
    const float LongestAnswerSeconds = 10,
        WheelAfterSeconds = 0.2f;

    /// <summary>The seasons whose gift is being claimed right now.</summary>
    readonly HashSet<string> _claimed = [];

    ShownSeason? _season;

    /// <summary>
    /// How often the board was opened, by which a late answer finds out whether it is still the same time.
    /// </summary>
    int _opening;

    /// <summary>The player has opened the board himself, so it stays open even when there is nothing to take.</summary>
    bool _isReviewOnlyOpen;

    /// <summary>The season is being read, and the board opens afterwards.</summary>
    bool _isReading;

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
        if (slotIndex != Season.CurrentDay || Season.Today is not { } slot)
            return;
        Season.MarkTaken();
        Popup.skipButton.isPressable = false;
        Popup.today.isPressable = false;
        slot.SetClaimedImmediately();
        // Keeps the slot from showing a reward, until the server has said that it was paid.
        slot.SetDeliveredToMail(true);
        slot.PlayRewardAnimation();
        Season.Tell(today: null, slotIndex + 1);
        Take(slot, isQuick: false).Watch("taking today's gift");
    }

    /// <summary>Closes the board at once and takes the gift, if there is one.</summary>
    public void OnSkipButtonClicked()
    {
        Popup.Close();
        if (Season.Today is not { } slot)
            return;
        Season.MarkTaken();
        slot.SetCompleted();
        Take(slot, isQuick: true).Watch("taking today's gift");
    }

    /// <summary>Shows the reward, and afterwards the next season if one has something to take.</summary>
    /// <param name="isElsewhere">
    /// Whether the reward isn't shown, because it lies in the mailbox or wasn't paid yet.
    /// </param>
    internal void ShowReward(DailyGiftSlot slot, bool isElsewhere)
    {
        if (!isElsewhere)
            PopupCanvasManager.Instance.rewards.Show(slot.rewardItemType, slot.rewardAmount);
        GameManager.Instance.Arrival.Gifts.OpenRest();
    }

    protected override void Created()
    {
        Popup.skipButton.Authored += OnSkipButtonClicked;
        Popup.today.Authored += () => OnSlotClicked(Season.CurrentDay);
    }

    static void Say(string key) => PopupCanvasManager.Instance.ShowSystemMessageType2(key, SystemMessages.UsualSeconds);

    static bool ShouldAutoOpenForStatus(DailyGiftStatus status) =>
        CountWaitingClaim(status).HasGift
        && !(status.ComesOnce && Enumerable.Range(0, status.DayCount).All(status.claimedIndices.Contains));

    bool Show(DailyGiftStatus status, bool isReview)
    {
        _opening++;
        _isReviewOnlyOpen = isReview;
        Popup.skipButton.isPressable = true;
        Popup.Seat(status.seasonId);
        Season.Begin(this);
        Season.Show(status, _claimed.Contains(status.seasonId));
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

    /// <param name="isQuick">Whether the gold button was pressed, and not the lantern.</param>
    async Task Take(DailyGiftSlot slot, bool isQuick)
    {
        (string season, int day, int opening) = (boundSeasonId, Season.CurrentDay, _opening);
        _claimed.Add(season);
        IsRewardAwaited = isQuick;
        // When the player arrives in the camp, everything else waits for the answer, so he is shown that the game does.
        using var wait = new SlowWait(WheelAfterSeconds, isShown: isQuick && !_isReviewOnlyOpen);
        try
        {
            Task<(GiftClaim.Result Result, ClaimDailyResponse Answer)> asked = new GiftClaim(
                season,
                day,
                slot.rewardItemType
            ).Ask();
            Task first = await Task.WhenAny(asked, Task.Delay(TimeSpan.FromSeconds(LongestAnswerSeconds), Clock));
            _claimed.Remove(season);
            if (first != asked)
            {
                Log.Warning($"[DailyGift] no answer yet, the queue goes on asking: {season} {day}");
                if (IsAlive)
                    Say("gift.on_its_way");
                return;
            }
            (GiftClaim.Result result, ClaimDailyResponse answer) = await asked;
            IsRewardAwaited &= result == GiftClaim.Result.Taken;
            if (!IsAlive)
                return;
            // If the board was opened again meanwhile, none of its lanterns is waiting for this answer.
            DailyGiftSlot? lit = !isQuick && opening == _opening ? slot : null;
            if (result != GiftClaim.Result.Taken)
            {
                await TellWhy(season, day, lit, result, answer.reason);
                return;
            }
            lit?.SetDeliveredToMail(answer.deliveredToMail);
            await Settle(season, day, answer.statusAfterClaim, isRefused: false);
            if (isQuick)
                ShowReward(slot, answer.deliveredToMail);
        }
        finally
        {
            if (isQuick)
                IsRewardAwaited = false;
        }
    }

    async Task TellWhy(string season, int day, DailyGiftSlot? lit, GiftClaim.Result result, string reason)
    {
        if (result == GiftClaim.Result.Unanswered)
        {
            Say("gift.on_its_way");
            return;
        }
        bool isRefused = result == GiftClaim.Result.Refused;
        if (isRefused && lit is { IsInMotion: true })
            lit.SetRewardGetAnimIdleVisible(false);
        Say(GiftClaim.GetErrorMessageKey(reason));
        await Settle(season, day, status: null, isRefused);
    }

    /// <summary>Shows how things stand after a claim, and closes the board if there is nothing more to take.</summary>
    /// <param name="status">The season after the claim; null to ask the server for it.</param>
    /// <param name="isRefused">Whether the gift can still be taken, if the server doesn't say.</param>
    async Task Settle(string season, int day, DailyGiftStatus? status, bool isRefused)
    {
        status ??= await GetDailyGiftStatusAsync(season, forceRefresh: true);
        if (!IsAlive)
            return;
        if (status is not null)
            Save(status);
        if (season != boundSeasonId)
            return;
        if (status is not null)
            Season.Show(status, isClaiming: false);
        else
            Season.ShowOutcome(day, isRefused);
        if (Popup.IsInMotion)
            return;
        Popup.skipButton.isPressable = true;
        if (!Season.HasGift && !_isReviewOnlyOpen)
            Popup.Close();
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
