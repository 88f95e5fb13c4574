using Engine;
using OutGame.Ads;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The free box, which has to rest after each opening. It stands open in the light while it can be had. While it rests
/// it is shut, and only an advertisement opens it. For a player who needs no advertisements it never has to rest.
/// </summary>
public sealed class FreeBoxOffer : Component
{
    const string AllUsed = "daily_supply_all_used",
        Failed = "daily_supply_reward_failed";

    public required Button btnFreeBox,
        open,
        watch;
    public required Image box;
    public required Picture opened,
        shut;
    public required Box belt,
        time,
        shine,
        pin;
    public required Text timeText,
        left;

    Seen? _shown;
    bool _isBusy;

    /// <summary>A box is his whose answer was lost. It stands open, since it costs no other advertisement.</summary>
    bool _isUnheard;

    ShopClock RestClock => field ??= new(timeText);

    static DailyFreeBoxes Box => ShopManager.Instance.Box;
    static PopupCanvasManager Hub => PopupCanvasManager.Instance;

    protected override void Created()
    {
        btnFreeBox.Authored += () => Try(Open).Watch("opening the free box");
        open.Authored += () => Try(Open).Watch("opening the free box");
        watch.Authored += () => Try(Watch).Watch("opening the free box for an advertisement");
    }

    protected override void Enabled()
    {
        _shown = null;
        _isUnheard = FreeBoxOpening.UnheardViaAd is not null;
        Update();
    }

    protected override void Update()
    {
        // A late answer may have come since.
        if (_isUnheard && !_isBusy)
            _isUnheard = FreeBoxOpening.UnheardViaAd is not null;
        double rest = Box.SecondsLeft;
        bool isOpen = _isUnheard || Box.LeftToday > 0 && (rest <= 0 || ShopManager.Ads is null);
        var seen = new Seen(Box.IsKnown, Box.LeftToday, isOpen, !_isBusy);
        if (seen != _shown)
            Show(seen);
        if (seen is { IsKnown: true, IsOpen: false })
            RestClock.Show(seen.Left > 0 ? rest : SecondsOfToday());
    }

    void Show(Seen seen)
    {
        _shown = seen;
        bool isShut = seen is { IsKnown: true, IsOpen: false },
            isForAd = isShut && seen.Left > 0,
            isFree = seen is { IsKnown: true, IsOpen: true, CanDraw: true };
        box.picture = isShut ? shut : opened;
        belt.Object.IsOn = isShut;
        time.Object.IsOn = isShut;
        shine.Object.IsOn = !isShut;
        open.Object.IsOn = !isForAd;
        watch.Object.IsOn = isForAd;
        btnFreeBox.isPressable = isFree;
        open.isPressable = isFree;
        watch.isPressable = seen.CanDraw;
        pin.Object.IsOn = isFree;
        if (seen.IsKnown)
            left.Show("shop.left_today", seen.Left);
        else
            left.Show("UI_StatusSyncing_Info");
        if (seen is { IsKnown: true, Left: > 0 })
            FreeBoxReports.TellSeen(seen.Left);
    }

    static double SecondsOfToday()
    {
        long now = DailyResetPolicy.NowUtcMs;
        return (DailyResetPolicy.NextResetAt(now, GameDays.ShopHour) - now) / 1000.0;
    }

    /// <summary>
    /// Tries one way to a box, if any is left today. One whose answer was lost comes first. Presses are ignored
    /// meanwhile.
    /// </summary>
    async Task Try(Func<Task> way)
    {
        // The buttons are locked only with the next Update, and one step may bring two presses.
        if (ClaimUiGate.IsBusy || _isBusy)
            return;
        _isBusy = true;
        try
        {
            if (FreeBoxOpening.UnheardViaAd is { } isForAd)
                await Draw(isForAd);
            else if (await IsAnyLeft())
                await way();
        }
        finally
        {
            _isBusy = false;
            _isUnheard = FreeBoxOpening.UnheardViaAd is not null;
        }
    }

    static async Task Open()
    {
        // The box's status, or a membership, may have changed since the button was lit.
        if (Box.SecondsLeft > 0 && ShopManager.Ads is not null)
            Say("daily_supply_use_ad_button");
        else
            await Draw(isForAd: Box.SecondsLeft > 0);
    }

    static async Task Watch()
    {
        // The rest may have ended just before the press.
        if (Box.SecondsLeft <= 0)
        {
            Say("daily_supply_free_available");
            return;
        }
        if (await AdsManager.Earn(AdPlacement.DailySupplyBox, Why("ad_load_failed")))
            await Draw(isForAd: true);
    }

    /// <summary>Whether a box is left. If there is none, the player is told why.</summary>
    static async Task<bool> IsAnyLeft()
    {
        if (!Box.IsKnown)
            await Box.Read();
        if (Box is { IsKnown: true, LeftToday: > 0 })
            return true;
        Say(Box.IsKnown ? AllUsed : SystemMessages.Unreachable);
        return false;
    }

    static async Task Draw(bool isForAd)
    {
        // The first lesson opens one itself.
        if (TutorialManager.Instance.IsCampWakeUpRunning)
            return;
        string what = isForAd ? "daily_supply_ad" : "daily_supply",
            uid = AuthRuntimeContext.Uid;
        FreeBoxReports.TellBegun(what, uid);
        FreeBoxOpening.Contents contents = await GachaManager.Instance.FreeBox.Open(isForAd);
        FreeBoxReports.TellDrawn(what, contents.Rewards ?? [], uid);
        if (contents.Rewards is { } rewards)
            Hub.OpenRewardPopup(rewards);
        else
            Say(Why(TextOf(contents.Refusal)));
    }

    static string TextOf(string? refusal) =>
        refusal == FreeBoxOpening.NoneLeft ? AllUsed : Refusals.Find(refusal) ?? Failed;

    /// <summary>The message for a failure. Without a network, that alone is to blame.</summary>
    static string Why(string failure) =>
        NetConnectivity.IsInternetLikelyReachable ? failure : SystemMessages.Unreachable;

    static void Say(string message) => SystemMessages.Refuse(message, SystemMessages.ShortSeconds);

    /// <param name="IsOpen">It can be opened without an advertisement.</param>
    /// <param name="CanDraw">Nothing else is under way.</param>
    readonly record struct Seen(bool IsKnown, int Left, bool IsOpen, bool CanDraw);
}
