/*
 * Draws the event's status as ShellCollectEventService holds it, without a copy of its own. Show
 * paints the whole page from one snapshot; it runs on opening, for the answer to the forced read,
 * on OnStatusChanged while the page is enabled, and once a second while it is open. Claim goes
 * through the service, whose status changes repaint the page, and then tells the player about a
 * failure or a gift taken elsewhere.
 */
using System.Collections;
using Engine;
using OutGame.Backend;

/// <summary>
/// The page of the shell event: today's gift, how many shells foes have dropped, and a button to the exchange.
/// </summary>
public sealed partial class ShellCollectEventPopupUI : PopupUI
{
    public required EventCornerTexts corners;

    /// <summary>Holds the gift and the gauge.</summary>
    public required Box today;
    public required EventGiftRow gift;
    public required EventGaugeRow drops;
    public required Faces faces;
    public required Button exchangeButton;

    /// <summary>An earlier claim got no answer, so the gift may have been paid to this player here.</summary>
    bool _mayBePaid;

    static ShellCollectEventService Shells => ShellCollectEventService.Instance;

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
        gift.claim.Clicked += () => Claim().Watch("claiming shells");
        exchangeButton.Clicked += static () =>
            PopupCanvasManager.Instance.OpenExchangeShopPopupForEventCoin(
                preferredCostItemId: null,
                preferredCurrencyAccountId: null
            );
    }

    protected override void Enabled()
    {
        base.Enabled();
        Shells.OnStatusChanged += Show;
    }

    protected override void Disabled()
    {
        Shells.OnStatusChanged -= Show;
        base.Disabled();
    }

    protected override void OnOpen()
    {
        base.OnOpen();
        Show(Shells.KnownStatus);
        // A forced read first sends unsettled shells of runs and may wait about 2.5 seconds for
        // them, so the known status is drawn before it.
        faces.Ask(today, static ct => Shells.Read(force: true, ct), Show, isKnown: Shells.CachedStatus is not null);
    }

    protected override void Shown() => Run(Co_Count());

    void Show(ShellCollectEventService.StatusSnapshot status)
    {
        bool isClaimable = status is { IsRunning: true, DailyBonusClaimable: true };
        corners.Show(status.EndsAtMs, status.OwnedShellCount);
        // A gift counts as claimed here whenever it can't be claimed, so also while the event
        // isn't running.
        gift.Show(Shells.GetDailyBonusPreviewAmount(), isClaimable, isClaimed: !isClaimable);
        // The server's count is not capped when it is mapped: 120 of 100 is shown as 100 of 100.
        drops.Show(Math.Min(status.DailyDropCount, status.DailyDropCap), status.DailyDropCap);
    }

    async Task Claim()
    {
        ShellCollectEventService.ClaimResult result = await RewardClaim.Promised(
            [new(ItemIDType.EventCoin, Shells.GetDailyBonusPreviewAmount())],
            Shells.ClaimDailyBonusAsync(CancellationToken.None),
            result => result.success && !IsTakenElsewhere(result)
        );
        // Must be worked out before the next line overwrites _mayBePaid, which it reads. After a
        // NETWORK_ERROR, a second try that hears "already claimed" is thus taken for this player's
        // own gift.
        bool isTakenElsewhere = IsTakenElsewhere(result);
        _mayBePaid = result.errorMessage == ShellCollectEventService.NetworkError;
        // The page may have been closed during the wait; the flag above is kept even then.
        if (!IsAlive || !IsOpen)
            return;
        if (isTakenElsewhere)
            Refusals.TellTakenElsewhere();
        else if (!result.success)
            SystemMessages.Refuse(MapClaimErrorMessage(result.errorMessage, result.status));
    }

    /// <summary>The gift was paid before, but not here.</summary>
    bool IsTakenElsewhere(ShellCollectEventService.ClaimResult result) =>
        result is { success: true, errorMessage: not null } && !_mayBePaid;

    /// <summary>Counts the time down that is left.</summary>
    IEnumerator Co_Count()
    {
        while (IsOpen)
        {
            // IsRunning compares the end with the clock, so the event can end without
            // OnStatusChanged; only drawing again shows it.
            Show(Shells.KnownStatus);
            yield return Wait.RealSeconds(1);
        }
    }
}
