/*
 * Shows the rewards of the current season and lets the player claim two bonuses. Refresh redraws
 * the whole window; it runs on opening, when the overview changes and when the prizes report a
 * change, while a changed item count redraws the coin balance alone. Claim asks the server and
 * tells the player the outcome, but never redraws: the rows follow once one of those events leads
 * back to Refresh. The handlers from Created stay attached, whereas those on the shared services
 * last from Enabled to Disabled.
 */
using Engine;
using OutGame.Backend;

/// <summary>
/// The window with the border's rewards: a daily bonus, a bonus for having fought, the coins from today's fights, and
/// what the best players of the season get.
/// </summary>
public sealed class BorderBlockadeRewardPopupUI : PopupUI
{
    public required Text remainTimeText,
        dropProgressText,
        balanceText;
    public required Image ownedRewardItemIcon,
        dropProgressBar;
    public required RaidBonusRow dailyBonus,
        participationBonus;
    public required RaidTierRow[] seasonRewardRows;
    public required Button exchangeButton,
        borderBlockadeButton;

    readonly RaidPrizes _prizes = new();

    /// <summary>
    /// Built on first use, since a field initializer can't read the instance's remainTimeText.
    /// </summary>
    EndClock EndClock => field ??= new(remainTimeText, hasSign: true);

    static BorderBlockadeService Raid => BorderBlockadeService.Instance;

    /// <summary>
    /// Asked anew at each use, so it can become null or another season between two reads. Refresh
    /// and Claim therefore take it once into a local and work with that.
    /// </summary>
    static BorderBlockadeSeasonStatus? Season => Raid.CurrentSeason;

    protected override void Created()
    {
        base.Created();
        pausesTime = false;
        _prizes.Changed += Refresh;
        dailyBonus.claim.WhenPressed(static () => Claim(Raid.Bonuses.ClaimDaily, "raid.daily_failed"));
        participationBonus.claim.WhenPressed(static () =>
            Claim(Raid.Bonuses.ClaimParticipation, "raid.participation_failed")
        );
        // The season is read at the press, not when the handler is attached. Without a season both
        // ids are null.
        exchangeButton.Clicked += static () =>
            PopupCanvasManager.Instance.OpenExchangeShopPopupForEventCoin(
                Season?.rewardItemId,
                Season?.currencyAccountId
            );
        borderBlockadeButton.Clicked += () =>
        {
            Close();
            PopupCanvasManager.Instance.OpenEventModePopupAfterBorderBlockadeRewardClose();
        };
    }

    protected override void Enabled()
    {
        base.Enabled();
        Raid.OverviewChanged += OverviewChanged;
        ItemManager.Instance.OnItemCountChanged += CountChanged;
    }

    protected override void Disabled()
    {
        base.Disabled();
        Raid.OverviewChanged -= OverviewChanged;
        ItemManager.Instance.OnItemCountChanged -= CountChanged;
    }

    protected override void OnOpen()
    {
        _prizes.Forget();
        Raid.WarmupOverview();
        // Draws at once from what is already known. A later overview draws again through
        // OverviewChanged.
        Refresh();
    }

    protected override void Update() => EndClock.Look(Clock);

    /// <summary>
    /// Works without a season too: the bonuses get their default, the balance and the progress show
    /// 0, and the pictures stay as they are.
    /// </summary>
    void Refresh()
    {
        BorderBlockadeSeasonStatus? season = Season;
        Raid.Registry.TryGet(season?.clientConfigId, out BorderBlockadeSeasonConfig? config);
        // Null when the season has no known config or the config has no presentation. The rows
        // then get (0, 0) as their places.
        BorderBlockadeSeasonPresentation? look = config?.presentation;
        // The server counts the seasons, since a new one may have no file of its own.
        int number = Raid.PeekCachedOverview(allowStale: true) is { seasonNumber: > 0 and var told }
            ? told
            : look?.seasonNumber ?? 0;
        foreach (RaidTierRow row in seasonRewardRows)
            row.Show(_prizes.Of(row.tier, season, look), number, look?.GetPlaces(row.tier) ?? default);
        Picture? icon = RaidCoins.ItemOf(season?.rewardItemId, null) is { } coin
            ? DataManager.Instance.ItemDB.GetItemByID((int)coin)?.itemIcon
            : null;
        // Keeps the picture already there when the coin or its icon can't be found, so the icon
        // never turns blank here.
        ownedRewardItemIcon.picture = icon ?? ownedRewardItemIcon.picture;
        dailyBonus.Show(season is null ? default : RaidBonuses.DailyOf(season), icon);
        participationBonus.Show(season is null ? default : RaidBonuses.ParticipationOf(season), icon);
        ShowCoins();
        int count = Math.Max(0, season?.dailyDropCount ?? 0);
        int most = Math.Max(0, season?.dailyDropCap ?? 0);
        dropProgressText.Value = string.Create(Texts.Writing, $"{count:N0}/{most:N0}");
        // The cast comes before the division, which would otherwise cut to whole numbers. 30 of
        // 100 gives 0.3, and 150 of 100 is held at 1 although the text still says 150/100. A cap
        // of 0 is divided as 1, so 0/0 gives an empty bar.
        dropProgressBar.filled = Math.Min(1, (float)count / Math.Max(1, most));
        EndClock.Show(season?.endsAtUtcMs);
    }

    void OverviewChanged(BorderBlockadeGetActiveEventsResponse overview) => Refresh();

    /// <summary>
    /// Runs for a change of whichever item, without checking that it is the season's coin;
    /// recounting the balance covers them all.
    /// </summary>
    void CountChanged(ItemIDType item, int count) => ShowCoins();

    void ShowCoins() => balanceText.Value = ResultNumbers.Grouped(Season is { } season ? RaidCoins.CountOf(season) : 0);

    /// <param name="failure">The key of the message for a claim that fails.</param>
    static async Task Claim<T>(Func<string, CancellationToken, Task<ServerAnswer<T>>> claim, string failure)
        where T : BorderBlockadeBonusResponse
    {
        // The season taken here supplies the id for the request, even if another begins while the
        // answer is awaited.
        if (Season is not { } season)
            return;
        // No token can cancel the claim, so closing the window doesn't stop it and its outcome is
        // still told.
        ServerAnswer<T> answer = await claim(season.eventId, CancellationToken.None);
        if (answer.Granted is not { } granted)
        {
            Refusals.TellUnclaimed(answer.Refused, failure);
            // The bonus may have been taken on another device. Without a new answer it would be offered again.
            Raid.GetActiveEventsAsync(forceRefresh: true).Watch("reading the season of the border");
        }
        else if (granted.grantedAmount < 1)
            Refusals.TellTakenElsewhere();
        else if (RaidCoins.ItemOf(granted.rewardItemId, null) is { } coin)
            PopupCanvasManager.Instance.OpenRewardPopup([new(coin, granted.grantedAmount)]);
    }
}
