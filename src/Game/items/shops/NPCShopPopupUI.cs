using Engine;

/// <summary>A merchant behind her counter: the hero's purse, her goods, and what she says about them.</summary>
public sealed class NPCShopPopupUI : PopupUI
{
    const float DropSeconds = 0.22f,
        SecondsBetweenDrops = 0.06f,
        DropFrom = 90,
        NodSeconds = 0.25f,
        NodFrom = 0.94f;

    public required ShopSlotUI[] shopSlots;
    public required Text chatBallonSubNameText,
        chatBallonNameText,
        chatBallonText;
    public required Box balloon;
    public required Button rerollAdButton,
        rerollAdFreeButton,
        rerollGoldButton;
    public required Text rerollGoldCostText;

    /// <summary>In place of the way out and of new goods, as long as something is chosen.</summary>
    public required Button cancel,
        buy;

    /// <summary>What she says before anybody has chosen something.</summary>
    public required TextRecord greeting,
        thanks,
        insufficientGold;

    /// <summary>Who she is.</summary>
    public required TextRecord ownName,
        trade;

    public void Greet() => Speak(greeting);

    public void Thank() => Speak(thanks);

    public void Refuse() => Speak(insufficientGold);

    /// <summary>About something that a second tap would buy: what it is called, and what it does.</summary>
    public void Say(Item item)
    {
        Speak(item.localizedDescription ?? greeting);
        chatBallonNameText.Show(item.localizedName.Name);
        chatBallonSubNameText.Object.IsOn = false;
    }

    /// <param name="price">Of what is chosen; null for nothing.</param>
    public void Offer(int? price, bool isAffordable)
    {
        closeButton!.Object.IsOn = price is null; // Its file gives it one.
        cancel.Object.IsOn = buy.Object.IsOn = price is not null;
        buy.Object.GetInChildren<Text>(alsoInactive: true)?.Show("zeriz.buy", price);
        buy.Object.Get<ButtonFace>()?.OnlyRefuses = !isAffordable;
    }

    /// <summary>First what is chosen is laid back.</summary>
    public override void GoBack()
    {
        if (cancel.IsActive)
            cancel.Press();
        else
            base.GoBack();
    }

    /// <summary>One after the other they are put on their cushions.</summary>
    public void ShowNewGoods()
    {
        for (int i = 0; i < shopSlots.Length; i++)
            shopSlots[i].Drop(DropFrom, i * SecondsBetweenDrops, DropSeconds);
    }

    protected override void OnOpen() => ShowNewGoods();

    /// <summary>The dusk behind the board is thin: her counter would shine through between its buttons.</summary>
    protected override void Update() => contentRoot?.Object.IsOn = UIManager?.CurrentOpenPopup is not BlessBingoPopup;

    void Speak(TextRecord words)
    {
        // The colours that mark a word are made for a dark ground.
        chatBallonText.WriteBy(() => BlessingInfoVisController.StripRichText(Game.Of<Texts>().Get(words.Name)));
        chatBallonNameText.Show(ownName.Name);
        chatBallonSubNameText.Show(trade.Name);
        chatBallonSubNameText.Object.IsOn = true;
        Game.Tweens.Kill(balloon.Object);
        balloon.Object.LocalScale = new(NodFrom);
        balloon.Object.ScaleTo(1, NodSeconds).With(Ease.OutBack);
    }
}
