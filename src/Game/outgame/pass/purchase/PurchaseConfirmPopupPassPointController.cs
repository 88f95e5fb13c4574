using Engine;
using OutGame.Backend;
using static PassService;

/// <summary>Sells points for a pass, each for a star gem.</summary>
public sealed class PurchaseConfirmPopupPassPointController : Component
{
    public required Text confirmMessageText,
        amountText,
        totalPriceText;
    public required PayButton confirmButton;

    BattlePassDetail _pass = new();
    int _currentAmount = 1;

    /// <param name="pass">The pass as the player sees it.</param>
    public void Open(BattlePassDetail pass, int amount)
    {
        _pass = pass;
        _currentAmount = Math.Max(1, amount);
        confirmMessageText.Show("UI_PurchasePoints_Confirm", _currentAmount, _currentAmount);
        amountText.Value = totalPriceText.Value = AnimatedCurrencyDisplay.FormatNumber(_currentAmount);
        Object.Need<PurchaseConfirmPopupPassPointUI>().Open();
    }

    protected override void Created() => confirmButton.WhenPressed(Buy);

    async Task Buy()
    {
        BattlePassDetail pass = _pass;
        int amount = _currentAmount;
        if (HasGrown(pass))
        {
            // The pass has come nearer to its next level meanwhile, so the offer is out of date.
            Close(pass);
            return;
        }
        bool canPay = await new Price(ItemIDType.StarGem, amount).CanBePaid(
            () => IsActive && _pass == pass && _currentAmount == amount,
            isUnheard: PassPointPurchases.IsUnheard(pass.passId, amount)
        );
        if (!canPay)
            return;
        ServerAnswer<PassAddExpResponse> answer = await PassPointPurchases.Buy(pass.passId, amount);
        await GetBattlePassDetailAsync(pass.passId, forceRefresh: true);
        // If only the answer was lost, the pass has grown all the same.
        if (answer.Granted is not null || HasGrown(pass))
        {
            PopupCanvasManager.Instance.OpenRewardPopup([new(ItemIDType.PassExp, amount)]);
            Close(pass);
        }
        else
            Refusals.TellUnpaid(answer.Refused);
    }

    static bool HasGrown(BattlePassDetail pass) =>
        TryGetCachedBattlePassDetail(pass.passId, out BattlePassDetail? now) && now.currentPassXp > pass.currentPassXp;

    /// <summary>Closes the popup, unless it offers points for another pass by now.</summary>
    void Close(BattlePassDetail pass)
    {
        if (_pass == pass)
            Object.Need<PurchaseConfirmPopupPassPointUI>().Close();
    }
}
