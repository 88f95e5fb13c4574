using Engine;

/// <summary>A merchant behind her counter: the hero's purse, her goods, and what she says about them.</summary>
public sealed class NPCShopPopupUI : PopupUI
{
    const float DropSeconds = 0.22f, SecondsBetweenDrops = 0.06f, DropFrom = 90, NodSeconds = 0.25f, NodFrom = 0.94f;

    public required ShopSlotUI[] shopSlots;
    public required Text chatBallonSubNameText, chatBallonNameText, chatBallonText, hint;
    public required Box balloon;
    public required Button rerollAdButton, rerollAdFreeButton, rerollGoldButton;
    public required Text rerollGoldCostText;

    /// <summary>What she says before anybody has chosen something.</summary>
    public required TextRecord greeting, thanks, insufficientGold;

    /// <summary>Who she is.</summary>
    public required TextRecord ownName, trade;

    public void Greet() => Speak(greeting);
    public void Thank() => Speak(thanks);
    public void Refuse() => Speak(insufficientGold);

    /// <summary>About something that a second tap would buy: what it is called, what it does, and its price.</summary>
    public void Say(Item item, int price)
    {
        Speak(item.localizedDescription ?? greeting);
        chatBallonNameText.Show(item.localizedName.Name);
        chatBallonSubNameText.Value = "<sprite=icons/coin> " + AnimatedCurrencyDisplay.FormatNumber(price);
        hint.Object.IsOn = true;
    }

    /// <summary>One after the other they are put on their cushions.</summary>
    public void ShowNewGoods()
    {
        for (int i = 0; i < shopSlots.Length; i++) shopSlots[i].Drop(DropFrom, i * SecondsBetweenDrops, DropSeconds);
    }

    protected override void OnOpen() => ShowNewGoods();

    void Speak(TextRecord words)
    {
        // The colours that mark a word are made for a dark ground.
        chatBallonText.WriteBy(() => BlessingInfoVisController.StripRichText(Game.Of<Texts>().Get(words.Name)));
        chatBallonNameText.Show(ownName.Name);
        chatBallonSubNameText.Show(trade.Name);
        hint.Object.IsOn = false;
        Game.Tweens.Kill(balloon.Object);
        balloon.Object.LocalScale = new(NodFrom);
        balloon.Object.ScaleTo(1, NodSeconds).With(Ease.OutBack);
    }
}
