using System.Collections;
using Engine;

/// <summary>
/// The page of the shell event: today's gift, how many shells foes have dropped, and a button to the exchange.
/// </summary>
public sealed class ShellCollectEventPopupUI : PopupUI
{
    public required Text remainTimeText,
        dropProgressText,
        shellValueText,
        giftText;
    public required Slider dropProgressSlider;
    public required Box claimButtonRoot,
        claimedButtonRoot,
        claimBadge;
    public required Button claimButton,
        exchangeButton;

    ShellCollectEventService.StatusSnapshot? _status;
    bool _isClaiming;

    /// <summary>The key of the text for a refused claim.</summary>
    public static string MapClaimErrorMessage(string? code, ShellCollectEventService.StatusSnapshot status) =>
        code switch
        {
            "ERR_EVENT_INACTIVE" => "UI_EventNotActive_Info",
            _ when !status.EventActive => "UI_EventNotActive_Info",
            "ERR_ALREADY_CLAIMED_TODAY" or "not_claimable" => "UI_Claimed_Name",
            _ when !status.DailyBonusClaimable => "UI_Claimed_Name",
            { } other when other == "INTERNAL" || other.StartsWith("ERR_", StringComparison.Ordinal) =>
                "UI_Auth_RequestFailed_Info",
            _ => "event.no_server",
        };

    protected override void Created()
    {
        base.Created();
        claimButton.Clicked += () => Claim().Watch("claiming shells");
        exchangeButton.Clicked += static () =>
            PopupCanvasManager.Instance.OpenExchangeShopPopupForEventCoin(
                preferredCostItemId: null,
                preferredCurrencyAccountId: null
            );
    }

    protected override void Enabled()
    {
        base.Enabled();
        ShellCollectEventService.Instance.OnStatusChanged += Show;
    }

    protected override void Disabled()
    {
        ShellCollectEventService.Instance.OnStatusChanged -= Show;
        base.Disabled();
    }

    protected override void OnOpen()
    {
        base.OnOpen();
        Show(ShellCollectEventService.Instance.CachedStatus);
    }

    protected override void Shown()
    {
        // Not earlier: the page has only just subscribed to the answer.
        Refresh().Watch("asking for the shells");
        Run(Co_Count());
    }

    static Task Refresh() =>
        ShellCollectEventService.Instance.GetStatusAsync(CancellationToken.None, forceRefresh: true);

    /// <param name="status">Null before the first answer. Nothing can be claimed then.</param>
    void Show(ShellCollectEventService.StatusSnapshot? status)
    {
        _status = status;
        bool isClaimable = status is null or { EventActive: true, DailyBonusClaimable: true };
        claimButtonRoot.Object.IsOn = isClaimable;
        claimedButtonRoot.Object.IsOn = !isClaimable;
        claimBadge.Object.IsOn = isClaimable && status is not null;
        claimButton.isPressable = isClaimable && status is not null && !_isClaiming;
        giftText.Value = ShellCollectEventService.Instance.GetDailyBonusPreviewAmount().ToString("N0", Texts.Writing);
        int cap = status?.DailyDropCap ?? 0,
            count = Math.Min(status?.DailyDropCount ?? 0, cap);
        dropProgressText.Value = string.Create(Texts.Writing, $"{count:N0} / {cap:N0}");
        if (cap > 0)
        {
            dropProgressSlider.most = cap;
            dropProgressSlider.Set(count, tell: false);
        }
        shellValueText.Value = (
            status?.OwnedShellCount ?? ItemManager.Instance.GetItemCount(ItemIDType.EventCoin)
        ).ToString("N0", Texts.Writing);
        ShowTimeLeft();
    }

    /// <summary>Shows the gift at once, and takes it back if the server refuses.</summary>
    async Task Claim()
    {
        if (_isClaiming || _status is null)
            return;
        ShellCollectEventService shells = ShellCollectEventService.Instance;
        _isClaiming = true;
        try
        {
            int preview = shells.GetDailyBonusPreviewAmount();
            Task<ShellCollectEventService.ClaimResult> claim = shells.ClaimDailyBonusAsync(CancellationToken.None);
            IReadOnlyList<RewardPopup.RewardItemData> promised = [new(ItemIDType.EventCoin, preview)];
            PopupCanvasManager.Instance.rewards.Show(promised);
            ShellCollectEventService.ClaimResult result = await claim;
            if (result.success)
                return;
            PopupCanvasManager.Instance.rewards.Withdraw(promised);
            if (IsAlive && IsOpen)
                PopupCanvasManager.Instance.ShowSystemMessage(
                    MapClaimErrorMessage(result.errorMessage, result.status),
                    SystemMessages.UsualSeconds
                );
        }
        finally
        {
            _isClaiming = false;
            if (IsAlive && IsOpen)
                Show(shells.CachedStatus);
        }
    }

    IEnumerator Co_Count()
    {
        while (IsOpen)
        {
            ShowTimeLeft();
            yield return Wait.RealSeconds(1);
        }
    }

    void ShowTimeLeft() =>
        remainTimeText.Value = _status is { EndsAtMs: > 0 and var end }
            ? EventTimes.Left(end - DailyResetPolicy.NowUtcMs)
            : "";
}
