using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The free gift that lies on the counter once a day. The player has it from the tap on, and the server hears of it as
/// soon as it can be reached.
/// </summary>
public sealed class CounterGift : Component
{
    const float WheelAfterSeconds = 0.2f;

    /// <summary>What lies there, and what stands in its place once it was taken.</summary>
    public required Box goods,
        taken;
    public required Button claim;
    public required Box wait;
    public required Text waitTime,
        holds;

    /// <summary>The page on which it lies, which says what it is: each page has one such gift at most.</summary>
    public required ShopTab page;

    bool _isAsking;

    ShopClock WaitClock => field ??= new(waitTime);
    ICounterGift Gift => ShopManager.Instance.Gifts.OfType<ICounterGift>().Single(gift => gift.Page == page);

    protected override void Created() => claim.Authored += () => Take().Watch("taking the gift of the day");

    protected override void Enabled()
    {
        Gift.Changed += Show;
        holds.Show("shop.gift_holds", Gift.Holds.StarGems, Gift.Holds.Tickets);
        Show();
    }

    protected override void Disabled() => Gift.Changed -= Show;

    protected override void Update()
    {
        if (Gift is { IsKnown: true, CanClaim: false } gift)
            WaitClock.Show(gift.SecondsLeft);
    }

    void Show()
    {
        bool isTaken = Gift is { IsKnown: true, CanClaim: false };
        goods.Object.IsOn = !isTaken;
        claim.Object.IsOn = !isTaken;
        taken.Object.IsOn = isTaken;
        wait.Object.IsOn = isTaken;
        claim.isPressable = !_isAsking && Gift.CanClaim;
    }

    async Task Take()
    {
        if (ClaimUiGate.IsBusy)
            return;
        ICounterGift gift = Gift;
        string uid = AuthRuntimeContext.Uid;
        Task<bool> isKept = gift.Leave(uid);
        // A full queue refuses at once, before anything was shown.
        if (isKept.IsCompleted && !await isKept)
        {
            await Ask(gift, shown: null);
            return;
        }
        gift.MarkTaken();
        List<RewardPopup.RewardItemData> shown = ShowRewards(gift.Holds);
        ClaimPendingOverlay.Send(uid, shown, gift.WasHad()).Watch("telling the server of a gift");
        // A claim that the disk didn't take would be lost with the game, so the server is asked directly.
        if (!await isKept)
            await Ask(gift, shown);
    }

    /// <param name="shown">The rewards that the player was shown already. Null for none.</param>
    async Task Ask(ICounterGift gift, List<RewardPopup.RewardItemData>? shown)
    {
        using var wheel = new SlowWait(WheelAfterSeconds);
        _isAsking = true;
        Show();
        try
        {
            GivenGift? answer = await gift.ClaimNow();
            if (answer is { IsGiven: true } given)
            {
                if (shown is null)
                    ShowRewards(given);
                return;
            }
            PopupCanvasManager.Instance.ShowSystemMessage("shop.gift_failed", SystemMessages.UsualSeconds);
            if (shown is null)
                return;
            PopupCanvasManager.Instance.rewards.Withdraw(shown);
            gift.Forget();
        }
        finally
        {
            _isAsking = false;
            if (IsAlive)
                Show();
        }
    }

    static List<RewardPopup.RewardItemData> ShowRewards(GivenGift given)
    {
        List<RewardPopup.RewardItemData> rewards = [];
        if (given.StarGems > 0)
            rewards.Add(new(ItemIDType.StarGem, given.StarGems));
        if (given.Tickets > 0)
            rewards.Add(new(ItemIDType.AccelerationTicket, given.Tickets));
        PopupCanvasManager.Instance.OpenRewardPopup(rewards);
        return rewards;
    }
}
