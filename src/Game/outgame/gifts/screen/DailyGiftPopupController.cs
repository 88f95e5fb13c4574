using System.Collections;
using Engine;
using OutGame.Analytics;
using OutGame.Backend;
using OutGame.Boot;
using static DailyService;

/// <summary>
/// Opens the board for a season and takes today's gift. There are two ways to do that: whoever presses its lantern sees
/// it burn before the board closes (<see cref="Co_TakeByLantern"/>), and the gold button closes the board at once (<see
/// cref="TakeAtOnce"/>).
/// </summary>
public sealed partial class DailyGiftPopupController : Component
{
    const float LongestAnswerSeconds = 10,
        WheelAfterSeconds = 0.2f;

    ShownSeason? _season;

    /// <summary>The player has opened the board himself, so it stays open even when there is nothing to take.</summary>
    bool _isReviewOnlyOpen;

    /// <summary>The season is being read, and the board opens afterwards.</summary>
    bool _isReading;

    /// <summary>The day whose gift the board shows. Null until it is first opened.</summary>
    string? _day;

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
            Run(Co_TakeByLantern(slot));
    }

    /// <summary>Closes the board at once and takes the gift, if there is one.</summary>
    public void OnSkipButtonClicked()
    {
        Popup.Close();
        if (Season.Today is { } slot)
            TakeAtOnce(slot).Watch("taking today's gift");
    }

    protected override void Created()
    {
        Popup.skipButton.Authored += OnSkipButtonClicked;
        Popup.today.Authored += () => OnSlotClicked(Season.CurrentDay);
    }

    protected override void Update()
    {
        if (_day is null || _day == EventToday.Key)
            return;
        _day = EventToday.Key;
        Settle(boundSeasonId, now: null).Watch("reading the gifts of a new day");
    }

    static bool ShouldAutoOpenForStatus(DailyGiftStatus status) =>
        Game.Own<TakenGifts>().AddTo(status).HasGift
        && !(status.ComesOnce && Enumerable.Range(0, status.DayCount).All(status.claimedIndices.Contains));

    bool Show(DailyGiftStatus status, bool isReview)
    {
        _isReviewOnlyOpen = isReview;
        _day = EventToday.Key;
        Popup.skipButton.isPressable = true;
        Popup.Seat(status.seasonId);
        Season.Begin(this);
        Season.Show(status);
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

    /// <summary>
    /// Lights the lantern. When it has burnt for a moment, the board closes, and the reward is shown if the server has
    /// paid it by then. Ends with the board, if something else closes that.
    /// </summary>
    IEnumerator Co_TakeByLantern(DailyGiftSlot slot)
    {
        Popup.skipButton.isPressable = false;
        slot.SetClaimedImmediately();
        slot.PlayRewardAnimation();
        Task<ClaimDailyResponse?> paid = Claim(slot);
        Season.Refresh();
        yield return Wait.While(() => slot.IsInMotion);
        // The server has refused it, and the gift stays.
        if (!slot.IsClaimed())
            yield break;
        Popup.Close();
        GoOn(paid.IsCompletedSuccessfully && !slot.IsInMail ? paid.Result : null);
    }

    /// <summary>Waits for the server without the board, and shows the reward when it is paid.</summary>
    async Task TakeAtOnce(DailyGiftSlot slot)
    {
        slot.SetCompleted();
        IsRewardAwaited = true;
        // When the player arrives in the camp, everything else waits for the answer, so he is shown that the game does.
        using var wait = new SlowWait(WheelAfterSeconds, isShown: !_isReviewOnlyOpen);
        try
        {
            if (await Claim(slot) is { } paid)
                GoOn(paid);
        }
        finally
        {
            IsRewardAwaited = false;
        }
    }

    /// <summary>Claims today's gift, and tells the player if it doesn't come.</summary>
    /// <returns>
    /// Null when the server hasn't paid it. Without an answer in time, the queue goes on asking.
    /// </returns>
    async Task<ClaimDailyResponse?> Claim(DailyGiftSlot slot)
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
        if (told.Result == GiftClaim.Result.Refused && slot.IsInMotion)
            slot.SetClaimable(true);
        Settle(told.Answer.seasonId, told.Answer.statusAfterClaim).Watch("reading the gifts");
        if (told.Result == GiftClaim.Result.Taken)
            return told.Answer;
        SystemMessages.Refuse(GiftClaim.GetErrorMessageKey(told.Answer.reason));
        return null;
    }

    /// <summary>
    /// Shows how things stand after a claim or at midnight, and closes the board if there is nothing more to take.
    /// </summary>
    /// <param name="now">Null when the server is still to be asked.</param>
    async Task Settle(string season, DailyGiftStatus? now)
    {
        now ??= await GetDailyGiftStatusAsync(season, forceRefresh: true);
        // By the time of the answer, the board may show another season.
        if (!IsAlive || season != boundSeasonId)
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
    /// <param name="paid">Null if there is nothing to show yet.</param>
    static void GoOn(ClaimDailyResponse? paid)
    {
        if (paid is { deliveredToMail: false })
            PopupCanvasManager.Instance.rewards.Show([
                .. from reward in paid.rewards
                let item = AccountItems.ItemOf(reward.Key)
                where item is not null
                select new RewardPopup.RewardItemData(item.Value, reward.Value),
            ]);
        GameManager.Instance.Arrival.Gifts.OpenRest();
    }
}
