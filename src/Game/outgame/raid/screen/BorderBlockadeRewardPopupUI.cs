using System.Collections;
using Engine;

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
    bool _isClaiming;

    static BorderBlockadeService Raid => BorderBlockadeService.Instance;

    static BorderBlockadeSeasonStatus? Season => Raid.CurrentSeason;

    protected override void Created()
    {
        base.Created();
        pausesTime = false;
        _prizes.Changed += Refresh;
        dailyBonus.claim.Clicked += ClaimDaily;
        participationBonus.claim.Clicked += ClaimParticipation;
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
        Refresh();
    }

    protected override void Shown() => Run(Co_Count());

    void Refresh()
    {
        BorderBlockadeSeasonStatus? season = Season;
        Raid.Registry.TryGet(season?.clientConfigId, out BorderBlockadeSeasonConfig? config);
        BorderBlockadeSeasonPresentation? look = config?.presentation;
        // The server counts the seasons, since a new one may have no file of its own.
        int number = Raid.PeekCachedOverview(allowStale: true) is { seasonNumber: > 0 and var told }
            ? told
            : look?.seasonNumber ?? 0;
        foreach (RaidTierRow row in seasonRewardRows)
            row.Show(_prizes.Of(row.tier, season, look), number, look?.GetPlaces(row.tier) ?? default);
        // While either bonus is being claimed, the daily one already shows its tick.
        dailyBonus.Show(
            season?.dailyBonusAmount ?? 0,
            season is { dailyBonusClaimable: true } && !_isClaiming,
            season is not null && (!season.dailyBonusClaimable || _isClaiming),
            _isClaiming
        );
        participationBonus.Show(
            season?.participationBonusAmount ?? 0,
            season is { participationBonusClaimable: true, participationBonusClaimed: false },
            season is { participationBonusClaimed: true },
            _isClaiming
        );
        balanceText.Value = ResultNumbers.Grouped(Math.Max(0, season?.rewardBalance ?? 0));
        if (
            RaidCoins.ItemOf(season?.rewardItemId, null) is { } coin
            && DataManager.Instance.ItemDB.GetItemByID((int)coin)?.itemIcon is { } icon
        )
            ownedRewardItemIcon.picture = dailyBonus.icon.picture = participationBonus.icon.picture = icon;
        int count = Math.Max(0, season?.dailyDropCount ?? 0);
        int most = Math.Max(0, season?.dailyDropCap ?? 0);
        dropProgressText.Value = string.Create(Texts.Writing, $"{count:N0}/{most:N0}");
        dropProgressBar.filled = Math.Min(1, (float)count / Math.Max(1, most));
        ShowTime();
    }

    void ShowTime()
    {
        if (Season is { } season)
            RaidWords.TellTimeLeft(remainTimeText, season);
    }

    void OverviewChanged(BorderBlockadeGetActiveEventsResponse overview) => Refresh();

    void CountChanged(ItemIDType item, int count)
    {
        if (Season is not { } season || RaidCoins.ItemOf(season.rewardItemId, season.currencyAccountId) != item)
            return;
        season.rewardBalance = Math.Max(0, count);
        Refresh();
    }

    void ClaimDaily()
    {
        if (!_isClaiming && Season is { dailyBonusClaimable: true } season)
            Claim(season, season.dailyBonusAmount, Raid.ClaimDailyBonusAsync(season.eventId), "raid.daily_failed")
                .Watch("taking the daily bonus of the border");
    }

    void ClaimParticipation()
    {
        if (!_isClaiming && Season is { participationBonusClaimable: true } season)
            Claim(
                    season,
                    season.participationBonusAmount,
                    Raid.ClaimParticipationBonusAsync(season.eventId),
                    "raid.participation_failed"
                )
                .Watch("taking the bonus for having fought");
    }

    /// <summary>Waits for the server's answer to a claim, and then shows the reward or a message.</summary>
    /// <param name="failure">The key of the message for a claim that fails.</param>
    async Task Claim<T>(BorderBlockadeSeasonStatus season, int amount, Task<T?> asked, string failure)
        where T : BorderBlockadeBonusResponse
    {
        _isClaiming = true;
        Refresh();
        try
        {
            if (await asked is not { ok: true })
            {
                PopupCanvasManager.Instance.ShowSystemMessage(failure, SystemMessages.UsualSeconds);
                // The bonus may have been taken on another device. Without a new answer it would be offered again.
                Raid.GetActiveEventsAsync(forceRefresh: true).Watch("reading the season of the border");
            }
            else if (amount > 0 && RaidCoins.ItemOf(season.rewardItemId, null) is { } coin)
                PopupCanvasManager.Instance.OpenRewardPopup([new(coin, amount)]);
        }
        catch (Exception problem)
        {
            Log.Warning("[BorderBlockadeReward] claim failed: " + problem.Message);
            PopupCanvasManager.Instance.ShowSystemMessage(failure, SystemMessages.UsualSeconds);
        }
        finally
        {
            _isClaiming = false;
            if (IsAlive)
                Refresh();
        }
    }

    IEnumerator Co_Count()
    {
        while (IsOpen)
        {
            ShowTime();
            yield return Wait.RealSeconds(1);
        }
    }
}
